/*
 * Fetches one user's replays from the server page by page and keeps those that the viewer may see
 * as cells of a reused grid. Init clears the paging state for a uid, and Open connects the grid's
 * request for more rows to LoadNext and starts the first load. m_oldest is the cursor: LoadPage
 * sends it with the request and lowers it from the reply. Init has to run before Open, because the
 * requests carry the uid that it sets.
 */
#include "pvp/competition/user_replay_info_ui.h"

#include "core/build.h"
#include "guild/guild_manager.h"
#include "player/my_user_data.h"
#include "pvp/competition/competition_manager.h"
#include "ui/profile/popup_user_info.h"
#include "ui/widget_util.h"

COMPONENT(UserReplayInfoUI)

// True if the replay's owner lets this player see it.
static bool IsOpenToMe(const Multiplay::Replay& replay, const Multiplay::MultiplayUserData& owner) {
    using enum EnumData::UserInfoOpenRange;
    // The membership test comes before the guild ids are compared, so that equal ids alone don't
    // open a replay to a player without a guild.
    return owner.userId == Mine().info->uid || replay.openRange == All || !replay.canBeHidden() ||
           (replay.openRange == Guild && GuildManager::isGuildMember() &&
            owner.guildId == GuildManager::myGuildId());
}

void UserReplayInfoUI::Init(std::uint64_t uid, const Reply&) {
    // A load still running for the former uid would otherwise add its replays to the cleared list.
    m_loading.Stop();
    m_uid = uid;
    m_cells.clear();
    m_oldest = 0;
    m_isComplete = false;
}
void UserReplayInfoUI::Open() {
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true))
        grid->callBackNextLoading = {this, &UserReplayInfoUI::LoadNext};
    UpdateUI();
    if (m_cells.empty()) LoadNext();
}
void UserReplayInfoUI::LoadNext() {
    // Two loads at once would send the same cursor and fetch the same page twice.
    if (!m_isComplete && !m_loading.IsRunning()) m_loading = StartRoutine(Load());
}

// Loads pages until there is a replay that this player may see.
engine::Routine UserReplayInfoUI::Load() {
    const std::size_t before = m_cells.size();
    // A page of hidden or known replays adds no cell, so the next one is asked for at once. A
    // failed request leaves m_isComplete false, and a later LoadNext repeats it from the same
    // cursor.
    while (!m_isComplete && m_cells.size() == before)
        if (!co_await LoadPage()) co_return;
    UpdateUI();
}
engine::RoutineOf<bool> UserReplayInfoUI::LoadPage() {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/multiplay/getUserReplays",
        {{"user_id", m_uid}, {"revision", Util::GetRevisionNumber()}, {"first_srl", m_oldest}});
    if (!reply.success() || CompetitionManager::ShowResponseError(reply.packet())) co_return false;
    Multiplay::ReadUsers(reply.body(), m_users);
    // The list counts as complete unless this page lowers the cursor. With m_oldest at 50, serials
    // 49 and 48 move it to 48 and loading can go on; an empty page, or one with 48 alone, ends it.
    m_isComplete = true;
    for (const json::value& each : reply.body().Array("replays")) {
        const auto replay = std::make_shared<Multiplay::Replay>();
        replay->Read(JsonObject(each));
        if (replay->srl > 0 && (m_oldest == 0 || replay->srl < m_oldest)) {
            // Moved before the visibility test, since hidden replays must advance the cursor too.
            m_oldest = replay->srl;
            m_isComplete = false;
        }
        const bool isKnown = std::ranges::any_of(
            m_cells, [&](const MatchCellData& cell) { return cell.replay->battleKey == replay->battleKey; });
        const auto owner = m_users.find(replay->uid), opponent = m_users.find(replay->opponentId);
        if (isKnown || replay->battleKey.empty() || owner == m_users.end() ||
            !IsOpenToMe(*replay, *owner->second))
            continue;
        m_cells.push_back({.replay = replay,
                           .userData = owner->second,
                           .opponentData = opponent == m_users.end() ? nullptr : opponent->second,
                           .onReplay = [uid = replay->uid] { PopupUserInfo::ReopenAfterReplay(uid); }});
    }
    std::ranges::stable_sort(m_cells, std::greater(),
                             [](const MatchCellData& cell) { return cell.replay->srl; });
    co_return true;
}

void UserReplayInfoUI::UpdateUI() {
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(m_cells);
    // While older pages may still exist, an empty list isn't reported as empty.
    Util::SetObjectVisible(object().Find("Empty"), m_isComplete && m_cells.empty());
}
