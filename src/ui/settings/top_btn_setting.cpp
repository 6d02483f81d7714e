/*
 * Opens either the settings or a small menu, depending on how many destinations the device has.
 * MenuButtons() is the common source for that decision and for the layout, so the two agree. The
 * menu listens to the back button while it is enabled. Its click handlers mostly hide it before
 * they open the destination.
 */
#include "ui/settings/top_btn_setting.h"

#include "core/back_button.h"
#include "core/build.h"
#include "core/outside_pages.h"
#include "core/scene_util.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "ui/settings/panel_setting.h"
#include "ui/settings/social_buttons.h"
#include "ui/widget_util.h"

using EnumData::CountryCode;

COMPONENT(TopBtnSetting)
COMPONENT(SettingPopup)

// The menu's buttons by the names of their objects, and whether this device has them.
static auto MenuButtons() {
    const bool isDesktop = Util::GetPlatformType() == EnumData::PlatformType::Standalone;
    // The names must match the child objects of the menu, and their order is the order of the
    // layout, beginning at the right. "Options" is always there, so the count in OnClick() is at
    // least one.
    return std::array{std::pair("Options", true), std::pair("Cafe", !isDesktop && Util::HasCafe()),
                      std::pair("Offerwall", PluginManager::IsAvailableOfferwall()),
                      std::pair("Gpgs", Platform::instance().HasGames()),
                      std::pair("Community", SocialButtons::HasForum())};
}

// A menu of one button is left out.
void TopBtnSetting::OnClick() {
    const bool isInChina = Util::IsValidCountryCode(CountryCode::CHN);
    // More than one means that something besides the settings is available. In China the menu is
    // skipped whatever the count.
    if (!isInChina && std::ranges::count(MenuButtons(), true, &std::pair<const char*, bool>::second) > 1)
        return Util::SetObjectVisible(object().Find("SettingPopup"), true);
    if (PanelSetting::CheckAllowed(object(), !isInChina)) PanelSetting::ShowPopup();
}

// ---- The menu

void SettingPopup::Describe(engine::ComponentClass& type) {
    type.Field("background", &SettingPopup::m_background);
    type.Operation("OnClickSetting", &SettingPopup::OnClickSetting);
    type.Operation("OnClickCafe", &SettingPopup::OnClickCafe);
    type.Operation("OnClickOfferwall", &SettingPopup::OnClickOfferwall);
    type.Operation("OnClickGPGS", &SettingPopup::OnClickGPGS);
    type.Operation("OnClickCommunity", &SettingPopup::OnClickCommunity);
    type.Operation("OnClickCollider", &SettingPopup::Hide);
}

void SettingPopup::OnEnabled() {
    // The manager may be absent, here as well as in OnDisabled(). Hide() deactivates the object,
    // which leads to OnDisabled() and takes the listener off again.
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->AddBackButtonListener({this, &SettingPopup::Hide});
    UpdateUI();
}
void SettingPopup::OnDisabled() {
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->RemoveBackButtonListener({this, &SettingPopup::Hide});
}

// Lays out the available buttons from the right to the left.
void SettingPopup::UpdateUI() {
    if (!m_background) return;
    const float margin = m_background->frame().border.left;
    // x is the right edge of the next button. With a margin of 10 and the background at 100, x
    // starts at 80 and width at 30. A button 60 wide is centred at 50, leaving x at 10 and width
    // at 100; the next, 40 wide, is centred at -10 and brings width to 150.
    float x = m_background->object().localPosition().x - 2 * margin, width = 3 * margin;
    for (const auto& [name, isShown] : MenuButtons()) {
        engine::Object* const button = object().Find(name);
        Util::SetObjectVisible(button, isShown);
        const auto* const widget = Util::GetSpecificComponent<engine::Widget>(button);
        // A hidden button takes no room, so the following ones move up to the right.
        if (!isShown || !widget) continue;
        button->SetLocalPosition({x - widget->width() / 2, button->localPosition().y});
        x -= widget->width() + margin;
        width += widget->width() + margin;
    }
    m_background->SetWidth(width);
    const bool isInGames = PluginManager::QBGpgsIsLogin();
    Util::SetObjectVisible(object().Find("Gpgs/On"), isInGames);
    Util::SetObjectVisible(object().Find("Gpgs/Off"), !isInGames);
}

void SettingPopup::OnClickSetting() {
    // Checked before Hide(), so a refusal leaves the menu open.
    if (!PanelSetting::CheckAllowed(object(), true)) return;
    Hide();
    PanelSetting::ShowPopup();
}
void SettingPopup::OnClickCafe() {
    Hide();
    Util::GotoCafe();
}
void SettingPopup::OnClickCommunity() {
    Hide();
    Util::GotoCommunity();
}
// The menu stays open here, unlike for the cafe, the forum and the games.
void SettingPopup::OnClickOfferwall() { PluginManager::ShowOfferwall(); }

void SettingPopup::OnClickGPGS() {
    Hide();
    SocialButtons::OpenGames();
}
