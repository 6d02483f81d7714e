#include "modes/instances/popup_instance_expedition.h"

#include "battle/deck/battle_deck.h"
#include "core/central_timer.h"
#include "core/prefabs_lib.h"
#include "core/scene_data_pipe.h"
#include "core/time_texts.h"
#include "data/permanent_data.h"
#include "data/tables/instances.h"
#include "modes/instances/instance_missions.h"
#include "modes/instances/panel_instance_lobby.h"
#include "net/http_request.h"
#include "player/common_missions_distribution.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "player/user_instance_expedition.h"
#include "player/user_instances.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(PopupInstanceExpedition)

using EnumData::ExpeditionStateType;

static const UserInstanceExpedition& Expedition() { return *MyUserData::instance().instanceExpedition; }

void PopupInstanceExpedition::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Confirm", &PopupInstanceExpedition::Confirm);
}

void PopupInstanceExpedition::Show() {
    if (auto* const popup =
            Util::InstantiateOnUIRoot<PopupInstanceExpedition>(PrefabsLib::popupInstanceExpedition()))
        popup->ShowPanel();
}
void PopupInstanceExpedition::ShowPanelImpl() {
    CentralTimer::instance().AddTimer(1, {this, &PopupInstanceExpedition::UpdateUI});
    UpdateUI();
    std::vector<RewardInfo> heroes;
    if (Expedition().GetExpeditionStateType() != ExpeditionStateType::Enable)
        for (const int id : Expedition().units)
            if (id != 0) heroes.push_back({.type = RewardInfo::Type::Unit, .id = id});
    Util::AddRewardUI(object().Find("Heroes"), heroes);
}

void PopupInstanceExpedition::UpdateUI() {
    const auto all = PermanentData::instance().instances.Where([](const Instance& row) {
        return EnumData::EventType{row.eventType} == EnumData::EventType::Normal;
    });
    Util::SetUILabel(object().Find("Count"), {"3인장 획득 사건: {0} / {1}",
                                              MyUserData::instance().instances->GetEnableExpeditionCount(),
                                              static_cast<int>(all.size())});
    const ExpeditionStateType state = Expedition().GetExpeditionStateType();
    const TimeSpan left = Expedition().GetExpeditionRemainTime() + TimeSpan::FromSeconds(1);
    Util::SetUILabel(object().Find("Time"),
                     state == ExpeditionStateType::Expedition
                         ? LocalizedText("원정 완료: {0}", Util::GetRemainingTime(left, 3))
                         : LocalizedText());
    Util::SetUILabel(object().Find("BtnConfirm/Label"),
                     state == ExpeditionStateType::CompleteNotReward ? "전리품 획득"
                     : state == ExpeditionStateType::Expedition      ? "원정 중단"
                                                                     : "사건 원정 보내기");
}

void PopupInstanceExpedition::Confirm() {
    if (m_request.IsRunning()) return;
    const ExpeditionStateType state = Expedition().GetExpeditionStateType();
    if (state == ExpeditionStateType::Enable)
        Send();
    else
        m_request = StartRoutine(state == ExpeditionStateType::Expedition ? Cancel() : Collect());
}

void PopupInstanceExpedition::Send() {
    if (MyUserData::instance().instances->GetEnableExpeditionCount() == 0)
        return PanelPopupCenterText::Show("원정 가능한 사건이 없습니다.", 1);
    ClosePanel();
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::InstanceExpeditionDeck);
    BattleDeck* const deck = BattleDeck::instance();
    if (!deck) return;
    deck->ShowPanel();
    deck->InitOnInstanceExpedition();
}

static void RefreshHall() {
    if (PanelInstanceLobby* const lobby = PanelInstanceLobby::instance()) lobby->Check();
}

engine::Routine PopupInstanceExpedition::Cancel() {
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->SetTitle("알림");
    question->SetLabel1("소모된 군량은 반환되지 않습니다.\n정말로 원정을 중단하시겠습니까?");
    question->SetYes("원정 중단");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/instance/onCancelInstanceExpedition", {});
    if (!reply.success()) co_return;
    PanelPopupCenterText::Show("사건 원정이 중단되었습니다.", 1);
    RefreshHall();
    ClosePanel();
}

// Province by province.
engine::Routine PopupInstanceExpedition::Collect() {
    const int levelBefore = MyUserData::instance().info->level();
    std::vector<RewardInfo> rewards;
    bool isBonus = false;
    for (const std::vector<int> cleared = Expedition().Instances; const int id : cleared) {
        const Instance* const row = PermanentData::instance().instances[id];
        if (!row) continue;
        if (std::ranges::count(Expedition().Instances, id) > 0) {
            const Reply reply = co_await HttpRequest::SendAndWait("/instance/onEndInstanceExpedition",
                                                                  {{"state", row->state}});
            if (!reply.success() || reply.body().Get("noInstance", false)) break;
            isBonus = reply.body().Get("isBonus", false);
            std::ranges::copy(RewardInfo::Deserialize(reply.body().Object("rewardSet")),
                              std::back_inserter(rewards));
        }
        InstanceMissions::CountVictory(*row);
    }
    if (rewards.empty()) co_return;
    CommonMissionsDistribution::CheckMissions();
    PopupAutoClearInstanceReward::Show(RewardInfo::DistinctRewards(rewards), "원정 완료", isBonus,
                                       [levelBefore] {
                                           if (MyUserData::instance().info->level() > levelBefore)
                                               RankUpEffect::ShowRankUpEffect();
                                       });
    RefreshHall();
    ClosePanel();
}
