/*
 * Keeps a table of the features that the menus can lead to, and the button that stands for one of
 * its rows. A button holds only a name; drawing and tapping both look the row up by it. Drawing
 * asks the row's functions whether the feature is there, is open, has something waiting or is
 * limited. A tap asks again whether it is open, raises the callback that closes the menu, and only
 * then opens the feature.
 */
#include "world/menu/page_button.h"

#include "battle/deck/battle_deck.h"
#include "commerce/boxes/panel_popup_box_shop.h"
#include "commerce/events/shop_events.h"
#include "commerce/shop/panel_popup_cash_shop.h"
#include "commerce/store/panel_exchange_store.h"
#include "commerce/store/panel_store.h"
#include "core/build.h"
#include "core/client_const.h"
#include "core/enums/missions.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/number_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/kinds.h"
#include "guild/guild_panel_main.h"
#include "guild/siege/siege_scene.h"
#include "guildwar/lobby/popup_guild_war_helper.h"
#include "heroes/details/panel_hero_info.h"
#include "heroes/inventory/panel_inventory.h"
#include "heroes/lineage/unit_tree_ui.h"
#include "heroes/relations/popup_relation_book.h"
#include "heroes/treasures/panel_treasure_book.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "modes/raids/raid_achievements.h"
#include "modes/raids/raid_lobby.h"
#include "modes/raids/raid_manager.h"
#include "modes/world_boss/popup_worldboss.h"
#include "modes/world_boss/worldboss_data_set.h"
#include "player/goods/user_items.h"
#include "player/goods/user_season_passes.h"
#include "player/land/management_alarm.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_techs.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_relations.h"
#include "player/units/user_unit_trees.h"
#include "player/user_options.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "pvp/history/panel_history.h"
#include "social/missions/panel_achievement.h"
#include "social/missions/panel_daily_common_mission.h"
#include "social/missions/panel_missions.h"
#include "social/ranking/panel_ranking.h"
#include "ui/network_indicator.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/countdown_icons.h"
#include "world/map/tactic_map.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/menu/guild_war_buttons.h"
#include "world/menu/panel_world_map_main.h"
#include "world/nation/panel_nation.h"
#include "world/nation/popularity.h"
#include "world/recon/panel_sham_battle.h"
#include "world/storybook/storybook_select_popup.h"

namespace WorldMapMenu {

COMPONENT(PageButton)

namespace {

using MissionType = EnumData::CommonMissionType;

UserOptions& Options() { return UserOptions::instance(); }

// The number of missions whose rewards wait on the screen of daily missions.
int DailyMissions() {
    const UserCommonMissions& missions = *Mine().commonMissions;
    // Missions of the season pass count only once the pass is bought: with 3 finished daily
    // missions and 2 of the pass, the badge shows 5 with the pass and 3 without it.
    const int ofPass = Mine().userSeasonPasses->cashshopItemPurchased()
                           ? missions.GetCompleteCategoryMissionsCount(MissionType::SEASONPASS)
                           : 0;
    return missions.GetCompleteCategoryMissionsCount(MissionType::DAILY) + ofPass;
}
bool HasStoryMissions() {
    // One unfinished category is enough. The button goes away when both are completed.
    const UserCommonMissions& missions = *Mine().commonMissions;
    return !missions.IsCompletedCategory(MissionType::EPIC) ||
           !missions.IsCompletedCategory(MissionType::NORMAL);
}

bool IsGuildOpen() { return Mine().saveflags->GetSaveFlagValue(Ids::guildsAreOpen) > 0; }

bool HasSieges() { return Options().guildSiegeWarEnable; }
bool HasGuildWars() { return Options().guildWarEnabled; }
constexpr const char* noGuildWars = "연합전 기능을 사용할 수 없습니다.";

void ShowBattleField() {
    constexpr int field = ClientConst::WORLDMAP_BATTLEFIELD_SHORTCUT_ID;
    WorldMapController* const map = WorldMapController::instance();
    // Without a map, or without the field's object on it, the tap does nothing.
    if (const engine::Object* const place = map ? map->GetTownObj(field) : nullptr)
        map->ClickBattleField(*place, field, true);
}
void ShowRaids() {
    // One row serves both places: the guild's panel being visible at the moment of the tap decides
    // which lobby opens.
    if (GuildPanelMain::isVisible())
        RaidLobby2::ShowAwaken();
    else
        RaidLobby2::Show();
}
void ShowStoreOrPedlar() {
    using EnumData::ShopMode;
    // The Store row's badge asks the same question, so a badge of 1 means that the tap leads to
    // the PACKMAN shop.
    PanelStore::Show(PackManIconUI::isAvailablePackManShop() ? ShopMode::PACKMAN : ShopMode::MARKET);
}
void ShowHeroes() {
    if (BattleDeck* const deck = BattleDeck::instance()) deck->ShowUnitManage();
}
void ShowLineages() {
    if (UnitTreeUI* const screen = UnitTreeUI::instance()) screen->ShowPanel();
}
// The routine is a template argument, so every instance is a plain function without state, whose
// address fits into the constexpr table.
template <engine::Routine (*run)()>
void Start() {  // the button is gone before the routine ends
    ZorvikLoadIndicator::instance().StartInScene(run());
}
// The waiting sign is drawn before the screen opens, since large screens take a moment to build.
template <void (*open)()>
void OpenWithSign() {
    // The lambda must not capture anything: it is gone when OpenWithSign returns, while its
    // routine still waits for the next frames. As a template argument, open needs no capture.
    constexpr auto run = []() -> engine::Routine {
        NetworkIndicator::On();
        co_await engine::NextFrame();
        co_await engine::NextFrame();
        NetworkIndicator::Off();  // the sign stays visible until the next frame is drawn
        open();
    };
    // The routine runs on the map's control flow and not on the button, because the button may be
    // destroyed with the menu before the two frames have passed.
    WorldMapControlFlow::instance().StartRoutine(run());
}

// A row of the table. The fields are filled by position, so a row that needs a late field must
// write nullptr for the unused ones before it. That also replaces the default message in closed,
// which does no harm where isOpen is nullptr, as the message is read only after isOpen has
// returned false.
struct Feature {
    const char* name;
    void (*open)();
    bool (*isThere)() = nullptr;  // false: there is no button
    int (*waiting)() = nullptr;   // the number on its badge
    bool (*isOpen)() = nullptr;   // false: the button is grey, and a tap says why
    const char* closed =
        "아직 열리지 않은 곳입니다. 이야기를 더 진행해 주세요.";  // the message for a tap on the grey button
    bool (*isLimited)() = nullptr;  // true: marked, as something is there for some days only
};
// A missing condition counts as fulfilled, which suits isThere and isOpen. The fields waiting and
// isLimited must not go through here, since for them a missing function means no badge and no
// mark.
bool Holds(bool (*condition)()) { return !condition || condition(); }

// The names are compared exactly with the feature field of the buttons in the templates, odd
// spellings included, so a name can change only together with them. The order of the rows has no
// effect on the menu, but of two rows with the same name only the first would be found. The
// functions run anew at each update and tap, so options and progress that change during the game
// take effect without touching the table.
constexpr Feature features[] = {
    // Battles
    {"Scenario", StorybookSelectPopup::Show, nullptr, [] { return Mine().storybooks->NewCount(); }},
    {"Seige", PanelHistory::Show},
    {"Sham", PanelShamBattle::Show},
    {"Battlefield", ShowBattleField, [] { return Options().battleFiledEnabled; }, nullptr,
     Util::IsPlayBattleField, "모든 지역을 통일하면 격전지에 나갈 수 있습니다."},
    {"Arena", [] { WorldMapControlFlow::ChangeScene("Arena", false); },
     [] { return Options().arenaEnabled; }},
    {"War", [] { WorldMapControlFlow::ChangeScene("AnnihilationWar", false); },
     [] { return Options().annihilationEnabled; }},
    {"ThousandBattle", [] { WorldMapControlFlow::ChangeScene("ThousandBattle", false); },
     [] { return Options().thousandBattleEnabled; }},
    {"Competition", Start<EnterCompetition>, [] { return Options().competitionEnabled; }},
    {"Raid", ShowRaids, [] { return Options().raidEnable; },
     [] { return RaidManager::CheckBadgeCount() + RaidAchievementPopup::CountWaiting(); }},
    {"WorldBoss", PopupWorldboss::Show, nullptr, Worldboss::WorldBossUtil::CheckBadgeCount},
    {"GuildWar", Start<DeclareGuildWar>, nullptr, nullptr, HasGuildWars, noGuildWars},
    {"GuildWarPrepare", Start<PrepareGuildWar>, nullptr, nullptr, HasGuildWars, noGuildWars},
    {"GuildSiege", GuildSiegeWarController::Enter, HasSieges, nullptr, IsGuildOpen},
    {"GuildSupport", ShowGuildSupportDeck, HasSieges, nullptr, IsGuildOpen},
    {"GuildSiegeTest", ShowSiegeWarMngUIForTest, [] { return Debug::isDebugBuild && HasSieges(); }, nullptr,
     IsGuildOpen},
    {"GuildWarHelper", PopupGuildWarHelper::Show, nullptr, nullptr, HasGuildWars, noGuildWars},

    // Heroes, things and the nation
    {"UnitManage", OpenWithSign<ShowHeroes>},
    {"HeroInfo", PanelHeroInfo::Show, LoadedSceneCheckUtil::isScenarioMap},
    {"UnitTree", OpenWithSign<ShowLineages>, nullptr, Util::GetFreeUnlockUnitTreeCount},
    {"Inventory", PanelInventory::Show, nullptr,
     [] { return static_cast<int>(Mine().items->GetAddedItemsOnInventory().size()); }},
    {"Treasure", PanelTreasureBook::ShowAsPopup},
    {"CraftTreasure", [] { PanelTreasureCraft::Show(); }},
    {"RelationBook", [] { PopupRelationBook::Show(); }, [] { return Options().relationEnabled; },
     [] { return Mine().unitRelations->NewCount(); }},
    {"Nation", PanelNation::Show, nullptr, Util::GetNeedNewTagTechCount},
    {"Popularity", PanelPopupPopularityNation::Show},
    {"TacticMap", PopupWorldTacticMap::Show},
    {"Rank", [] { PanelRanking::Show(); }},
    {"Achievement", PanelAchievementCommonMission::ShowMainPanel, nullptr,
     [] { return Mine().achievements->GetFinishedAchievementsCount(); }},
    {"CommonMission", PanelMissions::Show, HasStoryMissions, Util::CountStoryMissions},
    {"DailyMission", PanelDailyCommonMission::Show, nullptr, DailyMissions},
    {"Guild", PanelWorldMapMain::ShowGuild,  // the guild's hall covers the map
     [] { return Options().guildEnabled && LoadedSceneCheckUtil::isWorldMap(); }, nullptr, IsGuildOpen},

    // Shops
    {"CashShop", PanelPopupCashShop::Show, nullptr,
     [] { return Mine().achievements->GetFinishedVipAchievementCount(); }, nullptr, nullptr,
     ShopEvents::HasNews},
    {"BoxShop", PanelPopupBoxShop::Show, nullptr, TreasureBoxIconUI::isAvailableTreasureBox},
    {"Store", ShowStoreOrPedlar, nullptr, [] { return PackManIconUI::isAvailablePackManShop() ? 1 : 0; }},
    {"Exchange", PanelExchangeStore::Show, nullptr, PanelExchangeStore::CountNewShops,
     [] { return !PanelExchangeStore::GetActivateShopList().empty(); }, "지금은 열려 있는 교환소가 없습니다.",
     PanelExchangeStore::InProgressEvent},
};

const Feature* Find(std::string_view name) {
    // The name is compared with a string_view, so the characters count and not the pointers.
    const auto* const feature = std::ranges::find(features, name, &Feature::name);
    return feature == std::end(features) ? nullptr : feature;
}

}  // namespace

void PageButton::Describe(engine::ComponentClass& type) {
    type.Field("feature", &PageButton::m_feature);
    type.Operation("Click", &PageButton::OnClick);
}

void PageButton::UpdateUI() const {
    const Feature* const feature = Find(m_feature);
    // A name that isn't in the table hides the button, just as a feature that isn't there does.
    object().SetActive(feature && Holds(feature->isThere));
    // Past this check the feature can't be null, as the object was set active only with a row
    // found.
    if (!object().IsActiveSelf()) return;
    const bool isOpen = Holds(feature->isOpen);
    Util::SetUISpriteColor(object().Find("Image"),
                           isOpen ? engine::Color() : engine::Color{0.4f, 0.4f, 0.4f});
    Util::SetLabelColor(object().Find("Name"), isOpen ? engine::Color() : engine::Color{0.5f, 0.5f, 0.5f});
    // A closed feature isn't asked for its number, so a grey button has neither a badge nor a
    // limited mark, even if something waits behind it.
    const int waiting = isOpen && feature->waiting ? feature->waiting() : 0;
    Util::SetObjectVisible(object().Find("Badge"), waiting > 0);
    Util::SetUILabel(object().Find("Badge/Count"), Util::Commify(waiting));
    Util::SetObjectVisible(object().Find("Limit"), isOpen && feature->isLimited && feature->isLimited());
}

void PageButton::OnClick() {
    const Feature* const feature = Find(m_feature);
    if (!feature) return;
    // The menu stays open here, since the callback that closes it hasn't been raised yet.
    if (!Holds(feature->isOpen)) return PanelPopupCenterText::Show(feature->closed, 1.5f);
    // Nothing of this object may be used after this line. The row can be, because it lies in the
    // static table and not in the button.
    OnClickCallback.Raise();  // may destroy this button
    feature->open();
}

}  // namespace WorldMapMenu
