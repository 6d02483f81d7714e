/*
 * Fills the rows of defenders and the cards of facilities, and reports clicks on them through the
 * callback passed to SetData. SetData has to come before any click or other update, since it
 * stores the callback and the values that later calls work from. For a defender these are the
 * member, the deck slot and the number of face places, which OnRecon needs to reveal the heroes
 * later. A facility card keeps its own counts, so members can be added without filling it again.
 */
#include "guild/siege/siege_defenders.h"

#include "core/looks/sprites_lib.h"
#include "data/tables/guild_siege.h"
#include "engine/drawing/text.h"
#include "guild/guild_member.h"
#include "guild/siege/guild_siege_war_decks.h"
#include "guild/siege/siege_facility_view.h"
#include "guild/siege/siege_slots.h"
#include "ui/widget_util.h"

COMPONENT(GuildSiegeUIDefenceMemberListItem)
COMPONENT(GuildSiegeWarDefenceFacilityListItem)

// ---- A defender

void GuildSiegeUIDefenceMemberListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Choose", &GuildSiegeUIDefenceMemberListItem::Choose);
}

// Rounds down, so 2 of 3 gives 66. A whole of zero gives 0 instead of a division by zero.
static int PercentOf(int part, int whole) { return whole < 1 ? 0 : 100 * part / whole; }

void GuildSiegeUIDefenceMemberListItem::SetData(PanelType panelType, Slot facilitySlot,
                                                const GuildMember& member, int deckSlot, OnClick onClick) {
    m_onClick = std::move(onClick);
    memberId = member.uid;
    defenceDeckSlot = deckSlot;
    Util::SetUILabel(object().Find("Name"), {"{0}", text::AsWritten(member.name)});
    // These stay empty for NPCs and for members without war records, which clears whatever the
    // labels showed before.
    LocalizedText defences, wars;
    if (const auto& known = member.siegeWarUserInfo; known && !member.isNpc()) {
        // Seven wins and three losses give 70%, and the number in brackets is the seven wins.
        defences = {"최근 1달 방어 성공률 {0}% ({1}회)",
                    PercentOf(known->defenceWin, known->defenceWin + known->defenceLose), known->defenceWin};
        wars = {"지난 섬멸전 순위 {0}% ({1}위)",
                PercentOf(known->annihilationRank, known->annihilationRankTotal), known->annihilationRank};
    }
    Util::SetUILabel(object().Find("Defences"), defences);
    Util::SetUILabel(object().Find("Wars"), wars);

    // Has to be set before ShowFaces, which reads it.
    m_faceSlotNum = GuildManager::GetMaxFacilityDefUnitNum(facilitySlot);
    const GuildSiegeWarDefenceDeck* const deck = member.GetSiegeWarDefenceDeck(deckSlot);
    Util::SetUILabel(object().Find("Level"),
                     deck ? LocalizedText("평균 LV {0}", deck->averageLv) : LocalizedText());
    // The two defence panels show the heroes at once. In other panels the deck must have been
    // scouted, or ShowFaces gets null; the average level above is shown either way.
    const bool isOwn = panelType == PanelType::DefenceSetting || panelType == PanelType::Defence;
    ShowFaces(deck && (isOwn || deck->recon()) ? deck : nullptr);
}

// May be called for any member: rows of others ignore it, as does a row whose deck is missing or
// not scouted.
void GuildSiegeUIDefenceMemberListItem::OnRecon(const GuildMember& member) {
    const GuildSiegeWarDefenceDeck* const deck = member.GetSiegeWarDefenceDeck(defenceDeckSlot);
    if (member.uid == memberId && deck && deck->recon()) ShowFaces(deck);
}

void GuildSiegeUIDefenceMemberListItem::ShowFaces(const GuildSiegeWarDefenceDeck* deck) const {
    const engine::Object* const faces = object().Find("Faces");
    // With five children, four places and a deck of three, children 0 to 2 get faces, child 3
    // stays visible but empty, and child 4 is hidden. The null texture removes a face left from an
    // earlier deck.
    for (int i = 0; faces && i < faces->childCount(); ++i) {
        engine::Object& place = *faces->Child(i);
        place.SetActive(i < m_faceSlotNum);
        const bool isSeen = deck && i < static_cast<int>(deck->unitList.size());
        Util::SetUITexture(
            place.Find("Face"),
            isSeen ? SpritesLib::GetFaceTextureByUnitId(deck->unitList[static_cast<std::size_t>(i)]->unitId)
                   : nullptr);
    }
}

void GuildSiegeUIDefenceMemberListItem::Select(bool isSelected) const {
    Util::SetObjectVisible(object().Find("Select"), isSelected);
}

// ---- A facility

void GuildSiegeWarDefenceFacilityListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Choose", &GuildSiegeWarDefenceFacilityListItem::Choose);
}

void GuildSiegeWarDefenceFacilityListItem::SetData(int facilityId, Slot slot, int userNum, int npcNum,
                                                   int level, OnClick onClick) {
    facilitySlot = slot;
    loadedUserNum = userNum;
    loadedNpcNum = npcNum;
    m_onClick = std::move(onClick);
    const GuildSiegeTownFacility* const row = Rows<GuildSiegeTownFacility>()[facilityId];
    Util::ShowSiegeFacility(object().Find("Picture"), facilityId);
    Util::SetUILabel(object().Find("Name"), row ? row->name : Text());
    Util::SetUILabel(object().Find("Level"), {"LV {0}", level});
    // Adding zero changes no count but writes the label.
    AddUserNum(0, false);
    Select(false);
}

// Users and NPCs are counted apart, while the label shows their sum.
void GuildSiegeWarDefenceFacilityListItem::AddUserNum(int num, bool isNpc) {
    (isNpc ? loadedNpcNum : loadedUserNum) += num;
    Util::SetUILabel(object().Find("Count"), {"{0}명", loadedMemberNum()});
}

void GuildSiegeWarDefenceFacilityListItem::Select(bool isSelected) const {
    Util::SetObjectVisible(object().Find("Check"), isSelected);
    // Without a selection the flag takes the colour of the invalid slot, not that of its side.
    Util::SetUISpriteColor(object().Find("Flag"),
                           Util::GetSiegeSideColor(isSelected ? facilitySlot : Slot::Invalid));
}
