/*
 * Writes a hero's name into a list cell and keeps a copy of the cell's data, from which OnClick
 * later takes both the callback and the hero.
 */
#include "ui/widgets/heroes/unit_name_list_item.h"

#include "core/battle/scene_data_pipe.h"
#include "data/tables/units.h"
#include "player/units/user_unit.h"
#include "ui/widget_util.h"

COMPONENT(UnitNameListItem)

void UnitNameListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &UnitNameListItem::OnClick);
}

void UnitNameListItem::UpdateData(const UnitNameCellData& data) {
    m_data = data;
    const SceneDataPipe& battle = TheBattle();
    // Deaths are marked in scenario mode only. The hero must not be null, as it is read without a
    // check.
    const bool hasFallen = battle.isScenarioMode() && battle.CheckDeadUnit(data.unit->id);
    constexpr engine::Color gold{1, 0.89f, 0.56f}, white, grey{0.5f, 0.5f, 0.5f};
    Util::SetObjectVisible(object().Find("focus"), data.isSelected);
    // Selection goes before death, so a fallen hero that is selected is gold and not grey.
    Util::SetUILabel(object().Find("name"),
                     data.isSelected ? gold
                     : hasFallen     ? grey
                                     : white,
                     data.unit->unitInfo()->name);
}
