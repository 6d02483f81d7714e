/*
 * Sets up one guild war and drives it: the constructor lays out land, guilds and buildings, then
 * Advance runs ticks in which fires, poison, buildings and the computer's people act. Ticks and
 * the orders of players change records in the Kept stores and push one-off events. CloseStep packs
 * both into the next numbered step, so a change that isn't followed by it waits until some later
 * call closes a step. Snapshot writes the whole state under the current number. Advance gets the
 * world's clock and turns it into time since the beginning, which m_now holds. End stops the ticks
 * through HasEnded.
 */
#include "server/guild/running_war_land.h"
#include "server/world.h"

namespace GuildWar {

constexpr int tickTime = 500, thinkTime = 4000, ruinTime = 2000, repairTime = 20'000;  // milliseconds

// The order of the sides matters: the first becomes the defender. The length is rounded down to
// whole ticks, but to one at least, because Advance makes only whole ticks and the last must fall
// on m_length to end the war: 600'300 ms become 1200 ticks, or 600'000 ms.
RunningWar::RunningWar(const GuildWarMapData& map, Place where, const std::vector<Side>& sides,
                       std::int64_t start, std::int64_t end)
    : place(std::move(where)),
      m_columns(map.XCount),
      m_rows(map.YCount),
      m_start(start),
      m_length(std::max(1, static_cast<int>((end - start) / tickTime)) * tickTime) {
    m_tileTypes.resize(static_cast<std::size_t>(m_columns * m_rows));
    // Rows are laid one after another: with 10 columns, the tile at x 3, y 2 has index 3 + 2 x 10
    // = 23. A tile whose row is unknown keeps the 0 from resize.
    for (const auto& [at, id] : map.Tiles)
        if (const GuildWarTile* const row = Rows<GuildWarTile>()[id])
            m_tileTypes[static_cast<std::size_t>(at.x + at.y * m_columns)] = row->tileType;

    // May be null for an unknown town; the grades then fall back to 1.
    const GuildWarTown* const town = Rows<GuildWarTown>()[place.townId];
    m_world.mutate_clan_db_shard(shard);
    m_world.mutate_world_id(place.worldId);
    m_world.mutate_status(ToInt(EGuildWarWorldStatus::Playing));
    m_world.mutate_season_key(place.seasonKey);
    m_world.mutate_season_detail_key(place.seasonDetailKey);
    m_world.mutate_p_battle_world_id(place.battleWorldId);
    m_world.mutate_p_guildwar_town_id(place.townId);
    m_world.mutate_town_grade(town ? town->grade : 1);
    m_world.mutate_reward_grade(town ? town->grade : 1);
    m_world.mutate_map(TextIndex(place.map));
    // These three dates are on the world's clock, unlike those that are taken from m_now. They use
    // the rounded length, so clients see the end at the moment of the last tick.
    m_world.mutate_play_start(start);
    m_world.mutate_play_end(start + m_length);
    m_world.mutate_expire_date(start + m_length);

    int color = 0;
    for (const Side& side : sides) {
        const auto position =
            color == 0 ? EGuildWarGuildPositionType::Defender : EGuildWarGuildPositionType::Attacker;
        // The table has the corps that a side may have, by the number of attackers.
        const Ints corps = !town ? Ints() : color == 0 ? town->defenderAmount : town->attackerAmount;
        // The amount is looked up by the number of attackers, so three sides ask for 2.
        m_guilds.Put(Guild(side.guildId, TextIndex(side.name), side.emblem, side.rank, Short(position),
                           corps.Nearest(static_cast<int>(sides.size()) - 1), color, 0, 0));
        // Members are listed even if they don't fight. Join puts the grade again for those who do.
        for (const std::uint64_t uid : side.members)
            m_grades.Put(GuildMemberGrade(side.guildId, uid, Short(GuildWarUserJobGrade::General)));
        ++color;
    }
    // Camps stand behind the places of the town; each attacking guild gets one.
    std::size_t camps = 0;
    for (const auto& [at, id] : map.BuildPlaceDatas) {
        const GuildWarPlace* const row = Rows<GuildWarPlace>()[id];
        // A place without a building in the table is skipped, since the first entry is read below.
        if (!row || row->buliding.empty()) continue;
        const bool isCamp = row->placeType == ToInt(PlaceTypes::NeutralFacility);
        if (isCamp) ++camps;
        if (row->placeType == ToInt(PlaceTypes::Town)) m_town = id;
        Building building;
        building.mutate_p_place_id(id);
        SetPlace(building, at);
        building.mutate_building_id(row->buliding[0]);
        building.mutate_building_hp(MaxHpOf(building));
        // The first camp goes to sides[1], the second to sides[2]. A camp beyond the last side
        // gets guild 0, which means no owner; whatever isn't a camp goes to sides[0].
        const std::size_t side = isCamp ? camps : 0;
        building.mutate_guild_id(side < sides.size() ? sides[side].guildId : 0);
        m_buildings.Put(building);
        Watch(building, true);
    }
    int wait = 0;
    for (const Side& side : sides)
        for (const Person& person : side.people) {
            Join(side.guildId, person);
            // Join takes whoever comes for a player, so these people are taken out again for the
            // computer to lead them.
            m_players.erase(person.uid);
            // First thoughts are one tick apart, at 500, 1000, 1500 and so on, so that they don't
            // all fall into the same tick.
            m_idleTo[person.uid] = wait += tickTime;
        }
    CloseStep();
}

// ---- Data for clients

int RunningWar::TextIndex(const std::string& text) {
    // Records hold the index instead of the text. New texts go to the end, which keeps the indexes
    // already given out valid; a known text gets its old index.
    const auto found = std::ranges::find(m_texts, text);
    const auto index = static_cast<int>(found - m_texts.begin());
    if (found == m_texts.end()) m_texts.push_back(text);
    return index;
}

// Uses m_seq as it stands, so CloseStep has to raise it first.
void RunningWar::WriteHead(BufferWriter& buffer) const {
    buffer.Add(&dataBuilder::add_world_seq, WorldSeq(shard, place.worldId, 0, m_seq, m_now));
}

std::string RunningWar::Snapshot() const {
    BufferWriter buffer;
    // ForEachKind isn't const, hence the cast; the call gets const references and WriteAll changes
    // nothing. The news stay in the stores, so a snapshot takes nothing away from the next step.
    const_cast<RunningWar*>(this)->ForEachKind([&](const auto& kept) { kept.WriteAll(buffer); });
    buffer.Add(&dataBuilder::add_world, m_world);
    WriteHead(buffer);
    return buffer.Finish(m_texts);
}

void RunningWar::CloseStep() {
    // Pings are asked for by themselves because they change no record. The other events come with
    // a record that was put, which the stores report.
    bool hasNews = m_isWorldChanged || !m_pings.empty();
    ForEachKind([&](const auto& kept) { hasNews |= kept.hasNews(); });
    // Without news the number doesn't rise, so the numbers of the steps have no gaps.
    if (!hasNews) return;
    ++m_seq;
    BufferWriter buffer;
    // WriteNews also empties the lists of changes, as the exchanges below do with the events;
    // otherwise the next step would tell them again.
    ForEachKind([&](auto& kept) { kept.WriteNews(buffer); });
    if (std::exchange(m_isWorldChanged, false)) buffer.Add(&dataBuilder::add_world, m_world);
    buffer.Add(&dataBuilder::add_direction_combat_source, std::exchange(m_sources, {}))
        .Add(&dataBuilder::add_direction_combat_target, std::exchange(m_targets, {}))
        .Add(&dataBuilder::add_direction_change_hp, std::exchange(m_hpChanges, {}))
        .Add(&dataBuilder::add_direction_corps_moved, std::exchange(m_moves, {}))
        .Add(&dataBuilder::add_direction_combat_message, std::exchange(m_messages, {}))
        .Add(&dataBuilder::add_direction_ping, std::exchange(m_pings, {}));
    WriteHead(buffer);
    m_steps[m_seq] = buffer.Finish(m_texts);
}

// ---- Orders of players

bool RunningWar::HasEnded() const { return m_world.status() != ToInt(EGuildWarWorldStatus::Playing); }

void RunningWar::Join(std::uint64_t guildId, const Person& person) {
    Require(!HasEnded(), "이미 끝난 전쟁입니다.");
    Require(TakesPart(guildId), "참전하지 않은 연합입니다.");
    m_players.insert(person.uid);
    // Someone who comes back only takes the lead from the computer again. Corps, gold and deeds
    // stay as they are.
    if (m_users.Find(UserKey(guildId, person.uid))) return CloseStep();
    // If the guild has several buildings, whichever comes last in the unordered store becomes the
    // home; with none it stays 0.
    int home = 0;
    for (const Building& building : m_buildings.All())
        if (building.guild_id() == guildId) home = building.p_place_id();
    // Counts the computer's people as well as players. With a limit of 5 the sixth person is
    // refused, whoever leads the others.
    const auto fellows =
        std::ranges::count(m_users.All(), guildId, [](const User& user) { return user.guild_id(); });
    Require(fellows < m_guilds.Find(GuildKey(guildId))->max_user_join_count(),
            "참전 가능한 최대 인원이 초과되었습니다.");
    // The first of a guild to join commands it.
    const auto grade = fellows == 0 ? GuildWarUserJobGrade::Commander : GuildWarUserJobGrade::General;
    m_grades.Put(GuildMemberGrade(guildId, person.uid, Short(grade)));
    m_users.Put(User(guildId, person.uid, person.face, 0, TextIndex(person.name), home, 0, m_now));
    const auto& [atk, def, inte, agi, mor] = person.stats;
    m_userStats.Put(UserStats(guildId, person.uid, atk, def, inte, agi, mor, 0));
    m_tradingPosts.Put(UserTradingPost(guildId, person.uid, 0, person.gold, 0));
    // Corps id 0 means that the user has no corps, which Raise asks for.
    m_userCorps.Put(UserCorps(guildId, person.uid, 0, 0, person.face, 0, 0, 0, 0, 0, m_now));
    // In the constructor m_seq is still 0, so the people who join there all go into the first
    // step.
    if (m_seq > 0) CloseStep();
}

// Sets the total instead of adding to it: after 300 were spent, a supply of 1000 leaves 700. An
// unknown user is passed over without a refusal.
void RunningWar::Supply(UserKey user, int gold) {
    const UserTradingPost* const known = m_tradingPosts.Find(KeyOf<UserTradingPostKey>(user));
    if (!known) return;
    UserTradingPost post = *known;
    post.mutate_get_gold(gold);
    m_tradingPosts.Put(post);
    CloseStep();
}

void RunningWar::ChangeFace(UserKey key, int face, int skin) {
    const User* const known = m_users.Find(key);
    Require(known, "참전하지 않은 연합입니다.");
    // Find gives a const pointer into the store. The change is made on a copy, since Put is what
    // marks the record as news.
    User user = *known;
    user.mutate_face_unit_id(face);
    user.mutate_face_skinitem_id(skin);
    m_users.Put(user);
    CloseStep();
}

// Leaves the step open; the order or tick that led here closes it.
void RunningWar::Count(std::uint64_t userId, EGuildWarUserHistory deed) {
    for (const User& user : m_users.All()) {
        if (user.user_id() != userId) continue;
        const UserHistoryKey key(user.guild_id(), userId, ToInt(deed), 0);
        const UserHistory* const known = m_histories.Find(key);
        m_histories.Put(UserHistory(user.guild_id(), userId, ToInt(deed), 0,
                                    (known ? known->history_value() : 0) + 1, m_now));
    }
}
void RunningWar::Praise(std::uint64_t userId, int contribution) {
    for (User user : m_users.All()) {
        if (user.user_id() != userId) continue;
        user.mutate_contribution(user.contribution() + contribution);
        m_users.Put(user);
    }
}

std::vector<RunningWar::Deeds> RunningWar::DeedsOf(std::uint64_t guildId) const {
    std::vector<Deeds> all;
    for (const User& user : m_users.All()) {
        if (user.guild_id() != guildId) continue;
        const auto count = [&](EGuildWarUserHistory deed) {
            const UserHistory* const known =
                m_histories.Find(UserHistoryKey(guildId, user.user_id(), ToInt(deed), 0));
            return known ? known->history_value() : 0;
        };
        using enum EGuildWarUserHistory;
        const UserTradingPost* const post = m_tradingPosts.Find(UserTradingPostKey(guildId, user.user_id()));
        // The order has to match the fields of Deeds: taking the town counts as occupations,
        // taking other buildings as destructions.
        all.push_back({user.user_id(), m_texts[static_cast<std::size_t>(user.nation_name())],
                       count(TotalDestroyCorpsCount), count(TotalCorpsDeathCount),
                       count(TotalBaseOccupationCount), count(TotalOtherBuildingOccupationCount),
                       post ? post->use_gold() : 0, user.contribution()});
    }
    return all;
}

void RunningWar::Ping(UserKey user, int pingId, IntVector2 at) {
    Require(m_users.Find(user) && Rows<GuildWarPing>()[pingId] && IsOnMap(at), "대상으로 삼을 수 없습니다.");
    m_pings.push_back(DirectionPing(user.guild_id(), user.user_id(), pingId, Short(at.x), Short(at.y)));
    CloseStep();
}

// The world is no Kept store, so its change is marked by hand. Victor 0 means that nobody won.
void RunningWar::End(std::uint64_t victor) {
    m_world.mutate_status(ToInt(EGuildWarWorldStatus::End));
    m_world.mutate_victory_guild_id(victor);
    m_world.mutate_p_victory_place_id(m_town);
    m_isWorldChanged = true;
}

// ---- The computer

void RunningWar::Advance(std::int64_t unixMilliseconds) {
    // A clock before the beginning counts as 0, one after the end as m_length.
    const auto until = static_cast<int>(std::clamp<std::int64_t>(unixMilliseconds - m_start, 0, m_length));
    while (!HasEnded() && m_ticked + tickTime <= until) {
        // With the last tick at 1000 and until at 2300, ticks run at 1500 and 2000, each closing
        // its own step. Afterwards m_now becomes 2300, so orders of players get their exact time.
        m_now = m_ticked += tickTime;
        Tick();
        CloseStep();
    }
    // The larger value is kept, so m_now doesn't go back if the clock does.
    if (!HasEnded()) m_now = std::max(m_now, until);
}

void RunningWar::Tick() {
    // When time runs out, the guild that holds the town wins.
    if (m_now >= m_length) {
        const Building* const town = m_buildings.Find(BuildingKey(m_town));
        return End(town ? town->guild_id() : 0);
    }
    Burn();
    Sicken();
    for (const Building& building : m_buildings.All()) Defend(building);
    // HasEnded is asked for each user, since a command may take the town. A player who has
    // withdrawn and has no entry in m_idleTo gets 0 there, so the computer leads him from the next
    // tick on.
    for (const User& user : m_users.All())
        if (!HasEnded() && !m_players.contains(user.user_id()) && m_now >= m_idleTo[user.user_id()])
            Command(*m_userCorps.Find(KeyOf<UserCorpsKey>(user)));
}

void RunningWar::Defend(Building building) {
    const auto* const row = BattleDataOf(building);
    if (!Stands(building)) {
        // A fallen building is first a ruin with end date 0, then under repair with an end date,
        // and then stands.
        const bool isRuin = building.repair_end_date() == 0;
        if (!isRuin || m_now < building.repair_start_date() + ruinTime) return;
        building.mutate_building_hp(MaxHpOf(building));  // the points count when the repair has ended
        // Until now this was the date of the fall. A building that falls at 1200 begins its repair
        // at the tick of 3500 and stands from 23'500 on.
        building.mutate_repair_start_date(m_now);
        building.mutate_repair_end_date(m_now + repairTime);
        return m_buildings.Put(building);
    }
    if (!row || building.guild_id() == 0 || m_now < building.auto_attack_tick()) return;
    const IntVector2 from = PlaceOf(building);
    // Takes the first hostile corps in range, not the nearest, and shoots once per cool-down.
    for (const Corps& corps : m_corps.All()) {
        const IntVector2 at = PlaceOf(corps);
        if (corps.guild_id() == building.guild_id() || TileDistance(from, at) > row->autoMaxRange) continue;
        const auto* const function = Rows<GuildWarCombatActiveFunction>()[row->autoFunctionId];
        if (function)
            for (const int action : function->actionId) {
                m_sources.push_back(DirectionCombatSource(action, building.p_place_id(), 0, Short(from.x),
                                                          Short(from.y), 0, Short(at.x), Short(at.y),
                                                          corps.user_id()));
                m_targets.push_back(DirectionCombatTarget(action, 0, corps.corps_id(), -1, -1, Short(at.x),
                                                          Short(at.y), corps.user_id(), building.p_place_id(),
                                                          0, Short(from.x), Short(from.y), 0));
            }
        // The table counts in seconds. A cool-down of 0 is raised to 1, so that a building can't
        // shoot in each tick.
        building.mutate_auto_attack_tick(m_now + std::max(1, row->autoFunctionCoolTime) * 1000);
        m_buildings.Put(building);
        // Buildings deal half of the damage: 90 become 45. User 0 means that nobody is credited.
        return HurtCorps(corps, DamageOf(row->atk, corps.def()) / 2, 0, from);
    }
}

// Orders of the computer: attackers make for the town, but every third attacks the nearest enemy; defenders
// guard their buildings.
void RunningWar::Command(UserCorps command) {
    const std::uint64_t guildId = command.guild_id();
    // Set before anything else, so that each early return below also waits the full time.
    m_idleTo[command.user_id()] = m_now + thinkTime;
    if (command.corps_id() == 0) {
        if (m_now < command.corps_creatable_date()) return;
        const auto jobs =
            Rows<GuildWarCorpsJob>().Where([](const GuildWarCorpsJob& job) { return job.canCreate == 1; });
        if (jobs.empty()) return;
        // Varies the jobs without chance: with 4 jobs, user 10 raises jobs[2] first and jobs[3]
        // next, since create_count grows by one.
        const int jobId =
            jobs[(command.user_id() + static_cast<unsigned>(command.create_count())) % jobs.size()]->id;
        if (const auto at = FindSpawn(guildId, jobId))
            Raise(KeyOf<UserKey>(command), jobId, *at, command.face_unit_id(), 0);
        return;
    }
    // The corps exists, because Vanish sets the id in this record back to 0.
    const Corps corps = *m_corps.Find(CorpsKey(command.corps_id()));
    const IntVector2 from = PlaceOf(corps);
    const Building* const town = m_buildings.Find(BuildingKey(m_town));
    const bool defends = town && town->guild_id() == guildId;
    const bool storms = town && !defends && corps.corps_id() % 3 != 0;

    std::vector<IntVector2> targets;
    // The town has to come first, since a storming corps keeps only targets[0] below.
    if (town && !defends) targets.push_back(PlaceOf(*town));
    constexpr int guarded = 8;  // tiles around the town
    for (const Corps& other : m_corps.All())
        if (other.guild_id() != guildId &&
            (!defends || TileDistance(PlaceOf(other), PlaceOf(*town)) <= guarded))
            targets.push_back(PlaceOf(other));
    for (const Building& building : m_buildings.All())
        if (building.guild_id() != guildId && Stands(building) && !defends)
            targets.push_back(PlaceOf(building));

    const CorpsInformation& info = *m_infos.Find(CorpsInformationKey(corps.corps_id()));
    const GuildWarCorpsJob* const job = Rows<GuildWarCorpsJob>()[info.job_id()];
    const auto* const attack = Rows<GuildWarCombatActiveFunction>()[job->basicAttackFunctionId];
    if (!attack) return;
    const CorpsFunction* const known = m_functions.Find(CorpsFunctionKey(corps.corps_id(), attack->id));
    for (const IntVector2 target : targets)
        if (CanTarget(corps, *attack, target)) {
            // With a target in reach the corps stays where it is, even while its attack cools
            // down. The order of the list makes the town the first choice, then corps, then
            // buildings.
            if (m_now >= known->cooldown_date()) Use(corps, *attack, target);
            return;
        }
    if (storms) targets.resize(1);
    const std::vector<IntVector2> way = FindWay(corps, targets, attack->targetRange);
    if (!way.empty() && way.front() == from) Walk(corps, way);
}

}  // namespace GuildWar
