// Names, pictures and materials of raid bosses for screens.
#pragma once

#include <memory>
#include <string>

#include "core/enums/items.h"
#include "core/enums/world.h"

namespace engine {
class Texture;
}

namespace Util {

using EnumData::RaidStuffType;
using EnumData::RaidType;

std::string_view GetRaidBossNameByType(RaidType raidType);  // a key; empty for an unknown boss
// The boss's name in the player's language. Bosses of guild raids are called awakened.
std::string GetRaidTitle(RaidType raidType, EnumData::RaidUseType useType, std::string_view suffix = {});
std::string GetRaidFacePath(RaidType raidType);
std::shared_ptr<engine::Texture> GetRaidFaceTexture(RaidType raidType);
std::string_view GetRaidDifficultyString(int difficulty);  // a key

// Souls and steles are items; traces are goods (TRACE) and have the item id 0.
RaidStuffType GetRaidStuffTypeByItemId(int itemId);
int GetRaidStuffItemIdByStuffType(RaidStuffType type);
std::string_view GetRaidStuffSpriteName(RaidStuffType type);
int GetRaidStuffAmount(RaidStuffType type);  // how much the player has

}  // namespace Util
