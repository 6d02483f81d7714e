// How much of some goods there is: a counter that runs to its new value, with a bar for what has a limit. The
// icon of goods is GoodUI.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class GoodsUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    virtual void SetType(EnumData::GoodsType type);
    void Init(int current, int max, float animationTime,
              bool showMax);    // "{current}/{max}" when that is shown
    void InitValue(int value);  // at once
    void SetValue(int toValue);
    void SetValue(int toValue, int maxValue);  // does nothing when neither has changed
    void SetUnknown();
    engine::Callback<void()> OnGoodsBtnClicked;

    void OnDisabled() override;

private:
    void OnBtnClicked() { OnGoodsBtnClicked(); }
    void Animate();
    void OnValueUpdate(float share);
    void ShowValue(int value);
    float ShareOf(int value) const;

    int m_value = 0;               // as it is seen
    std::optional<int> m_toValue;  // none while it is unknown
    int m_maxValue = 100;
    float m_animationTime = 1.5f;
    bool m_showMax = false;
};

// What a screen shows of the counter "Goods" below it.
class GoodsUICustomizer : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnEnabled() override;

private:
    bool m_showBtn = true, m_showBar = true, m_showBg = true;
    int m_valueWidth = 0, m_bgWidth = 0;
};
