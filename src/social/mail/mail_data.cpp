/*
 * Reads letters from the server's JSON, writes new ones for sending, and derives what is shown of
 * them. Read and Serialize aren't mirror images: the receiver's id comes in as user_id and goes
 * out as receiver_id, and receiverName is only written.
 */
#include "social/mail/mail_data.h"

#include "core/game_time.h"
#include "core/texts/localization.h"
#include "engine/drawing/text.h"
#include "net/server_time.h"

// Dates that can't be read never make a letter unreadable.
static DateTime ReadDate(const JsonObject& json, std::string_view member, DateTime ifUnreadable) {
    const std::string text = json.Get(member, "");
    // An empty or zero date means that none is set, so ifUnreadable doesn't apply to it.
    if (text.empty() || text == "0000-00-00 00:00:00") return DateTime::MinValue;
    return Util::ReadDate(text).value_or(ifUnreadable);
}

void MailData::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("mail_id", mailId);
    json.Read("sender_id", senderId);
    json.Read("user_id", receiverId);
    json.Read("title", title);
    json.Read("message", message);
    json.Read("type", type);
    time = ReadDate(json, "start_date", ServerTime::Now());
    expireTime = ReadDate(json, "expire_date", DateTime::MinValue);
    didRead = json.Get("read", 0) == 1;
    didGotItem = json.Get("got_items", 0) == 1;
    rewards = RewardInfo::Deserialize(json.Object("rewards"));
}

void MailData::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("sender_id", senderId);
    writer.Write("receiver_name", receiverName);
    writer.Write("receiver_id", receiverId);
    writer.Write("title", title);
    writer.Write("message", message);
    writer.Write("type", std::to_string(ToInt(type)));
    writer.EndObject();
}

std::string MailData::sendTime() const { return time.ToLocalTime().ToString("yyyy/MM/dd HH:mm"); }
TimeSpan MailData::leftTime() const {
    // A letter from noon on 1 March without an expiry date ends at noon on 8 March. A day later
    // this gives minus one day, and isExpired tests for that sign.
    const DateTime end = expireTime != DateTime::MinValue ? expireTime : time + TimeSpan::FromDays(7);
    return end - ServerTime::Now();
}

std::string MailData::shownTitle() const {
    return isFromPlayer() ? text::AsWritten(title) : Localization::Get(title);
}
std::string MailData::shownMessage() const {
    return isFromPlayer() ? text::AsWritten(message) : Localization::Get(message);
}

bool ComesBefore(const MailData& one, const MailData& other) {
    // Goes by didGotItem, not by whether there are rewards. Equal letters answer false both ways,
    // as sorting requires.
    return one.didGotItem != other.didGotItem ? !one.didGotItem : one.time > other.time;
}
