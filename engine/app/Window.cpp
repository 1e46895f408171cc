/*
 * Connects an SDL window with the engine: it opens the window with an OpenGL context, turns SDL's
 * events into touches, keys, text and notices, and presents the picture. `takeEvents` empties
 * SDL's queue and passes input to the device layer and changes of the window to the Application,
 * which must exist by then. The left mouse button and fingers both become touches. Their positions
 * go through `screenWithin`, the same centred area that `screenArea` reports, so that input and
 * picture agree.
 */
#include "engine/app/Window.hpp"

#include "engine/app/Application.hpp"
#include "engine/ui/DeviceInput.hpp"
#include "engine/ui/Screen.hpp"

#include <SDL2/SDL.h>

#include <algorithm>
#include <array>
#include <optional>
#include <stdexcept>
#include <string_view>

namespace engine {

namespace {

std::optional<Key> keyOf(SDL_Keycode code) {
  switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Escape;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_SPACE: return Key::Space;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    default: break;
  }
  // SDLK_3 gives Digit0 + 3. This relies on the digits following each other in Key as they do in
  // SDL.
  if (code >= SDLK_0 && code <= SDLK_9) return static_cast<Key>(static_cast<int>(Key::Digit0) + (code - SDLK_0));
  return std::nullopt;
}

TouchPhase phaseOf(Uint32 type) {
  const bool down = type == SDL_MOUSEBUTTONDOWN || type == SDL_FINGERDOWN;
  const bool up = type == SDL_MOUSEBUTTONUP || type == SDL_FINGERUP;
  return down ? TouchPhase::Began : up ? TouchPhase::Ended : TouchPhase::Moved;
}

// The area of a window that shows the game's screen: as large as its proportions allow, and in the middle.
Rect screenWithin(int width, int height) {
  const Vector2 room(static_cast<float>(width), static_cast<float>(height));
  const Vector2 screen(static_cast<float>(Screen::width()), static_cast<float>(Screen::height()));
  // The smaller ratio wins, so that both sides fit. A screen of 540 x 960 in a window of 1080 x
  // 1080 gets min(2, 1.125), which makes 607.5 x 1080 with bars of 236.25 at the sides.
  const Vector2 size = screen * std::min(room.x / screen.x, room.y / screen.y);
  return {(room.x - size.x) / 2, (room.y - size.y) / 2, size.x, size.y};
}

// The factor by which a window of this height must shrink to fit on the desktop with its title bar.
float scaleForDesktop(int height) {
  constexpr int titleBar = 48;
  SDL_Rect desktop;
  // If the desktop's size is unknown or very low, the window keeps its size. With 768 usable rows,
  // a height of 960 gives (768 - 48) / 960 = 0.75; the factor is at most 1.
  if (SDL_GetDisplayUsableBounds(0, &desktop) != 0 || desktop.h < 2 * titleBar) return 1;
  return std::min(1.0f, static_cast<float>(desktop.h - titleBar) / static_cast<float>(height));
}

// Without a display, SDL falls back to a driver that shows nothing. That counts as a display only if the user has asked
// for such a driver by its name.
bool hasDisplay() {
  if (SDL_getenv("SDL_VIDEODRIVER")) return true;
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return driver != "offscreen" && driver != "dummy" && driver != "evdev";
}

// Numbers the fingers on the screen: each gets the lowest free number, whatever id the device gives it.
class Fingers {
public:
  int number(SDL_FingerID id) {
    // A known id keeps its number until that is released. If fingers 0 and 1 are down and 0 lifts,
    // the next new one gets 0. With all ten taken the result is -1.
    auto found = std::find(ids_.begin(), ids_.end(), id);
    if (found == ids_.end()) found = std::find(ids_.begin(), ids_.end(), std::nullopt);
    if (found == ids_.end()) return -1;
    *found = id;
    return static_cast<int>(found - ids_.begin());
  }
  void release(int number) { ids_[static_cast<std::size_t>(number)].reset(); }

private:
  std::array<std::optional<SDL_FingerID>, 10> ids_;
};

}  // namespace

struct Window::System {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  Fingers fingers;

  // Converts a point of the window, with y downwards, to pixels of the game's screen, with y upwards.
  Vector2 onScreen(Vector2 point) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    // For a screen of 540 x 960 in a window of 1080 x 1080, the point (540, 540) becomes (303.75,
    // 540) within the area, and the factor 540 / 607.5 makes it (270, 480), the middle. Points in
    // the bars end up outside the screen.
    const Rect shown = screenWithin(width, height);
    return Vector2(point.x - shown.x, shown.top() - point.y) * (static_cast<float>(Screen::width()) / shown.width);
  }

  Vector2 mouseOnScreen(int x, int y) const {
    // Half a unit leads to the middle of the pixel instead of its corner.
    return onScreen({static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f});
  }

  Vector2 fingerOnScreen(const SDL_TouchFingerEvent& event) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    // SDL gives fingers as fractions of the window, from 0 to 1.
    return onScreen({event.x * static_cast<float>(width), event.y * static_cast<float>(height)});
  }

  void mouse(Uint32 type, int x, int y) const { device::addTouch({phaseOf(type), mouseOnScreen(x, y), 0}); }

  void wheel(const SDL_MouseWheelEvent& event) const {
    device::addWheel({-event.preciseY, mouseOnScreen(event.mouseX, event.mouseY)});
  }

  void finger(const SDL_TouchFingerEvent& event) {
    const int number = fingers.number(event.fingerId);
    if (number < 0) return;
    // The end of the touch still needs its number, so this is released afterwards.
    device::addTouch({phaseOf(event.type), fingerOnScreen(event), number});
    if (event.type == SDL_FINGERUP) fingers.release(number);
  }

  static void windowChanged(Uint8 change) {
    Application& application = Application::instance();
    switch (change) {
      case SDL_WINDOWEVENT_FOCUS_GAINED: application.focus(true); break;
      case SDL_WINDOWEVENT_FOCUS_LOST:
        // The release of a button or finger may not arrive without the focus, so open touches end
        // here.
        device::cancelTouches();
        application.focus(false);
        break;
      case SDL_WINDOWEVENT_MINIMIZED: application.pause(true); break;
      case SDL_WINDOWEVENT_RESTORED: application.pause(false); break;
      default: break;
    }
  }
};

Window::Window(const std::string& title, int width, int height) : system_(std::make_unique<System>()) {
  const auto fail = [] { throw std::runtime_error(std::string("Cannot open a window: ") + SDL_GetError()); };
  // Otherwise SDL would also report a touch as a mouse event or the reverse, and one touch would
  // arrive twice.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail();
  if (!hasDisplay()) throw std::runtime_error("Cannot open a window: there is no display");
  // These attributes apply to windows created later, so they come before SDL_CreateWindow.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  const float scale = scaleForDesktop(height);
  system_->window = SDL_CreateWindow(title.c_str(),
      SDL_WINDOWPOS_CENTERED,
      SDL_WINDOWPOS_CENTERED,
      static_cast<int>(static_cast<float>(width) * scale),
      static_cast<int>(static_cast<float>(height) * scale),
      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!system_->window) fail();
  SDL_SetWindowMinimumSize(system_->window, 90, 160);
  system_->context = SDL_GL_CreateContext(system_->window);
  if (!system_->context) fail();
  SDL_GL_SetSwapInterval(1);
  // SDL sends SDL_TEXTINPUT only while text input is on.
  SDL_StartTextInput();
}

Window::~Window() {
  // Reverse order of creation: the context belongs to the window, and both need the video
  // subsystem.
  SDL_GL_DeleteContext(system_->context);
  SDL_DestroyWindow(system_->window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::takeEvents() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    switch (event.type) {
      case SDL_QUIT: Application::instance().quit(); break;
      case SDL_APP_LOWMEMORY: Application::instance().notifyLowMemory(); break;
      case SDL_WINDOWEVENT: System::windowChanged(event.window.event); break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) system_->mouse(event.type, event.button.x, event.button.y);
        break;
      case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK) system_->mouse(event.type, event.motion.x, event.motion.y);
        break;
      case SDL_MOUSEWHEEL: system_->wheel(event.wheel); break;
      case SDL_FINGERDOWN:
      case SDL_FINGERUP:
      case SDL_FINGERMOTION: system_->finger(event.tfinger); break;
      case SDL_KEYDOWN:
      case SDL_KEYUP:
        // Of the keys for editing text, only this one is useful when it is held.
        if (const auto key = keyOf(event.key.keysym.sym); key && (!event.key.repeat || key == Key::Backspace))
          device::addKey(*key, event.type == SDL_KEYDOWN);
        break;
      case SDL_TEXTINPUT: device::addText(event.text.text); break;
      default: break;
    }
  }
}

void Window::show() { SDL_GL_SwapWindow(system_->window); }

void Window::resize(int width, int height, bool fullScreen) {
  SDL_SetWindowFullscreen(system_->window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  // In full screen the desktop's size is kept, and `width` and `height` are not used.
  if (!fullScreen) SDL_SetWindowSize(system_->window, width, height);
}

Rect Window::screenArea() const {
  int width = 1, height = 1;
  // Drawing counts in pixels, mouse events in window units; on a dense display a window of 540
  // units may have 1080 pixels. So this asks for a different size than `onScreen` does.
  SDL_GL_GetDrawableSize(system_->window, &width, &height);
  return screenWithin(width, height);
}

}  // namespace engine
