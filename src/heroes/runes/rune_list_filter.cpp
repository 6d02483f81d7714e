/*
 * Decides which runes pass the options chosen in five categories, and builds those options from
 * the game tables. IsCheckedFilter compares a rune with the chosen values and GetOptions produces
 * them, so the two must derive a value alike, above all the hash of a name. In Bundle mode the
 * filter starts without a tier, isn't stored, and limits the tiers that can be chosen.
 */
#include "heroes/runes/rune_list_filter.h"

#include <set>

#include "core/build.h"
#include "data/derived.h"
#include "data/tables/runes.h"
#include "engine/drawing/text.h"
#include "player/goods/rune_util.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/user_info.h"

COMPONENT(PanelPopupRuneListFilter)

using Category = RuneListFilter::Category;
using enum EnumData::RuneFilterType;

namespace {

// Runes are grouped by name. The hash is made from the untranslated name, so that a stored filter works in
// every language.
int HashOf(std::string_view name) {
    std::uint32_t hash = 0;
    // Unsigned arithmetic, so overflow simply wraps. The units of "AB", 65 and 66, give 65 * 31 +
    // 66 = 2081.
    for (const char16_t unit : text::ToUtf16(name)) hash = hash * 31 + unit;
    return static_cast<int>(hash);
}

std::set<int> RunesOf(const RuneSet& set) {
    std::set<int> ids;
    // type and mainStat are read in parallel, so entry i of both must describe the same part of
    // the set.
    for (int i = 0; i < set.type.size(); ++i) {
        const auto at = static_cast<std::size_t>(i);
        for (const Rune* const rune : PermanentDataUtil::GetRunes(
                 EnumData::RuneType{set.type[at]}, EnumData::RuneMainStat{set.mainStat[at]}, set.minTier))
            ids.insert(rune->id);
    }
    return ids;
}
Derived runesOfSets([] {
    std::map<int, std::set<int>> runes;
    for (const RuneSet& set : Rows<RuneSet>()) runes[set.id] = RunesOf(set);
    return runes;
});

}  // namespace

// ---- Checking a rune

bool RuneListFilter::IsCheckedFilter(const UserRuneItem& rune) const {
    const Rune* const row = rune.runeInfo();
    // Without a table row the categories can't be checked, so the rune fails even if everything is
    // chosen.
    if (!row) return false;
    // Choices within a category are alternatives, while the categories are combined: with two
    // tiers and one beast chosen, a rune needs either tier and that beast, and must pass the other
    // categories too.
    const auto passes = [&](Category category, int value) {
        return IsChosen(category, all) || IsChosen(category, value);
    };
    const bool isOfSet = IsChosen(Craft, all) || std::ranges::any_of(*runesOfSets, [&](const auto& set) {
                             return IsChosen(Craft, set.first) && set.second.contains(rune.id);
                         });
    return passes(Tier, row->tier) && passes(Raid, row->type) && passes(Classify, HashOf(row->name)) &&
           passes(Passive, rune.passiveId) && isOfSet;
}

// ---- The options

bool RuneListFilter::Load(Mode mode) {
    if (mode != Mode::Bundle) return ListFilter::Load(mode);
    // InitData leaves all options chosen; the tiers are then emptied, so that the player has to
    // pick them.
    InitData(mode);
    data[Tier].clear();
    return true;
}
void RuneListFilter::Store(Mode mode) const {
    if (mode != Mode::Bundle) ListFilter::Store(mode);
}
bool RuneListFilter::CanChoose(Mode mode, Category category, int value) {
    // Bundle mode refuses the option for all tiers as well as tiers from bestTier up; bestTier - 1
    // is the last one allowed.
    return mode != Mode::Bundle || category != Tier || (value != all && value < RuneUtil::bestTier);
}

const char* RuneListFilter::GetKey(Category category) {
    // Indexed by the enum's value, so the order must match Category; the same holds for the
    // titles.
    constexpr const char* keys[] = {"tier", "raid", "classify2", "passive", "craft"};
    return keys[ToInt(category)];
}
const char* RuneListFilter::GetTitle(Category category) {
    constexpr const char* titles[] = {"등급 구분", "사신 구분", "성좌 구분", "효과 구분", "조합(보패)"};
    return titles[ToInt(category)];
}
std::vector<Category> RuneListFilter::GetCategories(Mode) { return {Tier, Raid, Classify, Passive, Craft}; }
std::string RuneListFilter::GetFilterKey(Mode mode) {
    return Format(mode == Mode::Equip ? "RuneFilterEquip_{0}" : "RuneRFilterDecomp_{0}", Mine().info->uid);
}

std::vector<ListFilterOption> RuneListFilter::GetOptions(Category category) {
    std::vector<Option> options{{all, "전체"}};
    const auto add = [&](int country, int value, LocalizedText label) {
        // Many rows share a tier, beast or name; the first one added for a value supplies the
        // label. A row that isn't opened for the country is skipped, and a later row may still add
        // its value.
        if (Util::OpenedContentByCountryCode(country) &&
            std::ranges::find(options, value, &Option::value) == options.end())
            options.push_back({value, std::move(label)});
    };
    constexpr const char* beasts[] = {"청룡", "주작", "백호", "현무"};
    if (category == Passive) {
        for (const RunePassive& row : Rows<RunePassive>()) add(row.country, row.id, row.name);
    } else if (category == Craft) {
        for (const RuneSet& row : Rows<RuneSet>()) add(row.country, row.id, row.filterName);
    } else {
        for (const Rune& row : Rows<Rune>()) {
            if (category == Tier) {
                std::string marks;
                for (int i = 0; i < row.tier; ++i) marks += "◆";
                add(row.country, row.tier, marks);
            } else if (category == Raid) {
                // A type outside 0 to 3 gets an empty label instead of reading past the array.
                add(row.country, row.type, row.type >= 0 && row.type < 4 ? beasts[row.type] : "");
            } else {
                add(row.country, HashOf(row.name), row.name);
            }
        }
    }
    return options;
}

// ---- The popup

void PanelPopupRuneListFilter::Describe(engine::ComponentClass& type) {
    ListFilterPopup::Describe(type);
    type.Operation("OnClickDecomposition", &PanelPopupRuneListFilter::OnClickDecomposition);
}
ListFilterPopup<RuneListFilter>* PanelPopupRuneListFilter::Create(Mode mode) {
    ListFilterPopup* const popup = ListFilterPopup::Create(PrefabsLib::popupRuneFilter(), mode);
    if (!popup) return nullptr;
    Util::SetObjectVisible(popup->object().Find("Confirm"), mode != Mode::Bundle);
    Util::SetObjectVisible(popup->object().Find("Decomposition"), mode == Mode::Bundle);
    return popup;
}
