/*
 * Leads the player from the world map into sieges, friendly fights, castles, battle fields and
 * instances, and sorts the list of castles. A siege passes BeginSiege, asks the server for an
 * opponent in a routine started by Search, stores the answer through TakeMatchUp, and ends in the
 * Recon scene or in the deck on the map. The steps share controlTownId and the coming battle in
 * TheBattle, which outlast the change of scene. Since both can change while a request is under
 * way, OpenReconOf compares them with its own choice before it goes on.
 */
#include "world/map/world_map_control_flow.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/localization.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_fields.h"
#include "data/tables/towns.h"
#include "net/http_request.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_data_util.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "pvp/battlefield/battle_field_controller.h"
#include "ui/popups/panel_popup_center_text.h"
#include "world/map/world_map_controller.h"

COMPONENT(WorldMapControlFlow)

using EnumData::BattleMode;

namespace {

void Refuse(const LocalizedText& text, float duration) {
    PanelPopupCenterText::Show(text, duration, PanelPopupCenterText::Color::red);
}

// The battle map is prepared with initial units: the player looks at it before picking any. Answers what was
// prepared before.
ComingBattle PrepareMap(BattleMode mode, int battleMap) {
    ComingBattle former = TheBattle().Prepare({.mode = mode, .battlemapID = battleMap});
    TheBattle().PickInitialUnits(false, false);
    return former;
}

}  // namespace

std::shared_ptr<UserTown> ActingTown() { return (*Mine().towns)[ActingTownId()]; }
std::shared_ptr<UserTown> DefendedTown() {
    if (TheBattle().isDefenseDeckMode()) return ActingTown();
    return TheBattle().IsInMode({BattleMode::Siege, BattleMode::Sham}) ? TheBattle().opponentTown : nullptr;
}

void WorldMapControlFlow::ChangeScene(std::string_view sceneName, bool autoDestroy, bool showLoadingScene) {
    ZorvikLoadIndicator::instance().LoadScene(sceneName, autoDestroy, showLoadingScene);
}

// ---- Other players' towns

void WorldMapControlFlow::Search(engine::Routine search) {
    ZorvikLoadIndicator::instance().StartInScene(std::move(search));
}

bool WorldMapControlFlow::CanStillFightToday() {
    if (Mine().CheckMultiBattleCount()) return true;
    Refuse({"공성전 전투는 1일 최대 {0}회 까지만 출진 가능합니다. (매일 자정 초기화)",
            UserOptions::instance().multiBattleTryLimit},
           2);
    return false;
}

// The town, or null when it can't be attacked now.
std::shared_ptr<UserTown> WorldMapControlFlow::BeginSiege(int townId, std::string_view refusal,
                                                          float duration) {
    const auto town = (*Mine().towns)[townId];
    // An unknown town or one of the player's own ends here without a message.
    if (!town || town->IsOwnTerritory()) return nullptr;
    if (!Mine().towns->IsBorder(town->id)) {
        Refuse({refusal, town->townInfo->name}, duration);
        return nullptr;
    }
    // The daily limit is tested last, so a town that isn't on the border brings up only the
    // message about the border.
    return CanStillFightToday() ? town : nullptr;
}

void WorldMapControlFlow::ReconTown(int townId) {
    const auto town = BeginSiege(townId != 0 ? townId : controlTownId,
                                 "{0}을(를) 정찰하기 위해서는 근방의 지역을 점령해야 합니다.", 2);
    if (!town) return;
    // An opponent who is already matched and hasn't expired is asked for again by id; otherwise
    // the server picks one. With owner 0 there is nobody to ask for, so FindOpponent is used.
    const bool isMatched = town->owner() != 0 && !town->IsMatchingExpired();
    Search(isMatched ? GetOpponent(town->id, town->owner())
                     : FindOpponent(town->id, false, &WorldMapControlFlow::ReconTownCallback));
}

void WorldMapControlFlow::AttackTown() {
    if (BeginSiege(controlTownId, "{0}을(를) 공격하기 위해서는 근방의 지역을 점령해야 합니다.", 2))
        Search(FindOpponent(controlTownId, false, &WorldMapControlFlow::AttackTownCallback));
}

void WorldMapControlFlow::Reclaim(int townId, std::uint64_t attackerId) {
    if (BeginSiege(townId, "인접하지 않은 지역은 정찰할 수 없습니다. 인접한 도시를 먼저 점령해주세요.", 1))
        Search(GetOpponent(townId, attackerId));
}

void WorldMapControlFlow::ReconTownOnShamBattle(int townId) {
    const auto town = (*Mine().towns)[townId != 0 ? townId : controlTownId];
    if (town && town->IsOwnCastle()) Search(FindShamOpponent(town->id));
}

void WorldMapControlFlow::RenewOppenentUserReconTown() {
    const BattleMode mode = TheBattle().battleMode();
    // The mode is tested first, so that the message about the daily limit can't appear in a
    // friendly fight.
    if (mode == BattleMode::Siege && CanStillFightToday())
        Search(FindOpponent(controlTownId, true, &WorldMapControlFlow::ReconTownCallback));
    if (mode == BattleMode::Sham) Search(FindShamOpponent(controlTownId));
}

// The id of the town whose opponent the reply tells; 0 when the server has refused.
int WorldMapControlFlow::TakeMatchUp(const Reply& reply) {
    if (!reply.success()) return 0;
    const JsonObject told = reply.packet().Object("myData").Object("matchUp");
    // The records take the match-up before OnRefreshTown is raised, so listeners such as
    // WorldMapController already find the new state.
    Mine().towns->DeserializeMatchUp(told);
    MatchUp matchUp;
    matchUp.Read(told);
    if (matchUp.townStatus == EnumData::townStatusType::fallen) OnRefreshTown.Raise();
    return matchUp.townId;
}

engine::Routine WorldMapControlFlow::FindOpponent(int townId, bool renew, Step next) {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/strategy/findOpponent", {{"townId", townId}, {"renew", renew}});
    if (TakeMatchUp(reply) == 0) co_return;
    if (const auto town = (*Mine().towns)[townId]) co_await (this->*next)(town);
}

engine::Routine WorldMapControlFlow::GetOpponent(int townId, std::uint64_t targetUserId) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/strategy/getOpponent", {{"townId", townId}, {"targetUserId", targetUserId}});
    if (TakeMatchUp(reply) == 0) co_return;
    const auto town = (*Mine().towns)[townId];
    if (!town) co_return;
    // A castle is looked at in its own scene first, while a town without one goes straight to the
    // deck.
    co_await (town->isCastle() ? ReconTownCallback(town) : AttackTownCallback(town));
}

engine::Routine WorldMapControlFlow::FindShamOpponent(int townId) {
    const auto town = (*Mine().towns)[townId];
    if (!town) co_return;
    // The opponent found last goes along with the request and is replaced by the new one below, so
    // each search names the one before.
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/strategy/findShamBattleOpponent", {{"townId", town->id}, {"prevOpponent", town->shamOpponentId}});
    if (!reply.success()) co_return;
    MatchUp matchUp;
    matchUp.Read(reply.packet().Object("myData").Object("matchUp"));
    town->shamOpponentId = matchUp.opponentId;
    if (matchUp.townStatus == EnumData::townStatusType::fallen) OnRefreshTown.Raise();
    // The id is passed by itself, because ReconTownCallback would take the town's owner, who is
    // not the opponent in a friendly fight.
    co_await OpenReconOf(town, BattleMode::Sham, matchUp.opponentId);
}

static bool IsSomebodyElse(std::uint64_t uid) { return uid != 0 && uid != Mine().info->uid; }

engine::Routine WorldMapControlFlow::ReconTownCallback(std::shared_ptr<UserTown> town) {
    if (IsSomebodyElse(town->owner())) co_await OpenReconOf(town, BattleMode::Siege, town->owner());
}
// Without the opponent's data the player goes on with the town and the battle of before.
engine::Routine WorldMapControlFlow::OpenReconOf(std::shared_ptr<UserTown> town, BattleMode mode,
                                                 std::uint64_t opponentId) {
    // Town and battle are set before the wait, with the former ones kept for the way back: going
    // from town 5 to 8, a failed request puts 5 back.
    const int formerTown = std::exchange(controlTownId, town->id);
    const ComingBattle former = PrepareMap(mode, town->townInfo->battleMap);
    const bool isFound = co_await UserDataUtil::RequestOpponentUserData(opponentId);
    // If the player has chosen another town or mode during the wait, nothing may be opened or put
    // back, or the later choice would be lost.
    const bool isStillWanted = controlTownId == town->id && TheBattle().battleMode() == mode;
    if (!isStillWanted) co_return;
    if (isFound) {
        ChangeScene("Recon", false);
    } else {
        controlTownId = formerTown;
        TheBattle().Prepare(former);
    }
}

// The deck opens on the world map, where towns without a castle are attacked.
engine::Routine WorldMapControlFlow::AttackTownCallback(std::shared_ptr<UserTown> town) {
    // The reference is tested both before and after the wait, as the player can leave the map
    // while the opponent's data are loading.
    const engine::Ref map = WorldMapController::instance();
    if (!IsSomebodyElse(town->owner()) || !map) co_return;
    const int formerTown = std::exchange(controlTownId, town->id);
    const bool isFound = co_await UserDataUtil::RequestOpponentUserData(town->owner());
    // The former town comes back only if no other has been chosen since.
    if (!isFound && controlTownId == town->id) controlTownId = formerTown;
    if (!isFound || !map) co_return;
    if (BattleDeck::Begin({.mode = BattleMode::Siege, .battlemapID = town->townInfo->battleMap}))
        map->ShowBattleDeckUI(true, false);
}

// ---- The player's own towns

void WorldMapControlFlow::ManageTown(std::optional<int> townId) {
    // Left empty, the id means the acting town; ReconTown uses 0 for that instead.
    const auto town = (*Mine().towns)[townId.value_or(controlTownId)];
    if (!town || !town->IsOwnCastle()) return;
    controlTownId = town->id;
    // Town and mode are set before the scene changes: while a defence is arranged, DefendedTown
    // answers the acting town, which is then this castle.
    TheBattle().SetBattleMode(BattleMode::DefenseDeck);
    ChangeScene("Town");
}

// ---- Battle fields and instances

void WorldMapControlFlow::ReconBattleField(EnumData::BattleFieldSearchType searchType) {
    if (Rows<BattleField>()[controlBattleFieldId])
        BattleFieldController::instance().RequestAddWaitUser(searchType);
}

void WorldMapControlFlow::DefenseDeckBattleField() {
    const BattleField* const field = Rows<BattleField>()[controlBattleFieldId];
    if (!field) return;
    PrepareMap(BattleMode::BattleFieldDefenseDeck, field->battleMap);
    BattleFieldController::instance().ArrangeDefence();
}

void WorldMapControlFlow::GoToInstance(int instanceId) {
    TheBattle().lastInstanceInfo.SetLimitedMode(instanceId);
    ChangeScene("Instance", false);
}

// ---- Lists of towns

namespace {

// The filling of all stores of a town together; 0 for a town without stores.
float FillingOf(const UserTown& town) {
    float filling = 0;
    // The parts are added, not averaged: 50 of 100 silver and 30 of 40 food make 0.5 + 0.75 =
    // 1.25. A store with room for 0 is skipped, which also avoids dividing by zero.
    for (const auto type : {EnumData::GoodsType::Silver, EnumData::GoodsType::Food})
        if (const int most = town.GetTownStorageMax(type); most > 0)
            filling += static_cast<float>(town.GetHarvestAmount(type)) / static_cast<float>(most);
    return filling;
}

// Each town's key is asked for only once: amounts go on growing while the list is sorted.
template <class KeyOf, class Less = std::less<>>
void SortBy(std::vector<std::shared_ptr<UserTown>>& towns, KeyOf keyOf, Less less = {}) {
    // The key's type is only deduced here, without calling keyOf, so an empty list doesn't have
    // its first element read.
    std::vector<std::pair<decltype(keyOf(*towns[0])), std::shared_ptr<UserTown>>> keyed;
    // The pointers move into keyed and leave null behind in towns until the transform below puts
    // them back in their new order.
    for (auto& town : towns) keyed.emplace_back(keyOf(*town), std::move(town));
    std::ranges::stable_sort(
        keyed, less, [](const auto& each) -> const auto& { return each.first; });
    std::ranges::transform(keyed, towns.begin(), [](auto& each) { return std::move(each.second); });
}

}  // namespace

std::vector<std::shared_ptr<UserTown>> WorldMapControlFlow::GetSortedTownList(sortType order,
                                                                              bool isDescending) {
    auto towns = Mine().towns->Where(&UserTown::IsOwnCastle);
    const auto byText = [](const std::string& a, const std::string& b) {
        return Localization::CompareTexts(a, b) < 0;
    };
    switch (order) {
        case sortType::regionName:
            SortBy(towns, std::mem_fn(&UserTown::localizedRegionName), byText);
            break;
        case sortType::townName:
            SortBy(towns, std::mem_fn(&UserTown::localizedTownName), byText);
            break;
        case sortType::status:
            SortBy(towns, FillingOf);
            break;
        case sortType::mayor:
            SortBy(
                towns,
                [](const UserTown& town) {
                    // A town without a mayor still needs a key, and gets the empty text.
                    const auto mayor = town.mayerUnit();
                    return mayor ? mayor->localizedName() : std::string();
                },
                byText);
            break;
        case sortType::popularity:
            SortBy(towns, [](const UserTown& town) {
                // Arrays compare from the left: grade, then popularity, then the negated id. Of
                // towns 3 and 7 that are otherwise equal, 7 comes first since -7 is less than -3;
                // in a descending list 3 does.
                return std::array{town.popularityGrade(), town.popularity, -town.id};
            });
            break;
    }
    // Reversing the finished list turns ties around too: A and B with equal keys come out as B, A.
    if (isDescending) std::ranges::reverse(towns);
    return towns;
}
