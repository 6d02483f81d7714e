// Whom an event script, or an order to the computer, means: units of some sides, by what they are or where
// they stand.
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
    void Write(OptimizedBinaryWriter& writer) const override;  // only what its range goes by

    TargetRange targetRange = TargetRange::CHAR_ID;
    ForceFlag forceFlags = ForceFlag::OWN;
    ForceFlag targetSide = ForceFlag::ENEMY;  // of those around the unit (CHAR_ID_8ZOC)
    int unitID = 0;                           // Units id
    std::string nick;
    int bfIndex = 0, bfIndexFrom = 0, bfIndexTo = 0, bfGroup = 0;  // in the map's plan
    IntVector2 startPos, endPos;                                   // two corners of an area
    int slotNumber = 0, coordIndex = 0;                            // in a guild's defence
    PARAMETERS(targetRange, forceFlags, targetSide, unitID, nick, bfIndex, bfIndexFrom, bfIndexTo, bfGroup,
               startPos, endPos, slotNumber, coordIndex)

    // Side after side, in the order in which they joined.
    std::vector<UnitData*> GetUnits() const;
    UnitData* GetUnit() const;  // the first

    // Who speaks: that unit, or else somebody who is known though not there.
    struct Speaker {
        UnitData* unit = nullptr;
        int unitId = 0;    // Units id
        std::string name;  // as the script has it
        int faceId = 0;    // Faces id
    };
    std::optional<Speaker> GetSpeaker() const;

private:
    void Pass(const auto& pass);  // the fields that its range goes by
};

// Whether a tile lies between two others, these included.
bool IsInArea(IntVector2 gridPos, IntVector2 corner, IntVector2 opposite);
