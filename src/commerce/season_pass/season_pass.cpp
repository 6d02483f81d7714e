/*
 * Finds the season pass that runs now, sorts out which of its rewards the player can take on
 * either track, and handles the server's answers about it. Passes and rewards come from the data
 * tables, while the level reached, the levels already taken and the purchase come from the
 * player's own data. RequestInfo stores the server's reply in that data, which CanTake reads, and
 * HasReward builds on CanTake.
 */
#include "commerce/season_pass/season_pass.h"

#include "commerce/purchase/zorvik_iab_manager.h"
#include "core/game_time.h"
#include "core/texts/languages.h"
#include "data/tables/seasons.h"
#include "net/server_time.h"
#include "player/goods/user_season_passes.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

const SeasonPass* SeasonPassUIUtil::FindRunningPass() {
    if (!UserOptions::instance().seasonpassEnabled) return nullptr;
    const DateTime now = Util::GetGMTTime(ServerTime::Now());
    return Rows<SeasonPass>().First([&](const SeasonPass& row) {
        const auto start = DateTime::Parse(row.startDate), end = DateTime::Parse(row.endDate);
        // A date that doesn't parse rules the row out, and both are tested before they are
        // dereferenced. Both ends count: a pass whose end is 23:59:59 still runs in that second.
        return Util::OpenedContentByCountryCode(row.country) && start && end && *start <= now && now <= *end;
    });
}

std::vector<const SeasonPassReward*> SeasonPassUIUtil::RewardsOf(const SeasonPass& pass, Track track) {
    auto rewards = Rows<SeasonPassReward>().Where([&](const SeasonPassReward& row) {
        return row.seasonPassID == pass.id && row.costType == static_cast<int>(track);
    });
    // Rewards of the same level keep the order they had before, since the sort is stable.
    std::ranges::stable_sort(rewards, {}, &SeasonPassReward::rewardVal);
    return rewards;
}
int SeasonPassUIUtil::TakenLevel(Track track) {
    const auto& pass = Mine().userSeasonPasses->GetCurrentSeasonPass();
    // Without a current pass the taken level is 0, so rewards from level 1 on count as not yet
    // taken.
    return !pass ? 0 : track == Track::normal ? pass->normalLevel : pass->eliteLevel;
}
bool SeasonPassUIUtil::CanTake(const SeasonPassReward* reward, Track track) {
    // The levels that can be taken lie above the taken one and reach up to the current one: at
    // level 7 with 4 taken, those are 5 to 7. The elite track needs the purchase, too. A null
    // reward gives false before anything is read from it.
    return reward && (track == Track::normal || Mine().userSeasonPasses->cashshopItemPurchased()) &&
           reward->rewardVal <= Mine().userSeasonPasses->GetCurrentLevel() &&
           reward->rewardVal > TakenLevel(track);
}
bool SeasonPassUIUtil::HasReward(const SeasonPass& pass, int seenLevel) {
    return std::ranges::any_of(std::array{Track::normal, Track::elite}, [&](Track track) {
        return std::ranges::any_of(RewardsOf(pass, track), [&](const SeasonPassReward* reward) {
            // With `seenLevel` 5, a reward of level 5 that still waits doesn't count, but one of
            // level 6 does.
            return reward->rewardVal > seenLevel && CanTake(reward, track);
        });
    });
}

// ---- Answers

void SeasonPassUIUtil::ShowErrorMessage(std::string_view errorType) {
    struct Message {
        std::string_view error;
        const char *title, *text;
    };
    static constexpr Message messages[] = {
        {"disabled", "알림", "사용할 수 없습니다."},
        {"invalid", "알림", "알 수 없는 에러"},
        {"alreadyClear", "알림", "이미 완료했습니다."},
        {"notPurchaseTicket", "알림", "구매가 필요한 기능입니다."},
        {"notEnoughLevel", "알림", "훈련 레벨이 부족합니다."},
        {"seasonOver", "알림", "출사표 기간이 종료되어 보상을 획득할 수 없습니다."},
        {"notEnoughLevelForPurchase", "구매 실패", "훈련 레벨이 부족하여 구매할 수 없습니다."},
        {"alreadyPurchased", "구매 실패", "이미 구매하였습니다."},
        {"cannotPurchaseLastDay", "구매 실패", "구매 기한이 종료되어 구매할 수 없습니다."},
        {"changedPurchaseInfo", "구매 실패", "구매 정보가 변경되었습니다."}};
    const auto* const message = std::ranges::find(messages, errorType, &Message::error);
    // An error that has no entry in the list shows no popup.
    if (message != std::end(messages)) PanelPopup1BtnConfirm::ShowPopup(message->title, message->text);
}
bool SeasonPassUIUtil::CheckResponse(const Reply& reply) {
    if (reply.failed()) ShowErrorMessage(reply.errorType());
    return reply.success();
}

engine::RoutineOf<bool> SeasonPassUIUtil::RequestInfo(bool showNetworkIndicator) {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/seasonpass/getInfo", {{"market", ZorvikIABManager::market()}},
                                          {.showNetworkIndicator = showNetworkIndicator});
    if (!CheckResponse(reply)) co_return false;
    // Reached only after a success, so a failed request leaves the data held before as it was.
    Mine().userSeasonPasses->DeserializeCashshopInfo(reply.packet());
    co_return true;
}
