/*
 * Runs the window in which a guild picks a town on the war map, declares war on it, joins its
 * battle or gives it up. Replies pass through Take, which hands good ones to MyGuildWar and
 * explains refusals; the display is then drawn from m_season. Loading goes from schedules to the
 * world to the selected town, and each stage needs the keys found before it. UpdateTopUI runs once
 * a second and redraws the larger parts when the phase or the possible action has changed.
 * CurrentAction decides what the one button does, and Declare, Join and GiveUp carry it out as
 * routines.
 */
#include "guildwar/lobby/popup_guild_war_declare_war.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/guild_war.h"
#include "data/tables/items.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text.h"
#include "engine/widgets/scroll_view.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "guildwar/backend/manager.h"
#include "guildwar/entities/names.h"
#include "guildwar/lobby/popup_guild_war_focus.h"
#include "guildwar/lobby/popup_guild_war_map_preview.h"
#include "guildwar/lobby/town_colors.h"
#include "guildwar/lobby/ui_guild_war_power_management.h"
#include "guildwar/render/guild_war_material.h"
#include "net/server_time.h"
#include "player/goods/goods.h"
#include "player/goods/reward_info.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/cells.h"
#include "ui/popups/auto_clear_indicator.h"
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

// Shared by the table of refusals and by Declare, which finds the same obstacle before asking the
// server.
constexpr const char* repeatsNeighbour = "인점 거점에 연속해서 선전포고 할 수 없습니다.";
// Keyed by the error type in the server's reply, so the left side has to match its spelling and
// case exactly. Take has a general text for types that aren't listed.
constexpr std::pair<std::string_view, const char*> refusals[] = {
    {"already attend", "이미 선전 포고 중입니다."},
    {"not guild member", "해당 연합에 가입되어 있지 않습니다."},
    {"not guild master", "권한이 없습니다."},
    {"town owner", "이미 소유 중인 거점입니다."},
    {"town not the owner", "해당 거점을 소유하고 있지 않습니다."},
    {"miss hash value", "입력이 잘못되었습니다."},
    {"not attend guild", "참여 가능한 연합이 아닙니다."},
    {"not discardable time", "선전 포고 기간에만 거점을 포기할 수 있습니다."},
    {"continuous adjacent attend", repeatsNeighbour},
    {"No Cross", "연합 활동력이 부족하여 교차선전포고를 할수없습니다."},
    {"diff battleWorldId town owner", "다른 전장에 거점을 소유하고 있습니다."},
    {"guild level lack", "연합 레벨이 부족합니다."},
    {"limit over", "참전 가능한 최대 인원이 초과되었습니다."},
    {"No priority", "우선 순위에 밀려 선전 포고를 실패했습니다."},
    {"not linked town owner", "인접 거점 소유 연합만 신청 가능합니다."},
    {"not attendable time", "선전 포고 기간이 아닙니다."},
};

constexpr std::string_view locked = "this is lock";  // the answer while others declare war

constexpr CatalogueEntry<engine::Object> worldTab{"Prefabs/GUIPrefabs/GuildWar/LobbyWorld"},
    infoRow{"Prefabs/GUIPrefabs/GuildWar/LobbyBattleInfo"};
constexpr const char* guildMarksKey = "GuildWarLeftUIShowGuildMark";
// For requests that follow a tap or a change of phase, where the window already shows something.
const RequestOptions quiet{.showNetworkIndicator = false};

// Opens above the window at an urgent depth and doesn't close on a tap outside, so the message has
// to be confirmed.
void Say(LocalizedText text) {
    PanelPopup1BtnConfirm::ShowPopup(
        "알림", std::move(text),
        {.depthGrade = DepthManager::Grade::Urgent5th, .ignoreTappingOutside = true});
}

const GuildWarTown* RowOf(int townId) { return Rows<GuildWarTown>()[townId]; }
// Gives a finished string, because names are joined into lists and put into other texts. An
// unknown town gives an empty one.
std::string NameOf(int townId) {
    const GuildWarTown* const town = RowOf(townId);
    return town ? LocalizedText(town->name).Build() : std::string();
}

// Put together anew at each use, so a change of guild or rank counts at once. Without data about
// the member the job is Independent.
GuildWarMember Me() {
    const auto& mine = MyGuildData::instance().myInfo;
    return {GuildManager::myGuildId(), mine ? mine->guildJob : EnumData::GuildJopType::Independent,
            GuildManager::myGuild()};
}

// ---- Texts

// The time that is left, in its two largest units.
struct Countdown {
    const char *hours, *minutes, *seconds;

    LocalizedText Text(TimeSpan left, const std::string& addition = "") const {
        // A moment that has passed counts as 0 seconds and not as a negative time.
        const int all = std::max(0, static_cast<int>(left.totalSeconds()));
        // 3725 seconds give 1 hour and 3725 / 60 % 60 = 2 minutes, and the last 5 seconds are
        // dropped. The addition is argument {2} here and {1} in the text for seconds, which has
        // one number less; texts with an addition have to follow that.
        if (all >= 3600) return {hours, all / 3600, all / 60 % 60, addition};
        if (all >= 60) return {minutes, all / 60, all % 60, addition};
        return {seconds, all, addition};
    }
};
// UpdateTopUI uses this on the last day of a season; with a day or more left it writes days, hours
// and minutes instead.
constexpr Countdown season{"연합전 {0}시간 {1}분 남음", "연합전 {0}분 {1}초 남음", "연합전 {0}초 남음"};
// Ends of the phases in the order of time. UpdateTopUI counts how many have passed, and that count
// also picks the step in the Flow row, so the order here must match the children there.
constexpr struct {
    DateTime GuildWarScheduleDetail::*end;
    Countdown countdown;
} phases[] = {
    {&GuildWarScheduleDetail::adjacentTownAttendStart,
     {"{0}시간 {1}분 후 선전 포고 시작", "{0}분 {1}초 후 선전 포고 시작", "{0}초 후 선전 포고 시작"}},
    {&GuildWarScheduleDetail::firstComeAttendEnd,
     {"{0}시간 {1}분 후 선전 포고 종료", "{0}분 {1}초 후 선전 포고 종료", "{0}초 후 선전 포고 종료"}},
    {&GuildWarScheduleDetail::combatStart,
     {"{0}시간 {1}분 후 공성 전투 시작", "{0}분 {1}초 후 공성 전투 시작", "{0}초 후 공성 전투 시작"}},
    {&GuildWarScheduleDetail::combatEnd,
     {"{0}시간 {1}분 후 공성 전투 종료 {2}", "{0}분 {1}초 후 공성 전투 종료 {2}",
      "{0}초 후 공성 전투 종료 {1}"}}};

// The town for which the player fights in this war, as an addition to the battle's countdown.
std::string JoinedTown(const GuildWarSeason& war, const GuildWarScheduleDetail& detail) {
    // The player may have joined a battle in another world or an earlier one, so the battle and
    // the world must both match the shown one. Once the town is decided the addition disappears,
    // although the countdown goes on.
    const GuildWarBattleJoin* const join = war.JoinOf(Mine().info->uid);
    const bool isHere = join && join->seasonDetailKey == detail.seasonDetailKey &&
                        join->pBattleWorldId == detail.pBattleWorldId && RowOf(join->pGuildwarTownId) &&
                        !war.IsDecided(detail, join->pGuildwarTownId);
    return isHere ? LocalizedText("({0} 참전 중)", NameOf(join->pGuildwarTownId)).Build() : "";
}

// "토요일 20:00 ~ 21:00"
LocalizedText PeriodOf(const GuildWarScheduleDetail* detail) {
    if (!detail) return {};
    // The schedule is converted to the device's local time before the weekday is taken, since the
    // day itself may differ between time zones. The day named is the one on which the battle
    // starts.
    const DateTime start = detail->combatStart.ToLocalTime(), end = detail->combatEnd.ToLocalTime();
    const std::string day = LocalizedText(Util::GetDayOfWeekFullString(start.dayOfWeek())).Build();
    return {"{0} {1} ~ {2}", day, start.ToString("HH:mm"), end.ToString("HH:mm")};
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
    // The first text is a filler so that grades 1 to 3 can serve as the index. Other values are
    // turned away before the array is read.
    constexpr const char* grades[] = {"", "보상 등급: 하", "보상 등급: 중", "보상 등급: 상"};
    return rewardGrade >= 1 && rewardGrade <= 3 ? grades[rewardGrade] : "";
}

// ---- Looks

// Shows a town as on the world map, with its roofs in the colour of a guild that the player watches.
void ShowTown(engine::Object* picture, int grade, std::uint64_t ownerGuildId,
              std::optional<float> width = {}) {
    // Without a picture or a sprite renderer there is nothing to dye, so both cases end here.
    auto* const sprite = picture ? picture->Get<engine::SpriteRenderer>() : nullptr;
    if (!sprite) return;
    // The pictures are numbered against the grades: grade 1 takes Town_4 and grade 5 takes Town_0.
    // The clamp keeps grades outside 1 to 5 on an existing number, so 0 is drawn like 1.
    const std::string path = Format("TextureAtlas/WorldMap/Town/Town_{0}", 5 - std::clamp(grade, 1, 5));
    const auto* const watched = GuildWarTownColors::instance().Find(ownerGuildId);
    // A guild that isn't watched gets grey roofs.
    const engine::Color roofs = watched ? watched->color() : engine::Color{0.5f, 0.54f, 0.6f};
    sprite->SetSprite(SpritesLib::GetSprite(path));
    // The mask belongs to the picture of the same path, so both have to change together when
    // another grade is shown.
    sprite->overrides.Set("_DyeTex", SpritesLib::GetTexture(path + "_mask"));
    GuildWar::Dye(*sprite, {roofs, roofs, roofs, roofs});
    if (!width || sprite->sprite().size().x <= 0) return;
    // Scales the picture to the wished width, with the height in proportion. A sprite of size 300
    // with 100 pixels per unit and a wished width of 150 gives 150 * 100 / 300 = 50. The line
    // above keeps a sprite without width out of the division.
    const float scale = *width * sprite->sprite().pixelsPerUnit / sprite->sprite().size().x;
    picture->SetLocalScale({scale, scale});
}

// The rewards that guilds fight for stand first.
int PriorityOf(const RewardInfo& reward) {
    // The order of these names is the order of display, because the sort compares their values.
    enum { Gold, TreasureEnhanceKeeper, TreasureBoxTicket, Diploma, ExchangeTreasure, Silver, Food, Etc };
    // An id is read as a kind of goods here and as the key of an item further down, so the type
    // must be settled before the id is looked at.
    if (reward.type == RewardInfo::Type::Good) {
        const EnumData::GoodsType goods{reward.id};
        if (Util::IsGoldGoodsType(goods)) return Gold;
        if (Util::IsSilverGoodsType(goods)) return Silver;
        return goods == EnumData::GoodsType::Food ? Food : Etc;
    }
    if (reward.type != RewardInfo::Type::Item) return Etc;
    if (reward.id == ClientConst::treasureEnhanceKeeperId) return TreasureEnhanceKeeper;
    if (reward.id == ClientConst::DiplomaItemId) return Diploma;
    const Item* const item = Rows<Item>()[reward.id];
    const auto type = item ? EnumData::ItemType{item->itemType} : EnumData::ItemType{};
    if (type == EnumData::ItemType::TOKEN_TREASUREBOX) return TreasureBoxTicket;
    return type == EnumData::ItemType::TOKEN_EXCHANGE_TREASURE ? ExchangeTreasure : Etc;
}

}  // namespace

void PopupGuildWarDeclareWar::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("tabs", &PopupGuildWarDeclareWar::m_tabs);
    // Links the names of operations to the methods, so a renamed operation has to be renamed
    // wherever it is used by name.
    type.Operation("Act", &PopupGuildWarDeclareWar::OnClickAct);
    type.Operation("ShowLeagues", &PopupGuildWarDeclareWar::ShowLeagues);
    type.Operation("ShowGuildMarks", &PopupGuildWarDeclareWar::ShowGuildMarks);
    type.Operation("ShowMapPreview", &PopupGuildWarDeclareWar::ShowMapPreview);
    type.Operation("ShowBarracks", &PopupGuildWarDeclareWar::ShowBarracks);
    type.Operation("ShowFocus", &PopupGuildWarDeclareWar::ShowAllFocus);
}

void PopupGuildWarDeclareWar::Show() {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupGuildWarDeclareWar>(PrefabsLib::GuildWarPopupDeclareWar());
    if (!popup) return;
    // Read before the first drawing, so the map opens with the marks as the player left them.
    popup->m_showsGuildMarks = engine::Stored().GetBool(guildMarksKey);
    popup->ShowPanel();
    if (popup->m_tabs) {
        // The first tab is selected before the handler is added, so this selection doesn't ask the
        // window to draw a season that it hasn't loaded yet.
        popup->m_tabs->SelectTab(0);
        popup->m_tabs->OnTabChanged.Add({popup, &PopupGuildWarDeclareWar::OnTabChanged});
    }
    popup->StartRoutine(popup->Load());
}

// ---- Requests

bool PopupGuildWarDeclareWar::Take(const Reply& reply) {
    // The return value tells the caller whether to go on. A good reply is handed over before true
    // is returned, so the caller can read the new data right away.
    if (reply.success()) {
        MyGuildWar::OnGuildWarResponse(reply);
        return true;
    }
    // Says nothing in two cases: a reply that neither succeeded nor failed, and the lock while
    // another guild declares war. Declare deals with the lock itself by trying again.
    if (!reply.failed() || reply.errorType() == locked) return false;
    const auto refusal =
        std::ranges::find(refusals, reply.errorType(), &std::pair<std::string_view, const char*>::first);
    Say(refusal == std::end(refusals) ? "정보가 변경되었습니다." : refusal->second);
    return false;
}

const GuildWarScheduleDetail* PopupGuildWarDeclareWar::Detail() const {
    // Looked up at each call, because which battle is current depends on the server's time. The
    // result may be null, and a pointer to it shouldn't be kept across a wait.
    return m_season.CurrentDetail(m_seasonKey, m_battleWorldId, ServerTime::Now());
}
const GuildWarWorldTown* PopupGuildWarDeclareWar::TownOf(int townId) const {
    return m_season.towns.Find(GuildWarWorldTown::Key{m_seasonKey, m_battleWorldId, townId});
}
bool PopupGuildWarDeclareWar::IsOurs(const GuildWarWorldTown* town) const {
    // The test for 0 keeps a town without an owner from matching a player whose guild id is 0 as
    // well.
    return town && town->ownerGuildId != 0 && town->ownerGuildId == GuildManager::myGuildId();
}

RequestArguments PopupGuildWarDeclareWar::World() const {
    // Without a current battle its key is sent as 0, while season and world still go out.
    const GuildWarScheduleDetail* const detail = Detail();
    return {{"season_key", m_seasonKey},
            {"season_detail_key", detail ? detail->seasonDetailKey : 0},
            {"p_battleworld_id", m_battleWorldId}};
}
RequestArguments PopupGuildWarDeclareWar::Place() const {
    // The same arguments as for the world, with the town added, so requests about a town and its
    // world agree on the battle.
    RequestArguments place = World();
    place.emplace_back("p_guildwar_town_id", m_townId);
    return place;
}

engine::Routine PopupGuildWarDeclareWar::Load() {
    // The window can't do anything without schedules, so it closes when they don't arrive. Take
    // has already told the reason if there is one to tell.
    if (!Take(co_await HttpRequest::SendAndWait("/guildWar/getSchedules", {}))) {
        ClosePanel();
        co_return;
    }
    // The season key has to be set before the towns are searched, since SelectFirstTown compares
    // joins and declarations with it.
    m_seasonKey = m_season.GetCurrentSeasonKey(ServerTime::Now());
    SelectFirstTown();
    UpdateLeagueGridUI();
    // The result isn't tested: the world is loaded even if this request fails.
    Take(co_await HttpRequest::SendAndWait("/guildWar/updateUserBaseData", {{"season_key", m_seasonKey}}));
    co_await LoadWorld();
}
engine::Routine PopupGuildWarDeclareWar::Refresh() {
    // Fetches the schedules again before the world, because a new phase may go with a new battle,
    // whose key World sends.
    if (Take(co_await HttpRequest::SendAndWait("/guildWar/getSchedules", {}, quiet))) co_await LoadWorld();
}
engine::Routine PopupGuildWarDeclareWar::LoadWorld() {
    // Who held a town in an earlier season doesn't count any more.
    std::erase_if(m_season.towns,
                  [this](const GuildWarWorldTown& town) { return town.seasonKey != m_seasonKey; });
    // The town is asked for after the world has arrived; if the world fails, the window keeps what
    // it shows.
    if (Take(co_await HttpRequest::SendAndWait("/guildWar/worldMapData", World(), quiet)))
        co_await LoadTown();
}
engine::Routine PopupGuildWarDeclareWar::LoadTown() {
    // The one drawing at the end of the chain covers the world's data and the town's, so LoadWorld
    // doesn't draw by itself.
    if (Take(co_await HttpRequest::SendAndWait("/guildWar/townData", Place(), quiet))) UpdateUI();
}

// Selects a town that the guild holds, fights for, or has declared war on last.
void PopupGuildWarDeclareWar::SelectFirstTown() {
    // Works for a held town, a join and a declaration, as all three name world and town by the
    // same fields. World and town change together, because a town is looked up under its world.
    const auto select = [this](const auto& there) {
        m_battleWorldId = there.pBattleWorldId;
        m_townId = there.pGuildwarTownId;
    };
    const auto own =
        std::ranges::find_if(m_season.towns, [this](const GuildWarWorldTown& town) { return IsOurs(&town); });
    if (own != m_season.towns.end()) return select(*own);
    if (const GuildWarBattleJoin* const join = m_season.JoinOf(Mine().info->uid)) {
        const auto* const war =
            m_season.CurrentDetail(join->seasonKey, join->pBattleWorldId, ServerTime::Now());
        // A join from another season or an earlier battle is passed over. The search then goes on
        // to the latest declaration.
        if (join->seasonKey == m_seasonKey && war && war->seasonDetailKey == join->seasonDetailKey)
            return select(*join);
    }
    if (const GuildWarAttend* const latest = m_season.LatestAttend(m_seasonKey)) return select(*latest);
    // With no town, no current join and no declaration, the window starts at this fixed world and
    // town.
    m_battleWorldId = 15490001;
    m_townId = 15130010;
}

// ---- Display

void PopupGuildWarDeclareWar::OnUpdate() {
    const int second = ServerTime::Now().second();
    // The frame rate doesn't matter here: the header is renewed when the second changes. A season
    // key of 0 means that Load hasn't got the schedules yet, and nothing is drawn until then.
    if (m_seasonKey != 0 && std::exchange(m_shownSecond, second) != second) UpdateTopUI();
}

void PopupGuildWarDeclareWar::UpdateUI() {
    m_shownPhase = {-1, Action::None};  // UpdateTopUI shows everything anew then
    UpdateLeagueGridUI();
    UpdateTopUI();
}

void PopupGuildWarDeclareWar::UpdateTopUI() {
    // The time is read once, so the season, the countdown and the check for the end of the battle
    // agree with each other within one drawing.
    const DateTime now = ServerTime::Now();
    const GuildWarSchedule* current = m_season.schedules.Find(m_seasonKey);
    // When the shown season has ended, the window moves to the current one. If there is none, the
    // header keeps its last texts.
    if (!current || current->seasonEnd < now) {
        current = m_season.schedules.Find(m_season.GetCurrentSeasonKey(now));
        if (!current) return;
        m_seasonKey = current->seasonKey;
    }
    const TimeSpan left = current->seasonEnd - now;
    // The two-unit countdown would write a span of 50 hours as hours, so whole days are handled
    // here.
    Util::SetUILabel(object().Find("Season"), left.days() > 0
                                                  ? LocalizedText("연합전 {0}일 {1}시간 {2}분 남음",
                                                                  left.days(), left.hours(), left.minutes())
                                                  : season.Text(left));

    const GuildWarScheduleDetail* const detail = Detail();
    int step = 0;
    LocalizedText countdown;
    // With ends at 10:00, 12:00, 14:00 and 15:00, 13:00 has passed two of them: step is 2 and the
    // countdown runs to 14:00. The limit of 3 keeps the index in the table even at the very end of
    // the battle. Afterwards there is no countdown.
    if (detail && now <= detail->combatEnd) {
        while (step < 3 && now >= detail->*phases[step].end) ++step;
        countdown = phases[step].countdown.Text(detail->*phases[step].end - now,
                                                step == 3 ? JoinedTown(m_season, *detail) : "");
    }
    Util::SetUILabel(object().Find("Phase"), countdown);
    // The action is part of the comparison because it can change within a phase, for example when
    // the selected town gets another owner.
    const std::pair phase{detail ? ToInt(detail->DateTypeAt(now)) : 0, CurrentAction()};
    // A new phase brings other wars and owners.
    const auto [world, before] = std::exchange(m_knownPhase, {m_battleWorldId, phase.first});
    // Compares with the phase known for the same world. After a switch to another world the phases
    // may differ without time having passed, and SelectWorld loads that world itself.
    if (world == m_battleWorldId && before != phase.first) StartRoutine(Refresh());
    // On an ordinary second the work ends here. UpdateUI overwrites the remembered phase to get
    // past this line.
    if (std::exchange(m_shownPhase, phase) == phase) return;
    const engine::Object* const flow = object().Find("Flow");
    for (int i = 0; flow && i < flow->childCount(); ++i)
        Util::SetObjectVisible(flow->Child(i)->Find("Check"), i == step);
    UpdateLeftUI();
    // The town is shown when there are no tabs or none is selected; otherwise the name of the
    // selected tab's object decides.
    const bool isTown = !m_tabs || !m_tabs->selected() || m_tabs->selected()->object().name() == "BtnTown";
    // The panel stays hidden until the battle, the row of the table and the server's data about
    // the town are all known, which are the same things UpdateRightUI needs.
    Util::SetObjectVisible(object().Find("Town"), isTown && detail && RowOf(m_townId) && TownOf(m_townId));
    Util::SetObjectVisible(object().Find("BattleInfo"), !isTown);
    if (isTown)
        UpdateRightUI();
    else
        UpdateRightBattleInfoUI();
}

void PopupGuildWarDeclareWar::UpdateLeagueGridUI() {
    // The colours are brought up to date first, since the map and the guild blocks, drawn after
    // this in UpdateUI, read them.
    GuildWarTownColors::instance().UpdateGuildWarColor(m_battleWorldId);
    const GuildWarWorld* const shown = Rows<GuildWarWorld>()[m_battleWorldId];
    Util::SetUILabel(object().Find("BtnLeague/Label"), shown ? shown->name : Text());
    Util::Cells worlds(object().Find("Leagues/Grid"), worldTab());
    for (const GuildWarWorld& world : Rows<GuildWarWorld>()) {
        engine::Object* const tab = worlds.Next();
        if (!tab) continue;
        Util::SetUILabel(tab->Find("Name"), world.name);
        // Each world is asked for its own battle, as the hours may differ between worlds.
        Util::SetUILabel(tab->Find("Period"),
                         PeriodOf(m_season.CurrentDetail(m_seasonKey, world.id, ServerTime::Now())));
        Util::SetObjectVisible(tab->Find("Selected"), world.id == m_battleWorldId);
        // The id is copied into the handler, which runs long after this loop.
        Util::ReplaceButtonClick(tab, {this, [this, id = world.id] { SelectWorld(id); }});
    }
    worlds.End();
}

// The map: its template places the towns, each under its id.
void PopupGuildWarDeclareWar::UpdateLeftUI() {
    const engine::Object* const map = object().Find("Map/Towns");
    const GuildWarScheduleDetail* const detail = Detail();
    if (!map || !detail) return;
    Util::SetObjectVisible(object().Find("Map/BtnMarks/Check"), m_showsGuildMarks);
    const GuildWarTownColors& colors = GuildWarTownColors::instance();
    // The states are worked out once for the whole map and then looked up by town id.
    const auto states = m_season.TownStates(*detail, Me(), ServerTime::Now());
    for (int i = 0; i < map->childCount(); ++i) {
        engine::Object& place = *map->Child(i);
        // The name of the child object is the town's id, so a place in the template must bear a
        // number that the table knows; others are skipped below.
        const int id = ParseUtil::ParseInt(place.name());
        const GuildWarWorldTown* const town = TownOf(id);
        const GuildWarTown* const row = RowOf(id);
        if (!town || !row) continue;  // towns of a world that isn't known yet
        place.SetActive(true);
        const bool isNobodys = town->isOwnerNPC();
        // The guild's own data is preferred for name, mark and rank. Where it isn't loaded, the
        // name and emblem sent with the town stand in, and the rank is 0.
        const auto owner = isNobodys ? nullptr : GuildDataSet::instance()[town->ownerGuildId];
        ShowTown(place.Find("Image"), row->grade, town->ownerGuildId);
        Util::SetUISpriteColor(place.Find("Color"), colors.GetTownColorWithGuildId(town->ownerGuildId));
        Util::SetUILabel(place.Find("Town/TownName"), row->name);
        // A place shows either the town's name or its owner's mark; the flag switches between the
        // two.
        Util::SetObjectVisible(place.Find("Town"), !m_showsGuildMarks);
        engine::Object* const mark = place.Find("TownGuildmark");
        Util::SetObjectVisible(mark, m_showsGuildMarks);
        if (m_showsGuildMarks && mark) {
            const std::string& name = owner ? owner->info.name : town->ownerName;
            Util::SetUILabel(mark->Find("GuildName"), isNobodys || name.empty()
                                                          ? LocalizedText("주인 없음")
                                                          : LocalizedText("{0}", text::AsWritten(name)));
            Util::SetObjectVisible(mark->Find("Mark"), !isNobodys);
            Util::ShowGuildMark(mark->Find("Mark"),
                                owner ? owner->info.markTextureIndex() : town->ownerEmblemSprite,
                                owner ? owner->info.guildwarRank() : 0);
        }
        const auto known = states.find(id);
        // A town without an entry counts as None, which matches none of the four signs below, so
        // they are all hidden.
        const TownState state = known == states.end() ? TownState::None : known->second;
        for (const auto& [name, shownAt] : {std::pair("Attack", TownState::Attacking),
                                            {"Defense", TownState::Defencing},
                                            {"Declare1", TownState::Attendable},
                                            {"Declare2", TownState::Attended}})
            Util::SetObjectVisible(place.Find(std::string("State/") + name), state == shownAt);
        Util::SetObjectVisible(place.Find("Select"), id == m_townId);
        Util::ReplaceButtonClick(&place, {this, [this, id] { SelectTown(id); }});
    }
}

// Nothing can be done at the very moments between two phases: both ends are excluded.
PopupGuildWarDeclareWar::Action PopupGuildWarDeclareWar::CurrentAction() const {
    const GuildWarScheduleDetail* const detail = Detail();
    const DateTime now = ServerTime::Now();
    // With declarations from 10:00 to 12:00 and a battle from 14:00 to 15:00, 11:00 gives GiveUp
    // for a town of the own guild and Declare for others, 13:00 gives None and 14:30 gives Join.
    // The result depends on the selected town as well as on the time.
    if (!detail) return Action::None;
    if (detail->combatStart < now && now < detail->combatEnd) return Action::Join;
    if (now <= detail->adjacentTownAttendStart || now >= detail->firstComeAttendEnd) return Action::None;
    return IsOurs(TownOf(m_townId)) ? Action::GiveUp : Action::Declare;
}

void PopupGuildWarDeclareWar::ShowGuild(engine::Object* block, std::uint64_t guildId, const std::string& name,
                                        int emblem, int rank) {
    if (!block) return;
    // An id of 0 stands for an empty place: the block is dimmed and can't be tapped. These
    // settings come before the return, so a guild shown here earlier disappears.
    Util::SetObjectVisible(block->Find("GuildInfo"), guildId != 0);
    Util::SetObjectVisible(block->Find("Dim"), guildId == 0);
    Util::SetButtonEnable(block, guildId != 0);
    Util::ReplaceButtonClick(block, {this, [this, guildId] { ShowFocus(guildId); }});
    if (guildId == 0) return;
    const auto guild = GuildDataSet::instance()[guildId];  // newer than what the war's replies tell
    Util::SetUILabel(block->Find("GuildInfo/GuildName"),
                     {"{0}", text::AsWritten(guild ? guild->info.name : name)});
    Util::ShowGuildMark(block->Find("GuildInfo/Mark"), guild ? guild->info.markTextureIndex() : emblem,
                        guild ? guild->info.guildwarRank() : rank);
    const GuildWarTownColors& colors = GuildWarTownColors::instance();
    // The colour patch belongs to watched guilds alone, so it is hidden for the others.
    Util::SetObjectVisible(block->Find("GuildInfo/Color"), colors.Find(guildId));
    Util::SetUISpriteColor(block->Find("GuildInfo/Color"), colors.GetTownColorWithGuildId(guildId));
}

void PopupGuildWarDeclareWar::UpdateRightUI() {
    const GuildWarTown* const row = RowOf(m_townId);
    const GuildWarWorldTown* const town = TownOf(m_townId);
    const GuildWarScheduleDetail* const detail = Detail();
    const engine::Object* const panel = object().Find("Town");
    if (!panel || !row || !town || !detail) return;
    const DateTime now = ServerTime::Now();
    const auto states = m_season.TownStates(*detail, Me(), now);
    const auto state = states.find(m_townId);
    ShowTown(panel->Find("Image"), row->grade, town->ownerGuildId, 150.0f);
    Util::SetUILabel(panel->Find("Name"), row->name);
    Util::SetUILabel(panel->Find("Size"), GuildWar::GetTownSizeString(row->grade));
    // A town counts as decided here during the battle itself, not in the phases around it.
    const bool isDecided = detail->DateTypeAt(now) == combat && m_season.IsDecided(*detail, m_townId);
    const Action action = CurrentAction();
    const bool canJoin = m_season.CanJoin(*detail, m_townId, Me());
    // The owner can't join because nobody attacks; everyone else can't because their guild has no
    // part in this war.
    const char* const whyNotJoin = IsOurs(town) ? "공격하는 연합 없음" : "참여하지 않는 전쟁";
    // The first reason that fits wins: a decided town, then a battle the player can't join, then
    // the state from the map. A town may have a state and still be decided, so the order matters.
    Util::SetUILabel(panel->Find("State"), isDecided ? "이미 끝난 전쟁입니다."
                                           : action == Action::Join && !canJoin ? whyNotJoin
                                           : state == states.end()              ? ""
                                                                                : TextOf(state->second));
    // A town of the computer is passed as id 0 and therefore drawn as an empty place.
    ShowGuild(panel->Find("Owner"), town->isOwnerNPC() ? 0 : town->ownerGuildId, town->ownerName,
              town->ownerEmblemSprite, 0);
    auto attackers = m_season.AttackersOf(*detail, m_townId);
    // Once the battle is over, its attackers are no longer shown beside the owner.
    if (detail->combatEnd < now) attackers.clear();
    // Goes through every slot and not just the attackers: with two attackers the remaining slots
    // are emptied, or guilds of the town shown before would stay.
    for (std::size_t i = 0; i < GuildWarSeason::MaximumAttendCount; ++i) {
        engine::Object* const slot = panel->Find("Attacker" + std::to_string(i + 1));
        if (i < attackers.size())
            ShowGuild(slot, attackers[i]->guildId, attackers[i]->guildName, attackers[i]->emblemSprite,
                      attackers[i]->guildWarRank);
        else
            ShowGuild(slot, 0, "", 0, 0);
    }
    ShowSides(*detail);
    auto rewards = RewardInfo::GetRewardInfos(GuildWar::RewardOfTown(*row, detail->rewardGrade),
                                              EnumData::RewardType{}, 1);
    // Rewards of equal priority keep the order in which they came.
    std::ranges::stable_sort(rewards, {}, PriorityOf);
    Util::SetUILabel(panel->Find("Reward"), TextOfGrade(detail->rewardGrade));
    Util::AddRewardUI(panel->Find("Rewards/Grid"), rewards, {.scale = 0.6f, .depth = 4, .showsRange = true});
    // Otherwise the list would keep the scroll position from the town before, which may have had
    // more rewards.
    if (auto* const window = Util::GetSpecificComponent<engine::ScrollView>(panel, "Rewards"))
        window->ResetPosition();

    engine::Object* const button = panel->Find("Act");
    Util::SetObjectVisible(button, action != Action::None);
    Util::SetUILabel(button->Find("Label"), action == Action::Join     ? "전투 참가"
                                            : action == Action::GiveUp ? "거점 포기"
                                                                       : "선전 포고");
    const bool isPossible = action == Action::Join     ? canJoin
                            : action == Action::GiveUp ? Me().job == EnumData::GuildJopType::Commander
                                                       : true;  // members who may not declare war can tap,
                                                                // too, and read why
    Util::SetButtonEnable(button, isPossible);
    // The dark look doesn't block the tap. Declare makes the same checks and explains what is
    // missing.
    Util::SetObjectVisible(
        button->Find("Dim"),
        action == Action::Declare && (!m_season.CheckDeclare(*detail, m_townId, Me()).canApply() ||
                                      m_season.RepeatsNeighbour(*detail, m_townId, Me())));
}

// Tells how active guilds have to be while they declare war; afterwards, how many corps a side may have.
void PopupGuildWarDeclareWar::ShowSides(const GuildWarScheduleDetail& detail) const {
    const DateTime now = ServerTime::Now();
    const auto phase = detail.DateTypeAt(now);
    // Needs a town that is in the table; UpdateRightUI has returned before this call if it isn't.
    const GuildWarTown& row = *RowOf(m_townId);
    LocalizedText first = "최소 연합 활동력", second = "연합 활동력", least,
                  own = Util::Commify(m_season.myGuildExp);
    if (phase == combat || phase == combat_wait) {
        // The limits for both sides depend on how many guilds attack, so they are taken from the
        // table by that number.
        const int attackers = static_cast<int>(m_season.AttackersOf(detail, m_townId).size());
        const std::string defend = Util::Commify(row.defenderAmount.Nearest(attackers)),
                          attack = Util::Commify(row.attackerAmount.Nearest(attackers));
        const GuildWarBattleJoin::Place place{m_seasonKey, detail.seasonDetailKey, m_battleWorldId, m_townId};
        // Counts the guild's members who have joined at exactly this place: season, battle, world
        // and town all have to match.
        const auto joins = std::ranges::count(m_season.myGuildBattleJoins, place, &GuildWarBattleJoin::place);
        const std::string ours = Util::Commify(static_cast<int>(joins)) + " / ";
        const bool defends = IsOurs(TownOf(m_townId));
        // A guild that holds the town counts as its defender and isn't looked up among the
        // attackers.
        const bool attacks = !defends && m_season.HasDeclared(detail, m_townId);
        first = defends ? "아군 연합 방어 군단" : "거점 최대 방어 군단";
        second = attacks ? "아군 연합 공격 군단" : "연합 별 최대 공격 군단";
        // The guild's own count stands before the limit of its own side. With 12 members joined
        // and a limit of 30, a defender reads "12 / 30" here and the plain limit for the attack. A
        // guild with no part in the war sees two plain limits.
        least = (defends ? ours : "") + defend;
        own = (attacks ? ours : "") + attack;
    } else if (const auto minimum = m_season.MinimumActivity(detail, m_townId, now)) {
        // Before the battle the least activity needed stands beside the guild's own, set above. No
        // value means that the town can't be declared on now.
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

// Shows the guild's declarations and its towns in this world.
void PopupGuildWarDeclareWar::UpdateRightBattleInfoUI() {
    const GuildWarScheduleDetail* const detail = Detail();
    const engine::Object* const panel = object().Find("BattleInfo");
    if (!panel || !detail) return;
    Util::Cells rows(panel->Find("Scroll View/Grid"), infoRow());
    // Adds headings and towns alike. A heading passes town 0, for which no row is expected in the
    // table, so it has a column title but no name, divider or tap.
    const auto add = [&](const char* column, int townId, GuildWar::StatusLook status) {
        engine::Object* const row = rows.Next();
        if (!row) return;
        const GuildWarTown* const town = RowOf(townId);
        Util::SetUILabel(row->Find("Column"), column);
        Util::SetUILabel(row->Find("Name"), town ? town->name : Text());
        Util::SetUILabel(row->Find("Size"), town ? GuildWar::GetTownSizeString(town->grade) : "");
        Util::SetUILabel(row->Find("State"), status.color, status.name);
        Util::SetObjectVisible(row->Find("Divide"), town);
        Util::SetButtonEnable(row, town);
        Util::ReplaceButtonClick(row, {this, [this, townId] {
                                           // Goes back to the town tab first, so the town picked
                                           // from the list is drawn in its own panel.
                                           if (m_tabs) m_tabs->SelectTab(0);
                                           SelectTown(townId);
                                       }});
    };
    // After the end of the battle no rows are added, and the Empty sign appears.
    if (ServerTime::Now() < detail->combatEnd) {
        bool isFirst = true;
        for (const GuildWarAttend& attend : m_season.myGuildAttends) {
            if (attend.seasonDetailKey != detail->seasonDetailKey || attend.pBattleWorldId != m_battleWorldId)
                continue;
            // The heading is added together with the first match, so a guild without declarations
            // gets no lonely title. Towns further down use the same flag after it is set again.
            if (std::exchange(isFirst, false)) add("선전 포고한 거점", 0, {});
            add("", attend.pGuildwarTownId, GuildWar::LookOf(attend.status));
        }
        isFirst = true;
        for (const GuildWarWorldTown& town : m_season.towns) {
            if (!IsOurs(&town) || town.pBattleWorldId != m_battleWorldId) continue;
            using enum GuildWar::EGuildWarTownUIStatus;
            const bool isAttacked = !m_season.AttackersOf(*detail, town.pGuildwarTownId).empty();
            if (std::exchange(isFirst, false)) add("점령한 거점", 0, {});
            // A held town that nobody attacks has the status None. With attackers it is Battle
            // while the battle runs and Attend before that.
            add("", town.pGuildwarTownId,
                GuildWar::LookOf(!isAttacked                       ? None
                                 : CurrentAction() == Action::Join ? Battle
                                                                   : Attend));
        }
    }
    Util::SetObjectVisible(panel->Find("Empty"), rows.count() == 0);
    rows.End();
}

// ---- Buttons

void PopupGuildWarDeclareWar::ShowLeagues() {
    if (engine::Object* const list = object().Find("Leagues")) list->SetActive(!list->IsActive());
}
void PopupGuildWarDeclareWar::ShowGuildMarks() {
    m_showsGuildMarks = !m_showsGuildMarks;
    // Stored at once, so the choice is there the next time Show reads it.
    engine::Stored().SetBool(guildMarksKey, m_showsGuildMarks);
    UpdateLeftUI();
}
void PopupGuildWarDeclareWar::ShowMapPreview() { PopupGuildWarMapPreview::Show(m_townId); }
void PopupGuildWarDeclareWar::ShowBarracks() { UIGuildWarPowerManagement::Show(); }
void PopupGuildWarDeclareWar::ShowFocus(std::uint64_t guildId) {
    // The watched guilds may change there, and with them the colours of roofs and patches.
    // UpdateUI as the callback renews the colours and then draws everything again.
    PopupGuildWarFocus::Show(guildId, {this, &PopupGuildWarDeclareWar::UpdateUI});
}

// The back key closes the list of plains before it closes the window.
void PopupGuildWarDeclareWar::OnTappingOutSide() {
    const engine::Object* const list = object().Find("Leagues");
    list && list->IsActiveSelf() ? ShowLeagues() : ClosePanel();
}

// Shows the known facts about the town at once, and the rest after the server's answer.
void PopupGuildWarDeclareWar::SelectTown(int townId) {
    // A town that the server hasn't sent for this world can't be selected, so a tap on it changes
    // nothing.
    if (!TownOf(townId)) return;
    m_townId = townId;
    UpdateUI();
    StartRoutine(LoadTown());
}
void PopupGuildWarDeclareWar::SelectWorld(int battleWorldId) {
    Util::SetObjectVisible(object().Find("Leagues"), false);
    // Tapping the world that is already shown just closes the list. Otherwise the town's id is
    // kept and from now on looked up under the new world.
    if (std::exchange(m_battleWorldId, battleWorldId) == battleWorldId) return;
    UpdateLeagueGridUI();
    StartRoutine(LoadWorld());
}

void PopupGuildWarDeclareWar::OnClickAct() {
    // One routine at a time for all three actions: a second tap during a question or a request
    // gets a short notice and starts nothing.
    if (m_act.IsRunning()) return PanelPopupCenterText::Show("처리 대기중 입니다.", 1);
    // The action is fixed at the tap. Declare looks again after its question, since the phase may
    // end while the player reads it.
    m_act = StartRoutine(Act(CurrentAction()));
}
engine::Routine PopupGuildWarDeclareWar::Act(Action action) {
    if (action == Action::Declare) co_await Declare();
    if (action == Action::Join) co_await Join();
    if (action == Action::GiveUp) co_await GiveUp();
}

engine::Routine PopupGuildWarDeclareWar::Declare() {
    const auto check = m_season.CheckDeclare(*Detail(), m_townId, Me());
    // Just the first obstacle is told, in the order neighbour, rank, town. The dark button led the
    // player here to read it.
    if (!check.ownsNeighbour) {
        std::string neighbours;
        // Entries of 0 or less in the list of neighbours are not towns and are left out of the
        // text.
        for (const int id : RowOf(m_townId)->linkedTown)
            if (id > 0) neighbours += (neighbours.empty() ? "" : ", ") + NameOf(id);
        Say({"{0}을 점령 중인 연합이 없을 경우에는\n'{1}'를 점령 중인 연합만\n선전 포고가 가능합니다.",
             NameOf(m_townId), neighbours});
    } else if (!check.hasGrade) {
        Say("5레벨 이상 연합에 속한\n'사령관, 참모, 장군' 직위만\n선전 포고가 가능합니다.");
    } else if (!check.isFree) {
        Say("해당 성에는 선전 포고가 불가능합니다.");
    }
    if (!check.canApply()) co_return;
    if (m_season.RepeatsNeighbour(*Detail(), m_townId, Me())) co_return Say(repeatsNeighbour);
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("선전 포고");
    question->SetLabel4(
        "선전 포고를 진행합니다.\n진행한 선전 포고가 실패하기 전 까지는\n더이상 선전 포고를 진행할 수 "
        "없습니다.");
    question->SetYes("신청");
    question->SetCancel("취소");
    question->ShowPanel();
    // The routine rests here until the player answers; anything but yes ends it without a request.
    if (!co_await WaitForYes(question)) co_return;

    // Time has passed since the player was asked.
    const GuildWarScheduleDetail* const detail = Detail();
    // The battle is looked up anew instead of using a pointer from before the question. The
    // neighbour and the phase are tested again for the same reason.
    if (!detail) co_return Say("정보가 변경되었습니다.");
    if (m_season.RepeatsNeighbour(*detail, m_townId, Me())) co_return Say(repeatsNeighbour);
    if (CurrentAction() != Action::Declare) co_return Say("선전 포고 기간이 아닙니다.");
    // Held in an optional so that it can be ended before the routine does.
    std::optional<AutoClearIndicator> progress(std::in_place, AutoClearIndicator::Work::GuildWarAttend);
    Reply reply = co_await HttpRequest::SendAndWait("/guildWar/attend", Place());
    constexpr int mostTries = 30;  // the indicator covers everything meanwhile
    // The first request counts as try 1, so up to 29 more follow, each after a pause of one
    // second. Any answer other than the lock ends the loop, be it success or refusal.
    for (int tries = 1; reply.errorType() == locked && tries < mostTries; ++tries) {
        co_await engine::RealSeconds(1);
        reply = co_await HttpRequest::SendAndWait("/guildWar/attend", Place());
    }
    // The indicator has to go before the messages below are shown.
    progress.reset();
    // Said here because Take keeps silent about the lock. For other refusals Take speaks, so the
    // player reads one message in either case.
    if (reply.errorType() == locked) Say("다른 연합이 선전 포고 중입니다. 잠시 후 다시 시도해 주세요.");
    if (Take(reply)) Say("연합 세력전에 참가 신청 하였습니다.");
    // Loaded after a refusal too, since another guild may have changed the town's state meanwhile.
    co_await LoadTown();
}

// The commander confirms by typing a number that is shown. After some time another number takes its place.
engine::Routine PopupGuildWarDeclareWar::GiveUp() {
    constexpr int seconds = 60;
    // Kept for the whole routine: the number belongs to this town, so the final request must name
    // the same one even if the selection has changed.
    const RequestArguments place = Place();
    const Reply begun = co_await HttpRequest::SendAndWait("/guildWar/getDiscardTownValue", place);
    if (!Take(begun)) co_return;
    const std::string code = begun.packet().Get("guildWarTownHashValue", "");
    if (code.empty()) co_return Say("정보가 변경되었습니다.");
    // The limit is a fixed moment. A wrong entry asks again with the time that remains and not
    // with a fresh minute.
    const DateTime end = ServerTime::Now() + TimeSpan::FromSeconds(seconds);
    std::string typed;
    while (typed != code) {
        const auto answer =
            co_await PopupTextInput::Ask({.title = "거점 포기",
                                          .subTitle = {"거점을 포기하려면 {0}를 입력하세요", code},
                                          .emptyText = {"{0}", code},
                                          .notInputAlertText = "입력이 잘못되었습니다.",
                                          .defaultValue = typed,
                                          .limitTimeSec = CeilToInt((end - ServerTime::Now()).totalSeconds()),
                                          .expireMsg = "거점 포기의 입력 시간이 초과되었습니다."});
        // No answer means either that the time ran out or that the player closed the question. In
        // the first case the routine starts over with a new number, in the second it ends.
        if (!answer && ServerTime::Now() >= end) co_await GiveUp();
        if (!answer) co_return;
        typed = *answer;
        if (typed != code) PanelPopupCenterText::Show("입력이 잘못되었습니다.", 1);
    }
    // The confirmed number travels with the place for which it was given out.
    RequestArguments arguments = place;
    arguments.emplace_back("hash_value", code);
    if (Take(co_await HttpRequest::SendAndWait("/guildWar/discardTown", std::move(arguments)))) UpdateUI();
}

engine::Routine PopupGuildWarDeclareWar::Join() {
    // Lives until the routine ends, so it covers the wait for the server and the loading of the
    // town after a failure.
    const AutoClearIndicator progress(AutoClearIndicator::Work::GuildWarWait);
    // Empty while there is no answer, which keeps waiting apart from a refused login. The handler
    // writes to it by reference; that works because the routine waits below until it is set.
    std::optional<bool> isThere;
    // Set before OnLogin is called, so an answer can't arrive without a handler to take it.
    GuildWar::Manager::instance().OnLoginResult = {this, [&isThere](bool result) { isThere = result; }};
    GuildWar::Manager::OnLogin(m_seasonKey, Detail()->seasonDetailKey, m_battleWorldId, m_townId);
    while (!isThere) co_await engine::NextFrame();
    if (*isThere) {
        // The mode is set before the scene is loaded, so it is already known when the scene
        // starts.
        TheBattle().SetBattleMode(EnumData::BattleMode::GuildWar);
        ZorvikLoadIndicator::instance().LoadScene("GuildWar");
    } else {
        // Ends the failed login before the message, so the next attempt starts from a logged-out
        // state.
        GuildWar::Manager::OnLogout();
        Say("전장에 입장을 실패 하였습니다.\n잠시 후 다시 시도하시기 바랍니다.");
        co_await LoadTown();  // the battle may be decided meanwhile
    }
}
