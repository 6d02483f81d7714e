// Gives a unit's sprite the look of the unit's class and the colours of its side.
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

    // Changes the look. The ids 0 and 1 are no units and change nothing.
    void OnUnitChanged(UnitLook look);

    // Both functions turn a figure by hand while it plays an action. On the battle map the right side is the
    // mirrored left one; in lists nothing is mirrored.
    void ChangeBattleDirection(Zorvik::UnitDirection direction, std::string_view action);
    void ChangeUIDirection(Zorvik::UnitDirection direction, std::string_view action);

    bool isBattleUnit = true;  // false: a figure of a story scene
};

// The materials of a scene, which units of the same look and side share.
class UnitMaterialPool : public SceneSingleton<UnitMaterialPool> {
public:
    using Option = EnumData::UnitMaterialType;
    // the colours for the red, green and blue parts of a look's mask
    using Dyes = std::array<engine::Rgba, 3>;

    // The colours of a side, unless the unit has its own.
    static Dyes GetTeamColors(bool isBattleUnit, Option option, const Unit& unit, Zorvik::UnitSide side);
    std::shared_ptr<engine::Material> GetMaterial(const std::string& sheetPath, bool isBattleUnit,
                                                  const Unit& unit, Zorvik::UnitSide side);
    void UpdateMaterialColor(Option option);  // call it when the player has chosen other colours

private:
    std::map<std::pair<std::string, Dyes>, std::shared_ptr<engine::Material>>
        m_materials;  // the key holds the default colours
};
