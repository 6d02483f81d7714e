// The stores of guilds. "guildStorage" tells what each holds, "guildGains" and "guildPresents" what came in
// and went out.
#include "guild/guild_storage.h"

#include "data/tables/guilds.h"
#include "guild/guild_donation.h"
#include "guild/guild_member.h"
#include "player/goods/goods.h"
#include "server/goods.h"
#include "server/guild/guild.h"

using EnumData::GoodsType;

namespace {

// Records name either a kind of goods or an item. When this is empty, "item_id" says what it is.
std::string GoodsOf(const json::object& record) { return JsonObject(record).Get("goods_type", ""); }

ServerRecords& Storage(World& world) { return world.common()["guildStorage"]; }
// The guild's record of these goods; none when it has nothing of them.
json::object* FindStored(World& world, std::uint64_t guildId, const std::string& goods, int itemId) {
    // Guild, goods and item must all agree. The result points into the store itself, so callers
    // change the amount through it; a record that has sunk to 0 is still found.
    for (const auto& [srl, item] : Storage(world))
        if (IdOf(item, "guild_id") == guildId && GoodsOf(item) == goods &&
            NumberOf(item, "item_id") == itemId)
            return &Storage(world).Change(srl);
    return nullptr;
}

// Copies the guild's entries in the order of the log; TellLog depends on that when it reads them
// backwards.
json::array EntriesOf(World& world, const char* log, std::uint64_t guildId) {
    json::array entries;
    for (const auto& [srl, entry] : world.common()[log])
        if (IdOf(entry, "guild_id") == guildId) entries.push_back(entry);
    return entries;
}
// Tells a page of the log, the latest entries first; `lastSrl` is the last entry that the client has.
void TellLog(Call& call, const char* log, const char* member) {
    constexpr std::size_t pageLength = 20;
    // With 0 the page begins at the latest entry. Of entries 1 to 50 the client first gets 50 to
    // 31 and "_last" 31; sending 31 back brings 30 to 11.
    const auto before = call.arguments.Get("lastSrl", std::uint64_t{0});
    const json::array all = EntriesOf(call.world, log, OwnGuild(call));
    json::array page;
    for (auto entry = all.rbegin(); entry != all.rend() && page.size() < pageLength; ++entry)
        if (before == 0 || IdOf(entry->as_object(), "srl") < before) page.push_back(*entry);
    // Must be read before the page is moved away on the next line. An empty page gives 0.
    call.packet[std::string(member) + "_last"] = page.empty() ? 0 : IdOf(page.back().as_object(), "srl");
    call.packet[member] = std::move(page);
}

void GetStorage(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    call.packet["guild_storage"] = EntriesOf(call.world, "guildStorage", guildId);
}
void GetStorageLog(Call& call) { TellLog(call, "guildGains", "storage_log"); }
void GetPresentLog(Call& call) { TellLog(call, "guildPresents", "present_log"); }

int GivenTo(World& world, std::uint64_t guildId, std::uint64_t uid, const std::string& goods, int itemId) {
    std::int64_t sum = 0;
    // The log itself is the count, over its whole length and not per day. Removing entries from it
    // would let members receive more again.
    for (const auto& [srl, entry] : world.common()["guildPresents"])
        if (IdOf(entry, "guild_id") == guildId && IdOf(entry, "member_id") == uid &&
            GoodsOf(entry) == goods && NumberOf(entry, "item_id") == itemId)
            sum += NumberOf(entry, "amount");
    return static_cast<int>(sum);
}
void GetPresentHistory(Call& call) {
    // Adds up the presents by receiver, goods and item, so that several presents of one kind
    // become one line of the reply.
    std::map<std::tuple<std::uint64_t, std::string, std::int64_t>, std::int64_t> sums;
    for (const json::value& each : EntriesOf(call.world, "guildPresents", OwnGuild(call))) {
        const json::object& entry = each.as_object();
        sums[{IdOf(entry, "member_id"), GoodsOf(entry), NumberOf(entry, "item_id")}] +=
            NumberOf(entry, "amount");
    }
    json::array histories;
    for (const auto& [what, amount] : sums) {
        const auto& [uid, goods, itemId] = what;
        json::object history{{"user_id", uid}, {"amount", amount}};
        // Tells only the member that applies: the item's id, or the kind of goods.
        if (goods.empty())
            history["item_id"] = itemId;
        else
            history["goods_type"] = goods;
        histories.push_back(std::move(history));
    }
    call.packet["present_histories"] = std::move(histories);
}

void Present(Call& call) {
    const std::uint64_t guildId = RequireRight(call, EnumData::GuildPermission::Present);
    const JsonObject info = call.arguments.Object("presentInfo");
    const std::string goods = info.Get("goods_type", "");
    const int itemId = info.Get("item_id", 0);
    // Found once and used for all receivers, so the pointer must stay valid through the loop.
    json::object* const stored = FindStored(call.world, guildId, goods, itemId);
    Require(stored, "not enough goods");
    const GoodsType type = GuildItem::ShortcutToGoodsType(goods);
    // Limits are listed by item, so goods such as currencies are looked up under the item that
    // stands for them. What has no row can't be given at all.
    const int about = goods.empty() ? itemId : Util::GoodTypeToItemID(type);
    const auto* const conditions = Rows<GuildPresent>().First(&GuildPresent::item, about);
    Require(conditions, "can't be given");

    // Receivers are served one after another, and each present is booked before the next is
    // checked. Somebody named twice in one request thus can't exceed the limit, nor can the sum
    // exceed the store.
    for (const json::value& each : info.Array("detail")) {
        const JsonObject present(each);
        const auto uid = present.Get("member_id", std::uint64_t{0});
        const int amount = present.Get("amount", 0);
        Require(GuildOf(call.world, uid) == guildId, "exit member");
        // Made only to ask for the limit, which depends on the points of activity; nothing else is
        // filled in.
        GuildMember member;
        member.totalActivityPoint = Number(ToldMember(call.world, uid), "total_activity_point");
        // What the member has already received counts against the limit: with a limit of 10 and 7
        // received, 3 more are possible. Zero and negative amounts are refused, since a negative
        // one would fill the store.
        Require(amount > 0 && amount <= member.GetPresentLimit(*conditions) -
                                            GivenTo(call.world, guildId, uid, goods, itemId),
                "over max limit");
        const std::int64_t left = NumberOf(*stored, "amount") - amount;
        Require(left >= 0, "not enough goods");
        (*stored)["amount"] = left;
        Holder& receiver = call.world.Of(uid);
        if (goods.empty())
            GiveItems(receiver, itemId, amount);
        else
            Give(receiver, type, amount);
        // "user_id" is the officer who gives, "member_id" the one who receives; GivenTo counts by
        // the latter. "aft_amount" is what the store holds afterwards.
        call.world.common()["guildPresents"].Add({{"guild_id", guildId},
                                                  {"user_id", call.player.uid},
                                                  {"member_id", uid},
                                                  {"goods_type", goods},
                                                  {"item_id", itemId},
                                                  {"amount", amount},
                                                  {"aft_amount", left},
                                                  {"reg_date", DateOf(call.world.Now())}});
    }
    // The reply is the whole store as it is after the presents.
    GetStorage(call);
}

// ---- Gifts to the guild

std::pair<int, int> GivenToday(World& world, std::uint64_t uid) {
    int gold = 0, silver = 0;
    for (const auto& [srl, gift] : world.common()["guildDonations"]) {
        if (IdOf(gift, "user_id") != uid) continue;
        // The calendar day of the world's clock counts, so the limit starts afresh at midnight and
        // not 24 hours after the gift.
        if (JsonObject(gift).Get("reg_date", DateTime()).date() != world.Now().date()) continue;
        gold += Number(gift, "gold");
        silver += Number(gift, "silver");
    }
    return {gold, silver};
}
void GetDonateAmount(Call& call) {
    const auto [gold, silver] = GivenToday(call.world, call.player.uid);
    call.packet["donation_user"] = {{"user_id", call.player.uid},
                                    {"donations", json::array{{{"gold", gold}, {"silver", silver}}}}};
}
void Donate(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    // Read before anything is booked, as both the limits and the new record below build on it.
    const auto [givenGold, givenSilver] = GivenToday(call.world, call.player.uid);
    const int gold = call.arguments.Get("gold", 0), silver = call.arguments.Get("silver", 0);
    // Either amount may be zero, but not both, and neither may be negative.
    Require(gold >= 0 && silver >= 0 && gold + silver > 0, "Invalid params");
    for (const auto& [goods, amount, given] :
         {std::tuple(GoodsType::Gold, gold, givenGold), {GoodsType::Silver, silver, givenSilver}}) {
        if (amount == 0) continue;
        // Gold and silver have limits of their own, which take into account what was given earlier
        // today.
        Require(amount <= GuildDonating::MostOf(goods, amount, given), "over max limit");
        Pay(call.player, goods, amount);
        // The store books the gift as the free kind, whichever the player paid with. PayFromGuild
        // must therefore ask for FreeGold or FreeSilver to find it.
        StoreInGuild(call.world, guildId,
                     goods == GoodsType::Gold ? GoodsType::FreeGold : GoodsType::FreeSilver, 0, amount,
                     call.player.uid);
    }
    ServerRecords& donations = call.world.common()["guildDonations"];
    const auto uid = static_cast<std::int64_t>(call.player.uid);
    // Each player keeps a single record, so earlier ones go, those of past days too. Today's gifts
    // aren't lost: their sums were read above. After 300 gold, a gift of 200 leaves one record of
    // 500.
    while (const json::object* const last = donations.First("user_id", uid))
        donations.Remove(donations.KeyOf(*last));
    donations.Add({{"guild_id", guildId},
                   {"user_id", uid},
                   {"gold", givenGold + gold},
                   {"silver", givenSilver + silver},
                   {"reg_date", DateOf(call.world.Now())}});
    GetDonateAmount(call);
}

const Serves storage({{"/guild/getDonateAmount", GetDonateAmount},
                      {"/guild/donate", Donate},
                      {"/guild/get_storage", GetStorage},
                      {"/guild/log/get_storage_log", GetStorageLog},
                      {"/guild/log/get_present_log", GetPresentLog},
                      {"/guild/get_present_history", GetPresentHistory},
                      {"/guild/present", Present}});

}  // namespace

// The log keeps the latest gains of each guild.
static void ForgetOldGains(World& world, std::uint64_t guildId) {
    constexpr std::size_t most = 200;
    std::vector<std::uint64_t> gains;
    for (const auto& [srl, gain] : world.common()["guildGains"])
        if (IdOf(gain, "guild_id") == guildId) gains.push_back(srl);
    // Removes from the front, where the oldest are. Adding on the left avoids `gains.size() -
    // most`, which would wrap around for short logs. With 201 gains exactly one goes.
    for (std::size_t i = 0; i + most < gains.size(); ++i) world.common()["guildGains"].Remove(gains[i]);
}
void StoreInGuild(World& world, std::uint64_t guildId, GoodsType goods, int itemId, int amount,
                  std::uint64_t giver) {
    // The short name of the goods is what the records hold, so it has to be the same one by which
    // Present and PayFromGuild search.
    const std::string letter(GuildItem::ShortcutOf(goods));
    json::object* stored = FindStored(world, guildId, letter, itemId);
    // The first time, a record with 0 is added, so that the sum below works alike for old and new
    // goods.
    if (!stored)
        stored = &Storage(world).Add(
            {{"guild_id", guildId}, {"goods_type", letter}, {"item_id", itemId}, {"amount", 0}});
    (*stored)["amount"] = NumberOf(*stored, "amount") + amount;
    // Takes the new amount from the record, so this must follow the change. PayFromGuild comes
    // through here with a negative amount, which is why the log also shows what was spent.
    world.common()["guildGains"].Add({{"guild_id", guildId},
                                      {"user_id", giver},
                                      {"goods_type", letter},
                                      {"item_id", itemId},
                                      {"delta_amount", amount},
                                      {"aft_amount", (*stored)["amount"]},
                                      {"reg_date", DateOf(world.Now())}});
    ForgetOldGains(world, guildId);
}
bool PayFromGuild(World& world, std::uint64_t guildId, GoodsType goods, int amount) {
    // Only goods can be paid with, not items, hence the item id 0.
    const json::object* const stored =
        FindStored(world, guildId, std::string(GuildItem::ShortcutOf(goods)), 0);
    // Checked before anything changes, so a refusal leaves store and log as they were. No record
    // counts as 0, which still covers a price of 0.
    if ((stored ? NumberOf(*stored, "amount") : 0) < amount) return false;
    // A price of 0 makes no entry. Paying 80 out of 100 leaves 20 and logs -80.
    if (amount > 0) StoreInGuild(world, guildId, goods, 0, -amount);
    return true;
}
