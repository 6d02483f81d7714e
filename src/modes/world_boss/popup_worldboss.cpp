/*
 * Builds the world boss screen, switches its four pages by the name of the chosen tab, and draws
 * the boss card that the boss panel and the history rows share. Show creates the popup and starts
 * Open, which hides the pages, asks the server for the state and then selects the first tab.
 * BossTrial() holds that state: a ten-second timer syncs it, and the methods here read it again on
 * each call. The trial's page has two panels, altar and boss, and UpdateStatus decides which is
 * active.
 */
#include "modes/world_boss/popup_worldboss.h"

#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "core/looks/portraits.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/units.h"
#include "data/tables/world_boss.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "modes/world_boss/world_boss_panels.h"
#include "modes/world_boss/world_boss_shop.h"
#include "modes/world_boss/worldboss_data_set.h"
#include "player/goods/reward_info.h"
#include "pvp/competition/popup_competition_battle_info.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/reward_grid.h"
#include "ui/ui_reuse_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PopupWorldboss)

using Worldboss::SeasonStatus;

void Worldboss::ShowBossCard(const engine::Object& card, const WorldBossInstance& instance,
                             bool isClearedEarly) {
    // Each row is found through the one before, so a hero at the end proves that boss and unit
    // exist too. A gap in the tables leaves the card as it was.
    const WorldBoss* const boss = Rows<WorldBoss>()[instance.worldbossId];
    const Unit* const unit = boss ? Rows<Unit>()[boss->bossUnitID] : nullptr;
    const Hero* const hero = unit ? Rows<Hero>()[unit->heroId] : nullptr;
    if (!hero) return;
    Util::SetUILabel(card.Find("Name"), boss->name);
    Util::SetUITexture(card.Find("Face"),
                       SpritesLib::GetPortrait(SpritesLib::GetFacePathWithUnitID(unit->id)));
    Util::SetUILabel(card.Find("Speech"), hero->criticalMsg);

    // An early clear rate of 50 gives (50 + 100) / 100 = 1.5, which turns 30 tokens into 45. The
    // cast below drops fractions: 15 tokens become 22.
    const float rate = isClearedEarly ? static_cast<float>(boss->earlyClearRewardRate + 100) / 100 : 1;
    std::vector<RewardInfo> rewards = RewardInfo::GetRewardInfos(boss->reward1, EnumData::RewardType{}, rate);
    for (RewardInfo& reward : rewards) reward.count = reward.max;
    rewards.push_back(RewardInfo::CreateItemInfo(
        ClientConst::WorldBossTokenItemId, static_cast<int>(rate * static_cast<float>(boss->rewardGoods))));
    Util::AddRewardUI(card.Find("Rewards"), rewards, {.scale = 0.75f, .depth = 4});

    const WorldBossPhaseInfo* const mine = BossTrial().GetPhaseInfo(instance.phase);
    const std::uint64_t best = mine ? mine->maxDamage : 0;
    // Without best > 0, a player with no damage would be coloured as the record holder wherever
    // the record is 0 too.
    const bool isRecord = best > 0 && best == BossTrial().GetRankRecord(instance.worldbossId);
    Util::SetUILabel(card.Find("HighScore"), isRecord ? engine::Color{1, 0.82f, 0.35f} : engine::Color{},
                     Util::Commify(best));
    ShowBossPoints(card, GetBossPoints(instance));
}
float Worldboss::GetBossPoints(const WorldBossInstance& instance) {
    // Keeps the division from a maximum of 0. Otherwise 250 of 1000 gives 0.25, and more than the
    // maximum is held at 1.
    if (instance.maxHp <= 0) return 0;
    return std::min(1.0f, static_cast<float>(instance.curHp) / static_cast<float>(instance.maxHp));
}
void Worldboss::ShowBossPoints(const engine::Object& card, float share) {
    Util::SetUIGauge(card.Find("Hp/Fill"), share);
    Util::SetUILabel(card.Find("Hp/Value"), {"{0:0.##}%", share * 100});
}

// ---- The screen

void PopupWorldboss::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ShowBattleInfo", &PopupWorldboss::ShowBattleInfo);
}

void PopupWorldboss::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<PopupWorldboss>(PrefabsLib::PopupWorldBoss());
    if (!popup) return;
    popup->ShowPanel();
    popup->StartRoutine(popup->Open());
}

engine::Routine PopupWorldboss::Open() {
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs");
    if (!tabs) co_return;
    tabs->OnCheckTabChange = {this, &PopupWorldboss::OnCheckTabChange};
    tabs->OnTabChanged.Add({this, &PopupWorldboss::OnTabChanged});
    // No tab has an empty name, so this hides all four pages until the server has answered.
    ShowPage("");
    co_await BossTrial().RequestWorldBossInfo(true);
    UpdateTitle();
    UpdateTabBtn();
    tabs->SelectTab(0);
}

void PopupWorldboss::OnEnabled() {
    ZorvikUIModalPopup::OnEnabled();
    constexpr float period = 10;
    CentralTimer::instance().AddTimer(period, {this, &PopupWorldboss::StartSync});
}
void PopupWorldboss::OnDisabled() {
    if (CentralTimer::HasInstance()) CentralTimer::instance().RemoveTimer({this, &PopupWorldboss::StartSync});
    ZorvikUIModalPopup::OnDisabled();
}
engine::Routine PopupWorldboss::SyncToServer() {
    // The open page isn't redrawn here: the altar and the boss panel read BossTrial() each second
    // with timers of their own.
    co_await BossTrial().Sync();
    UpdateTitle();
    UpdateTabBtn();
}

void PopupWorldboss::UpdateTitle() const {
    engine::Object* const month = object().Find("Month");
    const WorldBossServerSeason* const season = BossTrial().Season();
    Util::SetObjectVisible(month, season != nullptr);
    if (season) Util::SetUILabel(month, {"{0}월", Util::GetGMTTime(season->startDate).month()});
}

void PopupWorldboss::UpdateTabBtn() const {
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs");
    if (!tabs) return;
    const auto mark = [this](const char* tab, bool isNew) {
        Util::SetObjectVisible(object().Find(std::string("Tabs/") + tab + "/newtag"), isNew);
    };
    for (const auto& button : tabs->buttons())
        Util::SetButtonEnable(&button->object(), BossTrial().Season() != nullptr);

    engine::Preferences& stored = engine::Stored();
    const SeasonStatus status = Worldboss::WorldBossUtil::getSeasonStatus();
    // The last status seen is stored on the device, so a change is marked once and later syncs
    // with the same status add nothing, even after a restart.
    if (stored.GetInt("worldbossStatus") != ToInt(status)) {
        stored.SetInt("worldbossStatus", ToInt(status));
        // Relies on the order of SeasonStatus: the values from WaitContribution to WaitSeasonOff
        // mark the trial's tab, SeasonOff the rewards.
        if (status >= SeasonStatus::WaitContribution && status <= SeasonStatus::WaitSeasonOff)
            mark("BtnState", true);
        if (status == SeasonStatus::SeasonOff) mark("BtnReward", true);
    }
    // Worked out anew on each call, unlike the two marks above, so it goes out once no past phase
    // has a reward left to receive.
    mark("BtnHistory", std::ranges::any_of(BossTrial().GetInstanceList(), [](const WorldBossInstance* each) {
             return each->phase != BossTrial().curPhase() &&
                    Worldboss::WorldBossUtil::canReceiveReward(*each, BossTrial().GetPhaseInfo(each->phase));
         }));
}

bool PopupWorldboss::OnCheckTabChange(ZorvikButton& tab) {
    if (tab.object().name() != "BtnHistory" || BossTrial().GetInstance(BossTrial().curPhase() - 1))
        return true;
    PanelPopupCenterText::Show("아직 종료된 토벌이 없습니다.", 2);
    return false;
}

void PopupWorldboss::OnTabChanged(ZorvikButton& tab) {
    const std::string& name = tab.object().name();
    // ShowReward opens this page itself after the server has answered; the page before it stays
    // until then.
    if (name == "BtnReward") return void(StartRoutine(ShowReward()));
    // Opening BtnState clears its mark. BtnReward loses its own in ShowReward, and that of
    // BtnHistory is left to UpdateTabBtn.
    Util::SetObjectVisible(name == "BtnState" ? tab.object().Find("newtag") : nullptr, false);
    ShowPage(name);
    if (name == "BtnState") UpdateStatus();
    if (name == "BtnHistory") ShowHistory();
    if (name == "BtnHelp") ShowHelp();
}
engine::Routine PopupWorldboss::ShowReward() {
    co_await BossTrial().RequestSeasonResult();
    const auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs");
    // The player may have chosen another tab during the wait, and this page must not replace it.
    if (!tabs || !tabs->selected() || tabs->selected()->object().name() != "BtnReward") co_return;
    Util::SetObjectVisible(object().Find("Tabs/BtnReward/newtag"), false);
    ShowPage("BtnReward");
    if (auto* const shop = object().GetInChildren<UIWorldBossShop>(true)) shop->UpdateUI();
}
void PopupWorldboss::ShowPage(std::string_view name) const {
    for (const auto& [tab, page] : {std::pair("BtnState", "State"),
                                    {"BtnHistory", "History"},
                                    {"BtnReward", "Reward"},
                                    {"BtnHelp", "Help"}})
        Util::SetObjectVisible(object().Find(page), name == tab);
}

void PopupWorldboss::UpdateStatus() const {
    auto* const altar = object().GetInChildren<UIWorldBossContribution>(true);
    auto* const boss = object().GetInChildren<UIWorldBossState>(true);
    if (!altar || !boss) return;
    const WorldBossPhaseInfo* const mine = BossTrial().curPhaseInfo();
    // The boss needs all three: a record of this player, a broken seal and a running phase. The
    // panels come back here when the seal is broken or the phase ends.
    const bool isOpen =
        mine && mine->isReleased() && Worldboss::WorldBossUtil::getSeasonStatus() == SeasonStatus::Instance;
    altar->object().SetActive(!isOpen);
    boss->object().SetActive(isOpen);
    if (isOpen)
        boss->UpdateUI();
    else
        altar->UpdateUI();
}

// ---- Past phases

void PopupWorldboss::ShowHistory() const {
    auto* const list = Util::GetSpecificComponent<UIReuseGrid>(&object(), "History/List/Scroll View/Grid");
    if (!list) return;
    std::vector<WorldBossPastPhase> past;  // sorted by date, the latest first
    // Putting each phase at the front turns the list round: 1, 2, 3 with 3 running becomes 2, 1.
    // This needs GetInstanceList to go from old to new.
    for (const WorldBossInstance* const each : BossTrial().GetInstanceList())
        if (each->phase != BossTrial().curPhase()) past.insert(past.begin(), {each->phase});
    list->ChangeItem(std::move(past));
}

// ---- The rules

void PopupWorldboss::ShowHelp() const {
    const engine::Object* const rows = object().Find("Help/Tiers");
    if (!rows) return;
    const int seasonId = BossTrial().Season() ? BossTrial().Season()->seasonId : 0;
    // The map orders the tiers whatever the order of the table; of two with the same grade the
    // first is kept.
    std::map<int, const WorldBossTier*> tiers;  // by grade
    for (const WorldBossTier& tier : Rows<WorldBossTier>())
        if (tier.seasonId == seasonId) tiers.emplace(tier.grade, &tier);
    auto tier = tiers.begin();
    // The layout fixes the number of rows: with five rows and three tiers the last two are
    // switched off, and tiers beyond the last row aren't shown.
    for (int i = 0; i < rows->childCount(); ++i) {
        engine::Object* const row = rows->Child(i);
        row->SetActive(tier != tiers.end());
        if (tier == tiers.end()) continue;
        const auto& [grade, data] = *tier++;
        // Type 0 gives places, other types percentages: 1 and 10 read "1등 ~ 10등" or "상위 1% ~ 10%".
        Util::SetUILabel(row->Find("Title"), {data->rankType == 0 ? "{0}등 ~ {1}등" : "상위 {0}% ~ {1}%",
                                              data->rankMin, data->rankMax});
        Util::SetUILabel(row->Find("Value"), data->name);
    }
}
void PopupWorldboss::ShowBattleInfo() { PopupCompetitionBattleInfo::Show(EnumData::BattleMode::WorldBoss); }
