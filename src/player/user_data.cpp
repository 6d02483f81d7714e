/*
 * Spreads a reply over the parts of a player's data and then tells listeners the balances.
 * Deserialize works in a fixed order: settings and time, the player's info between leaving and
 * rejoining the UserDataSet, goods and heroes, the remaining parts, and the events at the end. The
 * steps that read the reply run in guards of their own. UserData::Of finds a player through the
 * same UserDataSet.
 */
#include "player/user_data.h"

#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/contests/user_pvp_decks.h"
#include "player/goods/user_daily_gift_historys.h"
#include "player/goods/user_items.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_data_set.h"
#include "player/user_info.h"
#include "player/user_options.h"

PLAYER_PART(UserPvpDecks)
PLAYER_PART(UserDailyGiftHistorys)

namespace {

void UpdateUserTags(const JsonObject& myData) {
    const JsonObject tags = myData.Object("tapjoyUserTags");
    // Missing lists count as empty. Additions come first, so a tag in both lists ends up removed.
    for (const auto& tag : tags.Get("upserted", std::vector<std::string>())) PluginManager::AddUserTag(tag);
    for (const auto& tag : tags.Get("deleted", std::vector<std::string>())) PluginManager::RemoveUserTag(tag);
}

}  // namespace

UserData::UserData(bool willRegister) : willRegister(willRegister) {}
UserData::~UserData() = default;

UserData* UserData::Of(std::uint64_t uid) {
    // Asked before instance(), so that a lookup gives null while there is no set of players.
    if (!UserDataSet::HasInstance()) return nullptr;
    UserDataSet& players = UserDataSet::instance();
    // Uid 0 stands for the player's own data, which may not be there yet.
    if (uid != 0) return players.GetUserData(uid);
    return players.HasMyUserData() ? &players.GetMyUserData() : nullptr;
}

void UserData::Deserialize(const JsonObject& myData) {
    // The settings come first: they tell the zone of all dates.
    engine::Guard("config", [&] { UserOptions::instance().ParseServerConfig(myData); });
    engine::Guard("time", [&] { ServerTime::Deserialize(myData); });

    // Register can need another key, because the player's id can change. `held` keeps this object alive
    // meanwhile: the UserDataSet may be its only owner.
    const std::shared_ptr<const UserData> held = weak_from_this().lock();
    UserDataSet& players = UserDataSet::instance();
    // Must happen before the info is read, while the object still has the id it was registered
    // with.
    players.Unregister(*this);
    engine::Guard("user", [&] { info->Deserialize(myData); });
    // Done before the parts are read, so that code they call can find this player under the new
    // id.
    players.Register(*this);

    // The order is fixed: listeners of a part may use the parts before it.
    const auto take = [&](const auto&... parts) {
        (engine::Guard("myData", [&] { parts.Deserialize(myData); }), ...);
    };
    engine::Guard("tapjoyUserTags", [&] { UpdateUserTags(myData); });
    // The comma in `take` runs the parts strictly from left to right, so the place of a new part
    // in these lists matters.
    take(items, treasureSockets, userRuneItems, userRuneSlots, userRuneSetHistories, units);
    // The heroes learn their owner before towns and defense decks are read, because
    // UserUnits::UpdateDefenseInfo asks the owner which town a hero governs.
    if (!willRegister)
        for (const auto& hero : *units) hero->BelongTo(weak_from_this());
    take(soldiers, soldierDecks, scenarios, towns, defenseDecks, saveflags, commonMissions, achievements,
         techs, attends, dailyCounts, histories, unitTreeNodes, unitTrees, states, instances, storybooks,
         storybookRewardHistories, treasureBoxes, battleFormations, unitGroups, pvpDecks, pvpStats,
         competitionStats, unitPassiveInvens, treasureQuickSlots, battleFields, battleFieldAttackGroups,
         battleFieldDefenseGroups, raidInfos, raidAwakenInfos, raidAwakenAttackInfos, raidAwakenReserves,
         userRetrieveDatas, unitRelations, userSeasonPasses, userArenaUnitGroups, userArenaLevels,
         userArenaTreasures, userArenaPassives, userArenaUnits, userArenas, userArenaRecords,
         userArenaScenarios, userArenaShopItems, userBattleDeckFormations, userQuickBattleDecks,
         userTimeBoxes, userSelectBoxes, userRotationTimeBoxes, followUsers, userUnitPassiveInfo,
         userCumulativePurchaseAmounts, interactives, instanceExpedition, dailyGiftHistorys,
         userLinkedGoodses, userLinkedGoodsNodes);

    // Raised after the parts are done, so listeners see the whole reply applied. They are called
    // even when a balance is unchanged.
    OnFoodsUpdated.Raise(info->food());
    OnSilverUpdated.Raise(info->silver());
    OnGoldUpdated.Raise(info->gold);
    OnStampUpdated.Raise(info->stamp());
    OnFameUpdated.Raise(info->fame());
}

void UserData::TurnOffUpsertedMark() {
    // Items and runes keep their marks separately, so both have to be cleared.
    items->TurnOffUpsertedMark();
    userRuneItems->ClearIsAdded();
}
