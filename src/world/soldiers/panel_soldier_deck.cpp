/*
 * Fills the list of the player's decks and turns clicks on it into requests to the server.
 * SetDeckList throws all rows away and builds them again from the player's data, and the routines
 * call it after a reply instead of patching single rows. Adding, assigning and rearranging share
 * m_request, and the buttons start a routine only while none is running. m_isView and
 * m_focusedDeck live outside the rows, so the mode and the highlighted deck survive a rebuild.
 */
#include "world/soldiers/panel_soldier_deck.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/scene_util.h"
#include "core/texts/format.h"
#include "core/texts/number_util.h"
#include "data/tables/soldiers.h"
#include "engine/device/sound.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/user_soldiers.h"
#include "ui/application_popups.h"
#include "ui/construction.h"
#include "ui/effects.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/price.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"
#include "world/soldiers/arrange_soldier_deck_popup.h"
#include "world/soldiers/panel_soldier_training.h"
#include "world/soldiers/select_soldier_popup.h"
#include "world/soldiers/soldiers.h"

COMPONENT(PanelSoldierDeck)

using EnumData::GoodsType;

// The id of the battle field whose defence is being arranged; 0 for a town's defence.
static int DefendedFieldId() {
    // The scene is tested first, so the battle is not asked for its mode outside recon. The
    // callers below take 0 to mean that a town is being defended.
    const bool isField = LoadedSceneCheckUtil::isRecon() && TheBattle().isBattleFieldDefenseMode();
    return isField ? ActingFieldId() : 0;
}

void PanelSoldierDeck::OnStarted() {
    if (!Mine().soldierDecks->CheckMultipleSoldierDeck()) m_request = StartRoutine(Rearrange());
}

// The server rearranges old decks that have more soldiers of one kind than is allowed now.
engine::Routine PanelSoldierDeck::Rearrange() {
    const Reply reply = co_await HttpRequest::SendAndWait("/soldierDeck/rearrangeSoldierDeck", {});
    if (reply.success())
        PanelPopup1BtnConfirm::ShowPopup("안내", "중복 부대 배치가 확인되어 편성 상태가 변경되었습니다.");
    // The list is rebuilt even if the request failed, in the mode that m_isView holds.
    SetDeckList();
}

// ---- The list of decks

void PanelSoldierDeck::SetDeckList(bool isView) {
    // Kept for the overload without arguments, which the routines use to rebuild the list in the
    // same mode.
    m_isView = isView;
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!grid) return;
    // Old rows have to go first. Rows are looked up by names such as "Deck3", and a leftover row
    // would share its name with the new one.
    Extensions::DeleteChild(*grid);
    for (const auto& deck : *Mine().soldierDecks) InsertSoldierDeck(*grid, deck->deckId);
    // The offer of a further deck is added last, so it follows the decks that the player has.
    ShowNextDeck(*grid);
    if (auto* const rows = grid->Get<engine::Grid>()) rows->Reposition();
}

// Makes the part of a row that owned and offered decks have in common. The names matter: SetFocus
// and SelectSoldier find rows and slots by path. Slots are named from 1 while the array counts
// from 0, so soldierIds[0] goes to "Slot1".
static engine::Object* CreateRow(engine::Object& grid, int deckId, const std::array<int, 4>& soldierIds) {
    engine::Object* const row = Util::InstantiateOn(PrefabsLib::soldierDeckListItem(), &grid,
                                                    {.targetName = "Deck" + std::to_string(deckId)});
    if (!row) return nullptr;
    for (std::size_t i = 0; i < soldierIds.size(); ++i)
        Soldiers::Show(row->Find("Slot" + std::to_string(i + 1)), soldierIds[i],
                       Mine().soldiers->GetUserSoldierLevel(soldierIds[i]));
    return row;
}

// Adds the row of one owned deck, with its averages, the number of places it defends and its
// buttons. The handlers capture the deck's id and not the deck, so they look up current data when
// they run.
void PanelSoldierDeck::InsertSoldierDeck(engine::Object& grid, int deckId) {
    const auto& deck = (*Mine().soldierDecks)[deckId];
    engine::Object* const row = CreateRow(grid, deckId, deck->soldierIds);
    if (!row) return;
    int levels = 0, power = 0;
    for (int slot = 1; slot <= 4; ++slot) {
        const int soldierId = deck->soldierIds[static_cast<std::size_t>(slot - 1)];
        const Soldier* const soldier = Rows<Soldier>()[soldierId];
        const int level = Mine().soldiers->GetUserSoldierLevel(soldierId);
        levels += level;
        // Only soldiers that exist in the table and are owned add power, whereas the level above
        // is added for each slot.
        if (soldier && Soldiers::IsOwned(soldierId))
            power += Soldiers::MakeUnit(*soldier, level)->combatPower();
        Util::SetButtonClick(row->Find("Slot" + std::to_string(slot)),
                             {this, [this, deckId, slot] { SelectSoldier(deckId, slot); }});
    }
    // Towns and battle fields are counted together, so a deck that guards two towns and one field
    // shows 3.
    const int places = static_cast<int>(Mine().towns->GetAssignedSoldierDeckTownList(deckId).size()) +
                       Mine().battleFieldDefenseGroups->GetAssignedSoldierDeckCount(deckId);
    // Both averages divide by all four slots, whatever is in them, and drop the remainder. Levels
    // 10, 12, 9 and 0 add up to 31 and show as 7.
    Util::SetUILabel(row->Find("textLv"), {"{0}", levels / 4});
    Util::SetUILabel(row->Find("textAttack"), Util::Commify(power / 4));
    Util::SetUILabel(row->Find("textAmount"), {"{0}", places});
    // The count turns yellow as soon as the deck defends at least one place. Colour parts run from
    // 0 to 1, hence the division by 255.
    Util::SetLabelColor(row->Find("textAmount"),
                        places == 0 ? engine::Color{} : engine::Color{1, 217 / 255.f, 5 / 255.f});

    Util::SetObjectVisible(row->Find("Focus"), deckId == m_focusedDeck);
    Util::SetButtonClick(row, {this, [this, deckId] { SetFocus(deckId); }});
    // The two buttons exclude each other: assigning when arranging, the map of places when only
    // viewing.
    Util::SetObjectVisible(row->Find("BtnArrange"), !m_isView);
    Util::SetObjectVisible(row->Find("BtnArrangeInfo"), m_isView);
    Util::SetButtonClick(row->Find("BtnArrangeInfo"),
                         [deckId] { ArrangeSoldierDeckPopup::ShowArrangeMap(deckId); });

    // Compares this deck with the one that already defends the acting field or town. On a match
    // the button is disabled and its label says so.
    const bool isPlaced =
        (DefendedFieldId() != 0 ? Mine().battleFieldDefenseGroups->GetDefenseSoldierDeckId(DefendedFieldId())
                                : Mine().towns->GetTownSoldierDeckId(ActingTownId())) == deckId;
    engine::Object* const button = row->Find("BtnArrange");
    Util::SetButtonEnable(button, !isPlaced);
    Util::SetUILabel(row->Find("BtnArrange/Label"), isPlaced ? "배치중" : "배치하기");
    // The target is worked out at the time of the click, not when the row was made. A click during
    // a running request still makes its sound but sends nothing.
    Util::SetButtonClick(button, {this, [this, deckId] {
                                      engine::SoundManager::PlaySE(SoundsLib::audioclip_find());
                                      if (!m_request.IsRunning())
                                          m_request = StartRoutine(DefendedFieldId() != 0
                                                                       ? AssignToBattleField(deckId)
                                                                       : Assign(deckId));
                                  }});
}

// Switches the highlight on the existing rows without a rebuild. The id is stored as well, since
// InsertSoldierDeck reads it when the rows are next made.
void PanelSoldierDeck::SetFocus(int deckId) {
    m_focusedDeck = deckId;
    for (const auto& deck : *Mine().soldierDecks)
        Util::SetObjectVisible(object().Find(Format("List/Scroll View/Grid/Deck{0}/Focus", deck->deckId)),
                               deck->deckId == deckId);
}

// ---- Adding a deck

static const SoldierSlot* NextSlot() { return Rows<SoldierSlot>()[Mine().soldierDecks->size() + 1]; }

// Shows what the next deck would cost, as a dimmed row with a button to buy it. NextSlot looks up
// the number of decks plus one, so with three decks it is entry 4. When the table has no such
// entry, there is no offer.
void PanelSoldierDeck::ShowNextDeck(engine::Object& grid) {
    const SoldierSlot* const slot = NextSlot();
    if (!slot) return;
    // This deck is local and serves only to supply the default soldiers for the picture; it is not
    // added to the player's decks. Its row gets id 0 and so the name "Deck0".
    UserSoldierDeck offered;
    offered.SetDefaultDeck();
    engine::Object* const row = CreateRow(grid, 0, offered.soldierIds);
    if (!row) return;
    // Figures and assignment make no sense for a deck that is not bought yet.
    for (const char* const part :
         {"BtnArrange", "BtnArrangeInfo", "Figures", "textLv", "textAttack", "textAmount"})
        Util::SetObjectVisible(row->Find(part), false);
    Util::SetObjectVisible(row->Find("Dim"), true);
    Price(GoodsType{slot->type}, slot->value).Show(row->Find("Dim/BtnAddForm/Icon"));
    Util::SetButtonClick(row->Find("Dim/BtnAddForm"), {this, [this] {
                                                           if (!m_request.IsRunning())
                                                               m_request = StartRoutine(AddDeck());
                                                       }});
}

engine::Routine PanelSoldierDeck::AddDeck() {
    const SoldierSlot* const slot = NextSlot();
    const GoodsType type{slot->type};
    // Nothing is sent unless the popup reports that payment can go ahead.
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "부대 추가", .text = "부대를 추가합니다.", .button = "추가"}, {{type, slot->value}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/soldierDeck/addSoldierDeck", {});
    if (!reply.success()) co_return;
    // The spending is tracked only after the server has confirmed the new deck.
    PluginManager::TrackCommodity(type, "용병 덱 추가", slot->value, true);
    SetDeckList();
}

// ---- Assigning a deck

engine::Routine PanelSoldierDeck::Assign(int deckId) {
    // Held in a local because the routine waits for the server: the match-up removed below must
    // belong to the town that was sent, even if the acting town changes meanwhile.
    const int townId = ActingTownId();
    const Reply reply = co_await HttpRequest::SendAndWait("/soldierDeck/assignSoldierDeck",
                                                          {{"deckId", deckId}, {"townId", townId}});
    // When the reply tells of an invasion the routine ends here, without a rebuild or a recon
    // refresh, and LeaveFallenTown is the callback for the town's status.
    if (reply.success() && Util::TellTownInvaded(reply, {this, &PanelSoldierDeck::LeaveFallenTown}))
        co_return;
    if (reply.success()) Mine().towns->RemoveMatchUp(townId);
    // Runs after a failure too, so that the buttons match the player's data again.
    SetDeckList();
    if (reply.success()) Soldiers::RefreshRecon();
}

// The screens for the town's defence close, as the town has fallen.
void PanelSoldierDeck::LeaveFallenTown(EnumData::townStatusType status) {
    // Any status other than fallen leaves the screens open, and so does any scene but the world
    // map.
    if (status != EnumData::townStatusType::fallen || !LoadedSceneCheckUtil::isWorldMap()) return;
    BattleDeck* const deck = BattleDeck::instance();
    if (deck && deck->object().IsActive()) deck->ClosePanel();
    // This panel may sit inside the training screen, in which case that whole screen is closed and
    // not just this page.
    if (auto* const screen = object().GetInParents<PanelSoldierTraining>()) screen->ClosePanel();
}

// The counterpart of Assign for a battle field. It has no invasion check and no match-up to
// remove; otherwise it likewise rebuilds the list on any reply and refreshes recon on success.
engine::Routine PanelSoldierDeck::AssignToBattleField(int deckId) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/battleField/assignSoldierDeck", {{"deckId", deckId}, {"fieldId", DefendedFieldId()}});
    SetDeckList();
    if (reply.success()) Soldiers::RefreshRecon();
}

// Lets the player choose another soldier for one slot, counted from 1 to 4. The popup sends the
// change itself and calls back only after the server has accepted it.
void PanelSoldierDeck::SelectSoldier(int deckId, int slotId) {
    SetFocus(deckId);
    SelectSoldierPopup::Show(
        deckId, slotId,
        {this, [this, deckId, slotId](int) {
             // The rebuild has to come before the effect, because it deletes the old rows. Played
             // earlier, the effect would sit on a slot that is about to vanish.
             SetDeckList();
             Util::PlayOn(PrefabsLib::unitFormChange(),
                          object().Find(Format("List/Scroll View/Grid/Deck{0}/Slot{1}", deckId, slotId)));
             engine::SoundManager::PlaySE(SoundsLib::m_audioclip_getItem());
             Soldiers::RefreshRecon();
         }});
}
