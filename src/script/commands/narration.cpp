// Narration without a speaker: captions, portraits, illustrations, moves of the camera.

#include "battle/show/battle_camera_controller.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/format.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/drawing/tint.h"
#include "engine/objects/template_machine.h"
#include "engine/objects/tween.h"
#include "script/commands/dialogue.h"
#include "script/commands/ongoing.h"
#include "script/commands/placements.h"
#include "script/commands/portraits.h"
#include "script/event_scenario.h"
#include "script/show/under_descript.h"
#include "script/story_view.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

using ObjectRef = engine::Ref<engine::Object>;

namespace {

// Runs the visual steps of a story as coroutines, which look up their objects, start a tween or
// show a prefab, and then wait if the script asks for it. Portrait commands find each other's
// portraits by name, the unit id, under one shared object. Illustration commands share the list
// illustrations: one command adds to its end, and the others work on the last entry that still
// exists. Objects can vanish during a wait, so references are kept as ObjectRef and tested again
// afterwards. Fast-forwarding drops most pauses and opens no illustrations.
struct EventCmd0x1F final : EventCmdBase {
    COMMAND(EventCmd0x1F, 318, "EventCamMove", param1, param2, delay, wait, wave)
    int param1 = 0, param2 = 0;  // from the map's upper left corner
    float delay = 0;             // seconds that the move takes
    bool wait = false;
    int wave = 0;  // an engine::EaseType
    engine::Routine Run() override {
        // The move runs as a routine of its own, so without wait the script goes on while the
        // camera is still travelling. Move reads the command's fields after its first wait, so the
        // command must outlive it.
        const engine::RoutineHandle move = EventScenario::instance().StartRoutine(Move());
        if (wait) co_await move;
    }

private:
    engine::Routine Move() const {
        const engine::Ref<BattleCameraController> camera = BattleCameraController::Main();
        // A camera that disappears counts as standing still, which ends both waits below instead
        // of holding up the script forever.
        const auto isMoving = [camera] { return camera && engine::Tween::Count(camera->object()) > 0; };
        // A tween already at work on the camera finishes first, so that moves follow one another
        // and do not pull at the camera together.
        co_await engine::While(isMoving);
        if (!camera) co_return;
        // The cast is made just for numbers from 0 to punch. Others, such as -1, give a linear
        // move.
        const bool isEase = wave >= 0 && wave <= static_cast<int>(engine::EaseType::punch);
        camera->MoveEventCamera({static_cast<float>(param1), static_cast<float>(param2)}, delay,
                                isEase ? static_cast<engine::EaseType>(wave) : engine::EaseType::linear);
        // Move ends when the camera has arrived, which is what a script with wait set is waiting
        // for.
        co_await engine::While(isMoving);
    }
};

struct EventCmd0x2C final : EventCmdBase {
    COMMAND(EventCmd0x2C, 319, "EventDescription", description, option1, option2, option3)
    std::string description;
    bool option1 = false;  // the text continues the previous caption
    bool option2 = false;  // the continued text begins in a new line
    bool option3 = false;  // the caption waits for the player
    engine::Routine Run() override {
        if (description.empty()) co_return;
        // Looks ahead for the next caption, past commands of other kinds, until Seek finds no
        // more. With a caption, a camera move and a caption whose option1 is set, the loop skips
        // the move at 1, stops at 2, and this caption is shown as ongoing.
        const EventCmd0x2C* next = nullptr;
        for (int i = 1; !next && Seek(i); ++i) next = dynamic_cast<const EventCmd0x2C*>(Seek(i));
        co_await UnderDescript::Show({.text = description,
                                      .continues = option1,
                                      .newLine = option2,
                                      .waiting = option3,
                                      .ongoing = next && next->option1});
    }
    // A skipped caption is not shown at all, so nobody has to dismiss it.
    engine::Routine Skip() override { co_return; }
};

struct EventCmd333 final : EventCmdBase {
    COMMAND(EventCmd333, 333, "DisplayInfo2", strings, uICameraEventOnNode)
    std::string strings;
    bool uICameraEventOnNode = false;  // whether a tutorial's player can touch the screen afterwards
    engine::Routine Run() override {
        if (!strings.empty()) {
            PanelPopupCenterText::ShowCenterMiddle(strings, 1);
            // Input is on while the message stands. The last line then sets what the script wants,
            // and does so even when there is no message.
            Util::UseInputOnTutorial(true);
            co_await EventScenario::Wait(1);
        }
        Util::UseInputOnTutorial(uICameraEventOnNode);
    }
};

struct EventCmd324 final : EventCmdBase {
    COMMAND(EventCmd324, 324, "UnitInfo", unitInfo, waiting)
    UnitInfo unitInfo;
    bool waiting = false;  // the message closes by itself after a while
    engine::Routine Run() override {
        StoryView* const view = EventScenario::instance().view;
        if (view && !runningScript.isFastForwardProcess)
            co_await view->ShowJoining(unitInfo.unitID, EnumData::UnitJoining::JOIN, waiting);
    }
};

// ---- Portraits, by the ids of their units

engine::Object* Portraits() {
    // The list is made at its first use, so commands can call this in any order. The result is
    // null just when there is no UI root.
    engine::Object* const root = Util::GetUIRoot();
    engine::Object* const list = root ? root->Find("PortraitList") : nullptr;
    return list || !root ? list : root->AddChild(std::make_unique<engine::Object>("PortraitList"));
}
}  // namespace
// Goes from the last child to the first, so that the indexes still to come stay valid even if
// Destroy takes a child out at once.
void RemovePortraits() {
    if (engine::Object* const list = Portraits())
        for (int i = list->childCount(); i-- > 0;) list->Child(i)->Destroy();
}
namespace {

struct PortraitCmd : EventCmdBase {
    int unitID = 0;
    float waiting = 0;  // seconds
    // The number as text is the name that EventCmd0x29 gives to a new portrait. Both places must
    // keep the same form, or portraits can no longer be moved or deleted.
    ObjectRef Find() const {
        engine::Object* const list = Portraits();
        return list ? list->Find(std::to_string(unitID)) : nullptr;
    }
    engine::Routine Pause() const {
        if (waiting > 0 && !runningScript.isFastForwardProcess) co_await EventScenario::Wait(waiting);
    }
    // Scripts place portraits on a screen of 545 by 305, from its upper left corner.
    static engine::Vec2 PlaceOnScreen(IntVector2 position) {
        // The script's y grows downwards and the screen's upwards, with the origin in the middle.
        // Position (0, 0) becomes about (-529.7, 277.2), and (545, 305) becomes about (529.7,
        // -276.2).
        return {(2 * static_cast<float>(position.x) - 545) * 0.972f,
                (275 - 1.8f * static_cast<float>(position.y)) * 1.008f};
    }
};
struct EventCmd0x29 final : PortraitCmd {
    COMMAND(EventCmd0x29, 320, "EventFaceShow", position, unitID, waiting, face)
    IntVector2 position;
    int face = 0;  // the number of the expression
    engine::Routine Run() override {
        engine::Object* const portrait = Util::InstantiateOn(PrefabsLib::m_scenario_face(), Portraits(),
                                                             {.targetName = std::to_string(unitID)});
        if (!portrait) co_return;
        // The face is found through the unit's hero. If either row is missing, the portrait still
        // appears, with whatever face the prefab has.
        const Unit* const unit = Rows<Unit>()[unitID];
        const Hero* const hero = unit ? Rows<Hero>()[unit->heroId] : nullptr;
        if (hero)
            Util::SetUITexture(portrait->Find("Face"),
                               SpritesLib::GetFaceTextureByFaceId(hero->faceId, face));
        portrait->SetLocalPosition(PlaceOnScreen(position));
        // Starts invisible, so that the tween has something to fade in from. The script does not
        // wait for the fade, just for its own waiting time.
        engine::SetAlpha(*portrait, 0);
        engine::Tween::AlphaTo(*portrait, 1, {.time = 0.5f});
        co_await Pause();
    }
};
struct EventCmd0x2A final : PortraitCmd {
    COMMAND(EventCmd0x2A, 321, "EventFaceMove", position, unitID, waiting)
    IntVector2 position;
    engine::Routine Run() override {
        const ObjectRef portrait = Find();
        if (!portrait) co_return;
        // In fast-forward the move takes no time, so the portrait is where later commands expect
        // it without two seconds of travel.
        engine::Tween::MoveTo(*portrait, PlaceOnScreen(position),
                              {.time = runningScript.isFastForwardProcess ? 0.0f : 2.0f, .isLocal = true});
        co_await Pause();
    }
};
struct EventCmd0x2B final : PortraitCmd {
    COMMAND(EventCmd0x2B, 322, "EventFaceDelete", unitInfo, waiting, unitID)
    UnitInfo unitInfo;
    engine::Routine Run() override {
        // Scripts can name the unit in either field: unitID wins, and 0 means that unitInfo holds
        // the id.
        if (unitID == 0) unitID = unitInfo.unitID;
        const ObjectRef portrait = Find();
        if (!portrait) co_return;
        engine::Tween::AlphaTo(*portrait, 0, {.time = 0.5f});
        co_await Pause();
        // The pause is what gives the fade its time: from 0.5 seconds on it can finish, and with 0
        // the portrait goes at once. RemovePortraits may have destroyed it meanwhile, hence the
        // second test.
        if (portrait) portrait->Destroy();
    }
};

// ---- Illustrations: pictures of a template, one after the other, in a frame that opens and closes

std::vector<ObjectRef> illustrations;

// Entries whose object is gone are dropped first, so the last one left is the illustration opened
// most recently. The result is empty when none is open.
ObjectRef OpenIllustration() {
    std::erase_if(illustrations, [](const ObjectRef& each) { return !each; });
    return illustrations.empty() ? ObjectRef() : illustrations.back();
}
// Waits five seconds at most, for pictures that never come to rest.
engine::Routine WaitWhile(std::function<bool()> isMoving) {
    constexpr double longest = 5;
    // This is a reference to the running clock, and the lambda keeps it as one. A copy would stand
    // still and never reach end.
    const double& now = engine::Application::instance().time().sinceStart;
    const double end = now + longest;
    co_await engine::While([=, &now] { return now < end && isMoving(); });
}
// Waits until the picture's template tells that the picture has moved into its place.
engine::Routine UntilShown(ObjectRef picture) {
    // A picture that is gone, has no template machine or does not know isFinished counts as shown.
    // Just an isFinished that is present and false holds up the script.
    return WaitWhile([picture] {
        const auto* const machine = picture ? picture->Get<engine::TemplateMachine>() : nullptr;
        return machine && machine->Has("isFinished") && !machine->Get<bool>("isFinished");
    });
}
// The arguments are taken by value because they must survive the wait. An empty or unknown name
// does nothing, so a command can open a frame without a picture.
engine::Routine ShowPicture(ObjectRef scene, std::string name, std::string texture) {
    engine::Object* const picture = scene && !name.empty() ? scene->Find(name) : nullptr;
    if (!picture) co_return;
    picture->SetActive(true);
    if (!texture.empty()) Util::SetUITexture(picture, SpritesLib::GetTexture(texture));
    co_await UntilShown(picture);
}

struct EventCmd421 final : EventCmdBase {
    COMMAND(EventCmd421, 421, "IllustStart", prefab, animation, texture, off)
    std::string prefab, animation, texture;
    bool off = false;  // only hides the picture that animation names
    engine::Routine Run() override {
        // Hiding comes before the test for fast-forward, so a picture that is already open is
        // hidden in either case.
        if (const ObjectRef open = OpenIllustration(); off) {
            if (open) Util::SetObjectVisible(open->Find(animation), false);
            co_return;
        }
        if (runningScript.isFastForwardProcess) co_return;
        const ObjectRef scene =
            Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/" + prefab));
        if (!scene) co_return;
        // Entered before the first wait, so that other commands can find and close the
        // illustration even while its frame is still opening.
        illustrations.push_back(scene);
        scene->SetActive(true);
        if (engine::Object* const frame = scene->Find("BaseForm")) co_await UntilShown(frame);
        co_await ShowPicture(scene, animation, texture);
    }
};
struct EventCmd423 final : EventCmdBase {
    COMMAND(EventCmd423, 423, "IllustInfo", animation, texture, delay)
    std::string animation, texture;
    bool delay = false;  // a moment's pause for players who have begun to hurry
    engine::Routine Run() override {
        const ObjectRef scene = OpenIllustration();
        // The name is checked before anything is hidden, so an unknown one leaves the present
        // picture in view. The frame, BaseForm, stays visible under the new picture.
        if (runningScript.isFastForwardProcess || !scene || !scene->Find(animation)) co_return;
        for (int i = 0; i < scene->childCount(); ++i)
            if (scene->Child(i)->name() != "BaseForm") scene->Child(i)->SetActive(false);
        co_await ShowPicture(scene, animation, texture);
        // Fast-forward was off at the start of this command, so it can be on here just if it began
        // while the picture was coming in.
        if (runningScript.isFastForwardProcess && delay) co_await EventScenario::Wait(0.5f);
    }
};
struct EventCmd422 final : EventCmdBase {
    COMMAND(EventCmd422, 422, "IllustDialog", targetUnitInfo, type, face, direct, waiting, dialog)
    TargetInfo targetUnitInfo;
    EnumData::DialogType type = {};
    int face = 0;
    EnumData::IllustDialogIllustDirect direct = {};
    bool waiting = false;
    std::string dialog;
    engine::Routine Run() override {
        using EnumData::DialogPortraitPosition;
        const auto speaker = targetUnitInfo.GetSpeaker();
        if (!speaker || IsUnheard()) co_return;
        co_await SayLine(*speaker, {.faceType = face,
                                    .text = dialog,
                                    .type = type,
                                    .direct = direct == EnumData::IllustDialogIllustDirect::RIGHT
                                                  ? DialogPortraitPosition::RIGHT
                                                  : DialogPortraitPosition::LEFT,
                                    .waiting = waiting,
                                    .staysInPlace = true});
        Util::UseInputOnTutorial(false);
    }
};
// Closes all illustrations that scripts have opened.
struct EventCmd424 final : EventCmdBase {
    COMMAND(EventCmd424, 424, "IllustEnd")
    engine::Routine Run() override {
        // Closes the newest first. The list shrinks with each round, and the loop ends when
        // OpenIllustration returns an empty reference.
        for (ObjectRef scene = OpenIllustration(); scene; scene = OpenIllustration()) {
            const ObjectRef closing = scene->Find("BaseFormClose");
            // BaseFormClose is a child as well and is hidden here with the rest, so it has to be
            // made active again after this loop.
            for (int i = 0; i < scene->childCount(); ++i) scene->Child(i)->SetActive(false);
            if (closing && !runningScript.isFastForwardProcess) {
                closing->SetActive(true);
                // The closing frame tells that it is done by becoming inactive. WaitWhile gives up
                // after five seconds if it never does.
                co_await WaitWhile([closing] { return closing && closing->IsActive(); });
            }
            if (scene) scene->Destroy();
            illustrations.pop_back();
        }
    }
};

}  // namespace
