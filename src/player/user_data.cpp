#include "player/user_data.h"

#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_achievements.h"
#include "player/user_arena_units.h"
#include "player/user_arenas.h"
#include "player/user_attends.h"
#include "player/user_ban_contents.h"
#include "player/user_battle_fields.h"
#include "player/user_battle_formations.h"
#include "player/user_boxes.h"
#include "player/user_common_missions.h"
#include "player/user_competition_stats.h"
#include "player/user_cumulative_purchase_amounts.h"
#include "player/user_daily_counts.h"
#include "player/user_daily_gift_historys.h"
#include "player/user_data_set.h"
#include "player/user_defense_decks.h"
#include "player/user_follow_users.h"
#include "player/user_histories.h"
#include "player/user_info.h"
#include "player/user_instance_expedition.h"
#include "player/user_instances.h"
#include "player/user_interactives.h"
#include "player/user_items.h"
#include "player/user_linked_goods.h"
#include "player/user_options.h"
#include "player/user_pvp_decks.h"
#include "player/user_pvp_stats.h"
#include "player/user_quick_battle_decks.h"
#include "player/user_raids.h"
#include "player/user_retrieve_datas.h"
#include "player/user_runes.h"
#include "player/user_save_flags.h"
#include "player/user_scenarios.h"
#include "player/user_season_passes.h"
#include "player/user_soldiers.h"
#include "player/user_states.h"
#include "player/user_storybook_reward_histories.h"
#include "player/user_storybooks.h"
#include "player/user_subscriptions.h"
#include "player/user_techs.h"
#include "player/user_time_boxes.h"
#include "player/user_towns.h"
#include "player/user_treasures.h"
#include "player/user_unit_groups.h"
#include "player/user_unit_passives.h"
#include "player/user_unit_relations.h"
#include "player/user_unit_trees.h"
#include "player/user_units.h"

namespace {

void UpdateUserTags(const JsonObject& myData) {
    const JsonObject tags = myData.Object("tapjoyUserTags");
    for (const auto& tag : tags.Get("upserted", std::vector<std::string>())) PluginManager::AddUserTag(tag);
    for (const auto& tag : tags.Get("deleted", std::vector<std::string>())) PluginManager::RemoveUserTag(tag);
}

}  // namespace

UserData::UserData(bool willRegister) : willRegister(willRegister) {}
UserData::~UserData() = default;

UserData* UserData::Of(std::uint64_t uid) {
    if (!UserDataSet::HasInstance()) return nullptr;
    UserDataSet& players = UserDataSet::instance();
    if (uid != 0) return players.GetUserData(uid);
    return players.HasMyUserData() ? &players.GetMyUserData() : nullptr;
}

void UserData::Deserialize(const JsonObject& myData) {
    engine::Guard("time", [&] { ServerTime::Deserialize(myData); });
    engine::Guard("config", [&] { UserOptions::instance().ParseServerConfig(myData); });

    // The id that others find it by can change.
    UserDataSet& players = UserDataSet::instance();
    players.Unregister(*this);
    engine::Guard("user", [&] { info->Deserialize(myData); });
    players.Register(*this);

    // The order is fixed: who hears of a change may look at the parts that stand before it here.
    const auto take = [&](auto&... parts) {
        (engine::Guard("myData", [&] { parts.Deserialize(myData); }), ...);
    };
    engine::Guard("tapjoyUserTags", [&] { UpdateUserTags(myData); });
    take(*items, *treasureSockets, *userRuneItems, *userRuneSlots, *units, *soldiers, *soldierDecks,
         *scenarios, *towns, *defenseDecks, *saveflags, *commonMissions, *achievements, *techs, *attends,
         *dailyCounts, *histories, *unitTreeNodes, *unitTrees, *states, *instances, *storybooks,
         *storybookRewardHistories, *treasureBoxes, *battleFormations, *unitGroups, *pvpDecks, *pvpStats,
         *competitionStats, *unitPassiveInvens, *treasureQuickSlots, *battleFields, *battleFieldAttackGroups,
         *battleFieldDefenseGroups, *raidInfos, *raidAwakenInfos, *raidAwakenAttackInfos, *raidAwakenReserves,
         *userRetrieveDatas, *unitRelations, *userSeasonPasses, *userArenaUnitGroups, *userArenaLevels,
         *userArenaTreasures, *userArenaPassives, *userArenaUnits, *userArenas, *userArenaRecords,
         *userArenaScenarios, *userArenaShopItems, *userBattleDeckFormations, *userQuickBattleDecks,
         *userTimeBoxes, *userSelectBoxes, *userRotationTimeBoxes, *followUsers, *userUnitPassiveInfo,
         *userCumulativePurchaseAmounts, *interactives, *instanceExpedition, *dailyGiftHistorys,
         *userLinkedGoodses, *userLinkedGoodsNodes);

    OnFoodsUpdated.Raise(info->food());
    OnSilverUpdated.Raise(info->silver());
    OnGoldUpdated.Raise(info->gold);
    OnStampUpdated.Raise(info->stamp());
    OnFameUpdated.Raise(info->fame());
}

void UserData::TurnOffUpsertedMark() {
    items->TurnOffUpsertedMark();
    userRuneItems->ClearIsAdded();
}
