#include "player/my_user_data.h"

#include "core/rounding.h"
#include "core/zorvik_load_indicator.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/user_data_set.h"

namespace {

[[maybe_unused]] const bool beginsEachSceneWithoutResult =
    Steps<SceneStep>::Fill(SceneStep::initBattleResult, [] {
        if (MyUserData::hasInstance()) MyUserData::instance().battleResult.Clear();
    });

// The gold for what is missing of silver or food; 1 also when nothing is.
int GetExchangeGold(int wanted, int held) {
    constexpr float perGold = 250;
    return wanted < 1 ? 0 : std::max(1, CeilToInt(static_cast<float>(wanted - held) / perGold));
}

engine::Routine ProcessToExchangeGoods(int silver, int food, engine::Callback<void(bool)> callback) {
    const std::uint64_t uid = MyUserData::instance().info->uid;
    const Reply reply = co_await HttpRequest::SendAndWait("/goods/ExchangeGoods",
                                                          {{"uid", uid}, {"silver", silver}, {"food", food}});
    callback(reply.success());
}

}  // namespace

MyUserData& MyUserData::instance() { return UserDataSet::instance().GetMyUserData(); }
bool MyUserData::hasInstance() {
    return UserDataSet::HasInstance() && UserDataSet::instance().HasMyUserData();
}

void MyUserData::Deserialize(const JsonObject& myData) {
    UserData::Deserialize(myData);
    if (!myData.members().empty()) online = true;
}

// ---- Protection

MyUserData::ProtectionStatus MyUserData::protectionStatus() const {
    const int myTownCount = NOT_BUILT("how many towns the player has");
    if (info->level() < 9 || myTownCount < 5) return ProtectionStatus::AbsoluteProtected;
    return protectionDuration() > TimeSpan() ? ProtectionStatus::Protected : ProtectionStatus::NoProtected;
}
TimeSpan MyUserData::protectionDuration() const { return info->protectedLimitTime - ServerTime::Now(); }
void MyUserData::CancelToProtection() { info->protectedLimitTime = ServerTime::Now(); }

// ---- Requests

void MyUserData::RefreshUserData() { HttpRequest::Send("/user/getUserData", {{"uid", info->uid}}); }

void MyUserData::UpdateUnitFavorite(std::uint64_t srl, int isFavorite) {
    const char* const favorite = isFavorite == 0 ? "Y" : isFavorite == 1 ? "N" : "O";
    HttpRequest::Send("/unit/setUnitFavorite",
                      {{"uid", info->uid}, {"unitSrl", srl}, {"isFavorite", favorite}});
}

void MyUserData::ExchangeByGold(int silver, int food, engine::Callback<void(bool)> callback) {
    const int gold = GetExchangeGold(silver, info->silver()) + GetExchangeGold(food, info->food());
    if (info->CanUseGoods(EnumData::GoodsType::Gold, gold))
        UserDataSet::instance().StartRoutine(ProcessToExchangeGoods(silver, food, std::move(callback)));
}

void MyUserData::SetRetrieveDatasCallback() { NOT_BUILT("goods that are taken back"); }
