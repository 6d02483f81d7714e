/*
 * Lets the player pick one of the owned soldiers for a slot of a deck. Show builds the cards and
 * stores deck, slot and callback in the popup; a click goes through SelectSoldier, which checks
 * the choice, to Send, which passes it to the server. The callback runs only once the server has
 * accepted.
 */
#include "world/soldiers/select_soldier_popup.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/soldiers.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/units/user_soldiers.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"
#include "world/soldiers/soldiers.h"

COMPONENT(SelectSoldierPopup)

void SelectSoldierPopup::Show(int deckId, int slotId, engine::Callback<void(int)> onSelected) {
    const MyUserData& player = Mine();
    const auto& deck = (*player.soldierDecks)[deckId];
    auto* const popup = deck ? Util::InstantiateOnUIRoot<SelectSoldierPopup>(
                                   PrefabsLib::GetPrefab("Prefabs/Popup/SelectMercenaryPopup"))
                             : nullptr;
    // Covers an unknown deck as well as a popup that could not be made; the callback is then not
    // called.
    if (!popup) return;
    popup->m_deckId = deckId;
    popup->m_slotId = slotId;
    popup->onClickSoldier = std::move(onSelected);
    engine::Object* const grid = popup->object().Find("List/Scroll View/Grid");
    for (const Soldier& soldier : Rows<Soldier>()) {
        if (!grid || !Soldiers::IsOwned(soldier.id)) continue;
        engine::Object* const card =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Soldiers/SoldierCard"), grid,
                                {.targetName = std::to_string(soldier.id)});
        Soldiers::Show(card, soldier.id, player.soldiers->GetUserSoldierLevel(soldier.id));
        // Slots count from 1 and the array from 0, so slot 1 compares with soldierIds[0].
        Util::SetObjectVisible(card->Find("Select"),
                               deck->soldierIds[static_cast<std::size_t>(slotId - 1)] == soldier.id);
        Util::SetButtonClick(card, {popup, [popup, id = soldier.id] { popup->SelectSoldier(id); }});
    }
    if (auto* const cards = grid ? grid->Get<engine::Grid>() : nullptr) cards->Reposition();
    popup->ShowPanel();
}

void SelectSoldierPopup::SelectSoldier(int soldierId) {
    // A kind may fill at most two slots of a deck. This is checked first, so a refused choice
    // costs no request and leaves the popup open.
    if (!Mine().soldierDecks->CheckDuplicateSoldierDeck(m_deckId, m_slotId, soldierId))
        PanelPopup1BtnConfirm::ShowPopup("안내", "동일 병종은 2회 초과 배치할 수 없습니다.");
    else if (!m_request.IsRunning())
        m_request = StartRoutine(Send(soldierId));
}

engine::Routine SelectSoldierPopup::Send(int soldierId) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/soldierDeck/updateSoldierDeck",
        {{"deckId", m_deckId}, {"soldierId", soldierId}, {"slotId", m_slotId}});
    if (!reply.success()) co_return;  // the player can choose again
    // Called before closing, since the callback is a member of this popup.
    onClickSoldier(soldierId);
    ClosePanel();
}
