/*
 * Lets the player pick the mayor of a town just won and sends the choice to the server. Show
 * builds the panel and the list of candidates, SetMayor starts Appoint unless a request is still
 * running, and Appoint ends in Leave once the choice stands. A failed request leaves the panel
 * open. If the hero who held the office for now is not the one picked, ReturnToDefence sends the
 * deck of his former town with him back in his place.
 */
#include "world/court/panel_select_mayor.h"

#include "core/back_button.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/zorvik_load_indicator.h"
#include "net/http_request.h"
#include "player/contests/opponent_user_data.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "pvp/history/popup_provoke.h"
#include "ui/application_popups.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(PanelSelectMayor)

void PanelSelectMayor::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("list", &PanelSelectMayor::m_list);
    type.Operation("SetMayor", &PanelSelectMayor::SetMayor);
}

void PanelSelectMayor::Show(const DefenseDeckUnit& temporary) {
    auto* const panel = Util::InstantiateOnUIRoot<PanelSelectMayor>(PrefabsLib::selectGovernor(),
                                                                    {.targetName = "SelectGovernor"});
    if (!panel) return;
    panel->m_temporary = temporary;
    panel->m_townId = ActingTownId();
    // UpdateUI reads m_townId, so the town is set before the list can report a selection.
    panel->m_list->OnSelected = {panel, &PanelSelectMayor::UpdateUI};
    panel->ShowPanel();

    const MyUserData& player = Mine();
    const auto& town = (*player.towns)[panel->m_townId];
    std::vector<std::shared_ptr<UserUnit>> heroes;
    for (const auto& hero : *player.units) {
        // The lord and the mayors of other towns are left out, but this town's present mayor stays
        // in the list, so that the player can confirm him.
        const bool isHere = town && town->mayorUnitId == hero->id;
        if (!player.info->IsKing(hero->id) && (isHere || !player.towns->IsMayorUnit(hero->id)))
            heroes.push_back(hero);
    }
    panel->m_list->Show(std::move(heroes), Office::mayor, panel->m_townId);
    panel->ShowInfoMsg();
    if (BackButtonManager* const key = BackButtonManager::instance())
        key->AddBackButtonListener({panel, &PanelSelectMayor::ShowInfoMsg});
}
void PanelSelectMayor::ClosePanelImpl() {
    // The listener is removed with the same pair of object and method that Show added; otherwise
    // the key would still call a closed panel.
    if (BackButtonManager* const key = BackButtonManager::instance())
        key->RemoveBackButtonListener({this, &PanelSelectMayor::ShowInfoMsg});
}

void PanelSelectMayor::ShowInfoMsg() {
    PanelPopupCenterText::ShowCenterMiddle(
        "점령한 도시를 다스릴 태수를 선택하세요.\n태수가 없으면 도시의 기능은 작동하지 않습니다.", 1);
}

void PanelSelectMayor::UpdateUI() {
    ShowOfficeHolder(object().Find("Right"), m_list->selected(), (*Mine().towns)[m_townId]);
}

engine::Routine PanelSelectMayor::Appoint() {
    const auto hero = m_list->selected();
    if (!hero) co_return;
    UserTowns& towns = *Mine().towns;
    const auto town = towns[m_townId];
    // Confirming the present mayor changes nothing on the server, so the panel closes without a
    // request.
    if (town && town->mayorUnitId == hero->id) {
        Leave();
        co_return;
    }
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/town/changeMayor", {{"townid", m_townId}, {"unitid", hero->id}, {"afterBattle", 1}});
    if (!reply.success()) co_return;  // the player can try again
    // When the town's state has changed meanwhile, the routine ends here without Leave. Only the
    // three statuses of a lost town lead to the world map, and only from another scene.
    if (Util::TellTownInvaded(reply, [](EnumData::townStatusType status) {
            using enum EnumData::townStatusType;
            const bool isLost = status == reconnoitered || status == invaded || status == fallen;
            if (!isLost || LoadedSceneCheckUtil::isWorldMap()) return;
            ZorvikLoadIndicator::instance().LoadScene("WorldMap", true, true);
            TheBattle().ClearInfo(false);
        }))
        co_return;
    towns.RemoveMatchUp(m_townId);
    // A unitID of 0 means that nobody came from a defence. With 12 as the temporary mayor, picking
    // 30 sends 12 back, while picking 12 keeps him here.
    if (m_temporary.unitID != 0 && m_temporary.unitID != hero->id) ReturnToDefence();
    Leave();
}

void PanelSelectMayor::ReturnToDefence() const {
    const MyUserData& player = Mine();
    const auto& town = (*player.towns)[m_temporary.townID];
    const auto& returning = player.units->GetUserUnitFromID(m_temporary.unitID);
    if (!town || !returning) return;
    struct Pick {
        int unitID;
    };
    // The returning hero enters the map first, and try_emplace never replaces an entry, so he gets
    // his old place. If he had place 3, a defender now at 3 is left out and one at 4 is kept.
    std::map<int, Pick> picks{{m_temporary.BFIndex, {returning->id}}};
    for (const auto& defender : player.defenseDecks->GetUnitsIn(town->id))
        if (player.units->HaveUnit(defender->unitID))
            picks.try_emplace(defender->BFIndex, Pick{defender->unitID});
    JsonWriter deck;
    UserDefenseDecks::SerializeTownDefenseDeck(deck, picks, player.info->uid, town->id);
    // The request is sent without waiting for the reply, so Appoint goes on to Leave at once.
    HttpRequest::Send(
        "/defensedeck/setDefenseDeck",
        {{"townID", town->id}, {"townDeck", deck.text()}, {"tacticType", ToInt(town->tacticType)}});
}

// After a siege the player may provoke the town's former owner.
void PanelSelectMayor::Leave() {
    if (TheBattle().isSiegeMode()) PopupProvoke::Show(OpponentUserData::instance().info->uid, m_townId);
    ClosePanel();
}
