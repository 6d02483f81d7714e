// The panel on which the player prepares a battle of the arena: he places his heroes on the map, one in each
// row, and sets the order of their turns. Part of the battle's buttons.
#pragma once

#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/objects/routine.h"
#include "ui/self_registering.h"

struct ArenaPassiveList;
struct ArenaStage;
struct UserArenaUnit;
class ReconSlot;

class ArenaBattleController : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;
    void OnDestroyed() override;

private:
    CLASS_ENUM(ArrangeMode, Arrange, Order)
    // A hero of either side. The player's heroes have no unit on the map before they are placed for the first
    // time.
    struct ArrangeUnitInfo {
        std::shared_ptr<UserUnit> userUnit;
        std::shared_ptr<UserArenaUnit> userArenaUnit;  // only for the player's heroes
        int order = -1;                                // place in the order of turns, from 0; -1: none yet
        std::optional<IntVector2> gridPos = {};        // the hero's tile, if he is placed
        UnitData* unit = nullptr;
    };
    using Party = std::vector<ArrangeUnitInfo>;
    Party& arrangeInfo() { return m_isEnemyMode ? m_enemyArrangeInfo : m_ownArrangeInfo; }
    ArrangeUnitInfo* selected();

    engine::Routine Begin();
    void InitParties();
    void InitSlots(const ArenaStage& stage);

    void SetEnemyMode(bool isEnemyMode);
    void SelectUnit(int index, bool toggle);
    void DeployUnit(int index, const SlotInfo& slot);
    engine::Routine AskAndDeploy(int index, SlotInfo slot);
    void TakeOff(ArrangeUnitInfo& hero);
    void SetOrder(int index);
    const SlotInfo* SlotAt(IntVector2 gridPos) const;

    void UpdateUI();
    void UpdateSlots();
    void UpdateDetail();

    void OnTap(IntVector2 gridPos);
    void OnFaceButton(int index);
    void OnTabChanged();
    void OnRefreshButton();
    void OnAutoArrangeButton();
    void OnGoBattleButton();
    void OnUnitInfoButton();
    void Refuse(const char* reason, ArrangeMode tab);
    engine::Routine AskAndStart();
    void StartBattle();
    void ShowTurnInfo(bool isShown) const;

    // ---- Passives of the run

    void GivePreview();
    void TakeBackPreview();
    void ApplyGlobalPassive(UserUnit& hero, Zorvik::UnitSide side, const ArenaStage& stage, UnitData* unit);
    void InitSynergy(bool isBattle);
    void Give(UserUnit& hero, int passiveListId, SpActionBase::Origin origin, UnitData* unit);
    void ApplyPassiveEffect();

    Party m_ownArrangeInfo, m_enemyArrangeInfo;
    bool m_isEnemyMode = false;
    int m_selectedIdx = -1;
    ArrangeMode m_arrangeMode = ArrangeMode::Arrange;
    std::vector<engine::Ref<ReconSlot>> m_marks;
    // Passives that are only shown while the heroes are being arranged. StartBattle removes them, and the
    // battle gives them again as recorded effects.
    std::vector<std::pair<UserUnit*, std::shared_ptr<SpActionBase>>> m_tempPassives;
    engine::RoutineHandle m_question;
};
