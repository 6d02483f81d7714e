/*
 * Carries out the orders given to corps and works out what follows on the land, from fights, fire
 * and poison to siege weapons and fallen buildings. Orders of players pass their Require checks
 * before they change anything, and then close the step; the computer calls Raise, Use and Walk
 * itself. Damage goes from Use to HurtCorps or HurtBuilding, and from there on to Unmount, Vanish
 * or End. One corps is spread over several stores under the same id, which have to be filled and
 * emptied together. Records are changed as copies, so a copy put back late overwrites what was
 * stored meanwhile.
 */
#include "guildwar/entities/effects.h"
#include "server/guild/running_war_land.h"
#include "server/world.h"

namespace GuildWar {

namespace {

constexpr int fireTime = 20'000, mountTime = 10'000;        // milliseconds
constexpr int poisonedArrow = 15190006, poison = 15260006;  // the skill, and the passive that it brings
// Train numbers the passives of a job from 1 up, so a job must have fewer than 100 or they would
// take these places.
constexpr int mountIndex = 100, poisonIndex = 101;          // of passives beside those of the job, from 1

// Sets the stats of a corps of this job, by its lord's stats and its level.
void SetStrength(Corps& corps, const auto& stats, const GuildWarCorpsJob& job) {
    // Keeps the level between 1 and the job's highest, where a highest level of 0 counts as 1. The
    // stats may come from UserStats or CorpsInformation, as both have the base values.
    const int level = std::clamp(GetCorpsLevel(corps.exp()), 1, std::max(1, job.maxCorpsLevel));
    // The better of the lord's own stat and the job's base counts: 80 against a base of 100 gives
    // 100, and 120 gives 120.
    const auto stat = [level](int own, int base, int rate, int more) {
        return CalculateCorpsStat(std::max(own, base), rate, more, level);
    };
    corps.mutate_atk(stat(stats.base_atk(), job.baseAtk, job.corpsAtkRate, job.corpsAtkRatePlus));
    corps.mutate_inte(stat(stats.base_inte(), job.baseInte, job.corpsInteRate, job.corpsInteRatePlus));
    corps.mutate_def(stat(stats.base_def(), job.baseDef, job.corpsDefRate, job.corpsDefRatePlus));
    corps.mutate_agi(stat(stats.base_agi(), job.baseAgi, job.corpsAgiRate, job.corpsAgiRatePlus));
    corps.mutate_mor(stat(stats.base_mor(), job.baseMor, job.corpsMorRate, job.corpsMorRatePlus));
}

// Tries the six neighbours and keeps the one nearest to the goal. Only a smaller distance replaces
// the best, so RIGHT wins its ties. For a goal on the same tile all are equally far and the answer
// means nothing, which is why Use asks first whether the tiles differ.
HexDirection DirectionTo(IntVector2 from, IntVector2 to) {
    HexDirection best = HexDirection::RIGHT;
    for (int i = 0; i < 6; ++i)
        if (TileDistance(HexNeighbor(from, HexDirection{i}), to) < TileDistance(HexNeighbor(from, best), to))
            best = HexDirection{i};
    return best;
}

// Keeps the lord's base stats beside the limits of the job. Mount later changes the job but not
// these stats, so that SetStrength can work out the strength anew from this record.
CorpsInformation InformationOf(const UserCorps& corps, const UserStats& stats, const GuildWarCorpsJob& job,
                               int nationName) {
    CorpsInformation info;
    info.mutate_corps_id(corps.corps_id());
    info.mutate_face_unit_id(corps.face_unit_id());
    info.mutate_face_skinitem_id(corps.face_skinitem_id());
    info.mutate_nation_name(nationName);
    info.mutate_job_id(corps.job_id());
    info.mutate_jobType_id(corps.jobType_id());
    info.mutate_base_atk(stats.base_atk());
    info.mutate_base_inte(stats.base_inte());
    info.mutate_base_def(stats.base_def());
    info.mutate_base_agi(stats.base_agi());
    info.mutate_base_mor(stats.base_mor());
    info.mutate_job_max_level(Short(job.maxCorpsLevel));
    info.mutate_max_military_power(job.maxCorpsHp);
    info.mutate_max_action_point(Short(job.corpsMaxActionPoint));
    info.mutate_action_point_recovery_time(job.actionPointRecoveryTime);
    info.mutate_action_point_recovery_amount(job.actionPointRecoveryAmount);
    return info;
}

}  // namespace

// ---- Raising and training

void RunningWar::Raise(UserKey key, int jobId, IntVector2 at, int face, int skin) {
    Require(!HasEnded(), "이미 끝난 전쟁입니다.");
    const UserCorps* const known = m_userCorps.Find(KeyOf<UserCorpsKey>(key));
    const GuildWarCorpsJob* const job = Rows<GuildWarCorpsJob>()[jobId];
    // A user who hasn't joined has no record here and is refused as well.
    Require(known && known->corps_id() == 0, "이미 군단이 있습니다.");
    Require(m_now >= known->corps_creatable_date(), "아직 준비되지 않았습니다.");
    Require(job && job->canCreate == 1 && CanSpawn(key.guild_id(), jobId, at), "군단을 둘 수 없는 곳입니다.");
    // Comes after the other checks, since it takes the gold at once and a later refusal wouldn't
    // give it back. The computer's people pay nothing.
    if (m_players.contains(key.user_id())) PayForCorps(key, known->create_count());

    // Ids count up and aren't used again, so whatever still has the id of a lost corps can't mean
    // a new one.
    const int id = m_world.latest_corps_id() + 1;
    m_world.mutate_latest_corps_id(id);
    // A copy again, as known points to the very record that Put overwrites.
    UserCorps command = *known;
    command.mutate_corps_id(id);
    command.mutate_face_unit_id(face);
    command.mutate_face_skinitem_id(skin);
    command.mutate_job_id(jobId);
    command.mutate_jobType_id(job->corpsJobType);
    command.mutate_create_count(command.create_count() + 1);
    command.mutate_create_date(m_now);
    m_userCorps.Put(command);

    // Join stored these stats together with the record that was checked above, so they are there.
    const UserStats& stats = *m_userStats.Find(KeyOf<UserStatsKey>(key));
    Corps corps;
    corps.mutate_corps_id(id);
    corps.mutate_user_id(key.user_id());
    corps.mutate_guild_id(key.guild_id());
    SetStrength(corps, stats, *job);
    SetPlace(corps, at);
    corps.mutate_military_power(job->maxCorpsHp);
    corps.mutate_action_point(Short(job->corpsMaxActionPoint));
    // Action points recover from this date on.
    corps.mutate_lastest_action_date(m_now);
    corps.mutate_update_date(m_now);
    corps.mutate_create_date(m_now);
    m_corps.Put(corps);

    // The information has to be stored before others ask for it through InfoOf.
    m_infos.Put(InformationOf(command, stats, *job, m_users.Find(key)->nation_name()));
    Train(id, *job);
    // No place before means that sight is only added.
    Look(corps, std::nullopt, at);
    Praise(key.user_id(), 50);
    CloseStep();
}

// The first corps of a lord cost nothing, the later ones gold.
void RunningWar::PayForCorps(UserKey user, int created) {
    using enum EGuildWarConstantsId;
    // Takes the number of corps raised before this one: with a limit of 10, the tenth comes with 9
    // and passes, the eleventh is refused.
    Require(created < GetPermanentDataGuildWarConst(corpsLimitCreateCount), "군단을 더 만들 수 없습니다.");
    // If 2 are free, created 2 gives 0 and the first price, 3 the second, and 4 or more the third.
    // The three prices must have ids in a row.
    const int charged = created - GetPermanentDataGuildWarConst(corpsFreeLimitCreateCount);
    if (charged >= 0)
        Spend(user, GetPermanentDataGuildWarConst(
                        EGuildWarConstantsId{ToInt(corpsChargeCreate1) + std::min(charged, 2)}));
}
void RunningWar::Spend(UserKey user, int gold) {
    const UserTradingPost* const known = m_tradingPosts.Find(KeyOf<UserTradingPostKey>(user));
    // Only the spent gold grows, the funds stay. With funds of 1000 and 700 spent, 300 more pass
    // and 301 are refused before anything changes.
    Require(known && known->get_gold() - known->use_gold() >= gold, "군자금이 부족합니다.");
    UserTradingPost post = *known;
    post.mutate_use_gold(post.use_gold() + gold);
    post.mutate_use_count(post.use_count() + 1);
    m_tradingPosts.Put(post);
}

void RunningWar::Untrain(int corpsId) {
    // One lambda for four stores: record and key types are taken from the store that is passed.
    // All gives copies, so removing during the loop is fine.
    const auto forget = [corpsId]<class Record, class Key>(Kept<Record, Key>& kept) {
        for (const Record& record : kept.All())
            if (record.corps_id() == corpsId) kept.Remove(KeyOf<Key>(record));
    };
    forget(m_functions);
    forget(m_customFunctions);
    forget(m_passives);
    // Since Train begins with this, mounting and dismounting also cure poison.
    forget(m_poisons);
}
void RunningWar::Train(int corpsId, const GuildWarCorpsJob& job) {
    using enum ECorpsCustomActionType;
    // The waits for moving and dismissing outlast a change of job. Otherwise a corps could mount a
    // weapon to move again at once or to get out of a fight.
    std::map<ECorpsCustomActionType, int> rests;
    for (const auto action : {Move, Dismiss})
        if (const auto* const known =
                m_customFunctions.Find(CorpsCustomFunctionKey(corpsId, Short(action), 0)))
            rests[action] = known->cooldown_date();
    // Has to come after the waits are read, because it removes the records that hold them.
    Untrain(corpsId);
    if (job.basicAttackFunctionId > 0)
        m_functions.Put(CorpsFunction(corpsId, job.basicAttackFunctionId, 0, 0, 0));
    for (const int function : job.functionId)
        if (function > 0) m_functions.Put(CorpsFunction(corpsId, function, 0, 0, 0));
    const bool isWeapon = job.defType == ToInt(GuildWarCorpsDefType::SiegeWeapon);
    // A weapon's crew may dismount, other corps may mount if their job allows it. For an action
    // without a kept wait, rests gives 0, which means ready.
    for (const auto action : {Move, Dismiss, isWeapon ? DismountSiegeWeapon : MountSiegeWeapon})
        if (action != MountSiegeWeapon || job.canMountSiegeWeapon == 1)
            m_customFunctions.Put(CorpsCustomFunction(corpsId, Short(action), 0, 0, 0, rests[action], 0));
    int index = 0;
    // The end date of 0 means that the passive doesn't run out.
    for (const int passive : job.passiveListId)
        if (passive > 0) m_passives.Put(CorpsPassive(corpsId, ++index, passive, m_now, m_now, 0));
}

int RunningWar::PassiveOf(const Corps& corps, EPassiveId id) const {
    int sum = 0;
    for (const CorpsPassive& passive : m_passives.All()) {
        // Passives that have run out may still be in the store, so the date is checked here. At
        // the end date itself the passive no longer counts.
        if (passive.corps_id() != corps.corps_id() || (passive.end_date() > 0 && m_now >= passive.end_date()))
            continue;
        const GuildWarPassiveList* const entry = Rows<GuildWarPassiveList>()[passive.p_passive_list()];
        const auto* const kind =
            entry ? Rows<GuildWarPassiveAttribute>()[entry->passiveAttributeId] : nullptr;
        // Passives of the same kind add up: 500 and 700 give 1200. One without rows in the tables
        // counts nothing.
        if (kind && kind->passiveId == ToInt(id)) sum += entry->passiveValue;
    }
    return sum;
}
int RunningWar::StatOf(const Corps& corps, int stat, EPassiveId raise) const {
    // Passives are in ten-thousandths: a stat of 200 with 1500 gives 200 x 11'500 / 10'000 = 230.
    // The 64 bits keep the product from overflowing.
    return static_cast<int>(std::int64_t{stat} * (10000 + PassiveOf(corps, raise)) / 10000);
}
int RunningWar::MovePointsOf(const Corps& corps) const {
    const GuildWarCorpsJob* const job = Rows<GuildWarCorpsJob>()[InfoOf(corps).job_id()];
    return (job ? job->move : 0) + PassiveOf(corps, EPassiveId::AddMovePoint) -
           PassiveOf(corps, EPassiveId::ReduceMovePoint);
}
// The action points of a crew are kept beside its siege weapon.
ActionPoints RunningWar::PointsOf(const Corps& corps) const {
    // Gives the points as they were stored at the last action; callers use At to bring them up to
    // the present.
    if (const auto* const weapon = m_siegeWeapons.Find(KeyOf<CorpsSiegeWeaponKey>(corps)))
        return {weapon->oldCorps_action_point(), weapon->oldCorpsInfo_max_action_point(),
                weapon->oldCorpsInfo_action_point_recovery_time(),
                weapon->oldCorpsInfo_action_point_recovery_amount(), weapon->oldCorps_lastest_action_date()};
    const CorpsInformation& info = InfoOf(corps);
    return {corps.action_point(), info.max_action_point(), info.action_point_recovery_time(),
            info.action_point_recovery_amount(), corps.lastest_action_date()};
}
bool RunningWar::IsHindered(const Corps& corps, EPassiveId hindrance) const {
    const CorpsSiegeWeapon* const weapon = m_siegeWeapons.Find(CorpsSiegeWeaponKey(corps.corps_id()));
    // The mounting hinders up to its completion date, but no longer at that moment. RestrictAll
    // counts beside the hindrance that was asked for.
    return (weapon && m_now < weapon->mount_complete_date()) || PassiveOf(corps, hindrance) > 0 ||
           PassiveOf(corps, EPassiveId::RestrictAll) > 0;
}

// ---- Orders

Corps RunningWar::OwnCorps(UserKey user, int corpsId) const {
    // The beginning of each order to a corps that exists. It gives a copy, since orders change the
    // store while they still need the corps.
    Require(!HasEnded(), "이미 끝난 전쟁입니다.");
    const Corps* const corps = m_corps.Find(CorpsKey(corpsId));
    Require(corps && corps->user_id() == user.user_id(), "군단이 없습니다.");
    return *corps;
}

void RunningWar::Move(UserKey user, int corpsId, const std::vector<IntVector2>& path) {
    const Corps corps = OwnCorps(user, corpsId);
    const int jobId = m_infos.Find(CorpsInformationKey(corpsId))->job_id();
    const CorpsCustomFunctionKey key(corpsId, Short(ECorpsCustomActionType::Move), 0);
    // Train gives each corps this function, so Find has a record.
    Require(
        m_now >= m_customFunctions.Find(key)->cooldown_date() && !IsHindered(corps, EPassiveId::RestrictMove),
        "아직 준비되지 않았습니다.");

    constexpr const char* unreachable = "갈 수 없는 곳입니다.";
    // The starting tile counts, so a path has at most 19 steps.
    Require(path.size() > 1 && path.size() <= 20 && path.front() == PlaceOf(corps), unreachable);
    int cost = 0;
    for (std::size_t i = 1; i < path.size(); ++i) {
        const int more = CostOf(jobId, path[i]);
        const Corps* const other = CorpsAt(path[i]);
        // Corps of the same guild may be passed through, others block the way. Buildings block it
        // even as ruins, because Stands isn't asked here.
        Require(TileDistance(path[i - 1], path[i]) == 1 && more < impassable && !BuildingAt(path[i]) &&
                    (!other || other->guild_id() == corps.guild_id()),
                unreachable);
        cost += more;
    }
    // The last tile must be free. The corps still stands on its old tile, so a round trip is
    // refused too.
    Require(cost <= MovePointsOf(corps) && !CorpsAt(path.back()), unreachable);
    Walk(corps, path);
    CloseStep();
}

void RunningWar::Act(UserKey user, int corpsId, int functionId, IntVector2 target) {
    const Corps corps = OwnCorps(user, corpsId);
    const CorpsFunction* const known = m_functions.Find(CorpsFunctionKey(corpsId, functionId));
    const auto* const function = Rows<GuildWarCombatActiveFunction>()[functionId];
    // The category decides which passive can hold the function back, the one against skills or the
    // one against attacks.
    const bool isSkill = function && function->functionCategory == ToInt(EFunctionCategory::Skill);
    Require(known && function && m_now >= known->cooldown_date() &&
                !IsHindered(corps, isSkill ? EPassiveId::RestrictSkill : EPassiveId::RestrictAttack),
            "아직 준비되지 않았습니다.");
    // Compares the points recovered up to now, not those stored at the last action.
    Require(PointsOf(corps).At(m_now).current >= function->actionPoint, "기력이 부족합니다.");
    Require(CanTarget(corps, *function, target), "대상으로 삼을 수 없습니다.");
    Use(corps, *function, target);
    CloseStep();
}

void RunningWar::Dismiss(UserKey user, int corpsId) {
    const Corps corps = OwnCorps(user, corpsId);
    const CorpsCustomFunctionKey key(corpsId, Short(ECorpsCustomActionType::Dismiss), 0);
    // Engage sets this date with each blow dealt or taken, which keeps a corps in its fight.
    // Beyond that a dismissed corps costs the same wait as a fallen one, but isn't counted as a
    // death.
    Require(m_now >= m_customFunctions.Find(key)->cooldown_date(), "아직 준비되지 않았습니다.");
    Vanish(corps);
    CloseStep();
}

// The corps becomes the weapon's crew; what it was before is kept beside the weapon.
void RunningWar::Mount(UserKey user, int corpsId, int siegeWeaponId) {
    Corps corps = OwnCorps(user, corpsId);
    const IntVector2 at = PlaceOf(corps);
    const GuildWarSiegeWeapon* const weapon = Rows<GuildWarSiegeWeapon>()[siegeWeaponId];
    // A weapon has a job of its own, whose strength and functions the corps takes over.
    const GuildWarCorpsJob* const crew = weapon ? Rows<GuildWarCorpsJob>()[weapon->corpsJobId] : nullptr;
    CorpsInformation info = InfoOf(corps);
    const GuildWarCorpsJob* const job = Rows<GuildWarCorpsJob>()[info.job_id()];
    const GuildWarTileType* const ground =
        Rows<GuildWarTileType>()[m_tileTypes[static_cast<std::size_t>(at.x + at.y * m_columns)]];
    // A corps that has a weapon already is refused, so what it was before can't be overwritten by
    // a second one.
    Require(crew && job && job->canMountSiegeWeapon == 1 &&
                !m_siegeWeapons.Find(CorpsSiegeWeaponKey(corpsId)) && ground &&
                ground->canSetSiegeWeapon == 1,
            "병기를 둘 수 없는 곳입니다.");
    using enum EGuildWarConstantsId;
    // Uses are counted in the corps, so a new corps begins with its free ones. With 1 free, the
    // first weapon costs nothing and the second does. Spend may still refuse, so nothing is
    // changed before it.
    if (corps.siege_weapon_use_count() >= GetPermanentDataGuildWarConst(siegeWeaponFreeUseCount))
        Spend(user, GetPermanentDataGuildWarConst(siegeWeaponCost));

    // Has to happen before the lines below overwrite these values. Unmount and PointsOf read them
    // back.
    m_siegeWeapons.Put(CorpsSiegeWeapon(
        corpsId, siegeWeaponId, info.job_id(), info.jobType_id(), info.job_max_level(),
        info.max_military_power(), info.action_point_recovery_amount(), info.action_point_recovery_time(),
        info.max_action_point(), corps.exp(), corps.military_power(), corps.action_point(),
        corps.lastest_action_date(), m_now + mountTime));
    corps.mutate_siege_weapon_use_count(corps.siege_weapon_use_count() + 1);
    // The experience isn't touched, so the crew has the level that the corps has reached, up to
    // the limit of its new job.
    SetStrength(corps, info, *crew);
    corps.mutate_military_power(crew->maxCorpsHp);
    corps.mutate_update_date(m_now);
    m_corps.Put(corps);
    // Sight is taken away while the old job is still stored, and given back after the new one is.
    // Both calls have to stay on their sides of the Put.
    Look(corps, at, std::nullopt);
    info.mutate_job_id(crew->id);
    info.mutate_jobType_id(crew->corpsJobType);
    // The limits for action points stay those of the old job, as the weapon's record goes on
    // counting them.
    info.mutate_max_military_power(crew->maxCorpsHp);
    m_infos.Put(info);
    Look(corps, std::nullopt, at);
    // Has to come before Train, which removes the functions. They are kept with their cool-downs.
    for (const CorpsFunction& function : m_functions.All())
        if (function.corps_id() == corpsId) m_crewsFunctions[corpsId].push_back(function);
    Train(corpsId, *crew);
    // Added after Train, which would remove it again. It ends by itself when the mounting is
    // complete.
    if (weapon->temporaryPassiveListId > 0)
        m_passives.Put(CorpsPassive(corpsId, mountIndex, weapon->temporaryPassiveListId, m_now, m_now,
                                    m_now + mountTime));
    CloseStep();
}

void RunningWar::Unmount(Corps corps, const CorpsSiegeWeapon& weapon) {
    CorpsInformation info = InfoOf(corps);
    Look(corps, PlaceOf(corps), std::nullopt);
    info.mutate_job_id(weapon.oldCorpsInfo_job_id());
    info.mutate_jobType_id(weapon.oldCorpsInfo_jobType_id());
    info.mutate_max_military_power(weapon.oldCorpsInfo_max_military_power());
    m_infos.Put(info);
    Look(corps, std::nullopt, PlaceOf(corps));
    // The strength from before the mounting comes back, whatever the weapon has suffered. That is
    // how a corps survives when its weapon is destroyed.
    corps.mutate_military_power(weapon.oldCorps_military_power());
    corps.mutate_update_date(m_now);
    if (const GuildWarCorpsJob* const job = Rows<GuildWarCorpsJob>()[info.job_id()]) {
        // Experience gained with the weapon stays, so the corps may come out stronger than it went
        // in.
        SetStrength(corps, info, *job);
        Train(corps.corps_id(), *job);
    }
    // Train has just made the functions ready, and this puts the old cool-downs back. Without it,
    // a short ride would clear them. The exchange leaves the list empty for the next weapon.
    for (const CorpsFunction& function : std::exchange(m_crewsFunctions[corps.corps_id()], {}))
        m_functions.Put(function);
    m_corps.Put(corps);
    // Comes last, since weapon may refer to the record that is removed here.
    m_siegeWeapons.Remove(CorpsSiegeWeaponKey(corps.corps_id()));
}
void RunningWar::Dismount(UserKey user, int corpsId) {
    const Corps corps = OwnCorps(user, corpsId);
    const CorpsSiegeWeapon* const weapon = m_siegeWeapons.Find(CorpsSiegeWeaponKey(corpsId));
    Require(weapon, "병기가 없습니다.");
    Unmount(corps, *weapon);
    CloseStep();
}

void RunningWar::Withdraw(UserKey user) {
    m_players.erase(user.user_id());
    const UserCorps* const command = m_userCorps.Find(KeyOf<UserCorpsKey>(user));
    // Without a corps the id is 0, for which nothing is found.
    const Corps* const corps = command ? m_corps.Find(CorpsKey(command->corps_id())) : nullptr;
    const CorpsSiegeWeapon* const weapon =
        corps ? m_siegeWeapons.Find(KeyOf<CorpsSiegeWeaponKey>(*corps)) : nullptr;
    if (weapon) Unmount(*corps, *weapon);  // the computer has no use for it
    CloseStep();
}

// ---- Events on the land

void RunningWar::Walk(Corps corps, const std::vector<IntVector2>& way) {
    const int id = corps.corps_id();
    // Clients get one event for each step, while the record goes straight to the last tile. Corps
    // on the way aren't affected.
    for (std::size_t i = 1; i < way.size(); ++i)
        m_moves.push_back(DirectionCorpsMoved(corps.user_id(), id, Short(way[i - 1].x), Short(way[i - 1].y),
                                              Short(way[i].x), Short(way[i].y)));
    // The corps looks along its last step, so the way needs at least two tiles; Move sees to that
    // for players.
    corps.mutate_forward_direction(Short(DirectionTo(way[way.size() - 2], way.back())));
    SetPlace(corps, way.back());
    corps.mutate_update_date(m_now);
    m_corps.Put(corps);
    // Takes the sight from the first tile and gives it at the last.
    Look(corps, way.front(), way.back());
    const GuildWarCorpsJob* const job =
        Rows<GuildWarCorpsJob>()[m_infos.Find(CorpsInformationKey(id))->job_id()];
    // The cool-down is in seconds, the date in milliseconds: 5 become 5000.
    m_customFunctions.Put(CorpsCustomFunction(id, Short(ECorpsCustomActionType::Move), 0, 0, 0,
                                              m_now + (job ? job->moveCoolTime : 0) * 1000, 0));
}

bool RunningWar::CanTarget(const Corps& corps, const GuildWarCombatActiveFunction& function,
                           IntVector2 at) const {
    const GuildWarCorpsJob* const job = Rows<GuildWarCorpsJob>()[InfoOf(corps).job_id()];
    // The passive for range lengthens only the basic attack, not the skills.
    const bool isBasic = job && function.id == job->basicAttackFunctionId;
    const int range = function.targetRange + (isBasic ? PassiveOf(corps, EPassiveId::AddAttackRange) : 0);
    if (!IsOnMap(at) || TileDistance(PlaceOf(corps), at) > range) return false;
    const Corps* const other = CorpsAt(at);
    const Building* const building = BuildingAt(at);
    // Ruins can't be attacked or helped. Only for EmptyTile does a ruin still count as a building.
    const bool hasBuilding = building && Stands(*building);
    const bool isOwnCorps = other && other->guild_id() == corps.guild_id();
    const bool isOwnBuilding = hasBuilding && building->guild_id() == corps.guild_id();
    const bool isHostileCorps = other && !isOwnCorps, isHostileBuilding = hasBuilding && !isOwnBuilding;
    const bool isMine = other && other->user_id() == corps.user_id();
    // May only be called when there is a corps on the tile; the cases below ask isMine or
    // isOwnCorps first.
    const auto isHurt = [&] {
        return other->military_power() <
               m_infos.Find(CorpsInformationKey(other->corps_id()))->max_military_power();
    };
    using enum EFunctionTargetType;
    switch (static_cast<EFunctionTargetType>(function.targetType)) {
        case Tile:
            return true;
        case AllEnemies:
            return isHostileCorps || isHostileBuilding;
        case AllAlly:
            return isOwnCorps || isOwnBuilding;
        case MySelf:
            return isMine;
        case OnlyCorpsEnemies:
            return isHostileCorps;
        case OnlyCorpsAlly:
            return isOwnCorps;
        case OnlyBuildingEnemies:
            return isHostileBuilding;
        case OnlyBuildingAlly:
            return isOwnBuilding;
        case OnlyCorpsAllyExcludeMySelf:
            return isOwnCorps && !isMine;
        case All:
            return other || hasBuilding;
        case EmptyTile:
            return !other && !building;
        case MySelfNotMaxHP:
            return isMine && isHurt();
        case OnlyCorpsAllyNotMaxHP:
            return isOwnCorps && isHurt();
        default:
            return false;  // no function weakens corps or puts fires out
    }
}

// Checks nothing by itself: callers have to ask CanTarget and the cool-down first. Costs, events
// and experience come first, and then the effect on whoever stands on the tile.
void RunningWar::Use(Corps corps, const GuildWarCombatActiveFunction& function, IntVector2 at) {
    const IntVector2 from = PlaceOf(corps);
    const Corps* const other = CorpsAt(at);
    const Building* const building = BuildingAt(at);
    const std::uint64_t otherUser = other ? other->user_id() : 0;
    // The tile that is hit when nobody stands there.
    const IntVector2 ground = other || building ? IntVector2(-1, -1) : at;
    for (const int action : function.actionId) {
        m_sources.push_back(DirectionCombatSource(action, 0, corps.corps_id(), Short(from.x), Short(from.y),
                                                  corps.user_id(), Short(at.x), Short(at.y), otherUser));
        m_targets.push_back(DirectionCombatTarget(
            action, building ? building->p_place_id() : 0, other ? other->corps_id() : 0, Short(ground.x),
            Short(ground.y), Short(at.x), Short(at.y), otherUser, 0, corps.corps_id(), Short(from.x),
            Short(from.y), corps.user_id()));
    }
    if (at != from) corps.mutate_forward_direction(Short(DirectionTo(from, at)));
    // The points and their date belong together, so both are taken from the same result. With 30
    // points and a cost of 20, 10 are left; the floor of 0 serves the computer, whose points
    // aren't checked.
    const ActionPoints points = PointsOf(corps).At(m_now);
    corps.mutate_action_point(Short(std::max(0, points.current - function.actionPoint)));
    corps.mutate_lastest_action_date(static_cast<int>(points.since));
    // PointsOf reads the weapon's record for a crew, so the cost has to be written there too, or
    // the action would be free.
    if (const auto* const known = m_siegeWeapons.Find(KeyOf<CorpsSiegeWeaponKey>(corps))) {
        CorpsSiegeWeapon weapon = *known;
        weapon.mutate_oldCorps_action_point(corps.action_point());
        weapon.mutate_oldCorps_lastest_action_date(corps.lastest_action_date());
        m_siegeWeapons.Put(weapon);
    }
    Learn(corps, 10);
    if (function.isFire == 1) Ignite(at);
    corps.mutate_update_date(m_now);
    // Stored before the effect, as a corps that heals itself is other as well: its pointer then
    // sees the new experience and points, and HurtCorps goes on from them.
    m_corps.Put(corps);
    m_functions.Put(CorpsFunction(corps.corps_id(), function.id, 0, 0, m_now + function.coolTime * 1000));

    const bool aimsAtGround = function.targetType == ToInt(EFunctionTargetType::Tile);
    if (other && other->guild_id() == corps.guild_id()) {
        // Fire on a tile neither heals nor hurts one's own corps at once. Burn deals with it
        // later.
        if (aimsAtGround) return;
        // Negative damage heals, here a fifth of the full strength: with 5000 it is -1000, which
        // HurtCorps limits to the full strength.
        HurtCorps(*other, -m_infos.Find(CorpsInformationKey(other->corps_id()))->max_military_power() / 5,
                  corps.user_id(), from);
    } else if (other) {
        const int damage = DamageOf(StatOf(corps, corps.atk(), EPassiveId::AddStatPercentAtk),
                                    StatOf(*other, other->def(), EPassiveId::AddStatPercentDef));
        Engage(corps.corps_id());
        corps.mutate_total_damage(corps.total_damage() + damage);
        // Has to be asked before the blow, because the target may be gone afterwards. One with a
        // siege weapon survives, so it doesn't count.
        if (other->military_power() <= damage && !m_siegeWeapons.Find(KeyOf<CorpsSiegeWeaponKey>(*other))) {
            corps.mutate_destory_corps_count(corps.destory_corps_count() + 1);
            Count(corps.user_id(), EGuildWarUserHistory::TotalDestroyCorpsCount);
        }
        Praise(corps.user_id(), damage / 10);
        // The last time that this copy is stored; HurtCorps works on the target.
        m_corps.Put(corps);
        // The id is kept because other points into the store and is no longer valid once the
        // target has vanished.
        const int target = other->corps_id();
        HurtCorps(*other, damage, corps.user_id(), from);
        if (function.id == poisonedArrow) Poison(target);
    } else if (building && building->guild_id() != corps.guild_id() && Stands(*building)) {
        Engage(corps.corps_id());
        const auto* const row = BattleDataOf(*building);
        const int attack = StatOf(corps, corps.atk(), EPassiveId::AddStatPercentAtk);
        // A building without battle data counts with a defence of 0.
        HurtBuilding(*building, DamageOf(attack, row ? row->def : 0), corps);
    }
}

// With a new level a corps grows stronger, and some of its wounded come back.
void RunningWar::Learn(Corps& corps, int exp) const {
    // Changes the corps that is passed but doesn't store it, which Use does afterwards.
    const int before = GetCorpsLevel(corps.exp());
    corps.mutate_exp(corps.exp() + exp);
    const CorpsInformation& info = InfoOf(corps);
    const GuildWarCorpsJob* const job = Rows<GuildWarCorpsJob>()[info.job_id()];
    // Nothing more happens without a new level, or once the job's highest level was reached
    // before.
    if (!job || GetCorpsLevel(corps.exp()) == before || before >= job->maxCorpsLevel) return;
    SetStrength(corps, info, *job);
    const int most = info.max_military_power(),
              share = GetPermanentDataGuildWarConst(EGuildWarConstantsId::corpsLevelUpRecoveryHpRate);
    // The share is in ten-thousandths: of 4000 men, 2500 bring back 1000, but not beyond the full
    // strength.
    const auto healed = static_cast<int>(std::int64_t{most} * share / 10000);
    corps.mutate_military_power(std::min(most, corps.military_power() + healed));
}

void RunningWar::Ignite(IntVector2 at) {
    // The first row that is marked as ignited is used; without one nothing burns.
    for (const GuildWarTileEffect& row : Rows<GuildWarTileEffect>())
        if (row.isIgnited == 1)
            return m_fires.Put(TileEffect(Short(at.x), Short(at.y), row.id, m_now, m_now, m_now + fireTime));
}
void RunningWar::Burn() {
    constexpr int period = 2000, share = 40;
    for (const TileEffect& fire : m_fires.All()) {
        const IntVector2 at = PlaceOf(fire);
        const Corps* const there = CorpsAt(at);
        if (m_now >= fire.end_date())
            m_fires.Remove(KeyOf<TileEffectKey>(fire));
        else if (there && m_now % period == 0)
            HurtCorps(*there, InfoOf(*there).max_military_power() / share, 0, at);
    }
}

void RunningWar::Engage(int corpsId) {
    // Each blow starts the wait anew, for the attacker as well as for the one who is hit.
    m_customFunctions.Put(CorpsCustomFunction(
        corpsId, Short(ECorpsCustomActionType::Dismiss), 0, 0, 0,
        m_now + 1000 * GetPermanentDataGuildWarConst(EGuildWarConstantsId::corpsDismissCoolTime), 0));
}
void RunningWar::Poison(int corpsId) {
    constexpr int length = 15'000, seconds = 3;
    constexpr int ofWhole = 2;  // the damage is in ten-thousandths of the full strength
    const GuildWarPassiveList* const row = Rows<GuildWarPassiveList>()[poison];
    // The arrow itself may have destroyed the corps before its poison works.
    if (!row || !m_corps.Find(CorpsKey(corpsId))) return;
    // Damage is due after 3, 6, 9, 12 and 15 seconds, so five times. Passive and damage share the
    // index, by which Sicken removes both.
    const int first = m_now + 1000 * seconds, end = m_now + length;
    m_passives.Put(CorpsPassive(corpsId, poisonIndex, poison, m_now, m_now, end));
    m_poisons.Put(CorpsPassiveDamage(corpsId, poisonIndex, ToInt(EPassiveId::PercentPoisonDamage), m_now,
                                     first, 0, first, end, ofWhole, row->passiveValue, seconds));
}
// Clients count the damage by themselves until they hear of it. Nobody dies of poison.
void RunningWar::Sicken() {
    for (CorpsPassiveDamage damage : m_poisons.All()) {
        const int due = damage.next_tick_date(), interval = 1000 * damage.damage_interval();
        if (m_now < due) continue;
        // After the damage at 15 seconds the next date is 18, past the end. When that date comes,
        // the poison is removed without another loss.
        if (due > damage.end_date()) {
            m_passives.Remove(CorpsPassiveKey(damage.corps_id(), damage.passive_index()));
            m_poisons.Remove(KeyOf<CorpsPassiveDamageKey>(damage));
            continue;
        }
        // The corps is there, since Vanish removes the poison together with it.
        Corps corps = *m_corps.Find(CorpsKey(damage.corps_id()));
        const auto loss = static_cast<int>(
            DamageOfTick(damage.damage_type(), damage.damage_power(), InfoOf(corps).max_military_power()));
        corps.mutate_military_power(std::max(1, corps.military_power() - loss));
        corps.mutate_update_date(m_now);
        m_corps.Put(corps);
        damage.mutate_last_tick_date(due);
        // Counts on from the date that was due, not from the tick, so delays don't add up: due at
        // 4200 and dealt at 4500, the next is due at 7200.
        damage.mutate_next_tick_date(due + interval);
        m_poisons.Put(damage);
    }
}

void RunningWar::HurtCorps(Corps target, int damage, std::uint64_t byUser, IntVector2 from) {
    // Healing comes with negative damage and doesn't hold the corps back from being dismissed.
    if (damage > 0) Engage(target.corps_id());
    const int before = target.military_power();
    const int most = m_infos.Find(CorpsInformationKey(target.corps_id()))->max_military_power();
    // Both ends matter: a blow stops at 0, healing at the full strength.
    target.mutate_military_power(std::clamp(before - damage, 0, most));
    target.mutate_update_date(m_now);
    m_hpChanges.push_back(DirectionChangeHp(0, target.corps_id(), target.pos_x(), target.pos_y(),
                                            target.user_id(), Short(from.x), Short(from.y), byUser, before,
                                            target.military_power()));
    // Stored before the fall is dealt with, so that Unmount and Vanish have the last word on the
    // record.
    m_corps.Put(target);
    if (target.military_power() > 0) return;
    // A corps with a siege weapon loses only the weapon.
    if (const auto* const weapon = m_siegeWeapons.Find(CorpsSiegeWeaponKey(target.corps_id())))
        return Unmount(target, *weapon);
    Count(target.user_id(), EGuildWarUserHistory::TotalCorpsDeathCount);
    Vanish(target);
}

// A building that has fallen stands again once it is repaired.
bool RunningWar::Stands(const Building& building) const {
    // A start date of 0 means that the building hasn't fallen yet. A start without an end is a
    // ruin, and an end that lies ahead is a repair. At the end date itself it stands.
    return building.repair_start_date() == 0 ||
           (building.repair_end_date() > 0 && m_now >= building.repair_end_date());
}

// The guild that brings a building down owns it once it is repaired.
void RunningWar::HurtBuilding(Building target, int damage, const Corps& by) {
    const int before = target.building_hp();
    target.mutate_building_hp(std::max(0, before - damage));
    target.mutate_update_date(m_now);
    m_hpChanges.push_back(DirectionChangeHp(target.p_place_id(), 0, target.pos_x(), target.pos_y(), 0,
                                            by.pos_x(), by.pos_y(), by.user_id(), before,
                                            target.building_hp()));
    const bool hasFallen = target.building_hp() == 0;
    if (hasFallen) {
        // The sight has to be taken from the old owner before the guild changes; the second Watch
        // gives it to the new one.
        Watch(target, false);
        target.mutate_guild_id(by.guild_id());
        target.mutate_owner_change_date(m_now);
        target.mutate_repair_start_date(m_now);
        // Marks the ruin. Defend waits for a while, then sets both dates for the repair and fills
        // up the points.
        target.mutate_repair_end_date(0);
        Count(by.user_id(), target.p_place_id() == m_town
                                ? EGuildWarUserHistory::TotalBaseOccupationCount
                                : EGuildWarUserHistory::TotalOtherBuildingOccupationCount);
        Watch(target, true);
        TellOfConquest(target, by);
    }
    m_buildings.Put(target);
    Praise(by.user_id(), damage / 10);
    // Comes after the Put, so that the step which tells of the end also shows the town with its
    // new owner.
    if (hasFallen && target.p_place_id() == m_town) End(by.guild_id());
}

// The victor's guild hears whose corps took the building, the other guilds only which guild.
void RunningWar::TellOfConquest(const Building& building, const Corps& by) {
    constexpr int opening = 1, conquest = 2;  // GuildWarCombatMessages
    const GuildWarPlace* const place = Rows<GuildWarPlace>()[building.p_place_id()];
    const bool isGate = place && place->placeType == ToInt(PlaceTypes::Gate);
    const GuildWarBuilding* const row = Rows<GuildWarBuilding>()[building.building_id()];
    const Guild* const guild = m_guilds.Find(GuildKey(by.guild_id()));
    // Without a name for the building or the guild there is nothing to tell, but the conquest
    // itself stands.
    if (!row || !guild) return;
    const auto told = [&](int name) {
        // Names are kept as indexes, so the text is looked up and joined with the building's name.
        // The result is a new string, which stays valid when TextIndex makes m_texts grow.
        return TextIndex("N" + m_texts.at(static_cast<std::size_t>(name)) + "::T" + std::string(row->name));
    };
    // The message carries two texts, first with the name of the lord, then with that of his guild.
    m_messages.push_back(DirectionCombatMessage(by.guild_id(), isGate ? opening : conquest,
                                                building.p_place_id(), told(InfoOf(by).nation_name()),
                                                told(guild->guild_name())));
}

void RunningWar::Vanish(const Corps& corps) {
    const int id = corps.corps_id();
    // Comes first, while the information and the place of the corps are still stored.
    Look(corps, PlaceOf(corps), std::nullopt);
    Untrain(id);
    m_siegeWeapons.Remove(CorpsSiegeWeaponKey(id));
    UserCorps command = *m_userCorps.Find(KeyOf<UserCorpsKey>(corps));
    // With id 0 the user may raise a corps again, but not before the date below. The number of
    // corps raised stays, so the price goes on rising.
    command.mutate_corps_id(0);
    command.mutate_corps_creatable_date(
        m_now + 1000 * GetPermanentDataGuildWarConst(EGuildWarConstantsId::corpsRegenerationCoolTime));
    m_userCorps.Put(command);
    m_infos.Remove(CorpsInformationKey(id));
    m_corps.Remove(CorpsKey(id));
}

}  // namespace GuildWar
