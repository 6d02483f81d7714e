// The map of a coming battle, with both sides on it: before the player attacks somebody's town, or as the
// player arranges the defence of one. Scene "Recon". WorldMapControlFlow knows the town, SceneDataPipe the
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
    static ReconController* instance() { return ms_instance; }  // none in other scenes

    CLASS_ENUM(ReconState, Atk, Def)
    ReconState curReconState() const { return m_curReconState; }
    TacticsType curDefenceTacticsType() const { return m_curDefenceTacticsType; }

    static int GetChangeMatchingCost();              // silver, for somebody else to attack
    static engine::RoutineOf<bool> PayForRematch();  // … which the player is asked for
    void GoWorldmap();
    int GetRemainTime() const;  // seconds to decide whether to attack

    // Places everybody anew, after others were picked or another way is defended.
    void UpdateAndDrawUnitSlots();

    void OnStarted() override;
    void OnDestroyed() override { LeadBackToDeck(false); }
    void OnApplicationPause(bool paused) override;

private:
    engine::Routine Load();
    engine::Vec2 KeepPlacesInView(engine::Vec2 center) const;
    void FocusLeaderUnit() const;
    void PlayBGM(bool isOn);

    // ---- What is shown beside the map
    engine::Object* Part(std::string_view path) const;
    void UpdateUI();
    void UpdateLootUI();
    void UpdateBattleFieldLootUI(const struct BattleField& field);
    void UpdateMatchingMoneyUI();
    void ShowPanels(bool isShown);

    // ---- Who stands there
    void CreateSlots(int commandId, bool isOwn);
    void Run(std::initializer_list<int> commandIds, bool isOnlyFirstScene = false);
    void CreateDefenderOwnUnits();
    void CreateDefenderAllyUnits();
    void ArrangeDefence(class BattleFieldDefenceController& defence);
    void Look(UnitData* unit);  // the player sees who a tapped one is

    // ---- Two ways to defend a town
    void SetCurDefenceTacticsType(TacticsType type);
    int GetTacticCounts() const;
    void OnClickTypeA() { OnTypeButtonClicked(TacticsType::A); }
    void OnClickTypeB() { OnTypeButtonClicked(TacticsType::B); }
    void OnTypeButtonClicked(TacticsType type);
    engine::Routine UpdateTacticType(TacticsType type);

    // ---- Somebody else to attack, and the time to decide
    void RematchingEnemy();
    engine::Routine RematchTown();
    engine::Routine ChangeBattleField();
    void RenewRecon();
    void SetTimer();
    void UpdateRemainTimer();
    void ShowTimeUpPopup();

    // ---- Ways on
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
    std::vector<EventCmdBase*> m_applied;  // of the scenes: taken back before others come
    std::vector<UnitData*> m_defenders;    // whom no command has placed
    engine::RoutineHandle m_request;
};

// That time, on the screen where the player picks who attacks. Its "Value" counts it.
class ReconTime : public CountdownIcon {
public:
    void ShowIcon() override;
};
