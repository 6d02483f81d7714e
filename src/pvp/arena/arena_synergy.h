// Synergies: what heroes of the arena gain when several of a type fight together.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;
struct ArenaSynergy;
struct ArenaSynergyList;

// The icon of a hero's synergy type. A tap shows its levels.
class ArenaSynergyTypeUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void SetSynergyType(int arenaSynergyId);  // ArenaSynergies id; hidden without such a row
    void SetActive(bool isActive) const;      // the icon is lit unless this sets it otherwise

private:
    void OnClick();
    int m_synergyType = 0;
    bool m_isClickable = true;  // a tap shows the type's levels
};

class PopupArenaSynergyInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(int arenaSynergyId);  // all levels that need this type, and the run's heroes of the type
    static void Show();                    // the levels that the picked heroes have reached

private:
    using Heroes = std::vector<UserUnit*>;
    using Levels = std::vector<const ArenaSynergyList*>;

    static void Open(const ArenaSynergy* synergy);
    void ShowPanelImpl() override;
    void ShowHeroes(const Heroes& heroes) const;
    void ShowLevels(const Levels& levels, const Levels& reached);
    void ShowLevel(engine::Object& row, const ArenaSynergyList& level, bool isReached);

    const ArenaSynergy* m_synergy = nullptr;  // none for the picked heroes' levels
};
