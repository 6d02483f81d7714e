/*
 * Decides whether the daily gift is due, takes it from the server, and draws the attendance panel
 * with its calendars, milestones and weekly cycle. CheckToday and ShowWithGifts are the ways in:
 * both go through TakeTodaysGift, which sends the requests, opens the panel and then shows the
 * popups over it. Changed player data and a change of tab reach the panel through UpdateUI, while
 * the drawing is done in OnUpdate when m_isOld is set. What the panel shows depends on m_tab, the
 * name of the chosen tab button. The rows of milestones are reused by their grid and send their
 * own request for a reward.
 */
#include "commerce/attendance/panel_attendance.h"

#include "commerce/attendance/attendance_popups.h"
#include "commerce/attendance/event_attendance.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/languages.h"
#include "core/texts/number_util.h"
#include "data/tables/rewards.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/scroll_view.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/goods/daily_gifts.h"
#include "player/goods/goods.h"
#include "player/goods/user_daily_gift_historys.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "player/user_options.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/construction.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/ui_dead_end_checker.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/daily_gift_list_item.h"
#include "world/menu/marked_menu.h"

COMPONENT(PanelAttendance)
COMPONENT(ConsecutiveAttendanceListItem)
COMPONENT(PanelContinuousAttendance)

using EnumData::AttendType;
using EnumData::SpecialAttendType;

// Dates are compared with the server's time in UTC, so the clock of the device plays no part.
static DateTime Now() { return ServerTime::Now().ToUniversalTime(); }

static std::vector<const DailyGift*> GiftsOf(AttendType type) {
    // Keeps the order of the table, which ShowCalendar relies on when it gives the gifts to the
    // cells one by one.
    return Rows<DailyGift>().Where([=](const DailyGift& gift) { return gift.giftType == ToInt(type); });
}

// ---- The gift that is due

bool PanelAttendance::CheckDaily() { return Now() > Mine().info->lastAttendDateAdd1Day(); }

// A player who has never attended does not count as returning, however old the placeholder date
// is. For others the full days since the last attendance are counted: with a condition of 30 days,
// 29.9 days are cut to 29 and are not enough.
bool PanelAttendance::CheckReturnUser() {
    constexpr std::string_view never = "19000101";
    const DateTime lastDay = Mine().info->lastAttendDateAdd1Day() - TimeSpan::FromDays(1);
    return Mine().info->lastAttendDate != never && static_cast<int>((Now() - lastDay).totalDays()) >=
                                                       UserOptions::instance().CheckReturnUserConditionDays;
}

int PanelAttendance::GetMissedDays() {
    // The day after the last attendance is not missed yet, so one day is taken off: an absence of
    // 3 days means 2 missed ones, while 1 or 0 gives 0. AttendanceRepair::Ask multiplies the
    // result by the price per day.
    return std::max(0, Util::GetAbsenceDays(Mine().info->consecutiveAttendDate) - 1);
}

engine::Routine PanelAttendance::CheckToday() {
    // Only one branch runs, because the popup of the daily gift asks about missed days itself. The
    // second branch is for a player who has today's gift but left that question open.
    if (CheckDaily()) {
        co_await TakeTodaysGift();
    } else if (CheckAbsenceDays()) {
        if (PanelAttendance* const panel = Open()) panel->SelectTab("BtnConsecutive");
        co_await AttendanceRepair::Ask();
    }
}

engine::Routine PanelAttendance::ShowWithGifts() {
    // Noted before the request, since TakeTodaysGift opens the panel when it succeeds. Without
    // this the panel would be opened a second time here.
    const bool wasDue = CheckDaily();
    if (wasDue) co_await TakeTodaysGift();
    if (!wasDue || CheckDaily()) {  // a gift that was refused leaves the calendar to look at
        PanelAttendance* const panel = Open();
        if (panel && HasMilestone()) panel->SelectTab("BtnConsecutive");
    }
    // Waits for the panel to be closed, so that the event's gift does not come up over it. The
    // name must be the targetName used in Open. If no panel was opened, the wait ends at once.
    co_await engine::While([] { return UIComponents::instance().IsActiveInHierarchy("DailyGift"); });
    co_await PanelEventAttendance::CheckEventAttendance();
}
void PanelAttendance::ShowByUser() { UIComponents::instance().StartRoutine(ShowWithGifts()); }

bool PanelAttendance::HasMilestone() {
    // One milestone that can be collected is enough. The result decides both the jump to the tab
    // and the tag on its button.
    return UserOptions::instance().continuousDailyGiftEnabled() &&
           std::ranges::any_of(GiftsOf(AttendType::Consecutive), [](const DailyGift* gift) {
               return ConsecutiveAttendanceListItem::canGiveReward(*gift);
           });
}

engine::Routine PanelAttendance::TakeTodaysGift() {
    // The type is changed before the gift is asked for. If that fails, no gift is taken, so it
    // remains due and the next attempt goes through both steps again.
    if (CheckReturnUser()) {
        const Reply reply = co_await HttpRequest::SendAndWait("/user/changeUserType", {});
        if (!reply.success()) co_return;
    }
    const Reply reply = co_await HttpRequest::SendAndWait("/user/getAttendReward",
                                                          {{"ztlog", Mine().GetInfoUserDataForZtLog()}});
    if (!reply.success()) co_return;
    // Held as a Ref because the player may close the panel while the popup is awaited. The tabs
    // below may only be touched if it still exists.
    const engine::Ref panel = Open();
    co_await PopupAttendance::ShowTodaysGift();
    // With the option off, the routine ends after the first popup, and neither the special popup
    // nor a change of tab follows.
    if (!panel || !UserOptions::instance().continuousDailyGiftEnabled()) co_return;
    // Gifts for new and returning players go before milestones, as only one tab can be in front. A
    // waiting milestone still shows by the tag on its button.
    if (Mine().info->specialAttendType != SpecialAttendType::None) {
        panel->SelectTab("BtnNewMember");
        co_await PopupSpecialAttendance::ShowTodaysGift();
    } else if (HasMilestone()) {
        panel->SelectTab("BtnConsecutive");
    }
}

// ---- The panel

PanelAttendance* PanelAttendance::Open() {
    auto* const panel =
        Util::InstantiateOnUIRoot<PanelAttendance>(PrefabsLib::attendPanel(), {.targetName = "DailyGift"});
    if (panel) panel->ShowPanel();
    return panel;
}

void PanelAttendance::OnCreated() {
    // Both sources change what is drawn: the info holds the counts, and the history tells which
    // milestones were received.
    Mine().info->deserializeCallback.Add({this, &PanelAttendance::UpdateUI});
    Mine().dailyGiftHistorys->deserializeCallback.Add({this, &PanelAttendance::UpdateUI});
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "TabButtons");
    if (!tabs) return;
    const bool isNew = Mine().info->specialAttendType == SpecialAttendType::Newbie;
    Util::SetObjectVisible(tabs->object().Find("BtnNewMember"),
                           Mine().info->specialAttendType != SpecialAttendType::None);
    Util::SetUILabel(tabs->object().Find("BtnNewMember/Label"), isNew ? "신규" : "복귀");
    // The callback is added before the first tab is selected, because that selection is what sets
    // m_tab and asks for the first drawing.
    tabs->OnTabChanged.Add({this, &PanelAttendance::OnTabChanged});
    tabs->SelectTab("BtnNormal");
}
void PanelAttendance::OnDestroyed() {
    // Both callbacks belong to data that outlives the panel, so they must be removed with the same
    // object and method or they would call a panel that is gone.
    Mine().info->deserializeCallback.Remove({this, &PanelAttendance::UpdateUI});
    Mine().dailyGiftHistorys->deserializeCallback.Remove({this, &PanelAttendance::UpdateUI});
}
void PanelAttendance::ClosePanelImpl() { PendingEffectManager::instance().CallEffect(); }

void PanelAttendance::SelectTab(const char* name) {
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "TabButtons"))
        tabs->SelectTab(name);
}
void PanelAttendance::OnTabChanged(ZorvikButton& button) {
    // The object names of the buttons serve as keys. OnUpdate compares them with fixed strings, so
    // a renamed button would fall through to the ordinary calendar.
    m_tab = button.object().name();
    UpdateUI();
}

void PanelAttendance::OnUpdate() {
    // Clears the mark as it reads it, so several changes between two updates cost one drawing.
    if (!std::exchange(m_isOld, false)) return;
    const bool isSpecial = m_tab == "BtnNewMember", isConsecutive = m_tab == "BtnConsecutive";
    // The special tab goes by specialAttendType and the others by attendType, as a player has both
    // and they can differ.
    const bool isNew = isSpecial ? Mine().info->specialAttendType == SpecialAttendType::Newbie
                                 : Mine().info->attendType == AttendType::NewbieAttend;
    const bool isOrdinary = !isSpecial && Mine().info->attendType == AttendType::NormalAttend;
    // The order of the cases matters: the consecutive tab has its own title whatever the player's
    // type is. What is neither ordinary nor new is taken as returning.
    Util::SetUILabel(object().Find("Title/Label"), isConsecutive ? "연속 출석 보상"
                                                   : isOrdinary  ? "출석 보상"
                                                   : isNew       ? "신규 유저 출석 보상"
                                                                 : "복귀 유저 출석 보상");
    Util::SetObjectVisible(object().Find("TabButtons/BtnConsecutive/newtag"), HasMilestone());
    Util::SetObjectVisible(object().Find("Info"), !isSpecial);
    Util::SetUILabel(object().Find("Info"),
                     isConsecutive ? LocalizedText("{0}일 연속 출석 중", Mine().info->consecutiveAttendSeq)
                                   : LocalizedText("28일 출석을 완료하면 1일부터 출석이 다시 시작됩니다."));

    Util::SetObjectVisible(object().Find("Days"), !isConsecutive);
    Util::SetObjectVisible(object().Find("Milestones"), isConsecutive);
    engine::Object* const cycle = object().Find("ContinueDailyGift");
    Util::SetObjectVisible(cycle, !isConsecutive && !isSpecial);
    // Hidden first for all tabs, because only the special tab may show it again further down.
    Util::SetObjectVisible(object().Find("Welcome"), false);
    if (isConsecutive) return ShowMilestones();
    if (isSpecial) {
        const int type = ToInt(Util::GetAttendTypeBySpecialAttendType(Mine().info->specialAttendType));
        constexpr std::size_t week = 7;  // up to a week's gifts leave room for a picture
        // A calendar of 7 gifts still gets the picture, one of 8 does not.
        Util::SetObjectVisible(object().Find("Welcome"), GiftsOf(AttendType{type}).size() <= week);
        return ShowCalendar(type, Mine().info->specialAttendSeq);
    }
    ShowCalendar(ToInt(Mine().info->attendType), Mine().info->attendSeq);
    // Comes after the cycle was made visible above, since its UpdateUI may hide it again when the
    // option is off.
    if (cycle) cycle->Get<PanelContinuousAttendance>()->UpdateUI();
}

// Draws any of the calendars into one shared grid, keeping the cells that are there. Switching
// from 28 gifts to 7 removes the last 21 cells, and switching back adds them again.
void PanelAttendance::ShowCalendar(int giftType, int attendedDays) const {
    engine::Object* const grid = object().Find("Days/Scroll View/Grid");
    if (!grid) return;
    const auto gifts = GiftsOf(AttendType{giftType});
    // The cells must be destroyed at once: the loop watches childCount, which would not go down if
    // the removal were put off.
    while (grid->childCount() > static_cast<int>(gifts.size()))
        grid->Child(grid->childCount() - 1)->DestroyNow();
    for (int i = 0; i < static_cast<int>(gifts.size()); ++i) {
        // New cells are added at the end of the grid, so the cell at place i belongs to gift i in
        // either case.
        engine::Object* const cell =
            i < grid->childCount() ? grid->Child(i) : Util::InstantiateOn(PrefabsLib::attendListItem(), grid);
        if (!cell) return;
        const DailyGift& gift = *gifts[static_cast<std::size_t>(i)];
        cell->Get<DailyGiftListItem>()->SetDailyGift(gift.id);
        Util::SetObjectVisible(cell->Find("DailyCheck"), attendedDays >= gift.day);
    }
    // Has to follow the loop, as the number of cells may have changed.
    grid->Get<engine::Grid>()->Reposition();
    // The calendars share this list, and some are shorter than where another was scrolled to.
    if (auto* const list = grid->GetInParents<engine::ScrollView>()) list->RestrictWithinBounds(true);
}

// Gifts that were received stand last.
void PanelAttendance::ShowMilestones() const {
    auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Milestones/Scroll View/Grid");
    if (!grid) return;
    auto gifts = GiftsOf(AttendType::Consecutive);
    // False sorts before true, so the pair puts open milestones first and orders each group by
    // day. With day 10 received and days 30 and 50 open, the order is 30, 50, 10.
    std::ranges::sort(gifts, {}, [](const DailyGift* gift) {
        return std::pair(ConsecutiveAttendanceListItem::isRecieved(*gift), gift->day);
    });
    // The list holds pointers to table rows, so it can be moved into the grid while the gifts
    // themselves stay where they are.
    grid->ChangeItem(std::move(gifts));
}

// ---- A milestone

void ConsecutiveAttendanceListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickGetReward", &ConsecutiveAttendanceListItem::OnClickGetReward);
}

static bool IsIn(const DailyGift& gift, EnumData::DailyGiftState state) {
    return Mine().dailyGiftHistorys->CheckState(gift.id, state);
}
bool ConsecutiveAttendanceListItem::isRecieved(const DailyGift& gift) {
    return IsIn(gift, EnumData::DailyGiftState::Recieved);
}
bool ConsecutiveAttendanceListItem::canGiveReward(const DailyGift& gift) {
    // A milestone can be collected if the count has reached its day or if the history marks it as
    // achieved. So a player whose count went back to 3 can still collect day 30 if it was achieved
    // before. One that was received is refused in both cases.
    return !isRecieved(gift) && (Mine().info->consecutiveAttendSeq >= gift.day ||
                                 IsIn(gift, EnumData::DailyGiftState::Achievemnt));
}

static std::vector<RewardInfo> RewardsOf(const DailyGift& gift) {
    // The same country index must be used for the reward and its type, as the two columns belong
    // together.
    const auto country = static_cast<std::size_t>(Util::GetCountryCodeIndex());
    return RewardInfo::GetRewardInfos(gift.reward[country], EnumData::RewardType{gift.type[country]});
}

// Returns an iterator into the caller's list, or its end if there is no gold. The list must be
// kept alive and unchanged while the iterator is in use.
static auto FindGold(std::vector<RewardInfo>& rewards) {
    return std::ranges::find_if(rewards, [](const RewardInfo& reward) {
        return reward.type == RewardInfo::Type::Good && Util::IsGoldGoodsType(EnumData::GoodsType{reward.id});
    });
}
// Returns true only if the gold was really drawn. If the place is missing the answer is false, and
// the callers then show the gold among the ordinary rewards.
bool ConsecutiveAttendanceListItem::ShowGold(engine::Object* place, const DailyGift& gift) {
    auto rewards = RewardsOf(gift);
    const auto gold = FindGold(rewards);
    Util::SetObjectVisible(place, gold != rewards.end());
    if (!place || gold == rewards.end()) return false;
    constexpr int daysOfPicture = 200;  // the heap of gold grows after so many days
    // Days 1 to 200 use picture 01 and days 201 to 400 use 02. Taking 1 off before the division
    // keeps day 200 in the first group.
    Util::SetUITexture(
        place->Find("Picture"),
        SpritesLib::GetShopIcon(Format("cashitem_gold_{0:00}", (gift.day - 1) / daysOfPicture + 1)));
    // A reward without a fixed count has a range, and its lower end is shown: 100 to 300 appears
    // as 100.
    const int amount = gold->count >= 1 ? gold->count : std::min(gold->min, gold->max);
    Util::SetUILabel(place->Find("Value"), {"금전 {0}", Util::Commify(amount)});
    return true;
}

// The grid hands a row one milestone after another, so each part has to be set on every call, or
// something of the previous milestone would remain.
void ConsecutiveAttendanceListItem::UpdateData(const DailyGift* const& gift) {
    m_gift = gift;
    Util::SetUILabel(object().Find("Title"), {"{0}일 연속 출석 보상", gift->day});
    auto others = RewardsOf(*gift);
    // Gold that has its own picture is taken out of the list, so it does not appear twice. Erasing
    // is valid because ShowGold returns true only if the same rewards contain gold.
    if (ShowGold(object().Find("Gold"), *gift)) others.erase(FindGold(others));
    Util::AddRewardUI(object().Find("Items"), others, {.scale = 0.7f, .depth = 10, .showLimit = 4});
    Util::SetObjectVisible(object().Find("Clear"), isRecieved(*gift));
    // Only matters for a milestone that can't be collected and wasn't received. Its day is then
    // above the count, so the number in the message is at least 1.
    const int left = gift->day - Mine().info->consecutiveAttendSeq;
    object()
        .Find("BtnReceive")
        ->GetOrAdd<UIDeadEndChecker>()
        ->SetDimmed(!canGiveReward(*gift),
                    isRecieved(*gift) ? LocalizedText("이미 수령하였습니다.")
                                      : LocalizedText("{0}일 연속 출석 후 획득할 수 있습니다!", left));
}

// The gift is held by reference across the request, so it must be a row of the table and not
// something that belongs to the list item.
static engine::Routine TakeMilestone(const DailyGift& gift) {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/user/getConsecutiveAttendReward", {{"daily_gift_id", gift.id}});
    if (!reply.success()) co_return;
    // One milestone fewer is waiting now, so the marks on the menu are worked out again before the
    // reward is shown.
    MarkedMenu::UpdateAlarms();
    auto rewards = RewardsOf(gift);
    for (RewardInfo& reward : rewards) reward.isMail = true;
    PopupGetReward::Show(rewards);
}
// Needs a row that UpdateData has filled. The gift is picked at the moment of the click.
void ConsecutiveAttendanceListItem::OnClickGetReward() {
    // The grid runs the routine: the row may show another milestone when the answer comes.
    object().parent()->Get<UIReuseGrid>()->StartRoutine(TakeMilestone(*m_gift));
}

// ---- The week

void PanelContinuousAttendance::UpdateUI() {
    const bool isOn = UserOptions::instance().continuousDailyGiftEnabled();
    object().SetActive(isOn);
    if (!isOn) return;
    constexpr int days = 7;
    // The day's count begins at midnight, before the gift is taken.
    const int taken =
        Mine().dailyCounts->GetConsequenceAttendanceSeqNum() - (PanelAttendance::CheckDaily() ? 1 : 0);
    // The bar spans the 6 steps between 7 days: 1 day taken gives 0, 4 give 0.5 and 7 give 1. With
    // none taken the value would be negative, so it is held at 0.
    if (auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(&object(), "Slider"))
        bar->SetValue(std::max(0.0f, static_cast<float>(taken - 1) / (days - 1)));
    for (int day = 1; day <= days; ++day) {
        // The cells are found by the names "1" to "7". The first one without a cell or a gift ends
        // the loop, and later days stay untouched.
        const engine::Object* const cell = object().Find(std::to_string(day));
        const DailyGift* const gift = Util::GetDailyGift(day, AttendType::Continuous);
        if (!cell || !gift) break;
        Util::AddRewardUI(cell->Find("Reward"), RewardsOf(*gift),
                          {.scale = 0.7f, .depth = 5, .showFirstOne = true});
        Util::SetUILabel(cell->Find("Day"), {"{0}일차", day});
        Util::SetObjectVisible(cell->Find("Special"), gift->eventgiftgrade == 1);
        // Dims the days that are already taken. If the count is 3 and today's gift is still due,
        // taken is 2, so days 1 and 2 are dimmed and day 3 stays bright.
        Util::SetObjectVisible(cell->Find("Dim"), taken >= day);
    }
}
