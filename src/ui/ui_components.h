// The scene's screens and widgets by the names of their objects, such as "Chat" or "VictoryPanel".
#pragma once

#include "core/battle/running_battle.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

class UIComponents : public SceneSingleton<UIComponents> {
public:
    // Registers an object once. Of several objects with one name the first counts; when it is gone, the next
    // living one does.
    void Register(engine::Object& object);
    void Unregister(const engine::Object& object);
    // Finds the object under another name from now on; false when the old one is unknown.
    bool ChangeKey(std::string_view oldKey, std::string_view newKey);

    // The object of that name. If it is missing and the scene's holder has a template for it, it is created,
    // hidden.
    engine::Object* Item(std::string_view name);
    bool IsExist(std::string_view name) const { return Find(name) != nullptr; }
    bool IsActiveSelf(std::string_view name) const;
    bool IsActiveInHierarchy(std::string_view name) const;
    // Showing creates a missing object, hiding doesn't.
    void SetVisible(std::string_view name, bool visible);

    // The objects tagged "Button", in the order of registering.
    std::vector<engine::Object*> buttons() const;

    // ---- The buttons of battles, which depend on what the player is doing

    CLASS_ENUM(UIStateByCF, ShowVictoryPanel, EventOnGoing, ShowTileInfo, ShowOwnTroopInfo, ShowUndoAction,
               DoSomething, NotOwnTurn, Idle, AIMode, TurnStartDirection, SelectUnit, Moved, Moving,
               AttackOrPincer, SelectArt, ArtOrMultiArt, UseItem, ActionDone, ReplayMode, WatchMode,
               ReplayModeShowUnitInfo, WatchModeShowUnitInfo, ReplayModeTurnDirection, WatchModeTurnDirection,
               ArenaDeckSetting)
    UIStateByCF lastUIState() const { return m_lastUIState; }
    engine::Event<> OnUIStateChanged;

    // Shows the buttons that suit the battle's status; panels and popups call it when they open or close.
    void UpdateButtonStates();
    void UpdateButtonStatesForClosePanel() { UpdateButtonStates(); }
    engine::Event<> OnUpdateButtonStates;
    // Call it when the battle has come to another status.
    void UpdateButtonStatesByCFStatus(ControlStatus status) { ShowButtons(status, false); }
    UIStateByCF GetUIStateByCFStatus(ControlStatus status) const;
    // Hides all buttons until the next update; buttons that are panels close.
    void TurnOffAllButtons();

private:
    struct Entry {
        engine::Name name;
        engine::Ref<engine::Object> object;
    };
    engine::Object* Find(engine::Name name) const;
    void ShowButtons(ControlStatus status, bool isForced);

    std::vector<Entry> m_entries;  // registered objects, in the order of registering
    UIStateByCF m_lastUIState = UIStateByCF::Idle;
    bool m_areButtonsOff = false;  // all buttons are hidden
};

// Creates a scene's screens when they are first asked for, from the templates that it names:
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
