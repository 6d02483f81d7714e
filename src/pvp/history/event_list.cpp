/*
 * Lists the player's active instances that have a place on the world map, filtered by enemy level
 * and material rewards and sorted by a stored choice. HistoryEventList owns the filter and the
 * sort type; the filter popup and the sort choices hand new values back through callbacks, which
 * end in UpdateUI. UpdateUI turns the instances that pass into sorted ids for the grid, and each
 * EventListItem looks its instance up again by id. RewardsOf and MaterialOf serve the filter's
 * options as well as its test, so that both agree on what a material is.
 */
#include "pvp/history/event_list.h"

#include "core/client_const.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/towns.h"
#include "player/goods/reward_info.h"
#include "player/goods/user_subscriptions.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/units/unit_sorting.h"
#include "player/user_info.h"
#include "pvp/history/panel_history.h"
#include "social/missions/panel_achievement.h"
#include "ui/reward_grid.h"
#include "world/map/world_map_instance.h"

COMPONENT(PanelPopupEventListFilter)
COMPONENT(PanelHistoryEventListSort)
COMPONENT(EventListItem)
COMPONENT(HistoryEventList)

using EnumData::EventFilterType;
using EnumData::SortType;

static constexpr const char* storedSorting = "HistoryEventListSortType";

// An instance whose first reward is below 1 counts as having none. Otherwise the rewards are
// worked out with the bonus that the player's subscriptions give for this event type.
static std::vector<RewardInfo> RewardsOf(const Instance& instance) {
    if (instance.reward0 < 1) return {};
    const EnumData::EventType type{instance.eventType};
    return RewardInfo::GetRewardInfos(&instance, Mine().subScriptions->GetInstanceBonus(type));
}
// Gives the item of a reward if it is a crafting ingredient, else null. The type is tested first
// because reward.id is an Items id for item rewards only.
static const Item* MaterialOf(const RewardInfo& reward) {
    const Item* const item = reward.type == RewardInfo::Type::Item ? Rows<Item>()[reward.id] : nullptr;
    return item && item->itemType == ToInt(EnumData::ItemType::CRAFT_INGREDIENT) ? item : nullptr;
}

// ---- The filter

const char* EventListFilter::GetKey(Category category) {
    return category == Category::EnemyLevel ? "enemyLevel" : "reward";
}
const char* EventListFilter::GetTitle(Category category) {
    return category == Category::EnemyLevel ? "적군 등장 LV" : "보상";
}
// The key holds the uid, so accounts that share a device keep separate filters.
std::string EventListFilter::GetFilterKey(Mode) { return Format("EventListFilter_{0}", Mine().info->uid); }

std::vector<ListFilterOption> EventListFilter::GetOptions(Category category) {
    std::vector<Option> options{{all, "전체"}};
    if (category == Category::EnemyLevel) {
        constexpr auto& bounds = ClientConst::EventListFilterRange;
        // Neighbouring bounds make a band, and the upper one belongs to the next band. Bounds of
        // 1, 11 and 21 would give band 1 as "1 ~ 10" and band 2 as "11 ~ 20". IsPassedBy relies on
        // this numbering.
        for (int band = 1; band < std::ssize(bounds); ++band)
            options.push_back({band, {"{0} ~ {1}", bounds[band - 1], bounds[band] - 1}});
        return options;
    }
    // Many instances reward the same material, so an item is added only if its id isn't among the
    // options yet. They stay in the order in which the tables first name them.
    for (const Instance& instance : Rows<Instance>())
        for (const RewardInfo& reward : RewardsOf(instance))
            if (const Item* const item = MaterialOf(reward);
                item && std::ranges::find(options, item->id, &Option::value) == options.end())
                options.push_back({item->id, item->name});
    return options;
}

// Both categories must let the instance through; within the rewards, one chosen material is
// enough.
bool EventListFilter::IsPassedBy(const Instance& instance) const {
    const BattleMap* const map = Rows<BattleMap>()[instance.battlemap];
    const auto& bounds = ClientConst::EventListFilterRange;
    // The index of the first bound above minLv is the band's number in GetOptions. With bounds of
    // 1, 11 and 21, level 11 gives 2, the band "11 ~ 20". Level 0 gives 0 and level 21 gives 3,
    // the number of bounds; both lie outside the bands, as does an instance without a map, and
    // pass only if all levels are chosen.
    const auto band = map ? std::ranges::upper_bound(bounds, map->minLv) - std::begin(bounds) : 0;
    const bool isOfLevel =
        IsChosen(Category::EnemyLevel, all) ||
        (band > 0 && band < std::ssize(bounds) && IsChosen(Category::EnemyLevel, static_cast<int>(band)));
    return isOfLevel && (IsChosen(Category::Reward, all) ||
                         std::ranges::any_of(RewardsOf(instance), [this](const RewardInfo& reward) {
                             // Without MaterialOf, a reward of another type whose id happens to
                             // equal a chosen item's would pass.
                             return MaterialOf(reward) && IsChosen(Category::Reward, reward.id);
                         }));
}

void PanelHistoryEventListSort::Show(SortType current, engine::Callback<void(SortType)> choose) {
    std::vector<Choice> choices;
    for (const SortType type : {SortType::ENEMY_LEV, SortType::NAME, SortType::DIFFICULTY})
        choices.push_back({ToInt(type), Util::GetSortingLabel(type)});
    ShowChoices(choices, ToInt(current), Typed(std::move(choose)));
}

// ---- A row

void EventListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &EventListItem::OnClick);
}

void EventListItem::UpdateData(const int& instanceId) {
    m_instanceId = instanceId;
    const auto& held = (*Mine().instances)[instanceId];
    // If the player doesn't hold the instance, the cell keeps its former look, though m_instanceId
    // has already changed.
    if (!held) return;
    const Instance& row = *held->instData;
    const Town* const town = Rows<Town>()[row.town];
    Util::SetObjectVisible(object().Find("New"), held->isNew());
    Util::SetUITexture(object().Find("Picture"),
                       SpritesLib::GetTexture(Format("TextureAtlas/WorldMap/Place/{0}", row.prefab)));
    Util::SetUILabel(object().Find("Title"),
                     town ? LocalizedText("{0}({1})", row.name, town->name) : LocalizedText(row.name));
    if (const BattleMap* const map = Rows<BattleMap>()[row.battlemap])
        Util::SetUILabel(object().Find("Level"), {"적군 등장 LV : {0} ~ {1}", map->minLv, map->maxLv});
    // An instance without an expiry writes an empty text, because a reused cell may still show
    // another one's remaining time.
    Util::SetUILabel(object().Find("Expire"),
                     {"{0}", row.expire < 1 ? std::string() : held->remainedTimeString()});
    Util::AddRewardUI(object().Find("Rewards"), RewardsOf(row), {.scale = 0.7f, .depth = 4, .showLimit = 5});
    const engine::Object* const stars = object().Find("Stars");
    // Difficulty counts from 0: 0 lights one star, 2 lights three. The number of stars comes from
    // the prefab.
    for (int i = 0; stars && i < stars->childCount(); ++i)
        Util::SetUISprite(stars->Child(i), i <= row.difficulty ? "star_n" : "star_d");
}
void EventListItem::OnClick() {
    PanelHistory::Close();
    WorldMapInstance::Select(m_instanceId);
}

// ---- The list

void HistoryEventList::Describe(engine::ComponentClass& type) {
    type.Operation("OnFilterPress", &HistoryEventList::OnFilterPress);
    type.Operation("OpenSorting", &HistoryEventList::OpenSorting);
    type.Operation("ShowMissions", &HistoryEventList::ShowMissions);
}
// Reads the filter and the sorting again on each enabling. With no stored sorting, the enemies'
// level is used.
void HistoryEventList::OnEnabled() {
    m_filter.Load({});
    m_sortType = SortType{engine::Stored().GetInt(storedSorting, ToInt(SortType::ENEMY_LEV))};
    UpdateUI();
}

// The sort key that settles ties in UpdateUI: highest level, lowest level, difficulty, then id.
// The id makes the order definite, since std::ranges::sort may swap equal elements.
static auto ByLevel(const Instance& instance) {
    const BattleMap* const map = Rows<BattleMap>()[instance.battlemap];
    return std::tuple(map ? map->maxLv : 0, map ? map->minLv : 0, instance.difficulty, instance.id);
}

void HistoryEventList::UpdateUI() {
    std::vector<const Instance*> listed;
    for (const auto& held : *Mine().instances)
        if (held->active() && WorldMapInstance::Find(held->instId) && m_filter.IsPassedBy(*held->instData))
            listed.push_back(held->instData);
    // A part that doesn't belong to the chosen sorting is the same for all rows, so the comparison
    // falls through to the next. By difficulty, an instance of difficulty 2 with levels 25 to 30
    // and id 7 has the key ("", 2, (30, 25, 2, 7)). Names are compared as the player reads them,
    // in the current language.
    std::ranges::sort(listed, {}, [this](const Instance* instance) {
        return std::tuple(
            m_sortType == SortType::NAME ? LocalizedText(instance->name).Build() : std::string(),
            m_sortType == SortType::DIFFICULTY ? instance->difficulty : 0, ByLevel(*instance));
    });
    std::vector<int> ids;
    for (const Instance* const instance : listed) ids.push_back(instance->id);
    Util::SetObjectVisible(object().Find("Empty"), ids.empty());
    Util::SetUILabel(object().Find("Sort/Label"), Util::GetSortingLabel(m_sortType));
    // ids is moved away here, so the test for an empty list has to come before.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(ids));
}

void HistoryEventList::OnFilterPress() {
    auto* const popup = PanelPopupEventListFilter::Create(PrefabsLib::popupEventListFilter(), {});
    if (!popup) return;
    // m_filter stays as it is until the player confirms; then the list is built anew from the
    // popup's copy.
    popup->onClickConfirm = {this, [this](const EventListFilter& filter) {
                                 m_filter = filter;
                                 UpdateUI();
                             }};
    popup->ShowPanel();
}
void HistoryEventList::OpenSorting() {
    auto* const choices = object().GetInChildren<PanelHistoryEventListSort>(true);
    if (!choices) return;
    choices->Show(m_sortType, {this, [this, choices](SortType type) {
                                   m_sortType = type;
                                   // Stored at once, so that the next OnEnabled finds the same
                                   // sorting.
                                   engine::Stored().SetInt(storedSorting, ToInt(type));
                                   choices->Close();
                                   UpdateUI();
                               }});
}
void HistoryEventList::ShowMissions() {
    PanelAchievementCommonMission::ShowMainPanel();
    PanelHistory::Close();
}
