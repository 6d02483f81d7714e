// Dresses the sprite of a unit: the look of its class, in the colours of its side.
#pragma once

#include <array>
#include <map>

#include "core/enums/battle.h"
#include "core/singleton.h"
#include "engine/drawing/material.h"
#include "player/units/unit_look.h"

struct Unit;

class UnitMaterial : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Units 0 and 1 are nobody: nothing changes.
    void OnUnitChanged(UnitLook look);

    // The clip of an action for a figure that is turned by hand. On the battle map right is left, mirrored;
    // in lists nothing is.
    void ChangeBattleDirection(Zorvik::UnitDirection direction, std::string_view action);
    void ChangeUIDirection(Zorvik::UnitDirection direction, std::string_view action);

    bool isBattleUnit = true;  // or one of a story scene
};

// The materials of a scene: units of one look and side share theirs.
class UnitMaterialPool : public SceneSingleton<UnitMaterialPool> {
public:
    using Option = EnumData::UnitMaterialType;
    using Dyes = std::array<engine::Rgba, 3>;  // for what the look's mask marks red, green and blue

    // A unit can have colours of its own, whatever its side.
    static Dyes GetTeamColors(bool isBattleUnit, Option option, const Unit& unit, Zorvik::UnitSide side);
    std::shared_ptr<engine::Material> GetMaterial(const std::string& sheetPath, bool isBattleUnit,
                                                  const Unit& unit, Zorvik::UnitSide side);
    void UpdateMaterialColor(Option option);  // the player has chosen other colours

private:
    std::map<std::pair<std::string, Dyes>, std::shared_ptr<engine::Material>>
        m_materials;  // by usual colours
};
