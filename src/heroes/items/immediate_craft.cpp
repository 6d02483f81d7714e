/*
 * Crafts through a single server request and, only once that has succeeded, records the silver,
 * the item and the progress of guild missions.
 */
#include "heroes/items/immediate_craft.h"

#include "guild/missions/guild_missions.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"

engine::RoutineOf<bool> CraftImmediately(int itemId, int amount, int silver) {
    const Reply reply = co_await HttpRequest::SendAndWait("/item/craftItemImmediately",
                                                          {{"itemId", itemId}, {"itemAmount", amount}});
    // A successful reply with isRetrieve set still counts as not crafted; without the field it
    // counts as false.
    if (!reply.success() || reply.body().Get("isRetrieve", false)) co_return false;
    PluginManager::TrackCommodity(EnumData::GoodsType::Silver, "아이템 즉시 합성", silver, true);
    PluginManager::TrackManufactureItem(itemId);
    using enum EnumData::GuildMissionCheckType;
    // Both updates are held back for the one Flush below, so leaving it out would leave them
    // pending.
    GuildMissions::OnUpdateMission(DO_CRAFT_ITEM, amount, GuildMissions::FlushType::Manually);
    GuildMissions::OnUpdateMission(GET_ITEM_ANY, amount, GuildMissions::FlushType::Manually, {itemId});
    GuildMissions::Flush();
    co_return true;
}
