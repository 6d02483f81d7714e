/*
 * Reads the player's stored line-ups, sends requests to change, rename, equip or buy them, and
 * names the field they belong to. A deck holds just the srl of its unit group and of its
 * formation; deckUnits joins the two into heroes with places. Requests run as routines on
 * UserDataSet and end in a callback, after fetching the decks again where a line-up was changed or
 * bought. The Util functions derive a field id from the current battle scene and turn it into a
 * title, so both must agree on how the id is built.
 */
#include "player/contests/user_quick_battle_decks.h"

#include "battle/deck/battle_modes.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/battle_fields.h"
#include "data/tables/competitions.h"
#include "data/tables/thousand_battles.h"
#include "net/http_request.h"
#include "player/land/user_battle_fields.h"
#include "player/missions/raid_util.h"
#include "player/my_user_data.h"
#include "player/user_data.h"
#include "player/user_data_set.h"
#include "ui/popups/consuming_popups.h"

PLAYER_PART(UserBattleDeckFormations)
PLAYER_PART(UserQuickBattleDecks)

using EnumData::BattleMode;

namespace {

// The places as the server reads them: grouped by area, in the order in which the areas first appear.
json::array SerializeBattledeckFormation(const std::vector<UserQuickBattleDeckUnit>& deckUnits) {
    // Units in area 2 at places 1 and 4, then one in area 1 at place 3, become area 2 with [1, 4]
    // and area 1 with [3]. A map would sort the areas and lose that order.
    std::vector<std::pair<int, json::array>> areas;
    for (const UserQuickBattleDeckUnit& unit : deckUnits) {
        auto area = std::ranges::find(areas, unit.areaId, [](const auto& each) { return each.first; });
        // The insertion can move the vector's storage, so the iterator is taken anew from its
        // result.
        if (area == areas.end()) area = areas.insert(area, {unit.areaId, {}});
        area->second.push_back(unit.p);
    }
    json::array formation;
    for (auto& [areaId, places] : areas)
        formation.push_back(json::object{{"area_id", areaId}, {"p", places}});
    return formation;
}

engine::Routine UpdateDeck(std::uint64_t deckSrl, BattleMode mode, int fieldId,
                           std::vector<UserQuickBattleDeckUnit> deckUnits,
                           UserQuickBattleDecks::Done callback) {
    // Stays null in modes where heroes have no places, and is sent as such.
    json::value formation;
    if (mode == BattleMode::BattleFieldDefenseDeck || mode == BattleMode::GuildWar)
        formation = SerializeBattledeckFormation(deckUnits);
    Reply reply = co_await HttpRequest::SendAndWait(
        "/quickBattleDeck/update",
        {{"deckSrl", deckSrl}, {"unitGroup", deckUnits}, {"battleDeckFormation", formation}});
    // The decks are fetched only after a successful update, and reply is overwritten by the second
    // answer. So the callback gets true only if both requests worked; false can also mean that the
    // update was stored but the fetch failed.
    if (reply.success())
        reply = co_await HttpRequest::SendAndWait("/quickBattleDeck/get",
                                                  {{"battleType", ToInt(mode)}, {"fieldId", fieldId}});
    callback(reply.success());
}

// The name is taken by value because the routine goes on after its first wait, when a caller's
// string may be gone.
engine::Routine ChangeName(std::uint64_t deckSrl, std::string newName, UserQuickBattleDecks::Done callback) {
    const Reply reply = co_await HttpRequest::SendAndWait("/quickBattleDeck/changeName",
                                                          {{"deck_srl", deckSrl}, {"new_name", newName}});
    callback(reply.success());
}

// Only the deck's srl is sent, no list of treasures.
engine::Routine EquipTreasures(std::uint64_t deckSrl, UserQuickBattleDecks::Done callback) {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/quickBattleDeck/EquipTreasure", {{"deck_srl", deckSrl}});
    callback(reply.success());
}

// The steps depend on each other: the player agrees to the price, the server adds the deck, the
// decks are fetched, and only then can the new one be found by its srl.
engine::Routine Purchase(BattleMode mode, int fieldId, int price, UserQuickBattleDecks::Purchased callback) {
    // Both the title and the field id in it come from the current battle scene, not from mode and
    // fieldId.
    const LocalizedText title =
        Util::GetCurrentQuickBattleDeckTitle(Util::GetQuickBattleModeIdByBattleMode());
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "구매", .text = {"{0}칸을 구매합니다.", title.Build()}, .button = "구매"},
            {{EnumData::GoodsType::Gold, price}}))
        co_return;
    const Reply bought = co_await HttpRequest::SendAndWait(
        "/quickBattleDeck/purchase", {{"battleType", ToInt(mode)}, {"fieldId", fieldId}});
    if (!bought.success()) co_return callback(false, nullptr);
    // An answer without the srl gives 0, for which the lookup below is expected to find no deck.
    const auto newSrl = bought.packet().Get("newDeckSrl", std::uint64_t{0});
    const Reply decks = co_await HttpRequest::SendAndWait(
        "/quickBattleDeck/get", {{"battleType", ToInt(mode)}, {"fieldId", fieldId}});
    const auto& deck = (*Mine().userQuickBattleDecks)[newSrl];
    // The deck must also be among the fetched ones: if the request worked but the srl isn't found,
    // the callback gets false and null. The pointer is lent; the records go on owning the deck.
    callback(decks.success() && deck, decks.success() ? deck.get() : nullptr);
}

}  // namespace

void UserBattleDeckFormation::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("userId", userId);
    json.Read("field_id", fieldId);
    const json::value areas = json.Nested("info");
    // Checked before the old places are cleared, so a reply without a readable list keeps them.
    if (!areas.is_array()) return;
    areaId2PositionList.clear();
    std::unordered_set<int> known;
    for (const json::value& row : areas.get_array()) {
        const JsonObject area(row);
        const int areaId = area.Get("area_id", -1);
        // The first row of an area counts and later ones with the same id are skipped. Rows
        // without an id share -1, so at most one of them is read.
        if (!known.insert(areaId).second) continue;
        // Flattens the areas into one place per hero: area 2 with [1, 4] and area 1 with [3]
        // become (2, 1), (2, 4), (1, 3). deckUnits relies on this order.
        for (const int position : area.Get("p", std::vector<int>()))
            areaId2PositionList.push_back({areaId, position});
    }
}

std::shared_ptr<UserUnitGroup::UnitInfo> UserQuickBattleDeckUnit::DeepCopy() const {
    // The base class knows nothing of areaId and p, so the place needs a unit type of its own
    // here.
    if (TheBattle().isBattleFieldDefenseMode()) return std::make_shared<BattleFieldDefenseUnit>(p, *this);
    return UnitInfo::DeepCopy();
}

void UserQuickBattleDeck::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("nickname", nickname);
    json.Read("battle_type", battleType);
    json.Read("battlemap_id", battlemapId);
    json.Read("slot_num", slotNum);
    json.Read("unit_group_srl", unitGroupSrl);
    json.Read("formation_info_srl", formationInfoSrl);
}
// Heroes and places are matched by index alone, so the order of both lists matters. An unknown
// unit group gives an empty line-up, while a missing formation still gives all heroes.
std::vector<UserQuickBattleDeckUnit> UserQuickBattleDeck::deckUnits() const {
    std::vector<UserQuickBattleDeckUnit> units;
    const auto& group = (*Mine().unitGroups)[unitGroupSrl];
    const auto& formation = (*Mine().userBattleDeckFormations)[formationInfoSrl];
    if (!group) return units;
    for (const auto& unit : group->unitList) {
        // units.size() is the index of the hero being added. With 5 heroes and 3 places, the last
        // two get area 0 and position 0.
        const bool hasPlace = formation && units.size() < formation->areaId2PositionList.size();
        const auto place =
            hasPlace ? formation->areaId2PositionList[units.size()] : UserBattleDeckFormation::Place();
        units.emplace_back(place.areaId, place.position, *unit);
    }
    return units;
}

std::vector<UserQuickBattleDecks::Pointer> UserQuickBattleDecks::GetQuickBattleDeck(BattleMode mode,
                                                                                    int fieldId) const {
    return Where([&](const UserQuickBattleDeck& deck) {
        return deck.battleType == mode && deck.battlemapId == fieldId;
    });
}

int UserQuickBattleDecks::PriceOfNextDeck(BattleMode mode, int fieldId) const {
    // The number of decks owned for this mode and field is the factor: with 3 decks and a slot
    // cost of 100 the next one costs 300, and the first is free.
    return static_cast<int>(GetQuickBattleDeck(mode, fieldId).size()) *
           Util::GetCurrentQuickBattleDeckAddSlotCost();
}

const char* UserQuickBattleDecks::GetDefaultDeckName(BattleMode mode) {
    switch (mode) {
        case BattleMode::Instance:
        case BattleMode::AnnihilationWar:
        case BattleMode::ThousandBattle:
        case BattleMode::BattleField:
        case BattleMode::Raid:
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl:
        case BattleMode::WorldBoss:
        case BattleMode::InstanceExpeditionDeck:
            return "빠른 편성{0}";
        case BattleMode::BattleFieldDefenseDeck:
            return "빠른 방어{0}";
        // A mode that isn't listed has an empty default name, so a new mode with quick decks needs
        // a case here.
        default:
            return "";
    }
}

// ---- Requests

void UserQuickBattleDecks::RequestUpdateQuickBattleDeck(BattleMode mode, int fieldId, int slotNum,
                                                        std::vector<UserQuickBattleDeckUnit> deckUnits,
                                                        Done callback) const {
    const Pointer& deck = First([&](const UserQuickBattleDeck& each) {
        return each.battleType == mode && each.battlemapId == fieldId && each.slotNum == slotNum;
    });
    // The callback runs inside this call then, before any request is sent; callers must be ready
    // for that.
    if (!deck || deck->srl == 0) return callback(false);
    // Has to come before the units are moved into the routine, which sends them as they are then.
    for (UserQuickBattleDeckUnit& unit : deckUnits) unit.UpdateEquipment();
    UserDataSet::instance().StartRoutine(
        UpdateDeck(deck->srl, mode, fieldId, std::move(deckUnits), std::move(callback)));
}
void UserQuickBattleDecks::RequestChangeQuickBattleDeckName(std::uint64_t deckSrl, const std::string& newName,
                                                            Done callback) {
    UserDataSet::instance().StartRoutine(ChangeName(deckSrl, newName, std::move(callback)));
}
void UserQuickBattleDecks::RequestSetQuickBattleDeckTreasures(std::uint64_t deckSrl, Done callback) {
    UserDataSet::instance().StartRoutine(EquipTreasures(deckSrl, std::move(callback)));
}
void UserQuickBattleDecks::RequestPurchaseQuickBattleDeck(BattleMode mode, int fieldId,
                                                          Purchased callback) const {
    // The price is worked out now and used just for the payment popup; the purchase request itself
    // carries only mode and field.
    UserDataSet::instance().StartRoutine(
        Purchase(mode, fieldId, PriceOfNextDeck(mode, fieldId), std::move(callback)));
}

// ---- Fields of battle modes

int Util::GetQuickBattleModeIdByBattleMode(BattleMode mode) {
    const SceneDataPipe& scene = TheBattle();
    if (mode == BattleMode::None) mode = scene.battleMode();
    switch (mode) {
        case BattleMode::Instance:
            return ToInt(scene.autoInstanceProcessType);
        case BattleMode::Raid:
            return scene.raidSelectInfo.RaidType;
        case BattleMode::AnnihilationWar:
        case BattleMode::ThousandBattle:
        case BattleMode::BattleField:
        case BattleMode::BattleFieldDefenseDeck:
            // Without a battle ground the id is 0.
            return GetBattleGround(mode).value_or(0);
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl:
            // Keeps the decks of friendly battles apart from the others on the same map: map 12
            // gives 120, or 124 in a friendly battle. The title gets the map back by dividing by
            // 10, so both places must change together.
            return GetBattleGround(mode).value_or(0) * 10 + (runningMatch.isFriendlyBattle ? 4 : 0);
        case BattleMode::WorldBoss:
        case BattleMode::InstanceExpeditionDeck:
            // These modes have no choice of field, so all their decks share one id.
            return 1;
        default:
            return 0;
    }
}

// The id is read according to the scene's current mode, so it must be one made for that mode.
LocalizedText Util::GetCurrentQuickBattleDeckTitle(int fieldId) {
    const SceneDataPipe& scene = TheBattle();
    // A missing row gives an empty name, so the title keeps its fixed part.
    const auto nameOf = [](const auto* row, auto name) { return row ? row->*name : Text(); };
    switch (scene.battleMode()) {
        case BattleMode::Instance:
            return scene.isSequentialInstanceMode() ? "사건 위임" : "";
        case BattleMode::AnnihilationWar:
            return {"섬멸전 - {0}", nameOf(Rows<AnnihilationWar>()[fieldId], &AnnihilationWar::name)};
        case BattleMode::ThousandBattle: {
            const ThousandBattle* const stage = Rows<ThousandBattle>()[fieldId];
            // Stages are counted from 0 but shown from 1: stage 4 is shown as 5. An unknown id is
            // shown as 1.
            return {"천리행 - 제 {0}관문", stage ? stage->stage + 1 : 1};
        }
        case BattleMode::BattleField:
            return {"격전지 - {0}", nameOf(Rows<BattleField>()[fieldId], &BattleField::npcName)};
        case BattleMode::BattleFieldDefenseDeck: {
            // fieldId isn't used in this case; the field is the one of the current scene.
            const BattleField* const field = Rows<BattleField>()[GetQuickBattleModeIdByBattleMode()];
            return field ? LocalizedText("격전지 방어 - {0}", field->npcName) : LocalizedText();
        }
        case BattleMode::Raid:
            return {"사신전 - {0}", GetRaidBossNameByType(RaidType{fieldId})};
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl: {
            // Drops the last digit, which marks a friendly battle: 120 and 124 both lead to map
            // 12.
            const CompetitionMap* const map = Rows<CompetitionMap>()[fieldId / 10];
            const bool isBrawl = map && BattleMode{map->battleMode} == BattleMode::Competition_Brawl;
            // Brawl maps are titled by their displayMode, other maps by their name.
            return {runningMatch.isFriendlyBattle ? "친선전 - {0}" : "경쟁전 - {0}",
                    nameOf(map, isBrawl ? &CompetitionMap::displayMode : &CompetitionMap::name)};
        }
        case BattleMode::WorldBoss:
            return "Pelbow의 시련";
        case BattleMode::InstanceExpeditionDeck:
            return "사건 원정";
        default:
            return {};
    }
}

std::string_view Util::GetQuickBattleDeckConfirmPopupCenterText(BattleMode mode) {
    // Using a defence deck changes the defending troops and their treasures, so this mode alone
    // asks.
    return mode == BattleMode::BattleFieldDefenseDeck
               ? "빠른 방어를 사용하시겠습니까?\n(방어 부대 및 보물 정보가 변경됩니다.)"
               : "";
}
