// Before a battle of the arena the player puts his heroes on the map, one to a row, and says in which order
// they act. Stands among the battle's buttons, and is seen while that goes on.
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
    // A hero of either side. Those of the player have no unit on the map before they are first placed.
    struct ArrangeUnitInfo {
        std::shared_ptr<UserUnit> userUnit;
        std::shared_ptr<UserArenaUnit> userArenaUnit;  // of the player's only
        int order = -1;                                // from 0; -1: none yet
        std::optional<IntVector2> gridPos = {};        // where it stands, if it does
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

    // ---- What the run gives to those who fight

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
    // Shown while the heroes are arranged; the battle gives them anew, on the record.
    std::vector<std::pair<UserUnit*, std::shared_ptr<SpActionBase>>> m_tempPassives;
    engine::RoutineHandle m_question;
};
