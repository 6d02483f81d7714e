// The heroes whom members of a guild send into a siege: up to three decks that defend its facilities, heroes
// set aside for attacks, and some who are lent to the guild.
#pragma once

#include <ranges>

#include "core/enums/guild.h"
#include "player/land/user_battle_fields.h"

class GuildSiegeWarDefenceDeck : public UserUnitGroup {
public:
    // The place of a hero or an object on a facility's map: a slot that the map's script has declared, one of
    // the slot's rectangles, and a place in it, counted along the rows.
    struct IDefenceInfo {
        static constexpr int SLOT_DIGIT = 1000, COORDIDX_DIGIT = 100;

        int arrange = -1;  // slot, rectangle and place in one number; -1: not placed yet
        bool validArrange() const { return arrange >= 0; }
        int slot() const { return arrange / SLOT_DIGIT; }
        int coordIdx() const { return arrange % SLOT_DIGIT / COORDIDX_DIGIT; }
        int coordPos() const { return arrange % COORDIDX_DIGIT; }
        // A place whose numbers are too large for `arrange` counts as not placed, rather than as another
        // place.
        void SetArrange(int slot, int coordIdx, int coordPos);
    };
    struct DefenceUnitInfo : BattleFieldDefenseUnit, IDefenceInfo {
        DefenceUnitInfo() { pos = -1; }
        DefenceUnitInfo(int pos, const UnitInfo& unit) : BattleFieldDefenseUnit(pos, unit) {}

        // GuildSiegeObjectByLVs and GuildSiegeNPCEquipSettings ids of the computer's heroes.
        int unitDataId = 0, equipDataId = 0;
        int hp = -1;  // hit points that are left; -1: all, 0: fallen
        bool isFallen() const { return hp == 0; }

        void Read(const JsonObject& json) override;
    };
    struct DefenceObstacleInfo : IDefenceInfo {
        EnumData::GuildSiegeObjectType unitType = EnumData::GuildSiegeObjectType::Tower;
        int subType = 0;  // the variant, among those that the facility offers of the type
        int pos = -1;     // the place in the battle

        void Read(const JsonObject& json);
    };
    // The owner of a deck and its slot; requests also name placed members so.
    struct UserInfo {
        std::uint64_t userId = 0;
        int slot = 0;  // number of the owner's deck, from 1
        void Read(const JsonObject& json);
        void Serialize(JsonWriter& writer) const;
    };

    void Read(const JsonObject& json) override;

    UserInfo userInfo;
    std::uint64_t guildId = 0;
    int facilityId = 0;  // GuildSiegeTownFacilities id of the facility for which the deck is arranged
    int averageLv = 0;
    std::uint64_t lockUser = 0;  // the player who attacks the deck
    DateTime lockDate, reconDate;
    std::vector<std::shared_ptr<DefenceObstacleInfo>> obstacleList;

    bool isLocked() const;  // a player attacks the deck now
    bool recon() const;     // the deck was scouted in this war
    bool isFallen() const;  // all heroes have fallen, or there are none

    auto units() const {
        return unitList | std::views::transform([](const std::shared_ptr<UnitInfo>& unit) {
                   return std::static_pointer_cast<DefenceUnitInfo>(unit);
               });
    }

private:
    std::shared_ptr<UnitInfo> GenerateUnitInfo() const override {
        return std::make_shared<DefenceUnitInfo>();
    }
};

// A member's defence decks, by their slots.
class GuildSiegeWarDefenceDecks {
public:
    void Read(const JsonObject& json);  // from an object with "defence_decks"
    void DeserializeOne(const JsonObject& deck);
    engine::Event<> deserializeCallback;

    GuildSiegeWarDefenceDeck* operator[](int slot) const;  // none for an empty slot
    int Count() const { return static_cast<int>(slot2Deck.size()); }
    // Whether the hero defends in another deck than the edited one: each can defend in one only.
    bool IsDefenceGroup(int unitId, int editingSlot) const;

    Dictionary<int, std::shared_ptr<GuildSiegeWarDefenceDeck>> slot2Deck;
};

// The heroes whom a member has chosen to attack with; each can attack once.
class GuildSiegeWarAttackDeck {
public:
    CLASS_ENUM(UsedType, Loaded, UsedToFacility, UsedToFortress, Support, Supported)
    struct UnitInfo {
        int unitId = 0;
        UsedType usedType = UsedType::Loaded;
    };

    void Read(const JsonObject& json);

    std::uint64_t srl = 0, userId = 0, guildId = 0;
    DateTime updDate, regDate;
    std::vector<UnitInfo> unitInfos;

    bool HasUnit(int unitId) const;
    std::vector<UserUnits::Pointer> GetUserUnits() const;  // the player's heroes who can still attack
    bool expired() const;                                  // the deck was chosen for an earlier season
    bool isNeedSetting() const { return unitInfos.empty() || expired(); }
};

class GuildSiegeWarSupportDeck : public UserUnitGroup {
public:
    void Read(const JsonObject& json) override;
    std::uint64_t userId = 0, guildId = 0;
};
