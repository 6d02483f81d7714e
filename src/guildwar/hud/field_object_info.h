// All about a corps or a building on the field, as it is now: how it looks, its stats, and what helps or
// hinders it.
#pragma once

#include "guildwar/entities/data_tables.h"
#include "ui/zorvik_ui_modal_popup.h"

class UIGuildWarFieldObjectInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const GuildWar::CorpsData& corps);
    static void Show(const GuildWar::BuildingData& building);

    void OnUpdate() override;

private:
    static UIGuildWarFieldObjectInfo* Open();
    void UpdateUI();
    void ShowCorps(const GuildWar::CorpsData& corps);
    void ShowBuilding(const GuildWar::BuildingData& building);
    void ShowGuild(const GuildWar::GuildData* guild);
    void ShowStat(const char* name, std::optional<int> value);
    void ShowBar(const char* name, std::int64_t value, std::int64_t most);
    void ShowPassives(const auto& passives, int now);
    void OnClickSkills();

    // What is shown; it may go meanwhile.
    std::shared_ptr<const GuildWar::CorpsData> m_corps;
    std::shared_ptr<const GuildWar::BuildingData> m_building;
    const GuildWarPassiveAttribute* m_passive = nullptr;  // whose parts are listed
    float m_untilUpdate = 0;
};

// What a corps can do besides its usual attack.
class UIGuildWarCorpsSkillList : public ZorvikUIModalPopup {
public:
    static void ShowInfo(std::vector<int> functionIds);  // GuildWarCombatActiveFunctions; those below 1 are none
    void OnFocusOut() override { ClosePanel(); }
};
