/*
 * Runs the application frame by frame on a clock that moves when a test steps it, against a game
 * server owned by the same object. Taps, drags, keys and text are pushed into the input queue and
 * take effect in the frames stepped after them. Work on other threads or on the server takes real
 * time, so the waiting methods pause for it between frames. The constructor also resets global
 * state, because several applications may live one after the other in one process.
 */
#include "support/test_application.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <set>
#include <thread>

#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/running_script.h"
#include "core/of_player.h"
#include "core/texts/languages.h"
#include "core/texts/localization.h"
#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/drawable.h"
#include "engine/drawing/text.h"
#include "engine/files/settings.h"
#include "engine/objects/template.h"
#include "engine/web/web.h"
#include "engine/widgets/ui_root.h"
#include "net/server_setting.h"
#include "net/server_time.h"
#include "server/game_server.h"
#include "support/inspection.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/network_indicator.h"

using namespace engine;

// Sets the language and the shape that LOOK names. Some tests fail then, since they know a text or a place.
static void LookAsTold() {
    char language[16] = {};
    int width = 0, height = 0;
    // A look such as "Korean-1280x720" yields a language, a width and a height. With fewer than
    // three parts read, language and resolution stay as they are. The 15 leaves room for the
    // closing zero in the 16 characters.
    if (std::sscanf(Look().c_str(), "%15[^-]-%dx%d", language, &width, &height) != 3) return;
    Application::instance().graphics().SetResolution(width, height);
    Localization::Load();
    Localization::SetLanguage(Util::GetLanguageByFullLanguageName(language));
    Localization::Reload();
}

TestApplication::TestApplication(std::vector<std::filesystem::path> contentFolders)
    : TestApplication(std::move(contentFolders), path(), std::make_shared<double>(0)) {}
TestApplication::TestApplication(const TemporaryFolder& device)
    : TestApplication({SOURCE_FOLDER "/sample"}, device.path(), std::make_shared<double>(0)) {}

// The base class needs the clock before m_now exists, so the time is a shared double: the lambda
// keeps one pointer to it, and m_now takes over the other, through which Step moves the time on.
TestApplication::TestApplication(std::vector<std::filesystem::path> contentFolders,
                                 const std::filesystem::path& data, std::shared_ptr<double> now)
    : Application({data, std::move(contentFolders), [now] { return *now; }}),
      m_now(std::move(now)),
      m_server(std::make_unique<GameServer>(resources(), data)) {
    settings().Set("GAME_SERVER_HOST_URL", m_server->url());
    ::setenv("CLIENT_BEGINNING_STORED", "5000000", 0);  // tests pay whatever they try
    // Clears what an earlier application has left behind.
    ServerSetting::Reset();
    ServerTime::Set(ServerTime::Now());  // goes on by this application's clock
    runningBattle = {};
    runningMatch = {};
    runningScript = {};
    ValueOfPlayer::ForgetAll();
    Util::ClearInputState();
    Localization::Clear();
    LookAsTold();
}

// Defined here because the header just declares GameServer, and unique_ptr needs the complete type
// to delete it.
TestApplication::~TestApplication() = default;

Object& TestApplication::MakeUIRoot() {
    return *Util::InstantiateOn(templates().Load("Prefabs/UI/Root"), nullptr);
}

// The clock moves before the frame, so the frame already sees the new time. Waiting for textures
// costs real time but no test time, which keeps the number of frames the same on slow machines.
void TestApplication::Step(int frames, double seconds) {
    for (int i = 0; i < frames; ++i) {
        *m_now += seconds;
        while (textures().IsLoadingAhead()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Frame();
    }
}

// The condition is tested before each frame, so one that holds already costs no frame. The default
// of 500 frames is 10 seconds on the test's clock.
bool TestApplication::StepUntil(const std::function<bool()>& condition, int frames) {
    for (int i = 0; i < frames && !condition(); ++i) {
        web().WaitForAnswer(0.002);  // the test's clock doesn't wait for servers
        Step();
    }
    return condition();
}

Object& TestApplication::Get(std::string_view path) {
    Object* const found = stage().Find(path);
    if (!found) throw std::runtime_error("nothing to be seen at " + std::string(path));
    return *found;
}

// The middle of a collider counts before that of a drawable, and the bare position comes last,
// since a tap has to hit the collider. Objects below a UI root are seen by its camera, others by
// the main one.
Vec2 TestApplication::PlaceOf(const Object& object) {
    const UIRoot* const root = object.GetInParents<UIRoot>();
    const Camera* const camera = root ? root->camera() : Camera::Main();
    if (!camera) throw std::runtime_error("no camera shows " + object.name());
    Vec2 place = object.position().xy();
    if (const auto* const drawable = object.Get<Drawable>()) place = drawable->WorldBounds().center();
    if (const auto* const collider = object.Get<BoxCollider>()) place = collider->WorldBounds().center();
    return camera->WorldToScreen(place);
}

bool TestApplication::WaitUntil(const std::function<bool()>& condition) {
    // The limit is in real time, while each round still moves the test's clock by 0.02 seconds;
    // timers of the game may therefore run much faster or slower than this wait.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!condition() && std::chrono::steady_clock::now() < end) {
        web().WaitForAnswer(0.002);
        std::this_thread::sleep_for(std::chrono::microseconds(100));
        Step();
    }
    return condition();
}

void TestApplication::WaitForServer() {
    if (NetworkIndicator::activated()) WaitUntil([] { return !NetworkIndicator::activated(); });
}

void TestApplication::Tap(Vec2 pixel) {
    WaitForServer();
    // Remembered so that a tap is repeated just when this touch's first frame has switched the
    // pointers off. If they were off before, the tap goes through once and the call can't repeat
    // itself forever.
    const bool isFree = pointers().enabled;
    input().PushTouch(0, TouchPhase::began, pixel);
    Step();
    if (isFree && !pointers().enabled) {  // the client has sent something by itself, and no tap would count
        input().PushTouch(0, TouchPhase::canceled, pixel);
        Step();
        // The new attempt begins with WaitForServer again, after the canceled touch has had a
        // frame to be forgotten.
        return Tap(pixel);
    }
    input().PushTouch(0, TouchPhase::ended, pixel);
    Step();
}

void TestApplication::Drag(std::string_view path, Vec2 pixels, int frames) {
    const Vec2 from = PlaceOf(Get(path));
    input().PushTouch(0, TouchPhase::began, from);
    Step();
    // Each place is reckoned from the start, so no rounding adds up: 30 pixels in 5 frames give 6,
    // 12, 18, 24 and 30. Unlike Tap, a drag doesn't wait for the server first.
    for (int i = 1; i <= frames; ++i) {
        input().PushTouch(0, TouchPhase::moved,
                          from + pixels * (static_cast<float>(i) / static_cast<float>(frames)));
        Step();
    }
    input().PushTouch(0, TouchPhase::ended, from + pixels);
    Step();
}

void TestApplication::PressKey(Key key) {
    WaitForServer();
    // Both changes reach the same frame, as a very short press.
    input().PushKey(key, true);
    input().PushKey(key, false);
    Step();
}

void TestApplication::Type(std::string_view text) {
    input().PushText(text);
    Step();
}

void TestApplication::Compose(std::initializer_list<std::string_view> steps) {
    for (const std::string_view step : steps) {
        // The caret is put behind the last character, counted in characters and not in bytes.
        input().PushComposition(step, static_cast<int>(text::Length(step)));
        Step();
    }
    // The composition is emptied before its last step is entered as text, or the syllable would
    // stand there twice. At least one step is needed, since the last one is read.
    input().PushComposition("", 0);
    input().PushText(*(steps.end() - 1));
    Step();
}

void TestApplication::SavePicture(const std::string& name) {
    const auto faults = [this] {
        const Object* const root = stage().Find("UI Root");
        const std::vector<std::string> all = root ? Inspect(*this, *root) : std::vector<std::string>();
        std::set<std::string> found(all.begin(), all.end());  // rows of a list have the same one
        // Tests open lists over other buttons, and look at results whose buttons come with the server's
        // reply. Lines of the log are as long as they come.
        std::erase_if(found, [](const std::string& fault) {
            return fault.starts_with("covered") || fault.starts_with("off the screen") ||
                   fault.find("LogViewer/") != std::string::npos;
        });
        return found;
    };
    // 60 frames are 1.2 seconds of the test's clock; they are spent just when the first look finds
    // faults. The second look below decides, and its faults fail the test without ending it.
    if (!faults().empty()) Step(60);  // what is still on its way into the picture arrives
    KeepPicture(*this, name);
    for (const std::string& fault : faults()) ADD_FAILURE() << name << ": " << fault;
}
