// The facilities of the player's guild: building them, making them stronger, and exchanging them.
#pragma once

#include "core/enums/guild.h"
#include "engine/objects/routine.h"
#include "heroes/growth/popup_level_plus.h"

class GuildSiegeWarFacilityWar;
struct GuildSiegeWarFacility;
struct GuildSiegeTownFacility;

// A facility as a card.
class GuildSiegeWarFacilityListItem : public engine::Component {
public:
    using OnClick = engine::Callback<void(GuildSiegeWarFacilityListItem&)>;

    static void Describe(engine::ComponentClass& type);
    // Without a place the card stands for the facility wherever it is.
    void SetData(int facilityId, const GuildSiegeWarFacilityWar* place = nullptr, OnClick onClick = {});
    void Refresh() const;  // after the facility was built or reinforced
    void Select(bool isSelected) const;
    void Choose() { m_onClick(*this); }

    int facilityId = 0;
    const GuildSiegeWarFacilityWar* facilityWar = nullptr;
    const GuildSiegeWarFacility* facility() const;  // none for a facility that isn't built
    const GuildSiegeTownFacility* row() const;
    bool canConstruct() const;

private:
    OnClick m_onClick;
};

class GuildPopupSiegeWarFacilitySelect : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(Mode, Management, ChangeFrom, ChangeTo)

    static void Describe(engine::ComponentClass& type);
    static void Show(Mode mode);

private:
    void UpdateUI();
    void AddCard(int facilityId, const GuildSiegeWarFacilityWar* place = nullptr);
    void OnSelectItem(GuildSiegeWarFacilityListItem& card);
    void ShowButtons() const;
    void OnConstructFacility();
    void OnReinforceFacility();
    void OnSelectFacility();

    Mode m_mode = Mode::Management;
    const GuildSiegeWarFacilityWar* m_facilityWarToChange = nullptr;
    engine::Ref<GuildSiegeWarFacilityListItem> m_selected;
};

// Builds or reinforces a facility. Building is one step, further levels are chosen. Both are paid with the
// guild's money.
class GuildPopupSiegeWarFacilityReinforce : public PopupLevelPlus {
public:
    CLASS_ENUM(Mode, Construct, Reinforce)

    static void Describe(engine::ComponentClass& type);
    static void Show(GuildSiegeWarFacilityListItem& card, Mode mode);

private:
    Target GetTarget() const override;
    std::pair<int, int> GetExpOfLevel(int level) const override;
    std::vector<Means> GetMeans() const override;
    int GetLevelUpCost(int toLevel, const Means& means) const override;
    Words GetWords() const override;
    engine::RoutineOf<bool> Confirm(Means means, int cost) override;
    engine::RoutineOf<bool> Request(int toLevel, Means means, int cost) override;
    void UpdateUI() override;
    void OnGrown();
    void ShowEffect();

    Mode m_mode = Mode::Reinforce;
    int m_facilityId = 0;
    engine::Ref<GuildSiegeWarFacilityListItem> m_card;
};

// The question before facilities are exchanged: what the defenders lose by it, and what stands where
// afterwards.
class GuildPopupSiegeWarFacilityChange : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const GuildSiegeWarFacilityWar& facilityFrom, int facilityTo);

protected:
    void ShowCard(const char* name, int facilityId) const;
    virtual engine::RoutineOf<bool> ChangeFacility();

    EnumData::GuildSiegeFacilitySlot m_slot = EnumData::GuildSiegeFacilitySlot::Invalid;
    int m_to = 0;  // GuildSiegeTownFacilities id

private:
    void OnChangeBtn();
    engine::Routine Change();
    engine::RoutineHandle m_request;
};

// The same question for fortresses, each of which takes its dependent facility along.
class GuildPopupSiegeWarFortressChange : public GuildPopupSiegeWarFacilityChange {
public:
    static void Describe(engine::ComponentClass& type) { GuildPopupSiegeWarFacilityChange::Describe(type); }
    static void Show(const GuildSiegeWarFacilityWar& fortressFrom, int fortressTo);

private:
    engine::RoutineOf<bool> ChangeFacility() override;
};
