// The heroes who train a nation's corps for the guild war. Each of the five barracks raises one stat of corps
// by those of its heroes. The player arranges them in a copy of what the server keeps, until it is stored.
#pragma once

#include <array>
#include <span>

#include "core/battle/troop_stat.h"
#include "core/client_const.h"
#include "core/enums/guild_war.h"
#include "core/enums/screens.h"
#include "core/singleton.h"
#include "player/contests/user_quick_battle_decks.h"
#include "player/goods/user_item.h"

class BattleDeck;

class GuildWarBarracks : public Singleton<GuildWarBarracks> {
public:
    using Type = GuildWar::GuildWarBarracksType;
    using Heroes = std::vector<int>;  // Units ids
    static constexpr int kinds = 5, places = ClientConst::GuildWarMaxUnitCount, deckField = 2;
    struct Look {
        const char *name, *stat;
        EnumData::SortType sorting;
        int TroopStat::*value;
    };
    static std::span<const Look, kinds> looks();  // from ATK on
    static const Look& LookOf(Type type) { return looks()[static_cast<std::size_t>(ToInt(type) - 1)]; }

    // Takes over what the server keeps, unless the player has arranged something else.
    void Load();
    void Discard() { m_isArranged = false; }
    bool isArranged() const { return m_isArranged; }  // by the player, and not stored yet
    bool isStored() const;                            // whether the server has a place for the barracks

    const Heroes& operator[](Type type) const { return m_heroes[static_cast<std::size_t>(ToInt(type) - 1)]; }
    const Look* FindOf(int unitId) const;  // the barracks in which a hero trains; none when the hero is free
    int PowerOf(Type type) const;          // with what treasures add
    void Clear();
    // Fills the barracks in turn, each with its best hero who is still free.
    void Fill();

    // Has one of the barracks arranged on the deck's screen, whose picks become its heroes.
    BattleDeck* BeginPicking(Type type);
    void TakePicks();
    Type picked() const { return m_picked; }  // the barracks that the deck's screen arranges

    std::vector<UserQuickBattleDeckUnit> ToStore() const;

private:
    Heroes& Of(Type type) { return m_heroes[static_cast<std::size_t>(ToInt(type) - 1)]; }

    std::array<Heroes, kinds> m_heroes;
    bool m_isArranged = false;
    Type m_picked = Type::None;
};

namespace Util {

// Treasures that help in the guild war: the best, as many as count.
std::vector<std::shared_ptr<UserItem>> GetGuildwarTreasureItems();
int GetGuildwarTreasurePoint();

}  // namespace Util
