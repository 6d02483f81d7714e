// Commands for dialogue, and for heroes who join the player.

#include "script/commands/dialogue.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/localization.h"
#include "data/tables/story.h"
#include "data/tables/units.h"
#include "modes/instances/instance_run.h"
#include "player/contests/opponent_user_data.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "script/commands/decisions.h"
#include "script/commands/ongoing.h"
#include "script/event_scenario.h"
#include "social/stages/panel_ambition.h"
#include "ui/input_state.h"

using EnumData::DialogPortraitPosition;
using EnumData::DialogType;
using EnumData::DialogVoice;

// Plays spoken lines, questions to the player and news about heroes. The line commands turn their
// targets into a speaker and pass the text to SayLine, which waits until a walking unit has
// arrived and then hands the line to the story view. They ask IsUnheard first, which holds during
// fast-forward and in an instance run; SayLine doesn't ask it, so a new caller has to. The
// question command leaves the answer in lastSelectionVar of the scenario, then saves it under a
// flag and updates the ambition gauge. ExtractJoiningUnits reads the joining heroes from scenes
// without running them.
bool IsUnheard() { return runningScript.isFastForwardProcess || InstanceRun::IsOn(); }

// Both parameters are taken by value because Speak returns this routine without awaiting it, so
// its temporaries are gone before the line is over. Speaker, unitId and faceId of the line are
// filled in here; callers leave them empty.
engine::Routine SayLine(TargetInfo::Speaker speaker, StoryView::Line line) {
    EventScenario& script = EventScenario::instance();
    const engine::Ref<const UnitData> unit = speaker.unit;
    co_await UntilFree(unit);
    // Tested only after the wait, since the view can go while the unit is still walking. Then the
    // input isn't touched either.
    if (!script.view) co_return;
    line.speaker = unit;
    line.unitId = speaker.unitId;
    line.faceId = speaker.faceId;
    Util::UseUIInputOnTutorial(true);
    co_await script.view->Say(line);
    // The unit may have gone while its line was shown, so the Ref is tested again.
    if (unit && unit->figure && LoadedSceneCheckUtil::isBattleState()) unit->figure->Enqueue("FsmStart");
}

namespace {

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
    bool uiCameraEventOn = false;  // whether a tutorial's player can touch the screen afterwards

    engine::Routine Run() override {
        const bool isBattle = LoadedSceneCheckUtil::isBattleState();
        // IsUnheard is asked again before each line: a fast-forward that begins during one line
        // drops the lines after it.
        for (std::size_t i = 0; i < targetUnitInfo.size() && !IsUnheard(); ++i) {
            const auto speaker = targetUnitInfo[i].GetSpeaker();
            // In a battle only units that are active on the map speak; elsewhere a speaker needs
            // no unit. Only this line is left out, and the next one still gets its turn.
            if (!speaker || (isBattle && (!speaker->unit || !speaker->unit->isActive()))) continue;
            // A list may be shorter than targetUnitInfo; what is missing gets the empty value of
            // its type. With three targets and one face, the second and third line have face 0,
            // and without forbidBattleCamMove the camera moves in battles.
            const auto at = [i](const auto& list) {
                return i < list.size() ? list[i] : typename std::decay_t<decltype(list)>::value_type();
            };
            co_await SayLine(*speaker, {.faceType = at(face),
                                        .text = at(dialog),
                                        .type = at(type),
                                        .direct = at(direct),
                                        .voice = at(voice),
                                        .waiting = at(waiting),
                                        .movesCamera = isBattle && !at(forbidBattleCamMove)});
        }
        // Reached even when no line was said, so that a tutorial's input is in the state the
        // script asks for after a fast-forward, too.
        Util::UseInputOnTutorial(uiCameraEventOn);
    }
};

// A single line, said by the first target who stands on the map, or else by the first who can speak at all.
struct SingleLineCmd : EventCmdBase {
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
            const bool isThere = candidate && candidate->unit && candidate->unit->isActive();
            // The first candidate is kept as a fallback, and from then on only one who is on the
            // map replaces it. With A and B off the map and C on it, A is kept, B is passed over,
            // and C takes the place of A and ends the search.
            if (!candidate || (speaker && !isThere)) continue;
            speaker = candidate;
            if (isThere) break;
        }
        // An unheard line goes straight on to the input setting, whether or not somebody could
        // have said it.
        if (!IsUnheard()) {
            if (!speaker) co_return;  // nobody can speak: the input stays as it is
            co_await Speak(*speaker);
        }
        Util::UseInputOnTutorial(uiCameraEventOn);
    }

protected:
    // Camera, voice and shown name aren't set here and so keep the defaults of StoryView::Line. A
    // derived command overrides this to set more, while Run keeps the choice of the speaker.
    virtual engine::Routine Speak(TargetInfo::Speaker speaker) {
        return SayLine(
            speaker, {.faceType = face, .text = dialog, .type = type, .direct = direct, .waiting = waiting});
    }
};
struct EventCmd0x15 final : SingleLineCmd {
    COMMAND(EventCmd0x15, 511, "UnitDialogCenter", targetUnitInfo, type, face, waiting, dialog,
            uiCameraEventOn, direct)
};
// A single line that can be shown with another face or name.
struct EventCmd500 final : SingleLineCmd {
    // Shares its name with EventCmd0x15; they differ in their number, 500 and 511, and in the last
    // three parameters here.
    COMMAND(EventCmd500, 500, "UnitDialogCenter", targetUnitInfo, type, face, waiting, dialog,
            uiCameraEventOn, direct, forbidBattleCamMove, showFaceName, showNickname)
    bool forbidBattleCamMove = false;
    std::string showFaceName, showNickname;

protected:
    engine::Routine Speak(TargetInfo::Speaker speaker) override {
        return SayLine(speaker, {.faceType = face,
                                 .faceName = showFaceName,
                                 .name = showNickname,
                                 .text = dialog,
                                 .type = type,
                                 .direct = direct,
                                 .waiting = waiting,
                                 .movesCamera = LoadedSceneCheckUtil::isBattleState() && !forbidBattleCamMove,
                                 .staysInPlace = true});
    }
};

// A question to the player. The Case commands after it are the branches of its answers.
struct EventCmd0x12 final : EventCmdBase {
    COMMAND(EventCmd0x12, 204, "Selection", unitID, selection, question, saveFlagID)
    int unitID = 0;  // the unit that asks: Units id, a place in the deck, or a group or 65535 for its leader
    std::string selection, question;  // selection has a line for each answer
    std::vector<int> saveFlagID;      // 0: the device remembers the decision

    engine::Routine Run() override {
        EventScenario& script = EventScenario::instance();
        // When nothing is asked, lastSelectionVar keeps the value of an earlier question and
        // nothing is saved.
        if (script.isSkippingScenes() || !script.view) co_return;
        // Only the first id decides whether the game data has a flag for this question; an empty
        // list and a leading 0 both lead to the flag made from the script.
        const int flag = saveFlagID.empty() || saveFlagID[0] == 0 ? LocalSaveFlag() : saveFlagID[0];
        const auto& saved = (*Mine().saveflags)[flag];
        // -1 stands for a question that hasn't been answered yet, as 0 is already the first
        // answer.
        const int before = saved ? saved->saveValue : -1;
        // The gauge appears before the question, while the player still chooses. It is held in a
        // Ref because it may be gone by the time the answer comes.
        engine::Ref<PanelAmbition> gauge = ShowAmbition(flag);
        std::vector<std::string> choices;
        const std::string lines = Localization::Get(selection);
        for (const std::string_view line : text::Split(lines, '\n')) choices.emplace_back(line);
        script.lastSelectionVar = co_await script.view->Ask(
            {.faceId = FaceOfSpeaker(), .text = question, .choices = std::move(choices), .before = before});
        // A player who repeats the saved answer stays in fast-forward. Another answer ends it, and
        // so does a first one, since it differs from -1: the story may now go a way that the
        // player hasn't seen.
        if (script.lastSelectionVar != before) script.SetFastForward(false);
        std::optional<bool> isSaved = true;
        // A question in a battle without a flag in the game data has 0 on both sides of this
        // comparison, so neither branch saves it.
        if (flag != LocalSaveFlag())
            isSaved = co_await SaveChoice(saveFlagID, script.lastSelectionVar);
        else if (flag != 0)
            Mine().saveflags->RegisterClientSaveFlag(flag, script.lastSelectionVar);
        // Only a missing reply of the server fails the command. A refusal, which is false and not
        // empty, lets the script go on, but the ambition then doesn't change.
        if (!isSaved) Fail();
        const int change = isSaved.value_or(false) ? ChangeOfAmbition(flag, script.lastSelectionVar) : 0;
        // ShowAmbition looks at the first answer only. If that changes nothing and the second
        // changes the ambition by 5, there is no gauge yet when the second is chosen, and it is
        // made here.
        if (!gauge && change != 0) {
            gauge = PanelAmbition::CreateInstance();
            co_await engine::NextFrame();  // the new gauge first shows the ambition before the change
        }
        // A gauge that is already up is updated with 0 as well, when the chosen answer changes
        // nothing or wasn't saved.
        if (gauge) co_await gauge->UpdateGuage(change, flag);
    }

private:
    // Answers count from 0 and pick the value of the same number: 2 gives value2_Ambition. An
    // answer outside 0 to 3, a flag without a row and any other storybook give 0, which callers
    // treat as no change.
    static int ChangeOfAmbition(int flag, int choice) {
        const SaveFlag* const row = Rows<SaveFlag>()[flag];
        if (!row || TheBattle().storybookId != ClientConst::STORYBOOK_ZORVIK) return 0;
        const int changes[] = {row->value0_Ambition, row->value1_Ambition, row->value2_Ambition,
                               row->value3_Ambition};
        return choice >= 0 && choice < std::ssize(changes) ? changes[choice] : 0;
    }
    // none when the first answer doesn't change the ambition
    static PanelAmbition* ShowAmbition(int flag) {
        PanelAmbition* const gauge =
            ChangeOfAmbition(flag, 0) != 0 ? PanelAmbition::CreateInstance() : nullptr;
        if (gauge) gauge->UpdateGuage(flag);
        return gauge;
    }

    // The flag of a decision that has none in the game data: the question's place in the scenario's script. 0
    // in battles, whose own questions are forgotten.
    int LocalSaveFlag() const {
        if (!LoadedSceneCheckUtil::isScenarioMap() || !TheBattle().isScenarioMode()) return 0;
        auto questions = EventScenario::Find<EventCmd0x12>(EventScenario::instance().scenes());
        // Only questions without a flag of their own are counted. Adding or removing one of them
        // in a script shifts the flags of those after it, and remembered answers then belong to
        // other questions.
        std::erase_if(questions, [](const EventCmd0x12* each) {
            return !each->saveFlagID.empty() && each->saveFlagID[0] != 0;
        });
        const auto place = std::ranges::find(questions, this) - questions.begin();
        constexpr int scenarios = 100000, questionsOfEach = 100;
        // Each scenario has a hundred numbers. In scenario 1200345 the third such question has
        // place 2: 345 * 100 + 2 + 1 = 34503. Adding 1 keeps the result from being 0, which means
        // no flag.
        return TheBattle().scenarioId % scenarios * questionsOfEach + static_cast<int>(place) + 1;
    }
    // Heroes of players have the face of the skin that they wear; a unit that the script names has its usual
    // face.
    int FaceOfSpeaker() const {
        constexpr int nobody = ClientConst::EVENT_UNIT_NOTHING, firstGroup = 1024, lastGroup = 1030;
        const SceneDataPipe& battle = TheBattle();
        const MyUserData& mine = Mine();
        const auto& leaders = EventScenario::instance().mapVariable;
        // Must be tested before the range of groups below, which contains 1024, 1025 and 1027 too.
        // What is left of that range, 1026 and 1028 to 1030, means the enemy's leader.
        const bool isOurLeader = unitID == nobody || unitID == 1024 || unitID == 1025 || unitID == 1027;
        if (isOurLeader)
            return FaceOf(&mine, leaders.nOwnLeaderID != 0 ? leaders.nOwnLeaderID : ClientConst::ZORVIK);
        if (unitID >= firstGroup && unitID <= lastGroup) {
            using enum EnumData::BattleMode;
            constexpr EnumData::BattleMode againstPlayers[] = {Siege, Sham, AnnihilationWar, BattleField};
            // Only in these modes is the enemy's leader looked up among the opponent's heroes,
            // whose skin then counts; otherwise the leader gets the usual face.
            const bool isPlayer =
                std::ranges::find(againstPlayers, battle.battleMode()) != std::end(againstPlayers);
            return FaceOf(isPlayer ? &OpponentUserData::instance() : nullptr, leaders.nEnemyLeaderID);
        }
        // In battles a place in the deck goes before a Units id, so a small number finds the hero
        // in that place first. If there is none, 0 stands for the lead hero and other numbers are
        // Units ids.
        const auto srl = battle.GetSurvivalUnitSrl(unitID);
        const UserUnit* const hero =
            srl && LoadedSceneCheckUtil::isBattleState() ? battle.GetUserUnit(*srl) : nullptr;
        if (hero) return FaceOf(&mine, hero->id);
        return unitID == 0 ? FaceOf(&mine, ClientConst::ZORVIK) : FaceOf(nullptr, unitID);
    }
    // An owner who is null or doesn't have the hero leads to the usual face.
    static int FaceOf(const UserData* owner, int unitId) {
        const UserUnit* const hero = owner ? owner->units->GetUserUnitFromID(unitId).get() : nullptr;
        return hero ? PermanentDataUtil::GetFaceIdFromUnitIdAndSkinItemId(unitId, hero->skinItemId)
                    : PermanentDataUtil::GetFaceIdFromUnitId(unitId);
    }
};

// Sets whether a hero has last words when defeated.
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

// News of heroes, each in a window of its own.
struct EventCmd0x3B final : EventCmdBase {
    COMMAND(EventCmd0x3B, 501, "UnitAdd", unitID, joining)
    std::vector<int> unitID;
    EnumData::UnitJoining joining = {};
    engine::Routine Run() override {
        for (const int id : unitID) {
            StoryView* const view = EventScenario::instance().view;
            const bool isMine = Mine().units->GetSrlFromID(id) != 0;
            const bool isAboutMine = joining != EnumData::UnitJoining::JOIN;
            // View and fast-forward are tested for each hero, as either can change while the
            // window before is open. News of a joining hero doesn't depend on whether the player
            // has the hero already; other news does.
            if (!view || runningScript.isFastForwardProcess || (isAboutMine && !isMine)) co_return;
            co_await view->ShowJoining(id, joining);
        }
    }
};

}  // namespace

// Keeps the order in which the heroes first appear and names each once: commands with 3, 5 and 5,
// 7 give 3, 5, 7. Disabled commands don't count.
std::vector<int> EventScenario::ExtractJoiningUnits(const EventScenes& scenes) {
    std::vector<int> units;
    for (const EventCmd0x3B* const each : Find<EventCmd0x3B>(scenes))
        if (each->enable && each->joining == EnumData::UnitJoining::JOIN)
            for (const int id : each->unitID)
                if (std::ranges::count(units, id) == 0) units.push_back(id);
    return units;
}
