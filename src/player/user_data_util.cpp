/*
 * Fetches opponents from the server, tells whose uid stands behind each side of a battle, and
 * makes heroes and equipment from the game data. Each opponent request ends in TakeOpponent, which
 * replaces the opponent that UserDataSet holds and then prepares TheBattle(). Side2UId reads that
 * state together with runningMatch and the computer's sides, so its answers depend on their being
 * set up first. The equipment functions build on one another: AddNewUserUnit uses
 * MakeAutoEquipItem, which picks an item by the hero's level and then a level for the item.
 */
#include "player/user_data_util.h"

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "data/level_util.h"
#include "data/tables/competitions.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "net/http_request.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/opponent_user_data.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/npc_data.h"
#include "player/user_data_set.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

namespace {

bool TakeOpponent(const Reply& reply) {
    const JsonObject opponent = reply.packet().Object("opponentData");
    // A reply without "user" carries no opponent. The world map is told to renew its state, and
    // the previous opponent's data stays as it was.
    if (!opponent.Find("user")) {
        WorldMapControlFlow::instance().RenewOppenentUserReconTown();
        return false;
    }
    // Deserialize leaves missing members as they are, so filling the old object would mix two
    // opponents. Destroying it first makes the next access start with an empty one.
    UserDataSet::instance().DestroyOpponentUserData();
    OpponentUserData::instance().Deserialize(opponent);
    TheBattle().opponentData = opponent.members();
    // This comes last, when both the parsed opponent and its raw members are in place.
    TheBattle().SetOpponentTown();
    return true;
}

// A side that isn't there gives 0. UserData::Of takes 0 for the player who is logged in, so check
// the result before passing it on.
std::uint64_t UidOf(const NPCData* side) { return side ? side->info->uid : 0; }

std::uint64_t EnemyUid() {
    const SceneDataPipe& battle = TheBattle();
    // In the first group of modes the computer plays the enemy, so the uid is that of EnemyData. A
    // siege names the owner of the attacked deck itself. In the remaining modes the enemy is the
    // live opponent of a multiplayer match or else the one that TakeOpponent stored.
    switch (battle.battleMode()) {
        case BattleMode::Scenario:
        case BattleMode::Tutorial:
        case BattleMode::Instance:
        case BattleMode::ThousandBattle:
        case BattleMode::Raid:
        case BattleMode::WorldBoss:
        case BattleMode::Relation:
        case BattleMode::Arena:
            return UidOf(EnemyData::instance());
        case BattleMode::GuildSiegeWar:
        case BattleMode::GuildSiegeWarSham:
            return SiegeFlow().deckUserId;
        default:
            return battle.isMultiplayMode() ? runningMatch.opponentUid
                                            : OpponentUserData::instance().info->uid;
    }
}

}  // namespace

namespace UserDataUtil {

// ---- Opponents

engine::RoutineOf<bool> RequestOpponentUserData(std::uint64_t opponentId) {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/user/getOpponentData", {{"opponent_id", opponentId}});
    // TakeOpponent runs only for a successful reply, so a failed request changes nothing. False
    // can thus mean a failed request or a reply without an opponent.
    co_return reply.success() && TakeOpponent(reply);
}
engine::RoutineOf<bool> RequestOpponentUserDataWithBattleMode(std::uint64_t opponentId, BattleMode mode,
                                                              int warId) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/user/getOpponentData",
        {{"opponent_id", opponentId}, {"battleMode", ToInt(mode)}, {"warId", warId}});
    co_return reply.success() && TakeOpponent(reply);
}
engine::RoutineOf<bool> RequestPVPNPCOpponentUserData(std::uint64_t opponentId, int warId) {
    const Reply reply = co_await HttpRequest::SendAndWait("/user/getPVPNPCOpponentData",
                                                          {{"opponent_id", opponentId}, {"warId", warId}});
    co_return reply.success() && TakeOpponent(reply);
}

std::uint64_t Side2UId(Zorvik::UnitSide side) {
    using enum Zorvik::UnitSide;
    // Outside of a battle scene the side doesn't matter: each one gives the uid of EventNPCData,
    // or 0 without it.
    if (!LoadedSceneCheckUtil::isBattleState()) return UidOf(EventNPCData::instance());
    const SceneDataPipe& battle = TheBattle();
    switch (side) {
        case OWN:
            // The own side isn't always the logged-in player. In multiplayer it is the host,
            // whichever player that is, and in the arena it is a separate set of data.
            if (battle.isMultiplayMode()) return runningMatch.hostUid;
            if (battle.isArenaMode()) return UidOf(&ArenaOwnData::instance());
            return Mine().info->uid;
        case ALLY:
            return UidOf(OwnAllyData::instance());
        case ENEMY:
            return EnemyUid();
        case ENEMYALLY:
            return UidOf(EnemyAllyData::instance());
        default:
            return 0;
    }
}

const MatchPreset* CheckTutorialMatchPreset(int townId) {
    const UserSaveFlags& flags = *Mine().saveflags;
    // The town and the saved value of the flag both have to match. A preset whose flag the player
    // doesn't have is passed over, and the result is null when none fits.
    return Rows<MatchPreset>().First([&](const MatchPreset& preset) {
        const auto& flag = flags[preset.saveflagId];
        return preset.town == townId && flag && flag->saveValue == preset.value;
    });
}

// ---- Equipment

int GetAutoEquipItemByLevel(const AutoEquip* row, int unitLevel) {
    // The search runs from the last entry down and takes the first one that the level reaches, so
    // Lv has to be in ascending order. With Lv {1, 10, 20} and level 15, 20 is too high and 10
    // fits, so equip[1] is returned. A null row starts at -1 and gives 0. The index is signed
    // because an unsigned one would never drop below 0.
    for (int i = row ? row->Lv.size() - 1 : -1; i >= 0; --i)
        if (row->Lv[static_cast<std::size_t>(i)] <= unitLevel) return row->equip[static_cast<std::size_t>(i)];
    return 0;
}

int GetItemLvByUnitLv(int unitLevel, int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    const LevelExp* const level = Rows<LevelExp>()[unitLevel];
    // The item's own maximum caps the level that is wanted for the hero: 30 wanted with a maximum
    // of 25 gives 25. If either row is missing, the level is 1.
    return item && level ? std::min(level->autoEquipDesiredLv, item->maxLv) : 1;
}

std::array<std::shared_ptr<UserItem>, 3> MakeAutoEquipItem(int unitId, int unitLevel) {
    const Unit* const unit = Rows<Unit>()[unitId];
    const JobType* const job = unit ? Rows<JobType>()[unit->jobType] : nullptr;
    // The pointers to members let one lambda serve all three slots; each call names the unit's
    // column and the job's column for its slot.
    const auto make = [&](int Unit::*own, int JobType::*byLevel, bool hasLevels) {
        const int common = job ? GetAutoEquipItemByLevel(Rows<AutoEquip>()[job->*byLevel], unitLevel) : 0;
        // An item set for the unit itself wins over the one that its job gives at this level.
        // Values of 0 or less mean that the unit has none.
        const int id = unit && unit->*own > 0 ? unit->*own : common;
        return UserItem::MakeNPCEquipableItem(0, id, hasLevels ? GetItemLvByUnitLv(unitLevel, id) : 1, 0);
    };
    // The order is weapon, armor, kit, and AddNewUserUnit unpacks it by position. The kit has no
    // levels and stays at 1.
    return {make(&Unit::weapon, &JobType::autoWeaponId, true),
            make(&Unit::armor, &JobType::autoArmorId, true), make(&Unit::kit, &JobType::autoAccId, false)};
}

std::uint64_t AddNewUserUnit(UserUnits& units, std::uint64_t uid, int unitId, const std::string& nickName,
                             int jobLevel, int unitLevel, int skinItemId) {
    // These items are only a source of values: their ids and exp are copied into the unit, and
    // they aren't added to the player's items.
    const auto [weapon, armor, kit] = MakeAutoEquipItem(unitId, unitLevel);
    const std::uint64_t srl = units.NextSerial();
    // The serial is both the key in units and a member of the unit, so the two have to be the
    // same. The unit stores exp instead of a level, which is why unitLevel is turned into an exp
    // sum.
    units.Add(srl,
              std::make_shared<UserUnit>(UserUnit::Description{.uid = uid,
                                                               .srl = srl,
                                                               .id = unitId,
                                                               .nickName = nickName,
                                                               .jobLevel = jobLevel,
                                                               .exp = LevelUtil::GetUnitExpSum(unitLevel),
                                                               .weapon = weapon->id,
                                                               .armor = armor->id,
                                                               .kit = kit->id,
                                                               .weaponExp = weapon->exp(),
                                                               .armorExp = armor->exp(),
                                                               .skinItemId = skinItemId}));
    return srl;
}

std::uint64_t MakeNewEquipable(UserItems& items, int itemId, int level, int enhanceLevel) {
    const Item* const item = Rows<Item>()[itemId];
    if (!item) return 0;
    // Both checks come before NextSerial, so a refused item takes no serial. An unknown id quietly
    // gives 0, while a consumable throws.
    if (item->slot == ToInt(EnumData::ItemSlotType::CONSUMABLE))
        throw std::invalid_argument(std::to_string(itemId) + " is not equipable.");
    const std::uint64_t srl = items.NextSerial();
    items.Add(srl, UserItem::MakeNPCEquipableItem(srl, itemId, level, enhanceLevel));
    return srl;
}

}  // namespace UserDataUtil
