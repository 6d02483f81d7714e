/*
 * Connects a player's formation with the game data: the name finds the basic row, and that row's
 * id finds the list of its levels. An effect is the basic value plus that of one level.
 */
#include "player/contests/user_battle_formations.h"

#include "data/tables/battle_formations.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserBattleFormations)

const BattleFormation* UserBattleFormation::battleFormation() const {
    return Rows<BattleFormation>().First(&BattleFormation::name, formationName);
}
int UserBattleFormation::GetMaxLevel() const {
    const BattleFormation* const row = battleFormation();
    const auto levels = PermanentDataUtil::GetBattleFormationFuncs(row ? row->id : 0);
    // The list starts with level 0, so six rows mean a maximum of 5. An empty list gives 0 instead
    // of -1.
    return std::max(0, static_cast<int>(levels.size()) - 1);
}
const BattleFormationFunc* UserBattleFormation::GetBattleFormationFunc(int atLevel) const {
    const BattleFormation* const row = battleFormation();
    const auto levels = PermanentDataUtil::GetBattleFormationFuncs(row ? row->id : 0);
    // The cast turns a negative level into a huge number, so the one comparison below rejects it
    // too.
    const auto place = static_cast<std::size_t>(atLevel);
    return place < levels.size() ? levels[place] : nullptr;
}

int UserBattleFormation::GetEffectValue(EnumData::BattleFormationEffectType type, int atLevel) const {
    const auto valueOf = [=](const Ints& types, const Ints& values) {
        const int place = types.IndexOf(ToInt(type));
        return place < 0 ? 0 : values[static_cast<std::size_t>(place)];
    };
    const BattleFormation* const row = battleFormation();
    // The basic row decides which effects exist; a type that only a level's row has counts as 0.
    if (!row || !row->effectType.Contains(ToInt(type))) return 0;
    const BattleFormationFunc* const raised = GetBattleFormationFunc(atLevel);
    // A basic value of 10 and 6 at this level make 16; lower levels aren't added up.
    return valueOf(row->effectType, row->effectValue) +
           (raised ? valueOf(raised->effectType, raised->effectVal) : 0);
}

void UserBattleFormation::ApplyDeck(const BattleFormation& battleFormation) {
    formationName = battleFormation.name;
    level = Mine().battleFormations->GetLevel(formationName);
}
