/*
 * Clears instances by server request instead of by battle. Clear() and ClearAllLike() test the
 * conditions and tell the player what is lacking, or hand the list to Start(), which opens the
 * question popup and runs ClearAtOnce() on the world map's control flow. That routine waits for a
 * yes, lets Send() work through the list, and passes the Outcome to the missions, to the caller's
 * OnCleared and to the reward popup, in this order. Level-ups and the pedlar follow from the
 * popup's handler.
 */
#include "modes/instances/auto_clear.h"

#include "core/enums/missions.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "guild/missions/guild_missions.h"
#include "modes/instances/instance_missions.h"
#include "modes/instances/instance_pages.h"
#include "modes/pedlar_state_manager.h"
#include "net/http_request.h"
#include "player/land/user_states.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "player/user_info.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/popups/auto_clear_indicator.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/popups/popup_get_reward.h"
#include "world/map/world_map_control_flow.h"

using AutoClear::List;
using AutoClearState = UserInstance::AutoClearState;

namespace {

constexpr const char* stampsMissing = "인장을 3개 모두 획득하면 토벌을 사용할 수 있습니다.";
constexpr const char* ticketsMissing =
    "오늘의 무료 토벌 횟수를 모두 사용하였습니다.\n추가로 토벌을 진행하려면 토벌권이 필요합니다.";

// The reason why the instance can't be cleared at once; none while it can.
const char* WhyNot(AutoClearState state) {
    // A state without a case here counts as clearable, so a new state that forbids clearing needs
    // its own.
    switch (state) {
        case AutoClearState::NotAvailableInstance:
            return "토벌 할 수 없는 사건입니다.";
        case AutoClearState::NotEnoughStamp:
            return stampsMissing;
        case AutoClearState::NotEnoughTicket:
            return ticketsMissing;
        default:
            return nullptr;
    }
}
// Translates the server's error code. Null is returned both for no error and for an unknown code,
// so the result alone doesn't tell whether a request succeeded.
const char* WhyRefused(std::string_view errorCode) {
    return errorCode == "inactivated instance" ? "토벌 할 수 없습니다."
           : errorCode == "not 3stamp"         ? stampsMissing
           : errorCode == "no ticket"          ? ticketsMissing
                                               : nullptr;
}

// Adds up what the instances cost, in free clears or tickets alike: costs of 1, 1 and 2 give 4.
int TicketsFor(const List& instances) {
    int need = 0;
    for (const auto& each : instances) need += each->instData->needAutoTicket;
    return need;
}
int Tickets() { return Util::GetItemCount(UserInstance::autoClearTicket); }

// Free clears of the day go first, then tickets.
PanelPopup2Buttons* AskWhetherToClear(const LocalizedText& question, AutoClearState state, int need) {
    PanelPopup2Buttons* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetTitle("토벌하기");
    popup->SetYes("토벌하기");
    // The popup has to outlast a yes, because ClearAtOnce() may wait for a second one after a
    // failed try; that routine closes it at the end.
    popup->StaysOpen = true;
    popup->SetLabel1(question);
    const UserDailyCounts& counts = *Mine().dailyCounts;
    if (state == AutoClearState::CanFreeAutoClear)
        PopupCenter::SetFreeAutoClearCenterText(*popup, counts.GetFreeAutoClearInstance(),
                                                counts.GetMaxAutoClearInstanceCount());
    else if (state == AutoClearState::CanTicketAutoClear)
        PopupCenter::SetTicketAutoClearCenterText(*popup, Tickets());
    else
        PopupCenter::SetStateAutoClearCenterText(*popup, Tickets(), counts.GetCanFreeClearInstanceCount(),
                                                 need);
    popup->ShowPanel();
    return popup;
}
LocalizedText QuestionFor(AutoClearState state, int need) {
    if (state == AutoClearState::CanFreeAutoClear)
        return {
            "오늘의 무료 횟수를 {0}회 사용하여 즉시 토벌하시겠습니까?\n(장수, 장비 EXP 획득 불가 / "
            "군주EXP, 공적 획득 가능)",
            need};
    if (state == AutoClearState::CanTicketAutoClear)
        return {
            "토벌권을 {0}개 사용하여 즉시 토벌하시겠습니까?\n(장수, 장비 EXP 획득 불가 / 군주EXP, 공적 "
            "획득 가능)",
            need};
    return "토벌권과 무료 토벌 횟수를 사용하여 즉시 토벌하시겠습니까?\n(장수, 장비 EXP 획득 불가 / 군주 "
           "EXP, 공적 획득 가능)";
}

struct Outcome {
    List cleared;
    std::vector<RewardInfo> rewards;
    bool isBonus = false;
    bool hasRescued = false;    // the pedlar was rescued
    DateTime pedlarsLimit;      // when the pedlar's shop closes; MinValue while it is shut
    const char* why = nullptr;  // why the run ended early, if that is known

    // Adds one cleared instance to the run. A later instance of another type doesn't undo a
    // rescue, and a reply that opened no shop keeps the earlier time limit.
    void Take(const std::shared_ptr<UserInstance>& instance, const JsonObject& reply) {
        cleared.push_back(instance);
        std::ranges::copy(RewardInfo::Deserialize(reply.Object("rewardSet")), std::back_inserter(rewards));
        isBonus = reply.Get("isBonus", false);
        hasRescued |= instance->instData->type == PedlarStateManager::PEDLAR_INSTANCE_TYPE;
        if (reply.Get("pedlarStoreOpened", false))
            pedlarsLimit = reply.Get("packManLimitTime", DateTime::MinValue);
    }
};

std::string_view PlaceOf(const Instance& instance) {
    // The state's name goes first; an instance without a State row is named by its special type,
    // and one with neither gets an empty name.
    const State* const state = Rows<State>()[instance.state];
    const SpecialInstance* const category = Rows<SpecialInstance>()[instance.specialType];
    return state ? std::string_view(state->name) : category ? std::string_view(category->name) : "";
}

// Requests go out one after the other, until the server refuses one.
engine::RoutineOf<Outcome> Send(List instances) {
    // A run of several gets its own progress display, which goes when the routine ends; a single
    // request shows the usual network indicator instead.
    std::optional<AutoClearIndicator> progress;
    if (instances.size() > 1)
        progress.emplace(AutoClearIndicator::Work::StateClear, PlaceOf(*instances[0]->instData));
    Outcome outcome;
    for (const auto& instance : instances) {
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/instance/autoClearInstance", {{"instanceId", instance->instId}, {"mayorUnitId", 0}},
            {.showNetworkIndicator = !progress});
        // Set before the loop can break, so that the reason for a refusal is kept. A success has
        // no error code and leaves it null.
        outcome.why = WhyRefused(reply.body().Object("autoClearError").Get("errorCode", ""));
        // A successful reply can still carry an autoClearError, so both are tested. If the third
        // of five is refused with "no ticket", the outcome holds two cleared instances and the
        // reason.
        if (!reply.success() || reply.body().Find("autoClearError")) break;
        outcome.Take(instance, reply.body());
    }
    co_return outcome;
}

// Takes only the instances that the server cleared, so one it refused counts neither as an attempt
// nor as a victory.
void Count(const List& cleared) {
    for (const auto& each : cleared) {
        InstanceMissions::CountAttempt(*each->instData);
        InstanceMissions::CountVictory(*each->instData);
    }
    GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::USE_ITEM,
                                   static_cast<int>(cleared.size()), GuildMissions::FlushType::Immediately,
                                   {UserInstance::autoClearTicket});
    GuildMissions::Flush();  // the dungeons, too, when no mission is about tickets
    CommonMissionsDistribution::CheckMissions();
}

// Level-ups and the rescued pedlar are shown after the rewards.
engine::Routine ShowPostEffect(int levelBefore, Outcome outcome) {
    // levelBefore was read before the first request, so a rise in level shows here as a
    // difference. The pedlar waits until the rank-up effect is over.
    if (Mine().info->level() > levelBefore) RankUpEffect::ShowRankUpEffect();
    co_await engine::Until(RankUpEffect::isCompleted);
    if (outcome.hasRescued) co_await PedlarStateManager::ShowPedlarRescued();
}

engine::Routine ClearAtOnce(List instances, engine::Ref<PanelPopup2Buttons> popup,
                            AutoClear::OnCleared onCleared) {
    const int levelBefore = Mine().info->level();
    while (co_await WaitForYes(popup) && popup) {
        // The list is copied into Send(), as another try needs it whole.
        Outcome outcome = co_await Send(instances);
        if (outcome.why) PanelPopupCenterText::Show(outcome.why, 1);
        // no request went through: the player may try again
        if (outcome.cleared.empty() && !outcome.why) continue;
        if (!outcome.cleared.empty()) {
            Count(outcome.cleared);
            if (outcome.pedlarsLimit != DateTime::MinValue)  // screens show the way to the pedlar's shop
                PedlarStateManager::packManShopLimit = outcome.pedlarsLimit;
            onCleared(outcome.cleared);
            // The handler keeps its own copy of the outcome, because this routine doesn't wait for
            // the player to finish with the rewards.
            PopupAutoClearInstanceReward::Show(
                RewardInfo::DistinctRewards(outcome.rewards), "토벌 완료", outcome.isBonus,
                [levelBefore, outcome] {
                    WorldMapControlFlow::instance().StartRoutine(ShowPostEffect(levelBefore, outcome));
                });
        }
        break;
    }
    if (popup) popup->ClosePanel();
}
// The routine runs on the map's control flow: it outlives the screens, which close before the player has seen
// everything.
void Start(List instances, const LocalizedText& question, AutoClearState state,
           AutoClear::OnCleared onCleared) {
    const engine::Ref popup = AskWhetherToClear(question, state, TicketsFor(instances));
    WorldMapControlFlow::instance().StartRoutine(
        ClearAtOnce(std::move(instances), popup, std::move(onCleared)));
}

// Builds the group of an instance: what its conquered state still offers, or today's silver mines
// that can be cleared. Other kinds get an empty list, which both callers take as a no.
List AllLike(const Instance& instance) {
    const MyUserData& mine = Mine();
    if (EnumData::EventType{instance.eventType} == EnumData::EventType::Normal) {
        const auto& state = (*mine.states)[instance.state];
        return state && state->isConquered ? state->GetAutoClearInstanceList() : List();
    }
    List silver;
    if (EnumData::EventType{instance.eventType} == EnumData::EventType::Special &&
        instance.type == Instance::silverMine)
        for (const Instance* const row : InstancePages::OpenToday(InstancePages::silverMines))
            if (const auto& record = (*mine.instances)[row->id]; record && record->IsAbleAutoClear())
                silver.push_back(record);
    return silver;
}
bool CanPay(const List& instances) {
    // With 2 free clears and 3 tickets a need of 5 can be paid, one of 6 can't.
    return Mine().dailyCounts->GetCanFreeClearInstanceCount() + Tickets() >= TicketsFor(instances);
}

}  // namespace

void AutoClear::Clear(std::shared_ptr<UserInstance> instance, OnCleared onCleared) {
    const AutoClearState state = instance->GetAutoClearState();
    if (const char* const why = WhyNot(state)) return PanelPopupCenterText::Show(why, 1);
    // Read here because the call below moves the instance away.
    const int need = instance->instData->needAutoTicket;
    Start({std::move(instance)}, QuestionFor(state, need), state, std::move(onCleared));
}

bool AutoClear::CanClearAllLike(const Instance& instance) {
    const List instances = AllLike(instance);
    return !instances.empty() && CanPay(instances);
}
void AutoClear::ClearAllLike(const Instance& instance, OnCleared onCleared) {
    // AllLike() would give an empty list for such a state as well; testing it first lets the
    // message name the reason.
    if (EnumData::EventType{instance.eventType} == EnumData::EventType::Normal)
        if (const auto& state = (*Mine().states)[instance.state]; !state || !state->isConquered)
            return PanelPopupCenterText::Show("통일한 주의 사건만 수행할 수 있습니다.", 1);
    List instances = AllLike(instance);
    if (instances.empty()) return PanelPopupCenterText::Show("주 토벌을 할 수 없습니다.", 1);
    if (!CanPay(instances))
        return PanelPopupCenterText::Show("주 토벌을 진행하려면 남은 주 사건만큼의 토벌권이 필요합니다.", 1);
    // The mixed state is passed whatever the player has, so the popup shows free clears, tickets
    // and the total need.
    Start(std::move(instances),
          "토벌권과 무료 토벌 횟수를 사용하여 즉시 주 사건을 토벌하시겠습니까?\n(장수, 장비 EXP 획득 불가 / "
          "군주 EXP, 공적 획득 가능)",
          AutoClearState::CanTicketAutoClearWithFree, std::move(onCleared));
}
