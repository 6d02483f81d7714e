/*
 * Assigns the player's heroes to five halls, each of which draws its power from one troop stat
 * plus points from treasures. The lists come from the stored deck through Load, from Fill, or from
 * a deck screen opened by BeginPicking and read back by TakePicks; ToStore turns them into deck
 * units again. Changes set m_isArranged, which stops Load from replacing them with the stored
 * deck.
 */
#include "guildwar/lobby/barracks.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/items.h"
#include "guildwar/entities/rules.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/unit_sorting.h"
#include "player/units/user_units.h"

COMPONENT(GuildWarBarracks)

using EnumData::BattleMode;
using EnumData::SortType;
using GuildWar::EGuildWarConstantsId;

// The order carries meaning: entry 0 belongs to Type 1, entry 1 to Type 2 and so on, and the same
// numbers are stored as area ids. Reordering would put stored heroes under another stat.
std::span<const GuildWarBarracks::Look, GuildWarBarracks::kinds> GuildWarBarracks::looks() {
    static constexpr Look all[] = {{"전투 훈련부", "기본 공격력", SortType::ATK, &TroopStat::atk},
                                   {"방어 훈련부", "기본 방어력", SortType::DEF, &TroopStat::def},
                                   {"책략 연구부", "기본 정신력", SortType::INT, &TroopStat::inte},
                                   {"사격 훈련부", "기본 순발력", SortType::AGI, &TroopStat::agi},
                                   {"군기 훈련부", "기본 사기", SortType::MOR, &TroopStat::mor}};
    return all;
}

const GuildWarBarracks::Look* GuildWarBarracks::FindOf(int unitId) const {
    // Null means that the hero is in none of the halls, which is how Fill finds the free ones.
    for (std::size_t i = 0; i < kinds; ++i)
        if (std::ranges::count(m_heroes[i], unitId) > 0) return &looks()[i];
    return nullptr;
}

bool GuildWarBarracks::isStored() const {
    return !Mine().userQuickBattleDecks->GetQuickBattleDeck(BattleMode::GuildWar, deckField).empty();
}

// Heroes whom the player no longer has are left out.
void GuildWarBarracks::Load() {
    // Keeps an arrangement that the player has changed from being overwritten.
    if (m_isArranged) return;
    for (Heroes& heroes : m_heroes) heroes.clear();
    const auto decks = Mine().userQuickBattleDecks->GetQuickBattleDeck(BattleMode::GuildWar, deckField);
    if (decks.empty()) return;
    // The area id is checked before it becomes a Type, because it comes from stored data and picks
    // one of the lists. Heroes keep the order of the deck.
    for (const UserQuickBattleDeckUnit& unit : decks.front()->deckUnits())
        if (unit.areaId >= 1 && unit.areaId <= kinds && Mine().units->GetUserUnitFromID(unit.unitId))
            Of(Type{unit.areaId}).push_back(unit.unitId);
}

int GuildWarBarracks::PowerOf(Type type) const {
    // The treasure points count once per hall, even an empty one: 30 points with heroes of 100 and
    // 120 give 250.
    int power = Util::GetGuildwarTreasurePoint();
    for (const int id : (*this)[type])
        if (const auto& hero = Mine().units->GetUserUnitFromID(id))
            power += hero->GuildWarTroopStat().*LookOf(type).value;
    return power;
}

void GuildWarBarracks::Clear() {
    for (Heroes& heroes : m_heroes) heroes.clear();
    // Marks the empty halls as a choice, so the next Load does not bring the stored heroes back.
    m_isArranged = true;
}

void GuildWarBarracks::Fill() {
    std::vector<UserUnit*> free;
    // Heroes already placed stay where they are; the rest compete for the open places.
    for (const auto& hero : Mine().units->unitList())
        if (!FindOf(hero->id)) free.push_back(hero.get());
    struct Candidates {
        std::vector<UserUnit*> best;
        std::size_t next = 0;
    };
    std::array<Candidates, kinds> candidates;
    for (std::size_t i = 0; i < kinds; ++i) {
        // Every hall ranks the same free heroes by its own stat. Equal heroes keep the order of
        // the unit list.
        candidates[i].best = free;
        std::ranges::stable_sort(candidates[i].best, std::greater(), [&](const UserUnit* hero) {
            return hero->GuildWarTroopStat().*looks()[i].value;
        });
    }
    std::set<int> taken;
    // The halls take turns, one hero each per pass, so the first hall cannot claim all the strong
    // ones. If a hero leads the ranking of both the first and the second hall, the first gets them
    // and the second takes its next best. A pass adds at most one hero to a hall, so as many
    // passes as places are enough.
    for (int pass = 0; pass < places; ++pass)
        for (std::size_t i = 0; i < kinds; ++i) {
            auto& [best, next] = candidates[i];
            while (next < best.size() && taken.contains(best[next]->id)) ++next;
            if (next == best.size() || m_heroes[i].size() >= places) continue;
            m_heroes[i].push_back(best[next]->id);
            // The index stays on this hero; the search at the hall's next turn steps past them
            // because they are now taken.
            taken.insert(best[next]->id);
        }
    m_isArranged = true;
}

BattleDeck* GuildWarBarracks::BeginPicking(Type type) {
    ComingBattle next{.mode = BattleMode::GuildWar};
    for (int place = 0; place < places; ++place) next.spawnInfos[place] = {.bfIndex = place};
    // The position in the table plus 1 gives the Type, so the third entry is Type 3. Heroes of the
    // other halls are passed along to the deck.
    for (const Look& look : looks())
        if (const Type other{static_cast<int>(&look - looks().data()) + 1}; other != type)
            std::ranges::copy((*this)[other], std::back_inserter(next.unitsInOtherBarracks));
    BattleDeck* const deck = BattleDeck::Begin(std::move(next));
    if (!deck) return nullptr;
    // The current heroes are picked in advance, which has to wait until the battle has begun.
    // Those the player no longer has are passed over.
    for (const int id : (*this)[type])
        if (const auto& hero = Mine().units->GetUserUnitFromID(id))
            TheBattle().PickUnit(hero->srl, id, false);
    // Remembers the hall for TakePicks, and is set once the deck exists.
    m_picked = type;
    return deck;
}

void GuildWarBarracks::TakePicks() {
    if (m_picked == Type::None) return;
    // Resetting m_picked makes a second call do nothing, so the same picks are not taken twice.
    Heroes& heroes = Of(std::exchange(m_picked, Type::None));
    const Heroes before = std::exchange(heroes, {});
    // The map sorts the picks by place, and the list then closes the gaps: heroes at places 0, 2
    // and 4 end up as the first three.
    std::map<int, int> inOrder;
    for (const auto& [place, pick] : TheBattle().pickedUnitSrls) inOrder[place] = pick.unitID;
    for (const auto& [place, id] : inOrder) heroes.push_back(id);
    // A different order counts as a change too. Without one, Load may still refresh the halls.
    if (heroes != before) m_isArranged = true;
}

std::vector<UserQuickBattleDeckUnit> GuildWarBarracks::ToStore() const {
    std::vector<UserQuickBattleDeckUnit> units;
    for (int area = 1; area <= kinds; ++area) {
        // Places start again at 0 in each area, following the order of the list.
        int place = 0;
        for (const int id : (*this)[Type{area}]) {
            UserUnitGroup::UnitInfo unit;
            unit.unitId = id;
            // A hero who cannot be found is still written, without a skin being set here.
            if (const auto& hero = Mine().units->GetUserUnitFromID(id)) unit.skinItemId = hero->skinItemId;
            units.emplace_back(area, place++, unit);
        }
    }
    return units;
}

// ---- Treasures

std::vector<std::shared_ptr<UserItem>> Util::GetGuildwarTreasureItems() {
    std::vector<std::shared_ptr<UserItem>> treasures;
    for (const auto& item : *Mine().items)
        if (GuildWar::IsSupply(*item->itemInfo, item->EnhanceLevel())) treasures.push_back(item);
    // Highest levels come first, so the cut below drops the weakest: levels 1, 5, 3 and 3 with a
    // limit of 3 leave 5, 3 and 3. A negative limit keeps them all, and 0 keeps none.
    std::ranges::stable_sort(treasures, std::greater(),
                             [](const auto& item) { return item->EnhanceLevel(); });
    const int most = GuildWar::GetPermanentDataGuildWarConst(EGuildWarConstantsId::tresureMaxCount);
    if (most >= 0 && treasures.size() > static_cast<std::size_t>(most))
        treasures.resize(static_cast<std::size_t>(most));
    return treasures;
}

int Util::GetGuildwarTreasurePoint() {
    std::vector<int> levels;
    // Works from the list already cut to the limit, so surplus treasures add no points.
    for (const auto& item : GetGuildwarTreasureItems()) levels.push_back(item->EnhanceLevel());
    return GuildWar::PointsOfSupplies(std::move(levels));
}
