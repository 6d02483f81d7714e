#include "modes/instances/instance_run_popups.h"

#include "core/client_const.h"
#include "core/prefabs_lib.h"
#include "core/time_texts.h"
#include "data/tables/instances.h"
#include "engine/widgets/toggle.h"
#include "modes/instances/instance_run.h"
#include "player/my_user_data.h"
#include "player/user_subscriptions.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/widget_util.h"

COMPONENT(PopupInstanceRun)
COMPONENT(InstanceRunCover)

using EnumData::AutoInstanceType;
using EnumData::SubScriptionType;

// ---- How it is to go

void PopupInstanceRun::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Start", &PopupInstanceRun::Start);
}

void PopupInstanceRun::Show(AutoInstanceType runType, const Instance& first) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupInstanceRun>(
        PrefabsLib::GetPrefab("Prefabs/Instances/PopupInstanceRun"));
    if (!popup) return;
    popup->m_type = runType;
    popup->m_first = &first;
    const bool isProvince = runType == AutoInstanceType::Sequential;
    const engine::Object& parts = popup->object();
    Util::SetUILabel(parts.Find("Title/Label"), isProvince ? "사건 위임" : "반복 출진");
    Util::SetUILabel(
        parts.Find("Text"),
        isProvince
            ? LocalizedText("군량이 부족하거나 전투에서 패배할 때까지 남은 사건을 차례로 수행합니다.")
            : LocalizedText("군량이 부족하거나 전투에서 패배할 때까지 최대 {0}회 반복해서 출진합니다.", 30));
    Util::SetUILabel(parts.Find("Boost/Label"),
                     {"장수 EXP 2배 획득 (전투마다 금전 {0})", ClientConst::costUnitExpBoost});
    Util::SetObjectVisible(parts.Find("Move"), isProvince);
    const UserSubScriptions& subscriptions = *MyUserData::instance().subScriptions;
    for (const auto& [name, type] : {std::pair("Energy", SubScriptionType::Energy_Day_31),
                                     {"Hurry", SubScriptionType::FastForward_Day_31}})
        parts.Find(name)->Get<engine::Toggle>()->SetValue(subscriptions.ActiveSelf(type));
    popup->ShowPanel();
}

void PopupInstanceRun::Start() {
    const auto wants = [this](const char* name) {
        return object().Find(name)->Get<engine::Toggle>()->value();
    };
    const InstanceRun::Wishes wishes{.recoversEnergy = wants("Energy"),
                                     .hurries = wants("Hurry"),
                                     .boosts = wants("Boost"),
                                     .movesOn = wants("Move")};
    ClosePanel();
    InstanceRun::instance().Start(m_type, *m_first, wishes);
}

// ---- The cover

void InstanceRunCover::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("AskToStop", &InstanceRunCover::AskToStop);
}

static engine::Ref<InstanceRunCover> shownCover;

void InstanceRunCover::Show() {
    if (shownCover) return;
    shownCover = Util::InstantiateOnUIRoot<InstanceRunCover>(PrefabsLib::autoInstancePopup());
    if (!shownCover) return;
    shownCover->DepthGrade = DepthManager::Grade::Urgent5th;
    shownCover->ShowInvisibleBgPanel();
}
void InstanceRunCover::Close() {
    if (shownCover) shownCover->ClosePanel();
    shownCover = nullptr;
}

void InstanceRunCover::OnUpdate() {
    const InstanceRun& run = InstanceRun::instance();
    Util::SetUILabel(object().Find("Bar/text"), run.Name());
    Util::SetUILabel(object().Find("Bar/Value"), {"{0}회차", run.count()});
    const TimeSpan rest = run.rest();
    Util::SetObjectVisible(object().Find("Bar/Time"), rest > TimeSpan());
    Util::SetUILabel(object().Find("Bar/Time"), {"기력 회복 중 {0}", Util::GetRemainingTime(rest, 2)});
}

void InstanceRunCover::AskToStop() {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->DepthGrade = DepthManager::Grade::Urgent4th;
    popup->SetTitle("확인 메세지");
    popup->SetLabel1({"{0}을 중단하시겠습니까?", InstanceRun::instance().Name().Build()});
    popup->SetYes("중단");
    popup->OnYes.Add([] { InstanceRun::instance().Stop(); });
    popup->ShowPanel();
}
