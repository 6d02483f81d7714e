// A counter of the player's goods. The number runs to its new value; goods with a limit have a bar, too. The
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
              bool showMax);    // showMax: "{current}/{max}"
    void InitValue(int value);  // without running
    void SetValue(int toValue);
    void SetValue(int toValue, int maxValue);  // does nothing when neither value has changed
    void SetUnknown();
    engine::Callback<void()> OnGoodsBtnClicked;

    void OnDisabled() override;

private:
    void OnBtnClicked() { OnGoodsBtnClicked(); }
    void Animate();
    void OnValueUpdate(float share);
    void ShowValue(int value);
    float ShareOf(int value) const;

    int m_value = 0;               // the value that is seen now
    std::optional<int> m_toValue;  // the value to run to; none while it is unknown
    int m_maxValue = 100;
    float m_animationTime = 1.5f;
    bool m_showMax = false;
};

// Chooses which parts of the counter "Goods" below it a screen shows.
class GoodsUICustomizer : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnEnabled() override;

private:
    bool m_showBtn = true, m_showBar = true, m_showBg = true;
    int m_valueWidth = 0, m_bgWidth = 0;
};
