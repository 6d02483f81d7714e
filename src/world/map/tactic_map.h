// Overviews of the land: who holds which town, and how its states stand to the player.
#pragma once

#include "ui/ui_label_localized.h"
#include "ui/zorvik_ui_modal_popup.h"

// A town as a spot in its owner's colour. A tap on the spot counts as a tap on the town.
class TacticMapTown : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    int townID() const { return m_townID; }
    void SetTownID(int townID);
    void UpdateUI();

    void OnEnabled() override { UpdateUI(); }

private:
    void OnPointerClick(int clicksInARow);

    int m_townID = 0;  // Towns id
};

// The parent of the spots of all towns that the player knows.
class TacticMapTowns : public engine::Component {
public:
    void OnEnabled() override;
};

// The land at a glance, in any template: whose each town is, and how each state stands to the player.
class WorldTacticMap : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void ToggleStateName();
    void Reset();
    void OnStarted() override { Reset(); }

    struct StateColorInfo {
        int stateId = 0;
        engine::Color stateColor;
    };

private:
    void UpdateStateInfo();
    void UpdatePopularity();
    engine::Color FindStateColor(int stateId) const;

    // Children of m_mapParent are named by Towns ids, those of m_popularity by States ids.
    engine::Ref<engine::Object> m_mapParent, m_stateName, m_checkStateName, m_popularity, m_checkPopularity,
        m_popularityState, m_occupationRate, m_occupationCountLabel, m_occupiedStateColorMark;
    std::vector<StateColorInfo> m_stateColorInfos;
    engine::Color m_occupiedStateColor{180 / 255.f, 0, 0, 168 / 255.f};
    engine::Color m_cloudedStateColor{64 / 255.f, 64 / 255.f, 64 / 255.f, 168 / 255.f};
    bool m_showStateName = false;  // false: shows the popularity instead
};
bool ReadField(engine::Object&, std::string_view text, WorldTacticMap::StateColorInfo& info);

// A window with a WorldTacticMap, which shows the state names first at each opening.
class PopupWorldTacticMap : public ZorvikReusableUIModalPopup {
public:
    static void Show();
    void Reset() override;
};
