/*
 * Carries the game's requests to the system through SDL and the list of network interfaces. The
 * public calls check or queue a request, and the virtual Open and Ask carry it out, so a derived
 * device can replace the action and keep the checks. Without a visible window nothing is opened,
 * and a question gets its last button as the answer.
 */
#include "engine/device/Device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/storage/Settings.h"

namespace engine {

// Without settings the answer is Android; a setting with any other text than the two known names
// gives Other.
Device::Platform Device::PlatformId() const {
  const Settings* settings = Engine::Current().Peek<Settings>();
  const std::string platform = settings ? settings->Text("platform") : "android";
  return platform == "android" ? Platform::Android : platform == "ios" ? Platform::Ios : Platform::Other;
}

std::string Device::AppVersion() const { return APP_VERSION; }

bool Device::OpenUrl(const std::string& url) {
  static constexpr std::string_view kAllowed[] = {"https://", "http://", "market://", "itms-apps://", "mailto:"};
  const auto allows = [&](std::string_view start) { return url.starts_with(start); };
  // Refuses spaces and control characters anywhere in the address. The parameter is unsigned so
  // that bytes above 0x7F pass instead of counting as negative.
  const bool is_plain = std::all_of(url.begin(), url.end(), [](unsigned char c) { return c > ' ' && c != 0x7F; });
  if (std::none_of(std::begin(kAllowed), std::end(kAllowed), allows) || !is_plain) {
    LogWarning("device", "an address was not opened: only web pages, store pages and letters are");
    return false;
  }
  return Open(url);
}

void Device::Alert(const std::string& title, const std::string& message, std::vector<std::string> buttons,
                   std::function<void(size_t)> answered) {
  // Ask blocks until the player answers, so it runs from the inbox and the caller goes on first.
  // The device must still exist by then.
  Engine::Current().inbox.Post([this, title, message, buttons = std::move(buttons), answered] {
    const size_t button = Ask(title, message, buttons);
    if (answered) answered(button);
  });
}

void Device::AskForRating(const std::string& title, const std::string& message, std::vector<std::string> buttons,
                          const std::string& store_url) {
  if (store_url.empty()) return;  // the question stops the game, and no answer would lead anywhere
  Alert(title, message, std::move(buttons), [this, store_url](size_t button) {
    // The first button means yes. With two or more buttons, a window closed without a choice gives
    // the last one and opens nothing.
    if (button == 0) OpenUrl(store_url);
  });
}

// Looks only at this device's interfaces and sends nothing, so true does not mean that the host
// answers.
bool Device::CanReach(std::string_view host) const {
  if (const size_t scheme = host.find("://"); scheme != std::string_view::npos) host.remove_prefix(scheme + 3);
  if (host.starts_with("127.") || host.starts_with("localhost") || host.starts_with("[::1]")) return true;
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return true;  // it cannot be told, so let the request find out
  const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> all(first, &freeifaddrs);
  for (const ifaddrs* each = first; each; each = each->ifa_next) {
    // An interface may have no address at all, and other families than these two do not count.
    const bool has_address =
        each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
    // Of the three flags the first two must be set and the loopback flag must not, or the device's
    // own loopback would pass as a network.
    if (has_address && (each->ifa_flags & (IFF_UP | IFF_RUNNING | IFF_LOOPBACK)) == (IFF_UP | IFF_RUNNING)) return true;
  }
  return false;
}

void Device::SetClipboard(const std::string& text) {
  if (SDL_SetClipboardText(text.c_str()) != 0) LogWarning("device", SDL_GetError());
}

// Whether somebody sits in front of the game.
static bool IsSeen() {
  // This is the window whose GL context is current on the calling thread; on another thread it is
  // null and nobody seems to be there.
  SDL_Window* window = SDL_GL_GetCurrentWindow();
  const char* driver = SDL_GetCurrentVideoDriver();
  return window && !(SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN) && driver &&
         std::string_view(driver) != "offscreen" && std::string_view(driver) != "dummy";
}

bool Device::Open(const std::string& url) {
  if (!IsSeen()) return false;
  if (SDL_OpenURL(url.c_str()) == 0) return true;
  LogWarning("device", SDL_GetError());
  return false;
}

size_t Device::Ask(const std::string& title, const std::string& message, const std::vector<std::string>& buttons) {
  LogInfo("device", title + ": " + message);
  const size_t last = buttons.empty() ? 0 : buttons.size() - 1;
  if (!IsSeen()) return last;

  std::vector<SDL_MessageBoxButtonData> shown;
  for (size_t i = 0; i < buttons.size(); ++i) {
    // Return picks the first button and Escape the last; a single button gets both.
    const uint32_t keys = (i == 0 ? SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT : 0) |
                          (i == last ? SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT : 0);
    // Only pointers to the texts are kept, so buttons must outlive the box.
    shown.push_back({keys, static_cast<int>(i), buttons[i].c_str()});
  }
  const SDL_MessageBoxData box{SDL_MESSAGEBOX_INFORMATION,
                               SDL_GL_GetCurrentWindow(),
                               title.c_str(),
                               message.c_str(),
                               static_cast<int>(shown.size()),
                               shown.data(),
                               nullptr};
  int button = -1;
  // button stays negative when the window is closed without a choice, which counts as the last
  // button, like a failure to show it.
  if (SDL_ShowMessageBox(&box, &button) != 0 || button < 0) return last;
  return static_cast<size_t>(button);
}

}  // namespace engine
