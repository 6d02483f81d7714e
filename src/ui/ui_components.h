// The scene's screens and widgets by the names of their objects, such as "Chat" or "VictoryPanel".
#pragma once

#include "core/battle/running_battle.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

class UIComponents : public SceneSingleton<UIComponents> {
public:
    // Once for each object. Of several with one name the first counts; when it is gone, the next living one
    // does.
    void Register(engine::Object& object);
    void Unregister(const engine::Object& object);
    // Finds the object under another name from now on; false when the old one is unknown.
    bool ChangeKey(std::string_view oldKey, std::string_view newKey);

    // The object of that name. One that the scene's holder has a template for is created when it is first
    // asked for, hidden.
    engine::Object* Item(std::string_view name);
    bool IsExist(std::string_view name) const { return Find(name) != nullptr; }
    bool IsActiveSelf(std::string_view name) const;
    bool IsActiveInHierarchy(std::string_view name) const;
    // Showing creates what is missing, hiding doesn't.
    void SetVisible(std::string_view name, bool visible);

    // Those tagged "Button", in the order of registering.
    std::vector<engine::Object*> buttons() const;

    // ---- The buttons of battles: what is shown depends on what the player is doing

    CLASS_ENUM(UIStateByCF, ShowVictoryPanel, EventOnGoing, ShowTileInfo, ShowOwnTroopInfo, ShowUndoAction,
               DoSomething, NotOwnTurn, Idle, AIMode, TurnStartDirection, SelectUnit, Moved, Moving,
               AttackOrPincer, SelectArt, ArtOrMultiArt, UseItem, ActionDone, ReplayMode, WatchMode,
               ReplayModeShowUnitInfo, WatchModeShowUnitInfo, ReplayModeTurnDirection, WatchModeTurnDirection,
               ArenaDeckSetting)
    UIStateByCF lastUIState() const { return m_lastUIState; }
    engine::Event<> OnUIStateChanged;

    // Brings them in line with the battle; panels and popups ask for it when they open or close.
    void UpdateButtonStates();
    void UpdateButtonStatesForClosePanel() { UpdateButtonStates(); }
    engine::Event<> OnUpdateButtonStates;
    // The battle has come to another status.
    void UpdateButtonStatesByCFStatus(ControlStatus status) { ShowButtons(status, false); }
    UIStateByCF GetUIStateByCFStatus(ControlStatus status) const;
    // Until they are next brought in line; those that are panels close.
    void TurnOffAllButtons();

private:
    struct Entry {
        engine::Name name;
        engine::Ref<engine::Object> object;
    };
    engine::Object* Find(engine::Name name) const;
    void ShowButtons(ControlStatus status, bool isForced);

    std::vector<Entry> m_entries;  // in the order of registering
    UIStateByCF m_lastUIState = UIStateByCF::Idle;
    bool m_areButtonsOff = false;  // all of them
};

// Stands in scenes whose screens are created when they are first asked for, and knows their templates:
//     <UIComponentsHolder pathInfos="Chat=Prefabs/Chat/Chat|BagPanel=Prefabs/Bag"/>
class UIComponentsHolder : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static UIComponentsHolder* instance() { return ms_instance; }

    engine::Object* GetUIComponent(std::string_view name);

    void OnCreated() override { ms_instance = this; }

    struct PathInfo {
        std::string name, path;
    };

private:
    static inline engine::Ref<UIComponentsHolder> ms_instance;
    std::vector<PathInfo> m_pathInfos;
};
bool ReadField(engine::Object&, std::string_view text, UIComponentsHolder::PathInfo& info);
