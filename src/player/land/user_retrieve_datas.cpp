/*
 * Keeps what the player still has to give back and writes a notice of what a reply has just taken.
 * Deserialize merges the records first and goes on only if Merge returns true. The notice comes
 * from another part of the reply, "needRetrieveDatas", and is stored before the callback is
 * raised, so that listeners find it ready.
 */
#include "player/land/user_retrieve_datas.h"

#include "core/texts/localized_text.h"
#include "data/tables/items.h"
#include "data/tables/runes.h"
#include "player/goods/goods.h"
#include "player/goods/rune_util.h"
#include "player/user_data.h"

PLAYER_PART(UserRetrieveDatas)

namespace {

// A line for each thing that was taken back by this reply.
std::string NoticeOf(const JsonObject& retrieved) {
    std::string notice;
    // nameOf gets the row's id and its passive, which only runes use.
    const auto tell = [&](const char* kind, const auto& nameOf) {
        for (const json::value& row : retrieved.Array(kind)) {
            const JsonObject json(row);
            if (!notice.empty()) notice += '\n';
            // The amount is what is still owed and the delta what was taken: 5 and 3 end the line
            // with "5(-3)".
            notice += LocalizedText("남은 오지급 {0} : {1}(-{2})",
                                    nameOf(json.Get("id", 0), json.Get("passive", 0)), json.Get("amount", 0),
                                    json.Get("delta", 0))
                          .Build();
        }
    };
    tell("goods",
         [](int type, int) { return Util::GetGoodsTypeName(static_cast<EnumData::GoodsType>(type)); });
    tell("items", [&](int id, int) { return Rows<Item>()[id] ? Rows<Item>()[id]->name : Text(); });
    tell("runes", [&](int id, int passiveId) {
        const Rune* const rune = Rows<Rune>()[id];
        const RunePassive* const passive = Rows<RunePassive>()[passiveId];
        return RuneUtil::GetRuneNameWithPrefix(rune ? rune->name : Text(), passive ? passive->name : Text());
    });
    return notice;
}

}  // namespace

void UserRetrieveData::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    // Without json_data the three lists stay as they are; with it, a kind that is missing becomes
    // empty.
    if (!json.Find("json_data")) return;
    const JsonObject owed = json.Object("json_data");
    goods = owed.Get("goods", std::vector<Owed>());
    items = owed.Get("items", std::vector<Owed>());
    runes = owed.Get("runes", std::vector<Owed>());
}

void UserRetrieveDatas::Deserialize(const JsonObject& myData) {
    if (!Merge(myData)) return;
    // This replaces a notice that no screen has shown yet.
    alertMsg = NoticeOf(myData.Object("needRetrieveDatas"));
    deserializeCallback.Raise();
}
bool UserRetrieveDatas::HaveRetrieveItem(int itemId) const {
    return Any([=](const UserRetrieveData& data) {
        return std::ranges::count(data.items, itemId, &UserRetrieveData::Owed::id) > 0;
    });
}
