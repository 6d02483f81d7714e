// An instance beside the world map: what it takes, what it brings, and clearing it at once.
#include "core/enums/missions.h"
#include "core/game_time.h"
#include "core/number_util.h"
#include "data/tables/instances.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "guild/missions/guild_missions.h"
#include "modes/pedlar_state_manager.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/goods.h"
#include "player/my_user_data.h"
#include "player/user_achievements.h"
#include "player/user_daily_counts.h"
#include "player/user_info.h"
#include "player/user_instance.h"
#include "player/user_items.h"
#include "player/user_subscriptions.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"
#include "ui/widgets/item_ui.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/map/world_map_instance.h"

using EnumData::GoodsType;
using AutoClearState = UserInstance::AutoClearState;

static void ResetScroll(const engine::Object* list) {
    if (auto* const scroll = list ? list->Get<engine::ScrollView>() : nullptr) scroll->ResetPosition();
}

void PanelAreaInfo::ShowInstance() {
    ShowGroups({"Top/AutoClear", "Top/AutoClearState", "InfoListEvent", "BottomBtn/BtnEnter",
                "BottomBtn/BtnAutoClear"});
    ShowStamps();
    const Instance& row = *m_userInstance->instData;
    const engine::Object* const list = Part("InfoListEvent");
    Util::SetUILabel(list->Find("Title"), row.name);
    for (int i = 0; i < 5; ++i)
        Util::SetUISprite(list->Find("Difficulty/Sprite" + std::to_string(i)),
                          i <= row.difficulty ? "star_n" : "star_d");

    const engine::Object* const table = list->Find("Scroll View/Table");
    const auto showTime = [&](const std::string& name, bool isShown, LocalizedText text) {
        Util::SetObjectVisible(table->Find("Timebg/" + name), isShown);
        Util::SetUILabel(table->Find("Timebg/" + name + "Value"), isShown ? std::move(text) : "");
    };
    showTime("TimeExpire", row.expire >= 1, m_userInstance->remainedTimeString());
    showTime("Time", row.time >= 1, {"약 {0}분", row.time});

    Util::SetObjectVisible(table->Find("ItemList"), row.reward0 >= 1);
    if (row.reward0 >= 1) {
        const float bonus =
            MyUserData::instance().subScriptions->GetInstanceBonus(EnumData::EventType{row.eventType});
        Util::AddRewardUI(table->Find("ItemList/Scroll View/Grid"), RewardInfo::GetRewardInfos(&row, bonus),
                          {.scale = 0.7f});
        ResetScroll(table->Find("ItemList/Scroll View"));
    }
    if (engine::Object* const description = table->Find("Label")) {
        Util::SetUILabel(description, row.desc);
        if (auto* const label = description->Get<UILabelLocalized>()) label->LocalizeNow();
    }

    // A negative code sets no days.
    constexpr const char* days[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    constexpr engine::Color open{1, 204 / 255.f, 0}, closed{96 / 255.f, 80 / 255.f, 15 / 255.f};
    const DayOfWeek today = Util::CalcDayOfWeek(ServerTime::Now());
    for (int i = 0; i < 7; ++i) {
        engine::Object* const day = table->Find(std::string("Day/") + days[i]);
        if (!day) continue;
        const bool isOpen = row.weekday < 0 || Util::IsValidWeekDay(DayOfWeek{i}, row.weekday);
        Util::SetLabelColor(day, isOpen ? open : closed);
        Util::SetObjectVisible(day->Find("today"), today == DayOfWeek{i});
    }

    Util::SetUILabel(table->Find("Rankbg/LabelIcon"), {"Rank {0}", row.minRank});
    ShowPriceOfInstance();

    Util::SetObjectVisible(table->Find("UnitList"), !row.unit.empty());
    std::vector<RewardInfo> heroes;
    for (const int id : row.unit) heroes.push_back({.type = RewardInfo::Type::Unit, .id = id});
    Util::AddRewardUI(table->Find("UnitList/Scroll View/Grid"), heroes, {.scale = 0.7f});
    ResetScroll(table->Find("UnitList/Scroll View"));
    if (auto* const layout = table->Get<engine::Table>()) layout->Reposition();
    ResetScroll(list->Find("Scroll View"));

    // The dimmed button says why when it is tapped.
    constexpr engine::Color white, grey{0.5f, 0.5f, 0.5f};
    const bool canClear = m_userInstance->GetAutoClearState() >= AutoClearState::CanFreeAutoClear;
    Util::SetUISpriteColor(Part("BottomBtn/BtnAutoClear"), canClear ? white : grey);
    Util::SetLabelColor(Part("BottomBtn/BtnAutoClear/Label"), canClear ? white : grey);
}

void PanelAreaInfo::ShowStamps() const {
    for (int i = 0; i < 3; ++i)
        Util::SetUISprite(Part("Top/AutoClear/Slot" + std::to_string(i) + "/Get"),
                          i < m_userInstance->stamp ? "battle_v_seal_s" : "battle_v_seal_d");
    const UserDailyCounts& counts = *MyUserData::instance().dailyCounts;
    const bool hasClears =
        counts.GetCanFreeClearInstanceCount() > 0 || Util::GetItemCount(UserInstance::autoClearTicket) > 0;
    const std::string_view state = m_userInstance->instData->autoClear != 1 ? "Disable"
                                   : !m_userInstance->HasAllStamps()        ? "False"
                                   : hasClears                              ? "True"
                                                                            : "Ticket";
    for (const char* const each : {"Disable", "False", "True", "Ticket"})
        Util::SetObjectVisible(Part("Top/AutoClearState")->Find(each), state == each);
}

// The first two kinds of goods that it takes; silver alone stands in the second place.
void PanelAreaInfo::ShowPriceOfInstance() const {
    const Instance& row = *m_userInstance->instData;
    std::vector<std::pair<GoodsType, int>> prices;
    for (const auto& price :
         {std::pair(GoodsType::Gold, row.gold), std::pair(GoodsType::Food, row.food),
          std::pair(GoodsType::Silver, row.silver), std::pair(GoodsType::Stamp, row.honor)})
        if (price.second >= 1) prices.push_back(price);
    const engine::Object* const box = Part("InfoListEvent/Scroll View/Table/Costbg");
    Util::SetObjectVisible(Part("InfoListEvent/Scroll View/Table/Costbg"), !prices.empty());
    if (prices.empty()) return;
    if (prices.size() == 1 && prices[0].first == GoodsType::Silver)
        prices.insert(prices.begin(), {GoodsType::Food, 0});
    if (prices.size() == 1) prices.push_back({GoodsType::Silver, 0});
    for (const auto& [path, price] :
         {std::pair("Goods/icon_food", prices[0]), std::pair("Goods/icon_silver", prices[1])}) {
        engine::Object* const icon = box->Find(path);
        Util::SetUISprite(icon, Util::GetGoodsSpriteNameOfIconAtlas(price.first));
        if (icon) Util::SetUILabel(icon->Find("value"), Util::Commify(price.second));
    }
    engine::Object* const item = box->Find("inst_item");
    Util::SetObjectVisible(item, !row.itemUse.empty());
    if (auto* const icon = item && !row.itemUse.empty() ? item->GetInChildren<ItemUI>(true) : nullptr)
        icon->SetItem(*row.itemUse.begin());
}

void PanelAreaInfo::EnterInstance() {
    const auto instance = m_userInstance;
    ClosePanel();
    if (instance) WorldMapInstance::EnterInstance(*instance);
}

// ---- Clearing it at once

namespace {

constexpr const char* stampsMissing = "인장을 3개 모두 획득하면 토벌을 사용할 수 있습니다.";
constexpr const char* ticketsMissing =
    "오늘의 무료 토벌 횟수를 모두 사용하였습니다.\n추가로 토벌을 진행하려면 토벌권이 필요합니다.";

// None while it can be cleared.
const char* WhyNot(AutoClearState state) {
    switch (state) {
        case AutoClearState::NotAvailableInstance:
            return "토벌할 수 없는 사건입니다.";
        case AutoClearState::NotEnoughStamp:
            return stampsMissing;
        case AutoClearState::NotEnoughTicket:
            return ticketsMissing;
        default:
            return nullptr;
    }
}
const char* WhyRefused(std::string_view errorCode) {
    return errorCode == "inactivated instance" ? "토벌할 수 없습니다."
           : errorCode == "not 3stamp"         ? stampsMissing
           : errorCode == "no ticket"          ? ticketsMissing
                                               : nullptr;
}

// Free clears of the day go first, then tickets.
PanelPopup2Buttons* AskWhetherToClear(AutoClearState state, int need) {
    PanelPopup2Buttons* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetTitle("토벌하기");
    popup->SetYes("토벌하기");
    popup->StaysOpen = true;
    const UserDailyCounts& counts = *MyUserData::instance().dailyCounts;
    const int tickets = Util::GetItemCount(UserInstance::autoClearTicket);
    if (state == AutoClearState::CanFreeAutoClear) {
        popup->SetLabel1(
            {"오늘의 무료 횟수를 {0}회 사용하여 즉시 토벌하시겠습니까?\n(장수, 장비 EXP 획득 불가 / "
             "군주EXP, 공적 획득 가능)",
             need});
        PopupCenter::SetFreeAutoClearCenterText(*popup, counts.GetFreeAutoClearInstance(),
                                                counts.GetMaxAutoClearInstanceCount());
    } else if (state == AutoClearState::CanTicketAutoClear) {
        popup->SetLabel1(
            {"토벌권을 {0}개 사용하여 즉시 토벌하시겠습니까?\n(장수, 장비 EXP 획득 불가 / 군주EXP, 공적 "
             "획득 가능)",
             need});
        PopupCenter::SetTicketAutoClearCenterText(*popup, tickets);
    } else {
        popup->SetLabel1(
            "토벌권과 무료 토벌 횟수를 사용하여 즉시 토벌하시겠습니까?\n(장수, 장비 EXP 획득 불가 / 군주 "
            "EXP, 공적 획득 가능)");
        PopupCenter::SetStateAutoClearCenterText(*popup, tickets, counts.GetCanFreeClearInstanceCount(),
                                                 need);
    }
    popup->ShowPanel();
    return popup;
}

// What the clearing has brought besides the rewards that were just shown.
engine::Routine ShowPostEffect(int levelBefore, const Instance& row, DateTime pedlarsLimit) {
    if (MyUserData::instance().info->level() > levelBefore) RankUpEffect::ShowRankUpEffect();
    co_await engine::Until(RankUpEffect::isCompleted);
    if (row.type != PedlarStateManager::PEDLAR_INSTANCE_TYPE) co_return;
    if (pedlarsLimit != DateTime::MinValue) PedlarStateManager::packManShopLimit = pedlarsLimit;
    co_await PedlarStateManager::ShowPedlarRescued();
}

engine::Routine ClearAtOnce(std::shared_ptr<UserInstance> instance) {
    const AutoClearState state = instance->GetAutoClearState();
    if (const char* const why = WhyNot(state)) {
        PanelPopupCenterText::Show(why, 1);
        co_return;
    }
    const Instance& row = *instance->instData;
    const int levelBefore = MyUserData::instance().info->level();
    const engine::Ref popup = AskWhetherToClear(state, row.needAutoTicket);
    while (co_await WaitForYes(popup) && popup) {
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/instance/autoClearInstance", {{"instanceId", instance->instId}, {"mayorUnitId", 0}});
        const JsonObject error = reply.body().Object("autoClearError");
        if (const char* const why = WhyRefused(error.Get("errorCode", ""))) {
            PanelPopupCenterText::Show(why, 1);
            break;
        }
        if (!reply.success() || reply.body().Find("autoClearError")) continue;  // the player may try again

        PanelAreaInfo::ClosePopup();
        if (WorldMapController* const map = WorldMapController::instance()) map->ShowInstance(true);
        const bool isShopOpen = reply.body().Get("pedlarStoreOpened", false);
        const DateTime limit =
            isShopOpen ? reply.body().Get("packManLimitTime", DateTime::MinValue) : DateTime::MinValue;
        PopupAutoClearInstanceReward::Show(
            RewardInfo::Deserialize(reply.body().Object("rewardSet")), "토벌 완료",
            reply.body().Get("isBonus", false), [levelBefore, &row, limit] {
                WorldMapControlFlow::instance().StartRoutine(ShowPostEffect(levelBefore, row, limit));
            });
        MyUserData::instance().achievements->OnUpdateAchievement(
            EnumData::AchievementCheckType::VICTORY_INSTANCE_BATTLE, 0, 1);
        GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::USE_ITEM, 1,
                                       GuildMissions::FlushType::Immediately,
                                       {UserInstance::autoClearTicket});
        break;
    }
    if (popup) popup->ClosePanel();
}

}  // namespace

// It outlives the panel, which closes before the player has seen all of it.
void PanelAreaInfo::AutoClearInstance() {
    if (m_userInstance) WorldMapControlFlow::instance().StartRoutine(ClearAtOnce(m_userInstance));
}
