// What is said, and who joins the player.

#include "battle/units/unit_data.h"
#include "core/loaded_scene_check_util.h"
#include "script/event_scenario.h"
#include "script/story_view.h"
#include "script/target_info.h"
#include "ui/input_state.h"

using EnumData::DialogPortraitPosition;
using EnumData::DialogType;
using EnumData::DialogVoice;

namespace {

// Whoever is still on the way somewhere speaks after that.
engine::Routine Say(TargetInfo::Speaker speaker, StoryView::Line line) {
    EventScenario& script = EventScenario::instance();
    const engine::Ref<const UnitData> unit = speaker.unit;
    co_await engine::Until([&script, unit] { return !unit || !script.GetOngoingCmd(*unit); });
    if (!script.view) co_return;
    line.speaker = unit;
    line.unitId = speaker.unitId;
    line.faceId = speaker.faceId;
    line.name = speaker.name;
    Util::UseUIInputOnTutorial(true);
    co_await script.view->Say(line);
}

// Several lines, one after the other: the parameters of each stand at the same place of their lists.
struct EventCmd0x14 final : EventCmdBase {
    COMMAND(EventCmd0x14, 510, "UnitDialog", targetUnitInfo, type, face, waiting, forbidBattleCamMove, voice,
            dialog, direct, uiCameraEventOn)
    std::vector<TargetInfo> targetUnitInfo;
    std::vector<DialogType> type;
    std::vector<int> face;
    std::vector<bool> waiting, forbidBattleCamMove;
    std::vector<DialogVoice> voice;
    std::vector<std::string> dialog;
    std::vector<DialogPortraitPosition> direct;
    bool uiCameraEventOn = false;  // the input of players who are being taught, after it

    engine::Routine Run() override {
        const bool isBattle = LoadedSceneCheckUtil::isBattleState();
        for (std::size_t i = 0; i < targetUnitInfo.size() && !runningScript.isFastForwardProcess; ++i) {
            const auto speaker = targetUnitInfo[i].GetSpeaker();
            if (!speaker || (isBattle && (!speaker->unit || !speaker->unit->isActive()))) continue;
            const auto at = [i](const auto& list) {
                return i < list.size() ? list[i] : typename std::decay_t<decltype(list)>::value_type();
            };
            co_await Say(*speaker, {.faceType = at(face),
                                    .text = at(dialog),
                                    .type = at(type),
                                    .direct = at(direct),
                                    .voice = at(voice),
                                    .waiting = at(waiting),
                                    .movesCamera = isBattle && !at(forbidBattleCamMove)});
        }
        Util::UseInputOnTutorial(uiCameraEventOn);
    }
};

// One line, by the first who is there, or else by the first who can speak at all.
struct EventCmd0x15 final : EventCmdBase {
    COMMAND(EventCmd0x15, 511, "UnitDialogCenter", targetUnitInfo, type, face, waiting, dialog,
            uiCameraEventOn, direct)
    std::vector<TargetInfo> targetUnitInfo;
    DialogType type = {};
    int face = 0;
    bool waiting = false;
    std::string dialog;
    bool uiCameraEventOn = false;
    DialogPortraitPosition direct = DialogPortraitPosition::AUTO;

    engine::Routine Run() override {
        std::optional<TargetInfo::Speaker> speaker;
        for (const TargetInfo& each : targetUnitInfo) {
            const auto candidate = each.GetSpeaker();
            if (!candidate || (speaker && !candidate->unit)) continue;
            speaker = candidate;
            if (speaker->unit) break;
        }
        if (speaker && !runningScript.isFastForwardProcess)
            co_await Say(
                *speaker,
                {.faceType = face, .text = dialog, .type = type, .direct = direct, .waiting = waiting});
        Util::UseInputOnTutorial(uiCameraEventOn);
    }
};

// Whether a hero has something to say when it falls.
struct EventCmd0x1B final : EventCmdBase {
    COMMAND(EventCmd0x1B, 512, "UnitRetreatSetting", targetUnitInfo, flag)
    TargetInfo targetUnitInfo;
    bool flag = false;
    void Do() override {
        if (UnitData* const unit = targetUnitInfo.GetUnit()) unit->userUnit().showDefeatMsg = flag;
    }
};

struct EventCmd0x20 final : EventCmdBase {
    COMMAND(EventCmd0x20, 513, "UnitFaceChange")
};

// Heroes who join the player, fall or come back: the player is told, one after the other.
struct EventCmd0x3B final : EventCmdBase {
    COMMAND(EventCmd0x3B, 501, "UnitAdd", unitID, joining)
    std::vector<int> unitID;
    EnumData::UnitJoining joining = {};
    engine::Routine Run() override {
        for (const int id : unitID)
            if (StoryView* const view = EventScenario::instance().view;
                view && !runningScript.isFastForwardProcess)
                co_await view->ShowJoining(id, joining);
    }
};

}  // namespace
