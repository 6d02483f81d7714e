#include "pvp/competition/user_replay_info_ui.h"

#include "core/build.h"
#include "guild/guild_manager.h"
#include "player/my_user_data.h"
#include "pvp/competition/competition_manager.h"
#include "ui/profile/popup_user_info.h"
#include "ui/widget_util.h"

COMPONENT(UserReplayInfoUI)

// Whom the owner lets see it.
static bool IsOpenToMe(const Multiplay::Replay& replay, const Multiplay::MultiplayUserData& owner) {
    using enum EnumData::UserInfoOpenRange;
    return owner.userId == Mine().info->uid || replay.openRange == All || !replay.canBeHidden() ||
           (replay.openRange == Guild && GuildManager::isGuildMember() &&
            owner.guildId == GuildManager::myGuildId());
}

void UserReplayInfoUI::Init(std::uint64_t uid, const Reply&) {
    m_loading.Stop();
    m_uid = uid;
    m_cells.clear();
    m_isComplete = false;
}
void UserReplayInfoUI::Open() {
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true))
        grid->callBackNextLoading = {this, &UserReplayInfoUI::LoadNext};
    UpdateUI();
    if (m_cells.empty()) LoadNext();
}
void UserReplayInfoUI::LoadNext() {
    if (!m_isComplete && !m_loading.IsRunning()) m_loading = StartRoutine(Load());
}

engine::Routine UserReplayInfoUI::Load() {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/multiplay/getUserReplays", {{"user_id", m_uid},
                                      {"revision", Util::GetRevisionNumber()},
                                      {"first_srl", m_cells.empty() ? 0 : m_cells.back().replay->srl}});
    if (!reply.success() || CompetitionManager::ShowResponseError(reply.packet())) co_return;
    Multiplay::ReadUsers(reply.body(), m_users);
    const std::size_t before = m_cells.size();
    for (const json::value& each : reply.body().Array("replays")) {
        const auto replay = std::make_shared<Multiplay::Replay>();
        replay->Read(JsonObject(each));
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
    m_isComplete = m_cells.size() == before;
    UpdateUI();
}

void UserReplayInfoUI::UpdateUI() {
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(m_cells);
    Util::SetObjectVisible(object().Find("Empty"), m_isComplete && m_cells.empty());
}
