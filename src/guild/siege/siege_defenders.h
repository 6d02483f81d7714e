// The defenders of facilities in a siege, as rows and cards.
#pragma once

#include "core/enums/guild.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class GuildMember;
class GuildSiegeWarDefenceDeck;

// A defender of the chosen facility, and the heroes there. Another guild's heroes show only after scouts have
// been there.
class GuildSiegeUIDefenceMemberListItem : public engine::Component {
public:
    using PanelType = EnumData::GuildSiegeWarOrderType;
    using Slot = EnumData::GuildSiegeFacilitySlot;
    using OnClick = engine::Callback<void(GuildSiegeUIDefenceMemberListItem&)>;

    static void Describe(engine::ComponentClass& type);
    void SetData(PanelType panelType, Slot facilitySlot, const GuildMember& member, int deckSlot,
                 OnClick onClick);
    void OnRecon(const GuildMember& member);
    void Select(bool isSelected) const;

    std::uint64_t memberId = 0;
    int defenceDeckSlot = 0;

private:
    void Choose() { m_onClick(*this); }
    void ShowFaces(const GuildSiegeWarDefenceDeck* deck) const;  // without a deck no faces show

    OnClick m_onClick;
    int m_faceSlotNum = 0;
};

// A facility to which members are sent.
class GuildSiegeWarDefenceFacilityListItem : public engine::Component {
public:
    using Slot = EnumData::GuildSiegeFacilitySlot;
    using OnClick = engine::Callback<void(GuildSiegeWarDefenceFacilityListItem&)>;

    static void Describe(engine::ComponentClass& type);
    void SetData(int facilityId, Slot slot, int userNum, int npcNum, int level, OnClick onClick);
    void Select(bool isSelected) const;
    void AddUserNum(int num, bool isNpc);

    Slot facilitySlot = Slot::Invalid;
    int loadedUserNum = 0, loadedNpcNum = 0;
    int loadedMemberNum() const { return loadedUserNum + loadedNpcNum; }

private:
    void Choose() { m_onClick(*this); }
    OnClick m_onClick;
};
