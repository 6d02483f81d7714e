// Structures on a facility's map beside the heroes who defend it: towers, barracks and obstacles. These
// components belong to the screen on which the defence is arranged
// (pvp/battlefield/panel_battle_field_defense.h).
#pragma once

#include "core/enums/guild.h"
#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

// The facilities around the one that is arranged, how much is built on its map, and the button to build more.
class GuildUISiegeWarDefSettingBoard : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void UpdateLabels();
    void UpdateLeftLabels() const;
    void UpdateRightLabels() const;
    void ShowTime();
    void OpenList();
    void ReturnToSiege();
};

// A type of obstacles in the list of what can be built.
class GuildUISiegeWarDefenceFacilityListItem : public engine::Component {
public:
    using ObjectType = EnumData::GuildSiegeObjectType;
    using OnClick = engine::Callback<void(GuildUISiegeWarDefenceFacilityListItem&)>;

    static void Describe(engine::ComponentClass& type);
    ObjectType objectType = ObjectType::Tower;  // set by the template
    OnClick onClick;

    void Setting() const;
    void Select(bool isSelected) const;
    bool canPlace() const;

private:
    void Choose() { onClick(*this); }
};

class GuildPopupSiegeWarFacilityDefSetting : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void UpdateUI();
    void OnSelectItem(GuildUISiegeWarDefenceFacilityListItem& row);
    void SetPosButton();
    void CancelButton();
    void AutoArrangeButton();

    engine::Ref<GuildUISiegeWarDefenceFacilityListItem> m_selectedItem;
};

// Asks which variant of a type to build, unless there is only one.
class GuildPopupSiegeWarDefenceFacilitySelect : public ZorvikUIModalPopup {
public:
    using ObjectType = EnumData::GuildSiegeObjectType;
    using OnChosen = engine::Callback<void(int subType)>;

    static void Describe(engine::ComponentClass& type);
    static void Show(ObjectType type, OnChosen callback);

private:
    void UpdateUI() const;
    void OnSelectItem(int index);
    void OnConfirm();

    static inline int subTypeIdx = 0;  // the last choice is offered again
    ObjectType m_type = ObjectType::Tower;
    OnChosen m_callback;
};
class GuildSiegeVariantItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    engine::Callback<void(int index)> onClick;

private:
    void Choose() { onClick(object().siblingIndex()); }
};

// The button beside an obstacle on the map: it puts another variant in its place.
class GuildSiegeVariantButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;

private:
    void ChangeVariant();
};
