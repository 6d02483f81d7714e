#include "guild/siege/guild_siege_war_decks.h"

#include "core/client_const.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "net/server_time.h"
#include "player/my_user_data.h"

using Deck = GuildSiegeWarDefenceDeck;

// ---- A deck that defends

void Deck::IDefenceInfo::SetArrange(int slot, int coordIdx, int coordPos) {
    constexpr int rectangles = SLOT_DIGIT / COORDIDX_DIGIT;
    const bool hasNumber =
        slot >= 0 && coordIdx >= 0 && coordIdx < rectangles && coordPos >= 0 && coordPos < COORDIDX_DIGIT;
    arrange = hasNumber ? slot * SLOT_DIGIT + coordIdx * COORDIDX_DIGIT + coordPos : -1;
}

// In sieges "h" tells the hit points, unlike in other groups.
void Deck::DefenceUnitInfo::Read(const JsonObject& json) {
    unitId = json.Get("u", 0);
    weaponTreasure = json.Get("w", std::uint64_t{0});
    armorTreasure = json.Get("a", std::uint64_t{0});
    kitTreasure = json.Get("k", std::uint64_t{0});
    skinItemId = json.Get("s", 0);
    idx = json.Get("idx", 0);
    pos = json.Get("p", -1);
    arrange = json.Get("r", -1);
    hp = json.Get("h", -1);
    unitDataId = json.Get("d", 0);
    equipDataId = json.Get("e", 0);
}

void Deck::DefenceObstacleInfo::Read(const JsonObject& json) {
    unitType = json.Get("u", EnumData::GuildSiegeObjectType::Tower);
    subType = json.Get("s", 0);
    arrange = json.Get("r", -1);
    pos = json.Get("p", -1);
}

void Deck::UserInfo::Read(const JsonObject& json) {
    userId = json.Get("user_id", std::uint64_t{0});
    slot = json.Get("slot", 0);
}
void Deck::UserInfo::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("user_id", userId);
    writer.Write("slot", slot);
    writer.EndObject();
}

void Deck::Read(const JsonObject& json) {
    userInfo.Read(json);
    UserUnitGroup::Read(json);
    json.Read("guild_id", guildId);
    json.Read("facility_id", facilityId);
    json.Read("average_unit_lv", averageLv);
    json.Read("recon_date", reconDate);
    json.Read("lock_user", lockUser);
    json.Read("lock_date", lockDate);
    const json::value obstacles = json.Nested("obstacles");
    if (!obstacles.is_array()) return;
    obstacleList.clear();
    for (const json::value& obstacle : obstacles.get_array()) {
        if (obstacle.is_null()) continue;
        obstacleList.push_back(std::make_shared<DefenceObstacleInfo>());
        if (obstacle.is_object()) obstacleList.back()->Read(obstacle);
    }
}

bool Deck::isLocked() const {
    return lockUser != 0 &&
           lockDate + TimeSpan::FromMinutes(ClientConst::GuildSiegeWarBattleExpireTime) > ServerTime::Now();
}
bool Deck::recon() const { return reconDate >= SiegeWar().GetWarBegin(); }
bool Deck::isFallen() const {
    return std::ranges::all_of(units(), [](const auto& unit) { return unit->isFallen(); });
}

// ---- A member's decks

void GuildSiegeWarDefenceDecks::Read(const JsonObject& json) {
    for (const json::value& deck : json.Array("defence_decks"))
        if (deck.is_object()) DeserializeOne(deck);
    deserializeCallback.Raise();
}
void GuildSiegeWarDefenceDecks::DeserializeOne(const JsonObject& deck) {
    const int slot = deck.Get("slot", -1);
    if (slot < 0) return;
    auto& known = slot2Deck[slot];
    if (!known) known = std::make_shared<GuildSiegeWarDefenceDeck>();
    known->Read(deck);
}
GuildSiegeWarDefenceDeck* GuildSiegeWarDefenceDecks::operator[](int slot) const {
    const auto* const deck = slot2Deck.Find(slot);
    return deck ? deck->get() : nullptr;
}
bool GuildSiegeWarDefenceDecks::IsDefenceGroup(int unitId, int editingSlot) const {
    for (const auto& [slot, deck] : slot2Deck)
        if (slot != editingSlot && deck->HasUnit(unitId)) return true;
    return false;
}

// ---- Decks for attacks, and lent heroes

void GuildSiegeWarAttackDeck::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("guild_id", guildId);
    json.Read("upd_date", updDate);
    json.Read("reg_date", regDate);
    if (const json::value units = json.Nested("unit_list"); units.is_array()) {
        unitInfos.clear();
        for (const JsonObject unit : units.get_array())
            unitInfos.push_back({unit.Get("u", 0), unit.Get("t", UsedType::Loaded)});
    }
    // Heroes who fought in the war before are fresh for this one.
    const GuildSiegeWarManager& war = SiegeWar();
    if (war.isAttackSequence() && updDate < war.GetWarBegin())
        for (UnitInfo& unit : unitInfos) unit.usedType = UsedType::Loaded;
}
bool GuildSiegeWarAttackDeck::HasUnit(int unitId) const {
    return std::ranges::count(unitInfos, unitId, &UnitInfo::unitId) > 0;
}
std::vector<UserUnits::Pointer> GuildSiegeWarAttackDeck::GetUserUnits() const {
    std::vector<UserUnits::Pointer> units;
    for (const UnitInfo& info : unitInfos)
        if (const auto& unit = Mine().units->GetUserUnitFromID(info.unitId);
            unit && info.usedType == UsedType::Loaded)
            units.push_back(unit);
    return units;
}
bool GuildSiegeWarAttackDeck::expired() const { return updDate < SiegeWar().begin(); }

void GuildSiegeWarSupportDeck::Read(const JsonObject& json) {
    UserUnitGroup::Read(json);
    json.Read("user_id", userId);
    json.Read("guild_id", guildId);
}
