#include "script/target_info.h"

#include "battle/units/troop_man.h"
#include "data/permanent_data.h"
#include "data/tables/soldiers.h"
#include "player/my_user_data.h"
#include "player/opponent_user_data.h"

using Zorvik::UnitSide;

// ---- In records

void TargetInfo::Pass(const auto& pass) {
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
    targetRange = static_cast<TargetRange>(reader.ReadByte());
    forceFlags = static_cast<ForceFlag>(reader.ReadByte());
    Pass([&](auto&&... fields) { reader.ReadAll(fields...); });
}
void TargetInfo::Write(OptimizedBinaryWriter& writer) const {
    writer.WriteAll(AsByte(targetRange), AsByte(forceFlags));
    const_cast<TargetInfo*>(this)->Pass([&](const auto&... fields) { writer.WriteAll(fields...); });
}

// ---- In a battle

static std::vector<UnitData*> UnitsOf(Zorvik::ForceFlag sides) {
    std::vector<UnitData*> units;
    for (const UnitSide side : {UnitSide::OWN, UnitSide::ALLY, UnitSide::ENEMY, UnitSide::ENEMYALLY}) {
        if ((ToInt(sides) & 1 << ToInt(side)) == 0) continue;
        const auto& troop = TroopMan::instance().GetUnitsBySide(side);
        units.insert(units.end(), troop.begin(), troop.end());
    }
    return units;
}
static bool IsBetween(int value, int a, int b) { return value >= std::min(a, b) && value <= std::max(a, b); }

static int KingId(bool isOurs) {
    const UserData& owner = isOurs ? static_cast<const UserData&>(MyUserData::instance())
                                   : static_cast<const UserData&>(OpponentUserData::instance());
    return owner.kingUnit() ? owner.kingUnit()->id : 0;
}

std::vector<UnitData*> TargetInfo::GetUnits() const {
    const std::vector<UnitData*> candidates = UnitsOf(forceFlags);
    const auto those = [](std::vector<UnitData*> units, const auto& matches) {
        std::erase_if(units, [&](const UnitData* unit) { return !matches(*unit); });
        return units;
    };
    const auto isNamed = [this](const UnitData& unit) { return unit.nickName == nick; };
    switch (targetRange) {
        case TargetRange::CHAR_ID:
            return those(candidates, isNamed);
        case TargetRange::BF_INDEX:
            return those(candidates, [this](const UnitData& unit) { return unit.bfIndex == bfIndex; });
        case TargetRange::AREA:
            return those(candidates, [this](const UnitData& unit) {
                return !unit.isMapObjectUnit && IsBetween(unit.gridPos().x, startPos.x, endPos.x) &&
                       IsBetween(unit.gridPos().y, startPos.y, endPos.y);
            });
        case TargetRange::GROUP:
            return candidates;
        case TargetRange::ENCOUNTER_UNIT:
            NOT_BUILT("the unit that event scripts answer");
            return candidates;
        case TargetRange::KING_UNIT:
            return those(candidates, [id = KingId((ToInt(forceFlags) & ToInt(ForceFlag::OWN)) != 0)](
                                         const UnitData& unit) { return unit.unitId() == id; });
        case TargetRange::BF_INDEX_RANGE:
            return those(candidates, [this](const UnitData& unit) {
                return unit.bfIndex >= bfIndexFrom && unit.bfIndex <= bfIndexTo;
            });
        case TargetRange::BF_GROUP:
            return those(candidates,
                         [this](const UnitData& unit) { return unit.userUnit().group == bfGroup; });
        case TargetRange::USER_SOLDIER:
            return those(candidates, [](const UnitData& unit) {
                return PermanentData::instance().soldiers.First(&Soldier::unitId, unit.unitId()) != nullptr;
            });
        case TargetRange::UNIT_ID:
            return those(candidates, [this](const UnitData& unit) { return unit.unitId() == unitID; });
        case TargetRange::GUILDSIEGE_SLOT:
            NOT_BUILT("units of a guild's defence");
            return {};
        case TargetRange::CHAR_ID_8ZOC:
            return those(UnitsOf(targetSide), [&](const UnitData& unit) {
                return std::ranges::any_of(candidates, [&](const UnitData* centre) {
                    const IntVector2 away = unit.gridPos() - centre->gridPos();
                    const IntVector2 size = centre->unitSize();
                    return isNamed(*centre) && away != IntVector2::zero &&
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
