// The units that an event script, or an order to the computer, means: those of some sides, by what they are
// or where they stand.
#pragma once

#include "core/battle/record_stream.h"
#include "core/enums/scripts.h"
#include "core/enums/sides.h"
#include "script/script_element.h"

class UnitData;

struct TargetInfo final : IWritable {
    using TargetRange = EnumData::TargetRange;
    using ForceFlag = Zorvik::ForceFlag;

    TargetInfo() = default;
    explicit TargetInfo(OptimizedBinaryReader& reader);
    RECORD_KEY(TargetInfo, 44)
    void Write(OptimizedBinaryWriter& writer) const override;  // writes only the fields that targetRange uses

    TargetRange targetRange = TargetRange::CHAR_ID;
    ForceFlag forceFlags = ForceFlag::OWN;
    ForceFlag targetSide = ForceFlag::ENEMY;  // CHAR_ID_8ZOC: the side of the units around the named one
    int unitID = 0;                           // Units id
    std::string nick;
    int bfIndex = 0, bfIndexFrom = 0, bfIndexTo = 0, bfGroup = 0;  // in the map's plan
    IntVector2 startPos, endPos;                                   // two corners of an area
    int slotNumber = 0, coordIndex = 0;                            // in a guild's defence
    PARAMETERS(targetRange, forceFlags, targetSide, unitID, nick, bfIndex, bfIndexFrom, bfIndexTo, bfGroup,
               startPos, endPos, slotNumber, coordIndex)

    // The units come side after side, in the order in which they joined.
    std::vector<UnitData*> GetUnits() const;
    UnitData* GetUnit() const;  // the first of the units; none without any

    // The speaker of a line: a unit on the map, or else a person from the game data.
    struct Speaker {
        UnitData* unit = nullptr;
        int unitId = 0;    // Units id
        std::string name;  // the name that the script uses
        int faceId = 0;    // Faces id
    };
    std::optional<Speaker> GetSpeaker() const;

private:
    void Pass(const auto& pass);  // passes on the fields that targetRange uses
};

// Whether a tile lies in the rectangle between two corners, which belong to it.
bool IsInArea(IntVector2 gridPos, IntVector2 corner, IntVector2 opposite);
