// A guild war as its server runs it. Guilds fight for the town in the middle of the land; the computer's
// people fight by themselves. All changes are told in numbered steps, from which clients follow the war:
//
//     war.Advance(now);  war.Move(user, corps, path);  for (auto& [number, bytes] : war.steps()) …
//
// Times are milliseconds, and dates count from the beginning of the war.
#pragma once

#include <map>
#include <optional>
#include <unordered_map>

#include "guildwar/store/buffer_writer.h"
#include "guildwar/store/hex.h"
#include "guildwar/store/key.h"
#include "guildwar/store/map_data.h"

struct GuildWarCombatActiveFunction;
struct GuildWarCorpsJob;

namespace GuildWar {

struct ActionPoints;

// The records of one kind, and what the next step has to tell of them.
template <class Record, class Key>
class Kept {
public:
    using AddRecords = void (dataBuilder::*)(BufferWriter::List<Record>);
    using AddKeys = void (dataBuilder::*)(BufferWriter::List<Key>);
    Kept(AddRecords addRecords, AddKeys addKeys) : m_addRecords(addRecords), m_addKeys(addKeys) {}

    const Record* Find(const Key& key) const {
        const auto found = m_all.find(key);
        return found == m_all.end() ? nullptr : &found->second;
    }
    // The record at this place, or none.
    const Record* First(IntVector2 at) const {
        for (const auto& [key, record] : m_all)
            if (record.pos_x() == at.x && record.pos_y() == at.y) return &record;
        return nullptr;
    }
    void Put(const Record& record) {
        const Key key = KeyOf<Key>(record);
        m_all.insert_or_assign(key, record);
        if (std::ranges::find(m_changed, key) == m_changed.end()) m_changed.push_back(key);
    }
    void Remove(Key key) {
        if (m_all.erase(key) == 0) return;
        std::erase(m_changed, key);
        m_gone.push_back(key);
    }
    // Copies of all records, since a loop over them may change the originals.
    std::vector<Record> All() const {
        std::vector<Record> records;
        for (const auto& [key, record] : m_all) records.push_back(record);
        return records;
    }

    bool hasNews() const { return !m_changed.empty() || !m_gone.empty(); }
    void WriteNews(BufferWriter& buffer) {
        std::vector<Record> records;
        for (const Key& key : std::exchange(m_changed, {})) records.push_back(m_all.at(key));
        if (!records.empty()) buffer.Add(m_addRecords, records);
        if (!m_gone.empty()) buffer.Add(m_addKeys, std::exchange(m_gone, {}));
    }
    void WriteAll(BufferWriter& buffer) const { buffer.Add(m_addRecords, All()); }

private:
    const AddRecords m_addRecords;
    const AddKeys m_addKeys;
    std::unordered_map<Key, Record, KeyHash> m_all;
    std::vector<Key> m_changed, m_gone;
};

class RunningWar {
public:
    struct Person {
        std::uint64_t uid;
        std::string name;
        int face;
        int gold = 0;  // funds that may be spent
        std::array<int, 5> stats = {};
    };
    struct Side {
        std::uint64_t guildId;
        std::string name;
        int emblem;
        std::vector<Person> people;               // members whom the computer leads
        std::vector<std::uint64_t> members = {};  // only members from the beginning on can take part
        int rank = 0;                             // the guild's in the guild war
    };
    struct Place {
        int worldId, seasonKey, battleWorldId, townId;
        std::string map;
        int seasonDetailKey = 0;
    };
    static constexpr int shard = 1, length = 600'000;

    // The first side holds the town; each other side gets a camp, as long as the land has one.
    RunningWar(const GuildWarMapData& map, Place place, const std::vector<Side>& sides, std::int64_t start,
               std::int64_t end);
    RunningWar(const GuildWarMapData& map, Place place, const std::vector<Side>& sides, std::int64_t start)
        : RunningWar(map, std::move(place), sides, start, start + length) {}

    const Place place;
    bool HasEnded() const;
    std::uint64_t victor() const { return m_world.victory_guild_id(); }  // 0 while the war goes on
    bool TakesPart(std::uint64_t guildId) const { return m_guilds.Find(GuildKey(guildId)); }
    bool Defends(std::uint64_t guildId) const {  // the guild held the town at first
        return TakesPart(guildId) && m_guilds.Find(GuildKey(guildId))->position_type() ==
                                         ToInt(EGuildWarGuildPositionType::Defender);
    }

    int seq() const { return m_seq; }
    std::string Snapshot() const;
    // The steps by the number to which each leads.
    const std::map<int, std::string>& steps() const { return m_steps; }

    // Lets the time pass up to this date of the world's clock.
    void Advance(std::int64_t unixMilliseconds);

    // The orders of players. An order against the rules throws Refusal with a text for the player.
    void Join(std::uint64_t guildId, const Person& person);
    void Supply(UserKey user, int gold);  // all funds that may be spent
    void ChangeFace(UserKey user, int face, int skin);
    void Raise(UserKey user, int jobId, IntVector2 at, int face, int skin);
    // Moves a corps; the path begins where it stands.
    void Move(UserKey user, int corpsId, const std::vector<IntVector2>& path);
    void Act(UserKey user, int corpsId, int functionId, IntVector2 target);
    void Dismiss(UserKey user, int corpsId);
    void Ping(UserKey user, int pingId, IntVector2 at);
    void Mount(UserKey user, int corpsId, int siegeWeaponId);
    void Dismount(UserKey user, int corpsId);
    void Withdraw(UserKey user);  // leaves the corps to the computer

    // The deeds of one player in the war.
    struct Deeds {
        std::uint64_t uid;
        std::string name;
        int kills, deaths, occupations, destructions, usedGold, contribution;
    };
    std::vector<Deeds> DeedsOf(std::uint64_t guildId) const;

private:
    // ---- The land
    bool IsOnMap(IntVector2 at) const;
    int CostOf(int jobId, IntVector2 at) const;  // 255 or more where there is no way through
    const Corps* CorpsAt(IntVector2 at) const;
    const Building* BuildingAt(IntVector2 at) const;
    bool Stands(const Building& building) const;
    std::optional<IntVector2> FindSpawn(std::uint64_t guildId, int jobId) const;
    bool CanSpawn(std::uint64_t guildId, int jobId, IntVector2 at) const;
    std::vector<IntVector2> FindWay(const Corps& corps, const std::vector<IntVector2>& goals,
                                    int range) const;

    // ---- Events on the land
    Corps OwnCorps(UserKey user, int corpsId) const;
    ActionPoints PointsOf(const Corps& corps) const;
    const CorpsInformation& InfoOf(const Corps& corps) const {
        return *m_infos.Find(CorpsInformationKey(corps.corps_id()));
    }
    void PayForCorps(UserKey user, int created);
    void Spend(UserKey user, int gold);
    // Gives the corps the functions of the job, in place of those that it had.
    void Train(int corpsId, const GuildWarCorpsJob& job);
    void Untrain(int corpsId);
    int PassiveOf(const Corps& corps, EPassiveId id) const;            // the sum of such passives
    int StatOf(const Corps& corps, int stat, EPassiveId raise) const;  // with the passives of the corps
    int MovePointsOf(const Corps& corps) const;
    // By such a passive, or while the corps puts a weapon together.
    bool IsHindered(const Corps& corps, EPassiveId hindrance) const;
    void Unmount(Corps corps, const CorpsSiegeWeapon& weapon);
    void Count(std::uint64_t userId, EGuildWarUserHistory deed);
    void Praise(std::uint64_t userId, int contribution);
    void Walk(Corps corps, const std::vector<IntVector2>& way);
    bool CanTarget(const Corps& corps, const GuildWarCombatActiveFunction& function, IntVector2 at) const;
    void Use(Corps corps, const GuildWarCombatActiveFunction& function, IntVector2 at);
    void Learn(Corps& corps, int exp) const;
    void Ignite(IntVector2 at);  // a corps on a burning tile is hurt for a while
    void Burn();
    void Engage(int corpsId);  // nobody escapes from a fight by being dismissed
    void Poison(int corpsId);
    void Sicken();  // deals the damage of poison that is due
    void HurtCorps(Corps target, int damage, std::uint64_t byUser, IntVector2 from);
    void HurtBuilding(Building target, int damage, const Corps& by);
    void Vanish(const Corps& corps);
    void TellOfConquest(const Building& building, const Corps& by);
    void Look(const Corps& corps, std::optional<IntVector2> before, std::optional<IntVector2> after);
    void Watch(const Building& building, bool watches);
    void CountVision(std::uint64_t guildId, IntVector2 at, int change);
    void End(std::uint64_t victor);

    // ---- The computer
    void Tick();
    void Command(UserCorps command);
    void Defend(Building building);

    int TextIndex(const std::string& text);
    void WriteHead(BufferWriter& buffer) const;
    void CloseStep();

    int m_columns = 0, m_rows = 0;
    std::vector<int> m_tileTypes;  // column + row x columns; 0: no tile
    World m_world;
    std::int64_t m_start;
    int m_length;
    int m_now = 0, m_ticked = 0;  // the computer thinks in ticks, players act at any time
    int m_seq = 0;
    int m_town = 0;  // id of the place that decides the war
    bool m_isWorldChanged = false;
    std::vector<std::string> m_texts;
    std::map<int, std::string> m_steps;
    // By corps that have a siege weapon, what they could do before; its cool-downs go on.
    std::map<int, std::vector<CorpsFunction>> m_crewsFunctions;
    std::set<std::uint64_t> m_players;      // people whom the computer doesn't lead
    std::map<std::uint64_t, int> m_idleTo;  // when the computer's people think again

    Kept<Guild, GuildKey> m_guilds{&dataBuilder::add_guild, &dataBuilder::add_guild_deleted};
    Kept<GuildMemberGrade, GuildMemberGradeKey> m_grades{&dataBuilder::add_guild_member_grade,
                                                         &dataBuilder::add_guild_member_grade_deleted};
    Kept<User, UserKey> m_users{&dataBuilder::add_user, &dataBuilder::add_user_deleted};
    Kept<UserCorps, UserCorpsKey> m_userCorps{&dataBuilder::add_user_corps,
                                              &dataBuilder::add_user_corps_deleted};
    Kept<UserStats, UserStatsKey> m_userStats{&dataBuilder::add_user_stats,
                                              &dataBuilder::add_user_stats_deleted};
    Kept<Building, BuildingKey> m_buildings{&dataBuilder::add_building, &dataBuilder::add_building_deleted};
    Kept<Corps, CorpsKey> m_corps{&dataBuilder::add_corps, &dataBuilder::add_corps_deleted};
    Kept<CorpsInformation, CorpsInformationKey> m_infos{&dataBuilder::add_corps_information,
                                                        &dataBuilder::add_corps_information_deleted};
    Kept<CorpsFunction, CorpsFunctionKey> m_functions{&dataBuilder::add_corps_function,
                                                      &dataBuilder::add_corps_function_deleted};
    Kept<CorpsCustomFunction, CorpsCustomFunctionKey> m_customFunctions{
        &dataBuilder::add_corps_custom_function, &dataBuilder::add_corps_custom_function_deleted};
    Kept<Vision, VisionKey> m_visions{&dataBuilder::add_vision, &dataBuilder::add_vision_deleted};
    Kept<VisionBuilding, VisionBuildingKey> m_buildingVisions{&dataBuilder::add_vision_building,
                                                              &dataBuilder::add_vision_building_deleted};
    Kept<UserTradingPost, UserTradingPostKey> m_tradingPosts{&dataBuilder::add_user_trading_post,
                                                             &dataBuilder::add_user_trading_post_deleted};
    Kept<UserHistory, UserHistoryKey> m_histories{&dataBuilder::add_user_history,
                                                  &dataBuilder::add_user_history_deleted};
    Kept<CorpsPassive, CorpsPassiveKey> m_passives{&dataBuilder::add_corps_passive,
                                                   &dataBuilder::add_corps_passive_deleted};
    Kept<CorpsPassiveDamage, CorpsPassiveDamageKey> m_poisons{&dataBuilder::add_corps_passive_damage,
                                                              &dataBuilder::add_corps_passive_damage_deleted};
    Kept<CorpsSiegeWeapon, CorpsSiegeWeaponKey> m_siegeWeapons{&dataBuilder::add_corps_siege_weapon,
                                                               &dataBuilder::add_corps_siege_weapon_deleted};
    Kept<VisionCorps, VisionCorpsKey> m_corpsVisions{&dataBuilder::add_vision_corps,
                                                     &dataBuilder::add_vision_corps_deleted};
    Kept<TileEffect, TileEffectKey> m_fires{&dataBuilder::add_tile_effect,
                                            &dataBuilder::add_tile_effect_deleted};
    void ForEachKind(auto call) {
        call(m_guilds), call(m_grades), call(m_users), call(m_userCorps), call(m_userStats);
        call(m_buildings), call(m_corps), call(m_infos), call(m_functions), call(m_customFunctions);
        call(m_visions), call(m_buildingVisions), call(m_corpsVisions);
        call(m_tradingPosts), call(m_histories), call(m_passives), call(m_poisons), call(m_siegeWeapons);
        call(m_fires);
    }

    // Events that only the next step tells.
    std::vector<DirectionCombatSource> m_sources;
    std::vector<DirectionCombatTarget> m_targets;
    std::vector<DirectionChangeHp> m_hpChanges;
    std::vector<DirectionCorpsMoved> m_moves;
    std::vector<DirectionPing> m_pings;
    std::vector<DirectionCombatMessage> m_messages;
};

}  // namespace GuildWar
