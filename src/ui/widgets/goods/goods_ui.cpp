/*
 * Runs a number and a bar towards a target value. InitValue sets both at once, while SetValue
 * stores the target and lets Animate start one tween for each. m_value follows the number on the
 * screen and m_toValue holds the target, so a run that is interrupted goes on from what is seen.
 * GoodsUICustomizer adjusts the parts of such a counter when it is enabled.
 */
#include "ui/widgets/goods/goods_ui.h"

#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "engine/objects/tween.h"
#include "engine/widgets/sprite.h"
#include "player/goods/goods.h"
#include "ui/widget_util.h"

COMPONENT(GoodsUI)
COMPONENT(GoodsUICustomizer)

void GoodsUI::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnClicked", &GoodsUI::OnBtnClicked);
}

void GoodsUI::SetType(EnumData::GoodsType type) {
    Util::SetUISprite(object().Find("Icon"), Util::GetCommonMoneySpriteName(type));
}

void GoodsUI::Init(int current, int max, float animationTime, bool showMax) {
    m_maxValue = max;
    m_showMax = showMax;
    m_animationTime = animationTime;
    // Comes last, because the text and the bar depend on the limit and on m_showMax.
    InitValue(current);
}
void GoodsUI::InitValue(int value) {
    engine::Tween::Stop(object());
    m_toValue = value;
    ShowValue(value);
    Util::SetUIGauge(object().Find("Bar"), ShareOf(value));
}

void GoodsUI::SetValue(int toValue) {
    m_toValue = toValue;
    Animate();
}
void GoodsUI::SetValue(int toValue, int maxValue) {
    // A repeated call during a run does not start the run again, since m_toValue already holds the
    // target.
    if (m_toValue == toValue && m_maxValue == maxValue) return;
    m_maxValue = maxValue;
    SetValue(toValue);
}
void GoodsUI::SetUnknown() {
    // The tween has to stop before the target is cleared, because OnValueUpdate reads *m_toValue
    // at each step.
    engine::Tween::Stop(object());
    m_toValue.reset();
    Util::SetUIGauge(object().Find("Bar"), 0);
    Util::SetUILabel(object().Find("value"), engine::Color(), "??");
}

void GoodsUI::Animate() {
    engine::Tween::Stop(object());
    engine::TweenSettings settings{.time = m_animationTime, .ignoreTimeScale = true};
    if (auto* const bar = Util::GetSpecificComponent<engine::Sprite>(&object(), "Bar")) {
        settings.onUpdate = {bar, [bar](float share) { bar->fillAmount = share; }};
        engine::Tween::ValueTo(object(), bar->fillAmount, ShareOf(*m_toValue), settings);
    }
    settings.onUpdate = {this, &GoodsUI::OnValueUpdate};
    // From 0 to 100, a share of 0.5 shows 50 and a following share of 0.6 shows 80; a share of 1
    // lands on the target.
    engine::Tween::ValueTo(object(), 0.0f, 1.0f, settings);
}
// Each step begins at the value of the last step, so that the number runs fast at first.
void GoodsUI::OnValueUpdate(float share) { ShowValue(Util::Lerp(m_value, *m_toValue, share)); }

void GoodsUI::ShowValue(int value) {
    m_value = value;
    const std::string number = Util::Commify(value);
    Util::SetUILabel(object().Find("value"), engine::Color(),
                     m_showMax ? LocalizedText("{0}/{1}", number, Util::Commify(m_maxValue)) : number);
}
float GoodsUI::ShareOf(int value) const {
    // 30 of 120 gives 0.25; a limit of 0 gives an empty bar instead of a division by zero.
    return m_maxValue == 0 ? 0 : static_cast<float>(value) / static_cast<float>(m_maxValue);
}

void GoodsUI::OnDisabled() {
    if (m_toValue) InitValue(*m_toValue);
}

void GoodsUICustomizer::Describe(engine::ComponentClass& type) {
    type.Field("showBtn", &GoodsUICustomizer::m_showBtn);
    type.Field("showBar", &GoodsUICustomizer::m_showBar);
    type.Field("showBg", &GoodsUICustomizer::m_showBg);
    type.Field("valueWidth", &GoodsUICustomizer::m_valueWidth);
    type.Field("bgWidth", &GoodsUICustomizer::m_bgWidth);
}

void GoodsUICustomizer::OnEnabled() {
    const auto widen = [this](std::string_view path, int width) {
        if (auto* const widget = Util::GetSpecificComponent<engine::Widget>(&object(), path))
            widget->SetWidth(static_cast<float>(width));
    };
    widen("Goods/value", m_valueWidth);
    widen("Goods/Bg", m_bgWidth);
    Util::SetObjectVisible(object().Find("Goods/Bg"), m_showBg);
    Util::SetObjectVisible(object().Find("Goods/btn"), m_showBtn);
    Util::SetObjectVisible(object().Find("Goods/Bar"), m_showBar);
}
