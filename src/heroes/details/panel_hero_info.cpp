/*
 * Keeps one selected hero and one selected tab, and shows the page that belongs to both. Each
 * change of hero goes through ChangeUnit, whether it comes from the names at the side or from the
 * larger list, and ends in UpdateTabUI, which hands the hero to every page. The pages fill
 * themselves in UpdateUI, which HeroView calls when they open and after the hero has changed. The
 * page of special actions also remembers a chosen place and refreshes itself when that changes.
 */
#include "heroes/details/panel_hero_info.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/passive_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "heroes/details/panel_hero_list.h"
#include "heroes/details/panel_unit_stat.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/tooltips/goods_tooltips.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/equip_ui.h"
#include "ui/widgets/heroes/favorite_marks.h"
#include "ui/widgets/heroes/hero_figure.h"
#include "ui/widgets/heroes/job_style_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "ui/widgets/heroes/stat_labels.h"
#include "ui/widgets/heroes/stat_meters.h"
#include "ui/widgets/heroes/unit_common_profile.h"
#include "ui/widgets/heroes/unit_name_list_item.h"

COMPONENT(PanelHeroInfo)
COMPONENT(PanelHeroTroop)
COMPONENT(PanelHeroBiographies)
COMPONENT(PanelHeroSpActions)

void PanelHeroInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ShowHeroList", &PanelHeroInfo::ShowHeroList);
}

void PanelHeroInfo::Show() {
    if (auto* const panel =
            Util::InstantiateOnUIRoot<PanelHeroInfo>(PrefabsLib::GetPrefab("Prefabs/Heroes/PanelHeroInfo")))
        panel->ShowPanel();
}

void PanelHeroInfo::OnCreated() {
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    if (!tabs) return;
    // Selected before the handler is added, so OnTabChanged doesn't run while no hero is selected
    // yet.
    tabs->SelectTab(EnumName(m_currentTab));
    tabs->OnTabChanged.Add({this, &PanelHeroInfo::OnTabChanged});
}

void PanelHeroInfo::ShowPanelImpl() {
    // A srl of 0 means that nobody is selected. A hero set earlier by ChangeUnit is kept.
    if (m_unitSrl == 0) m_unitSrl = Mine().units->GetSrlFromID(ClientConst::ZORVIK);
    UpdateUnitList();
}

void PanelHeroInfo::ChangeUnit(std::uint64_t unitSrl) {
    m_unitSrl = unitSrl;
    UpdateUnitList();
}
// The tab's object must be named like a value of TAB_MENU. Another name gives None, for which
// there is no page, so all pages are hidden.
void PanelHeroInfo::OnTabChanged(ZorvikButton& tab) {
    m_currentTab = ParseEnum<TAB_MENU>(tab.object().name()).value_or(TAB_MENU::None);
    UpdateTabUI();
}
// The choice comes back through ChangeUnit, just as a click on a name does.
void PanelHeroInfo::ShowHeroList() {
    if (auto* const list = object().GetInChildren<PanelHeroList>(true))
        list->Show(m_unitSrl, {this, &PanelHeroInfo::ChangeUnit});
}

// Copies the pointers, so the caller can go through them whatever happens to the player's own
// collection.
static UserUnits::List GetUnitList() {
    if (LoadedSceneCheckUtil::isScenarioMap()) return {Mine().units->begin(), Mine().units->end()};
    UserUnits::List heroes;
    for (const auto& [place, picked] : TheBattle().pickedUnitSrls) {
        const UserUnits::Pointer& hero = (*Mine().units)[picked.srl];
        // A picked hero that the player doesn't have ends the update with an exception rather than
        // leaving a gap in the list.
        if (!hero) throw std::runtime_error(Format("can not find user unit.[srl: {0}]", picked.srl));
        heroes.push_back(hero);
    }
    return heroes;
}

// The whole list is built anew for each selection, since the mark of the selected hero is part of
// a cell's data.
void PanelHeroInfo::UpdateUnitList() {
    std::vector<UnitNameCellData> names;
    for (const UserUnits::Pointer& hero : GetUnitList())
        names.push_back({hero, hero->srl == m_unitSrl, {this, [this](const UserUnits::Pointer& chosen) {
                                                            ChangeUnit(chosen->srl);
                                                        }}});
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Unit_list/Scroll View/Grid"))
        grid->ChangeItem(std::move(names));
    UpdateTabUI();
}

// Hidden pages get the hero too, so none of them holds on to a former one. Without a hero all
// pages are hidden. The page of a tab is found by the tab's name, as in "Pages/Troop".
void PanelHeroInfo::UpdateTabUI() {
    const UserUnits::Pointer& hero = (*Mine().units)[m_unitSrl];
    for (const TAB_MENU tab : {TAB_MENU::Troop, TAB_MENU::Biographies, TAB_MENU::Spc})
        if (auto* const page =
                Util::GetSpecificComponent<HeroView>(&object(), "Pages/" + std::string(EnumName(tab))))
            page->ShowPanel(hero && tab == m_currentTab, hero);
}

// ---- Pages

static void ShowProfile(const engine::Object& page, const UserUnit& hero) {
    if (auto* const profile = page.GetInChildren<UnitCommonProfile>(true)) profile->UpdateUI(hero);
    if (const auto* const style = page.GetInChildren<JobStyleUI>(true)) style->SetUserUnit(hero);
}

void PanelHeroTroop::UpdateUI() {
    const UserUnit& hero = *userUnit();
    ShowProfile(object(), hero);
    ShowJobRanges(object(), hero.jobID());
    if (auto* const meter = object().GetInChildren<UnitStatMeter>(true)) meter->SetUserUnit(&hero);
    if (auto* const meter = object().GetInChildren<TroopsStatMeter>(true)) meter->SetUserUnit(hero);
    if (auto* const mark = object().GetInChildren<UnitFavoriteUI>(true)) mark->SetUserUnit(userUnit());
    Util::SetUILabel(object().Find("Bottom/Name"), hero.job()->name);
    Util::SetUILabel(object().Find("Bottom/Label"), hero.job()->desc);
}

void PanelHeroBiographies::UpdateUI() {
    const UserUnit& hero = *userUnit();
    ShowProfile(object(), hero);
    if (const auto* const lines = object().GetInChildren<GeneralStatsUI>(true)) lines->SetUserUnit(hero);
    // A figure that is already in the slot takes the new look; one is created only when there is
    // none, so that refreshes don't pile up figures.
    if (engine::Object* const slot = object().Find("UnitSlot")) {
        if (auto* const figure = slot->GetInChildren<HeroFigure>(true)) {
            figure->Show(LookOf(hero));
        } else {
            HeroFigure::Create(LookOf(hero), slot, 200);
        }
    }
    if (auto* const worn = object().GetInChildren<EquipUI>(true)) {
        worn->SetUserUnit(userUnit());
        // Asks for the hero at the time of the click, not of this refresh. The slot comes from the
        // clicked item itself.
        worn->SetOnClickHandler({this, [this](ItemUI& icon) {
                                     const EnumData::ItemSlotType slot{icon.userItem()->itemInfo->slot};
                                     PanelTooltipItem::Show(*userUnit(), slot);
                                 }});
    }
    // A unit without a row in the Hero table gets an empty text, which also clears that of the
    // hero shown before.
    const Hero* const person = Rows<Hero>()[hero.unitInfo()->heroId];
    Util::SetUILabel(object().Find("Bottom/Label"), person ? LocalizedText(person->desc) : LocalizedText());
}

// ---- Special actions

namespace {

using Passives = std::vector<Util::PassiveInUse>;

// Pairs each id with the value at the same index. The ids set the count: a value that is missing
// counts as 0, and surplus values are ignored.
void Add(Passives& passives, const Ints& ids, const Ints& values) {
    for (std::size_t i = 0; i < static_cast<std::size_t>(ids.size()); ++i)
        passives.push_back({.passiveId = ids[i], .val = values.Get(i, 0)});
}

// The order of the groups is that of the boxes on the page: the unit's own passives to the left,
// those of its class in the middle, those of its treasures to the right.
std::array<Passives, 3> PassivesOf(const UserUnit& hero) {
    std::array<Passives, 3> groups;
    Add(groups[0], hero.unitInfo()->passive, hero.unitInfo()->passiveVal);
    Add(groups[1], hero.job()->passive, hero.job()->passiveVal);
    // Weapon, armor, kit: without a weapon, the first entry is empty and an armor's passive still
    // comes second.
    for (const auto& treasure : {hero.weaponTreItem(), hero.armorTreItem(), hero.kitTreItem()}) {
        if (treasure) {
            Add(groups[2], treasure->itemInfo->passive, treasure->itemInfo->passiveVal);
        } else {
            groups[2].emplace_back();  // keeps the place of a missing treasure empty
        }
    }
    return groups;
}

}  // namespace

void PanelHeroSpActions::UpdateUI() {
    constexpr const char* names[] = {"LeftBox", "CenterBox", "RightBox"};
    constexpr int boxes = 3;
    const std::array<Passives, 3> groups = PassivesOf(*userUnit());
    // Past the end of a group this gives an empty entry, so the loops below can ask for all nine
    // places, however few passives there are.
    const auto at = [&](Place place) {
        const Passives& group = groups[static_cast<std::size_t>(place.group)];
        const auto index = static_cast<std::size_t>(place.box);
        return index < group.size() ? group[index] : Util::PassiveInUse();
    };
    // Takes the first place that has a passive, unless one is chosen already, and stops there.
    // With no passives at all m_chosen stays empty, and so does the explanation.
    for (int i = 0; i < 3 * boxes && !m_chosen; ++i)
        if (const Place place{i / boxes, i % boxes}; at(place).passiveId != 0) m_chosen = place;

    // Counts through the places group by group: i = 4 is group 1, box 1, which is "Box2" in
    // "CenterBox". Passives after a group's third have no box.
    for (int i = 0; i < 3 * boxes; ++i) {
        const Place place{i / boxes, i % boxes};
        const engine::Object* const group = object().Find(names[place.group]);
        const engine::Object* const box =
            group ? group->Find("Box" + std::to_string(place.box + 1)) : nullptr;
        if (!box) continue;
        const auto [id, value] = std::pair(at(place).passiveId, at(place).val);
        // An empty box is never marked, even if the chosen place has lost its passive since.
        Util::SetObjectVisible(box->Find("Focus"), id != 0 && place == m_chosen);
        Util::SetUILabel(box->Find("Label"), Util::GetPassiveName(id, value));
        auto* const icon = box->GetInChildren<PassiveUI>(true);
        if (!icon) continue;
        icon->SetPassive(Rows<Passive>()[id], value);
        icon->SetIsDim(id == 0);
        // The place is copied, as it ends with this turn of the loop. The click only marks the
        // page as old, so the boxes are refreshed at the end of the frame and not from within an
        // icon's own callback.
        icon->OnClickCallback = {this, [this, place](SpecialStateUI&) {
                                     m_chosen = place;
                                     Invalidate();
                                 }};
    }
    Util::SetUILabel(object().Find("Bottom/Label"),
                     m_chosen ? Util::GetPassiveDesc(at(*m_chosen)) : LocalizedText());
}
