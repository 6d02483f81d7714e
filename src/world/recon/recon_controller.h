// The map of a coming battle with both sides on it, in the scene "Recon": the player is about to attack a
// town or a battle field, or arranges a defence. WorldMapControlFlow knows the place, SceneDataPipe the
// battle's mode.
#pragma once

#include "core/enums/units.h"
#include "script/event_cmd_base.h"
#include "ui/widgets/buttons/countdown_icons.h"

class UnitData;
class UserTown;

class ReconController : public engine::Component {
public:
    using TacticsType = EnumData::TacticsType;

    static void Describe(engine::ComponentClass& type);
    static ReconController* instance() { return ms_instance; }  // null in other scenes

    CLASS_ENUM(ReconState, Atk, Def)
    ReconState curReconState() const { return m_curReconState; }
    TacticsType curDefenceTacticsType() const { return m_curDefenceTacticsType; }

    static int GetChangeMatchingCost();  // the price of another opponent, in silver
    // asks whether to pay for another opponent; true when it is paid
    static engine::RoutineOf<bool> PayForRematch();
    void GoWorldmap();
    int GetRemainTime() const;  // seconds left to decide whether to attack

    // Call it after other heroes were picked or another route was chosen: all units are placed anew.
    void UpdateAndDrawUnitSlots();

    void OnStarted() override;
    void OnDestroyed() override { LeadBackToDeck(false); }
    void OnApplicationPause(bool paused) override;

private:
    engine::Routine Load();
    engine::Vec2 KeepPlacesInView(engine::Vec2 center) const;
    void FocusLeaderUnit() const;
    void PlayBGM(bool isOn);

    // ---- Panels beside the map
    engine::Object* Part(std::string_view path) const;
    void UpdateUI();
    void UpdateLootUI();
    void UpdateBattleFieldLootUI(const struct BattleField& field);
    void UpdateMatchingMoneyUI();
    void ShowPanels(bool isShown);

    // ---- Units on the map
    void CreateSlots(int commandId, bool isOwn);
    void Run(std::initializer_list<int> commandIds, bool isOnlyFirstScene = false);
    void CreateDefenderOwnUnits();
    void CreateDefenderAllyUnits();
    void ArrangeDefence(class BattleFieldDefenceController& defence);
    void Look(UnitData* unit);  // selects a tapped unit and shows its data

    // ---- Two ways to defend a town
    void SetCurDefenceTacticsType(TacticsType type);
    int GetTacticCounts() const;
    void OnClickTypeA() { OnTypeButtonClicked(TacticsType::A); }
    void OnClickTypeB() { OnTypeButtonClicked(TacticsType::B); }
    void OnTypeButtonClicked(TacticsType type);
    engine::Routine UpdateTacticType(TacticsType type);

    // ---- Another opponent, and the time to decide
    void RematchingEnemy();
    engine::Routine RematchTown();
    engine::Routine ChangeBattleField();
    void RenewRecon();
    void SetTimer();
    void UpdateRemainTimer();
    void ShowTimeUpPopup();

    // ---- Ways to other screens
    void OpenBattleDeck();
    engine::Routine OpenBattleFieldDeck();
    void ShowBattleDeck();
    void LeadBackToDeck(bool isLeading);
    void ShowSoldierDeck();
    void GoTown();

    static inline engine::Ref<ReconController> ms_instance;
    ReconState m_curReconState = ReconState::Atk;
    TacticsType m_curDefenceTacticsType = TacticsType::A;
    engine::Ref<engine::Object> m_attack, m_defence, m_slots, m_unitInfo;
    std::string m_script;
    EventScenes m_scenes;
    std::vector<EventCmdBase*> m_applied;  // commands to revert before others are applied
    std::vector<UnitData*> m_defenders;    // units placed without a command
    engine::RoutineHandle m_request;
};

// The time left to decide, on the screen where the player picks the attackers. The child "Value" shows the
// seconds.
class ReconTime : public CountdownIcon {
public:
    void ShowIcon() override;
};
