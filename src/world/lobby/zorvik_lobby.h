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

    // The world map opens with the hall while this is set: the player is choosing its heroes, or returns from
    // a replay.
    static inline bool forcedLobby = false;
    bool isLobbyOn() const { return m_unit7 && m_unit7->IsActive() && !forcedLobby && !m_isAwaited; }
    bool isTransiting() const { return m_isTransiting; }

    void Await();  // shows the hall while the map still asks for news
    void UpdateLobby();
    void CloseLobby();  // the map takes its first step after this

    void OnDisabled() override;
    void OnDestroyed() override;

private:
    void UpdateLobbyUnits();
    engine::Routine ChooseDefaults();
    engine::Routine CloseLobbyImpl();
    void OnBtnEditUnitList();
    void OnBtnMyInfo();
    void OnBtnVisit();
    void OnBtnMap();

    engine::Ref<engine::Object> m_unit7;  // the hall's visible part
    engine::Ref<engine::Object> m_hero;   // the parent of the heroes, in their order
    bool m_isTransiting = false, m_isAwaited = false;
    bool m_hasDefaults = false;  // ChooseDefaults has run already
    bool m_isChoosing = false;   // the deck for the hall's heroes is open, and has set forcedLobby
};

// A hero's figure with name and level, which follow the hero's data.
class Unit : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI(std::shared_ptr<UserUnit> hero);
    void PlayAnimation();  // called by a tap on the hero

    void OnDestroyed() override { UnregistUnitDeserializeCallback(); }
    void UnregistUnitDeserializeCallback();

private:
    void Refresh();

    engine::Ref<UILabelLocalized> m_unitName, m_unitLevel;
    engine::Ref<HeroFigure> m_figure;
    std::shared_ptr<UserUnit> m_userUnit;
};

}  // namespace ZorvikLobby
