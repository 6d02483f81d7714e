// Shows a hero: a page of the hero popup, or a part of one. It is filled anew at the end of each frame in
// which the hero has changed, however many replies told of it.
//
//     class PanelUnitTraining : public HeroView {
//         void UpdateUI() override { … userUnit()->trainStat() … }
//     };
#pragma once

#include "engine/objects/object.h"

class UserUnit;

class HeroView : public engine::Component {
public:
    using UnitPointer = std::shared_ptr<UserUnit>;

    void ShowPanel(bool show, const UnitPointer& userUnit);
    const UnitPointer& userUnit() const { return m_userUnit; }
    void Invalidate() { m_isOld = true; }

    // While it is, the popup stays with this hero and this page. Whoever sends several requests in a row says
    // so from the first to the last.
    virtual bool isProcessing() const { return false; }

    void OnLateUpdate() final;

protected:
    void OnAlive(bool alive) override;
    virtual void OnShow() {}      // it has just come into sight, or shows another hero now
    virtual void UpdateUI() = 0;  // there is a hero then

private:
    void Follow(UnitPointer userUnit);

    UnitPointer m_userUnit;
    bool m_isOld = false;
};
