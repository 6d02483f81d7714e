/*
 * Lists heroes for an office and shows what a chosen hero brings to it. Show rates each hero once,
 * Refill sorts the rated candidates and hands them to the grid, and each row draws one candidate.
 * A tap travels from the row up to the list, whose Select redraws the rows and then calls
 * OnSelected. ShowOfficeHolder stands apart from the list and fills a detail block for one hero.
 */
#include "world/court/candidates.h"

#include "data/tables/lords.h"
#include "data/tables/units.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/compare_func.h"
#include "player/units/effect_bonus.h"
#include "player/units/user_unit.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/leader_effects.h"
#include "ui/widgets/heroes/unit_common_profile.h"

COMPONENT(CandidateList)
COMPONENT(CandidateRow)

void CandidateList::Describe(engine::ComponentClass& type) {
    type.Field("grid", &CandidateList::m_grid);
    type.Operation("SortByEffect", &CandidateList::SortBy<SortFilter::MAYOR_EFFECT>);
    type.Operation("SortByName", &CandidateList::SortBy<SortFilter::NAME>);
    type.Operation("SortByLevel", &CandidateList::SortBy<SortFilter::LV>);
}

void CandidateList::Show(std::vector<std::shared_ptr<UserUnit>> heroes, Office office, int townId,
                         bool usefulFirst) {
    m_usefulFirst = usefulFirst;
    m_candidates.clear();
    // The bonus is worked out before the hero is moved into the candidate, since the moved pointer
    // can no longer be read.
    for (auto& hero : heroes) {
        const int worth = office == Office::mayor ? Util::SortTownMayorEffectBonusValue(townId, *hero)
                                                  : Util::SortLordEffectBonusValue(*hero);
        m_candidates.push_back({std::move(hero), worth, office});
    }
    // Select ignores a hero who is already selected. Forgetting the old choice makes the first
    // hero count as a change, so OnSelected is called even if it is the same hero as before. An
    // empty list makes no such call, so the caller has to update its own display.
    m_selected = nullptr;
    Refill();
    if (!m_candidates.empty()) Select(m_candidates.front().hero);
}

void CandidateList::Refill() {
    // Each hero's key is made only once, as there may be hundreds of heroes.
    using Key = std::pair<int, int>;
    std::vector<std::pair<Key, Candidate>> keyed;
    // The sort below is ascending, so negated numbers put the largest first. A hero with worth 20
    // and level 5 gets (-20, -5) and stands before one with worth 20 and level 3, who gets (-20,
    // -3). For names the key stays zero until the next step.
    for (Candidate& each : m_candidates) {
        const int level = each.hero->level();
        const Key key = m_filter == SortFilter::MAYOR_EFFECT ? Key{-each.worth, -level}
                        : m_filter == SortFilter::LV         ? Key{-level, 0}
                                                             : Key{};
        keyed.emplace_back(key, std::move(each));
    }
    // Turns names into numbers, so that the common sort can handle them. Names C, A, B at places
    // 0, 1, 2 are sorted to A, B, C and give these places the ranks 2, 0, 1.
    if (m_filter == SortFilter::NAME) {
        std::vector<std::pair<std::string, std::size_t>> names;
        for (std::size_t i = 0; i < keyed.size(); ++i)
            names.emplace_back(keyed[i].second.hero->localizedName(), i);
        std::ranges::stable_sort(names, [](const auto& a, const auto& b) {
            return Localization::CompareTexts(a.first, b.first) < 0;
        });
        for (std::size_t i = 0; i < names.size(); ++i)
            keyed[names[i].second].first.first = static_cast<int>(i);
    }
    // Only the keys are compared; candidates with equal keys keep their former order, until a
    // reversal turns that round too.
    std::ranges::stable_sort(keyed, {}, [](const auto& each) { return each.first; });
    if (m_isReversed) std::ranges::reverse(keyed);
    // Writes into the existing elements, which were moved from above. This works because keyed has
    // exactly as many entries as m_candidates.
    std::ranges::transform(keyed, m_candidates.begin(), [](auto& each) { return std::move(each.second); });
    // Has to follow the reversal, or the useful heroes would end up last. It keeps the order
    // within both groups: worths 0, 5, 0, 3 become 5, 3, 0, 0.
    if (m_usefulFirst)
        std::ranges::stable_partition(m_candidates, [](const Candidate& each) { return each.worth > 0; });
    for (const auto& [path, filter] :
         {std::pair("Sort/Effect", SortFilter::MAYOR_EFFECT), std::pair("Sort/Name", SortFilter::NAME),
          std::pair("Sort/Level", SortFilter::LV)})
        if (engine::Object* const arrow = object().Find(std::string(path) + "/arrow")) {
            arrow->SetActive(filter == m_filter);
            arrow->SetLocalRotation(m_isReversed ? 90.0f : -90.0f);
        }
    m_grid->ChangeItem(m_candidates);
}

// The new choice is stored before the grid refreshes, because rows compare their hero with
// selected() to show the mark. Listeners are called last and can already read the new hero.
void CandidateList::Select(std::shared_ptr<UserUnit> hero) {
    if (hero == m_selected) return;
    m_selected = std::move(hero);
    m_grid->Refresh();
    OnSelected();
}

// ---- A row of the list

void CandidateRow::Describe(engine::ComponentClass& type) { type.Operation("Select", &CandidateRow::Select); }

void CandidateRow::Select() {
    if (auto* const list = object().GetInParents<CandidateList>()) list->Select(m_hero);
}

// A row can be given another candidate later, so each widget is set in both cases, never only
// switched on.
void CandidateRow::UpdateData(const Candidate& candidate) {
    m_hero = candidate.hero;
    const Unit* const row = m_hero->unitInfo();
    const bool isMayors = candidate.office == Office::mayor;
    // Only the table of the office in question is read. The other pointer stays null, and with no
    // effect at all the icon name is empty and the icon is hidden.
    const MayorEffect* const mayorEffect = isMayors ? Rows<MayorEffect>()[row->mayorSkill] : nullptr;
    const LordEffect* const lordEffect = isMayors ? nullptr : Rows<LordEffect>()[row->lordSkill];
    const std::string_view icon = mayorEffect  ? std::string_view(mayorEffect->icon)
                                  : lordEffect ? std::string_view(lordEffect->icon)
                                               : std::string_view();
    const bool isUseful = candidate.worth > 0;
    constexpr engine::Color white, gold{1, 205 / 255.f, 0}, grey{0.5f, 0.5f, 0.5f};
    const auto* const list = object().GetInParents<CandidateList>();
    Util::SetObjectVisible(object().Find("select"), list && list->selected() == m_hero);
    Util::SetUILabel(object().Find("Name"), isUseful && isMayors ? gold : white, row->name);
    Util::SetUILabel(object().Find("Value"), {"LV {0}", m_hero->level()});
    Util::SetObjectVisible(object().Find("Passive"), !icon.empty());
    Util::SetUISprite(object().Find("Passive"), icon);
    // Grey marks a hero whose skill brings nothing to this town as mayor. Candidates for lord keep
    // a white icon whatever their worth, just as their names never turn gold.
    Util::SetUISpriteColor(object().Find("Passive"), isUseful || !isMayors ? white : grey);
    Util::SetObjectVisible(object().Find("icon_governor"), Mine().towns->IsMayorUnit(m_hero->id));
}

// ---- A hero in detail

void ShowOfficeHolder(const engine::Object* block, const std::shared_ptr<UserUnit>& hero,
                      const std::shared_ptr<UserTown>& town) {
    if (!block || !hero) return;
    if (auto* const profile = block->GetInChildren<UnitCommonProfile>(true)) profile->UpdateUI(*hero);
    // The lambda is generic because the two effects are rows of different types. Without an effect
    // it writes "-" and clears the other labels, so nothing of the previous hero remains.
    const auto show = [&](const char* name, const auto* effect, int value) {
        const engine::Object* const box = block->Find(name);
        if (!box) return;
        Util::SetUILabel(box->Find("Label"), effect ? std::string_view(effect->name) : std::string_view("-"));
        Util::SetUILabel(box->Find("Type"),
                         effect ? Util::GetLeaderEffectTypeDesc(effect->type) : std::string_view());
        Util::SetUILabel(box->Find("Effect"), effect ? LocalizedText("{0}%", value) : LocalizedText());
    };
    show("Lord", Rows<LordEffect>()[hero->unitInfo()->lordSkill], Util::GetLordEffectValue(*hero));
    show("Mayor", Rows<MayorEffect>()[hero->unitInfo()->mayorSkill], Util::GetMayorEffectValue(*hero));
    if (auto* const icon = block->GetInChildren<LordEffectUI>(true)) icon->SetLordEffect(hero);
    if (auto* const icon = block->GetInChildren<MayorEffectUI>(true)) icon->SetMayorEffect(hero, town);
}
