// The hall of instances: a scene of its own in which the player picks one, by state, by category or among
// those that are open for a limited time. Whoever comes back from a battle finds what he has left.
#pragma once

#include "engine/objects/routine.h"
#include "modes/instances/instance_pages.h"
#include "ui/self_registering.h"
#include "ui/widgets/buttons/zorvik_button.h"

class InstanceInformation;
class ZorvikTabButtons;

// "PanelInstanceLobby"
class PanelInstanceLobby : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static PanelInstanceLobby* instance();  // the scene's; none in others

    void Go(const LastInstanceInfo& place);
    void ChangeTab(EnumData::EventType mode) { Go(InstancePages::First(mode)); }
    void GoToNormalInstance(int instanceId);
    void Enter(const Instance& instance);  // opens the deck for it
    bool isOpen() const { return m_place.Mode != EnumData::EventType::None; }
    void Check() { StartRoutine(Refresh()); }  // what is open now
    void UpdateUI();
    void ClosePanel() override;  // back to the world map

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

private:
    engine::Routine Open();
    engine::Routine Refresh();  // the server opens and closes them

    bool CanOpen(ZorvikButton& tab);
    void OnTabChanged(ZorvikButton& tab);
    void UpdateTabs() const;
    void ShowCategories();
    void ShowPage();
    void ShowSlot(engine::Object& slot, const Instance& row) const;
    void Select(const Instance* instance);
    void Tick();
    void ShowTimes() const;

    void TurnLeft() { Turn(-1); }
    void TurnRight() { Turn(1); }
    void Turn(int step);
    void ShowList();
    void Delegate();
    void ShowExpedition();
    void GoBack();
    void OnPlayed(bool isFought);

    engine::Object* Part(std::string_view path) const { return object().Find(path); }
    ZorvikTabButtons* Tabs() const;
    InstanceInformation* Information() const;

    LastInstanceInfo m_place;
    int m_category = 0;  // the one that the list tells of
};
