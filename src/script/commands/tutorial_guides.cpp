// Guides of a tutorial: a sign beside something on the screen, of which only that can be touched.

#include "core/battle/running_script.h"
#include "core/enums/scripts.h"
#include "core/looks/prefabs_lib.h"
#include "engine/application.h"
#include "engine/device/sound.h"
#include "engine/widgets/ui_root.h"
#include "net/http_request.h"
#include "script/event_scenario.h"
#include "script/show/event_remote_control.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/navigation/collider_util.h"
#include "ui/navigation/ui_directing_lift_time.h"
#include "ui/ui_toolkit_util.h"
#include "ui/widget_util.h"

using engine::Rect;

namespace {

using Object = engine::Ref<engine::Object>;

engine::Object* ShowGuide(const std::string& prefab) {
    return Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/" + prefab),
                                     {.preserveLocalPosition = true});
}

// Enlarges the touch areas of the targets as long as this lives.
class Enlarged {
public:
    // Growth is applied here and taken back by the destructor, so leaving the scope in any way
    // restores the sizes.
    Enlarged(const std::vector<Object>& targets, engine::Vec2 growth) : m_targets(targets), m_growth(growth) {
        Grow(growth);
    }
    ~Enlarged() { Grow({-m_growth.x, -m_growth.y}); }
    // A copy would take the growth back a second time.
    Enlarged(const Enlarged&) = delete;

private:
    void Grow(engine::Vec2 growth) const {
        if (growth == engine::Vec2()) return;
        // Targets destroyed in the meantime are passed over.
        for (const Object& target : m_targets)
            if (target) Util::ModifyCollierVolume(target, growth);
    }
    const std::vector<Object> m_targets;
    const engine::Vec2 m_growth;
};

struct EventCmd431 final : EventCmdBase {
    COMMAND(EventCmd431, 431, "TutorialPrefabLoad", prefabName, text, sound, arrow, destroyAnywhereTouched,
            uICameraEventOn, extendX, extendY, clickButtonOnRun, waitForResponse, pathToWaitForResponse,
            uIPath)
    std::string prefabName, text, sound;
    EnumData::TargetDirection arrow = {};
    bool destroyAnywhereTouched = false;
    bool uICameraEventOn = false;  // whether a tutorial's player can touch the screen afterwards
    float extendX = 0, extendY = 0;
    std::string clickButtonOnRun;
    bool waitForResponse = false;       // the guide ends once the server has answered the request
    std::string pathToWaitForResponse;  // the path of that request
    std::vector<std::string> uIPath;    // paths of what can be touched, from the top of the scene

    // Runs from the optional click through the guide and the player's touch to the server's
    // answer. The ways out set the tutorial's input to uICameraEventOn.
    engine::Routine Run() override {
        if (engine::Object* const button =
                clickButtonOnRun.empty() ? nullptr : Util::GetUIObjectOnRoot(clickButtonOnRun))
            button->Send("OnClick");
        const Object guide = ShowGuide(prefabName);
        // Without a guide there is nothing to touch or wait for, but the input must still be set
        // for what follows.
        if (!guide) {
            Util::UseInputOnTutorial(uICameraEventOn);
            co_return;
        }
        const WithoutRemoteControl free;
        Util::SetUILabel(guide->Find("Popup/Text"), text);
        if (!sound.empty()) engine::SoundManager::PlaySE(engine::SoundManager::Load("Sound/" + sound));

        const bool waits = waitForResponse && !pathToWaitForResponse.empty();
        // Starts as true if no answer is awaited, so the steps below need no case for it. It is
        // shared because the listener keeps it too.
        const auto isAnswered = std::make_shared<bool>(!waits);
        const HttpRequest::ResponseCallback listener([isAnswered](const Reply&) { *isAnswered = true; });
        // Registered before the touch, since the touch can send the request and its answer could
        // come before WaitForTouch returns.
        if (waits) HttpRequest::instance().AddResponseHandler(pathToWaitForResponse, listener);

        co_await WaitForTouch(guide);
        // A player whose request was refused may try again.
        if (!*isAnswered) Util::UseInputOnTutorial(true);
        // Goes before the wait for the answer, so that it doesn't cover the screen while the
        // player tries again.
        if (guide) guide->Destroy();
        // Stopping the help script ends the wait as well; a request that is never answered would
        // otherwise hold it.
        co_await engine::Until([this, isAnswered] { return *isAnswered || IsStopped(); });
        if (waits) HttpRequest::instance().RemoveResponseHandler(pathToWaitForResponse, listener);
        Util::UseInputOnTutorial(uICameraEventOn);
    }

private:
    // Guides of other scripts go on when the help script is stopped.
    bool IsStopped() const {
        const EventScenario& script = EventScenario::instance();
        return script.willStopHelp && script.help.command == this;
    }

    // Waits for the targets, shades the rest of the screen, and passes the touch on to the target
    // beneath. If the script is stopped early it returns without a click.
    engine::Routine WaitForTouch(Object guide) const {
        co_await UntilShown({guide});
        std::vector<Object> targets;
        // With destroyAnywhereTouched the list stays empty, which later means no arrow and no
        // click.
        if (!destroyAnywhereTouched)
            for (const std::string& path : uIPath) {
                const auto find = [&path] { return engine::Application::instance().stage().Find(path); };
                // Looked up again at each check, as the object may not exist yet. The paths are
                // awaited in their order.
                co_await engine::Until([&] { return IsStopped() || (find() && find()->IsActive()); });
                if (IsStopped()) co_return;
                targets.emplace_back(find());
            }
        co_await UntilShown(targets);
        co_await WaitForStandstill(targets);
        // Enlarged before the bounds are taken, and kept until the routine ends, after the click.
        const Enlarged enlarged(targets, {extendX, extendY});
        std::vector<Rect> open = GetBounds(targets);

        const Rect screen = Util::GetUIRoot()->Get<engine::UIRoot>()->View();
        const auto make = [&](const char* prefab, std::span<const Rect> areas) {
            return ColliderUtil::CreateGameObjectsWithCollider(
                PrefabsLib::GetPrefab(std::string("Prefabs/GUIPrefabs/Tutorial/") + prefab), *guide, areas);
        };
        // Must come before open is replaced below: the shades are cut around the targets, while
        // the open area for a touch anywhere is the whole screen.
        make("Shade", ColliderUtil::DivideAreaWithRectangle(screen, open));
        if (destroyAnywhereTouched) open = {screen};
        std::vector<Object> areas;
        // The areas keep the order of the targets; the click below relies on the same index in
        // both lists.
        for (engine::Object* const area : make("OpenArea", open)) areas.emplace_back(area);
        // With several targets the arrow stands at the last one.
        if (!targets.empty()) ShowArrow(*guide, open.back());
        // Touches are let through only now that the shades are in place.
        Util::UseInputOnTutorial(true);

        const auto touched = [&areas] {
            // An area shows that it was touched by being switched off.
            return std::ranges::find_if(areas,
                                        [](const Object& area) { return area && !area->IsActiveSelf(); });
        };
        co_await engine::Until([&] { return IsStopped() || !guide || touched() != areas.end(); });
        co_await engine::EndOfFrame();
        // If the second of two areas was touched, place is 1 and targets[1] is clicked. If none
        // was, or a touch anywhere ended the guide, place is not below the number of targets and
        // nothing is clicked.
        const auto place = static_cast<std::size_t>(touched() - areas.begin());
        if (!IsStopped() && place < targets.size() && targets[place]) Click(*targets[place]);
        co_await engine::EndOfFrame();
    }

    // The open area lies over the target and takes the touch, so the target is sent the message
    // that suits its kind: widgets under a UIRoot, objects with a pointer listener, and the
    // others.
    static void Click(engine::Object& target) {
        if (target.GetInParents<engine::UIRoot>())
            target.Send("OnClick");
        else if (engine::Object* const listener = target.FindOffering("OnPointerClick"))
            listener->Send("OnPointerClick", 1);
        else
            target.Send("OnMouseUpAsButton");
    }

    // Takes the list by value, so that the routine has its own while it is suspended. An empty
    // list is done at once.
    engine::Routine UntilShown(std::vector<Object> objects) const {
        co_await engine::Until([this, objects] {
            return IsStopped() || std::ranges::all_of(objects, [](const Object& object) {
                       return UIDirectingLiftTime::IsDone(object);
                   });
        });
    }
    static std::vector<Rect> GetBounds(const std::vector<Object>& targets) {
        std::vector<Rect> bounds;
        for (const Object& target : targets) bounds.push_back(Util::GetBoundsOnUI(target));
        return bounds;
    }
    // Waits until the targets stand still, since screens glide in and the map may be moving; gives up on
    // those that never do.
    engine::Routine WaitForStandstill(const std::vector<Object>& targets) const {
        constexpr float pause = 0.1f;
        constexpr int most = 30;
        std::vector<Rect> last;
        // At most 30 rounds of 0.1 seconds, about 3 seconds in all.
        for (int i = 0; i < most && !IsStopped(); ++i) {
            const std::vector<Rect> bounds = GetBounds(targets);
            // Compares with the round before and stores the new bounds in one step. A target at x
            // 100, 60 and 60 ends the wait in the third round; without targets the first round
            // ends it, as both lists are empty.
            if (bounds == std::exchange(last, bounds)) co_return;
            co_await engine::Seconds(pause);
        }
    }

    // The arrow stands on the side of the target that `arrow` names.
    void ShowArrow(engine::Object& guide, const Rect& target) const {
        using enum EnumData::TargetDirection;
        engine::Object* const sign =
            arrow == None ? nullptr : Util::InstantiateOn(PrefabsLib::tutorialArrow(), &guide);
        if (!sign) return;
        const float x = arrow == Left ? -0.5f : arrow == Right ? 0.5f : 0;
        const float y = arrow == Down ? -0.5f : arrow == Up ? 0.5f : 0;
        // Half the size away from the centre puts the arrow on the edge: for a centre of (100, 50)
        // and a width of 40, Right gives (120, 50) before the root's placement is applied.
        sign->SetPosition(Util::GetUIRoot()->placement().Apply(
            target.center() + engine::Vec2{x * target.width, y * target.height}));
        // The prefab is used unturned below the target; the other sides turn it from there.
        sign->SetLocalRotation(arrow == Left ? -90.0f : arrow == Right ? 90.0f : arrow == Up ? 180.0f : 0);
    }
};

// Shows a prefab, and can wait for one that goes by itself.
struct EventCmd436 final : EventCmdBase {
    COMMAND(EventCmd436, 436, "DisplayAutoPrefab", prefab, wait, force)
    std::string prefab;
    bool wait = true;
    bool force = false;  // also while the player hurries through the script

    engine::Routine Run() override {
        // Without force nothing is created during fast-forward, so there is nothing to wait for
        // either.
        if (runningScript.isFastForwardProcess && !force) co_return;
        const Object shown = ShowGuide(prefab);
        // The reference turns empty once the object is destroyed. wait therefore suits only
        // prefabs that remove themselves, or the script stays here.
        if (wait) co_await engine::Until([shown] { return !shown; });
    }
};

}  // namespace
