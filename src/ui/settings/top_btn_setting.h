// The button that leads to the settings from everywhere, with a small menu of the settings and of pages
// outside.
#pragma once

#include "engine/widgets/sprite.h"
#include "ui/self_registering.h"

class TopBtnSetting : public ButtonSelfRegister2UIComponentsBehaviour {
public:
    void OnClick() override;
};

class SettingPopup : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void UpdateUI();
    void Hide() { object().SetActive(false); }
    void OnClickSetting();
    void OnClickCafe();
    void OnClickOfferwall();
    void OnClickGPGS();
    void OnClickCommunity();

    engine::Ref<engine::Sprite> m_background;
};
