/*
 * Looks up what screens show of raid bosses and their materials. Boss names and faces go from the
 * raid type to the raid's row and on to its unit; faces have a second way for bosses without a
 * row. Item ids, sprites and amounts of materials rest on the one table in StuffOf, which answers
 * unknown types with its empty first row.
 */
#include "player/missions/raid_util.h"

#include "core/client_const.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/localization.h"
#include "data/tables/raids.h"
#include "data/tables/units.h"
#include "player/goods/goods.h"

using EnumData::RaidUseType;

namespace {

const Raid* RaidOf(EnumData::RaidType type) { return PermanentDataUtil::GetRaidData(ToInt(type), 0, 0); }

struct Stuff {
    int itemId;
    std::string_view sprite;
};
const Stuff& StuffOf(EnumData::RaidStuffType type) {
    using namespace ClientConst;
    // The index is the number of the type.
    static constexpr Stuff stuffs[] = {
        {0, ""},
        {0, "icon_raid_ticket"},
        {RaidStuffSoulBD, "icon_soul1"},
        {RaidStuffSteleBD, "icon_BlueDragonTicket"},
        {RaidStuffSoulVB, "icon_soul2"},
        {RaidStuffSteleVB, "icon_VermilionBirdTicket"},
        {RaidStuffSoulBT, "icon_soul4"},
        {RaidStuffSteleBT, "icon_BlackTortoiseTicket"},
        {RaidStuffSoulWT, "icon_soul3"},
        {RaidStuffSteleWT, "icon_WhiteTigerTicket"},
    };
    // A negative number becomes a huge one in the cast, so the single comparison catches both
    // ends. A new type needs its row at the place of its number.
    const auto place = static_cast<std::size_t>(ToInt(type));
    return stuffs[place < std::size(stuffs) ? place : 0];
}

}  // namespace

namespace Util {

std::string_view GetRaidBossNameByType(RaidType raidType) {
    const Raid* const raid = RaidOf(raidType);
    // A raid whose unit is missing from the table gives an empty key, just like a missing raid.
    const Unit* const boss = raid ? Rows<Unit>()[raid->unitId] : nullptr;
    return boss ? boss->name : Text();
}
std::string GetRaidTitle(RaidType raidType, RaidUseType useType, std::string_view suffix) {
    std::string title;
    if (useType == RaidUseType::GUILD) title = Localization::Get("각성") + ' ';
    title += Localization::Get(GetRaidBossNameByType(raidType));
    if (!suffix.empty()) title += ' ' + Localization::Get(suffix);
    return title;
}
std::string GetRaidFacePath(RaidType raidType) {
    if (const Raid* const raid = RaidOf(raidType)) return SpritesLib::GetFacePathWithUnitID(raid->unitId);
    // Bosses that can't be fought yet have no unit in the game data, but players see their faces.
    constexpr const char* sleeping[] = {"AzureDragon", "VermilionBird", "WhiteTiger", "BlackTortoise"};
    // Type 1 leads to the first name. Type 0 wraps round to the largest number and so gets an
    // empty path.
    const auto place = static_cast<std::size_t>(ToInt(raidType)) - 1;
    return place < std::size(sleeping) ? SpritesLib::GetFaceWithName.PathOf(sleeping[place]) : "";
}
std::shared_ptr<engine::Texture> GetRaidFaceTexture(RaidType raidType) {
    return SpritesLib::GetTexture(GetRaidFacePath(raidType));
}
std::string_view GetRaidDifficultyString(int difficulty) {
    static constexpr std::string_view names[] = {"하급", "중급", "상급", "최상급"};
    return difficulty >= 0 && difficulty < 4 ? names[difficulty] : "";
}

RaidStuffType GetRaidStuffTypeByItemId(int itemId) {
    // Only souls and steles are searched: traces have the item id 0 and would otherwise be found
    // for an id of 0.
    for (int type = ToInt(RaidStuffType::BLUEDRAGON_SOUL); type <= ToInt(RaidStuffType::WHITETIGER_STELE);
         ++type)
        if (StuffOf(RaidStuffType{type}).itemId == itemId) return RaidStuffType{type};
    return RaidStuffType::NONE;
}
int GetRaidStuffItemIdByStuffType(RaidStuffType type) { return StuffOf(type).itemId; }
std::string_view GetRaidStuffSpriteName(RaidStuffType type) { return StuffOf(type).sprite; }
int GetRaidStuffAmount(RaidStuffType type) {
    // Traces must be handled first, since their item id of 0 would give an amount of 0 below.
    if (type == RaidStuffType::TRACE) return GetOwnedGoods(GoodsType::Trace);
    const int itemId = StuffOf(type).itemId;
    return itemId != 0 ? GetItemCount(itemId) : 0;
}

}  // namespace Util
