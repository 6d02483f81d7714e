/*
 * Runs the panels of the world boss screen: the altar where goods are offered and the seal is
 * broken, the boss with its ranking and the way into battle, the rows of past phases, and two
 * popups on passives and damage rewards. Requests follow one path: a click starts a routine unless
 * one is running, the reply goes into BossTrial() through Deserialize, and the panel draws itself
 * from there. Altar and boss never switch places themselves; they ask PopupWorldboss to decide.
 * Both also refresh each second, as phases begin and end while they are open.
 */
#include "modes/world_boss/world_boss_panels.h"

#include "battle/deck/battle_deck.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/looks/portraits.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "data/tables/units.h"
#include "data/tables/world_boss.h"
#include "engine/objects/template_machine.h"
#include "engine/objects/tween.h"
#include "modes/enemy_passives.h"
#include "modes/world_boss/popup_worldboss.h"
#include "modes/world_boss/world_boss_battle.h"
#include "modes/world_boss/world_boss_shop.h"
#include "modes/world_boss/worldboss_data_set.h"
#include "net/server_time.h"
#include "player/goods/user_season_passes.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "script/xml_importer.h"
#include "ui/construction.h"
#include "ui/effects.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/popup_center.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/user_ranking_ui.h"

COMPONENT(UIWorldBossContribution)
COMPONENT(UIWorldBossState)
COMPONENT(WorldBossHistoryListItem)
COMPONENT(PopupBossInfo)
COMPONENT(PopupWorldbossDamageReward)

using EnumData::GoodsType;
using Worldboss::SeasonStatus;
using IdType = PopupLevelPlusMethod::IdType;
namespace Rules = Worldboss::WorldBossUtil;

// Takes the base type, so a contribution and an instance can both be looked up. Null goes in and
// comes out as null, which lets callers pass the current phase unchecked.
static const WorldBoss* RowOf(const WorldBossOfPhase* phase) {
    return phase ? Rows<WorldBoss>()[phase->worldbossId] : nullptr;
}
// Goes up to the screen, which alone knows both panels. It may switch off the panel that called,
// so callers do this last.
static void UpdateStatus(const engine::Object& panel) {
    if (auto* const popup = panel.GetInParents<PopupWorldboss>()) popup->UpdateStatus();
}

// ---- The altar

void UIWorldBossContribution::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickGive", &UIWorldBossContribution::OnClickGive);
    type.Operation("OnClickRelease", &UIWorldBossContribution::OnClickRelease);
}
void UIWorldBossContribution::OnEnabled() {
    CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &UIWorldBossContribution::UpdateUI});
}
void UIWorldBossContribution::OnDisabled() {
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &UIWorldBossContribution::UpdateUI});
}

static int OfferingsLeft() {
    const WorldBoss* const boss = RowOf(BossTrial().curContribution());
    const WorldBossPhaseInfo* const mine = BossTrial().curPhaseInfo();
    // A player without a record has paid nothing yet. With a limit of 10 and 4 paid, 6 are left;
    // without a boss row the answer is 0, which also disables the Give button.
    return boss ? std::max(0, boss->personUncoverCount - (mine ? mine->paymentPoint : 0)) : 0;
}

// Called each second: the next phase can begin while the panel is open.
void UIWorldBossContribution::UpdateUI() const {
    const WorldBoss* const boss = RowOf(BossTrial().curContribution());
    const WorldBossPhaseInfo* const mine = BossTrial().curPhaseInfo();
    const bool hasPass = Mine().userSeasonPasses->cashshopItemPurchased();
    const int left = OfferingsLeft();
    // Without a record for the phase the count is worked out here: 3 tickets with the season pass,
    // 1 without. Once there is a record, its own count is used.
    const int tickets = !boss ? 0 : mine ? mine->remainParticipationCount() : hasPass ? 3 : 1;
    Util::SetUITexture(
        object().Find("Face"),
        boss ? SpritesLib::GetPortrait(SpritesLib::GetFacePathWithUnitID(boss->bossUnitID)) : nullptr);
    Util::SetUILabel(object().Find("Give/Count"), left > 0 ? Util::payable : Util::lacking,
                     {"{0}/{1}", left, boss ? boss->personUncoverCount : 0});
    Util::SetUILabel(object().Find("Tickets"), {"보유 참가권 x {0}", tickets});
    UpdateTimer();
}

static LocalizedText TextOfContribution(SeasonStatus status, DateTime now) {
    const WorldBossServerSeason* const season = BossTrial().Season();
    const WorldBossContribution* const contribution = BossTrial().curContribution();
    const WorldBossInstance* const instance = BossTrial().curInstance();
    const auto until = [now](DateTime date) { return Rules::getTimeText(date - now).Build(); };
    switch (status) {
        case SeasonStatus::WaitContribution:
            // The date of the contribution is used if there is one; otherwise the next start is
            // calculated from the season. WaitInstance below does the same with the instance.
            return {"시련의 거울을 복구하고 있습니다.\n{0}",
                    Rules::GetClockText((contribution ? contribution->startDate
                                                      : Rules::calcNextContributionStart(season, now)) -
                                        now)};
        case SeasonStatus::Contribution:
            return {"약 {0} 후 공납 완료 예정", until(contribution->completeDate)};
        case SeasonStatus::WaitInstance:
            return {"{0} 뒤 시련이 시작됩니다!",
                    until(instance ? instance->startDate : Rules::calcNextInstanceStart(contribution))};
        case SeasonStatus::Instance:
            return "봉인을 풀고 시련을 극복하세요!";
        case SeasonStatus::WaitSeasonOff:
        case SeasonStatus::SeasonOff: {
            const std::string over = LocalizedText("이번 시기의 시련이 모두 종료되었습니다.").Build();
            // Both end states share this text. What differs is the date: until offDate the line
            // counts down to the rewards, from then on it says that they can be received.
            const bool canReceive = season->offDate <= now;
            const LocalizedText rewards =
                canReceive ? LocalizedText("논공행상을 통해 보상을 수령할 수 있습니다.")
                           : LocalizedText("{0} 후 논공행상을 통해 보상을 수령할 수 있습니다.",
                                           until(season->offDate));
            return {"{0}\n{1}", over, rewards.Build()};
        }
        case SeasonStatus::NotActive:
            return "Pelbow의 시련이 시작되지 않았습니다.";
        case SeasonStatus::None:
            break;
    }
    return {};
}

// Redraws all that depends on the clock. Open and Give exclude each other: the seal can be broken
// while the instance runs, and at other times the offering button stands there, enabled during the
// contribution while offerings are left.
void UIWorldBossContribution::UpdateTimer() const {
    const DateTime now = ServerTime::Now();
    const WorldBossContribution* const contribution = BossTrial().curContribution();
    const SeasonStatus status = Rules::getSeasonStatus();
    Util::SetUILabel(object().Find("Text"), TextOfContribution(status, now));
    Util::SetObjectVisible(object().Find("Open"), status == SeasonStatus::Instance);
    if (auto* const mirror = object().Get<engine::TemplateMachine>())
        mirror->Set("ActivateWorldBoss", status == SeasonStatus::Instance);
    Util::SetObjectVisible(object().Find("Give"), status != SeasonStatus::Instance);
    Util::SetButtonEnable(object().Find("Give"), status == SeasonStatus::Contribution && OfferingsLeft() > 0);

    double share = 0;
    // Equal or reversed dates would make the division meaningless, so the share stays 0. Otherwise
    // 90 minutes of 6 hours give 0.25, and the clamp holds times outside the span at 0 or 1.
    if (contribution && contribution->completeDate > contribution->startDate)
        share = std::clamp((now - contribution->startDate).totalSeconds() /
                               (contribution->completeDate - contribution->startDate).totalSeconds(),
                           0.0, 1.0);
    Util::SetUIGauge(object().Find("Time/Fill"), static_cast<float>(share));
    // Rounded down, so that 99.9 reads 99% and 100% appears when the time is really over. The
    // gauge above keeps the exact share.
    Util::SetUILabel(object().Find("Time/Value"), {"{0:0.##}%/{1:0.##}%", std::floor(share * 100), 100});
}

// Lists what the player can offer now: rows of this season of which he owns at least one unit.
// Owning less than the cost is enough to be listed; Give checks the amount later.
std::vector<UIWorldBossContribution::Offering> UIWorldBossContribution::GetItemDatas() {
    std::vector<Offering> all;
    const WorldBossServerSeason* const season = BossTrial().Season();
    if (!season) return all;
    for (const WorldBossOffering& row : Rows<WorldBossOffering>()) {
        // An id of 0 in the list makes the row valid in every season.
        if (!std::ranges::any_of(row.seasonId, [&](int id) { return id == 0 || id == season->seasonId; }))
            continue;
        const Item* const item = Rows<Item>()[row.itemId];
        // Item 0 marks a row that is paid in goods, and goodsType then says which. A row that
        // names an item missing from the table is skipped.
        const bool isGoods = row.itemId == 0;
        if (!isGoods && !item) continue;
        const int owned =
            isGoods ? Util::GetOwnedGoods(GoodsType{row.goodsType}) : Util::GetItemCount(row.itemId);
        // The last field of goods is the id of the offering row. It comes back as goods.index, by
        // which m_chosen remembers the choice and the server is told what is offered.
        if (owned > 0)
            all.push_back({{isGoods ? IdType::Goods : IdType::Item, isGoods ? row.goodsType : row.itemId,
                            owned, row.id},
                           row.count,
                           std::string(isGoods ? Util::GetGoodsTypeName(GoodsType{row.goodsType})
                                               : std::string_view(item->name))});
    }
    // Sorted by kind and id, so the order doesn't depend on the table. The first entry matters:
    // Give falls back on it when nothing was chosen.
    std::ranges::sort(all, {},
                      [](const Offering& each) { return std::pair(each.goods.type, each.goods.id); });
    return all;
}

void UIWorldBossContribution::OnClickGive() {
    // One request at a time: a second click while the popup is open or the server is working does
    // nothing. The other click handlers with m_request follow the same rule.
    if (!m_request.IsRunning()) m_request = StartRoutine(Give());
}
// Asks again after the player has looked for other goods, and when the amount can't be paid.
engine::Routine UIWorldBossContribution::Give() {
    const int most = OfferingsLeft();
    if (most <= 0) co_return;
    // Stays unchanged for the whole routine, which chosen depends on, since it points into this
    // list.
    const std::vector<Offering> offerings = GetItemDatas();
    if (offerings.empty()) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "선택한 공납품의 수량이 부족합니다.");
        co_return;
    }
    // Shared with the button handlers in AskForAmount and kept outside the loop, so the slider
    // comes back where the player left it after he has changed the goods or couldn't pay.
    const auto amount = std::make_shared<int>(1);
    const Offering* chosen = nullptr;
    for (;;) {
        // Looked up on each round, because the list of goods may have changed m_chosen. If the
        // goods chosen earlier are no longer owned, the first offering takes their place.
        const auto last =
            std::ranges::find(offerings, m_chosen, [](const Offering& each) { return each.goods.index; });
        chosen = last == offerings.end() ? &offerings.front() : &*last;
        const PopupAnswer answer = co_await AskForAmount(*chosen, most, amount);
        if (answer == PopupAnswer::second) {
            std::vector<PopupLevelPlusMethod::ItemData> goods;
            for (const Offering& each : offerings) goods.push_back(each.goods);
            const engine::Ref list = PopupLevelPlusMethod::Show(
                "공납 도구 변경", goods, chosen->goods,
                {this, [this](const PopupLevelPlusMethod::ItemData& other) { m_chosen = other.index; }});
            // The reference turns false when the list is gone. Asking again before that would put
            // the amount popup up beside an open list.
            co_await engine::While([list] { return static_cast<bool>(list); });
            continue;
        }
        // Closing the popup, or failing to create it, ends the routine here without a request.
        if (answer != PopupAnswer::third) co_return;
        // The slider goes up to the offerings left, not to what can be paid, so the price is
        // checked here. Three at a cost of 20 need 60; with 50 in hand the notice appears and the
        // question comes again.
        if (*amount * chosen->cost <= chosen->goods.count) break;
        co_await WaitForAnswer(PanelPopup1BtnConfirm::ShowPopup(
            "알림", "선택한 공납품의 수량이 부족합니다.",
            {.depthGrade = DepthManager::Grade::Urgent1st, .ignoreTappingOutside = true}));
    }
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/worldboss/contributeItem", {{"offering_id", chosen->goods.index}, {"amount", *amount}});
    if (!reply.success()) co_return;
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::WORLDBOSS_CONTRIBUTION_PAY, 0,
                                             *amount);
    CommonMissionsDistribution::CheckMissions();
    // Must come before UpdateUI, which reads the offerings and tickets from BossTrial().
    BossTrial().Deserialize(reply);
    UpdateUI();
    // The player sees what he has gained even when he leaves the altar before its effect is over.
    const auto showGain = [](engine::Ref<engine::Object> effect,
                             std::vector<RewardInfo> gain) -> engine::Routine {
        // Both arguments are taken by value and the lambda captures nothing, because the routine
        // runs on after Give has ended and its locals are gone. A capture would live in the lambda
        // object and be lost with it.
        co_await engine::While([effect] { return effect && effect->IsActive(); });
        PopupGetReward::Show(gain);
    };
    // Started on HttpRequest and not on this panel, so that it isn't tied to the panel's life.
    HttpRequest::instance().StartRoutine(showGain(Util::PlayOn(PrefabsLib::fxWorldBossGive(), &object()),
                                                  RewardInfo::Deserialize(reply.body().Object("rewards"))));
}
engine::RoutineOf<PopupAnswer> UIWorldBossContribution::AskForAmount(Offering chosen, int most,
                                                                     std::shared_ptr<int> amount) {
    const auto& [goods, cost, name] = chosen;
    const Price price =
        goods.type == IdType::Item ? Price::OfItem(goods.id, cost) : Price(GoodsType{goods.id}, cost);
    const engine::Ref popup = PanelPopup3Buttons::CreateInstance();
    if (!popup) co_return PopupAnswer::none;
    popup->DepthGrade = DepthManager::Grade::Urgent5th;
    popup->SetTitle("공납에 사용할 물품을 선택합니다.");
    popup->SetButton2("공납품 변경");
    popup->SetButton3("공납", price);
    // most is at least 1 here, as Give leaves earlier when nothing is left, so the range from 1 to
    // most isn't empty.
    popup->SetSlider(
        {.min = 1, .max = most, .value = *amount}, {}, {cost, goods.count},
        {"{0}을(를) 사용해 시련에 참가할 수 있는 참가권을 얻습니다.", LocalizedText(name).Build()});
    // Both buttons store the slider: the third to pay that amount, the second so that it survives
    // the change of goods. They are connected before the panel is shown, and the value is there by
    // the time Give reads it.
    for (PopupEvent* const button : {&popup->Btn2Pressed, &popup->Btn3Pressed})
        button->Add([amount, popup] { *amount = popup->GetSliderValue(); });
    popup->ShowPanel();
    co_return co_await WaitForAnswer(popup);
}

void UIWorldBossContribution::OnClickRelease() {
    if (!m_request.IsRunning()) m_request = StartRoutine(Release());
}
engine::Routine UIWorldBossContribution::Release() {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/worldboss/release", {{"yyyymmdd", BossTrial().yyyymmdd()}, {"phase", BossTrial().curPhase()}});
    if (!reply.success()) co_return;
    BossTrial().Deserialize(reply);
    // The reply has marked the seal as broken in BossTrial(), so the screen can now put the boss
    // in place of the altar.
    UpdateStatus(object());
}

// ---- The boss

void UIWorldBossState::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickBossInfo", &UIWorldBossState::OnClickBossInfo);
    type.Operation("OnClickDamageReward", &UIWorldBossState::OnClickDamageReward);
    type.Operation("OnClickGoBattle", &UIWorldBossState::OnClickGoBattle);
}
void UIWorldBossState::OnEnabled() {
    // The timer calls UpdateTimer and not UpdateUI, which would ask the server for the ranking
    // each second.
    CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &UIWorldBossState::UpdateTimer});
}
void UIWorldBossState::OnDisabled() {
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &UIWorldBossState::UpdateTimer});
}

void UIWorldBossState::UpdateUI() {
    if (const WorldBossInstance* const instance = BossTrial().curInstance()) {
        // An animation still running from before would write its old share over the card that is
        // drawn next.
        engine::Tween::StopByName(object(), "points");
        Worldboss::ShowBossCard(object(), *instance, false);
        // Sets the shown share to the present one, so UpdateTimer below finds no difference and
        // the gauge doesn't glide right after the card is drawn.
        m_bossPoints = Worldboss::GetBossPoints(*instance);
    }
    UpdateTimer();
    StartRoutine(UpdateRankInfo());
}
void UIWorldBossState::UpdateTimer() {
    const WorldBossInstance* const instance = BossTrial().curInstance();
    const WorldBossPhaseInfo* const mine = BossTrial().curPhaseInfo();
    // The phase has ended or its data is gone: the screen decides what to show instead, and
    // nothing more is drawn here.
    if (!instance || !mine || Rules::getSeasonStatus() != SeasonStatus::Instance)
        return UpdateStatus(object());
    // When a sync brings new damage, say from 0.8 to 0.75, the gauge glides there in a second.
    // m_bossPoints takes the new value at once, so the next tick doesn't start the same animation
    // again.
    const float points = Worldboss::GetBossPoints(*instance), shown = std::exchange(m_bossPoints, points);
    if (shown != points)
        engine::Tween::ValueTo(
            object(), shown, points,
            {.name = "points", .time = 1, .ignoreTimeScale = true, .onUpdate = {this, [this](float share) {
                                                                                    Worldboss::ShowBossPoints(
                                                                                        object(), share);
                                                                                }}});
    Util::SetUILabel(object().Find("GoBattle/Count"), Util::Commify(mine->remainParticipationCount()));
    const DateTime now = ServerTime::Now(), early = instance->earlyClearDate();
    const WorldBoss* const boss = RowOf(instance);
    // Until the early date the line counts down to it and names the extra reward; after it, to the
    // end of the phase. The clock is argument 0 and the rate argument 1, though the text has them
    // the other way round.
    if (now <= early)
        Util::SetUILabel(object().Find("Time"),
                         {"시간 내 토벌 성공 시 추가 보상 +{1}%: {0}", Rules::GetClockText(early - now),
                          boss ? boss->earlyClearRewardRate : 0});
    else
        Util::SetUILabel(object().Find("Time"),
                         {"회군까지 앞으로 {0}", Rules::GetClockText(instance->endDate - now)});
}

engine::Routine UIWorldBossState::UpdateRankInfo() {
    const Reply reply = co_await WorldBossRanking::Ask();
    const engine::Object* const rows = object().Find("Ranks");
    if (!reply.success() || !rows) co_return;
    const WorldBossRanking ranking(reply);
    Util::SetUILabel(
        object().Find("MyScore"),
        {"나의 순위 : {0}위 ({1})", ranking.mine.rank > 0 ? Util::Commify(ranking.mine.rank) : "-",
         Util::Commify(ranking.mine.rankPoint)});
    for (int i = 0; i < rows->childCount(); ++i) {
        auto* const row = rows->Child(i)->Get<UserRankingUI>();
        if (!row) continue;
        // The layout has a fixed number of rows: with five rows and three entries the last two are
        // reset, so no names from an earlier answer remain. Entries beyond the last row are
        // dropped.
        if (i >= std::ssize(ranking.all)) {
            row->InitUI();
            continue;
        }
        const WorldBossRanking::Entry& entry = ranking.all[static_cast<std::size_t>(i)];
        row->UpdateUI(entry.rank, entry.name, entry.rankPoint, entry.faceUnitId, entry.skinItemId);
    }
}

template <class Popup>
static void ShowOwn(const engine::Component& panel) {
    // The popups hang under the screen and not under this panel, so the search goes up to
    // PopupWorldboss first and down from there.
    auto* const screen = panel.object().GetInParents<PopupWorldboss>();
    if (auto* const popup = screen ? screen->object().GetInChildren<Popup>(true) : nullptr)
        popup->ShowPanel();
}
void UIWorldBossState::OnClickBossInfo() { ShowOwn<PopupBossInfo>(*this); }
void UIWorldBossState::OnClickDamageReward() { ShowOwn<PopupWorldbossDamageReward>(*this); }

void UIWorldBossState::OnClickGoBattle() {
    const WorldBossPhaseInfo* const mine = BossTrial().curPhaseInfo();
    if (m_request.IsRunning()) return;
    // The same button leads into battle with a ticket and to the purchase without one. After
    // buying, the player has to press it again.
    const bool hasTicket = mine && mine->remainParticipationCount() > 0;
    m_request = StartRoutine(hasTicket ? GoBattle() : BuyWorldBossTicket());
}
engine::Routine UIWorldBossState::GoBattle() {
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("토벌 참가");
    question->SetLabel1("참가권을 사용하여 토벌에 참가하시겠습니까?");
    question->SetYes("확인");
    PopupCenter::SetTicketWorldbossCenterText(*question,
                                              BossTrial().curPhaseInfo()->remainParticipationCount());
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;

    // Read after the question has been answered, not before: a sync during the wait may have
    // changed the current phase.
    const WorldBossInstance* const instance = BossTrial().curInstance();
    const WorldBoss* const boss = RowOf(instance);
    if (!boss) co_return;
    // The battle takes the date, phase and passives of this instance along, and its damage is
    // later reported under them.
    BattleDeck* const deck =
        BattleDeck::Begin({.mode = EnumData::BattleMode::WorldBoss,
                           .battlemapID = boss->battleMapID,
                           .worldBossInfo = {boss->id, boss->bossUnitID, instance->yyyymmdd, instance->phase,
                                             instance->passives}});
    if (!deck) co_return;
    deck->ShowPanel();
    deck->InitOnWorldBoss(*boss);
    // This panel lives inside the popup, so closing it comes last, when the deck is already on the
    // screen.
    if (auto* const popup = object().GetInParents<PopupWorldboss>()) popup->ClosePanel();
}

engine::Routine UIWorldBossState::BuyWorldBossTicket() {
    // This settles whether the player agrees and can pay. The ticket itself comes with the
    // server's reply below.
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "참가권 부족",
             .text = "금전을 사용하여 참가권을 1개 구매하시겠습니까?\n이번 전장에서 사용하지 않은 참가권은 "
                     "소멸합니다.",
             .button = "구매"},
            {{GoodsType::Gold, ClientConst::WorldBossTicketPrice}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/worldboss/buyParticipationCount",
        {{"yyyymmdd", BossTrial().yyyymmdd()}, {"phase", BossTrial().curPhase()}});
    if (!reply.success()) co_return;
    BossTrial().Deserialize(reply);
    PopupGetReward::Show(RewardInfo::Deserialize(reply.body().Object("rewards")));
    // The reply brings the new number of tickets; the screen redraws the boss, or the altar if the
    // phase ended meanwhile.
    UpdateStatus(object());
}

// ---- WorldBossHistoryListItem

void WorldBossHistoryListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickRewardReceive", &WorldBossHistoryListItem::OnClickRewardReceive);
}

void WorldBossHistoryListItem::UpdateData(const WorldBossPastPhase& past) {
    // Set before the check below, so the row knows its phase even if there is no instance to draw.
    // The row can be given another phase at any time, so everything that differs between phases is
    // written anew.
    m_phase = past.phase;
    const WorldBossInstance* const instance = BossTrial().GetInstance(m_phase);
    if (!instance) return;
    const WorldBossPhaseInfo* const mine = BossTrial().GetPhaseInfo(m_phase);
    // Decides the rate on the card as well as both titles, so the amounts and the words agree.
    const bool isEarly = instance->isClearedEarly();
    Worldboss::ShowBossCard(object(), *instance, isEarly);
    Util::SetUILabel(object().Find("AppearTime"),
                     {"출현 시각 {0}", instance->startDate.ToLocalTime().ToString("yyyy/MM/dd HH:mm:ss")});
    Util::SetUILabel(object().Find("RewardTitle"), isEarly ? "조기 토벌 성공 보상" : "토벌 성공 보상");
    Util::SetObjectVisible(object().Find("Clear"), instance->isComplete());
    Util::SetUILabel(object().Find("Clear"), isEarly ? "조기 토벌" : "토벌 성공");
    Util::SetObjectVisible(object().Find("Received"), mine && mine->rewardReceived);
    // The same rule that UpdateTabBtn uses for the mark on the history tab, so a mark there means
    // that some row has its button enabled.
    Util::SetButtonEnable(object().Find("Receive"), Rules::canReceiveReward(*instance, mine));
}

void WorldBossHistoryListItem::OnClickRewardReceive() {
    if (!m_request.IsRunning()) m_request = StartRoutine(Receive());
}
engine::Routine WorldBossHistoryListItem::Receive() {
    const int phase = m_phase;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/worldboss/getReward", {{"yyyymmdd", BossTrial().yyyymmdd()}, {"phase", phase}});
    if (!reply.success()) co_return;
    BossTrial().Deserialize(reply);
    // Uses m_phase and not the local copy: while the request ran, the grid may have given this row
    // to another phase, and the row must show the one it has now.
    UpdateData({m_phase});
    // Taking the last open reward puts out the mark on the history tab.
    if (auto* const popup = object().GetInParents<PopupWorldboss>()) popup->UpdateTabBtn();
    PopupGetReward::Show(RewardInfo::Deserialize(reply.packet().Object("rewards")));
}

// ---- PopupBossInfo

void PopupBossInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickPassiveInfo", &PopupBossInfo::OnClickPassiveInfo);
}
void PopupBossInfo::Reset() {
    const WorldBoss* const boss = RowOf(BossTrial().curInstance());
    const Unit* const unit = boss ? Rows<Unit>()[boss->bossUnitID] : nullptr;
    // The unit is found through the boss, so this check covers both.
    if (!unit) return;
    Util::SetUILabel(object().Find("Name"), unit->name);
    Util::SetUITexture(object().Find("Face"),
                       SpritesLib::GetPortrait(SpritesLib::GetFacePathWithUnitID(unit->id)));
    Util::SetUILabel(object().Find("Description"), boss->desc);
}
void PopupBossInfo::OnClickPassiveInfo() {
    const WorldBossInstance* const instance = BossTrial().curInstance();
    const WorldBoss* const boss = RowOf(instance);
    const Unit* const unit = boss ? Rows<Unit>()[boss->bossUnitID] : nullptr;
    const BattleMap* const map = boss ? Rows<BattleMap>()[boss->battleMapID] : nullptr;
    if (!unit || !map) return;
    EventScenes script;
    // The script of the battle map is read first, because AddOfBoss looks for passives in it as
    // well as in the unit.
    XmlImporter::Import(map->eventScript, script);
    EnemyPassives passives;
    passives.AddOfBoss(*unit, map->minLv, script);
    // The ids point to rows that name the passive and its value; ids without a row are skipped.
    const auto add = [&](int id) {
        if (const WorldBossPassive* const passive = Rows<WorldBossPassive>()[id])
            passives.Add(passive->passiveId, passive->value);
    };
    // Fixed passives belong to the boss in each of its phases, those of the instance to this
    // phase. KeepShownOnce runs after both, so that it covers passives from every source.
    std::ranges::for_each(boss->fixedBossPassive, add);
    std::ranges::for_each(instance->passives, add);
    passives.KeepShownOnce();
    PopupThousandPassiveInfo::Show({unit->id, map->minLv}, passives.all);
}

// ---- The steps of damage

void PopupWorldbossDamageReward::Reset() {
    const WorldBossPhaseInfo* const mine = BossTrial().curPhaseInfo();
    engine::Object* const rows = object().Find("List/Rows");
    if (!mine || !rows) return;
    const auto rewards = PermanentDataUtil::GetWorldbossDmgRewardList(mine->worldbossId);
    // Makes one row for each reward before the loop, which takes Child(i) without checking it.
    Util::MakeRows(*rows, rewards.size());
    for (int i = 0; i < std::ssize(rewards); ++i) {
        const WorldBossDmgReward& reward = *rewards[static_cast<std::size_t>(i)];
        // A step counts as reached at exactly its damage, as in battle: with a best of 200 the
        // step at 200 is dimmed and the one at 300 isn't.
        Util::ShowDamageReward(*rows->Child(i), i + 1, reward,
                               mine->maxDamage >= static_cast<std::uint64_t>(reward.needDamage));
    }
}
