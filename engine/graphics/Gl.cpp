/*
 * Makes OpenGL objects and hands them out as names that delete themselves with their owner. New
 * textures and framebuffers come back still bound, and Surface::Fit relies on that to give its
 * texture storage before attaching it. A Program compiles both shaders behind the same head, links
 * them, and logs the shaders' messages if linking fails.
 */
#include "engine/graphics/Gl.h"

#include "engine/core/Log.h"

namespace engine::gl {

TextureName MakeTexture(GLint smaller, GLint larger) {
  GLuint name = 0;
  glGenTextures(1, &name);
  glBindTexture(GL_TEXTURE_2D, name);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smaller);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, larger);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  return TextureName(name);
}

BufferName MakeBuffer() {
  GLuint name = 0;
  glGenBuffers(1, &name);
  return BufferName(name);
}

VertexArrayName MakeVertexArray() {
  GLuint name = 0;
  glGenVertexArrays(1, &name);
  return VertexArrayName(name);
}

FramebufferName MakeFramebuffer(GLuint texture) {
  GLuint name = 0;
  glGenFramebuffers(1, &name);
  glBindFramebuffer(GL_FRAMEBUFFER, name);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  return FramebufferName(name);
}

void Surface::Fit(int wanted_width, int wanted_height, GLenum format, bool smooth, bool has_mipmaps) {
  // At an unchanged size the old storage stays, even if format, filter or mipmaps differ.
  if (width == wanted_width && height == wanted_height) return;
  width = wanted_width;
  height = wanted_height;
  const GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
  // glTexStorage2D fixes the size for good, so another size needs another texture.
  texture = MakeTexture(filter, filter);
  // Enough levels to halve down to one pixel: 1280 by 720 gives bit_width(1280) = 11.
  const auto levels = has_mipmaps ? std::bit_width(static_cast<uint32_t>(std::max(width, height))) : 1;
  glTexStorage2D(GL_TEXTURE_2D, levels, format, width, height);
  framebuffer = MakeFramebuffer(texture);
}

static GLuint Compile(GLenum kind, std::string_view head, std::string_view body) {
  const GLuint shader = glCreateShader(kind);
  const std::array<const char*, 2> texts{head.data(), body.data()};
  const std::array<GLint, 2> lengths{static_cast<GLint>(head.size()), static_cast<GLint>(body.size())};
  // The lengths go along because a string_view need not end in a zero.
  glShaderSource(shader, 2, texts.data(), lengths.data());
  glCompileShader(shader);
  return shader;
}

Program::Program(std::string_view head, std::string_view vertex, std::string_view fragment) : _name(glCreateProgram()) {
  const GLuint shaders[] = {Compile(GL_VERTEX_SHADER, head, vertex), Compile(GL_FRAGMENT_SHADER, head, fragment)};
  for (GLuint shader : shaders) glAttachShader(_name, shader);
  glLinkProgram(_name);
  GLint linked = 0;
  glGetProgramiv(_name, GL_LINK_STATUS, &linked);
  for (GLuint shader : shaders) {
    std::string reason(4000, '\0');
    GLsizei length = 0;
    if (!linked) glGetShaderInfoLog(shader, static_cast<GLsizei>(reason.size()), &length, reason.data());
    if (length > 0) LogError("drawing", "shader: " + reason.substr(0, static_cast<size_t>(length)));
    // Still attached, so it is only marked here and goes together with the program.
    glDeleteShader(shader);
  }
}

}  // namespace engine::gl
