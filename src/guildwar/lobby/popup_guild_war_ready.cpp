/*
 * Shows what the player brings to the guild war and lets them buy more funds. UpdateUI draws the
 * popup from the barracks, the treasure points and the season's user data, on opening and again
 * after a purchase. Supply is a routine that goes through an amount popup, a payment popup and a
 * server request in turn, and ends without a change at the first one that fails or is declined.
 * The second class lists the treasures in a popup of its own.
 */
#include "guildwar/lobby/popup_guild_war_ready.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "core/tutorial_util.h"
#include "engine/widgets/progress_bar.h"
#include "guildwar/entities/rules.h"
#include "guildwar/lobby/barracks.h"
#include "guildwar/lobby/season.h"
#include "guildwar/lobby/ui_guild_war_power_management.h"
#include "heroes/treasures/treasure_book_cell.h"
#include "net/http_request.h"
#include "player/user_options.h"
#include "ui/cells.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(PopupGuildWarReady)
COMPONENT(UIGuildWarTreasureSupplies)

using enum GuildWar::EGuildWarConstantsId;
using EnumData::GoodsType;
using GuildWar::GetPermanentDataGuildWarConst;

void PopupGuildWarReady::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickBtnShowBarracks", &PopupGuildWarReady::OnClickBtnShowBarracks);
    type.Operation("OnClickBtnShowTreasureSupplies", &PopupGuildWarReady::OnClickBtnShowTreasureSupplies);
    type.Operation("OnClickFoodTrade", &PopupGuildWarReady::OnClickFoodTrade);
}

void PopupGuildWarReady::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<PopupGuildWarReady>(PrefabsLib::PopupGuildWarReady());
    if (!popup) return;
    popup->ShowPanel();
    if (UserOptions::instance().guildWarEnabled)
        TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::GuildWar2);
}

void PopupGuildWarReady::ShowPanelImpl() {
    // UpdateUI reads the sizes and powers of the corps from the barracks, so loading comes first.
    GuildWarBarracks::instance().Load();
    UpdateUI();
}

static void ShowGauge(engine::Object* gauge, int value, int most) {
    if (!gauge) return;
    // A limit of 0 or less gives an empty bar instead of a division by zero. 500 of 2000 fills a
    // quarter; a value above the limit is passed on as a ratio over 1.
    if (auto* const bar = gauge->Get<engine::ProgressBar>())
        bar->SetValue(most > 0 ? static_cast<float>(value) / static_cast<float>(most) : 0);
    Util::SetUILabel(gauge->Find("Value"), Util::Commify(value) + " / " + Util::Commify(most));
}

void PopupGuildWarReady::UpdateUI() {
    const GuildWarBarracks& barracks = GuildWarBarracks::instance();
    Util::Cells rows(object().Find("Stats"), PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/GuildWar/ReadyStat"));
    // Kinds count from 1, so the last one equals kinds itself.
    for (int i = 1; i <= GuildWarBarracks::kinds; ++i) {
        const GuildWarBarracks::Type type{i};
        engine::Object* const row = rows.Next();
        if (!row) continue;
        Util::SetUILabel(row->Find("Name"), GuildWarBarracks::LookOf(type).stat);
        Util::SetUILabel(row->Find("Count"), {"( {0} / {1}명 )", static_cast<int>(barracks[type].size()),
                                              GuildWarBarracks::places});
        Util::SetUILabel(row->Find("Value"), Util::Commify(barracks.PowerOf(type)));
    }
    rows.End();
    const int treasures = Util::GetGuildwarTreasurePoint();
    Util::SetUILabel(object().Find("Treasure/Points"), "+" + Util::Commify(treasures));
    ShowGauge(object().Find("Treasure/Gauge"), treasures, GetPermanentDataGuildWarConst(tresureMaxPoint));
    const int funds = MyGuildWar::season().myUser.gold;
    Util::SetUILabel(object().Find("Funds/Points"), Util::Commify(funds));
    ShowGauge(object().Find("Funds/Gauge"), funds, GetPermanentDataGuildWarConst(exchangeMaxGuildWarGold));
}

void PopupGuildWarReady::OnClickBtnShowBarracks() {
    ClosePanel();
    UIGuildWarPowerManagement::Show();
}
void PopupGuildWarReady::OnClickBtnShowTreasureSupplies() { UIGuildWarTreasureSupplies::Show(); }

void PopupGuildWarReady::OnClickFoodTrade() {
    // While one purchase runs, further taps do nothing; otherwise two routines could start from
    // the same held funds and each ask for payment.
    if (!m_supply.IsRunning()) m_supply = StartRoutine(Supply());
}

engine::Routine PopupGuildWarReady::Supply() {
    const int price = GetPermanentDataGuildWarConst(exchangeGuildWarGoldRate);
    const int most = GetPermanentDataGuildWarConst(exchangeMaxGuildWarGold);
    // The slider's value is the total that the player wants to end with, not the addition. With
    // 3000 held and a rate of 2, choosing 5000 shows a cost of (5000 - 3000) * 2 = 4000 gold and
    // sends 2000 to the server.
    const int held = MyGuildWar::season().myUser.gold;
    // Shared with the slider's callback, which holds its own copy of the pointer, and kept outside
    // the loop so that a reopened popup starts from the last choice.
    const auto wanted = std::make_shared<int>(held);
    int added = 0;
    while (added <= 0) {
        const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
        if (!popup) co_return;
        popup->SetTitle("군자금을 보급합니다.");
        popup->SetPurchase({}, {GoodsType::Gold, 0});
        popup->SetCancel("취소");
        // Funds that already exceed the limit would put max below min, so max rises to what is
        // held.
        popup->SetSlider(
            {.min = held, .max = std::max(held, most), .value = *wanted, .step = 1000, .scaleMin = 0},
            GoodsType::Gold, [=](int value) { return (value - held) * price; },
            "연합 군자금을 금전을 사용하여 보급합니다.");
        popup->OnSlider.Add([wanted](int value) { *wanted = value; });
        popup->ShowPanel();
        if (!co_await WaitForYes(popup)) co_return;
        added = *wanted - held;
        // With nothing added, a notice appears and the loop asks again, until the player adds
        // something or declines.
        if (added <= 0) PanelPopupCenterText::Show("군자금을 확인해주세요.", 1);
    }
    const int cost = added * price;
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "군자금 보급",
             .text = {"금전 {0}으로 연합 군자금 {1} 보급을 진행합니다.", Util::Commify(cost),
                      Util::Commify(added)},
             .button = "보급",
             .depth = DepthManager::Grade::Urgent5th},
            {{GoodsType::Gold, cost}}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/guildWar/supplyGold", {{"add_guildwar_gold", added}});
    if (!reply.success()) co_return;
    // The season has to take in the reply before UpdateUI, which reads the funds from there.
    MyGuildWar::OnGuildWarResponse(reply);
    UpdateUI();
}

// ---- Treasures

void UIGuildWarTreasureSupplies::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<UIGuildWarTreasureSupplies>(
            PrefabsLib::m_guildWarTreasureSuppliesPopup()))
        popup->ShowPanel();
}

void UIGuildWarTreasureSupplies::ShowPanelImpl() {
    const auto treasures = Util::GetGuildwarTreasureItems();
    std::vector<TreasureBookCellData::Pointer> cells;
    for (const auto& item : treasures) {
        auto cell = std::make_shared<TreasureBookCellData>();
        cell->itemSrl = item->srl;
        cell->showReinforceInfo = true;
        cells.push_back(std::move(cell));
    }
    Util::SetUILabel(object().Find("Title/Label"), {"보급 보물 ({0}/{1})", static_cast<int>(cells.size()),
                                                    GetPermanentDataGuildWarConst(tresureMaxCount)});
    Util::SetObjectVisible(object().Find("Empty"), cells.empty());
    // The cells are moved away here, so the count and the empty notice have to be set before.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(cells));
}
