/*
 * Builds the dialog in which the player sets up a run and the cover that lies over the game during
 * it. The dialog's switches become InstanceRun::Wishes, which go to InstanceRun::Start with the
 * kind of run and its first instance, while the wish to move on is kept in UserOptions as soon as
 * it is answered. The cover holds no state of the run: it reads count, rest and name from
 * InstanceRun once a second and answers with Stop or OfferRecovery. Two references at file level
 * see to it that one cover and one question exist at a time.
 */
#include "modes/instances/instance_run_popups.h"

#include "core/battle/running_battle.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/instances.h"
#include "data/tables/towns.h"
#include "engine/widgets/toggle.h"
#include "modes/instances/instance_run.h"
#include "modes/pedlar_state_manager.h"
#include "player/goods/goods.h"
#include "player/goods/user_subscriptions.h"
#include "player/missions/user_instance.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/widget_util.h"

COMPONENT(PopupInstanceRun)
COMPONENT(InstanceRunCover)

using EnumData::AutoInstanceType;
using EnumData::AutoMoveStateType;
using EnumData::SubScriptionType;

// ---- The options of a run

namespace {

// An option that costs gold, unless a subscription pays for it.
struct Option {
    // The name is that of the switch's object below the popup, so it must agree with the prefab.
    const char *name, *title, *text;
    std::optional<SubScriptionType> subscription;
    // Looked up anew at each call, so a subscription that ends while the popup is open is noticed
    // at the next tap. Without a subscription of its own, as for Boost, an option is never paid.
    bool IsPaid() const { return subscription && Mine().subScriptions->ActiveSelf(*subscription); }
};
// The place in this table identifies an option: OnSwitched and Ask get the index, and SetUp takes
// the first entry for the energy option. Reordering the entries would put the subscription's label
// on the wrong condition.
constexpr Option options[] = {
    {"Energy", "자동 기력 회복", "기력이 부족하면 금전을 사용해 자동으로 회복합니다.",
     SubScriptionType::Energy_Day_31},
    {"Hurry", "자동 쾌속 진행", "금전을 사용해 전투를 쾌속 진행합니다.",
     SubScriptionType::FastForward_Day_31},
    {"Boost",
     "장수 EXP 2배 획득",
     "금전을 사용하여 장수 EXP를 2배로 획득합니다.\n(EXP 획득 가능한 장수가 있는 경우에만\n사건 1회 진행 "
     "시마다 {0}금전이 사용됩니다.\n단, 무료 장수 EXP 2배권이 있을 경우 먼저 사용됩니다.)",
     {}}};

}  // namespace

// The child and its Toggle must exist, since neither is tested before use.
static engine::Toggle& SwitchOf(const ZorvikUIModalPopup& popup, const char* name) {
    return *popup.object().Find(name)->Get<engine::Toggle>();
}

void PopupInstanceRun::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Start", &PopupInstanceRun::Start);
}

// The popup is filled before it is shown, so the prefab's own texts never appear.
void PopupInstanceRun::Show(AutoInstanceType runType, const Instance& first) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupInstanceRun>(
        PrefabsLib::GetPrefab("Prefabs/Instances/PopupInstanceRun"));
    if (!popup) return;
    popup->SetUp(runType, first);
    popup->ShowPanel();
}

void PopupInstanceRun::SetUp(AutoInstanceType runType, const Instance& first) {
    m_type = runType;
    // Just the address is kept until Start uses it, so the instance must outlive the popup, as a
    // row of the data tables does.
    m_first = &first;
    const bool isProvince = runType == AutoInstanceType::Sequential;
    const State* const state = Rows<State>()[first.state];
    Util::SetUILabel(object().Find("Title/Label"), isProvince ? "사건 위임" : "반복 출진");
    Util::SetUILabel(
        object().Find("Text"),
        isProvince ? LocalizedText("군량이 부족하거나 전투에서 패배할 때까지\n{0}의 남은 사건을 위임으로 "
                                   "수행합니다.",
                                   state ? LocalizedText(state->name).Build() : "")
                   : LocalizedText("군량이 부족하거나 전투에서 패배하거나\n장수 최대 레벨 도달 시 까지 최대 "
                                   "{0}회 반복해서 출진합니다.",
                                   ClientConst::MaxConsecutivePlay));
    for (std::size_t i = 0; i < std::size(options); ++i) {
        engine::Toggle& toggle = SwitchOf(*this, options[i].name);
        // The value is set before the handler is attached, so filling in the popup can't bring up
        // a question about gold.
        toggle.SetValue(options[i].IsPaid());
        toggle.changed.Add({this, [this, i] { OnSwitched(i); }});
        Util::SetUILabel(toggle.object().Find("Label"), options[i].title);
    }
    if (options[0].IsPaid()) Util::SetUILabel(object().Find("Energy/Label"), "기력 정기권 사용 중");
    // Tickets at hand replace the title by one that calls the boost free and gives their number.
    if (const int count = Util::GetItemCount(UserInstance::expBoostTicket); count > 0)
        Util::SetUILabel(object().Find("Boost/Label"), {"(무료)장수 EXP 2배 획득 x{0}", count});

    Util::SetObjectVisible(object().Find("Move"), isProvince);
    engine::Toggle& move = SwitchOf(*this, "Move");
    // Set before the handler is attached: AskWhereToMove begins by clearing the very option that
    // is read here.
    move.SetValue(UserOptions::instance().autoInstanceMoveStateOn);
    move.changed.Add({this, [this] { StartRoutine(AskWhereToMove()); }});
    ShowDirection();
}

// An option that a subscription pays for can't be switched off and jumps back to on. Otherwise
// switching on costs gold and must be confirmed, while switching off needs no question.
void PopupInstanceRun::OnSwitched(std::size_t option) {
    engine::Toggle& toggle = SwitchOf(*this, options[option].name);
    if (options[option].IsPaid())
        toggle.SetValue(true);
    else if (toggle.value())
        StartRoutine(Ask(option));
}
// The switch is already on while the question is open; an answer other than yes turns it off
// again.
engine::Routine PopupInstanceRun::Ask(std::size_t option) {
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    question->DepthGrade = DepthManager::Grade::Urgent5th;
    question->SetTitle(options[option].title);
    // The cost fills the {0} of the boost text; the other two texts have no place for it.
    question->SetLabel4({options[option].text, ClientConst::costUnitExpBoost});
    question->SetYes("확인");
    question->SetCancel("취소");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) SwitchOf(*this, options[option].name).SetValue(false);
}

void PopupInstanceRun::ShowDirection() const {
    const AutoMoveStateType where = UserOptions::instance().autoInstanceMoveStateType;
    Util::SetUILabel(object().Find("Move/Label"),
                     {"자동 주 이동 [00FF59FF]({0})[-]",
                      LocalizedText(where == AutoMoveStateType::Left ? "이전 주" : "다음 주").Build()});
}
// The kept option is cleared first and set again after a direction was chosen. So switching off,
// or leaving the question without a direction, both end with the option off.
engine::Routine PopupInstanceRun::AskWhereToMove() {
    UserOptions& kept = UserOptions::instance();
    kept.autoInstanceMoveStateOn = false;
    if (!SwitchOf(*this, "Move").value()) co_return;
    auto* const question = PanelPopup3Buttons::CreateInstance();
    if (!question) co_return;
    question->DepthGrade = DepthManager::Grade::Urgent5th;
    question->SetTitle("자동 주 이동");
    question->SetLabel2("주 사건을 모두 해결 시 다른 주로 자동 이동합니다.");
    question->SetButton2("이전 주");
    question->SetButton3("다음 주");
    question->ShowPanel();
    const PopupAnswer answer = co_await WaitForAnswer(question);
    // The first button and closing the popup both count as a refusal, and the switch follows.
    if (answer != PopupAnswer::second && answer != PopupAnswer::third)
        co_return SwitchOf(*this, "Move").SetValue(false);
    kept.autoInstanceMoveStateType =
        answer == PopupAnswer::second ? AutoMoveStateType::Left : AutoMoveStateType::Right;
    kept.autoInstanceMoveStateOn = true;
    ShowDirection();
}

// The switches are read before the panel closes, because their values live in its objects.
void PopupInstanceRun::Start() {
    const auto wants = [this](const char* name) { return SwitchOf(*this, name).value(); };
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
// Nothing here resets this one when the question closes: the tests below count on a Ref being
// false once its popup is gone.
static engine::Ref<PanelPopupBase> shownQuestion;

void InstanceRunCover::Show() {
    if (shownCover) return;
    shownCover = Util::InstantiateOnUIRoot<InstanceRunCover>(PrefabsLib::autoInstancePopup());
    if (!shownCover) return;
    shownCover->DepthGrade = DepthManager::Grade::Urgent5th;
    shownCover->ShowInvisibleBgPanel();
    // Fills the bar at once instead of leaving it blank until the timer's first call.
    shownCover->UpdateUI();
    CentralTimer::instance().AddTimer(1, {shownCover.get(), &InstanceRunCover::UpdateUI});
}
void InstanceRunCover::Close() {
    if (shownCover) shownCover->ClosePanel();
    shownCover = nullptr;
}
// The offer of recovery counts too, because it goes on after the question that started it has
// closed. HasInstance is tested first, so instance() isn't called without a run.
bool InstanceRunCover::IsPopupOn() {
    return shownQuestion || (InstanceRun::HasInstance() && InstanceRun::instance().isOfferingRecovery());
}

void InstanceRunCover::UpdateUI() {
    const InstanceRun& run = InstanceRun::instance();
    Util::SetUILabel(object().Find("Bar/text"), run.isProvince() ? "사건 위임 중" : "반복 출진 중");
    Util::SetUILabel(object().Find("Bar/Value"), {"{0}회차", run.count()});
    Util::SetObjectVisible(object().Find("Bar/Tag"), runningBattle.used.unitExpBoost);
    // Battles have a button of their own for the chat.
    Util::SetObjectVisible(object().Find("Bar/Chat"), UserOptions::instance().chatEnabled &&
                                                          !LoadedSceneCheckUtil::isBattleState());

    // Clocks: how long the pedlar waits for help, and how long the heroes rest.
    const auto clock = [](TimeSpan time) {
        // Minutes and seconds are the parts within the hour, and hours go in front when there are
        // some: 75 seconds give 01:15, and 3 hours, 5 minutes and 9 seconds give 3:05:09.
        const std::string inHour = Format("{0:00}:{1:00}", time.minutes(), time.seconds());
        const int hours = static_cast<int>(time.totalHours());
        return hours > 0 ? Format("{0}:{1}", hours, inHour) : inHour;
    };
    std::string text;
    if (const auto pedlar = PedlarStateManager::GetActivePackManUserInstance())
        text = LocalizedText("보부상 출현 {0}", clock(pedlar->remainedTime())).Build();
    // The rest goes on a second line below the pedlar's clock, or stands alone without a line
    // break.
    if (const TimeSpan rest = run.rest(); rest > TimeSpan())
        text = LocalizedText("{0}{1}기력 회복 중 {2}", text, text.empty() ? "" : "\n", clock(rest)).Build();
    Util::SetUILabel(object().Find("Bar/Time"), {"{0}", text});
}

// A second tap or back key while the question is open does nothing. While heroes rest, the
// question has a third button that offers to recover them; which form appears is settled when it
// opens.
void InstanceRunCover::AskToStop() {
    if (shownQuestion) return;
    InstanceRun& run = InstanceRun::instance();
    const auto stop = [] { InstanceRun::instance().Stop(); };
    if (run.rest() > TimeSpan()) {
        auto* const popup = PanelPopup3Buttons::CreateInstance();
        if (!popup) return;
        popup->SetLabel2({"{0}을 중단하거나\n장수의 기력을 회복하시겠습니까?", run.Name().Build()});
        popup->SetButton2("중단");
        popup->SetButton3("기력회복");
        popup->Btn2Pressed.Add(stop);
        popup->Btn3Pressed.Add([&run] { run.OfferRecovery(); });
        shownQuestion = popup;
    } else {
        auto* const popup = PanelPopup2Buttons::CreateInstance();
        if (!popup) return;
        popup->SetLabel1({"{0}을 중단하시겠습니까?", run.Name().Build()});
        popup->SetYes("중단");
        popup->SetCancel("취소");
        popup->OnYes.Add(stop);
        shownQuestion = popup;
    }
    // Both kinds of popup share these settings, so they are made through the common base.
    shownQuestion->DepthGrade = DepthManager::Grade::Urgent4th;
    shownQuestion->SetTitle("확인 메세지");
    shownQuestion->ShowPanel();
}
