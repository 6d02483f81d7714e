#include "pvp/competition/popup_watch_replay_list.h"

#include "core/build.h"
#include "core/number_util.h"
#include "core/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/sprites_lib.h"
#include "core/time_texts.h"
#include "data/permanent_data.h"
#include "data/tables/competitions.h"
#include "guild/guild_manager.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "pvp/competition_manager.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/profile/popup_share_battle.h"
#include "ui/widget_util.h"
#include "ui/widgets/zorvik_tab_buttons.h"

COMPONENT(PopupWatchReplayList)
COMPONENT(ReplayListItem)

// ---- The list

void PopupWatchReplayList::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<PopupWatchReplayList>(PrefabsLib::watchReplayPopup()))
        popup->ShowPanel();
}
void PopupWatchReplayList::ShowPanelImpl() {
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs")) {
        tabs->OnTabChanged.Add({this, &PopupWatchReplayList::OnTabClicked});
        tabs->SelectTab(0);
    }
    m_request = StartRoutine(RequestReplays(0));
}
void PopupWatchReplayList::OnTabClicked(ZorvikButton& tab) {
    m_request.Stop();
    m_request = StartRoutine(RequestReplays(tab.object().siblingIndex()));
}

engine::Routine PopupWatchReplayList::RequestReplays(int tab) {
    enum { recent, ofGuild, ofFollowed, mine };
    constexpr const char* paths[] = {"/multiplay/getRecentReplays", "/multiplay/getGuildReplays",
                                     "/multiplay/getFollowUserReplays", "/multiplay/getUserReplays"};
    constexpr const char* texts[] = {
        "최근에 치른 국가의 경쟁전을 복기할 수 있습니다.", "연합 내 연합 국가의 경쟁전을 복기할 수 있습니다.",
        "관심 국가에 등록한 국가의 경쟁전을 복기할 수 있습니다.", "내가 치른 경쟁전을 복기할 수 있습니다."};
    Util::SetUILabel(object().Find("Desc"), texts[tab]);
    auto* const list = Util::GetSpecificComponent<UIReuseGrid>(&object(), "List/Scroll View/Grid");
    if (!list) co_return;
    std::vector<ReplayCellData> cells;
    if (tab == ofGuild && !GuildManager::isGuildMember()) {
        PanelPopupCenterText::Show("연합에 가입하지 않았습니다.", 2);
    } else {
        RequestArguments arguments{{"revision", Util::GetRevisionNumber()}};
        if (tab == recent) arguments.emplace_back("tierGrade", CompetitionManager::instance().tierGrade);
        if (tab == ofGuild) arguments.emplace_back("guild_id", GuildManager::myGuildId());
        if (tab == mine) arguments.emplace_back("user_id", MyUserData::instance().info->uid);
        if (tab != recent) arguments.emplace_back("first_srl", 0);
        const Reply reply = co_await HttpRequest::SendAndWait(paths[tab], arguments);
        if (!reply.success() || CompetitionManager::ShowResponseError(reply.packet())) co_return;
        std::map<std::uint64_t, ReplayCellData::Player> players;
        for (const json::value& user : reply.body().Array("multiplayUserData"))
            players[JsonObject(user).Get("userId", std::uint64_t{0})].Read(JsonObject(user));
        for (const json::value& each : reply.body().Array("replays")) {
            ReplayCellData& cell = cells.emplace_back();
            cell.replay.Read(JsonObject(each));
            cell.host = players[cell.replay.uid];
            cell.opponent = players[cell.replay.opponentId];
        }
        std::ranges::stable_sort(cells, std::greater(),
                                 [](const ReplayCellData& cell) { return cell.replay.regDate; });
    }
    Util::SetObjectVisible(object().Find("Empty"), cells.empty());
    list->ChangeItem(std::move(cells));
}

// ---- A match

void ReplayCellData::Player::Read(const JsonObject& json) {
    json.Read("nationName", nationName);
    json.Read("faceUnitId", faceUnitId);
    json.Read("skinItemId", skinItemId);
}
void ReplayListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnReplay", &ReplayListItem::OnBtnReplay);
    type.Operation("OnBtnShare", &ReplayListItem::OnBtnShare);
}
void ReplayListItem::UpdateData(const ReplayCellData& data) {
    m_data = data;
    const auto show = [&](const char* side, const ReplayCellData::Player& player, int point) {
        const engine::Object* const card = object().Find(side);
        if (!card) return;
        Util::SetUITexture(card->Find("Face"), SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                                                   player.faceUnitId, player.skinItemId));
        Util::SetUILabel(card->Find("Name"), {"{0}", text::AsWritten(player.nationName)});
        Util::SetUILabel(card->Find("Point"), {"{0}점", Util::Commify(point)});
    };
    show("Host", data.host, data.replay.point);
    show("Opponent", data.opponent, data.replay.opponentPoint);
    const CompetitionMap* const map = PermanentData::instance().competitionMaps[data.replay.battleId()];
    Util::SetUILabel(object().Find("Map"), map ? map->name : Text());
    Util::SetUILabel(object().Find("Time"),
                     Util::GetTimeBeforeFromNow(ServerTime::Now() - data.replay.regDate));
}
void ReplayListItem::OnBtnReplay() { Multiplay::ShowReplay(m_data.replay.uid, m_data.replay.battleKey); }
void ReplayListItem::OnBtnShare() {
    PopupShareBattle::Show(m_data.host.nationName, m_data.opponent.nationName, m_data.replay.battleKey,
                           m_data.replay.uid, EnumData::MultiplayShareMode::Replay);
}
