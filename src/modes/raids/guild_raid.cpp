/*
 * Draws a guild's awakened raid in three places: a row for each beast, the popup that summons one
 * and the ranking of those who fought it. A row's UpdateUI looks up the guild's raid and the table
 * row, derives one condition from them, and the Show functions draw from these members alone.
 * Button handlers start routines held in m_request, so a second tap does nothing while one still
 * runs. The data comes from Mine(); after a successful request the routine calls RefreshLobby,
 * which lets the lobby redraw from it.
 */
#include "modes/raids/guild_raid.h"

#include "core/client_const.h"
#include "core/game_time.h"
#include "core/looks/portraits.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/level_util.h"
#include "data/tables/raids.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_permission.h"
#include "guild/guild_texts.h"
#include "modes/raids/raid_lobby.h"
#include "modes/raids/raid_manager.h"
#include "net/server_time.h"
#include "player/missions/raid_util.h"
#include "player/missions/user_raids.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/price.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/quantity_slider.h"

COMPONENT(RaidAwakenListItem)
COMPONENT(RaidLevelSettingPopup)
COMPONENT(RaidRankingPopup)
COMPONENT(RaidRankingListItem)

using EnumData::RaidType;
using EnumData::RaidUseType;
using EnumData::UnitResType;

namespace {

std::string NameOf(int raidType) {
    // names of the beasts that can't be summoned yet
    constexpr std::string_view kinds[] = {"청룡", "주작", "백호", "현무"};
    // The table's name wins; only when it is empty is the list above used. Type 3 then gives entry
    // 2, "백호", and a type outside 1 to 4 is clamped to the first or last name instead of reading
    // past the array.
    const std::string_view name = Util::GetRaidBossNameByType(RaidType{raidType});
    return LocalizedText(name.empty() ? kinds[std::clamp(raidType, 1, 4) - 1] : name).Build();
}
// Negative once the date has passed. The server's time is converted to GMT first, so the dates
// given here have to be in GMT as well.
TimeSpan TimeUntil(DateTime date) { return date - Util::GetGMTTime(ServerTime::Now()); }
// Called after a reply has arrived, by which time the player may have left the lobby: one that is
// missing or inactive is left alone.
void RefreshLobby() {
    engine::Object* const lobby = Util::GetUIObjectOnRoot("RaidLobby2");
    if (lobby && lobby->IsActive()) lobby->Get<RaidLobby2>()->UpdateUI();
}

}  // namespace

// Difficulties count from 0 here, while the tabs that choose them are named from 1.
const Raid* GuildRaidRow(int raidType, int difficulty) {
    return PermanentDataUtil::GetRaidData(raidType, ToInt(RaidUseType::GUILD), difficulty);
}

// ---- A beast

void RaidAwakenListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnOpenClicked", &RaidAwakenListItem::OnBtnOpenClicked);
    type.Operation("OnBtnEnterClicked", &RaidAwakenListItem::OnBtnEnterClicked);
    type.Operation("OnBtnEnterGoldClicked", &RaidAwakenListItem::OnBtnEnterGoldClicked);
    type.Operation("OnBtnScoreClicked", &RaidAwakenListItem::OnBtnScoreClicked);
}

// The order matters: m_raidData needs the difficulty in m_info, and the three Show functions at
// the end need both and the condition. A beast that isn't offered gets no table row, which alone
// makes it dim and unknown, whatever the guild is doing.
void RaidAwakenListItem::UpdateUI(int raidType, bool isOffered) {
    const std::uint64_t guildId = GuildManager::myGuildId();
    m_raidType = raidType;
    m_info = Mine().raidAwakenInfos->GetRaidAwakenInfo(guildId);
    m_raidData = isOffered ? GuildRaidRow(raidType, m_info ? m_info->Difficulty : 0) : nullptr;
    // A raid that is no longer active counts as None, so the guild can summon again. Opened and
    // OpenedOther are reached only with an active m_info, which is why the code for these two uses
    // it without a null check.
    m_condition = guildId == 0                     ? Condition::NoGuild
                  : !m_info || !m_info->IsActive() ? Condition::None
                  : m_info->RaidType == raidType   ? Condition::Opened
                                                   : Condition::OpenedOther;
    Util::SetObjectVisible(object().Find("Dim"), !m_raidData || m_condition == Condition::NoGuild ||
                                                     m_condition == Condition::OpenedOther);
    Util::SetUITexture(object().Find("Face"),
                       SpritesLib::GetPortrait(Util::GetRaidFacePath(RaidType{raidType})));
    Util::SetObjectVisible(object().Find("Unknown"), !m_raidData);
    Util::SetUILabel(object().Find("Name"), {"각성 {0}", NameOf(raidType)});
    Util::SetObjectVisible(object().Find("Goal"), m_raidData && Util::IsRaidGoalReversed(raidType));
    ShowState();
    ShowDescription();
    ShowButtons();
}

// Everything below the State object is left as it was while that object is hidden, so the labels
// are filled only for the beast that is open.
void RaidAwakenListItem::ShowState() const {
    const bool isOpen = m_raidData && m_condition == Condition::Opened;
    Util::SetObjectVisible(object().Find("State"), isOpen);
    if (!isOpen) return;
    const int hp = m_info->GetRes(UnitResType::HP), max = m_info->GetMaxRes(UnitResType::HP);
    Util::SetUILabel(object().Find("State/Level"), {"LV.{0}", m_raidData->uiLv});
    // A multiplier of 1 is no bonus: the label is then emptied, which also clears the text of an
    // earlier raid.
    Util::SetUILabel(object().Find("State/Multiplier"), m_info->Multiplier > 1
                                                            ? LocalizedText("보상 {0}배", m_info->Multiplier)
                                                            : LocalizedText());
    Util::SetUILabel(object().Find("State/Hp/Value"), {"{0}/{1}", hp, max});
    // With 300 of 1200 points the gauge stands at 0.25. A maximum of 0 gives an empty gauge
    // instead of a division by zero.
    Util::SetUIGauge(object().Find("State/Hp/Fill"),
                     max > 0 ? static_cast<float>(hp) / static_cast<float>(max) : 0);
}

// A beast that could be summoned, or isn't offered, matches no branch; the empty text then clears
// what the label said before.
void RaidAwakenListItem::ShowDescription() const {
    LocalizedText text;
    if (m_raidData && m_condition == Condition::OpenedOther) {
        text = {"각성 {0} 강림 중", NameOf(m_info->RaidType)};
    } else if (m_raidData && m_condition == Condition::NoGuild) {
        text = "가입된 연합이 없습니다.";
    } else if (m_raidData && m_condition == Condition::Opened) {
        const bool isEarly = m_info->IsEalryClear();
        // After an early clear the countdown runs to MinActiveDate instead of ExpireDate, and the
        // words in front of it change with it.
        const TimeSpan left = TimeUntil(isEarly ? m_info->MinActiveDate : m_info->ExpireDate);
        // The hours are the total and not the hours of the day, so 1 day, 2 hours, 5 minutes and 9
        // seconds read 26:05:09.
        text = {"{0} {1:00}:{2:00}:{3:00}", LocalizedText(isEarly ? "입장 가능" : "토벌 가능w").Build(),
                static_cast<int>(left.totalHours()), left.minutes(), left.seconds()};
    }
    Util::SetUILabel(object().Find("Description"), text);
}

// Null without a raid, so callers have to check the result.
std::shared_ptr<UserRaidAwakenAttackInfo> RaidAwakenListItem::Attack() const {
    return m_info ? Mine().raidAwakenAttackInfos->GetRaidAwakenAttackInfo(Mine().info->uid, m_info->RaidId)
                  : nullptr;
}

// Without an open raid only Open is shown. With one, Score is shown together with Enter while
// entries remain, or with EnterGold once they are used up.
void RaidAwakenListItem::ShowButtons() const {
    const bool isOpen = m_raidData && m_condition == Condition::Opened;
    const auto attack = Attack();
    // With 3 entries allowed and 1 used, 2 are left and the button reads 2/3. A player without a
    // record has used none. If the beast isn't open the result is 0, which hides Enter.
    const int left = isOpen ? m_raidData->entCount - (attack ? attack->EnterCount : 0) : 0;
    // Returns the part even when it is hidden, so that its label can be set in the same statement.
    // The callers go on to use the result, so Open, Enter and EnterGold have to exist under
    // Buttons.
    const auto show = [this](const char* button, bool isShown) {
        engine::Object* const part = object().Find(std::string("Buttons/") + button);
        Util::SetObjectVisible(part, isShown);
        return part;
    };
    engine::Object* const open = show("Open", m_raidData && !isOpen);
    const bool mayOpen = GuildPermission::HasPermission(GuildPermission::SummonRaidAwaken);
    // The label below names the reason for a disabled button, except when another beast is open:
    // then it still reads as usual, and the description tells which beast is there.
    Util::SetButtonEnable(open, m_condition == Condition::None && mayOpen);
    Util::SetUILabel(open->Find("Label"), m_condition == Condition::NoGuild            ? "연합 없음"
                                          : m_condition == Condition::None && !mayOpen ? "권한 없음"
                                                                                       : "소환");
    Util::SetUILabel(show("Enter", left > 0)->Find("Remain"),
                     {"{0}/{1}", left, m_raidData ? m_raidData->entCount : 0});
    // The price depends on how often entries were bought before. The 0 for a player without a
    // record is never seen, because EnterGold stays hidden without one.
    const int cost = RaidManager::GetReentCost(RaidUseType::GUILD, attack ? attack->EnterRefreshCount : 0);
    Util::SetUILabel(show("EnterGold", isOpen && left <= 0 && attack)->Find("Icon/Label"),
                     Util::Commify(cost));
    show("Score", isOpen);
}

void RaidAwakenListItem::UpdateTimer() {
    if (!m_raidData) return;
    const bool isThere = m_condition == Condition::Opened || m_condition == Condition::OpenedOther;
    // Only a full update can change the condition and the buttons. It finds the raid inactive or
    // replaced, so the next tick doesn't land here again for the same raid. Passing true is right
    // because m_raidData is set only for beasts that are offered.
    if (isThere && !m_info->IsActive()) return UpdateUI(m_raidType, true);  // the boss has gone
    ShowState();  // other members fight the boss, too
    ShowDescription();
}

void RaidAwakenListItem::OnBtnOpenClicked() { RaidLevelSettingPopup::Show(m_raidType); }

// Enter and BuyEntries share m_request, so neither can start while the other waits for an answer
// or a reply.
void RaidAwakenListItem::OnBtnEnterClicked() {
    if (!m_request.IsRunning()) m_request = StartRoutine(Enter());
}
// Players who enter late are told so: the battle may last longer than the raid.
engine::Routine RaidAwakenListItem::Enter() {
    const TimeSpan left = TimeUntil(m_info->ExpireDate);
    // With 45 minutes left the heroes are chosen at once; with 30 or fewer the player has to agree
    // first.
    if (left <= TimeSpan::FromMinutes(30)) {
        const std::string boss = NameOf(m_raidType),
                          level =
                              LocalizedText(Util::GetRaidDifficultyString(m_raidData->difficulty)).Build();
        auto* const question = PanelPopup2Buttons::CreateInstance();
        if (!question) co_return;
        question->SetTitle({"{0} {1} 토벌", boss, level});
        question->SetLabel2({"{0} {1} 토벌의 만료 시간이 {2:0}분 남았습니다.\n 토벌을 시작하시겠습니까?",
                             boss, level, left.totalMinutes()});
        question->SetYes("확인");
        question->SetCancel("취소");
        question->ShowPanel();
        if (!co_await WaitForYes(question)) co_return;
    }
    // The row doesn't enter the raid itself: it hands the table row and the raid's id to the lobby
    // it sits in, and does nothing if it sits elsewhere.
    if (auto* const lobby = object().GetInParents<RaidLobby2>())
        lobby->ChooseHeroes(*m_raidData, m_info->RaidId);
}

void RaidAwakenListItem::OnBtnEnterGoldClicked() {
    if (!m_request.IsRunning()) m_request = StartRoutine(BuyEntries());
}
engine::Routine RaidAwakenListItem::BuyEntries() {
    // Entries are bought on top of an existing record. Its refresh count is the one that priced
    // the button, and it goes along with the request.
    const auto attack = Attack();
    if (!attack) co_return;
    const Reply reply =
        co_await RaidManager::instance().RequestRefreshEnter(*m_raidData, *m_info, attack->EnterRefreshCount);
    if (reply.success()) RefreshLobby();
}

// Needs m_info, which is there because Score is shown only while this beast is open.
void RaidAwakenListItem::OnBtnScoreClicked() {
    RaidRankingPopup::Show(m_raidType, m_info->GuildId, m_info->RaidId);
}

// ---- Summoning the beast

void RaidLevelSettingPopup::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnOkBtnClicked", &RaidLevelSettingPopup::OnOkBtnClicked);
}

void RaidLevelSettingPopup::Show(int raidType) {
    // Difficulty 0 stands for the beast as a whole: without that row it can't be summoned at all,
    // so the popup isn't even created.
    if (!GuildRaidRow(raidType, 0) || GuildManager::myGuildId() == 0)
        return PanelPopupCenterText::Show("소환 할 수 없습니다.", 1);
    auto* const popup = Util::InstantiateOnUIRoot<RaidLevelSettingPopup>(PrefabsLib::RaidBossLvSetting());
    if (!popup) return;
    // ShowPanelImpl reads the type for the title, the face and the levels, so it has to be set
    // before the panel is shown.
    popup->m_raidType = raidType;
    popup->IgnoreTappingOutSide = true;
    popup->ShowPanel();
}

// Looked up anew at each call, so the check in Summon sees the rage as it is then and not as it
// was when the popup opened. Without raid info it is 0.
static int GuildRage() {
    const auto& info = Mine().raidAwakenInfos->GetRaidAwakenInfo(GuildManager::myGuildId());
    return info ? info->Rage : 0;
}
const Raid* RaidLevelSettingPopup::Chosen() const { return GuildRaidRow(m_raidType, m_level); }

void RaidLevelSettingPopup::ShowPanelImpl() {
    const auto& info = Mine().raidAwakenInfos->GetRaidAwakenInfo(GuildManager::myGuildId());
    // Counts from 0. A guild without raid info gets 0, which leaves the first level open to it.
    const int highest = info ? info->GetHighestDifficulty(m_raidType) : 0;
    Util::SetUILabel(object().Find("Title/Label"), {"각성 {0} 소환", NameOf(m_raidType)});
    Util::SetUITexture(object().Find("Face"),
                       SpritesLib::GetPortrait(Util::GetRaidFacePath(RaidType{m_raidType})));
    // The maximum is raised to at least 1 so that the division can't be by zero.
    Util::SetUIGauge(
        object().Find("Rage/Fill"),
        static_cast<float>(GuildRage()) / static_cast<float>(std::max(ClientConst::RaidMaxRage, 1)));
    Util::SetUILabel(object().Find("Rage/Value"),
                     {"{0} / {1}", Util::Commify(GuildRage()), Util::Commify(ClientConst::RaidMaxRage)});
    // With a highest difficulty of 1, tabs 1 and 2 can be chosen while 3 and 4 are disabled.
    for (int level = 0; level < 4; ++level)
        Util::SetButtonEnable(object().Find("Tabs/" + std::to_string(level + 1)), level <= highest);
    auto* const slider = object().GetInChildren<QuantitySlider>();
    slider->OnChanged = {this, [this](int multiplier) {
                             m_multiplier = multiplier;
                             UpdateNeedRage();
                         }};
    slider->Set({.min = 1, .max = 10, .value = 1});
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>();
    // Added before a tab is selected, so that the first selection can reach OnTabClicked and set
    // m_level to the highest difficulty.
    tabs->OnTabChanged.Add({this, &RaidLevelSettingPopup::OnTabClicked});
    tabs->SelectTab(std::to_string(highest + 1));
}
void RaidLevelSettingPopup::OnTabClicked(ZorvikButton& tab) {
    // Tab "3" stands for difficulty 2. A name that isn't a number counts as "1", hence difficulty
    // 0.
    m_level = text::Parse<int>(tab.object().name()).value_or(1) - 1;
    UpdateNeedRage();
}
void RaidLevelSettingPopup::UpdateNeedRage() const {
    const Raid* const raid = Chosen();
    if (!raid) return;
    // A beast that costs 500 needs 1500 at a multiplier of 3; a guild with 1200 rage sees that
    // number in the colour for lacking.
    const int needed = raid->entCost * m_multiplier;
    Util::SetUILabel(object().Find("Multiplier"), {"보상 {0}배", m_multiplier});
    Util::SetUILabel(object().Find("NeedRage"), GuildRage() < needed ? Util::lacking : engine::Color{},
                     Util::Commify(needed));
}

void RaidLevelSettingPopup::OnOkBtnClicked() {
    if (!m_request.IsRunning()) m_request = StartRoutine(Summon());
}
engine::Routine RaidLevelSettingPopup::Summon() {
    const Raid* const raid = Chosen();
    if (!raid) co_return;
    // The same sum as in UpdateNeedRage, which only colours the number: the refusal happens here,
    // before the player is asked anything.
    if (GuildRage() < raid->entCost * m_multiplier) {
        PanelPopup1BtnConfirm::ShowPopup("소환 실패", "사신의 분노가 부족합니다.");
        co_return;
    }
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle({"각성 {0} 소환", NameOf(m_raidType)});
    question->SetLabel2({"각성 {0} {1}을 소환하시겠습니까?", NameOf(m_raidType),
                         LocalizedText(Util::GetRaidDifficultyString(m_level)).Build()});
    question->SetYes("소환");
    question->SetCancel("취소");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    const Reply reply = co_await RaidManager::instance().RequestSummon(*raid, m_multiplier);
    // After a failure the popup stays open with its choices, so the player can try again.
    if (!reply.success()) co_return;
    RefreshLobby();
    ClosePanel();
}

// ---- The ranking

void RaidRankingPopup::Show(int raidType, std::uint64_t guildId, std::uint64_t raidId) {
    auto* const popup = Util::InstantiateOnUIRoot<RaidRankingPopup>(PrefabsLib::RaidPopupRanking());
    if (!popup) return;
    // Load reads both ids, so they are set before the routine starts.
    popup->m_guildId = guildId;
    popup->m_raidId = raidId;
    Util::SetUILabel(popup->object().Find("Title/Label"), {"각성 {0} 토벌 기록", NameOf(raidType)});
    popup->ShowPanel();
    popup->StartRoutine(popup->Load());
}

// The ranking that is known is shown when the server has nothing newer.
engine::Routine RaidRankingPopup::Load() {
    RaidManager& raids = RaidManager::instance();
    // The request is awaited because the list below is read from the player's data, which the
    // reply can change. Its result isn't looked at: after a failure the list that is already held
    // is shown.
    if (raids.CheckRankingRequestTime(m_raidId)) co_await raids.RequestGetRaidRanking(m_raidId);
    auto members = Mine().raidAwakenAttackInfos->GetRaidAwakenAttackInfoList(m_guildId, m_raidId);
    std::ranges::stable_sort(members, [](const auto& a, const auto& b) {
        const auto key = [](const UserRaidAwakenAttackInfo& info) {
            // Numbers are negated to put the largest first. Among members with equal damage, those
            // who did none after the kill come before those who did, then more late damage wins,
            // then the later update. So 500 damage ranks first, a member with nothing at all
            // second, and one with only 900 late damage third.
            return std::tuple(-info.Damage, info.DamageAftKilled > 0, -info.DamageAftKilled,
                              -info.UpdateDate.ticks());
        };
        return key(*a) < key(*b);
    });
    // Has to come before the list is moved into the grid, after which members no longer tells how
    // many there were.
    Util::SetObjectVisible(object().Find("Empty"), members.empty());
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(members));
}

void RaidRankingListItem::UpdateData(const std::shared_ptr<UserRaidAwakenAttackInfo>& info) {
    Util::SetUILabel(object().Find("Rank"), std::to_string(Index + 1));
    Util::SetUILabel(object().Find("Name"), {"{0}", text::AsWritten(info->UserName)});
    // Only the first letter counts, in lower case, so "A" and "a" give the same position. An empty
    // job falls back to '4', since there is no first letter to read.
    const std::string job = text::ToLower(info->UserJob);
    Util::SetUILabel(object().Find("Position"),
                     Util::GetGuildJobDesc(EnumData::GuildJopType{job.empty() ? '4' : job[0]}));
    Util::SetUILabel(object().Find("Level"), {"Rank {0}", LevelUtil::GetUserLevel(info->UserExp)});
    Util::SetUILabel(object().Find("Power"), std::to_string(info->UserPower));
    // Damage of 2500 against 20000 points gives 12.50%. Without a known maximum the share is 0.
    const float share =
        info->MaxHp > 0 ? static_cast<float>(info->Damage) / static_cast<float>(info->MaxHp) * 100 : 0;
    // A member who struck only after the kill gets a dash and the late damage in brackets, such as
    // "- (900)", in place of a score and a share.
    const bool isLate = info->Damage <= 0 && info->DamageAftKilled > 0;
    Util::SetUILabel(object().Find("Score"), isLate ? LocalizedText("- ({0})", info->DamageAftKilled)
                                                    : LocalizedText("{0} ({1:0.00}%)", info->Damage, share));
}
