/*
 * Starts the siege scene and leaves it when the player turns out not to be in a guild. The static
 * firstUI, guildId and type are set before the scene loads, and its controller reads them in
 * OnStarted to choose the first panel. Two free functions open the deck of lent heroes and the
 * developers' view.
 */
#include "guild/siege/siege_scene.h"

#include "battle/deck/battle_deck.h"
#include "core/looks/bgm_player.h"
#include "core/looks/sounds_lib.h"
#include "core/zorvik_load_indicator.h"
#include "guild/guild_errors.h"
#include "guild/guild_manager.h"
#include "guild/guild_panel_main.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guild/siege/siege_lobby.h"
#include "guild/siege/siege_match.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "world/map/world_map_controller.h"

COMPONENT(GuildSiegeWarController)

void GuildSiegeWarController::Enter() {
    firstUI = GuildSiegeWarUI::Lobby;
    SiegeFlow().EndTest();
    ZorvikLoadIndicator::instance().LoadScene("GuildSiegeWar", false);
}

void GuildSiegeWarController::OnStarted() {
    // Subscribed before a panel opens, so that an error from the panel's first requests isn't
    // missed.
    GuildManager::OnGuildError.Add({this, &GuildSiegeWarController::OnGuildError});
    // Test mode lets a developer in without a guild.
    if (!GuildManager::isGuildMember() && !SiegeFlow().testMode)
        LeaveAsStranger();
    else if (firstUI == GuildSiegeWarUI::Lobby)
        GuildPanelSiegeWarLobby::Show();
    else
        GuildPanelSiegeWarMatch::Show(guildId, type);
    BGMPlayer::instance().Play(SoundsLib::GetAudioClip("BGM/Track16"), true);
}

// A player who was expelled, maybe during a battle for the guild, has nothing more to do here.
void GuildSiegeWarController::OnGuildError(const std::string& errorType, bool& isHandled) {
    // Other errors stay unhandled here, and isHandled keeps its value.
    if (errorType != GuildManager::notInGuild) return;
    isHandled = true;
    LeaveAsStranger();
}
void GuildSiegeWarController::LeaveAsStranger() {
    // Several requests may fail with the same error; only the first opens the notice.
    if (std::exchange(m_isLeaving, true)) return;
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
    PanelPopup1BtnConfirm::ShowPopup("알림", GetGuildErrorMsg(GuildManager::notInGuild), {.onConfirm = [] {
                                         ZorvikLoadIndicator::instance().LoadScene("WorldMap");
                                     }});
}

void ShowGuildSupportDeck() {
    BattleDeck* const deck = BattleDeck::Begin(
        {.mode = EnumData::BattleMode::GuildSiegeWar, .deckIsFor = ComingBattle::For::lend});
    if (!deck) return;
    GuildPanelMain::Hide();
    deck->OnPickUpFinished = [] {
        WorldMapController* const map = WorldMapController::instance();
        // Without a world map there is nothing to return through, so the hall is opened directly.
        map ? map->ShowGuildMain(true, false) : GuildPanelMain::Show();
    };
    deck->ShowPanel();
}

void ShowSiegeWarMngUIForTest() {
    SiegeFlow().testMode = true;
    GuildSiegeWarController::firstUI = GuildSiegeWarController::GuildSiegeWarUI::Match;
    GuildSiegeWarController::guildId = GuildManager::myGuildId();
    GuildSiegeWarController::type = EnumData::GuildSiegeWarOrderType::DefenceSetting;
    // Loading comes last because OnStarted reads the values set above.
    ZorvikLoadIndicator::instance().LoadScene("GuildSiegeWar", false);
}
