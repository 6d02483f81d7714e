// All about a corps or a building on the field, as it is now: its look, its stats, and its passives. A corps
// or building that has gone stays as it was seen last.
#pragma once

#include "guildwar/entities/data_tables.h"
#include "ui/zorvik_ui_modal_popup.h"

class GuildWarFieldObjectPopup : public ZorvikUIModalPopup {
public:
    void OnUpdate() override;

protected:
    virtual void UpdateUI() = 0;
    void ShowGuild(const GuildWar::GuildData* guild);
    void ShowStat(const char* name, int value);
    void ShowBar(const char* name, std::int64_t value, std::int64_t most);  // hides the bar when `most` is 0
    void ShowPassives(const auto& passives, int now);

private:
    float m_untilUpdate = 0;
};

class UIGuildWarCorpsDetails : public GuildWarFieldObjectPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void ShowInfo(const GuildWar::CorpsData& corps);

private:
    void UpdateUI() override;
    void OnClickSkills();

    std::shared_ptr<const GuildWar::CorpsData> m_corps;
};

class UIGuildWarBuildingInfo : public GuildWarFieldObjectPopup {
public:
    static void ShowInfo(const GuildWar::BuildingData& building);

private:
    void UpdateUI() override;

    std::shared_ptr<const GuildWar::BuildingData> m_building;
};

// Only the passives on a corps or building.
class UIGuildWarPopupPassiveList : public GuildWarFieldObjectPopup {
public:
    static void Show(const GuildWar::CorpsData& corps);
    static void Show(const GuildWar::BuildingData& building);

private:
    static void Show(std::shared_ptr<const GuildWar::CorpsData> corps,
                     std::shared_ptr<const GuildWar::BuildingData> building);
    void UpdateUI() override;

    std::shared_ptr<const GuildWar::CorpsData> m_corps;  // none when a building is shown
    std::shared_ptr<const GuildWar::BuildingData> m_building;
};

// Lists the skills of a corps besides its usual attack.
class UIGuildWarCorpsSkillList : public ZorvikUIModalPopup {
public:
    // GuildWarCombatActiveFunctions ids; those below 1 are none.
    static void ShowInfo(std::vector<int> functionIds);
    void OnFocusOut() override { ClosePanel(); }
};
