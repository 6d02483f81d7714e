// Shows the possible actions of the selected unit: marks on tiles, expected damage, and all other units
// faded.
#pragma once

#include "battle/rules/attack_result.h"
#include "battle/show/tile_marks.h"
#include "core/singleton.h"

namespace nAI {
class ActionSearch;
}

class SelectionDisplay : public SceneSingleton<SelectionDisplay> {
public:
    SelectionDisplay();
    ~SelectionDisplay() override;

    TileMarks& marks() const { return *m_marks; }
    std::vector<const UnitData*> targets() const;  // whom the unit could strike or help

    // These functions show nothing while the battle hurries.
    void ShowMoveSelection(UnitData& unit);  // where it can go, and whom it could strike from there
    // whom it could strike from where it stands
    void ShowAttackSelection(UnitData& unit, bool withPincerSelection);
    void ShowPincerSelection(UnitData& unit);
    void ShowMultiTargetNormalAttackSelection(UnitData& unit, UnitData& target);
    void ShowArtificeSelection(UnitData& unit, int skillId);  // shows the possible targets of the skill
    // whom the item can be used on; 0: none is chosen yet
    void ShowItemSelection(UnitData& unit, int itemId);
    // Whom a skill that strikes an area would reach around that target.
    void ShowMultiTargetArtificeSelection(UnitData& unit, UnitData& target, int skillId);
    void HideAllSelection();

    void OnCreated() override;

private:
    using Units = std::vector<UnitData*>;
    void Expect(UnitData& unit, UnitData& target, const UnitData& baseTarget, int count = 1, int index = 0,
                bool isAddEffectGrid = false);
    void ExpectArtifice(UnitData& unit, UnitData& target, int skillId);
    void Keep(const UnitData& unit, IntVector2 pincered);
    void ShowReach(const UnitData& unit);
    void ShowPreparedSkill(const UnitData& unit);
    void Finish(UnitData* unit);
    void ShowBestTarget(UnitData& unit, int skillId = 0);

    engine::Ref<TileMarks> m_marks;
    // Forecasts: at most one for each unit, and for an item one for each kind of points.
    std::vector<ExpectDmg> m_expected;
    Units m_exempted;  // units that don't fade
    std::unique_ptr<nAI::ActionSearch> m_search;
    UnitData* m_bestTarget = nullptr;
};
