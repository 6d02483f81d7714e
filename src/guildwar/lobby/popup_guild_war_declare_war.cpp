#include "guildwar/lobby/popup_guild_war_declare_war.h"

#include "core/number_util.h"
#include "core/prefabs_lib.h"
#include "core/scene_data_pipe.h"
#include "core/time_texts.h"
#include "core/zorvik_load_indicator.h"
#include "data/permanent_data.h"
#include "data/tables/guild_war.h"
#include "engine/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "guildwar/backend/manager.h"
#include "guildwar/entities/names.h"
#include "guildwar/lobby/popup_guild_war_focus.h"
#include "guildwar/lobby/popup_guild_war_map_preview.h"
#include "guildwar/lobby/town_colors.h"
#include "guildwar/lobby/ui_guild_war_power_management.h"
#include "net/server_time.h"
#include "player/reward_info.h"
#include "ui/cells.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_text_input.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(PopupGuildWarDeclareWar)

using enum GuildWar::GuildWarScheduleDetailDateType;
using TownState = GuildWarSeason::TownState;

namespace {

constexpr std::pair<std::string_view, const char*> refusals[] = {
    {"already attend", "이미 선전 포고 중입니다."},
    {"not guild member", "해당 연합에 가입되어 있지 않습니다."},
    {"not guild master", "권한이 없습니다."},
    {"town owner", "이미 소유 중인 거점입니다."},
    {"town not the owner", "해당 거점을 소유하고 있지 않습니다."},
    {"miss hash value", "입력이 잘못되었습니다."},
    {"not attend guild", "참여 가능한 연합이 아닙니다."},
    {"not discardable time", "선전 포고 기간에만 거점을 포기할 수 있습니다."},
    {"continuous adjacent attend", "인점 거점에 연속해서 선전포고 할 수 없습니다."},
    {"No Cross", "연합 활동력이 부족하여 교차선전포고를 할수없습니다."},
    {"diff battleWorldId town owner", "다른 전장에 거점을 소유하고 있습니다."},
    {"guild level lack", "연합 레벨이 부족합니다."},
    {"limit over", "참전 가능한 최대 인원이 초과되었습니다."},
    {"No priority", "우선 순위에 밀려 선전 포고를 실패했습니다."},
    {"not linked town owner", "인접 거점 소유 연합만 신청 가능합니다."},
    {"not attendable time", "선전 포고 기간이 아닙니다."},
};

constexpr CatalogueEntry<engine::Object> worldTab{"Prefabs/GUIPrefabs/GuildWar/LobbyWorld"},
    townCell{"Prefabs/GUIPrefabs/GuildWar/LobbyTown"};

void Say(LocalizedText text) { PanelPopup1BtnConfirm::ShowPopup("알림", std::move(text)); }

const GuildWarTown* RowOf(int townId) { return PermanentData::instance().guildWarTowns[townId]; }

GuildWarMember Me() {
    const auto& mine = MyGuildData::instance().myInfo;
    return {GuildManager::myGuildId(), mine ? mine->guildJob : EnumData::GuildJopType::Independent,
            GuildManager::myGuild()};
}

const char* TextOf(TownState state) {
    switch (state) {
        case TownState::Attended:
            return "선전포고";
        case TownState::Attendable:
            return "선전 포고 가능";
        case TownState::Attacking:
            return "공격 중";
        case TownState::Defencing:
            return "방어 중";
        default:
            return "";
    }
}
const char* TextOfGrade(int rewardGrade) {
    constexpr const char* grades[] = {"", "보상 등급: 하", "보상 등급: 중", "보상 등급: 상"};
    return rewardGrade >= 1 && rewardGrade <= 3 ? grades[rewardGrade] : "";
}

}  // namespace

void PopupGuildWarDeclareWar::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Act", &PopupGuildWarDeclareWar::OnClickAct);
    type.Operation("ShowOwn", &PopupGuildWarDeclareWar::ShowOwn);
    type.Operation("ShowMapPreview", &PopupGuildWarDeclareWar::ShowMapPreview);
    type.Operation("ShowBarracks", &PopupGuildWarDeclareWar::ShowBarracks);
    type.Operation("ShowFocus", &PopupGuildWarDeclareWar::ShowFocus);
}

void PopupGuildWarDeclareWar::Show() {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupGuildWarDeclareWar>(PrefabsLib::GuildWarPopupDeclareWar());
    if (!popup) return;
    popup->ShowPanel();
    popup->StartRoutine(popup->Load());
}

// ---- What the server tells

bool PopupGuildWarDeclareWar::Take(const Reply& reply) {
    if (reply.success()) {
        m_season.Read(reply.packet().Object("guild_war"));
        return true;
    }
    if (!reply.failed()) return false;
    const auto refusal =
        std::ranges::find(refusals, reply.errorType(), &std::pair<std::string_view, const char*>::first);
    Say(refusal == std::end(refusals) ? "정보가 변경되었습니다." : refusal->second);
    return false;
}

RequestArguments PopupGuildWarDeclareWar::Place() const {
    const GuildWarScheduleDetail* const detail = Detail();
    return {{"season_key", m_seasonKey},
            {"season_detail_key", detail ? detail->seasonDetailKey : 0},
            {"p_battleworld_id", m_battleWorldId},
            {"p_guildwar_town_id", m_townId}};
}

const GuildWarScheduleDetail* PopupGuildWarDeclareWar::Detail() const {
    return m_season.CurrentDetail(m_seasonKey, m_battleWorldId, ServerTime::Now());
}

engine::Routine PopupGuildWarDeclareWar::Load() {
    if (!Take(co_await HttpRequest::SendAndWait("/guildWar/getSchedules", {}))) {
        ClosePanel();
        co_return;
    }
    m_seasonKey = m_season.GetCurrentSeasonKey(ServerTime::Now());
    // Where the guild has a town, or fought last; else in the first of all.
    const auto& data = PermanentData::instance();
    if (!data.guildWarWorlds.empty()) m_battleWorldId = data.guildWarWorlds.begin()->id;
    if (!data.guildWarTowns.empty()) m_townId = data.guildWarTowns.begin()->id;
    const std::uint64_t guild = GuildManager::myGuildId();
    const auto own = std::ranges::find(m_season.towns, guild, &GuildWarWorldTown::ownerGuildId);
    if (const GuildWarAttend* const latest = m_season.LatestAttend(m_seasonKey)) {
        m_battleWorldId = latest->pBattleWorldId;
        m_townId = latest->pGuildwarTownId;
    }
    if (guild != 0 && own != m_season.towns.end()) {
        m_battleWorldId = own->pBattleWorldId;
        m_townId = own->pGuildwarTownId;
    }
    HttpRequest::Send("/guildWar/updateUserBaseData", {{"season_key", m_seasonKey}},
                      {this, [this](const Reply& reply) { Take(reply); }});
    Take(co_await HttpRequest::SendAndWait("/guildWar/worldMapData", Place()));
    UpdateUI();
}

// ---- What is shown

void PopupGuildWarDeclareWar::OnUpdate() {
    const int second = ServerTime::Now().second();
    if (m_seasonKey != 0 && std::exchange(m_shownSecond, second) != second) UpdateTimes();
}

void PopupGuildWarDeclareWar::UpdateTimes() {
    const DateTime now = ServerTime::Now();
    const auto left = [now](DateTime until) { return Util::GetRemainingTime(until - now, 2); };
    if (const GuildWarSchedule* const season = m_season.schedules.Find(m_seasonKey))
        Util::SetUILabel(object().Find("Season"), {"연합전 {0} 남음", left(season->seasonEnd)});
    const GuildWarScheduleDetail* const detail = Detail();
    if (!detail) return;
    const auto phase = detail->DateTypeAt(now);
    const std::pair<const char*, DateTime> next =
        phase == armistice     ? std::pair("{0} 후 선전 포고 시작", detail->adjacentTownAttendStart)
        : phase == combat_wait ? std::pair("{0} 후 공성 전투 시작", detail->combatStart)
        : phase == combat      ? std::pair("{0} 후 공성 전투 종료", detail->combatEnd)
                               : std::pair("{0} 후 선전 포고 종료", detail->firstComeAttendEnd);
    Util::SetUILabel(object().Find("Phase"), {next.first, left(next.second)});
    if (std::exchange(m_shownPhase, phase) != phase) UpdateUI();
}

void PopupGuildWarDeclareWar::UpdateUI() {
    const GuildWarScheduleDetail* const detail = Detail();
    if (!detail) return;
    const PermanentData& data = PermanentData::instance();
    GuildWarTownColors& colors = GuildWarTownColors::instance();
    colors.UpdateGuildWarColor(m_battleWorldId);
    Util::SetUILabel(object().Find("Reward"), TextOfGrade(detail->rewardGrade));
    Util::SetUILabel(object().Find("BtnOwn/Label"), m_showsOwn ? "모든 거점" : "아군 연합");
    Util::Cells worlds(object().Find("Worlds"), worldTab());
    for (const GuildWarWorld& world : data.guildWarWorlds) {
        engine::Object* const tab = worlds.Next();
        if (!tab) continue;
        Util::SetUILabel(tab->Find("Label"), world.name);
        Util::SetObjectVisible(tab->Find("Selected"), world.id == m_battleWorldId);
        Util::ReplaceButtonClick(tab, {this, [this, id = world.id] { StartRoutine(SelectWorld(id)); }});
    }
    worlds.End();
    const auto states = m_season.TownStates(*detail, Me(), ServerTime::Now());
    Util::Cells towns(object().Find("List/Scroll View/Towns"), townCell());
    for (const GuildWarTown& row : data.guildWarTowns) {
        const auto* const town =
            m_season.towns.Find(GuildWarWorldTown::Key{m_seasonKey, m_battleWorldId, row.id});
        const auto state = states.find(row.id);
        const bool isOurs = town && (town->ownerGuildId == GuildManager::myGuildId() ||
                                     (state != states.end() && state->second != TownState::Attendable));
        engine::Object* const cell = town && (isOurs || !m_showsOwn) ? towns.Next() : nullptr;
        if (!cell) continue;
        Util::SetObjectVisible(cell->Find("Color"), colors.Find(town->ownerGuildId));
        Util::SetUISpriteColor(cell->Find("Color"), colors.GetTownColorWithGuildId(town->ownerGuildId));
        Util::SetUILabel(cell->Find("Name"), row.name);
        Util::SetUILabel(cell->Find("Size"), GuildWar::GetTownSizeString(row.grade));
        Util::SetUILabel(cell->Find("Owner"), {"{0}", text::AsWritten(town->ownerName)});
        Util::SetUILabel(cell->Find("State"), state == states.end() ? "" : TextOf(state->second));
        Util::SetObjectVisible(cell->Find("Selected"), row.id == m_townId);
        Util::ReplaceButtonClick(cell, {this, [this, id = row.id] { SelectTown(id); }});
    }
    towns.End();
    UpdateTown();
}

PopupGuildWarDeclareWar::Action PopupGuildWarDeclareWar::CurrentAction() const {
    const GuildWarScheduleDetail* const detail = Detail();
    const auto phase = detail ? detail->DateTypeAt(ServerTime::Now()) : None;
    if (phase == combat) return Action::Join;
    if (phase != adjacent_town && phase != normal && phase != first_come) return Action::None;
    const auto* const town =
        m_season.towns.Find(GuildWarWorldTown::Key{m_seasonKey, m_battleWorldId, m_townId});
    const std::uint64_t mine = GuildManager::myGuildId();
    return town && mine != 0 && town->ownerGuildId == mine ? Action::GiveUp : Action::Declare;
}

void PopupGuildWarDeclareWar::UpdateTown() {
    const GuildWarTown* const row = RowOf(m_townId);
    const auto* const town =
        m_season.towns.Find(GuildWarWorldTown::Key{m_seasonKey, m_battleWorldId, m_townId});
    const GuildWarScheduleDetail* const detail = Detail();
    engine::Object* const panel = object().Find("Town");
    Util::SetObjectVisible(panel, row && town && detail);
    if (!row || !town || !detail) return;
    Util::SetUILabel(panel->Find("Name"), row->name);
    Util::SetUILabel(panel->Find("Size"), GuildWar::GetTownSizeString(row->grade));
    Util::SetUILabel(panel->Find("Owner"), town->ownerName.empty()
                                               ? LocalizedText("주인 없음")
                                               : LocalizedText("{0}", text::AsWritten(town->ownerName)));
    const auto attackers = m_season.AttackersOf(*detail, m_townId);
    for (std::size_t i = 0; i < GuildWarSeason::MaximumAttendCount; ++i)
        Util::SetUILabel(panel->Find("Attacker" + std::to_string(i + 1)),
                         i < attackers.size() ? LocalizedText("{0}", text::AsWritten(attackers[i]->guildName))
                                              : LocalizedText("-"));
    Util::SetObjectVisible(panel->Find("BtnFocus"), !town->isOwnerNPC());
    Util::SetUISprite(panel->Find("Image"), GuildWar::GetTownSpriteName(row->grade));
    ShowSides(*detail);
    const int rewards[] = {row->Reward3, row->Reward2, row->Reward1, row->Reward0};
    Util::AddRewardUI(
        panel->Find("Rewards"),
        RewardInfo::GetRewardInfos(rewards[std::clamp(detail->rewardGrade, 0, 3)], EnumData::RewardType{}, 1),
        {.scale = 0.8f, .depth = 4, .showLimit = 5});

    const Action action = CurrentAction();
    engine::Object* const button = panel->Find("Act");
    Util::SetObjectVisible(button, action != Action::None);
    Util::SetUILabel(button->Find("Label"), action == Action::Join     ? "전투 참가"
                                            : action == Action::GiveUp ? "거점 포기"
                                                                       : "선전 포고");
    Util::SetButtonEnable(button, action != Action::Join || m_season.CanJoin(*detail, m_townId, Me()));
    Util::SetObjectVisible(
        button->Find("Dim"),
        action == Action::Declare && !m_season.CheckDeclare(*detail, m_townId, Me()).canApply());
}

// While guilds declare war, how active they have to be; afterwards, how many corps a side may have.
void PopupGuildWarDeclareWar::ShowSides(const GuildWarScheduleDetail& detail) const {
    const DateTime now = ServerTime::Now();
    const auto phase = detail.DateTypeAt(now);
    const GuildWarTown& row = *RowOf(m_townId);
    LocalizedText first = "최소 연합 활동력", second = "연합 활동력", least,
                  own = Util::Commify(m_season.myGuildExp);
    if (phase == combat || phase == combat_wait) {
        const int attackers = static_cast<int>(m_season.AttackersOf(detail, m_townId).size());
        const std::string defend = Util::Commify(row.defenderAmount.Nearest(attackers)),
                          attack = Util::Commify(row.attackerAmount.Nearest(attackers));
        const auto states = m_season.TownStates(detail, Me(), now);
        const auto state = states.find(m_townId);
        const bool defends = state != states.end() && state->second == TownState::Defencing;
        const bool attacks = state != states.end() && state->second == TownState::Attacking;
        const GuildWarBattleJoin::Place place{m_seasonKey, detail.seasonDetailKey, m_battleWorldId, m_townId};
        const auto joins = std::ranges::count(m_season.myGuildBattleJoins, place, &GuildWarBattleJoin::place);
        const std::string ours = Util::Commify(static_cast<int>(joins)) + " / ";
        first = defends ? "아군 연합 방어 군단" : "거점 최대 방어 군단";
        second = attacks ? "아군 연합 공격 군단" : "연합 별 최대 공격 군단";
        least = (defends ? ours : "") + defend;
        own = (attacks ? ours : "") + attack;
    } else if (const auto minimum = m_season.MinimumActivity(detail, m_townId, now)) {
        least = Util::Commify(*minimum);
    } else {
        least = "선전 포고 불가";
    }
    const engine::Object* const panel = object().Find("Town");
    Util::SetUILabel(panel->Find("Info1"), std::move(first));
    Util::SetUILabel(panel->Find("Value1"), std::move(least));
    Util::SetUILabel(panel->Find("Info2"), std::move(second));
    Util::SetUILabel(panel->Find("Value2"), std::move(own));
}

// ---- What the player does

void PopupGuildWarDeclareWar::ShowOwn() {
    m_showsOwn = !m_showsOwn;
    UpdateUI();
}
void PopupGuildWarDeclareWar::ShowMapPreview() { PopupGuildWarMapPreview::Show(m_townId); }
void PopupGuildWarDeclareWar::ShowBarracks() { UIGuildWarPowerManagement::Show(); }
void PopupGuildWarDeclareWar::ShowFocus() {
    const auto* const town =
        m_season.towns.Find(GuildWarWorldTown::Key{m_seasonKey, m_battleWorldId, m_townId});
    PopupGuildWarFocus::Show(town ? town->ownerGuildId : 0, {this, &PopupGuildWarDeclareWar::UpdateUI});
}

void PopupGuildWarDeclareWar::SelectTown(int townId) {
    m_townId = townId;
    UpdateUI();
}

engine::Routine PopupGuildWarDeclareWar::SelectWorld(int battleWorldId) {
    if (battleWorldId == m_battleWorldId) co_return;
    m_battleWorldId = battleWorldId;
    Take(co_await HttpRequest::SendAndWait("/guildWar/worldMapData", Place()));
    UpdateUI();
}

engine::Routine PopupGuildWarDeclareWar::Act() {
    if (m_isWaiting) co_return;
    m_isWaiting = true;
    const Action action = CurrentAction();
    if (action == Action::Declare) co_await Declare();
    if (action == Action::Join) co_await Join();
    if (action == Action::GiveUp) co_await GiveUp();
    m_isWaiting = false;
}

engine::Routine PopupGuildWarDeclareWar::Declare() {
    const GuildWarScheduleDetail* const detail = Detail();
    const auto check = m_season.CheckDeclare(*detail, m_townId, Me());
    if (!check.hasGrade) {
        Say("5레벨 이상 연합에 속한\n'사령관, 참모, 장군' 직위만\n선전 포고가 가능합니다.");
    } else if (!check.ownsNeighbour) {
        Say("인접 거점 소유 연합만 신청 가능합니다.");
    } else if (!check.isFree) {
        Say("이미 선전 포고 중입니다.");
    }
    if (!check.canApply()) co_return;
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("선전 포고");
    question->SetLabel4(
        "선전 포고를 진행합니다.\n진행한 선전 포고가 실패하기 전 까지는\n더이상 선전 포고를 진행할 수 "
        "없습니다.");
    question->SetYes("신청");
    question->SetCancel("취소");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    Reply reply = co_await HttpRequest::SendAndWait("/guildWar/attend", Place());
    while (reply.errorType() == "this is lock") {  // others declare war at this moment
        co_await engine::RealSeconds(1);
        reply = co_await HttpRequest::SendAndWait("/guildWar/attend", Place());
    }
    if (Take(reply)) Say("연합 세력전에 참가 신청 하였습니다.");
    Take(co_await HttpRequest::SendAndWait("/guildWar/townData", Place()));
    UpdateUI();
}

// The commander copies a number first. Who takes too long gets another one.
engine::Routine PopupGuildWarDeclareWar::GiveUp() {
    constexpr int seconds = 60;
    const Reply begun = co_await HttpRequest::SendAndWait("/guildWar/getDiscardTownValue", Place());
    if (!Take(begun)) co_return;
    const std::string code = begun.packet().Get("guildWarTownHashValue", "");
    const RequestArguments place = Place();
    std::optional<std::string> typed;
    while (typed != code) {
        typed = co_await PopupTextInput::Ask({.title = "거점 포기",
                                              .subTitle = {"거점을 포기하려면 {0}를 입력하세요", code},
                                              .emptyText = {"{0}", code},
                                              .notInputAlertText = "입력이 잘못되었습니다.",
                                              .limitTimeSec = seconds,
                                              .expireMsg = "거점 포기의 입력 시간이 초과되었습니다."});
        if (!typed) co_return;
        if (*typed != code) PanelPopupCenterText::Show("입력이 잘못되었습니다.", 1);
    }
    RequestArguments arguments = place;
    arguments.emplace_back("hash_value", code);
    Take(co_await HttpRequest::SendAndWait("/guildWar/discardTown", std::move(arguments)));
    UpdateUI();
}

engine::Routine PopupGuildWarDeclareWar::Join() {
    const GuildWarScheduleDetail* const detail = Detail();
    std::optional<bool> isThere;
    GuildWar::Manager::instance().OnLoginResult = {this, [&isThere](bool result) { isThere = result; }};
    GuildWar::Manager::OnLogin(m_seasonKey, detail->seasonDetailKey, m_battleWorldId, m_townId);
    while (!isThere) co_await engine::NextFrame();
    if (*isThere) {
        SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::GuildWar);
        ZorvikLoadIndicator::instance().LoadScene("GuildWar");
    } else {
        GuildWar::Manager::OnLogout();
        Say("전장에 입장을 실패 하였습니다.\n잠시 후 다시 시도하시기 바랍니다.");
    }
}
