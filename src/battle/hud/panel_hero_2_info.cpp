/*
 * Fills the panel with the details, face, troop meter and job description of the leader on the
 * player's side, afresh at each opening.
 */
#include "battle/hud/panel_hero_2_info.h"

#include "battle/hud/unit_slot.h"
#include "battle/units/troop_man.h"
#include "data/tables/jobs.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/stat_meters.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(PanelHero2Info)

void PanelHero2Info::Describe(engine::ComponentClass& type) {
    ZorvikUIPanel::Describe(type);
    type.Field("isUnitInfo", &PanelHero2Info::isUnitInfo);
}

void PanelHero2Info::ShowPanelImpl() {
    const UnitData* const leader = TroopMan::instance().GetLeaderUnit(Zorvik::UnitSide::OWN);
    engine::Object* const main = object().Find("Main");
    // Done before the return, so that without a leader the part is hidden and doesn't show stale
    // details.
    Util::SetObjectVisible(main, leader);
    if (!leader || !main) return;
    const UserUnit& hero = leader->userUnit();
    UnitSlot::ShowDetails(*main, *leader);
    if (auto* const face = main->GetInChildren<UnitUI>(true)) face->SetUserUnit(&hero);
    if (auto* const meter = main->GetInChildren<TroopsStatMeter>(true)) meter->SetUserUnitInBattle(hero);
    Util::SetObjectVisible(main->Find("Conts"), isUnitInfo);
    // The text is set even while it is hidden; a hero without a job gets an empty one.
    Util::SetUILabel(main->Find("Conts"), hero.job() ? LocalizedText(hero.job()->desc) : LocalizedText());
}
