// Small things on the world map, and on the screens that lead away from it.
#pragma once

#include "ui/self_registering.h"
#include "ui/ui_label_localized.h"

// A line of what an attack brings: some goods, or an item, with the leaders' bonus in percent.
class ReconLootInfoUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void Init(bool isGoods, int typeId, int value, int bonus);

private:
    engine::Ref<engine::Object> m_icon, m_value;
};

// On a cloud; the object is called by its id.
class ClickOpenRegionBtn : public engine::Component {
public:
    void OnStarted() override;
};

// Where a guide in a town stands.
class GuideTownPosition : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Field("gridPos", &GuideTownPosition::gridPos); }
    engine::Vec2 gridPos;
};

// Tells for a moment what a place is called.
class PlaceInformation : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowDescription(std::string_view placeName);

    void OnCreated() override { object().SetName("PlaceInformation"); }
    void OnStarted() override { object().SetActive(m_lastTime > 0); }
    void OnUpdate() override;

private:
    void OnClick();
    void CloseWindow();
    void FadeTo(float alpha);

    double m_lastTime = 0;  // when it was shown; 0: it isn't
};
