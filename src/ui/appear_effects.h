// Components that animate a part of a screen once, when the player first sees it. Each stands on the part
// itself.
#pragma once

#include "engine/objects/object.h"

class AppearAdviserEffect : public engine::Component {
public:
    void OnCreated() override;

private:
    void OnAdviserAppearUpdate(float shown);
};

// The adviser's text opens as a thin line, which then unfolds.
class AppearAdviserTextEffect : public engine::Component {
public:
    void OnCreated() override;

private:
    void OnAdviserTextAppearUpdate(float shown);
    void OnAdviserTextAppearUpdate2(float width);
    void OnAdviserTextAppearUpdate3(float height);
    void OnAdviserTextAppearAnimCompleted3();
};

// The panel of a hero's promotion grows from nothing.
class AppearUnitPromotionPanelEffect : public engine::Component {
public:
    void OnCreated() override;

private:
    void OnUnitPromotionPanelAppearUpdate(float size) { object().SetLocalScale({size, size}); }
};
