/*
 * Runs the hall in which the player picks a beast and a difficulty, summons the boss and then
 * fights it, clears it with tickets or gives it up. ShowTab opens the panel and selects a tab;
 * OnTabClicked stores the choice in m_raidType, and UpdateUI hands it to the rows. A row works out
 * its condition first and derives its texts and buttons from it. Its taps send requests through
 * RaidManager, and a success leads back to the hall's UpdateUI, because a change to one boss
 * alters the other rows too. A timer keeps the remaining time current and notices when a boss has
 * gone.
 */
#include "modes/raids/raid_lobby.h"

#include "battle/deck/battle_deck.h"
#include "commerce/boxes/panel_popup_box_shop.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "core/looks/portraits.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/raids.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/objects/tween.h"
#include "guild/guild_manager.h"
#include "modes/raids/guild_raid.h"
#include "modes/raids/guild_raid_reserves.h"
#include "modes/raids/raid_achievements.h"
#include "modes/raids/raid_bosses.h"
#include "modes/raids/raid_guide.h"
#include "modes/raids/raid_manager.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/goods/user_items.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/raid_util.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_instance.h"
#include "player/missions/user_raids.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/raid_stuff_ui.h"
#include "world/menu/panel_world_map_main.h"

COMPONENT(RaidLobby2)
COMPONENT(RaidNormalListItem)

using EnumData::RaidType;
using EnumData::RaidUseType;
using EnumData::UnitResType;

namespace {

// Returns void, so that a handler can show the reason and leave in a single return statement.
void Refuse(const char* why) { PanelPopupCenterText::Show(why, 1); }

}  // namespace

// ---- The hall

void RaidLobby2::Describe(engine::ComponentClass& type) {
    ZorvikUIPanel::Describe(type);
    type.Operation("ResummonClick", &RaidLobby2::ResummonClick);
    type.Operation("ReserveClicked", &RaidLobby2::ReserveClicked);
    type.Operation("BossInfoClicked", &RaidLobby2::BossInfoClicked);
    type.Operation("OnArtificeInfoClicked", &RaidLobby2::OnArtificeInfoClicked);
    type.Operation("AchievementClicked", &RaidLobby2::AchievementClicked);
    type.Operation("RaidTreasureClicked", &RaidLobby2::RaidTreasureClicked);
}

// Follows the beasts' numbers 1 to 4 and shares m_raidType with them. It has to be tested for
// before RaidBoss::Of is asked, which would clamp it to the fourth beast.
static constexpr int awakenTab = 5;

void RaidLobby2::ShowTab(const char* tab) {
    // An existing hall is used again, so that there is one at a time under this name.
    engine::Object* const made = Util::GetUIObjectOnRoot("RaidLobby2");
    auto* const lobby =
        made ? made->Get<RaidLobby2>()
             : Util::InstantiateOnUIRoot<RaidLobby2>(PrefabsLib::RaidLobby2(), {.targetName = "RaidLobby2"});
    if (!lobby) return;
    // 0 is no beast's number, so OnTabClicked sees a change even if the hall already stood at the
    // wanted tab. Without this it would return early and show old data.
    lobby->m_raidType = 0;
    // The panel is shown before the tab is selected, since ShowPanelImpl clears the selection and
    // adds the handler for the tabs.
    lobby->ShowPanel();
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&lobby->object(), "Tabs")) {
        tabs->ClearSelection();  // the hall can be open at this tab already
        tabs->SelectTab(tab);
    }
    PluginManager::ShowPlacementContent("ancient_lobby");
}
void RaidLobby2::Show(int raidType) {
    // Without a number above 0 the hall picks the tab itself. If 0 comes out of that as well, Of
    // turns it into the first beast.
    ShowTab(RaidBoss::Of(raidType > 0 ? raidType : GetOpenedTabType()).button);
}
void RaidLobby2::ShowAwaken() {
    // Without a guild, or with the option off, the player gets the ordinary hall instead.
    if (UserOptions::instance().raidAwakenEnable && GuildManager::myGuildId() != 0)
        ShowTab("BtnAwaken");
    else
        Show();
}

// The hall opens once at a boss that is new, else at the last one that was summoned.
int RaidLobby2::GetOpenedTabType() {
    const int seen = engine::Stored().GetInt("raidFirstOpen");
    // Goes from the highest number down and stops at the first beast that is offered and above the
    // stored one. If 2 is stored and both 3 and 4 are offered, the hall opens at 4, and 3 is no
    // longer announced.
    for (const RaidType type : {RaidType::BLACK_TORTOISE, RaidType::WHITE_TIGER, RaidType::VERMILION_BIRD}) {
        if (seen >= ToInt(type) || !RaidBoss::Of(ToInt(type)).IsOffered()) continue;
        // Stored at once, so the next call no longer takes this beast for new. Calling this
        // function therefore has an effect beyond its result.
        engine::Stored().SetInt("raidFirstOpen", ToInt(type));
        return ToInt(type);
    }
    return engine::Stored().GetInt("raidSummonTabType");
}

void RaidLobby2::ChooseHeroes(const Raid& raid, std::uint64_t raidId) {
    BattleDeck* const deck =
        BattleDeck::Begin({.mode = EnumData::BattleMode::Raid,
                           .battlemapID = raid.battleMap,
                           .raidSelectInfo = {raid.raidType, raid.useType, raid.difficulty, raidId}});
    // Without a deck the hall stays open.
    if (!deck) return;
    const bool isAwaken = m_raidType == awakenTab;
    ClosePanel();
    // Copies the tab instead of using the hall, which has been closed by the time this runs. The
    // guild's tab needs its own way back, since Show would clamp 5 to the fourth beast.
    deck->OnPickUpFinished = [isAwaken, type = m_raidType] { isAwaken ? ShowAwaken() : Show(type); };
    deck->ShowPanel();
    deck->InitOnRaid(raid);
}
void RaidLobby2::ClosePanelImpl() { PanelWorldMapMain::SetVisibleAllUI(true); }
void RaidLobby2::ShowPanelImpl() {
    // The world map's controls are hidden here and brought back in ClosePanelImpl, so the two have
    // to stay a pair.
    PanelWorldMapMain::SetVisibleAllUI(false);
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs");
    if (!tabs) return;
    for (const RaidBoss& boss : RaidBoss::all)
        Util::SetButtonEnable(object().Find(std::string("Tabs/") + boss.button), boss.IsOffered());
    Util::SetButtonEnable(object().Find("Tabs/BtnAwaken"), UserOptions::instance().raidAwakenEnable);
    Util::SetButtonEnable(object().Find("Tabs/BtnBox"), false);  // the tab for boxes has no content yet
    tabs->ClearSelection();
    // The panel can be shown many times. Removing the handler before adding it keeps a single one;
    // otherwise a tap after the second opening would be handled twice.
    tabs->OnTabChanged.Remove({this, &RaidLobby2::OnTabClicked});
    tabs->OnTabChanged.Add({this, &RaidLobby2::OnTabClicked});
}

void RaidLobby2::OnTabClicked(ZorvikButton& tab) {
    if (tab.object().name() == "BtnAwaken") {
        if (GuildManager::myGuildId() != 0) {
            // Set before the request starts, because AskForAwaken compares the tab once the reply
            // is there. What is already known is drawn at once, and the reply brings a second
            // drawing.
            m_raidType = awakenTab;
            StartRoutine(AskForAwaken());
            return UpdateUI();
        }
        PanelPopupCenterText::Show("가입된 연합이 없습니다.", 1);
        // m_raidType hasn't changed yet, so it still tells which beast's tab to go back to. Right
        // after opening it is 0, which leads to the first beast.
        return object().Find("Tabs")->Get<ZorvikTabButtons>()->SelectTab(RaidBoss::Of(m_raidType).button);
    }
    const RaidBoss* const boss = RaidBoss::OfTab(tab.object().name());
    // Stores the new beast and compares the old one in the same step: going from 2 to 3 redraws, 3
    // to 3 doesn't. An unknown tab is caught first and leaves m_raidType alone.
    if (!boss || std::exchange(m_raidType, ToInt(boss->type)) == ToInt(boss->type)) return;
    UpdateUI();
}

void RaidLobby2::OnEnabled() {
    ZorvikUIPanel::OnEnabled();
    // What is added here has to be removed in OnDisabled, or the calls would go on to a hall that
    // is disabled.
    CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &RaidLobby2::UpdateTimer});
    Mine().achievements->deserializeCallback.Add({this, &RaidLobby2::CountAchievements});
    MyGuildData::instance().deserializeMeCallback.Add({this, &RaidLobby2::UpdateUI});
}
void RaidLobby2::OnDisabled() {
    // The owners of the callbacks may already be gone when the hall is disabled, so each is
    // checked before it is used.
    if (CentralTimer::HasInstance()) CentralTimer::instance().RemoveTimer({this, &RaidLobby2::UpdateTimer});
    if (MyUserData::hasInstance())
        Mine().achievements->deserializeCallback.Remove({this, &RaidLobby2::CountAchievements});
    if (GuildDataSet::HasInstance())
        MyGuildData::instance().deserializeMeCallback.Remove({this, &RaidLobby2::UpdateUI});
    ZorvikUIPanel::OnDisabled();
}
void RaidLobby2::CountAchievements() {
    // Runs when the achievements arrive and also from UpdateUI, so the badge is right from the
    // first drawing.
    const int waiting = RaidAchievementPopup::CountWaiting();
    Util::SetObjectVisible(object().Find("Normal/Achievements/Badge"), waiting > 0);
    Util::SetUILabel(object().Find("Normal/Achievements/Badge/Label"), Util::Commify(waiting));
}
void RaidLobby2::UpdateTimer() {
    // While a boss is still falling on the screen, its rows aren't updated: they would show that the boss has
    // gone.
    if (std::ranges::any_of(object().GetAllInChildren<RaidNormalListItem>(), &RaidNormalListItem::isFalling))
        return;
    // A row may call the hall's UpdateUI from here, which sets up all the rows anew while this
    // loop is under way.
    for (auto* const row : object().GetAllInChildren<RaidNormalListItem>()) row->UpdateTimer();
    for (auto* const row : object().GetAllInChildren<RaidAwakenListItem>()) row->UpdateTimer();
}

void RaidLobby2::UpdateUI() {
    const bool isAwaken = m_raidType == awakenTab;
    Util::SetObjectVisible(object().Find("Normal"), !isAwaken);
    Util::SetObjectVisible(object().Find("Awaken"), isAwaken);
    Util::SetObjectVisible(object().Find("Tabs/BtnAwaken/newtag"), RaidManager::CheckBadgeCount() > 0);
    if (isAwaken) return UpdateAwaken();
    const int summoned = Mine().raidInfos->GetCurrentSummonRaidType();
    // Only one beast can be out at a time, and 0 means none. If beast 2 is summoned, its own tab
    // is active and that of beast 3 isn't. Once a raid has been cleared today, no tab is.
    const bool isActive = (summoned == 0 || summoned == m_raidType) && !Mine().raidInfos->IsCleardToday();
    int difficulty = 0;
    // The rows take difficulties 0, 1, 2 and so on from their order among the children, so moving
    // a row in the prefab changes its difficulty.
    for (auto* const row : object().GetAllInChildren<RaidNormalListItem>(true))
        row->UpdateUI(m_raidType, difficulty++, isActive);

    const Raid* const raid = PermanentDataUtil::GetRaidData(m_raidType, ToInt(RaidUseType::PERSONAL), 3);
    Util::SetUITexture(object().Find("Normal/Boss/Face"),
                       SpritesLib::GetPortrait(Util::GetRaidFacePath(RaidType{m_raidType})));
    Util::SetUILabel(object().Find("Normal/Boss/Name"), raid ? raid->name : Text());
    Util::SetObjectVisible(object().Find("Normal/Boss/Goal"), Util::IsRaidGoalReversed(m_raidType));
    const RaidBoss& boss = RaidBoss::Of(m_raidType);
    // The stele and the soul change with the beast; the trace is the same for all of them.
    for (const auto& [place, type] :
         {std::pair("Stele", boss.stele), {"Soul", boss.soul}, {"Trace", EnumData::RaidStuffType::TRACE}})
        if (auto* const counter =
                Util::GetSpecificComponent<RaidStuffUI>(&object(), std::string("Normal/Goods/") + place))
            counter->SetStuffType(type);
    Util::SetObjectVisible(object().Find("Normal/Achievements"),
                           PermanentDataUtil::RaidAchievementCount() > 0);
    CountAchievements();
    Util::SetButtonEnable(object().Find("Normal/Treasures"), UserOptions::instance().runeEnable);
    UpdateResummonButton();
}

void RaidLobby2::UpdateResummonButton() const {
    engine::Object* const bar = object().Find("Normal/Resummon");
    const auto& cleared = Mine().raidInfos->GetCleardRaidInfo();
    // The row of difficulty 0 supplies the cost, whatever difficulty was cleared. If nothing has
    // been cleared there is no raid, and the whole bar is hidden.
    const Raid* const raid =
        cleared ? PermanentDataUtil::GetRaidData(cleared->RaidType, ToInt(RaidUseType::PERSONAL), 0)
                : nullptr;
    Util::SetObjectVisible(bar, raid != nullptr);
    if (!raid || !bar) return;
    const bool isPossible = Mine().raidInfos->IsEnableResummon();
    // The cleared beast may not be the one on the open tab. In that case the text says that
    // today's summon is used up, before the question of a second one comes into it.
    Util::SetUILabel(bar->Find("Description"), raid->raidType != m_raidType
                                                   ? "오늘의 소환을 이미 사용했습니다."
                                               : isPossible ? "1회 한정 재소환이 가능합니다."
                                                            : "더 이상 재소환 할 수 없습니다.");
    Util::SetUILabel(bar->Find("Button/Icon/Label"), Util::Commify(raid->recallCost));
    Util::SetButtonEnable(bar->Find("Button"), isPossible);
}

void RaidLobby2::ResummonClick() {
    const auto& cleared = Mine().raidInfos->GetCleardRaidInfo();
    const Raid* const raid =
        cleared ? PermanentDataUtil::GetRaidData(cleared->RaidType, ToInt(RaidUseType::PERSONAL), 0)
                : nullptr;
    if (!raid) return;
    // Asked again at the tap, as things may have changed since the button was drawn.
    if (!Mine().raidInfos->IsEnableResummon()) return Refuse("더 이상 재소환 할 수 없습니다.");
    // The lambda is gone when this handler returns, while the routine still waits. It therefore
    // captures nothing and takes its values as parameters, which the routine keeps. The Ref shows
    // after the wait whether the hall still exists.
    const auto resummon = [](engine::Ref<RaidLobby2> lobby, const Raid* which) -> engine::Routine {
        const Reply reply = co_await RaidManager::instance().RequestRefreshSummon(*which);
        if (reply.success() && lobby) lobby->UpdateUI();
    };
    StartRoutine(resummon(this, raid));
}

// ---- The guild's beasts

engine::Routine RaidLobby2::AskForAwaken() {  // another member may have summoned the beast meanwhile
    co_await RaidManager::instance().RequestGetRaidAwakenInfos();
    // The player may have gone to a beast's tab during the wait, and then there is nothing to
    // redraw.
    if (m_raidType == awakenTab) UpdateUI();
}
void RaidLobby2::UpdateAwaken() {
    int raidType = 0;
    // The rows stand for beasts 1, 2, 3 and so on by their order among the children; the number is
    // raised before its first use.
    for (auto* const row : object().GetAllInChildren<RaidAwakenListItem>(true)) {
        ++raidType;
        row->UpdateUI(raidType, RaidBoss::Of(raidType).IsOffered());
    }
    const auto& info = Mine().raidAwakenInfos->GetRaidAwakenInfo(GuildManager::myGuildId());
    // Rage is cut off at the maximum: 120 of 100 is shown as 100 of 100 with a full gauge. A guild
    // without an entry counts as 0.
    const int rage = std::min(info ? info->Rage : 0, ClientConst::RaidMaxRage);
    // The divisor is at least 1, so a maximum of 0 can't cause a division by zero.
    Util::SetUIGauge(object().Find("Awaken/Rage/Fill"),
                     static_cast<float>(rage) / static_cast<float>(std::max(ClientConst::RaidMaxRage, 1)));
    Util::SetUILabel(object().Find("Awaken/Rage/Value"),
                     {"{0} / {1}", Util::Commify(rage), Util::Commify(ClientConst::RaidMaxRage)});
}
void RaidLobby2::ReserveClicked() { RaidAwakenReserveSetupPopup::Show(); }

// ---- Other screens about a boss

void RaidLobby2::BossInfoClicked() { RaidBossInfoPopup::Show(m_raidType); }
void RaidLobby2::OnArtificeInfoClicked() { RaidBossInfoPopup::ShowSkills(m_raidType); }
void RaidLobby2::AchievementClicked() { RaidAchievementPopup::Show(RaidType{m_raidType}); }
void RaidLobby2::RaidTreasureClicked() {
    PanelPopupBoxShop::ShowTab(PanelPopupBoxShop::TabMenu::RUNE_BOX);
    PluginManager::ShowPlacementContent("gacha_ancient");
}

// ---- A difficulty

void RaidNormalListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnOpenClicked", &RaidNormalListItem::OnBtnOpenClicked);
    type.Operation("OnBtnEnterClicked", &RaidNormalListItem::OnBtnEnterClicked);
    type.Operation("OnBtnEnterGoldClicked", &RaidNormalListItem::OnBtnEnterGoldClicked);
    type.Operation("OnBtnAutoClearClicked", &RaidNormalListItem::OnBtnAutoClearClicked);
    type.Operation("OnBtnGiveUpClicked", &RaidNormalListItem::OnBtnGiveUpClicked);
}

void RaidNormalListItem::UpdateUI(int raidType, int difficulty, bool active) {
    // No row in the table for this difficulty means that the list item is hidden and the rest is
    // left alone.
    m_raidData = PermanentDataUtil::GetRaidData(raidType, ToInt(RaidUseType::PERSONAL), difficulty);
    object().SetActive(m_raidData != nullptr);
    if (!m_raidData) return;
    m_info = Mine().raidInfos->GetRaidInfoByType(raidType);
    m_active = active;
    m_isFalling = false;
    // A fall that is still running would go on writing its own points over the new values.
    engine::Tween::StopByName(object(), "HP");
    // Has to come before the three updates below, which read m_condition.
    m_condition = FindCondition();
    Util::SetUILabel(object().Find("Name"), Util::GetRaidDifficultyString(difficulty));
    UpdateState();
    UpdateExpire();
    UpdateButtons();
}

RaidNormalListItem::Condition RaidNormalListItem::FindCondition() const {
    // The order of the tests matters. An inactive tab outweighs everything else, and a locked
    // difficulty is reported before the state of the boss is looked at.
    if (!m_active) return Condition::OpenedOther;
    const int difficulty = m_raidData->difficulty;
    // With a highest difficulty of 2, rows 0 to 2 are open and row 3 is locked. Without any info
    // the highest is 0, so the first row alone can be summoned.
    if ((m_info ? m_info->HighestDifficulty : 0) < difficulty) return Condition::NotEnoughDifficulty;
    if (!m_info) return Condition::None;
    const bool isThis = m_info->Difficulty == difficulty;
    if (m_info->IsActive()) return isThis ? Condition::Opened : Condition::OpenedOther;
    if (m_info->Cleard()) return isThis ? Condition::Cleared : Condition::ClearedOther;
    // The info belongs to a boss that is neither out nor cleared, so a new summon is possible.
    return Condition::None;
}

void RaidNormalListItem::UpdateState() const {
    const bool isOpen = m_condition == Condition::Opened;
    const engine::Object* const state = object().Find("State");
    Util::SetObjectVisible(object().Find("State"), isOpen);
    // Opened is returned only after m_info has been tested, so in that condition the pointer can
    // be used without another check. UpdateExpire and UpdateButtons count on this too.
    if (!isOpen || !state) return;
    Util::SetUILabel(state->Find("Level"), {"LV.{0}", m_raidData->uiLv});
    ShowHp(static_cast<float>(m_info->GetRes(UnitResType::HP)));
}
void RaidNormalListItem::ShowHp(float hp) const {
    // Takes a float because the falling animation calls it with values in between. At 2500.7 of
    // 5000 the label says 2500 while the gauge keeps the fraction. A maximum of 0 gives an empty
    // gauge.
    const int max = m_info->GetMaxRes(UnitResType::HP);
    Util::SetUILabel(object().Find("State/Hp/Value"),
                     {"{0}/{1}", Util::Commify(static_cast<int>(hp)), Util::Commify(max)});
    Util::SetUIGauge(object().Find("State/Hp/Fill"), max > 0 ? hp / static_cast<float>(max) : 0);
}

static LocalizedText TimeLeft(TimeSpan left) {
    // The largest unit that applies decides the text: 25 hours are shown as one day, 90 minutes as
    // 1 hour and 30 minutes. A span that has already run out falls through to the last line, where
    // it is shown as 0 seconds.
    if (left.days() >= 1) return {"{0}일 후 닫힘!", left.days()};
    if (left.hours() >= 1) return {"{0}시간 {1}분 후 닫힘!", left.hours(), left.minutes()};
    if (left.minutes() >= 1) return {"{0}분 {1}초 후 닫힘!", left.minutes(), left.seconds()};
    return {"{0}초 후 닫힘!", std::max(0, left.seconds())};
}

void RaidNormalListItem::UpdateExpire() const {
    engine::Object* const label = object().Find("Description");
    // One label serves two purposes: a locked row names the difficulty below it that has to be
    // beaten, an open one shows the time left by the server's clock. A locked row has a difficulty
    // of at least 1, so the one below it exists.
    const bool isLocked = m_condition == Condition::NotEnoughDifficulty;
    Util::SetObjectVisible(label, isLocked || m_condition == Condition::Opened);
    if (isLocked)
        Util::SetUILabel(label,
                         {"{0} 토벌 후 개방",
                          LocalizedText(Util::GetRaidDifficultyString(m_raidData->difficulty - 1)).Build()});
    else if (m_condition == Condition::Opened)
        Util::SetUILabel(label, TimeLeft(m_info->ExpireDate - Util::GetGMTTime(ServerTime::Now())));
}

void RaidNormalListItem::UpdateButtons() const {
    const bool isOpen = m_condition == Condition::Opened;
    // Stays 0 unless the boss is out, since m_info may be null otherwise. With 3 entries allowed
    // and 3 used, nothing is left, and the button for buying entries takes the place of the one
    // for entering.
    const int entriesLeft = isOpen ? m_raidData->entCount - m_info->EnterCount : 0;
    // Returns the button so that its details can be filled in; the result is null if the row has
    // no such part.
    const auto show = [this](const char* button, bool isShown) {
        engine::Object* const part = object().Find(std::string("Buttons/") + button);
        Util::SetObjectVisible(part, isShown);
        return part;
    };
    if (engine::Object* const open = show("Open", !isOpen)) {
        // Open is shown in each condition but Opened, yet it can be tapped in None alone.
        Util::SetButtonEnable(open, m_condition == Condition::None);
        Util::SetUILabel(open->Find("Icon/Label"), Util::Commify(m_raidData->entCost));
    }
    if (engine::Object* const enter = show("Enter", isOpen && entriesLeft > 0)) {
        // Enabled explicitly, because AutoClear disables this button and two others during the
        // fall.
        Util::SetButtonEnable(enter, true);
        Util::SetUILabel(enter->Find("Remain"), {"{0}회", entriesLeft});
    }
    // This block also runs while the button is hidden, so the cost is worked out only for an open
    // boss; m_info may be null for the others.
    if (engine::Object* const gold = show("EnterGold", isOpen && entriesLeft <= 0))
        Util::SetUILabel(
            gold->Find("Icon/Label"),
            Util::Commify(isOpen ? RaidManager::GetReentCost(RaidUseType::PERSONAL, m_info->EnterRefreshCount)
                                 : 0));
    if (engine::Object* const clear = show("AutoClear", isOpen && entriesLeft > 0)) {
        Util::SetButtonEnable(clear, true);
        constexpr engine::Color grey{0.5f, 0.5f, 0.5f};  // a tap on a dimmed button tells why
        // The highest difficulty has to lie above this one: with 2 as the highest, a boss of
        // difficulty 1 can be cleared by ticket, one of difficulty 2 can't. OnBtnAutoClearClicked
        // makes the same test.
        const bool isPossible = isOpen && m_raidData->difficulty < m_info->HighestDifficulty;
        Util::SetLabelColor(clear->Find("Label"), isPossible ? engine::Color{} : grey);
    }
    Util::SetButtonEnable(show("GiveUp", isOpen), true);
}

void RaidNormalListItem::UpdateTimer() {
    if (!m_raidData || !m_active) return;
    // m_condition dates from the last drawing, while IsActive is asked now; if they disagree, the
    // boss has gone in between. Refresh works out all the conditions again, so the rows that
    // follow don't ask for it a second time.
    const bool isThere = m_condition == Condition::Opened || m_condition == Condition::OpenedOther;
    if (isThere && m_info && !m_info->IsActive()) return Refresh();  // the boss has gone
    UpdateExpire();
}
void RaidNormalListItem::Refresh() const {
    if (auto* const lobby = object().GetInParents<RaidLobby2>()) lobby->UpdateUI();
}

void RaidNormalListItem::OnBtnOpenClicked() {
    // The four requests of a row share m_request, so one runs at a time. Further taps are ignored
    // until it has ended, including the time in which a question is open.
    if (!m_request.IsRunning()) m_request = StartRoutine(Summon());
}
engine::Routine RaidNormalListItem::Summon() {
    const Reply reply = co_await RaidManager::instance().RequestSummon(*m_raidData);
    if (reply.success()) Refresh();
}

void RaidNormalListItem::OnBtnEnterClicked() {
    if (!m_info) return Refuse("입장 할 수 없습니다.");
    // The count may have changed since the button was drawn, so it is checked again before the
    // hall closes for the choice of heroes.
    if (m_info->EnterCount >= m_raidData->entCount) return Refuse("더 이상 입장 할 수 없습니다.");
    if (auto* const lobby = object().GetInParents<RaidLobby2>())
        lobby->ChooseHeroes(*m_raidData, m_info->RaidId);
}

void RaidNormalListItem::OnBtnEnterGoldClicked() {
    if (m_info && !m_request.IsRunning()) m_request = StartRoutine(BuyEntries());
}
engine::Routine RaidNormalListItem::BuyEntries() {
    const Reply reply =
        co_await RaidManager::instance().RequestRefreshEnter(*m_raidData, *m_info, m_info->EnterRefreshCount);
    if (reply.success()) Refresh();
}

void RaidNormalListItem::OnBtnAutoClearClicked() {
    if (!m_info) return Refuse("토벌 할 수 없습니다.");
    // The button stays enabled for a boss that can't be cleared this way, so the refusal has to
    // come from here.
    if (m_raidData->difficulty >= m_info->HighestDifficulty)
        return Refuse("사신을 토벌하려면 해당 난이도의 전투에서 1회 이상 승리하여야 합니다.");
    if (!m_request.IsRunning()) m_request = StartRoutine(AutoClear());
}
engine::Routine RaidNormalListItem::AutoClear() {
    const MyUserData& mine = Mine();
    const int tickets = mine.items->GetItemCount(UserInstance::autoClearTicket);
    const int free = mine.dailyCounts->GetCanFreeClearInstanceCount(), needed = m_raidData->ticketCount;
    // Free clears and tickets count together: one free clear and two tickets are enough for a raid
    // that needs 3, but not for one that needs 4.
    if (free + tickets < needed) {
        PanelPopupCenterText::Show({"사신 토벌을 진행하려면 {0}개의 토벌권이 필요합니다.", needed}, 1);
        co_return;
    }
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("토벌하기");
    question->SetLabel1(
        "토벌권과 무료 토벌 횟수를 사용하여 즉시 사신을 토벌하시겠습니까?\n(토벌 시 전투 승리와 동일한 "
        "보상이 제공됩니다.)");
    PopupCenter::SetStateAutoClearCenterText(*question, tickets, free, needed);
    question->SetYes("토벌하기");
    question->SetCancel("취소");
    question->ShowPanel();
    // The routine rests here until the player answers; anything but a yes ends it before a request
    // is sent.
    if (!co_await WaitForYes(question)) co_return;
    // Taken before the request, since its reply can change both. The points are where the fall
    // begins, and the level shows later whether the player has risen.
    const int hp = m_info->GetRes(UnitResType::HP), level = mine.info->level();
    const Reply reply = co_await RaidManager::instance().RequestAutoClear(*m_raidData, *m_info);
    if (!reply.success()) {
        // A reply can be without success and yet not count as failed; then the routine ends
        // without a notice.
        if (reply.failed()) Refuse("토벌이 실패하였습니다.");
        co_return;
    }
    // No battle took place, so the victory on this map is reported here. The missions are checked
    // after that, when it has been counted.
    mine.achievements->OnUpdateAchievement(EnumData::AchievementCheckType::VICTORY_SPECIFIC_MAP,
                                           m_raidData->battleMap, 1);
    CommonMissionsDistribution::CheckMissions();

    // The player sees the boss fall.
    m_isFalling = true;
    // Keeps this row's UpdateTimer idle until it is set up anew, also after the fall has ended and
    // while the rewards are still on the screen.
    m_active = false;
    for (const char* const button : {"Enter", "AutoClear", "GiveUp"})
        Util::SetButtonEnable(object().Find(std::string("Buttons/") + button), false);
    // Falls to the goal's value instead of a fixed 0, as some beasts have a reversed goal. The
    // name lets UpdateUI stop the animation.
    engine::Tween::ValueTo(
        object(), static_cast<float>(hp), static_cast<float>(m_info->GetGoalValue()),
        {.name = "HP", .time = 1, .ignoreTimeScale = true, .onUpdate = {this, &RaidNormalListItem::ShowHp}});
    // The rewards are shown even when the player has left the hall by then.
    const auto showRewards = [](engine::Ref<RaidNormalListItem> row, std::vector<RewardInfo> rewards,
                                int levelBefore) -> engine::Routine {
        // As long as the animation, and in real time like it, so that the rewards appear when the
        // fall is over.
        co_await engine::RealSeconds(1);
        if (row) row->m_isFalling = false;
        // The row is tested again inside the callback, because it may disappear while the popup is
        // open. The rise in rank is shown either way.
        PopupAutoClearInstanceReward::Show(rewards, "토벌 완료", false, [row, levelBefore] {
            if (row) row->Refresh();
            if (Mine().info->level() > levelBefore) RankUpEffect::ShowRankUpEffect();
        });
    };
    // The manager runs the routine, so it doesn't depend on the row. The rewards are read from the
    // reply now and handed over, because the reply ends with this function.
    RaidManager::instance().StartRoutine(showRewards(
        this, RewardInfo::DistinctRewards(RewardInfo::Deserialize(reply.body().Object("rewardSet"))), level));
}

void RaidNormalListItem::OnBtnGiveUpClicked() {
    if (!m_request.IsRunning()) m_request = StartRoutine(GiveUp());
}
engine::Routine RaidNormalListItem::GiveUp() {
    // Built into plain strings once, as both the title and the question contain them.
    const std::string boss =
                          LocalizedText(Util::GetRaidBossNameByType(RaidType{m_raidData->raidType})).Build(),
                      difficulty =
                          LocalizedText(Util::GetRaidDifficultyString(m_raidData->difficulty)).Build();
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle({"{0} {1} 토벌 포기", boss, difficulty});
    question->SetLabel4(
        {"소환 기회와 소모된 사신 흔적은 돌려 받을 수 없습니다.\n{0} {1} 토벌을 포기하시겠습니까?", boss,
         difficulty});
    question->SetYes("포기");
    question->SetCancel("취소");
    question->ShowPanel();
    // The summon and the traces spent on it are lost, so nothing is sent without a yes.
    if (!co_await WaitForYes(question)) co_return;
    const Reply reply = co_await RaidManager::instance().RequestCancelSummon(*m_raidData);
    // After a success the whole hall is drawn again, since the other rows and the tabs of the
    // other beasts depend on whether a boss is out.
    if (reply.success()) Refresh();
}
