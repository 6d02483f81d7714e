// The land of one guild, and its defenders. The player's own guild is prepared here, the other guild is
// attacked.
#pragma once

#include "core/battle/coming_battle.h"
#include "core/enums/guild.h"
#include "engine/objects/routine.h"
#include "ui/self_registering.h"

class BattleDeck;
class GuildData;
class GuildSiegeUIDefenceMemberListItem;
class GuildSiegeUIFacility;
class GuildSiegeWarDefenceDeck;
struct GuildSiegeWarWar;

class GuildPanelSiegeWarMatch : public PanelSelfRegister2UIComponentsBehaviour {
public:
    using PanelType = EnumData::GuildSiegeWarOrderType;

    static void Describe(engine::ComponentClass& type);
    static void Show(std::uint64_t guildId, PanelType type);
    static void Show();                // shows the same land again
    static void RefreshUI();           // updates the screen after changes, even while it is hidden
    static void LeaveEndedSequence();  // returns to the lobby, since the next sequence has other buttons
    void ShowPanel() override;
    void ClosePanel() override;  // returns to the lobby

private:
    engine::Routine Init();
    engine::RoutineOf<bool> CheckInitFacilities();
    void UpdateUI();
    void ShowButtons() const;
    void UpdateMapUI();
    void UpdateDefenceInfoUI();

    void ChooseFirstFacility();
    void OnSelectFacility(GuildSiegeUIFacility& facility);
    void OnSelectDefenceUser(GuildSiegeUIDefenceMemberListItem& row);
    engine::Routine AskForDefenders(EnumData::GuildSiegeFacilitySlot slot);

    const GuildSiegeWarWar* war() const;
    const GuildSiegeWarDefenceDeck* selectedDeck() const;
    bool mayManage() const;

    // ---- Buttons for the chosen place and defender
    void GoSiegeWarButton();
    bool CheckPhase();
    engine::Routine PrepareAttack();
    void ShowGuildSiegeWarAttackEntrySelect(ComingBattle::For deckIsFor);
    BattleDeck* SetGuildSiegeBattleInfo(ComingBattle::For deckIsFor);
    void OnAttackDeckRegistered() { SetGuildSiegeBattleInfo(ComingBattle::For::march); }
    void SetDefenceDeckButton();
    void OnShamButton();
    engine::Routine Practise();
    void ReconButton();
    engine::Routine Recon();
    void SetPointButton();
    void ChangePhaseButton();
    engine::Routine ChangePhase();
    void OnMemberFacilityMngButton();
    void OnManageFacilityButton();
    void OnChangeFacilityButton();
    void OnTestFallButton();

    static GuildPanelSiegeWarMatch* Find();

    std::uint64_t m_guildId = 0;
    PanelType m_panelType = PanelType::DefenceSetting;
    std::shared_ptr<GuildData> m_guild;
    engine::Ref<GuildSiegeUIFacility> m_facility;
    engine::Ref<GuildSiegeUIDefenceMemberListItem> m_defender;
    engine::RoutineHandle m_course, m_request;
};
