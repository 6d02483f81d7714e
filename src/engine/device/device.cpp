/*
 * Answers questions about the device and passes small requests to it, mostly through SDL. The
 * functions stand largely alone and can be called in any order, though DescribeGraphics has
 * nothing to tell until a graphics context is current. Two things outlast a call: the motor that
 * Vibrate opened and the page that OpenPage last accepted.
 */
#include "engine/device/device.h"

#include <SDL.h>
#include <sys/utsname.h>

#include <fstream>
#include <sstream>

#include "engine/log.h"

namespace engine {
namespace {

std::string lastOpenedPage;

}  // namespace

void Vibrate() {
    // The motor stays open: its pulse would end with it.
    static SDL_Haptic* const motor = [] {
        // Runs at the first call only. A failure is kept as null, so later calls do nothing and
        // don't look for a motor again.
        SDL_Haptic* const first =
            SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0 && SDL_NumHaptics() > 0 ? SDL_HapticOpen(0) : nullptr;
        return first && SDL_HapticRumbleInit(first) == 0 ? first : nullptr;
    }();
    if (motor) SDL_HapticRumblePlay(motor, 1, 400);
}

std::string GetSystemName() { return SDL_GetPlatform(); }

bool IsDesktop() { return !SDL_IsTablet(); }
bool HasScreenKeyboard() { return SDL_HasScreenKeyboardSupport(); }

DeviceDescription DescribeDevice() {
    // Zeroed first, so that the names read as empty strings if uname fails.
    utsname system{};
    uname(&system);
    return {.model = system.machine,
            .name = system.nodename,
            .type = IsDesktop() ? "Desktop" : "Handheld",
            .system = std::string(system.sysname) + ' ' + system.release,
            .processor = system.machine,
            .processorCount = SDL_GetCPUCount(),
            .memory = SDL_GetSystemRAM()};
}

GraphicsDescription DescribeGraphics() {
    if (!SDL_GL_GetCurrentContext()) return {};
    using GetString = const char* (*)(unsigned);
    const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
    const auto tell = [getString](unsigned what) -> std::string {
        // A std::string must not be built from null, which glGetString returns on an error.
        const char* const told = getString ? getString(what) : nullptr;
        return told ? told : "";
    };
    constexpr unsigned vendor = 0x1F00, renderer = 0x1F01, version = 0x1F02;
    return {.name = tell(renderer), .vendor = tell(vendor), .version = tell(version)};
}

void TellWithoutWindow(const std::string& title, const std::string& text) {
    // Written before the box is shown, so the text is there even where no box can appear.
    std::fprintf(stderr, "%s\n", text.c_str());
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
}

std::string GetNetwork() {
    std::ifstream routes("/proc/net/route");
    std::string line, name, destination;
    // The first column is the interface and the second its destination in hexadecimal, where all
    // zeros mark the default route: "wlan0 00000000" answers "wlan0". The heading line doesn't
    // match, and a file that can't be opened gives no lines, hence an empty name.
    while (std::getline(routes, line))
        if (std::istringstream(line) >> name >> destination && destination == "00000000") return name;
    return {};
}

void SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
std::string GetClipboard() {
    // SDL hands over the text's ownership; it is freed after the result has been copied from it.
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

bool OpenPage(const std::string& address) {
    const bool isPage = std::ranges::any_of(std::array{"http://", "https://", "market://"},
                                            [&](const char* scheme) { return address.starts_with(scheme); });
    if (!isPage) {
        LogWarning("not a page to open: " + address);
        return false;
    }
    // Noted before the attempt, so it also holds a page that failed to open; a refused address
    // leaves it as it was.
    lastOpenedPage = address;
    const char* const driver = SDL_GetCurrentVideoDriver();
    const bool hasScreen =
        driver && std::string_view(driver) != "offscreen" && std::string_view(driver) != "dummy";
    // Without a screen the request counts as a success.
    return !hasScreen || SDL_OpenURL(address.c_str()) == 0;
}

const std::string& LastOpenedPage() { return lastOpenedPage; }

}  // namespace engine
