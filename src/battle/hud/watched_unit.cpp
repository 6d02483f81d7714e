/*
 * Keeps a reference to one unit and draws its name, points, stats, equipment and passives. The
 * unit is chosen at the start, by Select or by a new turn, and each of these paths ends in
 * UpdateUnitInfo. The toggle decides whether a new turn may replace a unit already chosen, and its
 * setting is kept in the stored preferences. Between such redraws OnLateUpdate watches the points
 * and refreshes the meter alone.
 */
#include "battle/hud/watched_unit.h"

#include "battle/flow/unit_turn_order.h"
#include "battle/hud/bottom_unit_info.h"
#include "battle/hud/panel_unit_turn_order.h"
#include "battle/units/unit_data.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/passives.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/toggle.h"
#include "player/goods/user_runes.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "ui/widgets/heroes/stat_meters.h"

COMPONENT(WatchedUnit)

using EnumData::UnitResType;

constexpr const char* followKey = "watch_following_turn";

void WatchedUnit::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnClickFollowingTurn", &WatchedUnit::OnBtnClickFollowingTurn);
}

// A panel without a toggle counts as not following, so OnTurn then only fills an empty panel.
bool WatchedUnit::IsFollowing() const {
    const auto* const toggle = object().GetInChildren<engine::Toggle>(true);
    return toggle && toggle->value();
}
void WatchedUnit::OnStarted() {
    // With nothing stored the default of 1 applies, so following is on until the viewer turns it
    // off.
    const bool follows = engine::Stored().GetInt(followKey, 1) == 1;
    if (auto* const toggle = object().GetInChildren<engine::Toggle>(true)) toggle->SetValue(follows);
    if (UnitData* const inTurn = UnitTurns().unitTurnOwner()) Select(*inTurn);
}
void WatchedUnit::OnBtnClickFollowingTurn() {
    engine::Stored().SetInt(followKey, IsFollowing() ? 1 : 0);
    // The panel jumps to the unit in turn on a click either way, whether following was just
    // switched on or off.
    if (UnitData* const inTurn = UnitTurns().unitTurnOwner()) Select(*inTurn);
    if (auto* const order = object().GetInParents<PanelUnitTurnOrder>()) order->UpdateUI();
}

void WatchedUnit::Select(UnitData& unit) {
    m_unit = &unit;
    UpdateUnitInfo();
}
void WatchedUnit::OnTurn(UnitData* inTurn) {
    // A null argument keeps the present unit. With following off, a unit in turn is taken only if
    // none is shown yet.
    if (inTurn && (!m_unit || IsFollowing())) m_unit = inTurn;
    UpdateUnitInfo();
}

// The unit's points change while blows are still exchanged.
void WatchedUnit::OnLateUpdate() {
    if (!m_unit) return;
    const UserUnit& hero = m_unit->userUnit();
    const int hp = hero.res()[UnitResType::HP], points = hero.res()[UnitResType(hero.resourceType())];
    // The exchange stands first so that the new hp is stored even when the second test is skipped.
    // If hp falls from 120 to 90, it yields 120, the test fails and the meter is refreshed; in the
    // next frame 90 equals 90 and, with the points unchanged, the method returns.
    if (std::exchange(m_shownHp, hp) == hp && m_shownPoints == points) return;
    m_shownPoints = points;
    if (auto* const meter = object().GetInChildren<UnitStatMeter>(true)) meter->SetUserUnit(&hero);
}

void WatchedUnit::UpdateUnitInfo() const {
    if (!m_unit) return;
    const UserUnit& hero = m_unit->userUnit();
    const Unit* const row = Rows<Unit>()[m_unit->unitId()];
    Util::SetUILabel(object().Find("Name"), row ? LocalizedText(row->name) : LocalizedText());
    if (auto* const meter = object().GetInChildren<UnitStatMeter>(true)) meter->SetUserUnit(&hero);
    const engine::Object* const state = object().Find("State");
    int place = 0;
    // The order of the values must match that of the children of State. Surplus values are
    // dropped: with four children, mor and move are not shown.
    for (const int value : {hero.atk(), hero.def(), hero.inte(), hero.agi(), hero.mor(), hero.move()})
        if (state && place < state->childCount())
            Util::SetUILabel(state->Child(place++)->Find("Value"), Util::Commify(value));
    ShowEquipment(const_cast<WatchedUnit&>(*this), *m_unit);
    ShowPassives(object().Find("Passive"), hero);
}

void WatchedUnit::ShowPassives(const engine::Object* slots, const UserUnit& hero) {
    const UserRuneSlot* const runes = hero.runeSlot();
    // A hero without a rune slot gets id 0 in the fourth place.
    const int ids[] = {hero.GetUnitPassive(0), hero.GetUnitPassive(1), hero.GetUnitPassive(2),
                       runes ? runes->runeSetPassiveListId() : 0};
    for (int i = 0; slots && i < std::ssize(ids) && i < slots->childCount(); ++i) {
        auto* const icon = slots->Child(i)->GetInChildren<PassiveUI>(true);
        const PassiveList* const entry = Rows<PassiveList>()[ids[i]];
        if (!icon) continue;
        // An id without a row still sets the icon, with null and 0, so that a passive of the hero
        // shown before does not linger.
        icon->SetPassive(entry ? Rows<Passive>()[entry->passive] : nullptr, entry ? entry->val : 0);
        // The callback is replaced for empty places too, or a tap would still open the former
        // hero's tooltip. It holds a plain pointer to the row, which must stay valid as long as
        // the icon can be clicked.
        icon->OnClickCallback = {icon, [entry](SpecialStateUI&) {
                                     if (!entry) return;
                                     Util::ShowTooltip(
                                         PrefabsLib::passiveTooltip(),
                                         {.type = TooltipSubject::Type::Passive,
                                          .id = entry->passive,
                                          .passive = {.passiveId = entry->passive, .val = entry->val},
                                          .passiveList = entry});
                                 }};
    }
}
