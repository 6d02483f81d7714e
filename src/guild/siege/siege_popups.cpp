/*
 * Fills and shows four popups of the guild siege, each built from a prefab by its static Show,
 * which stops when the popup can't be instantiated. The attack popup is the one that reports back:
 * its buttons lead to a callback with march, for heroes kept from before, or with enlist, for a
 * new choice. The other three only display: the members' scores, the rewards by facility, and the
 * passive bonus that goes with a facility's level.
 */
#include "guild/siege/siege_popups.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/level_util.h"
#include "data/tables/guild_siege.h"
#include "engine/drawing/text.h"
#include "engine/widgets/grid.h"
#include "guild/guild_manager.h"
#include "guild/guild_member_list_view.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_facility_view.h"
#include "ui/construction.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(GuildPopupSiegeWarAttackDeck)
COMPONENT(GuildPopupSiegeWarRanking)
COMPONENT(GuildPopupSiegeWarReward)
COMPONENT(GuildPopupSiegeWarHeadquarter)

// ---- GuildPopupSiegeWarAttackDeck

void GuildPopupSiegeWarAttackDeck::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("SkipButton", &GuildPopupSiegeWarAttackDeck::SkipButton);
    type.Operation("EditButton", &GuildPopupSiegeWarAttackDeck::EditButton);
}

void GuildPopupSiegeWarAttackDeck::Show(const std::string& enemyGuildName, Attack callback) {
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupSiegeWarAttackDeck>(PrefabsLib::guildSiegeWarPopupAttackDeck());
    if (!popup) return;
    popup->m_callback = std::move(callback);
    popup->UpdateUI(text::AsWritten(enemyGuildName));
    popup->ShowPanel();
}

static std::shared_ptr<GuildSiegeWarAttackDeck> MyDeck() {
    // Null both without member info and without a deck, so callers treat the two cases alike.
    const GuildMember* const me = GuildManager::myInfo();
    return me ? me->siegeWarAttackDeck : nullptr;
}

void GuildPopupSiegeWarAttackDeck::UpdateUI(const std::string& enemyGuildName) const {
    Util::SetUILabel(
        object().Find("Desc"),
        {"{0} 연합과의 연합공방전에 출정할 장수를 선택합니다.\n({1} 부대를 선택할 수 있으며, 이는 {2}과의\n"
         "{3}차례 공방전이 끝날 때까지 유지됩니다.)",
         enemyGuildName, ClientConst::GuildSiegeWarAttackDeckUnit, enemyGuildName,
         ClientConst::GuildSiegeWarSiegePerLeague});
    const auto deck = MyDeck();
    // Exactly one of the two buttons shows: Btn1 without a deck, Btn2 with one, even if it holds
    // no heroes.
    Util::SetObjectVisible(object().Find("Btn1"), !deck);
    Util::SetObjectVisible(object().Find("Btn2"), deck != nullptr);
    const auto heroes = deck ? deck->GetUserUnits() : std::vector<UserUnits::Pointer>();
    const engine::Object* const faces = object().Find("Faces");
    // Goes through the faces of the prefab, not through the heroes, so that unused faces are
    // cleared: with five faces and three heroes, the last two get a null texture. Heroes beyond
    // the last face aren't shown.
    for (int i = 0; faces && i < faces->childCount(); ++i)
        Util::SetUITexture(faces->Child(i)->Find("Face"),
                           i < static_cast<int>(heroes.size())
                               ? SpritesLib::GetFaceTexture(heroes[static_cast<std::size_t>(i)].get())
                               : nullptr);
}

void GuildPopupSiegeWarAttackDeck::SkipButton() {
    const auto deck = MyDeck();
    // A deck whose unitInfos is empty counts as none. There is nothing to inherit then, so the
    // button leads to a fresh choice.
    if (!deck || deck->unitInfos.empty()) return EditButton();
    // A second press while the request runs is ignored.
    if (!m_request.IsRunning()) m_request = StartRoutine(Inherit());
}
engine::Routine GuildPopupSiegeWarAttackDeck::Inherit() {
    const bool isKept = co_await GuildSiegeWar::InheritAttackDeck();
    // Copied to a local because the popup is closed before the call, and its members may be gone
    // by then.
    const auto callback = m_callback;
    ClosePanel();
    // When inheriting fails, the popup closes and the attack doesn't go on.
    if (isKept) callback(ComingBattle::For::march);
}
void GuildPopupSiegeWarAttackDeck::EditButton() {
    const auto callback = m_callback;
    ClosePanel();
    callback(ComingBattle::For::enlist);
}

// ---- Rankings and rewards

void GuildPopupSiegeWarRanking::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupSiegeWarRanking>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/GuildSiegeWar/Popup_Ranking"));
    if (!popup) return;
    popup->ShowPanel();
    SiegeWar().UpdateMemberRankInfo();
    auto* const list = popup->object().GetInChildren<GuildUIMemberListObject>(true);
    if (!list) return;
    // Builds a column from a single getter, so the text shown and the sort order can't disagree.
    // The comparison is a difference: 1,200 against 900 points gives 300, and equal points give 0.
    const auto column = [](auto points) {
        return GuildUIMemberListObject::CustomColumn{
            .text = [points](const GuildMember& member) { return Util::Commify(points(member)); },
            .compare = [points](const GuildMember& one,
                                const GuildMember& other) { return points(one) - points(other); }};
    };
    // Attack, defence and their sum, set before SetMembers so that the columns are there when the
    // members arrive.
    list->customColumns = {
        column([](const GuildMember& member) { return member.atkInfo.score; }),
        column([](const GuildMember& member) { return member.defInfo.score; }),
        column([](const GuildMember& member) { return member.atkInfo.score + member.defInfo.score; })};
    const GuildMembers& members = MyGuildData::instance().members;
    list->SetMembers({members.begin(), members.end()});
}

void GuildPopupSiegeWarReward::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupSiegeWarReward>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/GuildSiegeWar/Popup_Reward"));
    if (!popup) return;
    popup->ShowPanel();
    auto* const grid = popup->object().GetInChildren<engine::Grid>(true);
    if (!grid) return;
    for (const GuildSiegeTownFacility& facility : Rows<GuildSiegeTownFacility>()) {
        const auto rewards =
            RewardInfo::GetRewardInfos(facility.reward0, EnumData::RewardType{facility.type0});
        // A facility without rewards gets no row. This is tested first, so that no row is
        // instantiated only to stay empty.
        engine::Object* const row =
            rewards.empty() ? nullptr
                            : Util::InstantiateOn(
                                  PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/GuildSiegeWar/RewardListItem"),
                                  &grid->object());
        if (!row) continue;
        Util::ShowSiegeFacility(row->Find("Picture"), facility.id);
        Util::SetUILabel(row->Find("Name"), facility.name);
        Util::AddRewardUI(row->Find("Rewards"), rewards, {.scale = 0.62f, .depth = 2, .showsRange = true});
    }
    grid->Reposition();
}

// ---- GuildPopupSiegeWarHeadquarter

void GuildPopupSiegeWarHeadquarter::Show(int fortressId, int facilityId, int facilityExp) {
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupSiegeWarHeadquarter>(PrefabsLib::guildSiegeWarPopupHeadquarter());
    if (!popup) return;
    popup->UpdateUI(fortressId, facilityId, facilityExp);
    popup->ShowPanel();
}

void GuildPopupSiegeWarHeadquarter::UpdateUI(int fortressId, int facilityId, int facilityExp) const {
    const GuildSiegeTownFacility* const facility = Rows<GuildSiegeTownFacility>()[facilityId];
    // An unknown facility leaves the texts as the prefab has them, yet Show still opens the popup.
    if (!facility) return;
    const GuildSiegeTownFacility* const fortress = Rows<GuildSiegeTownFacility>()[fortressId];
    // The space is joined to the fortress's name, so an unknown fortress leaves no gap in the
    // sentence.
    Util::SetUILabel(object().Find("Desc"),
                     {"{0} 기관이 유지되면\n모든 부대가 다음과 같은 효과를 요새{1}에서 받습니다.",
                      facility->name, fortress ? " " + LocalizedText(fortress->name).Build() : ""});
    const int level = LevelUtil::GetGuildFacilityLevel(facilityId, facilityExp);
    // Levels count from 1 and the list from 0: level 3 reads byLv[2]. A level beyond the list
    // gives no row, hence no commander and no passive text.
    const GuildSiegeTownFacilityByLV* const row =
        level <= facility->byLv.size() ? Rows<GuildSiegeTownFacilityByLV>()[facility->byLv[level - 1]]
                                       : nullptr;
    const GuildSiegeCommander* const commander = row ? Rows<GuildSiegeCommander>()[row->commander] : nullptr;
    // Values 1 and 2 are read, so the list needs at least three.
    if (commander && commander->passiveVal.size() > 2)
        Util::SetUILabel(object().Find("Passive"),
                         {commander->desc, commander->passiveVal[1], commander->passiveVal[2]});
}
