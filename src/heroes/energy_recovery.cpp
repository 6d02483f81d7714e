/*
 * Restores the energy of one or more heroes for gold, in three steps that build on each other.
 * Offer works out the price and the question, Recover asks the player, and Pay sends the request
 * and reports the result to tracking, achievements and missions. Callers may enter at any step,
 * but the later ones take the gold amount as given.
 */
#include "heroes/energy_recovery.h"

#include "core/features.h"
#include "data/march_price.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"

using EnumData::GoodsType;

int EnergyRecovery::PriceOf(int missingEnergy) {
    // The discount comes from a feature value that is read on each call, so the price can differ
    // between calls.
    return Util::GetEnergyPrice(missingEnergy, Features::Manager::GetValue("장수활력충전(할인)"));
}

engine::RoutineOf<bool> EnergyRecovery::Offer(std::vector<std::uint64_t> unitSrls) {
    constexpr std::size_t mostNames = 3;
    std::string names;
    int missing = 0;
    // Serials that match none of the player's heroes add neither a name nor a price.
    for (const std::uint64_t srl : unitSrls)
        if (const auto& hero = (*Mine().units)[srl]) {
            names += (names.empty() ? "" : ", ") + hero->localizedName();
            // Cut off at 0 for each hero, so that one with more than its maximum doesn't lower the
            // price for the others: 20 missing and 10 too many make 20, not 10.
            missing += std::max(hero->maxEnergy() - hero->energy(), 0);
        }
    // Up to three heroes are named; from four on the text gives only their number.
    co_return co_await Recover(
        {.title = "기력 회복",
         .text = unitSrls.size() > mostNames
                     ? LocalizedText("장수 {0}명의 기력을 회복합니다.", unitSrls.size())
                     : LocalizedText("{0}의 기력을 회복합니다.", names),
         .button = "회복"},
        std::move(unitSrls), PriceOf(missing));
}

engine::RoutineOf<bool> EnergyRecovery::Recover(PaymentQuestion question, std::vector<std::uint64_t> unitSrls,
                                                int gold) {
    // Without heroes there is no question and no request.
    if (unitSrls.empty()) co_return false;
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(std::move(question),
                                                                {{GoodsType::Gold, gold}}))
        co_return false;
    co_return co_await Pay(std::move(unitSrls), gold);
}
engine::RoutineOf<bool> EnergyRecovery::Pay(std::vector<std::uint64_t> unitSrls, int gold) {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/unit/recoverUnitEnergy", {{"unitSrls", unitSrls}});
    if (!reply.success()) co_return false;
    PluginManager::TrackCommodity(GoodsType::Gold, "장수 기력 회복", gold, true);
    // Achievements count the heroes in the server's reply, not those in the request.
    const auto cured = reply.packet().Object("myData").Object("units").Array("upserted").size();
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::GET_UNIT_CURE, 0,
                                             static_cast<int>(cured));
    CommonMissionsDistribution::CheckMissions();
    co_return true;
}
