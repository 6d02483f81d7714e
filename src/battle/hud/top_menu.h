// The upper edge of a battle's screen: how many of the side have acted, whether the computer plays, and the
// weather.
#pragma once

#include "core/enums/sides.h"
#include "ui/self_registering.h"

// The object "TurnCount".
class TopMenuTurnCount : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    void SetActionCount(Zorvik::UnitSide side, int actionCount, int totalActionCount);

    void OnCreated() override;

private:
    void Update();
};

class TopMenuAI : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;

private:
    void Update();
};

// The weather's sign. A tap tells what the weather does, until the next tap.
class TopMenuWeather : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI();
    bool IsShowingTooltip() const;
    void ShowTooltip(bool show);

    void OnCreated() override;

private:
    void OnClickWeather() { ShowTooltip(!IsShowingTooltip()); }
    void OnClickCloseTooltip() { ShowTooltip(false); }
};

// Buttons below each other that close up when one of them isn't there.
class UIBattleMapRightRoot : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
    void OnDestroyed() override;

private:
    void UpdateTable();
};
