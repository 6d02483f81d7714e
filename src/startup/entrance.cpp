/*
 * Prepares the client in its first scene and then opens the login. Creation resets time and input,
 * loads the texts and starts the platform services; the routine started afterwards settles the
 * resolution, waits for the permission requests and loads the next scene.
 */
#include "startup/entrance.h"

#include "core/build.h"
#include "core/memory_manager.h"
#include "core/texts/localization.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "net/device_music.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "patch/patcher_util.h"
#include "ui/input_state.h"
#include "ui/settings/resolution_setting.h"

using namespace engine;

COMPONENT(Entrance)

namespace {

// Localized texts that an earlier build downloaded may lack texts that this build shows.
void DropOldTexts() {
    constexpr const char* versionKey = "__version";
    Preferences& kept = Application::instance().preferences();
    // Texts stored under the same version are kept, so the file is removed once per version
    // change.
    if (kept.GetText(versionKey) == CurrentBundleVersion::version) return;
    std::error_code ignored;
    std::filesystem::remove(PatcherUtil::GetDefaultLocalizationBundleFilePath(), ignored);
    kept.SetText(versionKey, CurrentBundleVersion::version);
}

void ReceivedMemoryWarning(const std::string&) {
    // The platform may report low memory while no manager exists.
    if (MemoryManager* const memory = MemoryManager::instance()) memory->Reset();
}

}  // namespace

void Entrance::OnCreated() {
    Application::instance().time().scale = 1;
    // Has to precede Localization::Load, which could otherwise read texts left by another version.
    DropOldTexts();
    Localization::Load();
    Util::ClearInputState();
    Util::UseInput(true);
    MusicPlayerPlaybackStateHandler::InitPlaybackStateHandler();
    Platform::instance().listeners["ReceivedMemoryWarning"] = ReceivedMemoryWarning;
    PluginManager::CrashReport_Init();
    PluginManager::BRXSetEntrance();
    PluginManager::OfferWallConnect();
}

void Entrance::OnApplicationFocus(bool hasFocus) { PluginManager::RetryPermissionRequest(hasFocus); }

// Compares width divided by height, by squared difference. A screen of 1920x1200 has 1.6 and gets
// 1280x800; one of 2400x1080 has 2.22 and gets 1680x720, as 2.33 is closer than 2.
Vec2 Entrance::ChooseResolution(Vec2 screen) {
    constexpr Vec2 sizes[] = {{1680, 720}, {1440, 720}, {1280, 720}, {1280, 800}, {1280, 960}};
    const float aspect = screen.x / screen.y;
    Vec2 best;
    float least = std::numeric_limits<float>::max();
    for (const Vec2 size : sizes) {
        const float difference = size.x / size.y - aspect;
        // Of two sizes that are as close, the later one counts.
        if (difference * difference > least) continue;
        least = difference * difference;
        best = size;
    }
    return best;
}

Routine Entrance::EnterLogin() {
    Graphics& graphics = Application::instance().graphics();
    // A resolution that was applied from the settings takes precedence over the computed one.
    const bool isChosen = Game::Setting::ResolutionSetting::Apply();
    const Vec2 screen = graphics.size(), size = ChooseResolution(screen);
    // A window that the player has made larger keeps its size.
    if (!isChosen && (screen.x < size.x || screen.y < size.y))
        graphics.SetResolution(static_cast<int>(size.x), static_cast<int>(size.y));
    co_await Seconds(0.3f);
    co_await PluginManager::RequestPermissions();
    Application::instance().LoadScene("Login");
}
