// Assigns the members of the guild: each defends a fortress and two other facilities. The assignment of all
// members is sent at once.
#pragma once

#include <map>

#include "core/enums/guild.h"
#include "engine/objects/routine.h"
#include "ui/self_registering.h"

class GuildMember;
class GuildSiegeWarDefenceFacilityListItem;
class GuildUIMemberListObject;

class GuildPanelSiegeMemberFacilityMng : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    void ShowPanel() override;
    void ClosePanel() override;  // returns to the land without sending what wasn't confirmed

private:
    using Slot = EnumData::GuildSiegeFacilitySlot;
    // The facility that one of a member's decks defends.
    struct Post {
        Slot facility;
        int deckSlot;
    };
    using Posts = std::vector<Post>;

    engine::Routine Load();
    void UpdateFacilityUI();
    void UpdateMemberListUI();
    void UpdateLabels() const;
    void OnSelectMember();
    void OnSelectFacility(GuildSiegeWarDefenceFacilityListItem& card);
    bool Assign(Posts& posts, const GuildSiegeWarDefenceFacilityListItem& card) const;
    void OnConfirmDefenceButton();
    engine::Routine Send();

    GuildUIMemberListObject* list() const;
    std::map<Slot, engine::Ref<GuildSiegeWarDefenceFacilityListItem>> m_cards;
    std::map<std::uint64_t, Posts> m_posts;               // by member
    std::vector<std::shared_ptr<GuildMember>> m_members;  // in the order in which they are sent
    engine::RoutineHandle m_request;
};
