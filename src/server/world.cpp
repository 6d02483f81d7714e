/*
 * Keeps the records of all players in memory and writes each set of changes as a line at the end
 * of a file. Changes go through ServerRecords::Touch, which notes in m_before what a record was
 * beforehand. Commit then writes the present state of these records, updates the sizes and leaves
 * news for TakeNews, while RollBack puts the noted states back. At the start Load replays the
 * lines. The holder with id 0 keeps what belongs to no single player. When the file has grown too
 * long, WriteAnew replaces it with one line per present record.
 */
#include "server/world.h"

#include "data/level_util.h"
#include "engine/files/files.h"
#include "engine/log.h"

namespace {

// The column that names the records of a collection, where it isn't "srl". Collections that are one object
// instead of a list have none.
std::string_view KeyColumnOf(std::string_view collection) {
    constexpr std::pair<std::string_view, std::string_view> columns[] = {
        {"user", ""},
        {"auth", ""},
        {"config", ""},
        {"instanceExpedition", ""},
        {"userUnitPassiveInfo", ""},
        {"history", ""},
        {"towns", "town_id"},
        {"instances", "instance_id"},
        {"techs", "tech_id"},
        {"unitRelations", "relation_id"},
        {"unitTrees", "tree_id"},
        {"unitTreeNodes", "node_id"},
        {"townDefenseDecks", "unit_id"},
        {"saveFlags", "flag_id"},
        {"achievements", "ach_id"},
        {"commonMissions", "mission_id"},
        {"followUsers", "follow_user_id"},
        {"battleFields", "pd_id"},
        {"storybooks", "storybook_id"},
        {"scenarios", "scenario_id"},
        {"states", "id"},
        {"soldierDecks", "deck_id"},
        {"treasureBoxes", "box_id"},
        {"treasureEnhances", "item_srl"},
        {"userArenaShopItems", "shop_index"},
        {"userArenaLevels", "level"},
        {"userArenaScenarios", "scenario_id"},
        {"matchUps", "town_id"},
        {"shamInfos", "town_id"},
    };
    // An empty column is a result of its own: such a collection holds one object, under key 0.
    // Names that aren't in the table, those of notes among them, get "srl".
    const auto* const found =
        std::ranges::find(columns, collection, &std::pair<std::string_view, std::string_view>::first);
    return found == std::end(columns) ? "srl" : found->second;
}

}  // namespace

std::int64_t NumberOf(const json::object& record, std::string_view member, std::int64_t none) {
    return JsonObject(record).Get(member, none);
}
json::array ListIn(const json::object& record, std::string_view member) {
    const json::value list = JsonObject(record).Nested(member);
    return list.is_array() ? list.get_array() : json::array();
}
std::string DateOf(DateTime date) { return date.ToString("yyyy-MM-dd HH:mm:ss"); }
std::string NationNameOf(Holder& player) {
    const json::object* const auth = player["auth"].Find(0);
    return auth ? JsonObject(*auth).Get("nation_name", "") : std::string();
}
int LordLevel(Holder& player) { return LevelUtil::GetUserLevel(Number(player.user(), "exp")); }
// A face_unit_id of 0 or none means that the player hasn't chosen, and the king's unit stands in.
int FaceOf(Holder& player) {
    const int chosen = Number(player.user(), "face_unit_id");
    return chosen != 0 ? chosen : Number(player.user(), "king_unit");
}

// ---- Records

ServerRecords::ServerRecords(Holder& holder, std::string_view name)
    : name(name), isNote(name.starts_with('_')), m_keyColumn(KeyColumnOf(name)), m_holder(holder) {}

const json::object* ServerRecords::Find(Key key) const {
    const auto found = m_records.find(key);
    return found == m_records.end() ? nullptr : &found->second;
}

// Unlike the [] of a std::map this adds nothing: a missing record refuses the request.
const json::object& ServerRecords::operator[](Key key) const {
    const json::object* const record = Find(key);
    if (!record) throw Refusal("no such entry in " + name);
    return *record;
}

// Has to be called before a change, as RollBack and Commit know of changes through m_before alone.
// try_emplace keeps the first state: if a request sets a count from 1 to 2 and then to 3, the
// noted one is still 1. An empty optional stands for a record that didn't exist.
json::object& ServerRecords::Touch(Key key) {
    const json::object* const record = Find(key);
    m_holder.m_world.m_before.try_emplace({m_holder.uid, name, key},
                                          record ? std::optional(*record) : std::nullopt);
    return m_records[key];
}

json::object& ServerRecords::Change(Key key) {
    // Called for its exception alone; without it Touch would add an empty record for a wrong key.
    static_cast<void>((*this)[key]);
    return Touch(key);
}

// A new record starts with its key column filled in, so that Add puts it under this key instead of
// the next free one. Collections of one object ignore the key for a new record and use 0.
json::object& ServerRecords::ChangeOrAdd(Key key) {
    if (Find(key)) return Touch(key);
    json::object record;
    if (!m_keyColumn.empty()) record[m_keyColumn] = key;
    return Add(std::move(record));
}

// Replaces a record that has the same key. Without a key it gets the one after the highest ever
// used: when 3 and 7 were given and 7 is removed, the next is 8, so an old reference to 7 can't
// meet a new record.
json::object& ServerRecords::Add(json::object record) {
    Key key = m_keyColumn.empty() ? 0 : KeyOf(record);
    if (!m_keyColumn.empty() && !record.contains(m_keyColumn)) {
        key = m_lastKey + 1;
        record[m_keyColumn] = key;
    }
    m_lastKey = std::max(m_lastKey, key);
    if (m_holder.uid != 0 && !isNote && name != "auth") record["user_id"] = m_holder.uid;
    return Touch(key) = std::move(record);
}

void ServerRecords::Remove(Key key) {
    if (!Find(key)) return;
    // Notes the record before it goes, so that RollBack can bring it back and Commit writes null
    // for it.
    Touch(key);
    m_records.erase(key);
}

const json::object* ServerRecords::First(std::string_view member, std::int64_t value) const {
    // The default of value - 1 keeps records without the member from matching: when looking for 0,
    // they read as -1.
    for (const auto& [key, record] : m_records)
        if (NumberOf(record, member, value - 1) == value) return &record;
    return nullptr;
}

ServerRecords::Key ServerRecords::KeyOf(const json::object& record) const {
    return JsonObject(record).Get(m_keyColumn, Key{0});
}

// ---- Holders of records

ServerRecords& Holder::operator[](std::string_view collection) {
    // Asking for an unknown collection creates it empty. All leaves out empty ones, so this
    // doesn't show in replies.
    const auto found = m_collections.find(collection);
    if (found != m_collections.end()) return found->second;
    return m_collections
        .emplace(std::piecewise_construct, std::forward_as_tuple(collection),
                 std::forward_as_tuple(*this, collection))
        .first->second;
}

const json::object& Holder::user() {
    static const json::object nothing;
    const json::object* const user = (*this)["user"].Find(0);
    return user ? *user : nothing;
}

// Starts again from begin() each time, since Remove erases the record that an iterator would stand
// on. An empty name matches no collection, so Drop clears everything with it.
void Holder::RemoveAllBut(std::string_view collection) {
    for (auto& [name, records] : m_collections)
        while (name != collection && records.size() > 0) records.Remove(records.begin()->first);
}

// Reads the shape that All writes. A collection of one object is merged member by member, and
// members that aren't told stay; in lists the told records replace those with the same key, and
// the others stay.
void Holder::Take(const json::object& myData) {
    for (const auto& [name, told] : myData) {
        if (!told.is_object()) continue;
        ServerRecords& records = (*this)[name];
        if (records.m_keyColumn.empty()) {
            json::object& object = records.ChangeOrAdd(0);
            for (const auto& [member, value] : told.get_object()) object[member] = value;
        } else {
            for (const json::value& record : JsonObject(told).Array("upserted"))
                records.Add(record.as_object());
        }
    }
}

json::object Holder::All() const {
    json::object myData;
    for (const auto& [name, records] : m_collections) {
        // Notes, whose names begin with "_", are the server's own and aren't told to the client.
        if (records.isNote || records.size() == 0) continue;
        if (records.m_keyColumn.empty()) {
            myData[name] = records.m_records.begin()->second;
            continue;
        }
        json::array all;
        all.reserve(records.m_records.size());
        for (const auto& [key, record] : records.m_records) all.push_back(record);
        myData[name] = {{"upserted", std::move(all)}};
    }
    return myData;
}

json::object Holder::TakeNews() {
    json::object myData;
    // Empties the news while reading them, so the next call tells just what was committed after
    // this one.
    for (const auto& [name, key] : std::exchange(m_news, {})) {
        const ServerRecords& records = (*this)[name];
        // Looks the record up now instead of when it was changed: one that has gone since is told
        // as deleted, by its key alone.
        const json::object* const record = records.Find(key);
        if (records.m_keyColumn.empty()) {
            if (record) myData[name] = *record;
            continue;
        }
        json::value& told = myData[name];
        if (!told.is_object()) told = {{"upserted", json::array()}, {"deleted", json::array()}};
        if (record) {
            told.at("upserted").as_array().push_back(*record);
        } else {
            told.at("deleted").as_array().push_back({{records.m_keyColumn, key}});
        }
    }
    return myData;
}

// ---- The world

bool Rate::Allows(DateTime now, int most, int seconds) {
    // The window begins with the first call after the last one has run out. With 3 calls in 60
    // seconds, the fourth is refused until 60 seconds after the first; refused calls count but
    // don't prolong the window.
    if ((now - since).totalSeconds() >= seconds) *this = {.since = now};
    return ++count <= most;
}

World::World(std::filesystem::path file) : m_file(std::move(file)) { Load(); }

Holder& World::Of(std::uint64_t uid) { return m_holders.try_emplace(uid, *this, uid).first->second; }

// Doesn't create a holder as Of does, and gives null for 0, which isn't a player.
Holder* World::Find(std::uint64_t uid) {
    const auto found = m_holders.find(uid);
    return uid == 0 || found == m_holders.end() ? nullptr : &found->second;
}

void World::Drop(std::uint64_t uid) {
    Of(uid).RemoveAllBut("");
    // Must come before the holder is erased: Commit reads the collections to write the removals,
    // and adds to the news and sizes of this holder. If it throws, the player is still there with
    // all records.
    Commit();
    m_holders.erase(uid);
    m_sizes.erase(uid);
    lastSeen.erase(uid);
}

std::uint64_t World::NextPlayer() {
    // The holders are in order of their ids, so the last has the highest. Where there is just the
    // shared one, 0, a first id is drawn: a draw of 42 gives firstPlayer + 42000.
    const std::uint64_t last = m_holders.empty() ? 0 : m_holders.rbegin()->first;
    if (last >= firstPlayer) return last + 1;
    return firstPlayer + 1000 * static_cast<std::uint64_t>(Draw(1, 99'999));
}

// Estimates the length as text without writing it: {"exp":5} counts 2 + 3 + 4 + 8 = 17, as each
// number is taken for 8. The same record must give the same size every time, because Commit
// subtracts what was once added.
std::size_t World::SizeOf(const json::object& record) {
    std::size_t size = 2;
    for (const auto& [name, value] : record) size += name.size() + 4 + SizeOf(value);
    return size;
}
std::size_t World::SizeOf(const json::value& value) {
    constexpr std::size_t ofNumber = 8;
    if (const json::object* const object = value.if_object()) return SizeOf(*object);
    if (const json::string* const text = value.if_string()) return text->size() + 2;
    std::size_t size = ofNumber;
    if (const json::array* const list = value.if_array())
        for (const json::value& each : *list) size += SizeOf(each) + 1;
    return size;
}

// In whose room a record stands. What others write to a player, and a guild's logs and board, are kept short
// by themselves: nobody may use up another one's room.
static std::uint64_t OwnerOf(std::uint64_t holder, std::string_view collection, const json::object& record) {
    for (const char* const ofOthers :
         {"_mails", "history", "guildGains", "guildPresents", "guildPosts", "guildReplies"})
        if (collection == ofOthers) return 0;
    // A shared record counts for the player named in its "user_id": one of player 7 in holder 0
    // takes room from 7.
    return holder == 0 && record.contains("user_id") ? IdOf(record, "user_id") : holder;
}

// Works on changes that aren't committed yet, so it has to be called before Commit, which empties
// m_before.
void World::RequireRoom(std::uint64_t uid) const {
    constexpr std::size_t most = 1 << 20;  // a lord who owns all has a seventh of it
    std::size_t before = 0, now = 0;
    for (const auto& [place, record] : m_before) {
        if (record && OwnerOf(place.uid, place.collection, *record) == uid) before += SizeOf(*record);
        const auto& records = m_holders.at(place.uid).m_collections.find(place.collection)->second;
        const json::object* const changed = records.Find(place.key);
        if (changed && OwnerOf(place.uid, place.collection, *changed) == uid) now += SizeOf(*changed);
    }
    const auto kept = m_sizes.find(uid);
    // What doesn't grow is allowed even above the limit, so that a full player can still remove or
    // change things. With 1,000,000 kept, a change from 200 to 500 gives 1,000,300, which is below
    // 1,048,576.
    Require(now <= before || (kept == m_sizes.end() ? 0 : kept->second) + now - before <= most,
            "no room left");
}

bool World::KeepBeside(const std::string& name, std::string_view bytes) const {
    return engine::WriteFile(m_file.parent_path() / name, bytes);
}

void World::RollBack() {
    for (auto& [place, before] : std::exchange(m_before, {})) {
        // Writes to the records directly, as Touch would note the change again. The last key isn't
        // set back, so a key given in the failed request is skipped.
        auto& records = Of(place.uid)[place.collection].m_records;
        if (before) {
            records[place.key] = std::move(*before);
        } else {
            records.erase(place.key);
        }
    }
}

// A line of the file holds all that one request has changed: [[uid, collection, key, record or null], …].
// When the server is killed while it writes a line, nobody has had an answer to that request yet.
void World::Commit() {
    if (m_before.empty()) return;
    json::array line;
    for (const auto& [place, before] : m_before) {
        // Takes the state at the end of the request; a record that is gone by now is written as
        // null.
        const json::object* const record = Of(place.uid)[place.collection].Find(place.key);
        line.push_back(
            {place.uid, place.collection, place.key, record ? json::value(*record) : json::value()});
    }
    if (!m_journal.is_open()) {
        std::error_code ignored;
        std::filesystem::create_directories(m_file.parent_path(), ignored);
        // The id alone opens an account, so other users of the computer may not read this folder.
        std::filesystem::permissions(m_file.parent_path(), std::filesystem::perms::owner_all, ignored);
        m_journal.open(m_file, std::ios::binary | std::ios::app);
    }
    std::error_code error;
    // The length before this line, to which the file is cut back if writing fails.
    const auto size = std::filesystem::file_size(m_file, error);
    m_journal << ToJson(line) + '\n';
    if (!m_journal.flush()) {
        m_journal.close();
        if (!error)
            std::filesystem::resize_file(m_file, size, error);  // half a line would spoil the next one
        // Memory then agrees with the file again, and the exception tells the caller that the
        // request had no effect. The journal is closed by now; the next Commit opens it anew.
        RollBack();
        throw std::runtime_error("can't write " + m_file.string());
    }
    for (const auto& [place, before] : std::exchange(m_before, {})) {
        Holder& holder = Of(place.uid);
        const ServerRecords& records = holder[place.collection];
        // The old and the new state may belong to different owners when "user_id" has changed, so
        // each is counted for its own.
        if (const json::object* const record = records.Find(place.key))
            m_sizes[OwnerOf(place.uid, place.collection, *record)] += SizeOf(*record);
        if (before) m_sizes[OwnerOf(place.uid, place.collection, *before)] -= SizeOf(*before);
        if (holder.uid != 0 && !records.isNote) holder.m_news.emplace(records.name, place.key);
    }
    // Comes last, since the new file is made from the records in memory and has to include this
    // request.
    if (!error && size > m_longestFile) WriteAnew();
}

// The last record of a collection may be gone, but its key isn't given again.
static bool HasLostLast(const ServerRecords& records, ServerRecords::Key lastKey) {
    return lastKey > 0 && !records.Find(lastKey);
}

// Writes only the present records, and the removal of a collection's last one. Each has a line of its own,
// since damage costs a line.
void World::WriteAnew() {
    // The journal must not stay open on a file that is being replaced. The next Commit opens it
    // again.
    m_journal.close();
    engine::NewFile file(m_file);
    bool isWritten = true;
    for (const auto& [uid, holder] : m_holders)
        for (const auto& [name, records] : holder.m_collections) {
            for (const auto& [key, record] : records.m_records)
                isWritten &= file.Write(ToJson(json::array{{uid, name, key, record}}) + '\n');
            if (HasLostLast(records, records.m_lastKey))
                isWritten &= file.Write(ToJson(json::array{{uid, name, records.m_lastKey, nullptr}}) + '\n');
        }
    // A failure is logged and no more: the request that led here has already been written by
    // Commit.
    if (!isWritten || !file.Finish()) engine::LogError("can't write " + m_file.string());
    SetLongestFile();
}
void World::SetLongestFile() {
    constexpr std::uintmax_t growth = 16 << 20;
    std::error_code error;
    const auto size = std::filesystem::file_size(m_file, error);
    // The file may grow to twice its size and 16 MiB more before it is written anew: from 10 MiB
    // to 36. So the cost of rewriting everything is spread over many requests.
    m_longestFile = (error ? 0 : 2 * size) + growth;
}

void World::Load() {
    SetLongestFile();
    const auto text = engine::ReadFile(m_file);
    // A file that exists but can't be read must not pass for a new world: players would seem to be
    // gone, and new lines would be added to records that nobody has seen.
    if (!text && std::filesystem::exists(m_file)) throw std::runtime_error("can't read " + m_file.string());
    if (!text) return;
    std::string_view rest = *text;
    // The server was killed while it wrote the last line, which would spoil the next one.
    if (const std::size_t whole = rest.rfind('\n') + 1; whole < rest.size()) {
        // Without any line break, whole is npos + 1 = 0 and the file is emptied. The loop below
        // needs no change, as it stops at the last line break.
        std::error_code ignored;
        std::filesystem::resize_file(m_file, whole, ignored);
    }
    bool isDamaged = false;
    std::size_t lines = 0, changed = 0;
    for (std::size_t end; (end = rest.find('\n')) != rest.npos; rest.remove_prefix(end + 1), ++lines) {
        // Each line has its own Guard, so a damaged one doesn't stop the reading; the changes that
        // precede the damage in its line stay.
        isDamaged |= !engine::Guard(m_file.string(), [&] {
            const json::value changes = ParseJson(rest.substr(0, end));
            changed += changes.as_array().size();
            for (const json::value& change : changes.as_array()) {
                const json::array& parts = change.as_array();
                auto& records = Of(parts.at(0).to_number<std::uint64_t>())[parts.at(1).as_string()];
                const auto key = parts.at(2).to_number<ServerRecords::Key>();
                // Counts removed keys too, which is why the line with null for a collection's last
                // record matters.
                records.m_lastKey = std::max(records.m_lastKey, key);
                if (const json::object* const record = parts.at(3).if_object()) {
                    // Goes past Touch: what comes from the file is neither a change to commit nor
                    // news for the player.
                    records.m_records[key] = *record;
                } else {
                    records.m_records.erase(key);
                }
            }
        });
    }
    std::erase_if(m_holders, [](const auto& each) {  // players who were dropped
        return each.first != 0 && std::ranges::all_of(each.second.m_collections, [](const auto& collection) {
                   return collection.second.size() == 0;
               });
    });
    std::size_t count = 0;
    for (const auto& [uid, holder] : m_holders)
        for (const auto& [name, records] : holder.m_collections) {
            // Counts the lines that WriteAnew would write. A record that was changed three times
            // gives 3 lines but counts as 1, and this difference tells below that the file holds
            // outdated states.
            count += records.m_records.size() + (HasLostLast(records, records.m_lastKey) ? 1 : 0);
            for (const auto& [key, record] : records.m_records)
                m_sizes[OwnerOf(uid, name, record)] += SizeOf(record);
        }
    // The copy has to be written before WriteAnew, which would drop the damaged lines for good. If
    // that fails, the highest possible limit keeps Commit from rewriting the file as well.
    if (isDamaged && !engine::WriteFile(engine::NameForDamaged(m_file), *text)) {
        // Without a copy of its damaged lines the file stays as it is.
        m_longestFile = std::numeric_limits<std::uintmax_t>::max();
    } else if (lines != count || changed != count || isDamaged) {
        WriteAnew();
    }
}
