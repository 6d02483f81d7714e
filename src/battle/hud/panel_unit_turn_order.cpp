#include "battle/hud/panel_unit_turn_order.h"

#include "battle/flow/control_flow.h"
#include "battle/units/unit_data.h"
#include "core/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/permanent_data.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/unit_ui.h"

COMPONENT(PanelUnitTurnOrder)

using EnumData::StatType;
using Zorvik::UnitSide;

void PanelUnitTurnOrder::Describe(engine::ComponentClass& type) {
    type.Operation("ShowNextStat", &PanelUnitTurnOrder::ShowNextStat);
}

void PanelUnitTurnOrder::OnCreated() {
    ControlFlow& turns = ControlFlow::instance();
    for (engine::Event<>* const event :
         {&turns.OnUpdatedUnitTurnOrder, &turns.OnTurnCycleCompleted, &turns.OnTurnOwnerChanged,
          &turns.OnUnitTurnCompleted, &turns.OnUnitTagCompleted, &turns.OnUnitActionCompleted})
        event->Add({this, &PanelUnitTurnOrder::UpdateUI});
}

void PanelUnitTurnOrder::ShowNextStat() {
    m_descType = static_cast<StatType>((ToInt(m_descType) + 1) % (ToInt(StatType::NONE) + 1));
    UpdateUI();
}

static LocalizedText Describe(const UnitData& unit, StatType what) {
    const UserUnit& hero = unit.userUnit();
    switch (what) {
        case StatType::ATK:
            return std::to_string(hero.atk());
        case StatType::DEF:
            return std::to_string(hero.def());
        case StatType::INT:
            return std::to_string(hero.inte());
        case StatType::AGI:
            return std::to_string(hero.agi());
        case StatType::MOR:
            return std::to_string(hero.mor());
        case StatType::MOVE:
            return std::to_string(hero.move());
        default:
            const Unit* const row = PermanentData::instance().units[unit.unitId()];
            return row ? LocalizedText(row->name) : LocalizedText();
    }
}

void PanelUnitTurnOrder::UpdateUI() {
    engine::Object* const grid = object().Find("Order");
    const ControlFlow& turns = ControlFlow::instance();
    if (!object().IsActive() || !grid || runningBattle.isEndBattle) return;
    Util::SetUILabel(object().Find("Title/Label"),
                     m_descType == StatType::NONE ? LocalizedText("이름")
                                                  : LocalizedText(EnumData::GetEnumDescription(m_descType)));
    Extensions::DeleteChild(*grid);
    for (const UnitData* const unit : turns.unitTurnOrder) {
        if (!unit) continue;
        const engine::Object* const card =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Battle/UnitTurnOrder"), grid);
        if (!card) return;
        const bool isOwnGroup = unit->unitSide() == UnitSide::OWN || unit->unitSide() == UnitSide::ALLY;
        const bool isActing = unit == turns.unitTurnOwner();
        constexpr engine::Color own{0.643f, 0.024f, 0.024f, 0.588f}, enemy{0, 0.22f, 0.596f, 0.588f},
            fallen{0.5f, 0.5f, 0.5f}, acting{1, 0.894f, 0}, white;
        if (auto* const face = card->GetInChildren<UnitUI>(true))
            face->SetUnit(unit->unitId(), unit->userUnit().skinItemId);
        Util::SetUISpriteColor(card->Find("Color"), isOwnGroup ? own : enemy);
        Util::SetObjectVisible(card->Find("Focus"), isActing);
        Util::SetObjectVisible(card->Find("RetreateIcon"), !unit->isAlive());
        Util::SetUILabel(card->Find("Desc"),
                         !unit->isAlive() ? fallen
                         : isActing       ? acting
                                          : white,
                         ::Describe(*unit, m_descType));
    }
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
}
