/*
 * Fills the panel of the unit under control and, on a tap, a popup that shows the same unit in
 * detail. Both pick what to list through ConditionsOf and PassivesOf, so a state whose icon is
 * hidden in battle is missing from both; the panel asks for a limited number, the popup for far
 * more than it expects to find. The turn flow drives the panel: a change of the status or of the
 * controlled unit leads to UpdateUI, which reads everything from the unit again. The popup is
 * filled once, right after it opens. Widgets are found by the names of child objects, so these
 * strings have to match the templates.
 */
#include "battle/hud/bottom_unit_info.h"

#include "battle/flow/control_flow.h"
#include "battle/hud/panel_tile_info.h"
#include "battle/hud/unit_slot.h"
#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/condition_util.h"
#include "data/kinds.h"
#include "data/passive_util.h"
#include "data/tables/conditions.h"
#include "data/tables/jobs.h"
#include "data/tables/passives.h"
#include "data/tables/tiles.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/sprite.h"
#include "heroes/runes/rune_requests.h"
#include "player/goods/user_runes.h"
#include "player/units/sp_action_base.h"
#include "ui/construction.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/tooltips/tooltip.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/rune_ui.h"
#include "ui/widgets/heroes/equip_ui.h"
#include "ui/widgets/heroes/job_style_ui.h"
#include "ui/widgets/heroes/reinforce_lev.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "ui/widgets/heroes/stat_meters.h"
#include "ui/widgets/heroes/unit_star_with_label.h"

COMPONENT(BottomUnitInfo)
COMPONENT(UnitAbilityPopup)

using EnumData::BattleMode;
using Zorvik::UnitSide;

// ---- The unit's conditions and passives, as far as players see them

constexpr std::size_t all = 1000;

// The limit counts the unit's conditions before the hidden ones are dropped: if two of the first
// nine are hidden, a limit of 9 gives seven, even when a tenth could be shown. The result holds
// plain pointers and keeps nothing alive, so use it at once and don't store it.
static std::vector<const UnitCondition*> ConditionsOf(const UnitData& unit, std::size_t most = all) {
    std::vector<const UnitCondition*> shown;
    for (const auto& condition : unit.userUnit().conditions() | std::views::take(most)) {
        const Condition* const row = Rows<Condition>()[condition->conditionId];
        if (row && row->showIconInGame) shown.push_back(condition.get());
    }
    return shown;
}

// Passives with the same sign form one group. Some battles don't count what treasures and events give.
using Passives = std::vector<const SpActionBase*>;
// Groups by id first and by sign second. The limit counts ids, not groups: an id whose values lead
// to two different signs gives two groups, so nine ids can return more than nine. Groups follow
// the order in which their ids first appear, and none is empty, which is why callers may take
// front().
static std::vector<Passives> PassivesOf(const UnitData& unit, std::size_t most = all) {
    using Origin = SpActionBase::Origin;
    constexpr int treasuresSealed = 2100052;
    constexpr BattleMode withoutEvents[] = {
        BattleMode::AnnihilationWar, BattleMode::Siege,         BattleMode::Sham,
        BattleMode::BattleField,     BattleMode::GuildSiegeWar, BattleMode::GuildSiegeWarSham};
    const bool ignoresTreasures = unit.userUnit().HasConditions(treasuresSealed);
    const bool ignoresEvents = std::ranges::count(withoutEvents, TheBattle().battleMode()) > 0;
    struct OfOneId {
        int id;
        std::vector<std::pair<Text, Passives>> signs;
    };
    std::vector<OfOneId> found;
    for (const auto& passive : unit.userUnit().spActions()) {
        // Ignored passives leave here, before the limit is checked, so they don't use up a place.
        if ((ignoresTreasures && passive->isFromTreasure()) ||
            (ignoresEvents && passive->origin() == Origin::Event))
            continue;
        const int id = passive->overridedId();
        auto known = std::ranges::find(found, id, &OfOneId::id);
        // Once the limit is reached new ids are passed over, but the loop goes on, because later
        // passives can still join an id that is already known.
        if (known == found.end() && found.size() == most) continue;
        // This reference points into `found` and is good for this round only: the next
        // emplace_back may move the elements.
        auto& signs = (known == found.end() ? found.emplace_back(id) : *known).signs;
        // The sign depends on the value as well as on the id, so the id alone can't serve as the
        // key of a group.
        const Text sign = Util::GetPassiveIcon(id, passive->rawSpActionValue());
        const auto group = std::ranges::find(signs, sign, &std::pair<Text, Passives>::first);
        (group == signs.end() ? signs.emplace_back(sign, Passives()) : *group)
            .second.push_back(passive.get());
    }
    // Hidden ids are dropped only now, after the limit, so each of them has still taken one of the
    // places.
    std::vector<Passives> shown;
    for (OfOneId& each : found)
        if (const Passive* const row = Rows<Passive>()[each.id]; row && row->showIconInGame)
            for (auto& [sign, passives] : each.signs) shown.push_back(std::move(passives));
    return shown;
}

// ---- The panel at the edge of the screen

void BottomUnitInfo::Describe(engine::ComponentClass& type) {
    type.Operation("ShowDetails", &BottomUnitInfo::ShowDetails);
}

void BottomUnitInfo::OnCreated() {
    // UpdateUI returns early while the panel is inactive, so changes in that time aren't drawn.
    // OnEnabled calls it again and makes up for them.
    ControlFlow& turns = Turns();
    turns.OnStatusChanged.Add({this, [this](ControlStatus) { UpdateUI(); }});
    turns.OnControllingUnitChanged.Add({this, &BottomUnitInfo::UpdateUI});
}

void BottomUnitInfo::ShowDetails() {
    // Asks for the controlled unit at the moment of the tap; without one the tap does nothing.
    if (const UnitData* const unit = Turns().controllingUnit()) UnitAbilityPopup::Show(*unit);
}

// Serves both the panel and the popup. A unit without a table row leaves the label as it was.
static void ShowName(engine::Object* object, const UnitData& unit) {
    const Unit* const row = Rows<Unit>()[unit.unitId()];
    auto* const label = Util::GetSpecificComponent<UILabelLocalized>(object);
    if (!row || !label) return;
    label->SetContext(row->name);
    const UnitSide side = unit.unitSide();
    // The letters run from a light tone at the top to a strong one at the bottom: blue for ENEMY,
    // orange for ALLY, and white to grey for other sides such as OWN.
    label->style.gradientTop = side == UnitSide::ENEMY  ? engine::Color{0.84f, 0.906f, 1}
                               : side == UnitSide::ALLY ? engine::Color{1, 0.91f, 0.706f}
                                                        : engine::Color{1, 1, 1};
    label->style.gradientBottom = side == UnitSide::ENEMY  ? engine::Color{0, 0.4f, 0.941f}
                                  : side == UnitSide::ALLY ? engine::Color{1, 0.494f, 0}
                                                           : engine::Color{0.6f, 0.6f, 0.6f};
}

// Safe to call again at any moment in the sense that nothing adds up: each part overwrites or
// rebuilds what it showed. With no controlled unit it returns, and the panel keeps the last unit's
// data.
void BottomUnitInfo::UpdateUI() {
    const UnitData* const unit = Turns().controllingUnit();
    if (!object().IsActive() || !unit) return;
    const UserUnit& hero = unit->userUnit();
    const BattleMode mode = TheBattle().battleMode();
    ShowName(object().Find("Name"), *unit);
    Util::SetUILabel(object().Find("Job"), hero.job() ? LocalizedText(hero.job()->name) : LocalizedText());
    // In these three modes an enemy with a positive levelCorrect shows that number in place of its
    // own level. With levelCorrect 120 and level 50 a raid shows LV.120, while a mode outside the
    // list shows LV.50.
    const bool isBoss =
        unit->unitSide() == UnitSide::ENEMY && hero.levelCorrect > 0 &&
        (mode == BattleMode::ThousandBattle || mode == BattleMode::Raid || mode == BattleMode::WorldBoss);
    Util::SetUILabel(object().Find("Level"), {"LV.{0}", isBoss ? hero.levelCorrect : hero.level()});
    UnitSlot::ShowFace(object(), *unit);
    if (auto* const meter = object().GetInChildren<UnitStatMeter>(true)) meter->SetUserUnit(&hero);
    // The widget gets one more than the job level, so a job level of 0 arrives as 1.
    if (auto* const star = object().GetInChildren<UnitStarWithLabel>(true))
        star->UpdateUI(hero.jobLevel() + 1);
    if (auto* const style = object().GetInChildren<JobStyleUI>(true)) style->SetUserUnit(hero);
    if (auto* const tag = object().GetInChildren<ReinforceLev>(true)) tag->UpdateUI(hero.reinforceLevel());
    const Tile* const tile = Rows<Tile>()[unit->GetTileId()];
    const int defence = unit->GetTileJobDefenese();
    // The tile's name is translated first, because it goes into the pattern as a finished word: a
    // defence of 20 reads as the name followed by "20%". Without a row for the tile the label is
    // emptied.
    Util::SetUILabel(
        object().Find("Tile"), Util::GetTileAttrColor(defence),
        tile ? LocalizedText("{0} {1}%", LocalizedText(tile->name).Build(), defence) : LocalizedText());
    ShowStates(*unit);
    ShowWeaknesses(hero.WeaknessInfo);
}

// The template decides how many places there are: child 0 shows weakness 0, child 1 weakness 1,
// and so on. The guard is therefore asked about each place that has an icon, up to childCount() -
// 1. While it isn't active the strip is hidden and its icons stay untouched.
void BottomUnitInfo::ShowWeaknesses(const UnitWeaknessInfo& guard) const {
    const engine::Object* const strip = object().Find("Weakness");
    Util::SetObjectVisible(object().Find("Weakness"), guard.Active());
    if (!strip || !guard.Active()) return;
    for (int place = 0; place < strip->childCount(); ++place)
        if (auto* const icon = strip->Child(place)->Get<SpecialStateUI>())
            icon->SetWeaknessIcon(guard.GetWeakness(place), guard.GetRevealedState(place));
}

// Gives null if the object couldn't be made or has no such widget; in the second case the object
// still stays under `place`.
template <class Icon>
static Icon* CreateSign(const engine::Object* prefab, engine::Object* place) {
    engine::Object* const sign = Util::InstantiateOn(prefab, place, {.preserveLocalPosition = true});
    return sign ? sign->GetInChildren<Icon>(true) : nullptr;
}
// The two overloads differ only in the type of the state. That lets the generic lambda in
// UnitAbilityPopup::UpdateUI draw conditions and passives with one call.
static void ShowSign(engine::Object* place, const UnitCondition& condition) {
    if (auto* const icon = CreateSign<ConditionUI>(PrefabsLib::m_bottomUnitInfoConditionIconSmall(), place))
        icon->SetCondition(Rows<Condition>()[condition.conditionId]);
}
static void ShowSign(engine::Object* place, const SpActionBase& passive) {
    if (auto* const icon = CreateSign<PassiveUI>(PrefabsLib::m_bottomUnitInfoPassiveIconSmall(), place))
        icon->SetPassive(Rows<Passive>()[passive.overridedId()], passive.rawSpActionValue());
}

void BottomUnitInfo::ShowStates(const UnitData& unit) const {
    constexpr std::size_t most = 9;  // the most conditions, and the most passives
    engine::Object* const grid = object().Find("States");
    if (!grid) return;
    // The old signs have to go before new ones come, also because the number of children sets the
    // height of the panel further down.
    Extensions::DeleteChild(*grid);
    for (const UnitCondition* const condition : ConditionsOf(unit, most)) ShowSign(grid, *condition);
    // All passives of a group share one sign, so the first stands for the rest.
    for (const Passives& alike : PassivesOf(unit, most)) ShowSign(grid, *alike.front());
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();

    // The panel ends below the signs, and a boss's weaknesses hang from it.
    constexpr float withoutSigns = 140, heightOfALine = 37;
    constexpr int signsInALine = 9;
    // Rounds up to whole lines: 0 signs give 8 / 9 = 0 lines, 9 give 17 / 9 = 1 and 10 give 18 / 9
    // = 2. The heights are then 140, 177 and 214.
    const int lines = (grid->childCount() + signsInALine - 1) / signsInALine;
    const float height = withoutSigns + heightOfALine * static_cast<float>(lines);
    if (auto* const back = object().Get<engine::Sprite>()) back->SetHeight(height);
    // The strip keeps a gap of 30 below the panel: with a height of 177 it sits at y = -207.
    if (engine::Object* const strip = object().Find("Weakness")) strip->SetLocalPosition({0, -height - 30});
}

// ---- UnitAbilityPopup

void UnitAbilityPopup::Show(const UnitData& unit) {
    // Each call makes a new popup. The unit is only read during this call; what has to outlive it,
    // the hero behind the tap handlers, is held by ShowEquipment through a shared pointer.
    auto* const popup =
        Util::InstantiateOnUIRoot<UnitAbilityPopup>(PrefabsLib::GetPrefab("Prefabs/Battle/UnitAbilityPopup"));
    if (!popup) return;
    popup->ShowPanel();
    popup->UpdateUI(unit);
}

// The handlers capture the hero's shared pointer and not the unit, so a later tap still finds the
// hero even if the unit is gone by then. A screen may lack any of the three children; that part is
// skipped.
void ShowEquipment(engine::Component& screen, const UnitData& unit) {
    const std::shared_ptr<UserUnit>& hero = unit.sharedUserUnit();
    const engine::Callback<void(ItemUI&)> explain{&screen,
                                                  [hero](ItemUI& icon) { IconTooltip::Show(icon, hero); }};
    if (auto* const items = Util::GetSpecificComponent<EquipUI>(&screen.object(), "Items")) {
        items->SetUserUnit(hero);
        items->SetOnClickHandler(explain);
    }
    if (auto* const treasures = Util::GetSpecificComponent<EquipUI>(&screen.object(), "Treasures")) {
        treasures->SetUserUnitForTresureEquip(hero);
        treasures->SetOnClickHandler(explain);
    }
    const UserRuneSlot* const page = hero->runeSlot();
    const engine::Object* const runes = screen.object().Find("Runes");
    // Places count from 1 and children from 0, so place 1 is Child(0). The number of children
    // decides how many places are looked up.
    for (int place = 1; runes && place <= runes->childCount(); ++place) {
        auto* const icon = runes->Child(place - 1)->GetInChildren<RuneUI>(true);
        const RuneItemSlot* const rune = page ? page->GetEquippedRune(place) : nullptr;
        if (!icon) continue;
        // An icon without a rune is hidden here, before the loop moves on, so no empty frame stays
        // visible.
        icon->object().SetActive(rune);
        if (!rune) continue;
        // `page` can't be null here, since a rune is only found when there is a page.
        icon->isDim = !page->CanUseRune();
        icon->SetRuneItemSlot(*rune);
        // The rune is copied into `worn`, so the tooltip explains the rune that was drawn even if
        // the page has changed since. On the player's own unit the tap goes by place instead, and
        // the index of the page is read at the moment of the tap.
        icon->OnClickHandler = {
            &screen, [hero, place, worn = std::make_shared<const RuneItemSlot>(*rune)](RuneUI&) {
                if (hero->isMyUnit())
                    RuneUtil::OnPlaceTapped({hero, hero->runeSlotIndex(), place});
                else
                    Util::ShowTooltip(PrefabsLib::runeTooltip(), {.type = TooltipSubject::Type::Rune,
                                                                  .id = worn->id(),
                                                                  .userUnit = hero,
                                                                  .wornRune = worn});
            }};
    }
}

void UnitAbilityPopup::UpdateUI(const UnitData& unit) {
    const UserUnit& hero = unit.userUnit();
    ShowName(object().Find("Title/Label"), unit);
    Util::SetUILabel(object().Find("Level"), {"LV.{0}", hero.level()});
    Util::SetUILabel(object().Find("Job"), hero.job() ? LocalizedText(hero.job()->name) : LocalizedText());
    if (auto* const meter = object().GetInChildren<UnitStatMeter>(true)) meter->SetUserUnit(&hero);
    if (auto* const meter = object().GetInChildren<GeneralStatMeter>(true)) meter->SetUserUnit(hero);
    if (auto* const meter = object().GetInChildren<TroopsStatMeter>(true)) meter->SetUserUnitInBattle(hero);
    if (auto* const meter = object().GetInChildren<ItemExpMeter>(true)) meter->SetUserUnit(hero);
    // The character type is reached over three tables, from unit to hero to type. A missing row at
    // any step passes null on, and the label ends up empty.
    const Unit* const row = Rows<Unit>()[unit.unitId()];
    const Hero* const person = row ? Rows<Hero>()[row->heroId] : nullptr;
    const CharType* const character = person ? Rows<CharType>()[person->charType] : nullptr;
    Util::SetUILabel(object().Find("CharType"), character ? LocalizedText(character->name) : LocalizedText());
    ShowEquipment(*this, unit);

    engine::Object* const grid = object().Find("States/Scroll View/Grid");
    const engine::Object* const line = PrefabsLib::GetPrefab("Prefabs/Battle/UnitStateRow");
    // Without the grid or the template of a row only the list is left out; everything above is
    // already filled.
    if (!grid || !line) return;
    const auto add = [&](const auto& state, LocalizedText name, LocalizedText text, Text origin) {
        const engine::Object* const row = Util::InstantiateOn(line, grid);
        ShowSign(row->Find("Icon"), state);
        Util::SetUILabel(row->Find("Name"), std::move(name));
        Util::SetUILabel(row->Find("Desc"), std::move(text));
        Util::SetUILabel(row->Find("Origin"), origin);
    };
    for (const UnitCondition* const condition : ConditionsOf(unit)) {
        // ConditionsOf has dropped conditions without a row, so this lookup may be dereferenced.
        const Condition& what = *Rows<Condition>()[condition->conditionId];
        const int count = condition->GetDescValue();
        // A stackable condition with a count of 3 shows the 3 after its name, and its description
        // gets the value worked out for three stacks. Other conditions, and a count of 0, put the
        // number straight into the description.
        if (ConditionUtil::IsStackableCondition(what.id) && count > 0)
            add(*condition, {"{0} {1}", LocalizedText(what.name).Build(), count},
                {what.desc, ConditionUtil::GetStackConditionValue(what.id, count)}, "");
        else
            add(*condition, what.name, {what.desc, count}, "");
    }
    for (Passives& alike : PassivesOf(unit)) {
        // The highest origin comes first within a group. The stable sort keeps the unit's own
        // order among passives of equal origin.
        std::ranges::stable_sort(alike, std::greater(), &SpActionBase::origin);
        for (const SpActionBase* const passive : alike) {
            const int id = passive->overridedId(), value = passive->rawSpActionValue();
            // Both conditions are passed as distances from firstConditionId, so that id itself
            // becomes 0.
            add(*passive, Util::GetPassiveName(id, value),
                Util::GetPassiveDesc({.passiveId = id,
                                      .val = value,
                                      .triggerRateValue = passive->triggerRateValue,
                                      .conditionVal1 = passive->condition1 - firstConditionId,
                                      .conditionVal2 = passive->condition2 - firstConditionId}),
                Util::GetPassiveCategoryString(passive->origin()));
        }
    }
    // Once is enough, after the last row has been added.
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
}
