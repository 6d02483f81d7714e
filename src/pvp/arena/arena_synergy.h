// What heroes of the arena gain when those of a kind fight together.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;
struct ArenaSynergy;
struct ArenaSynergyList;

// The sign of a hero's kind. A tap tells more.
class ArenaSynergyTypeUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void SetSynergyType(int arenaSynergyId);  // ArenaSynergies id; without such a row it hides
    void SetActive(bool isActive) const;      // lit, as long as nothing else is told

private:
    void OnClick();
    int m_synergyType = 0;
    bool m_isClickable = true;  // a tap tells what heroes of the kind gain
};

class PopupArenaSynergyInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(int arenaSynergyId);  // all levels that a kind matters for, and who is of it
    static void Show();                    // what those gain who are picked for the battle

private:
    using Heroes = std::vector<UserUnit*>;
    using Levels = std::vector<const ArenaSynergyList*>;

    static void Open(const ArenaSynergy* synergy);
    void ShowPanelImpl() override;
    void ShowHeroes(const Heroes& heroes) const;
    void ShowLevels(const Levels& levels, const Levels& reached);
    void ShowLevel(engine::Object& row, const ArenaSynergyList& level, bool isReached);

    const ArenaSynergy* m_synergy = nullptr;  // none for those who are picked
};
