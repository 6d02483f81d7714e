// Widgets that hang on the towns of the world map.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"
#include "ui/self_registering.h"

class UserInfo;
class UserTown;

// A label in the scene; its plate, if it has one, becomes as wide as the text needs. A CustomPlaceLabel sets
// its colour by itself.
namespace MapLabel {

void Show(engine::Object* label, LocalizedText text, engine::Color color = {});

}  // namespace MapLabel

// The label of a castle shows its holder's level and nation, as long as they are known.
class TownData : public engine::Component {
public:
    void SetTown(const UserTown& userTown);
    void OnDestroyed() override;

private:
    void UpdateUI(UserInfo& userInfo);
    void UpdateOwnerUI();
    // Shows the name that the story gives to the town's holder, if it gives one.
    void CheckMatchPreset(int townId);

    int m_townId = 0;
    UserInfo* m_userInfo = nullptr;  // owned by the data set
};

// The effect lets a town that was just found shine, and then removes itself.
class TownAppearEffect : public engine::Component {
public:
    void OnStarted() override;
};

// Shortcuts for a town on the screen: taxing it, going there, looking at it.
class TownShortcuts : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(engine::Object& town, int townId);

    void ClickTax();
    void ClickManage();
    void ClickDetail();
    void ShowPanel() override {}
    void ClosePanel() override { object().Destroy(); }

private:
    engine::Ref<engine::Object> m_town;
};
