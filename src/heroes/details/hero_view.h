// The base class of the hero popup's pages and their parts. A view is refreshed at the end of each frame in
// which the hero has changed, however many replies have changed it.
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

    // While this is true, the popup changes neither the hero nor the page. A view that sends several requests
    // in a row returns true from the first to the last.
    virtual bool isProcessing() const { return false; }

    void OnLateUpdate() final;

protected:
    void OnAlive(bool alive) override;
    virtual void OnShow() {}      // called when the view opens or gets another hero
    virtual void UpdateUI() = 0;  // only called with a hero

private:
    void Follow(UnitPointer userUnit);

    UnitPointer m_userUnit;
    bool m_isOld = false;
};
