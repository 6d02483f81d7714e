/*
 * Shows the battles fought for one town, with their total loot and the opponent of the selected
 * battle, and lets the player set out to take a lost town back. Show stores the list and selects
 * its first battle, MakeRows builds a row for each battle, and UpdateUI redraws totals, marks and
 * opponent whenever the selection or an opponent's data changes. To reclaim a town, ClickReclaim
 * asks the server for the conqueror's match-up and opens PanelPopupHistory, whose button starts
 * the march. m_selected points into the list that m_battles owns, so the two must change together.
 */
#include "pvp/history/panel_battle_detail.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/jobs.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "net/http_request.h"
#include "player/land/town_rules.h"
#include "player/land/user_histories.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "pvp/history/panel_history.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/profile/user_common_profile_small.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(PanelBattleDetail)
COMPONENT(PanelPopupHistory)

using EnumData::GoodsType;

// Empty for an unknown id. The view points into the table's row and copies nothing.
static std::string_view TownName(int townId) {
    const Town* const town = Rows<Town>()[townId];
    return town ? std::string_view(town->name) : std::string_view();
}

void PanelBattleDetail::Describe(engine::ComponentClass& type) {
    type.Operation("ClickReclaim", &PanelBattleDetail::ClickReclaim);
}

// The list must hold at least one battle. Keeping the shared pointer also keeps alive the battles
// to which m_selected and the rows' click handlers refer.
void PanelBattleDetail::Show(std::shared_ptr<BattleList> battles) {
    m_battles = std::move(battles);
    m_selected = &m_battles->battles[0];
    object().SetActive(true);
    MakeRows();
    UpdateUI();
}

// ---- The battles

void PanelBattleDetail::MakeRows() {
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    // The rows of the list shown before would otherwise remain beside the new ones.
    Extensions::DeleteChild(*grid);
    for (const BattleData& battle : m_battles->battles) {
        // The row is named after the battle's serial, by which UpdateUI finds it again.
        engine::Object* const row = Util::InstantiateOn(PrefabsLib::historyBattleDetailListItem(), grid,
                                                        {.targetName = std::to_string(battle.srl)});
        if (!row) return;
        Util::SetUILabel(
            row->Find("Result"),
            battle.didIWon() ? engine::Color{0.62f, 0.85f, 0.44f} : engine::Color{0.93f, 0.42f, 0.36f},
            battle.didIWon() ? "승리" : "패배");
        Util::SetUILabel(row->Find("Date"), battle.time.ToString("yy.MM.dd"));
        // Captures the battle by reference, so the vector must not grow or shrink while these rows
        // exist.
        Util::SetButtonClick(row, {this, [this, &battle] { Select(battle); }});
        UserInfo& opponent = battle.opponent();
        // Removing before adding leaves a single registration, even if the same opponent occurs in
        // several battles or the list is opened again. Names that arrive later then redraw the
        // panel once.
        opponent.deserializeCallback.Remove({this, &PanelBattleDetail::UpdateUI});
        opponent.deserializeCallback.Add({this, &PanelBattleDetail::UpdateUI});
    }
    // The grid has to place the new rows before the scroll view returns to its start, which
    // depends on their extent.
    grid->Get<engine::Grid>()->Reposition();
    object().Find("List/Scroll View")->Get<engine::ScrollView>()->ResetPosition();
}
void PanelBattleDetail::Select(const BattleData& battle) {
    m_selected = &battle;
    UpdateUI();
}

void PanelBattleDetail::UpdateUI() {
    const BattleList& all = *m_battles;
    // The selected battle decides whether the totals tell of gains or losses, but the sums cover
    // the whole list. Selecting a defence after an attack therefore changes title, food and
    // silver, while the honor stays the same.
    const bool isAttack = m_selected->didIAttack();
    Util::SetUILabel(object().Find("Totals/Title"), isAttack ? "총 약탈 획득" : "총 약탈 피해");
    Util::SetUILabel(object().Find("Totals/Food/Sprite/Label"),
                     Util::Commify(isAttack ? all.foodGain() : all.foodLoss()));
    Util::SetUILabel(object().Find("Totals/Silver/Sprite/Label"),
                     Util::Commify(isAttack ? all.silverGain() : all.silverLoss()));
    Util::SetUILabel(object().Find("Totals/Stamp/Sprite/Label"), Util::Commify(all.totalHonor()));
    for (const BattleData& battle : all.battles) {
        const engine::Object* const row =
            object().Find("List/Scroll View/Grid/" + std::to_string(battle.srl));
        if (!row) continue;
        // Compares addresses, not contents: m_selected is an element of this very list.
        Util::SetObjectVisible(row->Find("Selected"), &battle == m_selected);
        Util::SetUILabel(row->Find("Name"),
                         {"{0}", NationName(battle.opponent().uid, battle.opponent().nationName)});
    }
    ShowOpponent();
}

// The conqueror of a lost town is shown with his message, every other opponent with the loot.
void PanelBattleDetail::ShowOpponent() const {
    const BattleData& battle = *m_selected;
    const UserInfo& opponent = battle.opponent();
    if (auto* const profile = object().GetInChildren<UserCommonProfileSmall>(true))
        profile->UpdateUI(opponent);
    Util::SetUILabel(object().Find("Opponent/Name"), {"{0}", NationName(opponent.uid, opponent.nationName)});
    const bool isLost = battle.battleResult == BattleResultType::DefenceFailed;
    Util::SetUILabel(object().Find("Opponent/Title"),
                     isLost ? LocalizedText("{0}의 점령자", TownName(battle.townID))
                            : LocalizedText(battle.didIAttack() ? "약탈한 자원" : "약탈당한 자원"));
    Util::SetObjectVisible(object().Find("Opponent/Loot"), !isLost);
    Util::SetUILabel(object().Find("Opponent/Loot/Food/Sprite/Label"), Util::Commify(battle.food));
    Util::SetUILabel(object().Find("Opponent/Loot/Silver/Sprite/Label"), Util::Commify(battle.silver));
    // The message is emptied for other results, so that a conqueror's words don't stay beside the
    // next opponent.
    Util::SetUILabel(object().Find("Opponent/Message"), isLost ? battle.message() : LocalizedText());

    const UserTowns& towns = *Mine().towns;
    const auto& town = towns[battle.townID];
    // A town can be taken back if its defence failed, it is among the player's towns data, it
    // isn't his own again by now, and IsBorder holds for it. Otherwise the button is dimmed.
    const bool canReclaim = isLost && town && !town->IsOwnTerritory() && towns.IsBorder(town->id);
    engine::Object* const button = object().Find("Reclaim");
    Util::SetUILabel(button->Find("Label"), isLost ? "탈환하기" : "출진하기");
    ButtonDim::Toggle(button, !canReclaim);
}

// ---- Taking a town back

void PanelBattleDetail::ClickReclaim() {
    // A second tap while the server is still answering is ignored, so one request runs at a time.
    if (m_selected->battleResult == BattleResultType::DefenceFailed && !m_request.IsRunning())
        m_request = StartRoutine(FindConqueror());
}
engine::Routine PanelBattleDetail::FindConqueror() {
    // A copy, since the player may select another battle or open another list while the routine
    // waits for the reply.
    const BattleData battle = *m_selected;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/strategy/getOpponent", {{"townId", battle.townID}, {"targetUserId", battle.atk}});
    // A protected conqueror gets a text of his own. Any reply without success ends the routine
    // below, before its match-up is read.
    if (reply.errorType() == "protected")
        PanelPopupCenterText::Show("상대가 보호를 받고 있어 지금은 공격할 수 없습니다.", 2);
    if (!reply.success()) co_return;
    // The towns take over the new match-up before the popup opens, so that the march starts from
    // the server's latest answer.
    Mine().towns->DeserializeMatchUp(reply.packet().Object("myData").Object("matchUp"));
    PanelPopupHistory::ShowReclaim(battle, PanelHistory::Close);
}

void PanelPopupHistory::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickButton", &PanelPopupHistory::OnClickButton);
}

// Fills the popup from the lost battle and keeps just the town, the conqueror's id and the
// callback, so the battle needn't outlive this call. onMarch runs after the player confirms.
void PanelPopupHistory::ShowReclaim(const BattleData& lostBattle, engine::Callback<void()> onMarch) {
    auto* const popup = Util::InstantiateOnUIRoot<PanelPopupHistory>(PrefabsLib::commonPopupHistory());
    if (!popup) return;
    popup->m_townId = lostBattle.townID;
    popup->m_conqueror = lostBattle.atk;
    popup->m_onMarch = std::move(onMarch);
    const engine::Object& screen = popup->object();
    const UserInfo& opponent = lostBattle.opponent();
    const Unit* const king = Rows<Unit>()[opponent.kingUnit];
    if (auto* const profile = screen.GetInChildren<UserCommonProfileSmall>(true)) profile->UpdateUI(opponent);
    Util::SetUILabel(screen.Find("Name"), {"{0}", NationName(opponent.uid, opponent.nationName)});
    Util::SetUILabel(screen.Find("King"), king ? std::string_view(king->name) : std::string_view());
    // A level without a row in the table shows a cost of 0.
    const LevelExp* const level = Rows<LevelExp>()[opponent.level()];
    Util::SetUILabel(screen.Find("Cost"), std::to_string(level ? level->maxCost : 0));
    Util::SetUILabel(screen.Find("Question"),
                     {"주공, {0}을(를) 되찾도록 군을 출진시키시겠습니까?", TownName(lostBattle.townID)});
    // Food and silver differ only in label and goods type; the amounts are what can be plundered
    // in the town now, not the loot of the lost battle.
    for (const auto& [path, type] : {std::pair("Food/Sprite/Label", GoodsType::Food),
                                     std::pair("Silver/Sprite/Label", GoodsType::Silver)})
        Util::SetUILabel(screen.Find(path),
                         Util::Commify(TownUtil::GetPlunderableAmount(lostBattle.townID, type)));
    popup->ShowPanel();
}
void PanelPopupHistory::OnClickButton() {
    WorldMapControlFlow::instance().Reclaim(m_townId, m_conqueror);
    // Copied out first, because closing may destroy the popup and m_onMarch with it. For the same
    // reason Reclaim reads its ids before ClosePanel.
    const auto onMarch = m_onMarch;
    ClosePanel();
    onMarch();
}
