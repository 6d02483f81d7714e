// The options of a run of instances, and the cover that lies over the game while it runs.
#pragma once

#include "core/enums/world.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

struct Instance;

class PopupInstanceRun : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(EnumData::AutoInstanceType runType, const Instance& first);

private:
    void SetUp(EnumData::AutoInstanceType runType, const Instance& first);
    void ShowDirection() const;
    void OnSwitched(std::size_t option);
    engine::Routine Ask(std::size_t option);  // confirms an option that costs gold
    engine::Routine AskWhereToMove();
    void Start();

    EnumData::AutoInstanceType m_type{};
    const Instance* m_first = nullptr;
};

class InstanceRunCover : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();  // keeps the cover that is open already
    static void Close();
    static bool IsPopupOn();  // true while the player is asked whether to stop: no battle begins meanwhile

    void OnTappingOutSide() override { AskToStop(); }  // the back key asks, too

private:
    void UpdateUI();
    void AskToStop();
};
