/*
 * Lets the player save, load, name and buy stored decks of heroes. The popup hands each row its
 * deck, the mode and the action, and the row draws itself and carries out its buttons. A row
 * without a deck is a slot that can be bought. Saving sends the heroes picked at present; loading
 * first requests the deck's treasures and sets the picks after that has succeeded. The answers
 * arrive later in handlers bound to the row, which then close or redraw the popup.
 */
#include "ui/popups/popup_quick_battle_deck.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/tables/battle_fields.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/text_input.h"
#include "player/goods/user_items.h"
#include "player/land/user_battle_fields.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "ui/construction.h"
#include "ui/messages/message_check.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/price.h"
#include "ui/widget_util.h"

COMPONENT(PopupQuickBattleDeck)
COMPONENT(QuickBattleDeckListItem)
COMPONENT(QuickBattleDeckUnitFaceUI)

static void Tell(const LocalizedText& text, float seconds = 1) { PanelPopupCenterText::Show(text, seconds); }

// ---- The popup

void PopupQuickBattleDeck::Show(BattleMode battleMode, Action action) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupQuickBattleDeck>(PrefabsLib::popupBattleFieldQuickDefenceDeck());
    if (!popup) return;
    popup->m_battleMode = battleMode;
    popup->m_currentAction = action;
    popup->ShowPanel();
}

void PopupQuickBattleDeck::UpdateUI() {
    // Only the mode for defence decks is taken from Show; otherwise the mode of the current battle
    // counts, whatever Show was given.
    const BattleMode mode =
        m_battleMode == BattleMode::BattleFieldDefenseDeck ? m_battleMode : TheBattle().battleMode();
    const int fieldId = Util::GetQuickBattleModeIdByBattleMode(mode);
    Util::SetUILabel(object().Find("Title/Label"), Util::GetCurrentQuickBattleDeckTitle(fieldId));
    const auto decks = Mine().userQuickBattleDecks->GetQuickBattleDeck(mode, fieldId);
    int slotNum = 0;
    for (auto* const row : object().GetAllInChildren<QuickBattleDeckListItem>(true)) {
        // Places count from 0 and slots from 1, so the third row gets decks[2] and the number 3.
        // The increment here makes slotNum right for the call below. Rows past the end of the list
        // get no deck.
        const auto place = static_cast<std::size_t>(slotNum++);
        row->UpdateUI(place < decks.size() ? decks[place] : nullptr, slotNum, mode, m_currentAction);
    }
}

// ---- A slot for a deck

void QuickBattleDeckListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Assign", &QuickBattleDeckListItem::Assign);
    type.Operation("Purchase", &QuickBattleDeckListItem::Purchase);
    type.Operation("OnSubmit", &QuickBattleDeckListItem::OnSubmit);
}

void QuickBattleDeckListItem::UpdateUI(DeckPointer deck, int slotNum, BattleMode mode, Action action) {
    m_deck = std::move(deck);
    // A deck's own number goes before the row's position, because SaveDeck sends this number to
    // say which deck to overwrite.
    m_slotNum = m_deck ? m_deck->slotNum : slotNum;
    m_mode = mode;
    m_currentAction = action;
    Util::SetUILabel(object().Find("SlotNum"), std::to_string(m_slotNum));
    ShowName();
    // The parts for buying and the button for assigning exclude each other, since both depend on
    // m_deck.
    for (const char* const part : {"Purchase", "Dim"}) Util::SetObjectVisible(object().Find(part), !m_deck);
    Util::SetObjectVisible(object().Find("Assign"), m_deck != nullptr);
    // Saving has the same label in all modes; the mode matters just for loading.
    Util::SetUILabel(object().Find("Assign/Label"), action == Action::save                       ? "저장"
                                                    : mode == BattleMode::BattleFieldDefenseDeck ? "배치"
                                                                                                 : "편성");
    // The price is that of the next deck, whichever row is pressed, so all empty slots show the
    // same one.
    if (!m_deck) {
        const auto& decks = *Mine().userQuickBattleDecks;
        Price(EnumData::GoodsType::Gold,
              decks.PriceOfNextDeck(mode, Util::GetQuickBattleModeIdByBattleMode(mode)))
            .Show(object().Find("Purchase/Icon"));
    }
    ShowFaces();
}

// Also serves to undo typing: it writes the stored nickname back into the input, and the default
// name with the slot number into the label.
void QuickBattleDeckListItem::ShowName() const {
    auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "Name");
    if (!input) return;
    input->object().SetActive(m_deck != nullptr);
    Util::SetUILabel(object().Find("Name/Label"),
                     {UserQuickBattleDecks::GetDefaultDeckName(m_mode), m_slotNum});
    input->SetValue(m_deck ? m_deck->nickname : "");
}

static int MaxUnits(EnumData::BattleMode mode) {
    const SceneDataPipe& scene = TheBattle();
    // Tested before the scene's own mode, so a world boss has its fixed number of faces in either
    // case.
    if (mode == EnumData::BattleMode::WorldBoss) return ClientConst::QUICK_BATTLEDECK_WORLDBOSS_FACE_LENTGH;
    return scene.isSequentialInstanceMode() ? ClientConst::QUICK_BATTLEDECK_SEQUENTIAL_INSTANCE_FACE_LENTGH
                                            : scene.GetMaxUnit();
}
void QuickBattleDeckListItem::ShowFaces() const {
    engine::Object* const grid = object().Find("Faces");
    if (!grid) return;
    // A slot without a deck gets an empty list, so the loop below still runs and clears its faces.
    const Units units = m_deck ? m_deck->deckUnits() : Units();
    const bool isDefence = m_mode == BattleMode::BattleFieldDefenseDeck;
    const int fieldId = Util::GetQuickBattleModeIdByBattleMode(m_mode);
    const BattleField* const field = isDefence ? Rows<BattleField>()[fieldId] : nullptr;
    // A field that isn't in the table gives 0, which hides all faces.
    const int limit = isDefence ? (field ? field->defUni : 0) : MaxUnits(m_mode);
    constexpr int rowLength = 10;
    if (limit <= rowLength) {  // a single row has the room of two rows
        grid->SetLocalScale({1.15f, 1.15f});
        grid->SetLocalPosition({-426, -26, 0});
    }
    const auto& defenders = *Mine().battleFieldDefenseGroups;
    for (int i = 0; i < grid->childCount(); ++i) {
        engine::Object& face = *grid->Child(i);
        face.SetActive(i < limit);
        // A defence deck fills the faces in the order of its list, while other decks put each hero
        // at the stored place. Heroes with idx 0 and 2 thus take faces 0 and 1 in defence, but
        // faces 0 and 2 elsewhere, with a gap between. The min stops at end(): with 2 heroes, face
        // 5 gives begin() + 2, which means no hero.
        const auto unit = isDefence ? units.begin() + std::min<std::ptrdiff_t>(i, std::ssize(units))
                                    : std::ranges::find(units, i, &UserQuickBattleDeckUnit::idx);
        const bool isThere = unit != units.end();
        // Outside defence every face has the normal frame, even an empty one. In defence an empty
        // face gets the other frame, and so does a hero for whom IsDefenseGroup holds.
        if (const auto* const ui = face.Get<QuickBattleDeckUnitFaceUI>())
            ui->UpdateFace(isThere ? &*unit : nullptr,
                           !isDefence || (isThere && !defenders.IsDefenseGroup(unit->unitId, fieldId)));
    }
    // Runs after the loop, which has changed the faces that are active.
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
}

void QuickBattleDeckUnitFaceUI::UpdateFace(const UserQuickBattleDeckUnit* unit, bool canAssign) const {
    Util::SetUISprite(object().Find("FaceFrame"),
                      canAssign ? "btn_top_go_to_frame_n" : "btn_top_go_to_frame_p");
    Util::SetUITexture(
        &object(),
        unit ? SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(unit->unitId, unit->skinItemId) : nullptr);
    Util::SetObjectVisible(object().Find("SelectedMember"), unit);
    // The stored place counts from 0, the number on the face from 1.
    if (unit) Util::SetUILabel(object().Find("SelectedMember"), std::to_string(unit->idx + 1));
    // Shown when a treasure that was stored with the hero is gone, or when there never was one.
    const UserItems& items = *Mine().items;
    Util::SetObjectVisible(
        object().Find("TreasureNotice"),
        unit && (!items[unit->weaponTreasure] || !items[unit->armorTreasure] || !items[unit->kitTreasure]));
}

// ---- Saving, loading and buying

void QuickBattleDeckListItem::ClosePopup() const {
    if (auto* const popup = object().GetInParents<PopupQuickBattleDeck>()) popup->ClosePanel();
}

void QuickBattleDeckListItem::Assign() {
    const bool isDefence = m_mode == BattleMode::BattleFieldDefenseDeck;
    // The test for an empty list also covers a slot without a deck, so LoadDefence and LoadDeck
    // can rely on m_deck when they read its srl.
    if (m_currentAction == Action::assign) {
        const Units units = m_deck ? m_deck->deckUnits() : Units();
        if (units.empty())
            Tell(isDefence ? "배치할 수 없습니다." : "편성할 수 없습니다.");
        else if (isDefence)
            LoadDefence(units);
        else
            LoadDeck(units);
        return;
    }
    if (isDefence) {
        // Without a defence controller there are no picks to read, and nothing is sent.
        if (const auto* const defence = FieldDefence()) SaveDeck(defence->GetPickedUnits());
        return;
    }
    Units units;
    // The key of the map is the hero's place. It is stored as idx, by which ShowFaces and LoadDeck
    // find the place again.
    for (const auto& [place, pick] : TheBattle().pickedUnitSrls) {
        UserUnitGroup::UnitInfo unit;
        unit.unitId = pick.unitID;
        unit.idx = place;
        units.emplace_back(0, 0, unit);
    }
    SaveDeck(units);
}

void QuickBattleDeckListItem::SaveDeck(const Units& units) {
    Mine().userQuickBattleDecks->RequestUpdateQuickBattleDeck(
        m_mode, Util::GetQuickBattleModeIdByBattleMode(m_mode), m_slotNum, units,
        {this, [this](bool isSaved) {
             Tell(isSaved ? "성공적으로 저장하였습니다." : "저장에 실패했습니다");
             // The popup stays open after a failure, so the player can try again.
             if (!isSaved) return;
             ClosePopup();
             if (auto* const defence = FieldDefence()) defence->onOpenUnitList.Raise();
         }});
}

void QuickBattleDeckListItem::LoadDeck(const Units& units) {
    const MyUserData& mine = Mine();
    // The cost limit holds in these battles alone; elsewhere the sum is counted but not compared.
    const bool hasCost = m_mode == BattleMode::AnnihilationWar || TheBattle().isMultiplayMode();
    std::vector<BattleDeck::Pick> picks;
    int cost = 0;
    for (const UserQuickBattleDeckUnit& unit : units) {
        const auto& hero = mine.units->GetUserUnitFromID(unit.unitId);
        if (!hero) continue;  // the hero has left the player since
        cost += hero->unitConsumptionCost();
        // The sum includes the current hero, and reaching the limit exactly is allowed. With a
        // limit of 20, costs of 8, 7 and 6 add up to 8, 15 and 21, so the third hero stops the
        // loading.
        if (hasCost && cost > mine.maxUnitCost()) return Tell("COST가 부족하여 장수를 편성할 수 없습니다.");
        // One hero who can't be picked gives up the whole deck. The picks so far are in a local
        // list, and SetPicks hasn't been called yet.
        if (!BattleDeck::TryPick(*hero, true)) return;
        picks.push_back({hero->srl, unit.idx});
    }
    // The picks are copied into the handler, since the local list is gone when the answer comes.
    // They are set after the treasures, so a refused request leaves the earlier picks in place.
    UserQuickBattleDecks::RequestSetQuickBattleDeckTreasures(m_deck->srl,
                                                             {this, [this, picks](bool isEquipped) {
                                                                  if (!isEquipped)
                                                                      return Tell("편성에 실패했습니다");
                                                                  BattleDeck::SetPicks(picks);
                                                                  ClosePopup();
                                                                  Tell("성공적으로 편성하였습니다.");
                                                              }});
}

void QuickBattleDeckListItem::LoadDefence(const Units& units) {
    // The units are copied into the handler, because the reference leads to a local of Assign that
    // no longer exists when the answer comes.
    UserQuickBattleDecks::RequestSetQuickBattleDeckTreasures(
        m_deck->srl, {this, [this, units](bool isEquipped) {
                          if (!isEquipped) return Tell("배치에 실패했습니다.");
                          auto* const defence = FieldDefence();
                          // Looked up when the answer arrives, not when the request is sent, since
                          // the defence screen may have gone in between.
                          if (!defence || !defence->PickQuickBattleDeck(units))
                              return Tell("배치할 수 없습니다.");
                          const int fieldId = Util::GetQuickBattleModeIdByBattleMode(m_mode);
                          const auto& defenders = *Mine().battleFieldDefenseGroups;
                          // One hero who already belongs to a defence group is enough for the
                          // message that duplicates were left out.
                          const bool isAnyTaken =
                              std::ranges::any_of(units, [&](const UserQuickBattleDeckUnit& unit) {
                                  return defenders.IsDefenseGroup(unit.unitId, fieldId);
                              });
                          Tell(isAnyTaken ? "중복된 부대를 제외하고 성공적으로 배치하였습니다."
                                          : "성공적으로 배치하였습니다.");
                          ClosePopup();
                          defence->onOpenUnitList.Raise();
                      }});
}

void QuickBattleDeckListItem::Purchase() {
    Mine().userQuickBattleDecks->RequestPurchaseQuickBattleDeck(
        m_mode, Util::GetQuickBattleModeIdByBattleMode(m_mode),
        {this, [this](bool isBought, const UserQuickBattleDeck*) {
             // Redraws the whole popup and not just this row, because the purchase also changes
             // the price that the remaining empty slots show.
             if (auto* const popup = object().GetInParents<PopupQuickBattleDeck>(); popup && isBought)
                 popup->UpdateUI();
             Tell(isBought ? "구매에 성공하였습니다." : "구매에 실패하였습니다.");
         }});
}

void QuickBattleDeckListItem::OnSubmit() {
    const auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "Name");
    if (!input || !m_deck) return;
    // A name with a fault is reported here and isn't sent; the typed text stays in the input for
    // the player to correct.
    if (const LocalizedText fault = Util::FaultOfSetName(input->value()); !fault.IsEmpty())
        return Tell(fault, 1.6f);
    // ShowName runs whether or not the change succeeded, so a refused name gives way to the stored
    // one.
    UserQuickBattleDecks::RequestChangeQuickBattleDeckName(m_deck->srl, input->value(),
                                                           {this, [this](bool) { ShowName(); }});
}
