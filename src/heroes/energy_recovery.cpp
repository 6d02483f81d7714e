#include "heroes/energy_recovery.h"

#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/common_missions_distribution.h"
#include "player/my_user_data.h"
#include "player/user_achievements.h"

using EnumData::GoodsType;

engine::RoutineOf<bool> EnergyRecovery::Recover(PaymentQuestion question, std::vector<std::uint64_t> unitSrls,
                                                int gold) {
    if (unitSrls.empty()) co_return false;
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(std::move(question),
                                                                {{GoodsType::Gold, gold}}))
        co_return false;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/unit/recoverUnitEnergy", {{"unitSrls", unitSrls}});
    if (!reply.success()) co_return false;
    PluginManager::TrackCommodity(GoodsType::Gold, "장수 기력 회복", gold, true);
    const auto cured = reply.packet().Object("myData").Object("units").Array("upserted").size();
    MyUserData::instance().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::GET_UNIT_CURE, 0,
                                                             static_cast<int>(cured));
    CommonMissionsDistribution::CheckMissions();
    co_return true;
}
