/*
 * Lets a player give gold or silver to the guild. Show starts Choose, which asks the server for
 * the donations and offers both goods; the one picked starts Give, which has MostOf set the
 * slider's upper end and sends the chosen amount.
 */
#include "guild/guild_donation.h"

#include "core/client_const.h"
#include "core/texts/number_util.h"
#include "guild/guild_manager.h"
#include "player/goods/goods.h"
#include "player/my_user_data.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_sub_menu_buttons.h"

using EnumData::GoodsType;

static int UnitOf(GoodsType goods) {
    return goods == GoodsType::Gold ? ClientConst::GuildDonationGoldStep
                                    : ClientConst::GuildDonationSilverStep;
}

// Takes the smaller of what the limit leaves and what is held, and rounds down to whole units.
// With a unit of 100 and a limit of 1000, 750 given and 5000 held leave 250, so 200. A donated sum
// above the limit gives 0 instead of a negative number.
int GuildDonating::MostOf(GoodsType goods, int held, int donated) {
    const int limit = goods == GoodsType::Gold ? ClientConst::GuildDonationGoldCapacity
                                               : ClientConst::GuildDonationSilverCapacity;
    return std::max(std::min(limit - donated, held) / UnitOf(goods) * UnitOf(goods), 0);
}

static engine::Routine Give(GoodsType goods) {
    const GuildMember* const me = GuildManager::myInfo();
    if (!GuildManager::isGuildMember()) co_return;
    const bool isGold = goods == GoodsType::Gold;
    const int most = GuildDonating::MostOf(goods, Mine().info->GetOwnedGoods(goods),
                                           isGold ? me->donatedGold : me->donatedSilver);
    if (most == 0) {
        // Nothing can be given, and the text says why. Too little for one unit goes first, even if
        // the limit is reached too.
        const bool isPoor = Mine().info->GetOwnedGoods(goods) < UnitOf(goods);
        PanelPopupCenterText::Show(isPoor
                                       ? LocalizedText("{0}이(가) 부족합니다.", Util::GetGoodsTypeName(goods))
                                       : "오늘은 더 이상 기부할 수 없습니다.",
                                   2);
        co_return;
    }
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    // Shared, because the slider's handler and this waiting routine both need it.
    const auto amount = std::make_shared<int>(UnitOf(goods));
    popup->SetTitle("기부");
    popup->OnSlider.Add([amount](int chosen) { *amount = chosen; });
    popup->SetPurchase("기부", {goods, *amount});
    popup->SetCancel("취소");
    popup->SetSlider({.min = UnitOf(goods), .max = most, .value = most, .step = UnitOf(goods)}, goods,
                     [](int each) { return each; }, {"최대 {0}", Util::Commify(most)});
    popup->ShowPanel();
    if (co_await WaitForYes(popup))
        co_await GuildManager::DonateGoods(isGold ? *amount : 0, isGold ? 0 : *amount);
}

static engine::Routine Choose() {
    const Reply reply = co_await GuildManager::GetMyDonateInfo();
    // No menu without a good reply, since Give relies on the sums in myInfo.
    if (!reply.success()) co_return;
    std::vector<PopupSubMenuButtons::Entry> entries;
    for (const GoodsType goods : {GoodsType::Gold, GoodsType::Silver})
        entries.push_back(
            {Util::GetGoodsTypeName(goods), [goods] { GuildDataSet::instance().StartRoutine(Give(goods)); }});
    PopupSubMenuButtons::Show("기부", entries);
}

void GuildDonating::Show() { GuildDataSet::instance().StartRoutine(Choose()); }
