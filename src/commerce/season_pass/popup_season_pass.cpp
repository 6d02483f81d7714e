/*
 * Shows the levels of the running season pass with their normal and elite rewards, lets the player
 * take them, and keeps the button that opens this popup. What is shown comes from the player's
 * season pass data. When that data is read anew, a callback only marks the popup as old, and the
 * next OnUpdate redraws it and hands the grid a fresh list of levels. A press in a cell climbs to
 * the popup, which sends the request and works out what was gained by comparing the taken levels
 * before and after it.
 */
#include "commerce/season_pass/popup_season_pass.h"

#include "commerce/season_pass/popup_season_pass_pay.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/seasons.h"
#include "engine/widgets/progress_bar.h"
#include "net/server_time.h"
#include "player/goods/user_season_passes.h"
#include "player/my_user_data.h"
#include "social/missions/panel_daily_common_mission.h"
#include "ui/cells.h"
#include "ui/construction.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(PopupSeasonPass)
COMPONENT(SeasonPassListItem)
COMPONENT(SeasonPassButton)

using SeasonPassUIUtil::Track;

void PopupSeasonPass::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnPassButton", &PopupSeasonPass::OnPassButton);
    type.Operation("OnMissionButton", &PopupSeasonPass::OnMissionButton);
    type.Operation("OnPurchaseButton", &PopupSeasonPass::OnPurchaseButton);
}

// The pass must be set before OnUpdate, which does nothing without one. OnUpdate is called here by
// hand because the grid needs its rows before it can be moved to one of them. The row counts from
// 0 and the levels from 1, so the lower of the two taken levels points at the first level still to
// be taken on that track: with 7 normal and 3 elite taken, row 3 is level 4. When all is taken,
// maxLevel - 1 keeps it on the last row.
engine::Routine PopupSeasonPass::Open() {
    const SeasonPass* const pass = SeasonPassUIUtil::FindRunningPass();
    if (!pass || !co_await SeasonPassUIUtil::RequestInfo()) co_return;
    auto* const popup = Util::InstantiateOnUIRoot<PopupSeasonPass>(PrefabsLib::popupSeasonPass());
    if (!popup) co_return;
    popup->m_pass = pass;
    popup->ShowPanel();
    popup->OnUpdate();
    if (auto* const grid = popup->object().GetInChildren<UIReuseGrid>(true))
        grid->SetPostion(std::min({SeasonPassUIUtil::TakenLevel(Track::normal),
                                   SeasonPassUIUtil::TakenLevel(Track::elite), pass->maxLevel - 1}));
}
void PopupSeasonPass::OnCreated() {
    Mine().userSeasonPasses->deserializeCallback.Add({this, &PopupSeasonPass::UpdateUI});
    Mine().userSeasonPasses->deserializeCashShopInfoCallback.Add({this, &PopupSeasonPass::UpdateUI});
}
// The callbacks hold a bare pointer to this popup, so the same pairs that OnCreated added have to
// go before it does.
void PopupSeasonPass::OnDestroyed() {
    Mine().userSeasonPasses->deserializeCallback.Remove({this, &PopupSeasonPass::UpdateUI});
    Mine().userSeasonPasses->deserializeCashShopInfoCallback.Remove({this, &PopupSeasonPass::UpdateUI});
}

// ---- Display

static int SoldiersSpent(const SeasonPass& pass, Track track) {
    int spent = 0;
    // A reward counts as paid for once its level isn't above the track's taken level. Nothing else
    // records the spending, so it is summed anew from the table.
    for (const SeasonPassReward* const reward : SeasonPassUIUtil::RewardsOf(pass, track))
        if (reward->rewardVal <= SeasonPassUIUtil::TakenLevel(track)) spent += reward->costVal;
    return spent;
}

// The pass isn't sold in the last days of a month, which are too short for it.
static bool IsOnSale() {
    const DateTime today = Util::GetGMTTime(ServerTime::Now()).date();
    // Going back to the first of the month before adding one keeps the length of the months out of
    // it. On 28 January this gives 1 February, 4 days ahead; less one, 3 full days remain after
    // today, and the pass is on sale if purchaseLastDay is 3 or less. On the 31st the count is 0.
    const DateTime nextMonth = (today - TimeSpan::FromDays(today.day() - 1)).AddMonths(1);
    return !Mine().userSeasonPasses->cashshopItemPurchased() &&
           static_cast<int>((nextMonth - today).totalDays()) - 1 >= Mine().userSeasonPasses->purchaseLastDay;
}

void PopupSeasonPass::OnUpdate() {
    // The pass is tested first, so that the mark stays set until there is something to draw.
    // Clearing it in the same step makes several changes between two updates cost one redraw.
    if (!m_pass || !std::exchange(m_isOld, false)) return;
    const auto& record = Mine().userSeasonPasses->GetCurrentSeasonPass();
    // At least 1, since it divides below, both for the remainder and for the bar.
    const int level = Mine().userSeasonPasses->GetCurrentLevel(), most = std::max(m_pass->maxExp, 1);
    // The record's experience runs on over the levels, and the remainder is the part within the
    // present one: 250 with 100 to a level shows 50 / 100. At the highest level the bar stays
    // full, and without a record it is empty.
    const int exp = level >= m_pass->maxLevel ? most : (record ? record->exp : 0) % most;
    Util::SetUILabel(object().Find("Title/Label"), m_pass->title);
    Util::SetUILabel(object().Find("Desc"), m_pass->textMessage);
    const auto start = DateTime::Parse(m_pass->startDate), end = DateTime::Parse(m_pass->endDate);
    if (start && end)
        Util::SetUILabel(object().Find("Period"), {"이벤트 기간 {0}월 {1}일 ~ {2}월 {3}일", start->month(),
                                                   start->day(), end->month(), end->day()});
    Util::SetUILabel(object().Find("Level"), {"LV {0}", level});
    Util::SetUILabel(object().Find("Gauge/Value"), {"{0} / {1}", Util::Commify(exp), Util::Commify(most)});
    if (auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(&object(), "Gauge"))
        bar->SetValue(static_cast<float>(exp) / static_cast<float>(most));
    // Soldiers aren't stored but worked out: those earned by the levels reached, less those spent.
    // With 10 a level, level 5 and 16 spent, 34 are left. The elite below follow the same rule
    // with their own points.
    Util::SetUILabel(
        object().Find("Trainees"),
        {"훈련병 {0}", Util::Commify(m_pass->getTrainPoint * level - SoldiersSpent(*m_pass, Track::normal))});
    Util::SetUILabel(
        object().Find("Elite"),
        {"정예병 {0}", Util::Commify(m_pass->getPaidPoint * level - SoldiersSpent(*m_pass, Track::elite))});
    // The button goes in the last days of the month as well as after buying, while the description
    // goes only after buying.
    Util::SetObjectVisible(object().Find("BtnPurchase"), IsOnSale());
    Util::SetObjectVisible(object().Find("PurchaseDesc"), !Mine().userSeasonPasses->cashshopItemPurchased());
    Util::SetButtonEnable(object().Find("BtnClear"), SeasonPassUIUtil::HasReward(*m_pass));
    ShowLevels();
}

// Builds one row for each level, also for those without a reward, whose halves stay null. A reward
// goes to the row rewardVal - 1, and one outside of 1 to maxLevel is left out, as it would fall
// outside the list. If two rewards of a track share a level, the later one stays.
void PopupSeasonPass::ShowLevels() {
    auto* const grid = object().GetInChildren<UIReuseGrid>(true);
    if (!grid) return;
    std::vector<Level> levels(static_cast<std::size_t>(std::max(m_pass->maxLevel, 0)));
    for (std::size_t i = 0; i < levels.size(); ++i) levels[i].level = static_cast<int>(i) + 1;
    const auto place = [&](Track track, const SeasonPassReward* Level::*half) {
        for (const SeasonPassReward* const reward : SeasonPassUIUtil::RewardsOf(*m_pass, track))
            if (reward->rewardVal >= 1 && reward->rewardVal <= m_pass->maxLevel)
                levels[static_cast<std::size_t>(reward->rewardVal) - 1].*half = reward;
    };
    place(Track::normal, &Level::normal);
    place(Track::elite, &Level::elite);
    grid->ChangeItem(std::move(levels));
}

void SeasonPassListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnCompleteNormalButton", &SeasonPassListItem::OnCompleteNormalButton);
    type.Operation("OnCompleteEliteButton", &SeasonPassListItem::OnCompleteEliteButton);
}
void SeasonPassListItem::UpdateData(const PopupSeasonPass::Level& level) {
    // Kept because the buttons' operations read it when they are pressed.
    m_level = level;
    Util::SetUILabel(object().Find("Level"), {"LV {0}", level.level});
    Util::SetObjectVisible(object().Find("Dim"), level.level > Mine().userSeasonPasses->GetCurrentLevel());
    ShowHalf("Normal", level.normal, Track::normal);
    ShowHalf("Elite", level.elite, Track::elite);
}
// A gate of one of five kinds stands before each reward.
static std::string GateOf(int level) {
    // The kinds repeat after five levels: level 4 has kind 5, level 5 has kind 6, and level 6
    // begins again with kind 1.
    constexpr int kinds[] = {1, 2, 3, 5, 6};
    return Format("icon_thousand_gate{0:00}", kinds[(level - 1) % std::size(kinds)]);
}
// A cell can be given another level later, so whatever depends on the reward is set both ways,
// shown or hidden, and nothing of the former level stays. A half without a reward is hidden with
// its button; this matters, as taking a null reward means asking for all of them.
void SeasonPassListItem::ShowHalf(const char* path, const SeasonPassReward* reward, Track track) const {
    engine::Object* const half = object().Find(path);
    Util::SetObjectVisible(half, reward != nullptr);
    if (!half || !reward) return;
    const bool isTaken = reward->rewardVal <= SeasonPassUIUtil::TakenLevel(track);
    Util::SetUITexture(half->Find("Tower"), SpritesLib::GetThousandGateTexture(
                                                GateOf(reward->rewardVal) + (isTaken ? "_destroyed" : "")));
    Util::SetObjectVisible(half->Find("Lock"),
                           track == Track::elite && !Mine().userSeasonPasses->cashshopItemPurchased());
    constexpr int special = 3;
    Util::SetObjectVisible(half->Find("Special"), reward->rewardType == special);
    Util::AddRewardUI(half->Find("Items"),
                      RewardInfo::GetRewardInfos(reward->rewardID, EnumData::RewardType::Normal),
                      {.scale = 0.62f, .depth = 10});
    Util::SetObjectVisible(half->Find("Btn"), !isTaken);
    Util::SetButtonEnable(half->Find("Btn"), SeasonPassUIUtil::CanTake(reward, track));
    Util::SetObjectVisible(half->Find("Complete"), isTaken);
}
// The cell keeps no pointer to its popup but looks for it among the objects above. The request
// then runs as the popup's routine, not the cell's.
void SeasonPassListItem::Take(const SeasonPassReward* reward) const {
    for (const engine::Object* above = &object(); above; above = above->parent())
        if (auto* const popup = above->Get<PopupSeasonPass>()) return popup->Take(reward);
}

// ---- The player's actions

void PopupSeasonPass::OnMissionButton() { PanelDailyCommonMission::Show(); }
// Hands over the season on display, so that the sale can be refused if another one runs by now.
void PopupSeasonPass::OnPurchaseButton() { PopupSeasonPassPay::Show(m_pass); }

engine::Routine PopupSeasonPass::Request(const SeasonPassReward* reward) {
    // Noted before the request, because the difference to the levels after it tells what was
    // gained. Index 0 is normal and 1 is elite, which the comparison below relies on.
    const int before[] = {SeasonPassUIUtil::TakenLevel(Track::normal),
                          SeasonPassUIUtil::TakenLevel(Track::elite)};
    RequestArguments arguments;
    // Without a reward the arguments stay empty, which asks for all that wait.
    if (reward)
        arguments = {{"reward_id", reward->id},
                     {reward->costType == static_cast<int>(Track::normal) ? "isNormal" : "isElite", true}};
    const Reply reply = co_await HttpRequest::SendAndWait("/seasonpass/getReward", arguments);
    if (!SeasonPassUIUtil::CheckResponse(reply)) {
        if (reply.errorType() == "seasonOver") ClosePanel();
        co_return;
    }
    if (!Mine().userSeasonPasses->GetCurrentSeasonPass()) {  // a new month has begun
        SeasonPassUIUtil::ShowErrorMessage("seasonOver");
        ClosePanel();
        co_return;
    }
    std::vector<RewardInfo> taken;
    // Collects the rewards above the old taken level and up to the new one: from 3 to 5, those of
    // levels 4 and 5. This works alike for one reward and for all, and shows nothing if no level
    // was gained.
    for (const Track track : {Track::elite, Track::normal})
        for (const SeasonPassReward* const each : SeasonPassUIUtil::RewardsOf(*m_pass, track))
            if (each->rewardVal > before[track == Track::elite] &&
                each->rewardVal <= SeasonPassUIUtil::TakenLevel(track))
                std::ranges::copy(RewardInfo::GetRewardInfos(each->rewardID, EnumData::RewardType::Normal),
                                  std::back_inserter(taken));
    if (!taken.empty()) PopupGetReward::Show(RewardInfo::DistinctRewards(taken));
    UpdateUI();
}

// ---- The button

void SeasonPassButton::Describe(engine::ComponentClass& type) {
    type.Operation("OpenSeasonPass", &SeasonPassButton::Open);
}
void SeasonPassButton::OnCreated() {
    Mine().userSeasonPasses->deserializeCallback.Add({this, &SeasonPassButton::UpdateNewTag});
    UpdateNewTag();
}
void SeasonPassButton::OnDestroyed() {
    Mine().userSeasonPasses->deserializeCallback.Remove({this, &SeasonPassButton::UpdateNewTag});
}
// The server tells whether the player has bought the pass, by which more rewards can be taken.
void SeasonPassButton::OnStarted() {
    // HttpRequest runs the routine, so the button may be gone when the answer comes. That is why
    // AskForTicket holds a Ref and tests it after the wait, before touching the button.
    if (SeasonPassUIUtil::FindRunningPass()) HttpRequest::instance().StartRoutine(AskForTicket(this));
}
engine::Routine SeasonPassButton::AskForTicket(engine::Ref<SeasonPassButton> button) {
    const bool isKnown = co_await SeasonPassUIUtil::RequestInfo(false);
    if (!button) co_return;
    if (isKnown)
        button->UpdateNewTag();
    else
        Util::ShowInRow(button->object(), false);
}

// The button shows only while a pass runs whose maxExp is at least 1. It is called again whenever
// the season data is read, so it also brings back or hides the button when the season changes.
void SeasonPassButton::UpdateNewTag() {
    const SeasonPass* const pass = SeasonPassUIUtil::FindRunningPass();
    object().SetActive(pass && pass->maxExp >= 1);
    if (pass) Util::SetUILabel(object().Find("Name"), pass->title);
    Util::SetObjectVisible(object().Find("newtag"), pass && SeasonPassUIUtil::HasReward(*pass, m_seenLevel));
}
void SeasonPassButton::Open() {
    // Set before UpdateNewTag, which passes it on to HasReward to decide about the tag. It lives
    // only as long as this button, and a new one starts from 0.
    m_seenLevel = Mine().userSeasonPasses->GetCurrentLevel();
    UpdateNewTag();
    StartRoutine(PopupSeasonPass::Open());
}
