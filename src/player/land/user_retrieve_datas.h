// Goods, items and runes that the player got by mistake and still has to give back.
#pragma once

#include "player/records.h"

struct UserRetrieveData {
    struct Owed {
        int id = 0;  // an EnumData::GoodsType, Items id or Runes id
        int amount = 0;
        void Read(const JsonObject& json) {
            json.Read("id", id);
            json.Read("amount", amount);
        }
    };
    std::uint64_t srl = 0, userId = 0;
    std::vector<Owed> goods, items, runes;

    void Read(const JsonObject& json);
};

class UserRetrieveDatas : public Records<UserRetrieveData> {
public:
    UserRetrieveDatas() : Records("retrieveDatas") {}
    void Deserialize(const JsonObject& myData);

    std::string alertMsg;  // tells what the last change has taken back; the screen that shows it clears it
    bool HaveRetrieveItem(int itemId) const;  // the player still owes some of the item
};
