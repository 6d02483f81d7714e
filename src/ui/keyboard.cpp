/*
 * Turns the actions bound to keys into taps at points of the screen, which then go the way of a
 * finger's touch. Press receives an action and either moves the focus, or finds a point through
 * the table of buttons, the ground or the list of tappable widgets, and hands it to Tap. A tap
 * lasts until the input has no touches left; an action pressed meanwhile waits in m_next. OnUpdate
 * ends a tap first, then serves waiting and held keys, and last the escape key and the mouse. The
 * table also gives the tips beside buttons.
 */
#include "ui/keyboard.h"

#include "core/back_button.h"
#include "core/battle/running_script.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/application.h"
#include "engine/device/device.h"
#include "engine/widgets/button.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/text_input.h"
#include "engine/widgets/ui_root.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/zorvik_ui_modal_popup.h"

using engine::Vec2;

COMPONENT(Keyboard)

namespace {

// Names are compared with the end of an object's path, so a longer one like "MissionInfo/Close"
// tells apart buttons that share their last part.
struct KeyButton {
    KeyBindId action;
    const char* name;            // of the button's object, or the end of its path
    const char* menu = nullptr;  // the button that opens the menu in which it is
};
// Of several buttons for an action the first row counts that can be tapped.
std::span<const KeyButton> KeyButtons() {
    using enum KeyBindId;
    // The order matters for tips as well: ShowKey takes the first row that has the button as its
    // name or its menu. "Btn_Shop" therefore shows the key of SHOW_SHOP_NAVIGATOR, not that of
    // SHOW_BOX_SHOP_POPUP, whose row comes later.
    static constexpr KeyButton buttons[] = {
        // Battles
        {PINCER_ATTACK, "BtnPincer"},
        {NORMAL_ATTACK, "BtnAttack"},
        {USE_ABILITY, "BtnArtifice"},
        {USE_ITEM, "BtnUseItem"},
        {HOLD_ON, "BattleHud/Buttons/BtnConfirm"},
        {ESCAPE, "BtnCancel"},  // the BackButtonManager hears this key
        {FINISH_TURN, "BtnEndTurn"},
        {FINISH_OVER, "BtnRetreat"},
        {AUTO_SELECT_UNIT, "BtnAutoAssign"},
        {DESELECT_ALL_UNIT, "BtnAutoAssignCancel"},

        // Stories
        {AUTO_TEXT, "AutoPass", "EventRemoteControl_new/BtnOpen"},
        {SKIP_TEXT, "SkipThrough", "EventRemoteControl_new/BtnOpen"},

        // The world map and the screens before battles
        {SHOW_MY_HISTORY_POPUP, "Btn_History"},
        {SHOW_MANAGE_TOWNS_POPUP, "Btn_CityList"},
        {SHOW_MANAGE_POPULARITY_POPUP, "Btn_Popularity"},
        {SHOW_GUILD_POPUP, "Btn_Guild"},
        {SHOW_TREASURE_CRAFT_POPUP, "Btn_TreasureCraft"},
        {SHOW_SHOP_NAVIGATOR, "Btn_Shop"},
        {SHOW_SHOP_NAVIGATOR, "BtnStore"},
        {SHOW_MANAGE_NAVIGATOR, "Btn_Management"},
        {SHOW_MANAGE_NAVIGATOR, "BtnManagement"},
        {SHOW_BATTLE_NAVIGATOR, "Btn_Battle"},
        {GOTO_INSTANCE_SCENE, "Btn_Instance"},
        {SHOW_TIME_BOX_POPUP, "Btn_TimeBox"},
        {SHOW_BOX_SHOP_POPUP, "BtnBoxShop", "Btn_Shop"},
        {SHOW_GAME_SETTING_POPUP, "SettingPopup/Options", "Btn_Setting"},
        {SHOW_GAME_EVENT_POPUP, "Btn_Event"},
        {SHOW_SEASON_PASS_POPUP, "Btn_SeasonPass"},
        {SHOW_CHATTING_POPUP, "TopBtnChat"},
        {SHOW_CHATTING_POPUP, "BtnChat"},
        {SHOW_MAIL_POPUP, "TopMailButton"},
        {SHOW_LOBBY_POPUP, "Btn_SwitchLobbyAndMap"},
        {SHOW_LOBBY_POPUP, "Btn_Map"},
        {SHOW_NOTICE_BOARD, "GuildMain/Menu/Board"},
        {SHOW_NOTICE_BOARD, "BtnNotice", "Btn_History"},

        // Windows
        {SHOW_HELP, "BtnHelp"},
        {SHOW_HELP, "Help"},
        {MOVE_TAB_RIGHT, "Next"},
        {DECREASE_SLIDER_VALUE, "Btn_minus"},
        {DECREASE_SLIDER_VALUE, "Minus"},
        {INCREASE_SLIDER_VALUE, "Btn_plus"},
        {INCREASE_SLIDER_VALUE, "Plus"},
        {TOGGLE_LOCK_ONOFF, "BtnTreasureLock"},
        {ENTER, "OpenArea"},  // to which a guide leads
        {ENTER, "UnderDescript"},
        {ENTER, "DescriptInformation"},
        {ENTER, "Popup_Likeability/Close"},
        {ENTER, "MissionInfo/Close"},
        {ENTER, "RankUp/popupBG/CloseCollider"},
        {ENTER, "VIPLevelUp/popupBG/CloseCollider"},
        {ENTER, "TreasureBoxOpen/BtnOpenAll"},  // whose cards are red as well
        {ENTER, "TreasureBoxOpen/BtnClose"},
        {ENTER, "TimeBoxOpen/BtnOpenAll"},
        {ENTER, "PanelPopupEndTurn/Bg/4btn/btn_4"},
        {ENTER, "TurnUnDo1ActionPanel/BtnUndo"},
        {ENTER, "Battle_Deck/BtnGoBattle"},
    };
    return buttons;
}

// The slash before both strings makes whole parts of the path count: "Help" fits "Window/Help" and
// a bare "Help", but not "Window/BtnHelp".
bool IsCalled(const engine::Object& widget, const char* name) {
    return ('/' + Util::GetPath(widget)).ends_with(std::string("/") + name);
}

constexpr std::pair<KeyBindId, IntVector2> arrows[] = {{KeyBindId::MOVE_CURSOR_UP, {0, 1}},
                                                       {KeyBindId::MOVE_CURSOR_DOWN, {0, -1}},
                                                       {KeyBindId::MOVE_CURSOR_RIGHT, {1, 0}},
                                                       {KeyBindId::MOVE_CURSOR_LEFT, {-1, 0}}};

}  // namespace

// The loop goes by the numbers of the actions, so one that is numbered outside UNIT1 to ENTER gets
// no key event here.
void Keyboard::OnCreated() {
    KeyEventListenerBase::OnCreated();
    // Elsewhere m_focus stays null, which stops OnUpdate at its first line, and no key leads to
    // Press. The methods behind these two can therefore use m_focus unchecked.
    if (!engine::IsDesktop()) return;
    m_focus = object().GetOrAdd<KeyFocus>();
    // The BackButtonManager hears the escape key.
    for (int i = ToInt(KeyBindId::UNIT1); i <= ToInt(KeyBindId::ENTER); ++i)
        if (KeyBindId{i} != KeyBindId::ESCAPE)
            SetKeyEvent({KeyBindId{i}, {this, [this, i] { Press(KeyBindId{i}); }}});
}

// A widget under the middle of the screen is the sign that something covers the ground. The answer
// can change with a tap, so it is asked for anew and not stored.
KeyGround* Keyboard::ground() const {
    const Vec2 middle = engine::Graphics::Current().size() / 2;
    KeyGround* const map = object().GetInChildren<KeyGround>();
    return map && map->IsFree() && !engine::Pointers::Current().FindWidget(middle) ? map : nullptr;
}

// Whether a question has opened over the text that is typed. The keys belong to the question then.
bool Keyboard::IsCovered(const engine::Object& text) const {
    if (!Util::GetUICamera() || !text.IsChildOf(object())) return false;
    // What lies on top at the text's centre is compared by its popup. The text itself, or a
    // neighbour in the same window, gives the same popup on both sides and doesn't cover it;
    // nothing on top doesn't either.
    const engine::Object* const top = engine::Pointers::Current().FindWidget(AreaOnScreen(text).center());
    return top && top->GetInParents<ZorvikUIModalPopup>() != text.GetInParents<ZorvikUIModalPopup>();
}

void Keyboard::OnUpdate() {
    if (!m_focus) return;
    if (engine::TextInput* const text = engine::TextInput::selected())
        IsCovered(text->object()) ? text->SetSelected(false) : Rest();
    engine::Input& input = engine::Application::instance().input();
    // The tap has to be over before the waiting action is pressed, as Press would only put it back
    // into m_next and Tap refuses while there are touches.
    if (input.touches().empty()) {
        m_isTapping = false;
        if (m_mouse) input.PushMouseMove(*std::exchange(m_mouse, std::nullopt));
        if (m_next != KeyBindId::NONE) Press(std::exchange(m_next, KeyBindId::NONE));
    } else if (!m_isTapping && input.touches().front().phase == engine::TouchPhase::began) {
        // A touch that begins while m_isTapping is false isn't one of Tap's.
        EndHelp();  // the player goes on by hand
        // This doesn't ask ground(), which is null while a widget covers the middle of the screen;
        // the map has to be told then, too.
        if (KeyGround* const map = object().GetInChildren<KeyGround>()) map->Leave();
    }
    Repeat();
    // Comes after the presses, since they can start or end the help and move the focus.
    TakeEscape();
    FollowMouse();
}

// Arrows and sliders go on as long as their keys are held.
void Keyboard::Repeat() {
    const engine::Input& input = engine::Application::instance().input();
    const KeyBindData& keys = KeyBindingSettingDatas::GetBindKey(m_held);
    // All keys of a combination must be down, so letting go of one ends the repetition. The test
    // for an empty list is needed because all_of is true for it, and an action without keys would
    // go on forever.
    if (keys.empty() || !std::ranges::all_of(keys, [&](engine::Key key) { return input.IsHeld(key); }))
        m_held = KeyBindId::NONE;
    else if (engine::Application::instance().time().sinceStart >= m_againAt)
        Press(m_held);
}

// ---- What keys do

void Keyboard::Press(KeyBindId action) {
    using enum KeyBindId;
    if (IsResting() || !engine::Pointers::Current().enabled) return;
    // Only the last action pressed during a tap is kept; an earlier one is overwritten.
    if (m_isTapping) return static_cast<void>(m_next = action);
    // This also clears m_isHelping, so each press ends the help, and ShowHelp has to build it up
    // again.
    HideKeys();
    const auto* const arrow = std::ranges::find(arrows, action, &std::pair<KeyBindId, IntVector2>::first);
    if (arrow != std::end(arrows) || action == DECREASE_SLIDER_VALUE || action == INCREASE_SLIDER_VALUE) {
        constexpr double first = 0.4, next = 0.1;  // seconds
        // Must run before m_held is set, since the comparison tells a repetition from a first
        // press. A key held from second 0 acts again at about 0.4, then 0.5, then 0.6.
        m_againAt = engine::Application::instance().time().sinceStart + (m_held == action ? next : first);
        m_held = action;
    }
    if (arrow != std::end(arrows)) return Move(arrow->second);
    // With the ground in reach, other actions drop a button chosen beside it. The return key still
    // needs that choice, and the help keeps it. In windows it stays, because TapNearest and
    // MoveSlider start from it.
    if (action != ENTER && action != SHOW_HELP && ground()) m_focus->Leave();
    // Relies on the numbers up to UNIT10 belonging to heroes; UNIT1 gives index 0. Further down
    // the order counts as well: an attack first tries to aim on the ground and then its button,
    // and a slider is moved only where no minus or plus button could be tapped.
    if (action <= UNIT10)
        ChooseHero(ToInt(action) - ToInt(UNIT1));
    else if (action == MOVE_TAB_RIGHT)
        ChooseNext();
    else if (action == ENTER)
        Confirm();
    else if (action == SHOW_HELP)
        ShowHelp();
    else if ((action == NORMAL_ATTACK && ground() && ground()->Aim()) || PressButton(action))
        return;
    else if (action == DECREASE_SLIDER_VALUE || action == INCREASE_SLIDER_VALUE)
        MoveSlider(action == INCREASE_SLIDER_VALUE ? 1 : -1);
}

bool Keyboard::PressButton(KeyBindId action) {
    // The first pass tries the buttons themselves in all rows, the second the menus, so no menu is
    // opened while the button can be tapped already. For SHOW_BOX_SHOP_POPUP that means
    // "BtnBoxShop" first, then "Btn_Shop", after which FollowMenu looks for "BtnBoxShop".
    for (const bool isInMenu : {false, true})
        for (const KeyButton& button : KeyButtons()) {
            const char* const name = isInMenu ? button.menu : button.name;
            // TapNearest stands last in the condition because it taps as soon as it finds
            // something.
            if (button.action != action || !name || !TapNearest(name)) continue;
            // The result is true once the menu is tapped, whether or not the button turns up in it
            // later.
            if (isInMenu) StartRoutine(FollowMenu(button.name));
            return true;
        }
    return false;
}

// Where rows have the same buttons, those beside the chosen widget count.
bool Keyboard::TapNearest(const char* name) {
    std::vector<TapTarget> targets = FindTapTargets();
    std::erase_if(targets, [name](const TapTarget& target) { return !IsCalled(*target.widget, name); });
    if (targets.empty()) return false;
    // Without a chosen widget the distance is measured from the point (0, 0) of the screen.
    const Vec2 here = m_focus->place().value_or(Vec2());
    const auto nearest = std::ranges::min_element(
        targets, {}, [here](const TapTarget& target) { return (target.area.center() - here).Length(); });
    Tap(nearest->area.center());
    return true;
}

// The slider in the row of the chosen widget is tapped beside its thumb.
void Keyboard::MoveSlider(float direction) {
    // The row is the parent of the chosen widget, so the slider may be the widget itself or lie
    // beside it, as with a minus or plus button.
    const engine::Object* const row = m_focus->widget() ? m_focus->widget()->parent() : nullptr;
    const auto* const slider = row ? row->GetInChildren<engine::Slider>() : nullptr;
    if (!slider) return;
    const engine::Rect area = AreaOnScreen(slider->object());
    // A slider with 5 steps has 4 moves from end to end. One with 101 would need 100, and is
    // limited to 10, so that each press moves it by a tenth; one without steps is treated
    // likewise.
    const int steps = slider->steps() > 1 ? std::min(slider->steps() - 1, 10) : 10;  // from end to end
    // At value 0.5 with 4 moves, a press to the right gives 0.75; in an area from x = 100 with a
    // width of 200 the tap goes to 250. The limits keep the tap inside the area at both ends.
    const float place = std::clamp(slider->value() + direction / static_cast<float>(steps), 0.01f, 0.99f);
    Tap(Vec2{area.x + area.width * place, area.center().y});
}

// Taps the button in the menu that opens.
engine::Routine Keyboard::FollowMenu(const char* name) {
    // When the button hasn't appeared after this many frames, the routine ends without a tap. The
    // pointer in name is kept from frame to frame, so it must point to text that lasts, as the
    // table's does.
    constexpr int patience = 30;  // frames
    for (int i = 0; i < patience; ++i) {
        co_await engine::NextFrame();
        // The tap on the menu has to end first, since Tap would drop a second one while TapNearest
        // still reported success.
        if (!m_isTapping && TapNearest(name)) co_return;
    }
}

void Keyboard::Move(IntVector2 direction) {
    // A widget already chosen keeps the arrows even over a ground; otherwise the ground comes
    // first, and the focus gets them only where there is none.
    KeyGround* const map = m_focus->place() ? nullptr : ground();
    if (map)
        map->Move(direction);
    else
        m_focus->Move(direction);
}

// Without a choice of the player's, the window's main button is pressed, or what waits for a tap anywhere.
// What costs goods has to be chosen first, or is asked for in a question; money is never spent unchosen.
void Keyboard::Confirm() {
    KeyGround* const map = ground();
    if (const auto place = m_focus->place()) {
        // The next press goes on with the battle or the story again, and doesn't turn a switch back.
        const bool isInWindow = m_focus->widget()->GetInParents<ZorvikUIModalPopup>() != nullptr;
        // The place and the window have been read by now, as Leave empties the focus on which both
        // depend.
        if (map || (runningScript.isRunning && !isInWindow)) m_focus->Leave();
        return Tap(place);
    }
    // The rows for ENTER go before the ground and before the general search, so a button named
    // there is pressed even if others look like main buttons.
    if (PressButton(KeyBindId::ENTER)) return;
    if (map) return Tap(map->Confirm());
    const Vec2 screen = engine::Graphics::Current().size();
    std::vector<Vec2> mains, covers;
    for (const TapTarget& target : FindTapTargets()) {
        const auto* const button = target.widget->Get<engine::Button>();
        const engine::Object* const price = target.widget->Find("Icon");
        const bool isForMoney = target.widget->name() == "Buy";
        // A main button is known by the sprite of its normal state. One that is disabled, is
        // called "Buy" or shows an active "Icon" isn't counted, so it doesn't compete with a free
        // one either.
        const bool isMain =
            button && button->IsEnabled() && button->sprite(engine::Button::State::normal) == "main_n";
        if (isMain && !isForMoney && !(price && price->IsActive())) mains.push_back(target.area.center());
        // A CloseCollider over the whole screen isn't pressed by this search; the table names
        // those that the return key may tap.
        const bool isVeil = target.widget->name() == "CloseCollider";
        if (!isVeil && target.area.width >= screen.x && target.area.height >= screen.y)
            covers.push_back(target.area.center());
    }
    // Two main buttons leave the choice to the player, and nothing is tapped, not even a cover.
    // Covers count only when no main button was found.
    if (mains.size() == 1)
        Tap(mains.front());
    else if (mains.empty() && !covers.empty())
        Tap(covers.front());
}

// In lists the heroes are counted as they are read.
void Keyboard::ChooseHero(int index) {
    if (KeyGround* const map = ground()) return Tap(map->ChooseHero(index));
    std::vector<TapTarget> heroes = FindTapTargets();
    std::erase_if(heroes,
                  [](const TapTarget& target) { return !target.widget->name().starts_with("HeroListItem"); });
    // The greatest y, the top row, comes first, and x decides within a row. Rounding keeps a row
    // together: heroes at y = 399.8 and 400.2 both count as 400.
    std::ranges::sort(heroes, {}, [](const TapTarget& hero) {
        return std::pair(-std::round(hero.area.y), std::round(hero.area.x));
    });
    // The index starts at 0; one beyond the end of the list does nothing.
    if (index < std::ssize(heroes)) Tap(heroes[static_cast<std::size_t>(index)].area.center());
}

// The next hero or target on the map, the next tab of a window, or the next page.
void Keyboard::ChooseNext() {
    if (KeyGround* const map = ground()) return Tap(map->ChooseNext());
    const std::vector<TapTarget> targets = FindTapTargets();
    ZorvikTabButtons* strip = nullptr;
    float height = 0;
    for (const TapTarget& target : targets) {
        auto* const tabs = target.widget->GetInParents<ZorvikTabButtons>();
        // Of several strips the one with the highest tab on the screen wins; at equal height the
        // first one found stays.
        if (!tabs || (strip && target.area.y <= height)) continue;
        strip = tabs;
        height = target.area.y;
    }
    if (!strip) return static_cast<void>(PressButton(KeyBindId::MOVE_TAB_RIGHT));
    const auto& tabs = strip->buttons();
    const auto selected = std::ranges::find_if(
        tabs, [strip](const engine::Ref<ZorvikButton>& tab) { return tab == strip->selected(); });
    const auto before = static_cast<std::size_t>(selected - tabs.begin());
    // Starts behind the selected tab and wraps around: with 4 tabs and the last one selected,
    // index 3, the first try is (3 + 1) % 4 = 0. Tabs that can't be tapped now are passed over,
    // and the loop ends before it gets back to the selected one.
    for (std::size_t i = 1; i < tabs.size(); ++i) {
        const ZorvikButton* const tab = tabs[(before + i) % tabs.size()];
        const auto next = std::ranges::find_if(
            targets, [tab](const TapTarget& target) { return tab && target.widget == &tab->object(); });
        if (next != targets.end()) return Tap(next->area.center());
    }
}

// A finger's tap. The mouse is where it was afterwards.
void Keyboard::Tap(std::optional<Vec2> place) {
    engine::Input& input = engine::Application::instance().input();
    // No place means that there is nothing to tap, so callers can pass on the ground's answer as
    // it is. A touch that is still there, a real finger's included, makes the tap void.
    if (!place || !input.touches().empty()) return;
    constexpr std::int64_t finger = -2;  // no other has this number
    if (input.hasMouse()) m_mouse = input.pointer();
    input.PushTouch(finger, engine::TouchPhase::began, *place);
    input.PushTouch(finger, engine::TouchPhase::ended, *place);
    // Marks the touch as the keyboard's own; OnUpdate would otherwise take its beginning for the
    // player's hand and end the help.
    m_isTapping = true;
}

// ---- The keys of buttons

// Without a help of its own, a screen shows which keys it knows. Over a ground the arrows lead from button to
// button then, since some have no key.
void Keyboard::ShowHelp() {
    if (PressButton(KeyBindId::SHOW_HELP)) return;
    for (const TapTarget& target : FindTapTargets()) ShowKey(*target.widget);
    KeyGround* const map = ground();
    // Set after the tips are made. Where there is neither a ground nor a tip, nothing is shown,
    // and the escape key keeps its usual work.
    m_isHelping = map || !m_tips.empty();
    if (!map) return;
    map->ShowKeys(true);
    if (!m_focus->place()) m_focus->Move({});
}

// Serves both a touch by hand and the escape key, so it clears the help and the chosen widget
// together, whichever of them was there.
void Keyboard::EndHelp() {
    HideKeys();
    m_focus->Leave();
}

// The escape key ends the help, and leads from the buttons beside a ground back to it.
void Keyboard::TakeEscape() {
    BackButtonManager* const back = BackButtonManager::instance();
    const bool takes = m_isHelping || (m_focus->place() && ground());
    // The listener is added or removed only when the answer changes, not in each frame. Without a
    // manager the new answer isn't stored, so a later frame tries again.
    if (!back || std::exchange(m_takesEscape, takes) == takes) return;
    const BackButtonManager::Listener end{this, &Keyboard::EndHelp};
    takes ? back->AddBackButtonListener(end) : back->RemoveBackButtonListener(end);
}

void Keyboard::FollowMouse() {
    const bool hasMouse = engine::Application::instance().input().hasMouse();
    const engine::Object* const button = hasMouse ? engine::Pointers::Current().hovered.get() : nullptr;
    const std::int64_t now = button ? button->id() : 0;
    // Tips are made anew only when something else is under the mouse; 0 stands for nothing. A tip
    // hidden by a key press doesn't come back while the mouse rests on the same button.
    if (std::exchange(m_hovered, now) == now) return;
    HideKeys();
    if (button) ShowKey(*button);
}

void Keyboard::ShowKey(const engine::Object& button) {
    const auto all = KeyButtons();
    const auto row = std::ranges::find_if(all, [&](const KeyButton& each) {
        return IsCalled(button, each.name) || (each.menu && IsCalled(button, each.menu));
    });
    if (row == all.end() || KeyBindingSettingDatas::GetBindKey(row->action).empty()) return;
    engine::Object* const tip = Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/UI/KeyTip"));
    const auto* const text = Util::GetSpecificComponent<engine::Label>(tip, "Label");
    auto* const back = Util::GetSpecificComponent<engine::Widget>(tip);
    if (!text || !back) return;
    m_tips.emplace_back(tip);
    Util::SetUILabel(&text->object(),
                     {"{0}", KeyCodeUtil::ToName(KeyBindingSettingDatas::GetBindKey(row->action))});
    // The text has to be set before its width is read. The tip is never narrower than it is high:
    // at a height of 40, a text 12 wide gives 40 and one 60 wide gives 80.
    back->SetWidth(std::max(text->width() + 20, back->height()));
    const engine::Rect area = AreaOnRoot(button), screen = object().Get<engine::UIRoot>()->View();
    const Vec2 half = back->Bounds().size() / 2;
    // The tip sits at the button's upper left corner, moved inwards at the left, right and top
    // edges. In a view from -960 to 960, a tip 80 wide for a button at x = -950 goes to -920.
    tip->SetLocalPosition(Vec2{std::clamp(area.x, screen.x + half.x, screen.x + screen.width - half.x),
                               std::min(area.y + area.height, screen.y + screen.height - half.y)});
}

void Keyboard::HideKeys() {
    // A tip may be gone already, so each is checked.
    for (const auto& tip : std::exchange(m_tips, {}))
        if (tip) tip->Destroy();
    // The ground is told only if a help was on. It is looked up without ground(), so that it hides
    // its keys even when a window has covered it meanwhile.
    if (!std::exchange(m_isHelping, false)) return;
    if (KeyGround* const map = object().GetInChildren<KeyGround>()) map->ShowKeys(false);
}
