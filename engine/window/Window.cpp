/*
 * Opens an SDL window with an OpenGL ES 3.0 context and passes what SDL reports on to Input. The
 * constructor sets hints, starts video, creates the window and then the painter; without a context
 * there is no painter, and the rest goes on without a picture. Poll first matches SDL's text input
 * to the text line, then drains SDL's queue through Report, which turns key codes into Key and
 * positions into pixels from the lower left corner. The size kept in Parts serves both the painter
 * and that conversion, so Resize has to follow each change of size.
 */
#include "engine/window/Window.h"

#include <SDL.h>

#include "engine/core/Log.h"
#include "engine/graphics/Painter.h"
#include "engine/window/Input.h"
#include "engine/window/ScreenKeyboard.h"

namespace engine {

struct Window::Parts {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  std::unique_ptr<Painter> painter;
  // Once open is false it stays so, while asked_to_close lasts until the next Poll. writing is the
  // text input state last passed on to SDL.
  bool open = true, asked_to_close = false, shown = true, writing = false;
  // The size asked for, until Resize puts the drawable size in pixels here.
  int width = 0, height = 0;

  // The order matters: the painter goes while its context still exists, the context before its
  // window, and the video subsystem last.
  ~Parts() {
    painter.reset();
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  void ShowIcon(Picture icon) const;
  void OpenPainter();
  void Resize();
  void FollowTextLine(Input& input);
  void Report(const SDL_Event& event, Input& input);
  void ReportWindow(const SDL_WindowEvent& event, Input& input);
  Vec2 ToPixels(float x, float y) const;
};

// Shrinks a window that would not fit the display, title bar included, and keeps its shape.
static Window::Options Fitted(Window::Options options) {
  constexpr int kTitleBar = 80;
  SDL_Rect display{};
  const char* driver = SDL_GetCurrentVideoDriver();
  const bool is_seen = options.visible && driver && std::string_view(driver) != "offscreen";
  if (!is_seen || SDL_GetDisplayUsableBounds(0, &display) != 0) return options;
  // The lower bound never exceeds the wanted height, so a window is not enlarged. With 1080 usable
  // rows, 720 by 1280 becomes 1000 high and 720 * 1000 / 1280 = 562 wide.
  const int height = std::clamp(display.h - kTitleBar, std::min(320, options.height), options.height);
  options.width = options.width * height / options.height;
  options.height = height;
  return options;
}

Window::Window(const Options& wanted) : _parts(std::make_unique<Parts>()) {
  // Without a display the offscreen driver draws into memory.
  const bool has_display = getenv("DISPLAY") || getenv("WAYLAND_DISPLAY");
  // Has to come before SDL_InitSubSystem, which picks the driver. One named in SDL_VIDEODRIVER is
  // left as it is.
  if (!getenv("SDL_VIDEODRIVER") && (!wanted.visible || !has_display)) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  // SDL can make touch events out of mouse events and the reverse; one tap would then arrive as
  // two pointers.
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_VIDEO_HIGHDPI_DISABLED, "0");
  SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // the game may have something to ask first
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) LogError("window", std::string("no video: ") + SDL_GetError());
  // Only after video has started can SDL name its driver and measure the display.
  const Options options = Fitted(wanted);
  // These attributes count for windows and contexts created after them, so they have to precede
  // SDL_CreateWindow.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
  const uint32_t look =
      SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (options.visible ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN);
  const int anywhere = static_cast<int>(SDL_WINDOWPOS_CENTERED);
  Parts& parts = *_parts;
  parts.width = options.width;
  parts.height = options.height;
  parts.window = SDL_CreateWindow(options.title.c_str(), anywhere, anywhere, options.width, options.height,
                                  look | SDL_WINDOW_OPENGL);
  // The minimum is never above the size just given: a window 100 wide may stay 100 wide.
  if (parts.window) SDL_SetWindowMinimumSize(parts.window, std::min(180, parts.width), std::min(320, parts.height));
  parts.ShowIcon(options.icon);
  // Brings SDL in line with writing, which starts as false; FollowTextLine acts only on a
  // difference.
  SDL_StopTextInput();
  parts.OpenPainter();
}

Window::~Window() = default;

void Window::Parts::ShowIcon(Picture icon) const {
  if (!window || icon.Empty()) return;
  // The surface borrows the icon's pixels, in rows of width * 4 bytes. SDL_SetWindowIcon makes its
  // own copy, so the surface can go right after it.
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels.data(), icon.width, icon.height, 32,
                                                            icon.width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

void Window::Parts::OpenPainter() {
  if (window) context = SDL_GL_CreateContext(window);
  if (!context) {
    LogWarning("window", std::string("no OpenGL ES 3.0, so nothing is drawn: ") + SDL_GetError());
    return;
  }
  SDL_GL_SetSwapInterval(0);  // FrameTimer keeps the pace
  // The context is current from its creation on, so the painter can use OpenGL from its first
  // call.
  painter = std::make_unique<Painter>();
  Resize();
}

void Window::Parts::Resize() {
  SDL_GL_GetDrawableSize(window, &width, &height);
  if (painter) painter->Resize(width, height);
}

int Window::Width() const { return _parts->width; }
int Window::Height() const { return _parts->height; }
Painter* Window::painter() const { return _parts->painter.get(); }
bool Window::IsShown() const { return _parts->shown; }
bool Window::IsAskedToClose() const { return _parts->asked_to_close; }

void Window::Swap() {
  if (_parts->context) SDL_GL_SwapWindow(_parts->window);
}

bool Window::Poll(Input& input) {
  _parts->FollowTextLine(input);
  _parts->asked_to_close = false;
  for (SDL_Event event; SDL_PollEvent(&event);) _parts->Report(event, input);
  return _parts->open;
}

// The system's keyboard is up while the text line is open.
void Window::Parts::FollowTextLine(Input& input) {
  if (writing == input.text_line.IsOpen()) return;
  writing = !writing;
  if (writing)
    SDL_StartTextInput();
  else
    SDL_StopTextInput();
}

// SDL measures in the window's units from the upper left corner.
Vec2 Window::Parts::ToPixels(float x, float y) const {
  // Scales by pixels per unit and flips y. In a window of 360 by 640 units with 720 by 1280
  // pixels, (90, 160) becomes (180, 960).
  int units_across = 1, units_up = 1;
  SDL_GetWindowSize(window, &units_across, &units_up);
  return {x * static_cast<float>(width) / static_cast<float>(units_across),
          static_cast<float>(height) - y * static_cast<float>(height) / static_cast<float>(units_up)};
}

// Keys that have no counterpart in Key give none, and Report then passes nothing on.
static std::optional<Key> KeyOf(SDL_Keycode code) {
  switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Back;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
  }
  return {};
}

void Window::Parts::Report(const SDL_Event& event, Input& input) {
  const auto mouse = [this](auto x, auto y) { return ToPixels(static_cast<float>(x), static_cast<float>(y)); };
  // Fingers come in 0..1 of the window; 0 is left to the mouse.
  const auto finger = [this](const SDL_TouchFingerEvent& touch) {
    // SDL counts y from the top: 0.25 in a window 1280 pixels high is 960 from the bottom.
    return Vec2{touch.x * static_cast<float>(width), (1 - touch.y) * static_cast<float>(height)};
  };
  // The remainder fits an int, and the 1 added keeps SDL's finger 0 apart from the mouse.
  const auto id = [](const SDL_TouchFingerEvent& touch) { return static_cast<int>(touch.fingerId % 1000000) + 1; };
  switch (event.type) {
    case SDL_QUIT: open = false; break;
    case SDL_WINDOWEVENT: ReportWindow(event.window, input); break;
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT) input.Press(0, mouse(event.button.x, event.button.y));
      break;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) input.Release(0, mouse(event.button.x, event.button.y));
      break;
    // Comes without a button down too; Input then creates no pointer and at most updates the
    // position it remembers.
    case SDL_MOUSEMOTION: input.Move(0, mouse(event.motion.x, event.motion.y)); break;
    case SDL_MOUSEWHEEL: input.Scroll({event.wheel.preciseX, event.wheel.preciseY}); break;
    case SDL_FINGERDOWN: input.Press(id(event.tfinger), finger(event.tfinger)); break;
    case SDL_FINGERMOTION: input.Move(id(event.tfinger), finger(event.tfinger)); break;
    case SDL_FINGERUP: input.Release(id(event.tfinger), finger(event.tfinger)); break;
    case SDL_KEYDOWN:
      // A held key repeats this event. Input drops the repeats for steering, while an open text
      // line acts on them, so Backspace keeps erasing.
      if (const auto key = KeyOf(event.key.keysym.sym)) input.Press(*key);
      break;
    case SDL_KEYUP:
      if (const auto key = KeyOf(event.key.keysym.sym)) input.Release(*key);
      break;
    case SDL_TEXTINPUT: input.Type(event.text.text); break;
    // Goes straight to the text line, while typed text waits in the queue for the next frame.
    case SDL_TEXTEDITING: input.text_line.Compose(event.edit.text); break;
  }
}

void Window::Parts::ReportWindow(const SDL_WindowEvent& event, Input& input) {
  switch (event.event) {
    case SDL_WINDOWEVENT_CLOSE:
      // Leaves open as it is: the X only asks, and the hint set in the constructor keeps SDL from
      // adding its own SDL_QUIT.
      asked_to_close = true;
      if (!shown) SDL_RestoreWindow(window);  // the player is to see what he is asked
      break;
    case SDL_WINDOWEVENT_SIZE_CHANGED: Resize(); break;
    // Without the keyboard the window may miss the real releases, and held keys would stick.
    case SDL_WINDOWEVENT_FOCUS_LOST: input.ReleaseAll(); break;
    case SDL_WINDOWEVENT_HIDDEN:
    case SDL_WINDOWEVENT_MINIMIZED: shown = false; break;
    case SDL_WINDOWEVENT_SHOWN:
    case SDL_WINDOWEVENT_RESTORED: shown = true; break;
  }
}

bool IsScreenKeyboardShown() {
  // Before video has started, or with no window in focus, the answer is false.
  SDL_Window* window = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GetKeyboardFocus() : nullptr;
  return window && SDL_IsScreenKeyboardShown(window);
}

}  // namespace engine
