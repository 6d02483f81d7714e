/*
 * Fills a popup that the caller passes in with a level frame, which holds a name, a level, an
 * experience gauge and an icon, and below it either a priced offer or the news that the highest
 * level is reached. Nothing is remembered here: the state lies in the popup's widgets. The two Set
 * functions also set the gauge's maximum, while the gauge functions move just its value. After a
 * level is gained, the matching Set function must therefore run again, or the gauge keeps
 * measuring against the old level's need.
 */
#include "ui/popups/growth_popup.h"

#include "core/rounding.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "player/units/user_unit.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/ui_stat_progress_bar.h"
#include "ui/widgets/heroes/unit_ui.h"

using EnumData::GoodsType;

namespace {

// Looks the frame up with Part and not ShowCenter, so that moving the gauge never changes which
// centre is visible.
UIStatProgressBar* GaugeOf(const PanelPopup2Buttons& popup) {
    const engine::Object* const frame = popup.Part("Center_1/Levelup");
    return frame ? frame->GetInChildren<UIStatProgressBar>(true) : nullptr;
}

// Fills the frame of the popup, with one of its two icons.
template <class Icon>
Icon* ShowFrame(PanelPopup2Buttons& popup, std::string_view name, LocalizedText level, int needExp, int exp) {
    const engine::Object* const frame = popup.ShowCenter("Center_1/Levelup");
    if (!frame) return nullptr;
    Util::SetUILabel(frame->Find("ItemName"), name);
    Util::SetUILabel(frame->Find("Lv"), std::move(level));
    if (UIStatProgressBar* const gauge = GaugeOf(popup)) {
        gauge->max = needExp;
        gauge->SetDataImmediately(exp, 0);
    }
    // The type of icon decides which holder is seen: the one that contains the icon found is shown
    // and the other hidden. Without an icon both are hidden.
    auto* const icon = frame->GetInChildren<Icon>(true);
    for (const char* const holder : {"inst_item", "inst_unit"}) {
        engine::Object* const object = frame->Find(holder);
        Util::SetObjectVisible(object, object && icon && icon->object().IsChildOf(*object));
    }
    return icon;
}

// SetPurchase brings up the row of two buttons, so a popup that showed the lone confirm button
// before changes back.
void Offer(PanelPopup2Buttons& popup, LocalizedText question, LocalizedText action, int cost) {
    popup.SetLabel1(std::move(question));
    popup.SetPurchase(std::move(action), {GoodsType::Stamp, cost});
    popup.SetCancel("취소");
}
void TellThatItIsDone(PanelPopup2Buttons& popup, LocalizedText text) {
    popup.SetLabel1(std::move(text));
    popup.SetConfirm("확인");
}

}  // namespace

void GrowthPopup::SetItemReinforce(PanelPopup2Buttons& popup, std::shared_ptr<UserItem> userItem) {
    const UserItem& item = *userItem;
    ItemUI* const icon =
        ShowFrame<ItemUI>(popup, item.itemInfo->name, {"LV.{0}/{1}", item.level(), item.itemInfo->maxLv},
                          item.needExp(), item.expOnCurrentLevToShow());
    if (item.isMaxLevel())
        TellThatItIsDone(popup, "최대 LV까지 강화되었습니다.");
    else
        Offer(popup, {"장비 LV.{0}로 강화하시겠습니까?", item.level() + 1}, "강화", item.needHonor());
    // This comes last because it gives the pointer away: item refers to what userItem holds, and
    // after the move nothing here keeps that alive.
    if (icon) icon->SetUserItem(std::move(userItem));
}

void GrowthPopup::SetUnitLevPractice(PanelPopup2Buttons& popup, const UserUnit& hero) {
    const int maxLevel = LevelUtil::GetMaxLevel(hero.jobDesc(), hero.jobLevel());
    UnitUI* const icon =
        ShowFrame<UnitUI>(popup, hero.unitInfo()->name, {"LV{0}/LV{1}", hero.level(), maxLevel},
                          hero.needExp(), hero.expOnCurrentLevToShow());
    if (icon) icon->SetUserUnit(&hero);
    if (hero.isMaxLevel())
        TellThatItIsDone(popup, "최대 LV까지 성장되었습니다.");
    else
        Offer(popup, "전공을 사용해 장수의 경험치를 성장합니다.", "성장", GetPracticeUnitLevNeedCost(hero));
}

// The price of the experience that the hero still needs for the next level.
int GrowthPopup::GetPracticeUnitLevNeedCost(const UserUnit& hero) {
    // Experience is counted as a total over all levels, so the end of this level is unitExpSum +
    // unitNeedEXP. With a sum of 100, a need of 40, a price of 10 for the whole level and a hero
    // at 110, 30 points are missing at 0.25 each: 7.5, rounded up to 8. A missing row or a need of
    // 0 costs nothing, which also keeps the division from a zero divisor.
    const LevelExp* const level = Rows<LevelExp>()[hero.level()];
    if (!level || level->unitNeedEXP <= 0) return 0;
    const int missing = level->unitExpSum + level->unitNeedEXP - hero.exp();
    const float each = static_cast<float>(level->unitExpHonor) / static_cast<float>(level->unitNeedEXP);
    return CeilToInt(static_cast<float>(missing) * each);
}

void GrowthPopup::ReinforceGaugeEffect(const PanelPopup2Buttons& popup, int to,
                                       engine::Callback<void()> callback) {
    UIStatProgressBar* const gauge = GaugeOf(popup);
    // Without a gauge the callback runs at once, so that whatever the caller continues there still
    // happens.
    gauge ? gauge->SetData(to, 0, std::move(callback)) : callback();
}
void GrowthPopup::SetReinforceGauge(const PanelPopup2Buttons& popup, int value) {
    if (UIStatProgressBar* const gauge = GaugeOf(popup)) gauge->SetDataImmediately(value, 0);
}
