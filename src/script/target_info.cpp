/*
 * Finds the units that a target means, and reads or writes the target in a short form. GetUnits
 * starts from the sides in forceFlags and narrows them by targetRange; GetUnit and GetSpeaker
 * build on its result. Two helpers collect units: UnitsOf goes by whole units, UnitsOn by the
 * tiles they stand on, which matters for units larger than one tile. Pass is the one place that
 * says which fields belong to a range, for the reader and the writer alike.
 */
#include "script/target_info.h"

#include "battle/rules/sides.h"
#include "battle/units/troop_man.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "data/tables/soldiers.h"
#include "data/tables/units.h"
#include "guild/siege/guild_siege_war_defence_controller.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "player/contests/opponent_user_data.h"
#include "player/my_user_data.h"

using Zorvik::UnitSide;

// ---- Writing and reading

void TargetInfo::Pass(const auto& pass) {
    // The order of the fields is the order in the record, for both directions, so a change here
    // makes older records unreadable. A range without a case, such as GROUP, adds nothing to the
    // two leading bytes.
    switch (targetRange) {
        case TargetRange::CHAR_ID:
            return pass(unitID, nick);
        case TargetRange::BF_INDEX:
            return pass(bfIndex);
        case TargetRange::AREA:
            return pass(startPos, endPos);
        case TargetRange::BF_INDEX_RANGE:
            return pass(bfIndexFrom, bfIndexTo);
        case TargetRange::BF_GROUP:
            return pass(bfGroup);
        case TargetRange::CHAR_ID_8ZOC:
            return pass(unitID, nick, AsByte(targetSide));
        default:
            return;
    }
}
TargetInfo::TargetInfo(OptimizedBinaryReader& reader) {
    // The range has to be read first, because Pass chooses the remaining fields by it.
    targetRange = static_cast<TargetRange>(reader.ReadByte());
    forceFlags = static_cast<ForceFlag>(reader.ReadByte());
    Pass([&](auto&&... fields) { reader.ReadAll(fields...); });
}
void TargetInfo::Write(OptimizedBinaryWriter& writer) const {
    writer.WriteAll(AsByte(targetRange), AsByte(forceFlags));
    // Pass isn't const because the reader fills the fields through it. The writer takes them as
    // const references and changes nothing, so the cast does no harm.
    const_cast<TargetInfo*>(this)->Pass([&](const auto&... fields) { writer.WriteAll(fields...); });
}

// ---- Finding the units

static std::vector<UnitData*> UnitsOf(Zorvik::ForceFlag sides) {
    std::vector<UnitData*> units;
    for (const UnitSide side : Util::ForceFalgs2UnitSides(sides)) {
        const auto& troop = TroopMan::instance().GetUnitsBySide(side);
        // A large unit also has extra tiles in the troop; without them it comes up once.
        std::ranges::remove_copy_if(troop, std::back_inserter(units), &UnitData::isExtraTile);
    }
    return units;
}
// Units of which at least one tile matches isThere.
static std::vector<UnitData*> UnitsOn(Zorvik::ForceFlag sides, const auto& isThere) {
    // Extra tiles are tested here too, but the base unit is what goes into the result, and only
    // once. A unit with two tiles of which just the second matches is found all the same.
    std::vector<UnitData*> units;
    for (const UnitSide side : Util::ForceFalgs2UnitSides(sides))
        for (UnitData* const tile : TroopMan::instance().GetUnitsBySide(side))
            if (isThere(*tile) && std::ranges::count(units, &tile->baseUnit()) == 0)
                units.push_back(&tile->baseUnit());
    return units;
}
bool IsInArea(IntVector2 gridPos, IntVector2 corner, IntVector2 opposite) {
    // The corners may come in any order, and both ends count: 5 and 2 cover the values 2 to 5.
    const auto isBetween = [](int value, int a, int b) {
        return value >= std::min(a, b) && value <= std::max(a, b);
    };
    return isBetween(gridPos.x, corner.x, opposite.x) && isBetween(gridPos.y, corner.y, opposite.y);
}

static const UserUnit* King(bool isOurs) {
    // The result can be null, so callers have to check it before they use it.
    return isOurs ? Mine().kingUnit().get() : OpponentUserData::instance().kingUnit().get();
}
static bool Has(Zorvik::ForceFlag sides, UnitSide side) { return Util::IsMatchedUnitSide(sides, side); }

std::vector<UnitData*> TargetInfo::GetUnits() const {
    const std::vector<UnitData*> candidates = UnitsOf(forceFlags);
    // Takes its list by value, so filtering leaves candidates as it was.
    const auto those = [](std::vector<UnitData*> units, const auto& matches) {
        std::erase_if(units, [&](const UnitData* unit) { return !matches(*unit); });
        return units;
    };
    // Units on the map are matched by the script's name for them, not by unitID. Two units with
    // the same id can thus be told apart; unitID serves GetSpeaker when nobody with the name is
    // there.
    const auto isNamed = [this](const UnitData& unit) { return unit.nickName == nick; };
    switch (targetRange) {
        case TargetRange::CHAR_ID:
            return those(candidates, isNamed);
        case TargetRange::BF_INDEX:
            return those(candidates, [this](const UnitData& unit) { return unit.bfIndex == bfIndex; });
        case TargetRange::AREA:
            // Goes by tiles, so a large unit counts as soon as one of its tiles lies in the area.
            return UnitsOn(forceFlags, [this](const UnitData& unit) {
                return !unit.isMapObjectUnit && IsInArea(unit.gridPos(), startPos, endPos);
            });
        case TargetRange::GROUP:
            return candidates;
        case TargetRange::ENCOUNTER_UNIT: {
            std::vector<UnitData*> units = candidates;
            // The unit that acted last joins whatever its side, at the end, so GetUnit returns it
            // only when the sides have no units.
            if (UnitData* const acting = runningScript.lastActUnit) units.push_back(acting);
            return units;
        }
        case TargetRange::KING_UNIT:
            // The king is looked up once, as the lambda is made. Without a king nobody matches.
            return those(candidates, [king = King(Has(forceFlags, UnitSide::OWN))](const UnitData& unit) {
                return king && unit.unitId() == king->id;
            });
        case TargetRange::BF_INDEX_RANGE:
            return those(candidates, [this](const UnitData& unit) {
                // Both ends belong to the range: 3 to 5 takes the indexes 3, 4 and 5.
                return unit.bfIndex >= bfIndexFrom && unit.bfIndex <= bfIndexTo;
            });
        case TargetRange::BF_GROUP:
            return those(candidates,
                         [this](const UnitData& unit) { return unit.userUnit().group == bfGroup; });
        case TargetRange::USER_SOLDIER:
            return those(candidates, [](const UnitData& unit) {
                return Rows<Soldier>().First(&Soldier::unitId, unit.unitId()) != nullptr;
            });
        case TargetRange::UNIT_ID:
            return those(candidates, [this](const UnitData& unit) { return unit.unitId() == unitID; });
        case TargetRange::GUILDSIEGE_SLOT:
            // Slots are looked up for the enemy side alone; other flags, even a mix that includes
            // the enemy, give no units.
            if (forceFlags != ForceFlag::ENEMY) return {};
            return SiegeFlow().defenceController().GetUnitsBySlot(candidates, slotNumber, coordIndex);
        case TargetRange::CHAR_ID_8ZOC:
            // Here forceFlags and nick pick the centre, while targetSide picks who is returned.
            // The reach grows with the size of the centre: size 1 gives (1 + 2) / 2 = 1, the eight
            // tiles around it, and size 3 gives 5 / 2 = 2. The centre's own tiles are left out by
            // comparing base units.
            return UnitsOn(targetSide, [&](UnitData& unit) {
                return std::ranges::any_of(candidates, [&](const UnitData* centre) {
                    const IntVector2 away = unit.gridPos() - centre->gridPos();
                    const IntVector2 size = centre->unitSize();
                    return isNamed(*centre) && &unit.baseUnit() != centre && away != IntVector2::zero &&
                           std::abs(away.x) <= (size.x + 2) / 2 && std::abs(away.y) <= (size.y + 2) / 2;
                });
            });
        default:
            return {};
    }
}
UnitData* TargetInfo::GetUnit() const {
    const std::vector<UnitData*> units = GetUnits();
    return units.empty() ? nullptr : units[0];
}

std::optional<TargetInfo::Speaker> TargetInfo::GetSpeaker() const {
    using namespace PermanentDataUtil;
    // Several can match: who still stands speaks for those who have fallen.
    const std::vector<UnitData*> units = GetUnits();
    const auto standing = std::ranges::find_if(units, &UnitData::isActive);
    // When none of them is active, the first match speaks, though it has fallen.
    UnitData* const unit = standing != units.end() ? *standing : GetUnit();
    if (targetRange == TargetRange::KING_UNIT) {
        const UserUnit* const king = King(forceFlags == ForceFlag::OWN);
        // A king needs no unit on the map: the user's record of him is enough for the id and the
        // face, and the name then stays empty.
        if (!unit && !king) return std::nullopt;
        return Speaker{unit, unit ? unit->unitId() : king->id, unit ? nick : "",
                       king ? GetFaceIdFromUnitIdAndSkinItemId(king->id, king->skinItemId) : 0};
    }
    if (unit) {
        const UnitLook look = unit->look();
        const bool isStory = TheBattle().isScenarioMode() || TheBattle().isRelationMode();
        // A unit that looks like another one shows that one's face, but only in a battle of the
        // scenario or relation mode. The speaker's unitId remains the real one.
        const bool isDisguised = look.lookUnitId > 0 && isStory && LoadedSceneCheckUtil::isBattleState();
        return Speaker{unit, unit->unitId(), nick,
                       isDisguised ? GetFaceIdFromUnitId(look.lookUnitId)
                                   : GetFaceIdFromUnitIdAndSkinId(unit->unitId(), look.skinId)};
    }
    // With nobody on the map, only CHAR_ID still names a person, and unitID must have a row in the
    // game data. Such a speaker has a null unit.
    if (targetRange != TargetRange::CHAR_ID || !Rows<Unit>()[unitID]) return std::nullopt;
    return Speaker{nullptr, unitID, nick, GetFaceIdFromUnitId(unitID)};
}
