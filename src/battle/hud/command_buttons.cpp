/*
 * Wires up the battle screen at its start and holds its command buttons. Commands to a unit go
 * through BattleChoice or Turns(); the other buttons open popups, start routines or switch the
 * computer's help and the speed. Labels and places are derived from shared state such as
 * runningBattle and drawn again when an event fires or the object is enabled, so code that changes
 * this state must see to it that a redraw follows. The classes in the unnamed namespace can't be
 * named from outside; COMPONENT registers those that templates use.
 */
#include "battle/hud/command_buttons.h"

#include "battle/flow/ai_turns.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/fast_forward.h"
#include "battle/hud/battle_choice.h"
#include "battle/hud/panel_popup_battle_retreat.h"
#include "battle/hud/panel_popup_end_turn.h"
#include "battle/hud/popup_item_list.h"
#include "battle/record/battle_recorder.h"
#include "battle/record/undo.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/battle_screen_fx.h"
#include "battle/time_controller.h"
#include "battle/unit_selection_guider.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/features.h"
#include "core/scene_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/items.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/anchor.h"
#include "engine/widgets/sprite.h"
#include "player/goods/user_items.h"
#include "player/goods/user_subscriptions.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "pvp/competition/competition_manager.h"
#include "social/missions/panel_mission_info.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/skill_ui.h"
#include "ui/zorvik_ui_panel.h"

using enum ControlStatus;

COMPONENT(BattleHud)
void BattleHud::OnStarted() {
    UIComponents& screens = UIComponents::instance();
    screens.TurnOffAllButtons();
    PopupItemList::Forget();
    // The guider leads players who do nothing for a while to a unit.
    UnitSelectionGuider& guider = UnitSelectionGuider::instance();
    // One check serves two sources, a change of the UI state and the end of a touch. Touch events
    // also reset the guider, through the handler below.
    const engine::Callback<void()> check{&guider, &UnitSelectionGuider::CheckUnitSelectionGuiderState};
    screens.OnUIStateChanged.Add(check);
    // Without a main camera the guider hears of UI state changes only.
    if (auto* const camera = BattleCameraController::Main()) {
        camera->OnTouchUp.Add(check);
        camera->OnTouchEventOccured.Add({&guider, &UnitSelectionGuider::Reset});
    }
    BattleScreenFxController::instance();
}

namespace {

// Both players of a match stand at the top of the screen: an object that has this place in other battles
// moves, or isn't seen. `inArena` is a place above the lower left corner, where the arena has no buttons.
class PlaceInMatches : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) {
        type.Field("offset", &PlaceInMatches::m_offset);
        type.Field("inArena", &PlaceInMatches::m_inArena);
    }
    // The cases are tried in this order. In the arena an object with `inArena` goes to the lower
    // left corner plus that distance. Otherwise a battle that isn't a match leaves the object
    // where the template put it. In a match the object moves to `offset`, or is hidden if it has
    // none or has no anchor to move.
    void OnStarted() override {
        auto* const anchor = object().Get<engine::Anchor>();
        // A zero vector means "not given" for both fields, so a place of exactly (0, 0) can't be
        // asked for.
        if (anchor && TheBattle().isArenaMode() && m_inArena != engine::Vec2()) {
            anchor->at = engine::Vec2();
            anchor->offset = m_inArena;
        } else if (!TheBattle().isMultiplayMode()) {
            return;
        } else if (m_offset == engine::Vec2() || !anchor) {
            return object().SetActive(false);
        } else {
            anchor->offset = m_offset;
        }
        // Only the two cases that changed the anchor get here; the others have returned.
        anchor->Apply();
    }

private:
    engine::Vec2 m_offset, m_inArena;
};
COMPONENT(PlaceInMatches)

class Command : public ZorvikUIButton {
    // Buttons derived from this leave the rest of the buttons alone. ClickEndTurn and the undo
    // buttons override it to turn them all off.
    void UpdateButtonState() override {}
};

// Templates put ClickAndThenHide on objects that a tap takes away.
class ClickAndThenHide : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) {
        type.Operation("OnClick", &ClickAndThenHide::OnClick);
    }
    void OnClick() { object().SetActive(false); }
};
COMPONENT(ClickAndThenHide)

// ---- Commands to the selected unit. A change of the status shows what can be chosen next.

class Choice : public Command {
    // Taps that come while no choice is possible end here, for all commands derived from this
    // class. `final` makes sure that no subclass skips the check; they do their work in Choose.
    void OnClickImpl() final {
        if (BattleChoice::IsPossible()) Choose();
    }
    virtual void Choose() = 0;
};
class ClickAttack : public Choice {
    void Choose() override { BattleChoice::TakeAttack(ATTACK); }
};
// Takes the same way as ClickAttack; only the status passed on tells the two apart.
class ClickPincer : public Choice {
    void Choose() override { BattleChoice::TakeAttack(PINCER); }
};

class ClickArtifice : public Choice {
    void Choose() override {
        // The ids left from an earlier choice are cleared before the status changes, so that
        // whoever reacts to ARTIFICE doesn't find an old skill or item.
        Turns().SetControlSkillId(0);
        Turns().SetControlItemId(0);
        Turns().SetControlStatus(ARTIFICE);
    }
};
class ClickUseItem : public Choice {
    void Choose() override {
        // Cleared before the status changes, for the same reason as in ClickArtifice.
        Turns().SetControlItemId(0);
        Turns().SetControlStatus(USEITEM);
    }
};
// Derives from Command and not from Choice, so BattleChoice::IsPossible isn't asked before the
// unit's action is skipped.
class ClickConfirm : public Command {
    void OnClickImpl() override { Turns().SkipControllingUnitAction(); }
};
class ClickArtificeCancel : public Choice {
    void Choose() override { Turns().OnCancelAction(); }
};

// Casts the last skill once more.
class ClickQuickArtifice : public Command {
    // The button stays when the player taps another unit, so it has to show that unit's last skill.
    void OnCreated() override {
        Turns().OnControllingUnitChanged.Add({this, &ClickQuickArtifice::ShowSkill});
    }
    void OnEnabled() override { ShowSkill(); }
    // Offers the last skill only while the unit still has it, as one of its own or as an imitated
    // one; otherwise the button hides itself. Nothing in this class shows it again: that is up to
    // whoever enables the object, and OnEnabled then repeats the check.
    void ShowSkill() {
        auto* const icon = object().GetInChildren<SkillUI>(true);
        const UnitData* const unit = Turns().controllingUnit();
        if (!icon || !unit) return;
        const std::vector<int>& own = unit->userUnit().skillArr();
        const std::vector<int> imitated = unit->GetImitatedSkills();
        const int skillId = unit->lastUsedSkillId;
        if (!std::ranges::count(own, skillId) && !std::ranges::count(imitated, skillId)) {
            object().SetActive(false);
            return;
        }
        icon->SetSkillId(skillId);
        // The icon takes the tap, which is why the button's own OnClickImpl is empty. The id is
        // read from the tapped icon, so the skill that is cast is the one on display. The 0 stands
        // where ClickQuickUseItem passes the id of an item.
        icon->OnClickHandler = {
            this, [](SkillUI& used) { BattleChoice::TakeSkill(used.skillId(), 0, QUICK_ARTIFICE); }};
    }
    void OnClickImpl() override {}
};

// Uses the last item once more.
class ClickQuickUseItem : public Command {
    // The last item is kept for the battle and not for each unit, so unlike ClickQuickArtifice
    // this button needn't follow a change of the unit.
    void OnEnabled() override {
        auto* const icon = object().GetInChildren<ItemUI>(true);
        const UserItems::Pointer item = Mine().items->GetItem(runningBattle.lastControlItemId);
        if (!icon) return;
        // An item that has run out may have no entry at all or one with a count of 0; both hide
        // the button.
        if (!item || item->count < 1) {
            object().SetActive(false);
            return;
        }
        icon->SetUserItem(item);
        icon->OnClickHandler = {this, &ClickQuickUseItem::Use};
    }
    // An item of the type CONSUME_SKILL_ATK works by casting its skill, so it takes the path of a
    // skill and carries the item's id along. Other items go to TakeItem.
    void Use(ItemUI& used) {
        const Item& item = *used.itemData();
        if (item.itemType == ToInt(EnumData::ItemType::CONSUME_SKILL_ATK))
            BattleChoice::TakeSkill(item.skillId, item.id, QUICK_ARTIFICE);
        else
            BattleChoice::TakeItem(item.id, QUICK_USEITEM);
    }
    void OnClickImpl() override {}
};

// ---- The turn

class ClickEndTurn : public ZorvikUIButton {
    void UpdateButtonState() override { UIComponents::instance().TurnOffAllButtons(); }
    void OnClickImpl() override {
        // The player has to own the current turn, unless isAllControlMode is set; then the turn of
        // another side can be ended too. In both cases turnLimitation must be at least 1.
        const bool canEnd =
            runningBattle.turnLimitation() >= 1 &&
            (runningBattle.currentTurnOwner == Zorvik::UnitSide::OWN || runningBattle.isAllControlMode);
        auto* const popup = canEnd ? PanelPopupEndTurn::CreateInstance() : nullptr;
        // If the turn can't be ended or the popup couldn't be made, UpdateButtonStates has to
        // follow, because UpdateButtonState of this class turns all buttons off and no popup is
        // there to go on from.
        if (popup)
            popup->ShowPanel();
        else
            UIComponents::instance().UpdateButtonStates();
    }
};

// `leave` runs only on yes. If the popup can't be made, nothing happens and the player stays.
void AskToLeave(const char* title, const char* text, engine::Callback<void()> leave) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->SetTitle(title);
    popup->SetLabel2(text);
    popup->SetYes("예");
    popup->OnYes.Add(std::move(leave));
    popup->DepthGrade = DepthManager::Grade::Urgent4th;
    popup->ShowPanel();
}
class ClickRetreat : public Command {
    // A viewer has nothing to give up, and only leaves.
    void OnStarted() override {
        Command::OnStarted();
        if (runningMatch.isReplayBattle || runningMatch.isWatchingBattle)
            Util::SetUILabel(object().Find("Label"), "나가기");
    }
    void OnClickImpl() override {
        // The match is looked up when the player agrees and not at the tap, since it may have
        // ended while the popup was open. Without a match the answer has no effect.
        const auto leave = [] {
            if (BattleMatch* const match = BattleMatch::Current()) match->Leave();
        };
        // Viewers get a plain question with a text for their case, and the replay is checked
        // first. Those who fight get the popup for a retreat instead.
        if (runningMatch.isReplayBattle) return AskToLeave("복기 종료", "로비로 이동합니다.", leave);
        if (runningMatch.isWatchingBattle) return AskToLeave("관전 종료", "관전을 종료하시겠습니까?", leave);
        if (auto* const popup = PanelPopup2Buttons::CreateInstance<PanelPopupBattleRetreat>())
            popup->ShowPanel();
    }
};

class ClickBattleInfo : public ZorvikUIButton {
    void UpdateButtonState() override { UIComponents::instance().TurnOffAllButtons(); }
    void OnClickImpl() override { PanelMissionInfo::Show(); }
};

class ClickBackArena : public Command {
    void OnClickImpl() override {
        auto* const popup = PanelPopup2Buttons::CreateInstance();
        if (!popup) return;
        popup->SetTitle("돌아가기");
        popup->SetLabel1("무장전 준비 화면으로 돌아갑니다.");
        popup->SetYes("돌아가기");
        // Loads the scene directly, without the way over BattleMatch::Leave that viewers take in
        // ClickRetreat.
        popup->OnYes.Add([] { ZorvikLoadIndicator::instance().LoadScene("Arena"); });
        popup->ShowPanel();
    }
};

class ClickUndo1Action : public ZorvikUIButton {
    static int Limit() { return Features::Manager::GetValue("한수무르기(한도)"); }
    // With a limit of 3 the undo is open at 0, 1 and 2 used actions and closed at 3. A limit of 0
    // closes it from the start.
    static bool IsWithinLimit() { return Limit() > runningBattle.used.usedUndoActionCount; }

    // Asks the same two questions as OnClickImpl, so the buttons are turned off only when the tap
    // can lead to the panel, and not when it ends in a message or in nothing. Keep the two in
    // step.
    void UpdateButtonState() override {
        if (BattleRecorder::Manager::CanRevertHand() && IsWithinLimit())
            UIComponents::instance().TurnOffAllButtons();
    }
    void OnClickImpl() override {
        if (!BattleRecorder::Manager::CanRevertHand()) return;
        // Having nothing to take back is passed over in silence, but a used-up limit is explained
        // with its number.
        if (!IsWithinLimit())
            return PanelPopupCenterText::Show({"한 전투에 {0} 수 까지 무를 수 있습니다.", Limit()}, 1);
        // This panel isn't created on demand: it's looked up among the UI's items by name, and
        // without it the tap does nothing.
        engine::Object* const shown = UIComponents::instance().Item("TurnUnDo1ActionPanel");
        if (auto* const panel = shown ? shown->Get<ZorvikUIPanel>() : nullptr) panel->ShowPanel();
    }
};

class ClickUndo1Turn : public ZorvikUIButton {
    // Turn 0 has no earlier turn to go back to. The same condition guards OnClickImpl, so the
    // buttons aren't turned off for a tap without effect.
    void UpdateButtonState() override {
        if (runningBattle.currentTurn > 0) UIComponents::instance().TurnOffAllButtons();
    }
    void OnClickImpl() override {
        // The routine runs on Turns() and not on this button. Its callback brings back the buttons
        // that UpdateButtonState turned off.
        if (runningBattle.currentTurn > 0)
            Turns().StartRoutine(BattleRecorder::Manager::PayUndoTurnCost(
                {this, [] { UIComponents::instance().UpdateButtonStates(); }}));
    }
};

// ---- The computer's help

// Leaves the battle to the computer, or takes it back. While the computer leads, the button stands in the
// place of the panels of those who fight, which aren't shown then.
class ClickAICancel : public Command {
public:
    static void Describe(engine::ComponentClass& type) {
        // A static Describe hides the one of the base class, so the base has to be described by
        // this call or its entries would be missing.
        Command::Describe(type);
        type.Field("offsetWhenEntrusted", &ClickAICancel::m_offsetWhenEntrusted);
    }

private:
    // Matches and other battles keep this in different flags with opposite senses: isEntrust means
    // the computer leads, isUserMode means the player does. Ask here and not at the flags.
    static bool IsInControl() {
        return TheBattle().isMultiplayMode() ? !runningBattle.isEntrust() : runningBattle.isUserMode();
    }
    void OnCreated() override {
        // The template's place has to be saved before ShowTitle first writes to the anchor;
        // afterwards the anchor may already hold the other offset.
        if (const auto* const anchor = object().Get<engine::Anchor>()) m_offset = anchor->offset;
        UIComponents::instance().OnUpdateButtonStates.Add({this, &ClickAICancel::ShowTitle});
        ShowTitle();
    }
    void OnEnabled() override { ShowTitle(); }
    // The label names what a tap will do, not the present state: "총위임" hands the battle over,
    // "위임해제" takes it back. Text and place both follow IsInControl, so this has to run after each
    // change of who leads.
    void ShowTitle() {
        Util::SetUILabel(object().Find("Label"), IsInControl() ? "총위임" : "위임해제");
        if (auto* const anchor = object().Get<engine::Anchor>()) {
            anchor->offset = IsInControl() ? m_offset : m_offsetWhenEntrusted;
            anchor->Apply();
        }
    }
    void OnClickImpl() override {
        if (TheBattle().isArenaMode()) return;
        // Handing over happens at once, while taking back asks first.
        if (IsInControl()) {
            AiTurns::instance().TurnOnAI();
            return ShowTitle();
        }
        auto* const popup = PanelPopup2Buttons::CreateInstance();
        if (!popup) return;
        popup->SetTitle("위임 취소");
        popup->SetLabel1("위임이 취소됩니다.");
        popup->SetYes("위임 취소");
        // TurnOffAI has to come first, since ShowTitle reads the state that it changes.
        popup->OnYes.Add({this, [this] {
                              AiTurns::instance().TurnOffAI();
                              ShowTitle();
                          }});
        popup->ShowPanel();
    }

    engine::Vec2 m_offset, m_offsetWhenEntrusted;
};

class ClickFastforward : public Command {
public:
    static void Describe(engine::ComponentClass& type) {
        Command::Describe(type);
        type.Operation("OpenFastForwardSubscriptionPopup",
                       &ClickFastforward::OpenFastForwardSubscriptionPopup);
    }

private:
    void OnCreated() override {
        // What the button shows depends on the state of the battle and on the fast forward itself,
        // so it listens to both.
        UIComponents::instance().OnUpdateButtonStates.Add({this, &ClickFastforward::ShowPrice});
        FastForward::instance().OnFastForwardChange.Add({this, [this](bool) { ShowPrice(); }});
        ShowPrice();
    }
    void OnEnabled() override { ShowPrice(); }
    // Works out the title, the tag with the price and the mark of the subscription from the
    // current state. It's called often and changes nothing but widgets.
    void ShowPrice() {
        using EnumData::SubScriptionType;
        Util::SetUILabel(object().Find("Label"), runningBattle.isFastforwardOn ? "쾌속해제" : "쾌속");
        engine::Object* const money = object().Find("Money");
        if (!money) return;
        const MyUserData& mine = Mine();
        const bool isSubscribed = mine.subScriptions->ActiveSelf(SubScriptionType::FastForward_Day_31);
        const int freeCount = mine.dailyCounts->GetFreeFastForwardCount();
        const int price = FastForward::GetFastForwardCost();  // 0 once nobody is left to fight
        // A subscriber sees the tag at all times. For others it disappears once this battle is
        // paid for, and also when there is neither a price nor a free use: price 0 with 2 free
        // uses still shows it, price 0 with none doesn't.
        money->SetActive(isSubscribed ||
                         (!runningBattle.used.fastforwardPaid && (price > 0 || freeCount > 0)));
        // Without a price the title stands in the middle.
        if (auto* const title = Util::GetSpecificComponent<engine::Anchor>(&object(), "Label")) {
            // Reads whether the tag is active, so it has to follow SetActive above. With a top
            // margin of 10 and no tag the bottom margin becomes 10 too; with a tag it is 24, which
            // lifts the title.
            title->margin.bottom = money->IsActiveSelf() ? 24 : title->margin.top;
            title->Apply();
        }
        // The mark is seen only while the subscription can still make a difference in this battle:
        // nothing paid yet and the fast forward off.
        Util::SetObjectVisible(object().Find("Subscription"), isSubscribed &&
                                                                  !runningBattle.used.fastforwardPaid &&
                                                                  !runningBattle.isFastforwardOn);
        // The coin belongs to a price only. Days left and free uses aren't money, so it's switched
        // off beside them.
        if (auto* const coin = money->Get<engine::Sprite>())
            coin->SetEnabled(!isSubscribed && freeCount <= 0);
        engine::Object* const label = money->Find("Label");
        // The first case that fits wins: a subscriber with 2 free uses sees the days left, others
        // see the free uses, and the price appears only when there are none.
        if (isSubscribed)
            Util::SetUILabel(
                label,
                {"{0}일 남음", mine.subScriptions->RemainTime(SubScriptionType::FastForward_Day_31).days()});
        else if (freeCount > 0)
            Util::SetUILabel(label, {"오늘 {0}회 무료", freeCount});
        else
            Util::SetUILabel(label, std::to_string(price));
    }
    void OnClickImpl() override { FastForward::instance().ToggleFastForward(); }
    void OpenFastForwardSubscriptionPopup() {
        // A tap while the routine is still running is dropped, so the question can't be started
        // twice from this button.
        if (!m_question.IsRunning())
            m_question = Turns().StartRoutine(FastForward::instance().HurryBySubscription());
    }
    engine::RoutineHandle m_question;
};

COMPONENT(ClickAttack)
COMPONENT(ClickPincer)
COMPONENT(ClickArtifice)
COMPONENT(ClickUseItem)
COMPONENT(ClickConfirm)
COMPONENT(ClickArtificeCancel)
COMPONENT(ClickQuickArtifice)
COMPONENT(ClickQuickUseItem)
COMPONENT(ClickEndTurn)
COMPONENT(ClickRetreat)
COMPONENT(ClickBattleInfo)
COMPONENT(ClickBackArena)
COMPONENT(ClickUndo1Action)
COMPONENT(ClickUndo1Turn)
COMPONENT(ClickAICancel)
COMPONENT(ClickFastforward)

}  // namespace

COMPONENT(ClickCancel)
void ClickCancel::ActionCancel() {
    // A current match takes the cancel itself. Only without one does it go straight to the turn
    // flow, as ClickArtificeCancel does in any case.
    if (BattleMatch* const match = BattleMatch::Current())
        match->CancelAction();
    else
        Turns().OnCancelAction();
}

// ---- Speed

COMPONENT(ClickFast)

void ClickFast::Describe(engine::ComponentClass& type) {
    // Needed for the entries of the base class, as in the other Describe methods that call their
    // base.
    ZorvikUIButton::Describe(type);
    type.Field("back", &ClickFast::m_back);
    type.Field("originalColor", &ClickFast::m_originalColor);
    type.Field("activeColor", &ClickFast::m_activeColor);
}

// The uid in the key keeps the speeds of several accounts on one device apart: uid 42 gives
// "42fastStep".
static std::string SpeedKey() { return std::to_string(Mine().info->uid) + "fastStep"; }

void ClickFast::OnCreated() {
    const bool isMatch = TheBattle().isMultiplayMode();
    engine::Preferences& preferences = engine::Stored();
    // A match runs at a fixed speed whatever the player has stored. Other battles start with the
    // stored speed, or with 1 if there is none.
    TimeController::instance().SetSpeed(isMatch ? ClientConst::competitionFastStep
                                                : preferences.GetInt(SpeedKey(), 1));
    // Viewers of a match get no button, and returning here also leaves out the handlers. The speed
    // above has to be set before that, as it holds for viewers too.
    if (isMatch && runningMatch.isWatchingBattle) return object().SetActive(false);
    Turns().OnStatusChanged.Add({this, [this](ControlStatus) { OnStatusChanged(); }});
    TimeController::instance().OnTimeScaleChanged.Add({this, &ClickFast::UpdateButton});
    UpdateButton();
}

// While the status is DOSOMETHING a tap is only counted, and the speed changes with the next
// change of the status. At other times it changes at once.
void ClickFast::OnClickImpl() {
    if (runningBattle.controlStatus == DOSOMETHING)
        ++m_inputCount;
    else
        ChangeSpeed();
}

// Three taps during an action are reported as 3 but switch the speed once. The count has to be
// passed on before ChangeSpeed sets it back to 0.
void ClickFast::OnStatusChanged() {
    if (m_inputCount == 0) return;
    TimeController::instance().UpdateFastBtnClickedCount(m_inputCount);
    ChangeSpeed();
}

void ClickFast::ChangeSpeed() {
    // Without the reset each later change of the status would switch the speed again.
    m_inputCount = 0;
    TimeController& clock = TimeController::instance();
    clock.ToggleSpeed();
    // The toggle comes first, so the new step is what gets stored. A replay can be sped up too,
    // but its speed isn't kept for the next battle.
    if (!runningMatch.isReplayBattle) engine::Stored().SetInt(SpeedKey(), clock.fastStep());
}

// Also called by OnTimeScaleChanged, so the icon follows the clock even when something other than
// this button changes the speed. The scale is cut to a whole number: 2 shows "x2" in the active
// color, 1 shows the normal icon in the original one.
void ClickFast::UpdateButton() {
    const int speed = static_cast<int>(TimeController::instance().timeScale());
    Util::SetObjectVisible(object().Find("icon/normal"), speed == 1);
    engine::Object* const fast = object().Find("icon/Fast");
    Util::SetObjectVisible(fast, speed != 1);
    Util::SetUILabel(fast, {"x{0}", speed});
    Util::SetUISpriteColor(m_back, speed == 1 ? m_originalColor : m_activeColor);
}
