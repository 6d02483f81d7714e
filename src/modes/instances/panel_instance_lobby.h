// The hall of instances: a scene in which the player picks an instance by state, by category or among those
// that are open for a limited time. After a battle it opens at the same page again.
#pragma once

#include "engine/objects/routine.h"
#include "modes/instances/instance_pages.h"
#include "ui/self_registering.h"
#include "ui/widgets/buttons/zorvik_button.h"

class InstanceInformation;
class ZorvikTabButtons;

// The object "PanelInstanceLobby".
class PanelInstanceLobby : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static PanelInstanceLobby* instance();  // none in other scenes

    void Go(const LastInstanceInfo& place);
    void ChangeTab(EnumData::EventType mode) { Go(InstancePages::First(mode)); }
    void GoToNormalInstance(int instanceId);
    void Enter(const Instance& instance);  // opens the deck for the instance
    bool isOpen() const { return m_place.Mode != EnumData::EventType::None; }
    void Check() { StartRoutine(Refresh()); }  // asks the server which instances are open
    void UpdateUI();
    void ClosePanel() override;  // back to the world map

    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

private:
    engine::Routine Open();
    engine::Routine Refresh();  // the server opens and closes instances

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
    int m_category = 0;  // the category that is selected in the list
};
