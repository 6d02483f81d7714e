/*
 * Fills a row with a unit's name and colours it by the unit's state. SetUserUnit ends with
 * SetIsSelected, so a row that gets another unit loses the old mark and colour.
 */
#include "ui/widgets/unit_name_list_item.h"

#include "core/scene_data_pipe.h"
#include "data/tables/units.h"
#include "player/user_unit.h"
#include "ui/widget_util.h"

COMPONENT(UnitNameListItem)

void UnitNameListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &UnitNameListItem::OnClick);
    type.Operation("OnDoubleClick", &UnitNameListItem::OnDoubleClick);
}

void UnitNameListItem::SetUserUnit(std::shared_ptr<UserUnit> unit) {
    m_unit = std::move(unit);
    Util::SetUILabel(object().Find("name"), m_unit ? LocalizedText(m_unit->unitInfo()->name) : "");
    SetIsSelected(false);
}
void UnitNameListItem::SetIsSelected(bool isSelected) const {
    const SceneDataPipe& battle = SceneDataPipe::instance();
    // Counts only in scenario mode. m_unit is tested first, as an empty row has no id to ask for.
    const bool hasFallen = m_unit && battle.isScenarioMode() && battle.CheckDeadUnit(m_unit->id);
    constexpr engine::Color gold{1, 0.89f, 0.56f}, white, grey{0.5f, 0.5f, 0.5f};
    Util::SetObjectVisible(object().Find("focus"), isSelected);
    // Selection wins over the grey of a fallen unit.
    Util::SetLabelColor(object().Find("name"), isSelected ? gold : hasFallen ? grey : white);
}
