/*
 * Leads the player from the menu to declaring a guild war or preparing for one. Both routines
 * first fetch the decks, then work on the player's stored data, and stop quietly if a request
 * fails. Declaring checks that the camps are manned and otherwise offers a popup whose
 * confirmation starts the preparation.
 */
#include "world/menu/guild_war_buttons.h"

#include <set>

#include "core/zorvik_load_indicator.h"
#include "guildwar/lobby/barracks.h"
#include "guildwar/lobby/popup_guild_war_declare_war.h"
#include "guildwar/lobby/popup_guild_war_ready.h"
#include "guildwar/lobby/season.h"
#include "net/http_request.h"
#include "player/contests/user_quick_battle_decks.h"
#include "player/my_user_data.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

namespace WorldMapMenu {

using EnumData::BattleMode;
constexpr int warField = GuildWarBarracks::deckField;

static engine::RoutineOf<bool> AskForDecks() {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/quickBattleDeck/get", {{"battleType", ToInt(BattleMode::GuildWar)}, {"fieldId", warField}});
    co_return reply.success();
}

static bool HasHeroesInAllCamps() {
    const auto decks = Mine().userQuickBattleDecks->GetQuickBattleDeck(BattleMode::GuildWar, warField);
    if (decks.empty()) return false;
    // Only the first deck counts. A missing deck or formation is treated like an empty camp.
    const auto& formation = (*Mine().userBattleDeckFormations)[decks.front()->formationInfoSrl];
    if (!formation) return false;
    std::set<int> camps;
    for (const auto& place : formation->areaId2PositionList) camps.insert(place.areaId);
    // The set drops repeats, so heroes in 1, 1, 2, 3, 4 and 5 pass. Without camp 3 the sets
    // differ, and an area outside 1 to 5 would fail as well.
    return camps == std::set{1, 2, 3, 4, 5};
}

engine::Routine DeclareGuildWar() {
    if (!co_await AskForDecks()) co_return;
    if (HasHeroesInAllCamps()) {
        PopupGuildWarDeclareWar::Show();
        co_return;
    }
    PanelPopup1BtnConfirm::ShowPopup(
        "알림", "장수가 편성되지 않은 군영이 있습니다.\n 장수를 편성해 주세요.",
        {.onConfirm = [] { ZorvikLoadIndicator::instance().StartInScene(PrepareGuildWar()); },
         .depthGrade = DepthManager::Grade::Urgent5th,
         .ignoreTappingOutside = true});
}

engine::Routine PrepareGuildWar() {
    if (!co_await AskForDecks()) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/guildWar/getUserBaseData", {});
    if (!reply.success()) co_return;
    // The reply must be taken in before the popup is opened below.
    MyGuildWar::OnGuildWarResponse(reply);
    PopupGuildWarReady::Show();
}

}  // namespace WorldMapMenu
