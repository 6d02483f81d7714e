// The data of the local game server: the records of each player, and common ones that belong to nobody, in
// the form in which "myData" tells them.
//
//     json::object& town = call.player["towns"].Change(townId);
//     town["mayor_unit"] = unitId;
//
// Changed records go into the replies to their owners, and onto the disk, by themselves. When a request is
// refused, its changes are taken back.
#pragma once

#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <random>
#include <set>
#include <string>
#include <string_view>

#include "core/json.h"

// Refuses a request: its changes are taken back, and the client hears this error type.
class Refusal : public std::runtime_error {
public:
    explicit Refusal(const std::string& errorType, json::object reply = {})
        : std::runtime_error(errorType), reply(std::move(reply)) {}
    json::object reply;  // further members of the reply
};
inline void Require(bool isFulfilled, const char* errorType) {
    if (!isFulfilled) throw Refusal(errorType);
}

// A number of a record, which may be stored as text.
std::int64_t NumberOf(const json::object& record, std::string_view member, std::int64_t none = 0);
inline int Number(const json::object& record, std::string_view member, int none = 0) {
    return static_cast<int>(NumberOf(record, member, none));
}
inline std::uint64_t IdOf(const json::object& record, std::string_view member) {
    return static_cast<std::uint64_t>(NumberOf(record, member));
}
json::array ListIn(const json::object& record, std::string_view member);  // a list that is stored as text
std::string DateOf(DateTime date);                                        // in the form of records
// Gives several members one value. Never write `record["a"] = record["b"] = value`: the record may grow for
// "a" and leave the reference to "b" behind.
template <class T>
void SetAll(json::object& record, std::initializer_list<std::string_view> members, const T& value) {
    for (const std::string_view member : members) record[member] = value;
}

// Limits how often a player may do something: so many times in so many seconds.
struct Rate {
    DateTime since = {};
    int count = 0;
    bool Allows(DateTime now, int most, int seconds);
};

class World;
class Holder;
struct MatchRooms;
struct GuildWars;

// A holder's records of one kind, by their serials or by another column ("town_id" of towns).
class ServerRecords {
public:
    using Key = std::uint64_t;

    ServerRecords(Holder& holder, std::string_view name);

    const json::object* Find(Key key) const;        // none for an unknown key
    const json::object& operator[](Key key) const;  // refuses the request for an unknown key
    json::object& Change(Key key);                  // to write into; refuses the request for an unknown key
    json::object& ChangeOrAdd(Key key);
    // Adds a record with its owner ("user_id"). A record without a key gets a new one, which no other record
    // has ever had: clients and other records may still name one that is gone.
    json::object& Add(json::object record);
    void Remove(Key key);

    int size() const { return static_cast<int>(m_records.size()); }
    // Keys with their records, in the order of the keys.
    auto begin() const { return m_records.begin(); }
    auto end() const { return m_records.end(); }
    // The first record whose member has the value, or none.
    const json::object* First(std::string_view member, std::int64_t value) const;
    Key KeyOf(const json::object& record) const;

    const std::string name;
    // Names with "_", such as "_battle": the server's own records, which no client hears of.
    const bool isNote;

private:
    friend Holder;
    friend World;
    json::object& Touch(Key key);

    const std::string m_keyColumn;  // empty for a single object, such as "user"
    Holder& m_holder;
    std::map<Key, json::object> m_records;
    Key m_lastKey = 0;  // the highest that was ever used
};

// A player; or, with id 0, the world itself, which holds common records: guilds, seasons, markets.
class Holder {
public:
    Holder(World& world, std::uint64_t uid) : uid(uid), m_world(world) {}
    Holder(const Holder&) = delete;

    const std::uint64_t uid;
    ServerRecords& operator[](std::string_view collection);
    // The player's level, goods and counters.
    const json::object& user();
    json::object& ChangeUser() { return (*this)["user"].ChangeOrAdd(0); }

    void RemoveAllBut(std::string_view collection);

    // Takes over a "myData" as it stands in files: {"user": {…}, "items": {"upserted": […]}}.
    void Take(const json::object& myData);
    // All returns all records of the player, TakeNews those that have changed since the player was told last.
    json::object All() const;
    json::object TakeNews();

private:
    friend World;
    friend ServerRecords;
    World& m_world;
    std::map<std::string, ServerRecords, std::less<>> m_collections;
    std::set<std::pair<std::string_view, ServerRecords::Key>> m_news;
};

std::string NationNameOf(Holder& player);  // empty when the player has chosen none
int LordLevel(Holder& player);
int FaceOf(Holder& player);  // the hero whose face stands for the player

class World {
public:
    // The world is kept in this file, which grows by a line with each request that has changed something.
    explicit World(std::filesystem::path file);

    Holder& common() { return Of(0); }
    Holder& Of(std::uint64_t uid);
    Holder* Find(std::uint64_t uid);  // none for an unknown player
    void Drop(std::uint64_t uid);     // takes a player out of the world for good
    // All players. The computer's players have ids below firstPlayer.
    static constexpr std::uint64_t firstPlayer = 10001;
    std::map<std::uint64_t, Holder>& holders() { return m_holders; }
    // The number of the next player. Each world begins at another one: devices know their players by it
    // alone, and may have been in other worlds.
    std::uint64_t NextPlayer();

    // The server's clock, which tests put forward.
    DateTime Now() const { return DateTime::UtcNow() + m_ahead; }
    void PassTime(TimeSpan time) { m_ahead = m_ahead + time; }
    // How long a phase or a cool-down takes here: the setting WORLD_SPEED divides its time.
    TimeSpan Shorten(TimeSpan time) const { return TimeSpan::FromSeconds(time.totalSeconds() / speed); }
    double speed = 1;
    std::map<std::uint64_t, DateTime> lastSeen;  // when players of this run asked for something
    // Counts what players of this run send to others, by its kind; RequireRate refuses more than the rate
    // allows.
    std::map<std::pair<std::uint64_t, std::string>, Rate> sent;
    void RequireRate(std::uint64_t uid, const char* kind, int most, int seconds) {
        Require(sent[{uid, kind}].Allows(Now(), most, seconds), "too many");
    }

    std::shared_ptr<MatchRooms> matches;   // matches between players: matches.cpp
    std::shared_ptr<GuildWars> guildWars;  // wars that are fought now: guild_war.cpp
    std::function<std::optional<std::string>(const std::string& path)> readContent;  // reads a packaged file
    // What all event scripts name in a command's parameter. IsInScripts reads them once for each that is
    // asked.
    using ScriptParameter = std::pair<int, std::string>;
    std::map<ScriptParameter, std::set<int>> namedInScripts;

    json::value events;  // the present events, from customEvents.json
    const json::array& EventRows(std::string_view table) const { return JsonObject(events).Array(table); }

    std::mt19937_64 random{std::random_device()()};
    int Draw(int least, int most) { return std::uniform_int_distribution<int>(least, most)(random); }

    // Writes a file into the folder of the world.
    [[nodiscard]] bool KeepBeside(const std::string& name, std::string_view bytes) const;

    // Refuses a request that adds to what is kept for the player when that is too much already: others wait
    // while it is told. Common records that name the player ("user_id") count, too; what others write to the
    // player doesn't.
    void RequireRoom(std::uint64_t uid) const;
    // About the bytes that a value takes in messages and files.
    static std::size_t SizeOf(const json::value& value);
    static std::size_t SizeOf(const json::object& record);

    // Commit ends a request and writes its changes to the disk; RollBack takes them back.
    void Commit();
    void RollBack();

private:
    friend ServerRecords;
    struct Place {
        std::uint64_t uid;
        std::string_view collection;
        ServerRecords::Key key;
        auto operator<=>(const Place&) const = default;
    };
    void Load();
    void WriteAnew();
    void SetLongestFile();

    const std::filesystem::path m_file;
    std::ofstream m_journal;
    std::uintmax_t m_longestFile = 0;  // the file is written anew when it grows longer
    TimeSpan m_ahead;
    std::map<std::uint64_t, Holder> m_holders;
    std::map<std::uint64_t, std::size_t> m_sizes;  // of what is kept for each player
    // Records that this request has changed, as they were before.
    std::map<Place, std::optional<json::object>> m_before;
};
