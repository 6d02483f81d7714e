// What is built on a facility's map beside the heroes who defend it: towers, barracks and obstacles. All of
// it stands on the screen on which the defence is arranged (pvp/battlefield/panel_battle_field_defense.h).
#pragma once

#include "core/enums/guild.h"
#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

// The facilities around this one, how much is built here, and the way to build more.
class GuildUISiegeWarDefSettingBoard : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void UpdateLabels();
    void UpdateLeftLabels() const;
    void UpdateRightLabels() const;
    void OpenList();
};

// A kind of them, in the list.
class GuildUISiegeWarDefenceFacilityListItem : public engine::Component {
public:
    using ObjectType = EnumData::GuildSiegeObjectType;
    using OnClick = engine::Callback<void(GuildUISiegeWarDefenceFacilityListItem&)>;

    static void Describe(engine::ComponentClass& type);
    ObjectType objectType = ObjectType::Tower;  // told by the template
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

// Which variant of a kind. It isn't asked when there is only one.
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

// Beside something that stands there already: another variant in its place.
class GuildSiegeVariantButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;

private:
    void ChangeVariant();
};
