// A player's arrangements of treasures: sockets with crafted passives, and quick slots, which put on three
// treasures at once.
#pragma once

#include "core/enums/items.h"
#include "player/records.h"

namespace engine {
class Component;
}
class UserUnit;

struct UserTreasureSocket {
    std::uint64_t srl = 0, uid = 0;
    int socketId = 0;
    std::uint64_t itemSrl = 0;  // the treasure with the socket
    // CraftTreasurePassives ids; prevPassiveId is from before the last change
    int passiveId = 0, prevPassiveId = 0;
    std::array<int, 5> suggestedPassiveIDs{};  // passives of which the player may choose one

    void Read(const JsonObject& json);
};

class UserTreasureSockets : public Records<UserTreasureSocket> {
public:
    UserTreasureSockets() : Records("treasureSockets") {}
    void Deserialize(const JsonObject& myData);

    const Pointer& GetSocketByItemSrl(std::uint64_t itemSrl) const;
    // The sockets of treasures that heroes wear in a real-time match, if the treasure was made for its
    // wearer.
    template <class BattleUnits>
    std::vector<Pointer> GetSocketsInMultiplay(const BattleUnits& battleUnits) const {
        std::vector<Pointer> sockets;
        for (const auto& unit : battleUnits)
            for (const auto& treasure : unit.treasures)
                if (const Pointer& socket = GetSocketByItemSrl(treasure.srl);
                    socket && IsMadeFor(treasure.id, unit.unitId))
                    sockets.push_back(socket);
        return sockets;
    }

private:
    static bool IsMadeFor(int itemId, int unitId);
    std::unordered_map<std::uint64_t, Pointer> m_itemSrl2Socket;
};

// A set of treasures for the heroes of one class.
struct UserTreasureQuickSlot {
    std::uint64_t srl = 0, uid = 0;
    int jobType = 0, deckId = 0;  // JobTypes id, and the set's number for that class
    std::string name;             // given by the player
    std::uint64_t weapon = 0, armor = 0, kit = 0;

    static constexpr const char* emptyNotice = "빈 칸이므로 착용 중인 보물을 모두 해제했습니다.";

    void Read(const JsonObject& json);
    std::uint64_t GetEquippedItemSrl(EnumData::ItemSlotType itemSlotType) const;
    bool IsEquippedItem(std::uint64_t itemSrl) const;
    // Has the server put the set's treasures on the hero. The callback runs only on success.
    void EquipToUnit(engine::Component& caller, const UserUnit& userUnit,
                     engine::Callback<void()> callback) const;
};

class UserTreasureQuickSlots : public Records<UserTreasureQuickSlot> {
public:
    UserTreasureQuickSlots() : Records("treasureQuickSlots") {}

    const Pointer& GetQuickSlot(int jobType, int deckId) const;
    std::vector<Pointer> GetQuickSlots(int jobType) const;
    std::vector<Pointer> GetQuickSlotsByItem(std::uint64_t itemSrl) const;
};
