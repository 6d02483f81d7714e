// The hall that covers the world map, where the player's representative heroes stand.
#pragma once

#include "ui/self_registering.h"
#include "ui/ui_label_localized.h"

class HeroFigure;
class UserUnit;

namespace ZorvikLobby {

class Controller : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);

    // The world map always opens with it: the heroes are being chosen, or a replay comes back here.
    static inline bool forcedLobby = false;
    bool isLobbyOn() const { return m_unit7 && m_unit7->IsActive() && !forcedLobby && !m_isAwaited; }
    bool isTransiting() const { return m_isTransiting; }

    void Await();  // shows it while the map still asks for news
    void UpdateLobby();
    void CloseLobby();  // then the map takes its first step

    void OnDisabled() override;

private:
    void UpdateLobbyUnits();
    engine::Routine ChooseDefaults();
    engine::Routine CloseLobbyImpl();
    void OnBtnEditUnitList();
    void OnBtnMyInfo();
    void OnBtnVisit();
    void OnBtnMap();

    engine::Ref<engine::Object> m_unit7;  // all that is seen of it
    engine::Ref<engine::Object> m_hero;   // whose children are the heroes, in their order
    bool m_isTransiting = false, m_isAwaited = false;
    bool m_hasDefaults = false;  // nobody has to be chosen any more
};

// A hero who stands somewhere, with name and level. It follows the hero's data.
class Unit : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI(std::shared_ptr<UserUnit> hero);
    void PlayAnimation();  // a tap on it

    void OnDestroyed() override { UnregistUnitDeserializeCallback(); }
    void UnregistUnitDeserializeCallback();

private:
    void Refresh();

    engine::Ref<UILabelLocalized> m_unitName, m_unitLevel;
    engine::Ref<HeroFigure> m_figure;
    std::shared_ptr<UserUnit> m_userUnit;
};

}  // namespace ZorvikLobby
