/*
 * Shows each barracks with its heroes, stat and power, and lets the player empty, fill, change and
 * save them. The arrangement itself is held by the shared GuildWarBarracks; the popup only draws
 * it, so each button changes the barracks first and then calls UpdateUI. Load draws what is known
 * at once and asks the server only when no stored deck is at hand. Choosing heroes by hand happens
 * on the deck's screen, for which this popup closes.
 */
#include "guildwar/lobby/ui_guild_war_power_management.h"

#include "battle/deck/battle_deck.h"
#include "battle/deck/battle_deck_left_box.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "engine/objects/stage.h"
#include "guildwar/lobby/popup_guild_war_declare_war.h"
#include "guildwar/lobby/popup_guild_war_ready.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/cells.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "ui/widget_util.h"

COMPONENT(UIGuildWarPowerManagement)

using EnumData::BattleMode;
using Type = GuildWarBarracks::Type;
using Toast = PanelPopupCenterText;

static GuildWarBarracks& Barracks() { return GuildWarBarracks::instance(); }

void UIGuildWarPowerManagement::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    // Leaving by this operation runs the same code as a tap outside, so both ask about unsaved
    // changes.
    type.Operation("Leave", &UIGuildWarPowerManagement::OnTappingOutSide);
    type.Operation("OnClickBtnAllUnitClear", &UIGuildWarPowerManagement::OnClickBtnAllUnitClear);
    type.Operation("OnClickBtnAuto", &UIGuildWarPowerManagement::OnClickBtnAuto);
    type.Operation("OnClickBtnSave", &UIGuildWarPowerManagement::OnClickBtnSave);
}

void UIGuildWarPowerManagement::Show() {
    if (auto* const popup =
            Util::InstantiateOnUIRoot<UIGuildWarPowerManagement>(PrefabsLib::PopupGuildWarBarracks()))
        popup->ShowPanel();
}

void UIGuildWarPowerManagement::OnTappingOutSide() { StartRoutine(AskAndLeave()); }
// The question comes up only when something was arranged. A refusal ends the routine before
// Discard, so both the popup and the arrangement stay as they were.
engine::Routine UIGuildWarPowerManagement::AskAndLeave() {
    if (Barracks().isArranged() &&
        !co_await PopupQuestion::Ask({.text = "저장하지 않은 배치는 사라집니다.\n나가시겠습니까?"}))
        co_return;
    // The barracks outlive the popup, so closing alone wouldn't drop the changes.
    Barracks().Discard();
    ClosePanel();
    PopupGuildWarReady::Show();
}

engine::Routine UIGuildWarPowerManagement::Load() {
    Barracks().Load();
    UpdateUI();
    if (Barracks().isStored()) co_return;
    // The reply isn't looked at here: the barracks are loaded and drawn again whether or not the
    // request succeeded.
    co_await HttpRequest::SendAndWait("/quickBattleDeck/get", {{"battleType", ToInt(BattleMode::GuildWar)},
                                                               {"fieldId", GuildWarBarracks::deckField}});
    Barracks().Load();
    UpdateUI();
}

void UIGuildWarPowerManagement::UpdateUI() {
    Util::Cells rows(object().Find("Barracks"),
                     PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/GuildWar/BarracksRow"));
    // Types count from 1, so i turns straight into a Type; 0 isn't a barracks.
    for (int i = 1; i <= GuildWarBarracks::kinds; ++i) {
        engine::Object* const row = rows.Next();
        if (!row) continue;
        const Type type{i};
        const auto& heroes = Barracks()[type];
        Util::SetUILabel(row->Find("Name"), GuildWarBarracks::LookOf(type).name);
        Util::SetUILabel(row->Find("Stat"), GuildWarBarracks::LookOf(type).stat);
        Util::SetUILabel(row->Find("Power"), Util::Commify(Barracks().PowerOf(type)));
        Util::Cells faces(row->Find("Faces"),
                          PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/GuildWar/BarracksFace"));
        for (std::size_t place = 0; place < GuildWarBarracks::places; ++place) {
            // The list of heroes can be shorter than the row. With two heroes, places 0 and 1 are
            // looked up and the later ones are drawn empty, as is a place whose unit isn't found.
            const bool isTaken = place < heroes.size();
            const auto hero = isTaken ? Mine().units->GetUserUnitFromID(heroes[place]) : nullptr;
            engine::Object* const face = faces.Next();
            Util::SetUITexture(face, hero ? SpritesLib::GetFaceTexture(hero.get()) : nullptr);
            if (face)
                Util::SetUISprite(face->Find("FaceFrame"),
                                  hero ? "btn_top_go_to_frame_n" : "btn_top_go_to_frame_p");
        }
        faces.End();
        // UpdateUI runs many times over the same popup, so the click is replaced rather than
        // added. The type is captured by value because it ends with this turn of the loop.
        Util::ReplaceButtonClick(row->Find("Modify"), {this, [this, type] { Modify(type); }});
    }
    rows.End();
}

void UIGuildWarPowerManagement::Modify(Type type) {
    // The deck is fetched before anything closes; without one, the player stays in this popup.
    BattleDeck* const deck = Barracks().BeginPicking(type);
    if (!deck) return;
    ClosePanel();
    for (auto* const lobby : engine::Stage::Current().FindComponents<PopupGuildWarDeclareWar>())
        lobby->ClosePanel();  // the lobby would cover the deck
    deck->ShowPanel();
    BattleDeckLeftBox* const list = deck->battleDeckLeftBox();
    const auto sorting = GuildWarBarracks::LookOf(type).sorting;
    // The list is sorted by what this barracks trains, and left alone when it already is.
    if (list && list->curSortType() != sorting) list->SetSortType(sorting);
}

// ---- The buttons

void UIGuildWarPowerManagement::OnClickBtnAllUnitClear() {
    Barracks().Clear();
    UpdateUI();
}
void UIGuildWarPowerManagement::OnClickBtnAuto() {
    Barracks().Fill();
    UpdateUI();
}

// Saving needs at least one hero in each barracks. The names of the empty ones are gathered with
// commas between them, so if the second and fourth are empty, the message names both and nothing
// is sent.
void UIGuildWarPowerManagement::OnClickBtnSave() {
    std::string empty;
    for (int i = 1; i <= GuildWarBarracks::kinds; ++i)
        if (Barracks()[Type{i}].empty())
            empty +=
                (empty.empty() ? "" : ", ") + LocalizedText(GuildWarBarracks::LookOf(Type{i}).name).Build();
    if (!empty.empty()) return Toast::Show({"{0}에 장수가 없어 저장에 실패했습니다.", empty}, 1);
    Mine().userQuickBattleDecks->RequestUpdateQuickBattleDeck(
        BattleMode::GuildWar, GuildWarBarracks::deckField, 1, Barracks().ToStore(),
        {this, [](bool isStored) {
             // Discard runs only after success; a failed save leaves the arrangement in place for
             // another try.
             if (isStored) Barracks().Discard();
             Toast::Show(isStored ? "성공적으로 저장하였습니다." : "저장에 실패했습니다", 1);
         }});
}
