/*
 * Keeps what depends on the logged-in player's data in step with it, and sends the player's
 * requests. The constructor hooks into the towns and the save flags, so that new towns update
 * achievements and missions, and new save flags update the ambition and the scenarios that may be
 * entered. Protection is worked out from the player's info and the server's time on each call. The
 * object itself belongs to the UserDataSet, which also runs the routine for exchanging goods.
 */
#include "player/my_user_data.h"
#include "player/goods/rune_util.h"

#include "core/client_const.h"
#include "core/zorvik_load_indicator.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/runes.h"
#include "data/town_util.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/goods/user_runes.h"
#include "player/land/user_retrieve_datas.h"
#include "player/land/user_towns.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_scenarios.h"
#include "player/units/user_units.h"
#include "player/user_data_set.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

using EnumData::GoodsType;

namespace {

// The constant exists for its initializer, which registers the step at program start. The step may
// run while there is no player data, hence the check before Mine().
const bool beginsEachSceneWithoutResult = Steps<SceneStep>::Fill(SceneStep::initBattleResult, [] {
    if (MyUserData::hasInstance()) Mine().battleResult.Clear();
});

// The parameters are taken by value because the routine outlives the call that starts it:
// references could dangle once it resumes after co_await.
engine::Routine ProcessToExchangeGoods(int silver, int food, engine::Callback<void(bool)> callback) {
    const std::uint64_t uid = Mine().info->uid;
    const Reply reply = co_await HttpRequest::SendAndWait("/goods/ExchangeGoods",
                                                          {{"uid", uid}, {"silver", silver}, {"food", food}});
    callback(reply.success());
}

}  // namespace

// Both callbacks hold this, so the object must stay at its address for as long as they can be
// called.
MyUserData::MyUserData() {
    towns->deserializeCallback.Add({this, &MyUserData::OnTownsChanged});
    saveflags->deserializeCallback.Add({this, &MyUserData::OnSaveFlagsChanged});
}
MyUserData& MyUserData::instance() { return UserDataSet::instance().GetMyUserData(); }
bool MyUserData::hasInstance() {
    return UserDataSet::HasInstance() && UserDataSet::instance().HasMyUserData();
}

void MyUserData::Deserialize(const JsonObject& myData) {
    UserData::Deserialize(myData);
    // An empty object leaves online as it was, and nothing here sets it back to false.
    if (!myData.members().empty()) online = true;
}

void MyUserData::OnTownsChanged() {
    const int castles = towns->GetMyCastleCount();
    // Achievements and missions are updated with 0 castles too; only the Steam achievement needs
    // at least one.
    achievements->OnUpdateAchievement(EnumData::AchievementCheckType::GET_TOWN, 0, castles, true);
    CommonMissionsDistribution::CheckMissions();
    if (castles > 0)
        PluginManager::SteamAchievementAdvance(EnumData::SteamAchievement::ACH_CAPTURE_ONE, castles, true);
}
void MyUserData::OnSaveFlagsChanged() {
    // The ambition is set first, so that the new value is in place when the enter states are
    // worked out.
    scenarios->ambition = saveflags->GetCurrentAmbition(ClientConst::STORYBOOK_ZORVIK);
    scenarios->SetEnterStates();
}

// ---- Protection

MyUserData::ProtectionStatus MyUserData::protectionStatus() const {
    // This protection goes before the timed one, so CancelToProtection doesn't end it.
    if (Util::IsAlwaysProtected(info->level(), towns->myTownCount()))
        return ProtectionStatus::AbsoluteProtected;
    return protectionDuration() > TimeSpan() ? ProtectionStatus::Protected : ProtectionStatus::NoProtected;
}
// Negative once the limit has passed: 5 minutes after it, the result is -5 minutes, which
// protectionStatus takes as not protected.
TimeSpan MyUserData::protectionDuration() const { return info->protectedLimitTime - ServerTime::Now(); }
void MyUserData::CancelToProtection() { info->protectedLimitTime = ServerTime::Now(); }

// ---- Requests

void MyUserData::RefreshUserData() { HttpRequest::Send("/user/getUserData", {{"uid", info->uid}}); }

void MyUserData::UpdateUnitFavorite(std::uint64_t srl, int isFavorite) {
    // The argument is a code, not a truth value: 0 is sent as Y, 1 as N and any other number as O.
    const char* const favorite = isFavorite == 0 ? "Y" : isFavorite == 1 ? "N" : "O";
    HttpRequest::Send("/unit/setUnitFavorite",
                      {{"uid", info->uid}, {"unitSrl", srl}, {"isFavorite", favorite}});
}

// The amounts are targets, not additions: with 300 silver in hand, asking for 1000 prices the
// missing 700, yet the request carries 1000. An amount of 0 leaves that good out of the price. The
// gold for both goods is checked as one sum, so a player who can pay for just one of them gets
// neither.
void MyUserData::ExchangeByGold(int silver, int food, engine::Callback<void(bool)> callback) {
    int gold = 0;
    if (silver > 0)
        gold += Util::GetExchangeGold(silver - info->silver(), Util::ExchangeGoldRate(GoodsType::Silver));
    if (food > 0) gold += Util::GetExchangeGold(food - info->food(), Util::ExchangeGoldRate(GoodsType::Food));
    if (info->CanUseGoods(GoodsType::Gold, gold))
        UserDataSet::instance().StartRoutine(ProcessToExchangeGoods(silver, food, std::move(callback)));
}

std::string MyUserData::GetInfoUserDataForZtLog() const {
    using enum EnumData::ItemSlotType;
    // isTreasure is asked first, so itemInfo is dereferenced only for treasures.
    const auto count = [this](auto matches) {
        return items->Count(
            [&](const UserItem& item) { return item.isTreasure() && matches(item, *item.itemInfo); });
    };
    // Treasures of this type are counted under "unit" and left out of the tiers: one of tier 5
    // adds 1 to "unit" and nothing to "tier5".
    const auto isOfHero = [](const Item& row) {
        return row.tresureType == ToInt(EnumData::TreasureType::MULTIPLAY2);
    };
    const auto countEnhanced = [&](EnumData::ItemSlotType slot) {
        return count([slot](const UserItem& item, const Item& row) {
            return item.EnhanceLevel() >= ClientConst::maxTreasureEnhanceLevel && row.slot == ToInt(slot);
        });
    };
    JsonWriter writer;
    writer.BeginObject();
    writer.Key("unit");
    writer.BeginObject();
    // Units are compared by experience, so one that has exactly the sum for level 99 counts.
    const int expOfLevel99 = LevelUtil::GetUnitExpSum(99);
    writer.Write("lv99", units->Count([=](const UserUnit& unit) { return unit.exp() >= expOfLevel99; }));
    writer.EndObject();
    writer.Key("treasure");
    writer.BeginObject();
    for (int tier = 1; tier <= 7; ++tier)
        writer.Write("tier" + std::to_string(tier), count([&](const UserItem&, const Item& row) {
                         return row.tier == tier && !isOfHero(row);
                     }));
    writer.Write("unit", count([&](const UserItem&, const Item& row) { return isOfHero(row); }));
    writer.Write("lv12weapon", countEnhanced(WEAPON_TREASURE));
    writer.Write("lv12armor", countEnhanced(ARMOR_TREASURE));
    writer.Write("lv12kit", countEnhanced(KIT_TREASURE));
    writer.EndObject();
    int worn = 0, atMaxLevel = 0, sets = 0;
    for (const auto& page : *userRuneSlots) {
        // Pages with an Index above 1 add nothing to the three sums.
        if (page->Index > 1) continue;
        for (int place = 1; place <= 4; ++place) {
            const RuneItemSlot* const rune = page->GetRune(place);
            // An empty place is null and adds 0. A rune of the best tier at its maximum level adds
            // 1 to both worn and atMaxLevel.
            worn += rune && rune->runePd->tier >= RuneUtil::bestTier;
            atMaxLevel += rune && rune->isMaxLevel();
        }
        sets += page->runeSetId() != 0;
    }
    writer.Key("rune");
    writer.BeginObject();
    writer.Write("tier4euipped", worn);
    writer.Write("tier4nonequipped", userRuneItems->Count([](const UserRuneItem& item) {
        return item.runeInfo() && item.runeInfo()->tier >= RuneUtil::bestTier;
    }));
    writer.Write("lv4", atMaxLevel);
    writer.Write("set", sets);
    writer.EndObject();
    writer.EndObject();
    return writer.text();
}

void MyUserData::SetRetrieveDatasCallback() {
    // A second call adds no second callback, which would run the handler twice. The check asks for
    // any callback at all, so one added elsewhere beforehand also keeps this one out.
    if (!userRetrieveDatas->deserializeCallback.IsEmpty()) return;
    userRetrieveDatas->deserializeCallback.Add([this] {
        // Taking the message out leaves alertMsg empty, so the next deserialization doesn't show
        // the same text again.
        const std::string retrieved = std::exchange(userRetrieveDatas->alertMsg, {});
        if (!retrieved.empty())
            PanelPopup1BtnConfirm::ShowPopup(
                "알림", {"오지급된 상품이 있어 회수되었습니다.\n{0}", retrieved},
                {.depthGrade = DepthManager::Grade::Urgent1st, .ignoreTappingOutside = true});
    });
}
