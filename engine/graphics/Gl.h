#pragma once
#include <GLES3/gl3.h>

// The few OpenGL objects that the painter is made of. For Painter.cpp only.
namespace engine::gl {

// One OpenGL name, deleted with its owner.
template <void (*Delete)(GLuint)>
class Name {
 public:
  Name() = default;
  explicit Name(GLuint name) : _name(name) {}
  Name(Name&& other) noexcept : _name(std::exchange(other._name, 0)) {}
  Name& operator=(Name&& other) noexcept {
    std::swap(_name, other._name);
    return *this;
  }
  ~Name() {
    if (_name) Delete(_name);
  }
  operator GLuint() const { return _name; }

 private:
  GLuint _name = 0;
};

inline void DeleteTexture(GLuint name) { glDeleteTextures(1, &name); }
inline void DeleteFramebuffer(GLuint name) { glDeleteFramebuffers(1, &name); }
inline void DeleteBuffer(GLuint name) { glDeleteBuffers(1, &name); }
inline void DeleteVertexArray(GLuint name) { glDeleteVertexArrays(1, &name); }
inline void DeleteProgram(GLuint name) { glDeleteProgram(name); }

using TextureName = Name<DeleteTexture>;
using FramebufferName = Name<DeleteFramebuffer>;
using BufferName = Name<DeleteBuffer>;
using VertexArrayName = Name<DeleteVertexArray>;

TextureName MakeTexture(GLint smaller, GLint larger);
BufferName MakeBuffer();
VertexArrayName MakeVertexArray();
// For drawing into the texture. It is bound.
FramebufferName MakeFramebuffer(GLuint texture);

// A texture that can be drawn into. Its first row is the top one, as in pictures.
struct Surface {
  TextureName texture;
  FramebufferName framebuffer;
  int width = 0, height = 0;

  // Makes it anew when the size differs; with smaller copies of itself if there are to be any (`has_mipmaps`).
  void Fit(int wanted_width, int wanted_height, GLenum format, bool smooth, bool has_mipmaps = false);
};

// A vertex and a fragment shader with their uniforms, found by name once.
class Program {
 public:
  // `head` comes before both: the version and the lines of #define that make the variant.
  Program(std::string_view head, std::string_view vertex, std::string_view fragment);
  void Use() const { glUseProgram(_name); }
  GLint operator[](const char* uniform) const { return glGetUniformLocation(_name, uniform); }

 private:
  Name<DeleteProgram> _name;
};

}  // namespace engine::gl
