// What hangs on the towns of the world map.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"
#include "ui/self_registering.h"

class UserInfo;
class UserTown;

// A text in the scene; its plate, if it has one, becomes as wide as the text needs. A CustomPlaceLabel knows
// its colour by itself.
namespace MapLabel {

void Show(engine::Object* label, LocalizedText text, engine::Color color = {});

}  // namespace MapLabel

// Tells the level and the nation of the player who holds a castle, as long as that is known.
class TownData : public engine::Component {
public:
    void SetTown(const UserTown& userTown);
    void OnDestroyed() override;

private:
    void UpdateUI(UserInfo& userInfo);
    void UpdateOwnerUI();
    // A name that the story gives to whoever holds the town.
    void CheckMatchPreset(int townId);

    int m_townId = 0;
    UserInfo* m_userInfo = nullptr;  // the data set keeps it
};

// Lets a town that was just found shine, and then goes.
class TownAppearEffect : public engine::Component {
public:
    void OnStarted() override;
};

// What is often done with a town, on the screen: taxing it, going there, looking at it.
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
