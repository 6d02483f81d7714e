/*
 * Keeps the letters of players in their "_mails" records and serves the requests to list, read,
 * empty, throw away and write them. Letters go in through SendMail: the form with a mailId builds
 * one from its table row and draws the reward, then hands it to the form that stamps the dates,
 * stores it and calls ForgetOldMail. The flags "read" and "got_items" start at 0 there; the
 * requests set them to 1, and "got_items" is what stops goods from being handed out twice.
 */
#include "server/people/mail.h"

#include "core/enums/shops.h"
#include "data/tables/items.h"
#include "data/tables/texts.h"
#include "server/goods.h"
#include "server/guild/guild.h"

namespace {

// The numbers are stored in the letters as "type", so a new type belongs at the end: shifting the
// others would change what stored letters are.
enum MailType { Normal, GM, UpdateUser, EventCommand, Refund, FromGuild, CustomEvent, Kiv };

// A letter without an expiry date counts as not over.
bool IsOver(const World& world, const json::object& mail) {
    return JsonObject(mail).Get("expire_date", DateTime::MaxValue) < world.Now();
}
// Finds the letter named by the request among the player's own and refuses if there is none, so
// callers can use the result unchecked.
json::object& Mail(Call& call) {
    const auto srl = call.arguments.Get("srl", std::uint64_t{0});
    if (!call.player["_mails"].Find(srl)) throw Refusal("", {{"srlInvalid", true}});
    return call.player["_mails"].Change(srl);
}

void CheckNewMail(Call& call) {
    call.reply["existNewMail"] = std::ranges::any_of(call.player["_mails"], [&](const auto& each) {
        const json::object& mail = each.second;
        const bool hasGoods = !JsonObject(mail).Object("rewards").members().empty();
        // A letter with goods counts as new until they are taken, even if it has been read; one
        // without goods until it is read.
        return NumberOf(mail, hasGoods ? "got_items" : "read") == 0 && !IsOver(call.world, mail);
    });
}
void GetMails(Call& call) {
    json::array mails;
    for (const auto& [srl, mail] : call.player["_mails"]) {
        if (IsOver(call.world, mail)) continue;
        // While a ticket waits, the player can get the last thing that it could have brought.
        json::object rewards = JsonObject(mail).Object("rewards").members();
        // The exchange works on a copy of the rewards, which is stored only if the exchange
        // reports a change. It comes before the letter is added to the reply, so that the list
        // shows the new rewards.
        if (NumberOf(mail, "got_items") == 0 && ExchangeSpentTickets(call.player, rewards))
            call.player["_mails"].Change(srl)["rewards"] = std::move(rewards);
        mails.push_back(mail);
    }
    call.reply["mails"] = std::move(mails);
}
void ReadMail(Call& call) {
    json::object& mail = Mail(call);
    mail["read"] = 1;
    call.reply["mailSrl"] = mail["srl"];
}

void RequestItems(Call& call) {
    json::object& mail = Mail(call);
    if (IsOver(call.world, mail)) throw Refusal("", {{"expired", true}});
    if (NumberOf(mail, "got_items") != 0) throw Refusal("", {{"alreadyGotItems", true}});
    const JsonObject rewards = JsonObject(mail).Object("rewards");
    if (rewards.members().empty()) throw Refusal("", {{"noItems", true}});
    json::object got;
    GiveDrawn(call, rewards.members(), got, BoxSlots::Mail);
    // Marked after the goods are given, so if giving throws, the player can still ask again.
    // Taking the goods also counts as reading.
    SetAll(mail, {"read", "got_items"}, 1);
    call.reply["mailSrl"] = mail["srl"];
    call.reply["rewardSet"] = std::move(got);
}
void RemoveMail(Call& call) {
    const json::object& mail = Mail(call);
    // Copied before the removal, because "mail" refers to the record that is about to go.
    const auto srl = NumberOf(mail, "srl");
    call.player["_mails"].Remove(static_cast<std::uint64_t>(srl));
    call.reply["mailSrl"] = srl;
}

// The letter goes to the player of that name; the client's word for who has written it counts for nothing.
void SendLetter(Call& call) {
    const json::value told = call.arguments.Nested("mailData");
    const JsonObject letter(told);
    const std::string name = letter.Get("receiver_name", "");
    const std::string title = letter.Get("title", ""), message = letter.Get("message", "");
    Require(!title.empty() && title.size() <= 256 && !message.empty() && message.size() <= 2048,
            "Invalid params");
    // Comes before the search for the receiver, so letters to names that don't exist count as
    // well.
    call.world.RequireRate(call.player.uid, "letters", 10, 60);
    for (auto& [uid, holder] : call.world.holders()) {
        if (uid < World::firstPlayer || name.empty() || NationNameOf(holder) != name) continue;
        // People of the computer's guilds write letters, so they can be answered. They keep none.
        const json::object* const member = call.world.common()["guildMembers"].Find(uid);
        // Ends without a refusal, so to the sender the letter looks sent.
        if (member && member->contains("computer")) return;
        // The name of an account that was closed for good stays taken, but nobody reads its mail.
        const json::object* const auth = holder["auth"].Find(0);
        if (!auth || !auth->contains("auth_id")) continue;
        return SendMail(
            call.world, holder,
            {{"type", Normal}, {"sender_id", call.player.uid}, {"title", title}, {"message", message}});
    }
    throw Refusal("", {{"targetInvalid", true}});
}

// A story lets one of its people write a letter, once.
void SendMailByEvent(Call& call) {
    const int mailId = call.arguments.Get("mailId", 0);
    // "struct" is needed because the function Mail above hides the type of the same name.
    const struct Mail* const row = Rows<struct Mail>()[mailId];
    constexpr int giveMail = 330;
    Require(row && IsInScripts(call, giveMail, "mailId", mailId), "no such letter");
    ServerRecords& written = call.player["_letters"];  // outlasts the letters, which can be thrown away
    const auto key = static_cast<std::uint64_t>(mailId);
    Require(!call.player["_mails"].First("mail_id", mailId) && !written.Find(key), "written already");
    written.ChangeOrAdd(key);
    SendMail(call.world, call.player, mailId, EventCommand);
    // SendMail returns nothing, so the new letter is taken to be the last record. ForgetOldMail
    // leaves it there, as the limit concerns type Normal alone.
    const auto srl = std::prev(call.player["_mails"].end())->first;
    call.player["_mails"].Change(srl)["sender_id"] = call.arguments.Get("senderId", 0);
}

const Serves mails({{"/mail/checkNewMail", CheckNewMail},
                    {"/mail/getMails", GetMails},
                    {"/mail/readMail", ReadMail},
                    {"/mail/reuqestItemsFromMail", RequestItems},
                    {"/mail/removeMail", RemoveMail},
                    {"/mail/sendMail", SendLetter},
                    {"/mail/sendMailByEvent", SendMailByEvent}});

}  // namespace

// Removes expired letters, then the surplus over 100 letters of type Normal. Letters of other
// types stay until they expire, however many there are.
void ForgetOldMail(const World& world, Holder& receiver) {
    constexpr std::size_t mostOfPlayers = 100;
    ServerRecords& mails = receiver["_mails"];
    // Collected first and removed at the end, so the loop doesn't lose its place in the records.
    std::vector<std::uint64_t> gone;
    std::map<std::uint64_t, std::vector<std::uint64_t>> written;  // by each player
    std::size_t count = 0;
    for (const auto& [srl, mail] : mails)
        if (IsOver(world, mail)) {
            gone.push_back(srl);
        } else if (NumberOf(mail, "type") == Normal) {
            written[IdOf(mail, "sender_id")].push_back(srl);
            ++count;
        }
    // Of several who have written most, the one whose letter is the oldest makes way.
    const auto order = [](const auto& each) {
        const std::vector<std::uint64_t>& letters = each.second;
        // The complement turns the lowest number into the highest: of two senders with 3 letters
        // each, whose first are 7 and 9, the one with 7 compares greater and loses it.
        return std::pair(letters.size(), letters.empty() ? 0 : ~letters.front());
    };
    // With 60 letters from one player and 41 from another, the first of the 60 goes. One who
    // writes a lot thus pushes out their own letters before those of others.
    for (; count > mostOfPlayers; --count) {
        auto& most = std::ranges::max_element(written, {}, order)->second;
        gone.push_back(most.front());
        most.erase(most.begin());
    }
    for (const std::uint64_t srl : gone) mails.Remove(srl);
}

void SendMail(World& world, Holder& receiver, json::object mail) {
    constexpr double days = 7;
    SetAll(mail, {"read", "got_items"}, 0);
    mail["start_date"] = DateOf(world.Now());
    // A date set by the caller stays; otherwise the letter lasts 7 days.
    if (!mail.contains("expire_date")) mail["expire_date"] = DateOf(world.Now() + TimeSpan::FromDays(days));
    receiver["_mails"].Add(std::move(mail));
    ForgetOldMail(world, receiver);
}
void SendMail(World& world, Holder& receiver, int mailId, int type) {
    const struct Mail* const row = Rows<struct Mail>()[mailId];
    // An id without a row sends nothing and raises no error.
    if (!row) return;
    json::object mail{{"type", type}, {"mail_id", mailId}, {"title", row->title}, {"message", row->desc}};
    // Drawn when the letter is sent, so its contents are settled before the player opens it.
    mail["rewards"] = DrawReward(world, receiver, EnumData::RewardType{row->type0}, row->reward0);
    // In seconds: 86400 gives one day. With 0 no date is set here and the 7 days apply.
    if (row->expireTime > 0)
        mail["expire_date"] = DateOf(world.Now() + TimeSpan::FromSeconds(row->expireTime));
    SendMail(world, receiver, std::move(mail));
}

void SettleMail(World& world, Holder& player, bool isLord) {
    constexpr int welcome = 5700003, bonus = 5700002;
    SendMail(world, player, welcome, GM);
    if (!isLord) return;
    SendMail(world, player, bonus, CustomEvent);
    json::object other{{"type", Normal},
                       {"title", "함께 싸워 주셔서 고맙습니다"},
                       {"message", "지난 공방전에서 큰 힘이 되었습니다.\n다음에도 잘 부탁드립니다."}};
    const std::uint64_t guildId = GuildOf(world, player.uid);
    // Takes the first other member of the player's guild as the writer. Without a guild or another
    // member there is no "sender_id", and both letters below are left out.
    for (const auto& [uid, member] : world.common()["guildMembers"])
        if (uid != player.uid && guildId != 0 && GuildOf(world, uid) == guildId) {
            other["sender_id"] = uid;
            break;
        }
    if (other.contains("sender_id")) {
        // Passes a copy, since the same object is changed into the second letter afterwards.
        SendMail(world, player, other);
        other["type"] = FromGuild;
        other["title"] = "연합에서 보낸 선물";
        other["message"] = "이번 주 임무를 마친 분들께 드립니다.";
        other["rewards"] = {
            {"goods", json::array{{{"goodsType", ToInt(EnumData::GoodsType::Silver)}, {"amount", 5000}}}}};
        SendMail(world, player, std::move(other));
    }
    const auto& items = Rows<Item>();
    for (const Item& item : items)
        if (item.itemType == ToInt(EnumData::ItemType::TICKET_SPEC_TIER_ITEM)) {
            SendMail(
                world, player,
                {{"type", Refund},
                 {"title", "보물 선택권이 도착했습니다"},
                 {"message", "원하는 보물을 하나 고를 수 있습니다."},
                 {"rewards", {{"items", json::array{{{"itemID", item.id}, {"amount", 1}, {"exp", 0}}}}}}});
            break;
        }
}
