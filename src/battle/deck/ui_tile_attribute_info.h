// The ground of the coming battle, where it is known before, and how well a hero stands on it.
#pragma once

#include "core/enums/battle.h"
#include "engine/objects/object.h"

class UserUnit;

class UITileAttributeInfo : public engine::Component {
public:
    // mapId: a row of the mode's own table, as Util::GetBattleGround tells it. An unknown map changes
    // nothing.
    void UpdateUI(EnumData::BattleMode battleMode, int mapId, const UserUnit& userUnit) const;

    static void SetTileData(engine::Object& tile, int tileId, const UserUnit& userUnit);  // Tiles id; 0: none
};
