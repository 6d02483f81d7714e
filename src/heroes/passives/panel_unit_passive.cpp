/*
 * Draws the passive effects of userUnit() as a foldable list and opens the popups that explain or
 * change them. UpdateUI gets the rows of each group from the functions in groups and hands one
 * list line at a time to ShowGroup or ShowRow. The fold flags and the filter live in the panel; a
 * click changes them and calls Invalidate, as does fresh arena unit data while the panel is
 * enabled. ChangePassive sends a click on a row's button to the arena popup or to the ordinary
 * one.
 */
#include "heroes/passives/panel_unit_passive.h"

#include "core/looks/prefabs_lib.h"
#include "data/table.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/toggle.h"
#include "heroes/details/hero_in_arena.h"
#include "heroes/passives/passive_rows.h"
#include "heroes/passives/popup_passive_equip.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "pvp/arena/popup_arena_passive_equip.h"
#include "ui/construction.h"
#include "ui/price.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/leader_effects.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(PanelUnitPassive)

void PanelUnitPassive::Describe(engine::ComponentClass& type) {
    type.Operation("ToggleShowActivated", &PanelUnitPassive::ToggleShowActivated);
}

static std::vector<PassiveRow> OwnPassives(const UserUnit& hero) {
    // Any other uid falls back to the ordinary passives, even for a hero seen in the arena. The
    // choice also decides which popup ChangePassive opens, because OfHeroInArena marks its rows
    // with isOfArena.
    const bool isOfArena = IsSeenInArena(hero) && (hero.uid == 0 || hero.uid == ArenaOwnData::ARENA_UID);
    return isOfArena ? PassiveRows::OfHeroInArena(hero) : PassiveRows::OfHero(hero);
}
// The order here is the order on screen, and the index of a group is also its index in m_isFolded.
// That array has a fixed size of 5, so a sixth group needs a larger one.
static constexpr struct {
    const char* name;
    std::vector<PassiveRow> (*rows)(const UserUnit&);
} groups[] = {{"장수 효과", OwnPassives},
              {"보물 효과", PassiveRows::OfTreasures},
              {"부대 효과", PassiveRows::OfClass},
              {"태수 효과", PassiveRows::AsMayor},
              {"군주 효과", PassiveRows::AsLord}};

void PanelUnitPassive::OnEnabled() {
    Mine().userArenaUnits->deserializeCallback.Add({this, &PanelUnitPassive::Invalidate});
}
void PanelUnitPassive::OnDisabled() {
    // Must name the same object and method as the Add in OnEnabled, or the panel stays subscribed
    // after it is disabled.
    Mine().userArenaUnits->deserializeCallback.Remove({this, &PanelUnitPassive::Invalidate});
}
void PanelUnitPassive::OnShow() {
    if (auto* const box = object().GetInChildren<engine::Toggle>(true)) box->SetValue(false);
}
void PanelUnitPassive::UpdateUI() {
    engine::Object* const list = object().Find("List/Scroll View/Table");
    if (!list) return;
    int count = 0;
    const auto next = [&]() -> engine::Object* {
        // Lines are taken from the existing children first and created only when those run out.
        // With 10 children and 13 lines to show, the last three are instantiated.
        engine::Object* const line = count < list->childCount()
                                         ? list->Child(count)
                                         : Util::InstantiateOn(PrefabsLib::unitTreeInfoPassive(), list,
                                                               {.preserveLocalPosition = true});
        ++count;
        if (line) line->SetActive(true);
        return line;
    };
    for (std::size_t group = 0; group < std::size(groups); ++group) {
        const std::vector<PassiveRow> rows = groups[group].rows(*userUnit());
        // A group without rows gets no header. A group whose rows are merely folded or filtered
        // out keeps its header, so that it can still be unfolded.
        if (rows.empty()) continue;
        if (engine::Object* const line = next()) ShowGroup(*line, group);
        for (const PassiveRow& row : rows)
            if (!m_isFolded[group] && (!m_showActivatedOnly || row.IsActive()))
                if (engine::Object* const line = next()) ShowRow(*line, row);
    }
    // Hides what is left of a longer earlier list: if 13 lines shrink to 9 after a fold, children
    // 9 to 12 are switched off.
    for (int i = count; i < list->childCount(); ++i) list->Child(i)->SetActive(false);
    list->Get<engine::Table>()->Reposition();
    // Comes after Reposition, since a shorter list can leave the scroll position beyond the new
    // end.
    if (auto* const view = object().GetInChildren<engine::ScrollView>(true)) view->RestrictWithinBounds(true);
}

void PanelUnitPassive::ShowGroup(engine::Object& line, std::size_t group) {
    Util::SetObjectVisible(line.Find("Row"), false);
    engine::Object* const header = line.Find("Group");
    Util::SetObjectVisible(header, true);
    if (!header) return;
    Util::SetUILabel(header->Find("Label"), groups[group].name);
    Util::SetObjectVisible(header->Find("Open"), m_isFolded[group]);
    Util::SetObjectVisible(header->Find("Close"), !m_isFolded[group]);
    // The click is replaced rather than added because a reused line may still carry the handler of
    // another group.
    Util::ReplaceButtonClick(header, {this, [this, group] {
                                          m_isFolded[group] = !m_isFolded[group];
                                          Invalidate();
                                      }});
}

void PanelUnitPassive::ShowRow(engine::Object& line, const PassiveRow& row) {
    // The line may have served as a header in the last update, so both parts are set each time.
    Util::SetObjectVisible(line.Find("Group"), false);
    Util::SetObjectVisible(line.Find("Row"), true);
    const engine::Object* const shown = line.Find("Row");
    if (!shown) return;
    constexpr engine::Color gray{0.62f, 0.62f, 0.62f};
    Util::SetUILabel(shown->Find("Name"), row.IsActive() ? Util::payable : gray, row.name);
    Util::SetUILabel(shown->Find("Level"), row.level);
    Util::SetUILabel(shown->Find("Details"), row.desc);
    Util::SetObjectVisible(shown->Find("BtnPassiveChange"), !row.button.IsEmpty());
    Util::SetUILabel(shown->Find("BtnPassiveChange/Label"), row.button);
    // The handler keeps its own copy of the row, as the vector in UpdateUI is gone by the time of
    // a click.
    Util::ReplaceButtonClick(shown->Find("BtnPassiveChange"), {this, [this, row] { ChangePassive(row); }});
    engine::Object* const closed = shown->Find("PassiveDeactivate");
    Util::SetObjectVisible(closed, row.neededJobLevel > 0);
    // Job levels count from 0, so level n lights n + 1 stars: a neededJobLevel of 2 lights
    // children 0, 1 and 2.
    for (int i = 0; closed && i < closed->childCount(); ++i)
        Util::SetUISprite(closed->Child(i),
                          i <= row.neededJobLevel ? "cha_frame_star_s" : "cha_frame_star_n");

    // A line holds up to three kinds of icon, and row.icon decides which one is on. The others are
    // switched off explicitly, since a reused line may have shown them before.
    if (auto* const mayor = shown->GetInChildren<MayorEffectUI>(true)) {
        mayor->object().SetActive(row.icon == PassiveRow::Icon::mayorEffect);
        if (mayor->object().IsActiveSelf()) mayor->SetMayorEffect(userUnit(), nullptr);
    }
    if (auto* const lord = shown->GetInChildren<LordEffectUI>(true)) {
        lord->object().SetActive(row.icon == PassiveRow::Icon::lordEffect);
        if (lord->object().IsActiveSelf()) lord->SetLordEffect(userUnit());
    }
    auto* const icon = shown->GetInChildren<PassiveUI>(true);
    if (!icon) return;
    icon->object().SetActive(row.icon == PassiveRow::Icon::passive);
    if (!icon->object().IsActiveSelf()) return;
    icon->SetPassive(Rows<Passive>()[row.passive.passiveId], row.passive.val);
    if (row.passive.passiveId == 0 && row.emptyIcon != EnumData::ItemType::NONE)
        icon->SetItemDefaultIcon(row.emptyIcon);
    // An empty place also counts as not active, so it is drawn locked just like a passive that is
    // not acquired yet.
    icon->SetIsLocked(!row.IsActive());
    icon->SetIsTreasurePassive(row.isSpecial);
    icon->SetShowMinusVal(row.isOfArena);
    icon->OnClickCallback = {this, [this, passive = row.passive, isOfArena = row.isOfArena](SpecialStateUI&) {
                                 TooltipSubject subject{.type = TooltipSubject::Type::Passive,
                                                        .id = passive.passiveId,
                                                        .userUnit = userUnit(),
                                                        .passive = passive};
                                 if (isOfArena) subject.type = TooltipSubject::Type::ArenaPassive;
                                 // Arena passives can have negative values, and the tooltip
                                 // presents those as a handicap.
                                 if (isOfArena && passive.val < 0)
                                     subject.arenaPassiveType = EnumData::ArenaPassiveType::Handicap;
                                 Util::ShowTooltip(PrefabsLib::passiveTooltip(), std::move(subject));
                             }};
}

void PanelUnitPassive::ToggleShowActivated() {
    if (const auto* const box = object().GetInChildren<engine::Toggle>(true))
        m_showActivatedOnly = box->value();
    Invalidate();
}

// ---- Changing the hero's passives

void PanelUnitPassive::ChangePassive(const PassiveRow& row) {
    if (!row.isOfArena) {
        // Further clicks are dropped while the inventory is still loading, so that one popup opens
        // and not several.
        if (!m_request.IsRunning()) m_request = StartRoutine(ChangeGeneralEffect(row.place));
        return;
    }
    const UserArenaUnits& units = *Mine().userArenaUnits;
    if (const auto& unit = units[units.UnitSrl2Srl(userUnit()->srl)])
        PopupArenaPassiveEquip::Show(unit, row.place);
}
engine::Routine PanelUnitPassive::ChangeGeneralEffect(int place) {
    // Taken before the wait, so the popup opens for the hero that was clicked even if the panel
    // shows another one by then.
    const UnitPointer hero = userUnit();
    // Heroes that are not the player's skip the request. For the player's own, a failed load means
    // that no popup opens.
    if (!hero->isMyUnit() || co_await PopupPassiveEquip::LoadInventory(hero->id))
        PopupPassiveEquip::Show(hero, place);
}
