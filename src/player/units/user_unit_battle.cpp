// A hero's numbers for battles: ranges, defence on tiles, costs.

#include "core/enums/skills.h"
#include "data/permanent_data.h"
#include "data/tables/arena.h"
#include "data/tables/battle_fields.h"
#include "data/tables/competitions.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/skills.h"
#include "data/tables/thousand_battles.h"
#include "data/tables/tiles.h"
#include "player/land/tech_effect_judgment.h"
#include "player/units/user_unit.h"

using EnumData::BattleMode;
using EnumData::spAction;

void UserUnit::SetUnitInfo(bool reset) {
    SetStat(reset);
    aiType = job()->aiType;
}
void UserUnit::ResetStatesforBattleStart() {
    SetCompleteAction(false);
    inProgressingFlow = false;  // a battle can be left in the middle of a blow
    showDefeatMsg = true;
    RemoveAllUnitConditions();
    // Only these origins are emptied. Passives that were learnt or come from worn equipment keep
    // their own origins and stay in force.
    for (const Origin origin :
         {Origin::Event, Origin::Item, Origin::Skill, Origin::AnnihilationBattleFormation,
          Origin::ThousandBattleBoss, Origin::Aura, Origin::Relation, Origin::Synergy})
        RemoveSpAction(origin);
    UpdateJobPassives();  // sieges give heroes passives that count as those of their class
    ResetSpActionIntState();
    m_stats.troopStatInBattle = {};
    // Gives back the stats that passives have taken.
    SetBuffStat({});
    for (const ItemPointer& item : {weaponItem(), armorItem()})
        if (item) item->GiveBackStolenLevels();
}

// ---- Ranges

namespace {
// Translates the number of an area into the range type of the given table. An area without a row
// becomes 0.
int RangeOf(const Table<ExpandPassive>& ranges, int area) {
    const ExpandPassive* const row = ranges[area];
    return row ? row->value : 0;
}
}  // namespace

int UserUnit::normalAttackRangeType() const {
    // The condition is tested first, so it overrides even a passive that widens the range. After
    // that a passive goes before the class.
    if (HasConditions(EnumData::Conditions::DISTURB)) return 1;
    const SpActionBase* const passive = GetOwnSpAction(spAction::ATK_RANGE_UP);
    return passive ? passive->spActionValue() : job()->targetArea;
}
int UserUnit::normalAttackEffectRangeType() const {
    // ResetStatesforBattleStart removes passives of origin Item, so a battle begins without them.
    // If there are several, the first in the list decides.
    constexpr spAction id = spAction::RANGE_ATK;
    // A passive from an item counts before all others.
    for (const SpActionPointer& each : spActions())
        if (each->id() == ToInt(id) && each->origin() == Origin::Item) return each->spActionValue();
    const SpActionBase* const passive = GetOwnSpAction(id);
    return passive ? passive->spActionValue() : job()->effectArea;
}
int UserUnit::GetSkillAttackRangeType(int skillId) {
    // Skills and items go through an ExpandPassive table, whereas normal attacks use the area
    // number of the class directly. An unknown skill gives 0.
    const Skill* const skill = Rows<Skill>()[skillId];
    return skill ? RangeOf(Tables().expandPassiveSkills, skill->targetArea) : 0;
}
int UserUnit::GetSkillEffectRangeType(int skillId) {
    const Skill* const skill = Rows<Skill>()[skillId];
    return skill ? RangeOf(Tables().expandPassiveDamages, skill->effectArea) : 0;
}
int UserUnit::GetItemRangeType(int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    return item ? RangeOf(Tables().expandPassiveItems, item->targetArea) : 0;
}
bool UserUnit::isProjectile() const {
    return job()->isProjectile == 1 || HasActiveSpAction(spAction::INDIRECT_ATK);
}
bool UserUnit::isCatapult() const { return job()->isCatapult == 1; }
UserUnit::SkillCost UserUnit::GetSkillCost(int skillId) {
    const Skill* const skill = Rows<Skill>()[skillId];
    if (!skill) return {};
    const auto type = static_cast<UnitResType>(skill->resourceType);
    // A resource type other than EP is charged by the mp column. An unknown skill has already
    // returned a default cost above.
    return {type, type == UnitResType::EP ? skill->ep : skill->mp};
}

// ---- Defence on tiles

namespace {

// A passive, and the Tile column with the least defence that it gives there. Only tileHelps count for
// ContainsTilePassive.
struct TilePassive {
    spAction id;
    // A pointer to a member lets one loop read a different column of Tile for each passive.
    int Tile::*column;
};
// These are applied before the annihilation bonus in GetTileJobDefenese, so that bonus is added on
// top of them.
constexpr TilePassive tileHelps[] = {{spAction::MAP_MOUNTAIN_EFFECT_ASS, &Tile::mountainHelp},
                                     {spAction::MAP_DESERT_EFFECT_ASS, &Tile::desertHelp},
                                     {spAction::MAP_CASTLE_EFFECT_ASS, &Tile::castleHelp},
                                     {spAction::MAP_SNOWY_EFFECT_ASS, &Tile::snowHelp},
                                     {spAction::MAP_RIVER_EFFECT_ASS, &Tile::riverHelp}};
// These are applied after the annihilation bonus, as plain minimums that it doesn't build on. Two
// passives may share a column, as with waterDefense.
constexpr TilePassive tileFloors[] = {{spAction::WATERWAR_ASS, &Tile::waterDefense},
                                      {spAction::DODGE_MOVE, &Tile::waterDefense},
                                      {spAction::DESERTWAR_ASS, &Tile::desertDefense},
                                      {spAction::WATERWAR_SPECIALIZE, &Tile::waterSpecialization},
                                      {spAction::MOUNTAINWAR_ASS, &Tile::mountainDefense},
                                      {spAction::MOUNTAINWAR_SPECIAL, &Tile::mountainSpecialization}};

}  // namespace

bool UserUnit::ContainsTilePassive(int tileId) const {
    const Tile* const tile = Rows<Tile>()[tileId];
    return tile && std::ranges::any_of(tileHelps, [&](const TilePassive& passive) {
               // A column below 0 means that the passive doesn't help on this tile. A value of 0
               // still counts as help.
               return tile->*passive.column >= 0 && GetOwnSpAction(passive.id);
           });
}
// Starts from the value for class and tile, then raises it in steps whose order matters. Suppose
// the base is 70, the annihilation bonus 20 and a floor 80, and the tech effect changes nothing:
// 70 + 20 = 90, and the floor leaves 90. With the floor first, the result would be 80 + 20 = 100.
int UserUnit::GetTileJobDefenese(int tileId) const {
    int defense = Tables().tileJobDefenses[jobType()][tileId];
    const Tile* const tile = Rows<Tile>()[tileId];
    const auto raise = [&](const TilePassive& passive) {
        // Taking the maximum means that a passive can't lower the defence, not even with a
        // negative column. Without a Tile row nothing is raised here, but the matrix value and the
        // 100 from MAP_EFFECT_ASS still count.
        if (tile && HasActiveSpAction(passive.id)) defense = std::max(defense, tile->*passive.column);
    };
    if (HasActiveSpAction(spAction::MAP_EFFECT_ASS)) defense = std::max(defense, 100);
    std::ranges::for_each(tileHelps, raise);
    defense = TechEffectJudgment::GetValue_2500025(uid, jobType(), defense);
    // The bonus fills up to 100 at most: 90 with a bonus of 20 gives 100. A defence that is
    // already 100 or more must skip this step, since the minimum would cut 120 down to 100.
    if (const auto* const passive = GetOwnSpAction(spAction::ANNIHILATION_MAP_EFFECT_ASSIST);
        passive && defense < 100)
        defense = std::min(100, defense + passive->spActionValue());
    std::ranges::for_each(tileFloors, raise);
    return defense;
}

bool UserUnit::IsAnnihilationWarTileJobDefensePositive(int annihilationWarId) const {
    // The tile is 0 because the branch for this mode takes its tiles from the war's row.
    return IsTileJobDefensePositive(BattleMode::AnnihilationWar, annihilationWarId, 0);
}
bool UserUnit::IsTileJobDefensePositive(BattleMode battleMode, int mapId, int tileId) const {
    // A defence of 100 is already positive, while 99 is not.
    const auto isPositive = [this](int tile) { return GetTileJobDefenese(tile) > 99; };
    const auto isAnyPositive = [&](const Ints& tiles) { return std::ranges::any_of(tiles, isPositive); };
    switch (battleMode) {
        case BattleMode::AnnihilationWar: {
            const AnnihilationWar* const war = Rows<AnnihilationWar>()[mapId];
            // One good tile of the two is enough. A war without a row counts as not positive.
            return war && (isPositive(war->tileId1) || isPositive(war->tileId2));
        }
        case BattleMode::ThousandBattle: {
            const ThousandBattle* const battle = Rows<ThousandBattle>()[mapId];
            return battle && isPositive(battle->tileId);
        }
        case BattleMode::BattleField:
        case BattleMode::BattleFieldDefenseDeck: {
            const BattleField* const field = Rows<BattleField>()[mapId];
            // A given tile decides alone and needs no BattleField row. With tileId 0, one good
            // tile among those of the field is enough.
            return tileId > 0 ? isPositive(tileId) : field && isAnyPositive(field->tileId);
        }
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl: {
            const CompetitionMap* const map = Rows<CompetitionMap>()[mapId];
            return map && isAnyPositive(map->tileId);
        }
        case BattleMode::Arena: {
            const ArenaStage* const stage = Rows<ArenaStage>()[mapId];
            return stage && isAnyPositive(stage->tile);
        }
        // Modes not listed above have no tiles to look up here, so the answer is no.
        default:
            return false;
    }
}
