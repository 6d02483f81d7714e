// Whose turn it is and which: the banner that comes as a side's turn begins, and the lines that stay.
#pragma once

#include "ui/self_registering.h"
#include "ui/ui_label_localized.h"

// The object "TurnSide".
class LabelTurnSide : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    engine::Routine Animate();  // lasts until the banner has gone; ends at once when none is due
    void SkipTurn(int turn) { m_shownTurn = turn; }

private:
    engine::Object* MakeBanner();
    static void FillBanner(const engine::Object& banner);

    int m_shownTurn = 0;  // the last turn that had a banner, in battles where units take turns one by one
};

// How a brawl gets fiercer; empty in other modes.
LocalizedText GetBrawlTurnDesc(int turn);
LocalizedText GetBrawlTurnInfo(int turn);

class LabelWhoTurn : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;

private:
    void HandleOnTurnOwnerChanged();
};

class LabelCurrentTurn : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;

private:
    void HandleOnTurnCompleted();
};
