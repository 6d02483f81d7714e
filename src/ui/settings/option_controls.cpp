/*
 * Connects the controls of the settings with the stored options by means of tables. A control
 * looks up its m_option in notices, switches, volumes or choices, and the row it finds says which
 * members of UserOptions to read and write and what else a change sets off. UpdateUI carries the
 * stored value to the widgets, while the handlers carry the player's input back and then call
 * TellScreen. That makes the enclosing PanelSetting update the controls of its current tab, so an
 * input that was refused is also replaced by the stored value.
 */
#include "ui/settings/option_controls.h"

#include <cmath>

#include "core/client_const.h"
#include "core/looks/sounds_lib.h"
#include "engine/device/device.h"
#include "engine/widgets/progress_bar.h"
#include "player/contests/user_competition_stats.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "pvp/voice/voice_chat_controller.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/settings/panel_setting.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/toggle_button_ui.h"
#include "world/map/periodic.h"

COMPONENT(OptionSwitch)
COMPONENT(OptionVolume)
COMPONENT(OptionChoice)

using Options = UserOptions;

static Options& Stored() { return Options::instance(); }

// Returns the first row with this name, or null. The pointer leads into the table itself, which
// lets OptionSwitch::Set compare it with the table's start. Callers have to name T, since it can't
// be deduced when an array is passed as a span.
template <class T>
static const T* FindNamed(std::span<const T> rows, std::string_view name) {
    const auto row = std::ranges::find(rows, name, &T::name);
    return row == rows.end() ? nullptr : &*row;
}

void OptionControl::Describe(engine::ComponentClass& type) { type.Field("option", &OptionControl::m_option); }

void OptionControl::UpdateAll(const engine::Object& screen) {
    for (OptionControl* const control : screen.GetAllInChildren<OptionControl>(true)) control->UpdateUI();
}

// Goes up to the PanelSetting, whose UpdateUI leads back to UpdateAll for the tab in front.
// Without such a parent nothing is redrawn, not even this control.
void OptionControl::TellScreen() const {
    if (auto* const panel = object().GetInParents<PanelSetting>()) panel->UpdateUI();
}

// ---- Switches

namespace {

// A warning about a switch, shown when the player makes that choice.
struct Warning {
    bool isOn;  // the state of the switch that needs the warning
    const char *title, *text;
};
constexpr Warning noCriticalDialog{
    true, "회심 대사 생략 켜짐",
    "회심 대사 생략 기능을 켜게 되면,\n회심 공격 시 대사 연출이 나오지 않습니다."};
// Here isOn is false, so this warning appears when the switch is turned off, unlike the other
// three.
constexpr Warning slowCriticals{false, "회심 배속 적용 꺼짐",
                                "회심 배속 적용 기능을 끄게 되면,\n회심 공격이 정상 속도로 연출 됩니다.\n"
                                "(빠른 배속이 적용되지 않습니다.)"};
constexpr Warning noPincers{
    true, "협공 동작 생략 켜짐",
    "협공 동작 생략 기능을 켜게 되면, 쾌속 시\n협공을 하지 않는 것처럼 보일 수 있습니다."};
constexpr Warning noSupport{
    true, "지원 동작 생략 켜짐",
    "지원 동작 생략 기능을 켜게 되면, 쾌속 시\n지원을 하지 않는 것처럼 보일 수 있습니다."};

// A row of the switch tables. It holds pointers to members instead of values, so the tables can be
// constexpr and the current options are looked up at each use.
struct Switch {
    std::string_view name;
    // Some options are a Preference<bool>, others a plain bool. IsOn and Set visit the variant, so
    // their callers needn't know which.
    std::variant<Preference<bool> Options::*, bool Options::*> option;
    const Warning* warning = nullptr;
    // Runs after the value is stored, whether it was turned on or off. It gets no argument, so a
    // function that depends on the new state has to read it from the options. Rows in notices
    // can't use this or a warning, since OptionSwitch::Set looks at them only for rows in
    // switches.
    void (*afterwards)() = nullptr;
    bool Options::*isThere = nullptr;  // the option that makes the switch available; null: always

    bool IsOn() const {
        // The return type is spelled out because std::visit needs the same one for both
        // alternatives; without it, one of them would return a Preference<bool>.
        return std::visit([](auto member) -> bool { return Stored().*member; }, option);
    }
    void Set(bool isOn) const {
        std::visit([isOn](auto member) { Stored().*member = isOn; }, option);
    }
};

void ShowMiniMapButton() {
    // Without a UIComponents there is no button to update, and the change is only stored.
    if (UIComponents::hasInstance())
        UIComponents::instance().UpdateButtonStatesByCFStatus(ControlStatus::IDLE);
}
void StartVipHarvest() { Periodic::instance().StartVipHarvest(); }

// The names are what the controls give as their option, so both have to be changed together. A
// name should stand in only one of the two tables: notices is searched first and would hide a row
// here.
constexpr Switch switches[] = {
    {"quickSlot", &Options::quickSlot},
    {"panelSimple", &Options::panelSimple},
    {"showTargetHP", &Options::showTargetHP},
    {"chatOneLine", &Options::chatOneLine, nullptr, nullptr, &Options::chatEnabled},
    {"vibration", &Options::vibration},
    {"showMiniMap", &Options::showMiniMap, nullptr, ShowMiniMapButton},
    {"selectUnitAuto", &Options::selectUnitAuto},
    {"showBuffIcon", &Options::showBuffIcon},
    {"vipAutoHarvest", &Options::vipAutoHarvest, nullptr, StartVipHarvest},
    {"unitMoveWait", &Options::unitMoveWait},
    {"hideOtherHeroTreasure", &Options::hideOtherHeroTreasure},
    {"skipCriticalDialog", &Options::skipCriticalDialog, &noCriticalDialog},
    {"applyCriticalSpeed", &Options::applyCriticalSpeed, &slowCriticals},
    {"skipPincerAtk", &Options::skipPincerAtk, &noPincers},
    {"skipSupportAtk", &Options::skipSupportAtk, &noSupport},
    {"useOSFont", &Options::useOSFont},

    {"debugSetting", &Options::debugSetting},
    {"hudFPS", &Options::hudFPS},
    {"debugLogin", &Options::debugLogin},
    {"debugGuildWarSound", &Options::debugGuildWarSound},
    {"debugGuildWarEffect", &Options::debugGuildWarEffect},
    {"debugGuildWarFont", &Options::debugGuildWarFont},
    {"debugGuildWarEffectParticle", &Options::debugGuildWarEffectParticle},
};

// All notices are off while the first of these switches is.
constexpr Switch notices[] = {
    {"allNoti", &Options::allNoti},
    {"townFallenNoti", &Options::townFallenNoti},
    {"taxMaxNoti", &Options::taxMaxNoti},
    {"freeTreasureBoxNoti", &Options::freeTreasureBoxNoti},
    {"battlefieldPlunderedNoti", &Options::battlefieldPlunderedNoti},
    {"raidawakenSummonNoti", &Options::raidawakenSummonNoti, nullptr, nullptr, &Options::raidEnable},
    {"raidawakenSuccessNoti", &Options::raidawakenSuccessNoti, nullptr, nullptr, &Options::raidEnable},
    {"raidawakenFailedNoti", &Options::raidawakenFailedNoti, nullptr, nullptr, &Options::raidEnable},
    {"instanceExpeditionNoti", &Options::instanceExpeditionNoti},
    {"worldBossContributionNoti", &Options::worldBossContributionNoti},
    {"worldBossInstanceNoti", &Options::worldBossInstanceNoti},
    {"worldBossRewardBeginNoti", &Options::worldBossRewardBeginNoti},
    {"worldBossRewardEndNoti", &Options::worldBossRewardEndNoti},
};

}  // namespace

void OptionSwitch::OnCreated() {
    if (auto* const toggle = object().GetInChildren<ToggleButtonUI>(true))
        toggle->OnClickHandler = {this, &OptionSwitch::Set};
}

void OptionSwitch::UpdateUI() {
    const Switch* const notice = FindNamed<Switch>(notices, m_option);
    const Switch* const row = notice ? notice : FindNamed<Switch>(switches, m_option);
    if (!row) return;
    // Hides the whole control while the option it depends on is off, such as chatOneLine while
    // chatEnabled is false.
    object().SetActive(!row->isThere || Stored().*row->isThere);
    // A notice looks off while allNoti is off, but keeps its own value: townFallenNoti stored as
    // true shows off, and on again as soon as allNoti is turned on.
    if (auto* const toggle = object().GetInChildren<ToggleButtonUI>(true))
        toggle->SetIsOn(row->IsOn() && (!notice || Stored().allNoti));
}

void OptionSwitch::Set(bool isOn) {
    if (const Switch* const notice = FindNamed<Switch>(notices, m_option)) {
        // The second condition holds for the first row, allNoti. It must stay changeable while
        // notices are off, or they could never be turned on again. The other notices ignore a tap
        // then.
        if (Stored().allNoti || notice == notices) {
            notice->Set(isOn);
            // Only marks the change; the panel passes on the notice settings once when it closes,
            // however many switches were tapped.
            if (auto* const panel = object().GetInParents<PanelSetting>()) panel->notiOptionChanged = true;
        }
    } else if (const Switch* const row = FindNamed<Switch>(switches, m_option)) {
        row->Set(isOn);
        if (row->afterwards) row->afterwards();
        if (row->warning && row->warning->isOn == isOn)
            PanelPopup1BtnConfirm::ShowPopup(row->warning->title, row->warning->text);
    }
    // Also needed when nothing was stored, to put the toggle back, and after a change of allNoti,
    // which alters how the other notices look.
    TellScreen();
}

// ---- Volumes

struct Volume {
    std::string_view name;
    Preference<bool> Options::*isOn;
    Preference<float> Options::*volume;
    // Gives the sample for Slide to play; null if the row has none, as for music. It is a
    // function, so the clip is fetched only when it is needed.
    engine::AudioClipPtr (*test)() = nullptr;
    bool isVoiceChat = false;

    // Stores the loudness and the on state together, so they agree: 0 means off, anything above
    // means on. Muting overwrites the loudness: after 0.8 and a mute, 0 is stored, and the switch
    // brings back the 0.5 of SetOn, not 0.8.
    void Set(float loudness) const {
        Stored().*volume = loudness;
        Stored().*isOn = loudness > 0;
        // Raised last, so that listeners which read the options find both new values.
        if (isVoiceChat) VoiceChatController::instance().onOptionChangeCallback.Raise();
    }
};

static constexpr Volume volumes[] = {
    {"music", &Options::bgm, &Options::bgmVolume},
    {"effect", &Options::soundEffect, &Options::seVolume, [] { return SoundsLib::m_audioclip_unitLvGet(); }},
    {"voice", &Options::voice, &Options::voiceVolume,
     [] {
         constexpr int speaker = ClientConst::GM_UNIT_ID;
         return SoundsLib::GetUnitVoice(speaker, 0);
     }},
    {"speaking", &Options::voiceChatSpeaking, &Options::voiceChatSpeakingVolume, nullptr, true},
    {"listening", &Options::voiceChatListening, &Options::voiceChatListeningVolume, nullptr, true},
};

const Volume* OptionVolume::Find() const { return FindNamed<Volume>(volumes, m_option); }

void OptionVolume::OnCreated() {
    if (auto* const slider = object().GetInChildren<engine::Slider>(true))
        slider->changed.Add({this, &OptionVolume::Slide});
    if (auto* const toggle = object().GetInChildren<ToggleButtonUI>(true))
        toggle->OnClickHandler = {this, &OptionVolume::SetOn};
}

void OptionVolume::UpdateUI() {
    const Volume* const row = Find();
    if (!row) return;
    const bool isOn = Stored().*row->isOn;
    // A muted volume shows as 0. Slide works out the same value to recognise this call, so both
    // have to change together.
    if (auto* const slider = object().GetInChildren<engine::Slider>(true))
        slider->SetValue(isOn ? Stored().*row->volume : 0.f);
    if (auto* const toggle = object().GetInChildren<ToggleButtonUI>(true)) toggle->SetIsOn(isOn);
}

void OptionVolume::SetOn(bool isOn) {
    constexpr float half = 0.5f;
    if (const Volume* const row = Find()) row->Set(isOn ? half : 0);
    TellScreen();
}

// Takes no argument and reads the value from the current ProgressBar, so it is meant to be called
// only as the slider's change handler.
void OptionVolume::Slide() {
    const Volume* const row = Find();
    const float value = engine::ProgressBar::current()->value();
    // The value before the change, as UpdateUI shows it. If it differed from what UpdateUI sets, a
    // mere redraw would be stored as the player's choice.
    const float stored = !row || !(Stored().*row->isOn) ? 0 : Stored().*row->volume;
    if (!row || value == stored) return;  // UpdateUI has moved the slider, not the player
    constexpr float audible = 0.01f;
    // Compares the clip as well, so a source that has gone on to play something else doesn't count
    // as a running sample.
    const bool isTesting = m_test && m_test->clip == m_testClip && m_test->IsPlaying();
    row->Set(value);
    // Keeps samples from piling up during a drag: one starts only if the last has ended and the
    // step is big enough. From 0.5 to 0.505 is stored silently, from 0.5 to 0.6 plays a sample.
    if (row->test && !isTesting && std::abs(value - stored) > audible) {
        m_testClip = row->test();
        m_test = row->name == "voice" ? engine::SoundManager::PlayVoice(m_testClip)
                                      : engine::SoundManager::PlaySE(m_testClip);
    }
    TellScreen();
}

// ---- Choices

namespace {

template <class T>
int NumberOf(const Preference<T>& option) {
    // Converts to T first and then to int, so that it works for enums as well as numbers.
    return static_cast<int>(static_cast<T>(option));
}
template <class T>
void Choose(Preference<T>& option, int number) {
    // There is no range check here; the number has to be a valid index into the texts of the
    // choice.
    option = static_cast<T>(number);
}
// The option is a template argument, so that each use is a plain function whose address fits into
// the table of choices.
template <auto option>
int ChosenOf() {
    return NumberOf(Stored().*option);
}
template <auto option>
void ChooseFor(int number) {
    Choose(Stored().*option, number);
}
template <auto option>
void ChooseChannel(int number) {
    ChooseFor<option>(number);
    // Raised after the channel is stored, so that listeners which read the option find the new
    // one.
    VoiceChatController::instance().onChangeChannelCallback.Raise();
}

// In these lists the position of a text is the number that is stored: 1 stands for 60fps.
// Reordering them would change what players have already chosen.
constexpr const char* frameRates[] = {"끄기", "60fps", "30fps"};
constexpr const char* unitColors[] = {"Type 1", "Type 2"};
// Goes by the same index as unitColors, so it needs an entry for each of its texts.
constexpr engine::Color colorsOfUnits[] = {{0.88f, 0.6f, 1}, {1, 1, 0}};
constexpr const char* openRanges[] = {"전체 공개", "연합원 공개", "비공개"};
constexpr const char* dialogSpeeds[] = {"표준", "한번에"};

LocalizedText DescribeFrameRate(int chosen) {
    static constexpr const char* ofDesktops[] = {"좋은 성은을 보여주지만, 그래픽 사용량이 높아집니다.",
                                                 "준수한 성능을 보여주지만, 그래픽 사용량도 준수합니다.",
                                                 "낮은 성능을 보여주지만, 그래픽 사용량이 낮습니다."};
    static constexpr const char* ofPhones[] = {"좋은 성능올 보여주지만, 배터리 소모와 발열량이 높아집니다.",
                                               "준수한 성능을 보여주지만, 배터리 소모와 발열량이 준수합니다.",
                                               "낮은 성능을 보여주지만, 배터리 소모와 발열량이 낮습니다."};
    // Both lists need a text for each of the frameRates, in that order. The index isn't checked
    // here; OptionChoice::UpdateUI has done so before it calls.
    return (engine::IsDesktop() ? ofDesktops : ofPhones)[chosen];
}

// The replays of the best players are always public.
bool AreReplaysPublic() { return Mine().competitionStats->isPublicTier(); }

}  // namespace

// A row of the choices. The number that chosen returns and choose takes is an index into texts.
struct Choice {
    std::string_view name;
    std::span<const char* const> texts;
    int (*chosen)();
    void (*choose)(int);
    bool isRound = true;  // the first text follows the last
    LocalizedText (*describe)(int) = nullptr;
    bool (*isFixed)() = nullptr;  // while true, only the first text can be chosen
    std::span<const engine::Color> colors = {};
};

static constexpr Choice choices[] = {
    {"vsync", frameRates, ChosenOf<&Options::vsync>, ChooseFor<&Options::vsync>, false, DescribeFrameRate},
    {"unitMtrlType", unitColors, ChosenOf<&Options::unitMtrlType>, ChooseFor<&Options::unitMtrlType>, true,
     nullptr, nullptr, colorsOfUnits},
    {"dialogAuto", dialogSpeeds, ChosenOf<&Options::dialogAuto>, ChooseFor<&Options::dialogAuto>},
    {"replayOpenRange", openRanges, ChosenOf<&Options::replayOpenRange>, ChooseFor<&Options::replayOpenRange>,
     true, nullptr, AreReplaysPublic},
    {"voiceChatCompetitionChannel", ClientConst::VoiceChatCompetitionChannelUIName,
     ChosenOf<&Options::voiceChatCompetitionChannel>, ChooseChannel<&Options::voiceChatCompetitionChannel>},
    {"voiceChatGuildWarChannel", ClientConst::VoiceChatGuildWarChannelUIName,
     ChosenOf<&Options::voiceChatGuildWarChannel>, ChooseChannel<&Options::voiceChatGuildWarChannel>},
};

void OptionChoice::Describe(engine::ComponentClass& type) {
    // Adds the option field, without which the control couldn't find its row.
    OptionControl::Describe(type);
    type.Operation("Previous", &OptionChoice::Previous);
    type.Operation("Next", &OptionChoice::Next);
}

const Choice* OptionChoice::Find() const { return FindNamed<Choice>(choices, m_option); }

void OptionChoice::OnCreated() {
    if (auto* const slider = object().GetInChildren<engine::Slider>(true))
        slider->changed.Add({this, &OptionChoice::Slide});
}

void OptionChoice::UpdateUI() {
    const Choice* const row = Find();
    if (!row) return;
    const int last = static_cast<int>(row->texts.size()) - 1;
    const bool isFixed = row->isFixed && row->isFixed();
    // A fixed choice shows its first text whatever is stored. The stored number isn't touched, so
    // it shows again once the choice is no longer fixed.
    const int chosen = isFixed ? 0 : row->chosen();
    // A stored number that has no text leaves the control as it is, instead of reading past the
    // end of the lists.
    if (chosen < 0 || chosen > last) return;
    Util::SetUILabel(object().Find("Value"), row->texts[static_cast<std::size_t>(chosen)]);
    if (!row->colors.empty())
        Util::SetLabelColor(object().Find("Value"), row->colors[static_cast<std::size_t>(chosen)]);
    if (row->describe) Util::SetUILabel(object().Find("Description"), row->describe(chosen));
    // With a single text both arrows are hidden, even for a round choice. The frame rate isn't
    // round: at 0 only Right shows, at 1 both, at 2 only Left.
    const bool goesRound = row->isRound && last > 0;
    Util::SetObjectVisible(object().Find("Left"), goesRound || chosen > 0);
    Util::SetObjectVisible(object().Find("Right"), goesRound || chosen < last);
    // The arrows of a fixed choice can stay visible, but they don't react.
    Util::SetButtonEnable(object().Find("Left"), !isFixed);
    Util::SetButtonEnable(object().Find("Right"), !isFixed);
    // For replayOpenRange, 0 is open to everyone, so the lock shows for the two narrower ranges.
    Util::SetObjectVisible(object().Find("Lock"), chosen > 0);
    // Spreads the texts evenly from 0 to 1: three of them stand at 0, 0.5 and 1. Slide does the
    // reverse.
    if (auto* const slider = object().GetInChildren<engine::Slider>(true))
        slider->SetValue(static_cast<float>(chosen) / static_cast<float>(last));
}

void OptionChoice::Step(int by) {
    const Choice* const row = Find();
    if (!row || (row->isFixed && row->isFixed())) return;
    const int count = static_cast<int>(row->texts.size());
    const int next = row->chosen() + by;
    // Adding count keeps the sum from going negative, since % would keep the sign. With three
    // texts, a step back from 0 gives (-1 + 3) % 3 = 2, and a step on from 2 gives (3 + 3) % 3 =
    // 0.
    if (row->isRound)
        row->choose((next + count) % count);
    else if (next >= 0 && next < count)
        row->choose(next);
    TellScreen();
}

void OptionChoice::Slide() {
    const Choice* const row = Find();
    if (!row) return;
    const auto last = static_cast<float>(row->texts.size() - 1);
    // Rounds to the nearest text: with three texts, 0.6 * 2 = 1.2 becomes 1, and the update that
    // follows moves the slider to 0.5.
    const int chosen = static_cast<int>(std::nearbyint(engine::ProgressBar::current()->value() * last));
    // Small movements around the same text store nothing and don't run what choose sets off.
    if (chosen != row->chosen()) row->choose(chosen);
    TellScreen();
}
