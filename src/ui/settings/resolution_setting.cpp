/*
 * Works out which picture sizes the player may choose, stores the choice and applies it to the
 * screen. GetMetaData filters the sizes the device offers, and its result feeds the list, the
 * default for a window and Apply(). The choice lives in two stored preferences, a flag for full
 * screen and a text such as "1280 x 720". Both controls change screen and preferences first and
 * ask afterwards, inside a routine that holds a Trial. The Trial must be made before the change,
 * because it remembers what to go back to.
 */
#include "ui/settings/resolution_setting.h"

#include <charconv>

#include "core/build.h"
#include "core/scene_util.h"
#include "engine/application.h"
#include "engine/device/device.h"
#include "engine/device/preferences.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/widget.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/toggle_button_ui.h"

namespace Game::Setting {

COMPONENT(UIResolutionSetting)

namespace {

constexpr const char *fullScreenKey = "fullscreen", *resolutionKey = "resolution";

engine::Graphics& Graphics() { return engine::Graphics::Current(); }

Resolution ScreenNow() { return {Graphics().width(), Graphics().height()}; }

// Ignores spaces at both ends, then wants the whole rest to be one number: " 720" gives 720, while
// "720p", an empty text and a number too large for int give nothing.
std::optional<int> ReadNumber(std::string_view text) {
    const std::size_t first = text.find_first_not_of(' ');
    if (first == std::string_view::npos) return std::nullopt;
    text = text.substr(first, text.find_last_not_of(' ') + 1 - first);
    int number = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    // from_chars stops quietly at the first character that isn't a digit, so the end position has
    // to be checked as well as the error.
    if (result.ec != std::errc() || result.ptr != text.data() + text.size()) return std::nullopt;
    return number;
}

}  // namespace

std::string ResolutionHelper::ToSimpleString(Resolution resolution) {
    return Format("{0} x {1}", resolution.width, resolution.height);
}

// Splits at the first 'x': "1280 x 720" becomes "1280 " and " 720", whose spaces ReadNumber drops.
// Either half failing makes the whole text invalid.
std::optional<Resolution> ResolutionHelper::TryParseResolution(std::string_view text) {
    const std::size_t cross = text.find('x');
    if (cross == std::string_view::npos) return std::nullopt;
    const auto width = ReadNumber(text.substr(0, cross)), height = ReadNumber(text.substr(cross + 1));
    if (!width || !height) return std::nullopt;
    return Resolution{*width, *height};
}

ResolutionMetaData GetMetaData(EnumData::PlatformType platform, const std::vector<Resolution>& offered,
                               Resolution current) {
    // Without a choice the offered sizes are passed on unfiltered, and canChoose keeps the button
    // and Apply() from using them.
    if (platform != EnumData::PlatformType::Standalone) return {offered, current, false};
    constexpr Resolution usual{1280, 720};
    constexpr Resolution candidates[] = {{1024, 768},  {1280, 720},  {1280, 800}, {1280, 960},
                                         {1280, 1024}, {1360, 765},  {1600, 900}, {1600, 1200},
                                         {1680, 1050}, {1920, 1080}, {1920, 1200}};
    ResolutionMetaData meta;
    meta.canChoose = true;
    // Walking through the candidates instead of the offered sizes keeps this table's order and
    // lists a size once, even if the device offers it several times.
    std::ranges::copy_if(candidates, std::back_inserter(meta.supportedResolutions),
                         [&](Resolution candidate) { return std::ranges::count(offered, candidate) > 0; });
    auto& supported = meta.supportedResolutions;
    // The list must not stay empty, since front() is read next. If the device offers 1024 x 768
    // and 1920 x 1080 but not 1280 x 720, the default is 1024 x 768.
    if (supported.empty()) supported.push_back(current);
    meta.defaultResolution = std::ranges::count(supported, usual) > 0 ? usual : supported.front();
    return meta;
}

ResolutionMetaData ResolutionSetting::meta() {
    std::vector<Resolution> offered;
    for (const engine::Vec2 size : Graphics().ScreenSizes())
        offered.push_back({static_cast<int>(size.x), static_cast<int>(size.y)});
    // A desktop counts as Standalone here whatever GetPlatformType() returns.
    const auto platform = engine::IsDesktop() ? EnumData::PlatformType::Standalone : Util::GetPlatformType();
    return GetMetaData(platform, offered, ScreenNow());
}

bool ResolutionSetting::fullscreen() {
    // Reads the preference, not the screen, so Set() has to store the flag before the controls are
    // updated.
    return engine::Stored().GetBool(fullScreenKey, Graphics().isFullScreen());
}
std::string ResolutionSetting::curResolution() {
    return engine::Stored().GetText(resolutionKey, ResolutionHelper::ToSimpleString(ScreenNow()));
}

bool ResolutionSetting::Apply() {
    const auto chosen = ResolutionHelper::TryParseResolution(engine::Stored().GetText(resolutionKey));
    const ResolutionMetaData offered = meta();
    // Full screen is enough to go on without a readable size; the default size is used then.
    if (!offered.canChoose || (!chosen && !fullscreen())) return false;
    // A stored size that this screen doesn't offer, for instance after a change of monitor, gives
    // way to the default.
    const bool isOffered = chosen && std::ranges::count(offered.supportedResolutions, *chosen) > 0;
    const Resolution size = isOffered ? *chosen : offered.defaultResolution;
    Graphics().SetResolution(size.width, size.height, fullscreen());
    return true;
}

// ---- The controls

void UIResolutionSetting::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickResolution", &UIResolutionSetting::OnClickResolution);
}

void UIResolutionSetting::OnStarted() {
    const ResolutionMetaData meta = ResolutionSetting::meta();
    FillList(meta);
    Util::SetButtonEnable(object().Find("Size"), meta.canChoose);
    if (auto* const toggle = object().GetInChildren<ToggleButtonUI>(true))
        toggle->OnClickHandler = {this, [this](bool) { OnClickFullScreen(); }};
    UpdateUI();
}

void UIResolutionSetting::UpdateUI() const {
    if (auto* const toggle = object().GetInChildren<ToggleButtonUI>(true))
        toggle->SetIsOn(ResolutionSetting::fullscreen());
    Util::SetUILabel(object().Find("Size/Label"), {"{0}", ResolutionSetting::curResolution()});
}

void UIResolutionSetting::FillList(const ResolutionMetaData& meta) {
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!grid || grid->childCount() == 0) return;
    // The grid brings one row, which serves as the pattern, so three sizes need two copies. This
    // may run just once per grid, as a second call would add the copies again.
    for (std::size_t i = 1; i < meta.supportedResolutions.size(); ++i)
        Util::InstantiateOn(grid->Child(0), grid);
    int place = 0;
    for (const Resolution resolution : meta.supportedResolutions) {
        engine::Object* const row = grid->Child(place++);
        Util::SetUILabel(row->Find("Label"), {"{0}", ResolutionHelper::ToSimpleString(resolution)});
        // The size is captured by value, so each row keeps its own after the loop has moved on.
        Util::SetButtonClick(row, {this, [=, this] { StartRoutine(ChangeSize(resolution)); }});
    }
    auto* const rows = grid->Get<engine::Grid>();
    rows->Reposition();
    constexpr int mostShown = 7;
    // The list grows up to seven rows: with cells 40 high, three rows give 140 and eleven give 7 *
    // 40 + 20 = 300.
    if (auto* const list = Util::GetSpecificComponent<engine::Widget>(object().Find("List")))
        list->SetHeight(rows->cellSize.y * static_cast<float>(std::min(place, mostShown)) + 20);
}

UIResolutionSetting::Screen UIResolutionSetting::Now() { return {ScreenNow(), Graphics().isFullScreen()}; }
// Stores the mode but not the size; whoever changes the size writes its text separately.
void UIResolutionSetting::Set(const Screen& screen) {
    Graphics().SetResolution(screen.resolution.width, screen.resolution.height, screen.isFull);
    engine::Stored().SetBool(fullScreenKey, screen.isFull);
}

void UIResolutionSetting::OnClickResolution() {
    if (engine::Object* const list = object().Find("List")) list->SetActive(!list->IsActiveSelf());
}

// A screen that the player tries out. Unless it is accepted, the former one comes back, whatever has closed
// the question.
class UIResolutionSetting::Trial {
public:
    explicit Trial(const UIResolutionSetting& setting) : m_setting(setting) {}
    // Runs when the routine's frame is destroyed, whether the routine has ended or was dropped
    // while waiting. The preferences are restored before UpdateUI(), which reads them.
    ~Trial() {
        if (!isAccepted) {
            Set(before);
            engine::Stored().SetText(resolutionKey, m_size);
        }
        m_setting.UpdateUI();
    }
    const Screen before = Now();
    // Stays false until the answer has arrived, so an interrupted question counts as a refusal.
    bool isAccepted = false;

private:
    const UIResolutionSetting& m_setting;
    // The text shown before the trial, which comes from the preference if there is one and
    // otherwise from the screen.
    const std::string m_size = ResolutionSetting::curResolution();
};

engine::Routine UIResolutionSetting::ChangeSize(Resolution resolution) {
    // Picking the present size asks nothing and leaves the list open.
    if (resolution == ScreenNow()) co_return;
    Trial trial(*this);
    const std::string text = ResolutionHelper::ToSimpleString(resolution);
    Set({resolution, trial.before.isFull});
    engine::Stored().SetText(resolutionKey, text);
    UpdateUI();
    trial.isAccepted =
        co_await IsAccepted("해상도 변경", {"화면 해상도를 {0} 으로 변경했습니다.\n적용하시겠습니까?", text});
    // After a refusal the list stays open for another pick.
    if (trial.isAccepted) Util::SetObjectVisible(object().Find("List"), false);
}

void UIResolutionSetting::OnClickFullScreen() {
    if (ResolutionSetting::meta().canChoose) {
        // The new mode is the opposite of the stored one; the state of the switch itself isn't
        // asked.
        StartRoutine(ChangeMode(!ResolutionSetting::fullscreen()));
    } else {
        PanelPopupCenterText::Show("이 기기에서는 화면 크기를 바꿀 수 없습니다.", 1.6f);
        // Sets the switch back to the mode that is still in use.
        UpdateUI();
    }
}

// Changes between window and full screen. A new window has the default size.
engine::Routine UIResolutionSetting::ChangeMode(bool isFull) {
    Trial trial(*this);
    // Full screen keeps the size the window had, while a window takes the default from the
    // filtered list.
    Set({isFull ? trial.before.resolution : ResolutionSetting::meta().defaultResolution, isFull});
    if (!isFull) Util::SetObjectVisible(object().Find("List"), false);
    UpdateUI();
    const std::string mode = isFull ? "전체(화면)" : "창(화면)";
    trial.isAccepted =
        co_await IsAccepted({"{0} 화면 변경", mode}, {"{0} 화면으로 변경했습니다.\n적용하시겠습니까?", mode});
}

engine::RoutineOf<bool> UIResolutionSetting::IsAccepted(LocalizedText title, LocalizedText question) {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    // If the question can't be shown, the change is kept, since nobody could confirm it.
    if (!popup) co_return true;
    popup->SetTitle(title);
    popup->SetLabel2(question);
    popup->SetYes("적용");
    popup->ShowPanel();
    co_return co_await WaitForYes(popup);
}

}  // namespace Game::Setting
