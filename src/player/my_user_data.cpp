#include "player/my_user_data.h"

#include "core/zorvik_load_indicator.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/goods.h"
#include "player/user_data_set.h"

using EnumData::GoodsType;

namespace {

[[maybe_unused]] const bool beginsEachSceneWithoutResult =
    Steps<SceneStep>::Fill(SceneStep::initBattleResult, [] {
        if (MyUserData::hasInstance()) MyUserData::instance().battleResult.Clear();
    });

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
    int gold = 0;
    if (silver > 0)
        gold += Util::GetExchangeGold(silver - info->silver(), Util::ExchangeGoldRate(GoodsType::Silver));
    if (food > 0) gold += Util::GetExchangeGold(food - info->food(), Util::ExchangeGoldRate(GoodsType::Food));
    if (info->CanUseGoods(GoodsType::Gold, gold))
        UserDataSet::instance().StartRoutine(ProcessToExchangeGoods(silver, food, std::move(callback)));
}

void MyUserData::SetRetrieveDatasCallback() { NOT_BUILT("goods that are taken back"); }
