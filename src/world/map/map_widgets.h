// Small things on the world map, and on the screens that lead away from it.
#pragma once

#include "ui/self_registering.h"
#include "ui/ui_label_localized.h"

// One line of an attack's loot: some goods, or an item, with the leaders' bonus in percent.
class ReconLootInfoUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void Init(bool isGoods, int typeId, int value, int bonus);

private:
    engine::Ref<engine::Object> m_icon, m_value;
};

// The button on a cloud; its object is named by the cloud's id.
class ClickOpenRegionBtn : public engine::Component {
public:
    void OnStarted() override;
};

// The place where a guide stands in a town.
class GuideTownPosition : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Field("gridPos", &GuideTownPosition::gridPos); }
    engine::Vec2 gridPos;
};

// The label shows a place's name for a moment.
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

    double m_lastTime = 0;  // when the label was shown; 0: it is hidden
};
