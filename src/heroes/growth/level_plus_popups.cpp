/*
 * Provides the popups that spend stamps, experience items or tickets to lift a hero, or a piece of
 * equipment, to a chosen level. Both fill in the hooks of PopupLevelPlus: the target with its
 * range of levels, the means on offer, the cost and the request to the server. They share MeansFor
 * and PriceOf, while the hero popup adds tickets, which have their own cost, display and request.
 * Show has to set the hero or item before the panel opens, because the hooks dereference it
 * unchecked.
 */
#include "heroes/growth/level_plus_popups.h"

#include "core/looks/prefabs_lib.h"
#include "data/job_util.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "heroes/growth/level_ticket.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/missions/common_missions_distribution.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(PopupUnitLevelPlus)
COMPONENT(PopupItemLevelPlus)

using EnumData::GoodsType;
using EnumData::ItemType;
using GrowthPrice::Kind;

namespace {

// Both popups are built from one prefab, and the component added here decides which of them it
// becomes. The result is null when the prefab couldn't be placed.
template <class Popup>
Popup* CreatePopup(std::string_view name) {
    engine::Object* const object =
        Util::InstantiateOnUIRoot(PrefabsLib::unitLevelPlusPopup(), {.targetName = name});
    return object ? object->Add<Popup>() : nullptr;
}

// Stamps come first, then the items that give experience to this kind.
std::vector<PopupLevelPlusMethod::ItemData> MeansFor(Kind kind) {
    // Stamps are listed even when the player owns none, so this list is never empty.
    std::vector<PopupLevelPlusMethod::ItemData> means = {{PopupLevelPlusMethod::IdType::Goods,
                                                          ToInt(GoodsType::Stamp),
                                                          Util::GetOwnedGoods(GoodsType::Stamp)}};
    for (const auto& item : Mine().items->GetItemWithType(ItemType::CONSUME_SPACTION))
        if (GrowthPrice::Teaches(kind, *item->itemInfo))
            means.push_back({PopupLevelPlusMethod::IdType::Item, item->id, item->count});
    return means;
}

// Null for stamps and for items of other types. The type is tested before the lookup, because the
// id of goods means nothing in the table of items.
const Item* TicketOf(const PopupLevelPlusMethod::ItemData& means) {
    const Item* const item =
        means.type == PopupLevelPlusMethod::IdType::Item ? Rows<Item>()[means.id] : nullptr;
    return item && item->itemType == ToInt(ItemType::UNIT_LV_JUMPING_TICKET) ? item : nullptr;
}

// The price is a number of stamps or a number of pieces of the item, depending on the means. An id
// without a row gives GrowthPrice::impossible. Tickets don't belong here; GetLevelUpCost handles
// them first.
int PriceOf(Kind kind, const PopupLevelPlusMethod::ItemData& means, int level, int exp, int toLevel) {
    if (means.type == PopupLevelPlusMethod::IdType::Goods)
        return GrowthPrice::InStamps(kind, level, exp, toLevel);
    const Item* const item = Rows<Item>()[means.id];
    return item ? GrowthPrice::InItems(kind, *item, exp, toLevel) : GrowthPrice::impossible;
}

}  // namespace

// ---- Heroes

PopupUnitLevelPlus* PopupUnitLevelPlus::Show(std::shared_ptr<UserUnit> userUnit) {
    auto* const popup = CreatePopup<PopupUnitLevelPlus>("PopupUnitLevelPlus");
    if (!popup) return nullptr;
    popup->m_userUnit = std::move(userUnit);
    popup->ShowPanel();
    return popup;
}

// The highest level depends on the means selected at the moment: a ticket brings its own level,
// all else stops at the cap of the hero's class. The scale begins at the cap of the class before,
// so a hero of class level 2 starts from the cap of class level 1, and one of class level 0, with
// no class before it, from 1.
PopupLevelPlus::Target PopupUnitLevelPlus::GetTarget() const {
    const UserUnit& hero = *m_userUnit;
    const Item* const ticket = TicketOf(means());
    return {
        .name = hero.unitInfo()->name,
        .level = hero.level(),
        .exp = hero.expOnCurrentLevToShow(),
        .needExp = hero.needExp(),
        .scaleMin = hero.jobLevel() > 0 ? LevelUtil::GetMaxLevel(hero.jobDesc(), hero.jobLevel() - 1) : 1,
        .maxLevel = ticket ? ticket->effectValue : LevelUtil::GetMaxLevel(hero.jobDesc(), hero.jobLevel())};
}
// The order of the pair matters: first the sum of experience, then what the level itself needs.
std::pair<int, int> PopupUnitLevelPlus::GetExpOfLevel(int level) const {
    const auto row = GrowthPrice::LevelOf(Kind::unit, level);
    return {row.expSum, row.needExp};
}
// A ticket leads to one fixed level, so that level is chosen from the start; other means begin
// with the next level.
int PopupUnitLevelPlus::GetFirstChoice(const Target& target) const {
    return TicketOf(means()) ? target.maxLevel : target.level + 1;
}

// A hero at the highest level gets no stamps or experience items, but tickets are still offered,
// since they aren't bound to the cap. The list can therefore be empty here, unlike that of
// MeansFor.
std::vector<PopupLevelPlus::Means> PopupUnitLevelPlus::GetMeans() const {
    std::vector<Means> means;
    if (!m_userUnit->isMaxLevel()) means = MeansFor(Kind::unit);
    auto tickets = Mine().items->GetItemWithType(ItemType::UNIT_LV_JUMPING_TICKET);
    // Weaker tickets come first, and the stable sort leaves tickets of equal value in the order in
    // which the inventory gave them.
    std::ranges::stable_sort(tickets, {}, [](const auto& item) { return item->itemInfo->effectValue; });
    // A ticket must lead higher than the present level: at level 40, tickets for 30 and 40 are
    // left out and one for 60 stays.
    for (const auto& ticket : tickets)
        if (ticket->itemInfo->effectValue > m_userUnit->level())
            means.push_back({IdType::Item, ticket->id, ticket->count});
    return means;
}
// One ticket is the whole price, whatever the distance to its level.
int PopupUnitLevelPlus::GetLevelUpCost(int toLevel, const Means& means) const {
    return TicketOf(means) ? 1 : PriceOf(Kind::unit, means, m_userUnit->level(), m_userUnit->exp(), toLevel);
}
PopupLevelPlus::Words PopupUnitLevelPlus::GetWords() const {
    return {"훈련", "훈련 확인", "성장이 완료되었습니다."};
}

engine::RoutineOf<bool> PopupUnitLevelPlus::Request(int toLevel, Means means, int cost) {
    if (TicketOf(means)) co_return co_await UseTicket(means.id);
    // The old level has to be read before the request. Missions are credited with the difference
    // found after the reply, so going from 10 to 13 counts as 3 levels.
    const int before = m_userUnit->level();
    // An itemID of 0 stands for payment in stamps.
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/unit/unitLevPlus", {{"unitID", m_userUnit->id},
                              {"targetLevel", toLevel},
                              {"itemID", means.type == IdType::Item ? means.id : 0},
                              {"cost", cost}});
    if (!reply.success()) co_return false;
    CommonMissionsDistribution::CheckUnitUpgrade(m_userUnit->level() - before);
    CommonMissionsDistribution::CheckMissions();
    co_return true;
}
// Refreshes and closes the popup itself, because the caller of Request gets false even when the
// ticket has worked. After a refusal the popup stays open.
engine::RoutineOf<bool> PopupUnitLevelPlus::UseTicket(int itemId) {
    if (!co_await LevelTicket::Use(m_userUnit, itemId)) co_return false;
    OnUpdatedLev();
    ClosePanel();
    co_return false;  // LevelTicket::Use has already shown the success
}

// The base class draws first; for a ticket, the slider and target are hidden afterwards, as there
// is no level to choose.
void PopupUnitLevelPlus::UpdateUI() {
    PopupLevelPlus::UpdateUI();
    if (auto* const icon = object().GetInChildren<UnitUI>(true)) icon->SetUserUnit(m_userUnit.get());
    const Item* const ticket = TicketOf(means());
    Util::SetObjectVisible(object().Find("Ticket"), ticket);
    if (!ticket) return;
    Util::SetObjectVisible(object().Find("Slider"), false);
    Util::SetObjectVisible(object().Find("Target"), false);
    ShowTicket(*ticket);
}

// Shows the hero's level, class and reinforcement before and after the ticket.
void PopupUnitLevelPlus::ShowTicket(const Item& ticket) const {
    const UserUnit& hero = *m_userUnit;
    const auto [jobLevel, reinforceLevel] = LevelTicket::GetOutcome(hero, ticket.effectValue);
    const Job* const job = Rows<Job>()[Util::GetJobId(hero.jobType(), jobLevel)];
    Util::SetUILabel(object().Find("Ticket/Level"), {"LV.{0} → LV.{1}", hero.level(), ticket.effectValue});
    // Both names appear only if the class really changes. With the same class, or no row for the
    // new one, the present name stands alone.
    Util::SetUILabel(object().Find("Ticket/Job"),
                     job && job != hero.job() ? LocalizedText("{0} → {1}", hero.job()->name, job->name)
                                              : LocalizedText(hero.job()->name));
    // Reinforcement counts from 0 inside but from 1 on screen, so a step from 0 to 2 reads "1 →
    // 3".
    Util::SetUILabel(object().Find("Ticket/Reinforce"),
                     {"강화 {0} → {1}", hero.reinforceLevel() + 1, reinforceLevel + 1});
}

// ---- Weapons and armour

PopupItemLevelPlus* PopupItemLevelPlus::Show(std::uint64_t unitSrl, std::shared_ptr<UserItem> userItem) {
    // Items that can't be worn in battle are turned away before a popup is created. Callers must
    // expect null here and when the prefab fails.
    if (!userItem->isBattleItem()) return nullptr;
    auto* const popup = CreatePopup<PopupItemLevelPlus>("PopupItemLevelPlus");
    if (!popup) return nullptr;
    popup->m_unitSrl = unitSrl;
    popup->m_userItem = std::move(userItem);
    popup->ShowPanel();
    return popup;
}

// Show admits battle items only, so whatever isn't a weapon is priced as armour.
Kind PopupItemLevelPlus::kind() const { return m_userItem->isWeaponItem() ? Kind::weapon : Kind::armor; }
PopupLevelPlus::Target PopupItemLevelPlus::GetTarget() const {
    return {.name = m_userItem->itemInfo->name,
            .level = m_userItem->level(),
            .exp = m_userItem->expOnCurrentLevToShow(),
            .needExp = m_userItem->needExp(),
            .maxLevel = m_userItem->itemInfo->maxLv};
}
std::pair<int, int> PopupItemLevelPlus::GetExpOfLevel(int level) const {
    const auto row = GrowthPrice::LevelOf(kind(), level);
    return {row.expSum, row.needExp};
}
std::vector<PopupLevelPlus::Means> PopupItemLevelPlus::GetMeans() const { return MeansFor(kind()); }
int PopupItemLevelPlus::GetLevelUpCost(int toLevel, const Means& means) const {
    return PriceOf(kind(), means, m_userItem->level(), m_userItem->exp(), toLevel);
}
PopupLevelPlus::Words PopupItemLevelPlus::GetWords() const {
    return {"강화", "강화 확인", "강화가 완료되었습니다."};
}
// The item is named by its wearer and slot rather than by an id of its own, so m_unitSrl must
// belong to the hero who wears it. The cost isn't sent.
engine::RoutineOf<bool> PopupItemLevelPlus::Request(int toLevel, Means means, int /*cost*/) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/unit/reinforceUnitItem", {{"unitSrl", m_unitSrl},
                                    {"slot", m_userItem->itemInfo->slot},
                                    {"targetLevel", toLevel},
                                    {"needItemId", means.type == IdType::Item ? means.id : 0}});
    // The packet carries a verdict of its own besides that of the reply; if it is absent, the
    // reply alone decides.
    co_return reply.success() && reply.packet().Get("success", true);
}
void PopupItemLevelPlus::UpdateUI() {
    PopupLevelPlus::UpdateUI();
    auto* const icon = object().GetInChildren<ItemUI>(true);
    if (!icon) return;
    // The shared prefab holds an icon for a hero and one for an item, so the hero's is swapped for
    // the item's here.
    Util::SetObjectVisible(object().Find("inst_unit"), false);
    Util::SetObjectVisible(object().Find("inst_item"), true);
    Util::SetUILabel(object().Find("Hint"), "성장 도구를 사용해 장비의 LV를 강화합니다.");
    icon->SetUserItem(m_userItem);
}
