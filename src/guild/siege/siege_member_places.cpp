/*
 * Lets the player assign guild members, NPCs included, to the facilities of their own guild's land
 * before a siege. Opening the screen loads the stored facilities and decks, then builds the
 * facility cards and the member table. The working copy is m_posts, which holds for each listed
 * member the chosen facilities and the deck used in each one. Picking a table row marks that
 * member's cards, and picking a card adds or removes a post. Those changes stay local until the
 * confirm button finds every listed member fully placed and sends the whole assignment at once.
 */
#include "guild/siege/siege_member_places.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/guild_siege.h"
#include "engine/drawing/text.h"
#include "engine/widgets/grid.h"
#include "guild/guild_manager.h"
#include "guild/guild_member_list_view.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_defenders.h"
#include "guild/siege/siege_facility_view.h"
#include "guild/siege/siege_match.h"
#include "guild/siege/siege_slots.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/ui_dead_end_checker.h"

COMPONENT(GuildPanelSiegeMemberFacilityMng)

using GuildManager::IsFortressSlot;
using Slot = EnumData::GuildSiegeFacilitySlot;

// Registers the two button handlers under text names. Cards and table rows are not registered
// here, since they get their callbacks in code when they are filled.
void GuildPanelSiegeMemberFacilityMng::Describe(engine::ComponentClass& type) {
    type.Operation("ClosePanel", &GuildPanelSiegeMemberFacilityMng::ClosePanel);
    type.Operation("OnConfirmDefenceButton", &GuildPanelSiegeMemberFacilityMng::OnConfirmDefenceButton);
}

// Does nothing if the screen is not registered or lacks this component.
void GuildPanelSiegeMemberFacilityMng::Show() {
    engine::Object* const screen = UIComponents::instance().Item("GuildPanelSiegeMemberFacilityMng");
    if (auto* const panel = screen ? screen->Get<GuildPanelSiegeMemberFacilityMng>() : nullptr)
        panel->ShowPanel();
}
void GuildPanelSiegeMemberFacilityMng::ShowPanel() {
    PanelSelfRegister2UIComponentsBehaviour::ShowPanel();
    setVisible(true);
    m_request = StartRoutine(Load());
}
// Returns to the land that was shown before. Load also comes here when its data can't be fetched,
// so the screen never stays open half filled after such a failure.
void GuildPanelSiegeMemberFacilityMng::ClosePanel() {
    PanelSelfRegister2UIComponentsBehaviour::ClosePanel();
    setVisible(false);
    GuildPanelSiegeWarMatch::Show();
}

engine::Routine GuildPanelSiegeMemberFacilityMng::Load() {
    // The second request is made only if the first succeeds, and a failure of either closes the
    // screen.
    if (!co_await OwnSiege().UpdateAllFacilityWars() || !co_await OwnSiege().GetAllDefenceDecks())
        co_return ClosePanel();
    if (MyGuildData::instance().members.needDetailInfo())
        co_await GuildManager::GetGuildMembersDetail(GuildManager::myGuildId());
    // Cards must exist before the member list is filled, because that step ends by marking the
    // selected member's cards and adding up the counts they hold. In the other order the first
    // opening would show totals of zero.
    UpdateFacilityUI();
    UpdateMemberListUI();
}

// ---- Display

GuildUIMemberListObject* GuildPanelSiegeMemberFacilityMng::list() const {
    return object().GetInChildren<GuildUIMemberListObject>(true);
}

void GuildPanelSiegeMemberFacilityMng::UpdateFacilityUI() {
    // Cards are created in this order, left and right in turn, so it also sets their order under
    // each parent.
    constexpr std::array order{Slot::LeftFortress,    Slot::RightFortress, Slot::LeftDependency,
                               Slot::RightDependency, Slot::LeftFree1,     Slot::RightFree1,
                               Slot::LeftFree2,       Slot::RightFree2,    Slot::Common};
    for (const Slot slot : order) {
        const GuildSiegeWarFacilityWar* const place = OwnSiege().facilityWars[slot];
        if (!place || !place->row()) continue;  // an empty place needs no defenders
        // A card is created only the first time its slot is needed. Later openings reuse it and
        // just give it new data, so cards don't pile up.
        auto& card = m_cards[slot];
        if (!card)
            card = Util::InstantiateOn<GuildSiegeWarDefenceFacilityListItem>(
                PrefabsLib::guildSiegeWarFacilityListItem(),
                object().Find(IsFortressSlot(slot)   ? "Places/Fortress"
                              : slot == Slot::Common ? "Places/Common"
                                                     : "Places/Facility"));
        if (card)
            card->SetData(place->facilityId, slot, place->loadedUserNum(), place->loadedNpcNum(),
                          place->level(), {this, &GuildPanelSiegeMemberFacilityMng::OnSelectFacility});
    }
    // The grids have to lay out their children again after cards were added.
    for (engine::Grid* const grid : object().Find("Places")->GetAllInChildren<engine::Grid>(true))
        grid->Reposition();
}

// Only members who have stored all three decks can be assigned.
void GuildPanelSiegeMemberFacilityMng::UpdateMemberListUI() {
    // Posts are rebuilt from the stored assignment, so choices that were never confirmed are
    // dropped when the screen is loaded again.
    m_posts.clear();
    m_members = MyGuildData::instance().GetHasDefenceDeckMembers();
    for (const auto& member : m_members)
        for (const auto& [slot, place] : OwnSiege().facilityWars.facilities)
            for (const auto& loaded : place.loadedMembers)
                if (loaded.memberId == member->uid) m_posts[member->uid].push_back({slot, loaded.slot});

    GuildUIMemberListObject* const table = list();
    if (!table) return;
    // Wraps the facility's name in colour markup for its side. Each part is scaled to 0-255 and
    // cut to a whole number, so a colour of (1, 0.5, 0) gives [FF7F00]. A slot without a facility
    // row gets an empty Text as its name.
    const auto nameOf = [](Slot slot) {
        const GuildSiegeWarFacilityWar* const place = OwnSiege().facilityWars[slot];
        const GuildSiegeTownFacility* const row =
            place ? Rows<GuildSiegeTownFacility>()[place->facilityId] : nullptr;
        const engine::Color color = Util::GetSiegeSideColor(slot);
        const auto byte = [](float part) { return static_cast<int>(part * 255); };
        return Format("[{0:X2}{1:X2}{2:X2}]{3}[-]", byte(color.r), byte(color.g), byte(color.b),
                      LocalizedText(row ? row->name : Text()).Build());
    };
    const auto listed = [this, nameOf](const GuildMember& member, bool isFortress) {
        std::string names;
        for (const Post& post : m_posts[member.uid])
            if (IsFortressSlot(post.facility) == isFortress)
                names += (names.empty() ? "" : ", ") + nameOf(post.facility);
        return names;
    };
    // Gives the member's slot numbers of one kind, in the order in which the posts were added, not
    // sorted.
    const auto slots = [this](const GuildMember& member, bool isFortress) {
        std::vector<int> found;
        for (const Post& post : m_posts[member.uid])
            if (IsFortressSlot(post.facility) == isFortress) found.push_back(ToInt(post.facility));
        return found;
    };
    const auto order = [](const auto& a, const auto& b) { return a < b ? -1 : b < a ? 1 : 0; };
    // The table keeps these functions after this method returns, so the helpers are captured by
    // copy. They read m_posts through this at each call and therefore see later changes.
    table->customColumns = {{.text = [listed](const GuildMember& member) { return listed(member, true); },
                             .compare =
                                 [=](const GuildMember& a, const GuildMember& b) {
                                     const auto first = [&](const GuildMember& member) {
                                         const auto found = slots(member, true);
                                         // A member without a fortress is compared by the number
                                         // of Slot::Invalid, so all such members rank as equal.
                                         return found.empty() ? ToInt(Slot::Invalid) : found.front();
                                     };
                                     return order(first(a), first(b));
                                 }},
                            {.text = [listed](const GuildMember& member) { return listed(member, false); },
                             .compare =
                                 [=](const GuildMember& a, const GuildMember& b) {
                                     const auto one = slots(a, false), other = slots(b, false);
                                     // The sizes are passed in reverse to put members with more
                                     // facilities first: with two posts against one, order(1, 2)
                                     // gives -1. Equal counts are decided by comparing the slot
                                     // numbers one by one.
                                     return one.size() != other.size() ? order(other.size(), one.size())
                                                                       : order(one, other);
                                 }}};
    table->onSelectedItem = {this, &GuildPanelSiegeMemberFacilityMng::OnSelectMember};
    table->SetMembers(m_members);
    // Called directly so that card marks and totals match the new data without waiting for the
    // player to pick a row.
    OnSelectMember();
}

// Marks the cards where the selected member has a post. With nobody selected, every card is
// unmarked.
void GuildPanelSiegeMemberFacilityMng::OnSelectMember() {
    const GuildMember* const member = list() ? list()->selected() : nullptr;
    for (const auto& [slot, card] : m_cards)
        if (card) card->Select(member && std::ranges::count(m_posts[member->uid], slot, &Post::facility) > 0);
    UpdateLabels();
}

// Works on both the land's totals and the selected member's state, so it has to run after any
// change to posts, card counts or selection.
void GuildPanelSiegeMemberFacilityMng::UpdateLabels() const {
    object()
        .Find("BtnConfirm")
        ->GetOrAdd<UIDeadEndChecker>()
        ->SetDimmed(SiegeWar().isAttackSequence(), "방어 준비 단계에만 배치를 바꿀 수 있습니다.");
    struct Sum {
        int fortress = 0, facility = 0;
    } users, npcs;
    // Totals come from the counts on the cards, not from m_posts, so a card's count must be
    // changed along with the post it stands for.
    for (const auto& [slot, card] : m_cards) {
        if (!card) continue;
        (IsFortressSlot(slot) ? users.fortress : users.facility) += card->loadedUserNum;
        (IsFortressSlot(slot) ? npcs.fortress : npcs.facility) += card->loadedNpcNum;
    }
    const auto npcCount =
        static_cast<int>(std::ranges::count_if(m_members, [](const auto& each) { return each->isNpc(); }));
    // Each member counts once for a fortress and twice for other facilities. With 15 members of
    // whom 3 are NPCs, the users' limits are 12 and 24 and the NPCs' are 3 and 6.
    const int userCount = static_cast<int>(m_members.size()) - npcCount;
    const auto tell = [this](const char* name, const char* text, int sum, int most) {
        Util::SetUILabel(object().Find(std::string("Places/Totals/") + name), {text, sum, most});
    };
    tell("UserFortress", "요새  {0} / {1}", users.fortress, userCount);
    tell("UserFacility", "기관  {0} / {1}", users.facility, 2 * userCount);
    tell("NpcFortress", "요새  {0} / {1}", npcs.fortress, npcCount);
    tell("NpcFacility", "기관  {0} / {1}", npcs.facility, 2 * npcCount);

    const GuildMember* const member = list() ? list()->selected() : nullptr;
    if (!member) return;
    // Looked up with find because operator[] would insert an entry, which a const method can't do.
    // A member without an entry is shown with no posts.
    const auto found = m_posts.find(member->uid);
    const Posts posts = found == m_posts.end() ? Posts() : found->second;
    const auto fortresses = static_cast<int>(std::ranges::count_if(posts, IsFortressSlot, &Post::facility));
    // Shows green once enough places are held and red before that, with the count beside it.
    const auto state = [this](const char* name, int held, int needed) {
        const bool isDone = held >= needed;
        Util::SetUILabel(
            object().Find(std::string("Selected/") + name),
            isDone ? engine::Color{0, 0.83f, 0.18f} : engine::Color{0.87f, 0, 0},
            {"{0} ({1}/{2})", LocalizedText(isDone ? "배치 완료" : "배치 필요").Build(), held, needed});
    };
    state("Fortress", fortresses, ClientConst::GuildSiegeWarFortressPositionNum);
    state("Facility", static_cast<int>(posts.size()) - fortresses,
          ClientConst::GuildSiegeWarFacilityPositionNum);
}

// ---- Sending the chosen member

void GuildPanelSiegeMemberFacilityMng::OnSelectFacility(GuildSiegeWarDefenceFacilityListItem& card) {
    // Works as a switch: a card where the member already has a post releases it, any other card
    // tries to add one. If Assign refuses, neither the posts nor the card change.
    GuildUIMemberListObject* const table = list();
    const GuildMember* const member = table ? table->selected() : nullptr;
    if (!member) return;
    Posts& posts = m_posts[member->uid];
    const auto held = std::ranges::find(posts, card.facilitySlot, &Post::facility);
    const bool leaves = held != posts.end();
    if (leaves)
        posts.erase(held);
    else if (!Assign(posts, card))
        return;
    card.Select(!leaves);
    // The count must change before UpdateLabels, which adds up the cards. NPCs and users are
    // counted apart, hence the flag.
    card.AddUserNum(leaves ? -1 : 1, member->isNpc());
    table->UpdateSelected();
    UpdateLabels();
}

// The first deck is for a fortress, the others are for other facilities.
bool GuildPanelSiegeMemberFacilityMng::Assign(Posts& posts,
                                              const GuildSiegeWarDefenceFacilityListItem& card) const {
    const bool isFortress = IsFortressSlot(card.facilitySlot);
    // Only posts of the same kind count towards the limit, so a fortress post never uses up a
    // place for the other facilities.
    const auto same = std::ranges::count_if(
        posts, [&](const Post& post) { return IsFortressSlot(post.facility) == isFortress; });
    const int most = isFortress ? ClientConst::GuildSiegeWarFortressPositionNum
                                : ClientConst::GuildSiegeWarFacilityPositionNum;
    const auto refuse = [](const LocalizedText& text) {
        PanelPopupCenterText::Show(text, 1.5f);
        return false;
    };
    // A full facility is reported first, even if the member has also reached their own limit.
    if (card.loadedMemberNum() >= GuildManager::GetMaxFacilityMemberNum(card.facilitySlot))
        return refuse("더 이상 배치할 수 없는 시설입니다.");
    if (same >= most)
        return refuse(isFortress ? "이미 요새에 배치된 연합원입니다."
                                 : "이미 두 기관에 배치된 연합원입니다.");
    // Looks for deck 1 itself instead of counting posts, so a released deck is used again. If a
    // member holds decks 1 and 2 and leaves the place of deck 1, the next facility gets deck 1,
    // not a second deck 2.
    const bool isFirstTaken = std::ranges::count(posts, 1, &Post::deckSlot) > 0;
    posts.push_back({card.facilitySlot, isFortress ? 0 : isFirstTaken ? 2 : 1});
    return true;
}

void GuildPanelSiegeMemberFacilityMng::OnConfirmDefenceButton() {
    // Loading and sending share m_request, so a press during either is ignored. This prevents a
    // second send and a send of posts that are still being loaded.
    if (m_request.IsRunning()) return;
    if (m_members.empty())
        return PanelPopupCenterText::Show("방어 부대를 모두 저장한 연합원이 없습니다.",
                                          PanelPopupCenterText::toRead);
    for (const auto& member : m_members) {
        const Posts& posts = m_posts[member->uid];
        const auto fortresses = std::ranges::count_if(posts, IsFortressSlot, &Post::facility);
        // Everyone listed needs one fortress and two other facilities. One fortress and one
        // facility give 2 - 1 = 1, which is too few. The first incomplete member is named and
        // nothing is sent.
        if (fortresses < 1 || std::ssize(posts) - fortresses < 2) {
            PanelPopup1BtnConfirm::ShowPopup(
                "알림", {"{0}의 배치가 완료되지 않았습니다.", text::AsWritten(member->name)});
            return;
        }
    }
    m_request = StartRoutine(Send());
}

// Turns the posts round from members to facilities, so a member with three posts appears under
// three slots, each time with the deck for that place. Slots nobody was sent to have no entry in
// the map.
engine::Routine GuildPanelSiegeMemberFacilityMng::Send() {
    std::map<Slot, std::vector<GuildSiegeWarDefenceDeck::UserInfo>> facilities;
    for (const auto& member : m_members)
        for (const Post& post : m_posts[member->uid])
            facilities[post.facility].push_back({member->uid, post.deckSlot});
    // The success message depends on the reply. After a failure no message is shown here, and the
    // choices stay in m_posts, so confirm can be pressed again.
    if (co_await OwnSiege().SetLoadedMembers(facilities))
        PanelPopupCenterText::Show("배치를 저장했습니다.", 1.6f);
}
