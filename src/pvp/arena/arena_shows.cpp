/*
 * Fills the arena's widgets from rows of the data tables and announces what the player has gained.
 * An id is looked up with Rows<T>()[id], and where the row is missing, the widget is hidden or the
 * method ends early. Child widgets are found by path, such as "Treasure/Weapon", so these strings
 * must match the prefabs. Passives are drawn by the ShowPassive functions of arena_util, which
 * attach the tooltips too. ShowSelectedUnit and ShowSelectedBonus carry a callback that continues
 * the caller's flow, so each path through them has to call it or hand it on.
 */
#include "pvp/arena/arena_shows.h"

#include "core/client_const.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/job_util.h"
#include "data/passive_util.h"
#include "data/tables/arena.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/passives.h"
#include "data/tables/tiles.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "heroes/details/hero_in_arena.h"
#include "heroes/growth/popup_get_unit_effect.h"
#include "modes/enemy_passives.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "pvp/arena/arena_synergy.h"
#include "pvp/arena/arena_util.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"

using EnumData::AchievementCheckType;
using EnumData::ItemSlotType;

// ---- Cards

static void ShowItem(const engine::Object* place, int itemId, int amount = 0) {
    // The place comes from a lookup by path and may be null; then nothing is shown.
    auto* const icon = place ? place->GetInChildren<ItemUI>(true) : nullptr;
    if (!icon) return;
    icon->SetItem(itemId, amount);
    // The handler is assigned, not added, so a card that is filled again does not open two
    // tooltips. It captures nothing and works on the icon that was touched.
    icon->OnClickHandler = [](ItemUI& touched) { IconTooltip::Show(touched); };
}
// Empty places look alike, whatever the card has shown before.
static void ShowTreasure(const engine::Object* place, int itemId, ItemSlotType slot) {
    ShowItem(place, itemId);
    if (auto* const icon = place ? place->GetInChildren<ItemUI>(true) : nullptr) icon->SetSlotType(slot);
}

// Without a row for the unit the card is left as it was. The level supplies the unit level that
// the cost is computed for, and it must outlive the card, because the click on the face keeps a
// reference to it.
void ArenaUtil::ShowHeroCard(engine::Object& card, const ArenaPreset& preset, const ArenaUnitEntry& hero,
                             const ArenaLevel& level) {
    const Unit* const unit = Rows<Unit>()[hero.unitId];
    if (!unit) return;
    // The player's own copy of the hero serves only to find the skin for the portrait; 0 is passed
    // if the player doesn't have the hero.
    const auto& own = Mine().units->GetUserUnitFromID(unit->id);
    const JobType* const job = Rows<JobType>()[unit->jobType];
    Util::SetUILabel(card.Find("Title"), preset.presetName);
    Util::SetUITexture(card.Find("Face"),
                       SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(unit->id, own ? own->skinItemId : 0));
    Util::SetUILabel(card.Find("Cost"), {"{0}", Util::GetArenaUnitCost(*unit, level.unitLevel)});
    Util::SetUILabel(card.Find("Name"), unit->name);
    Util::SetUILabel(card.Find("Job"), job ? job->name : Text());
    if (auto* const synergy = Util::GetSpecificComponent<ArenaSynergyTypeUI>(&card, "Type"))
        synergy->SetSynergyType(unit->arenaSynergy);
    ShowTreasure(card.Find("Treasure/Weapon"), hero.weaponId, ItemSlotType::WEAPON_TREASURE);
    ShowTreasure(card.Find("Treasure/Armor"), hero.armorId, ItemSlotType::ARMOR_TREASURE);
    ShowTreasure(card.Find("Treasure/Kit"), hero.kitId, ItemSlotType::KIT_TREASURE);
    const engine::Object* const icons = card.Find("Passive/Grid");
    // The prefab fixes the number of places. With 3 places and 5 passives the first 3 are shown
    // and the label reads "+2".
    const int places = icons ? icons->childCount() : 0, count = static_cast<int>(hero.passives.size());
    // The loop runs over the places, not the passives: a place beyond the list gets a null row,
    // and ShowPassive then switches it off. A reused card would otherwise keep old icons.
    for (int i = 0; i < places; ++i)
        ShowPassive(
            *icons->Child(i),
            i < count ? Rows<ArenaPassiveList>()[hero.passives[static_cast<std::size_t>(i)]] : nullptr);
    // The label below is written in any case, so this line has to hide it when count - places is
    // zero or negative.
    Util::SetObjectVisible(card.Find("Passive/Extend"), count > places);
    Util::SetUILabel(card.Find("Passive/Extend"), {"+{0}", count - places});
    Util::SetObjectVisible(card.Find("Special"), preset.group > highestCommonGroup);
    // The hero is copied into the handler, but the level is only referenced. Replacing the click
    // keeps a refilled card from opening the popup of an earlier hero as well.
    Util::ReplaceButtonClick(card.Find("Face"), [hero, &level] { ShowArenaUnitInfoPopup(hero, level); });
}

// Shows the passives that a treasure gives to its wearer.
static void ShowTreasurePassives(const engine::Object* list, const Item* treasure) {
    // Places without a passive are switched off, so a null treasure clears the whole list.
    for (int i = 0; list && i < list->childCount(); ++i) {
        engine::Object& place = *list->Child(i);
        const Passive* const passive =
            treasure && i < treasure->passive.size() ? Rows<Passive>()[treasure->passive[i]] : nullptr;
        auto* const icon = place.GetInChildren<PassiveUI>(true);
        place.SetActive(passive && icon);
        if (!passive || !icon) continue;
        // The values stand in a list parallel to the passives; a passive without an entry there
        // gets the value 0.
        const int value = treasure->passiveVal.Get(i, 0);
        ArenaUtil::ShowPassive(*icon, passive->id, value);
        Util::SetUILabel(place.Find("Name"), Util::GetPassiveName(passive, value));
    }
}

// A bonus is shown as one of three kinds, tested in this order: a passive whose row exists, a
// treasure, and otherwise coins. A bonus with no passive, treasure 0 and getCoinAmount 50
// therefore shows the coin item with the amount 50.
void ArenaUtil::ShowBonusCard(engine::Object& card, const ArenaGetBonus& bonus) {
    const ArenaPassiveList* const given = Rows<ArenaPassiveList>()[bonus.passive];
    const Passive* const passive = given ? Rows<Passive>()[given->passive] : nullptr;
    const bool isTreasure = !passive && bonus.treasure > 0;
    const Item* const item =
        passive ? nullptr : Rows<Item>()[isTreasure ? bonus.treasure : ClientConst::ArenaCoinItemId];
    // This is called for treasures and coins too, because the null row makes ShowPassive hide the
    // icon.
    if (engine::Object* const icon = card.Find("Passive")) ShowPassive(*icon, given);
    Util::SetObjectVisible(card.Find("Item"), item != nullptr);
    Util::SetObjectVisible(card.Find("Types/Bound"), bonus.isLock != 0);
    Util::SetObjectVisible(card.Find("Types/Single"), passive && passive->accumulate == 0);
    // The grid is laid out after both tags have been shown or hidden, since its arrangement
    // depends on which of them are visible.
    if (auto* const types = Util::GetSpecificComponent<engine::Grid>(&card, "Types")) types->Reposition();
    // Only a treasure passes its item on. The coin item is replaced by null, which empties the
    // list.
    ShowTreasurePassives(card.Find("TreasurePassives"), isTreasure ? item : nullptr);
    if (passive) {
        Util::SetUILabel(card.Find("Title"), Util::GetPassiveName(passive, given->value));
        Util::SetUILabel(card.Find("Desc"), Util::GetPassiveDesc(Util::InUse(*given)));
    } else if (item) {
        Util::SetUILabel(card.Find("Title"), item->name);
        Util::SetUILabel(card.Find("Desc"), isTreasure ? Text() : item->desc);
        ShowItem(card.Find("Item"), item->id, isTreasure ? 0 : bonus.getCoinAmount);
    }
}

// ---- Heroes and enemies

void ArenaUtil::ShowArenaUnitInfoPopup(const ArenaUnitEntry& hero, const ArenaLevel& level) {
    ShowHeroInArena(hero, level.unitLevel);
}

// The setting may be null. The enemy is then shown without a description and without passives of
// the setting, but the treasures and their passives still appear.
void ArenaUtil::ShowNpcUnitInfo(const ArenaUnitEntry& enemy, const ArenaNPCSetting* setting,
                                const ArenaLevel& level) {
    const Unit* const unit = Rows<Unit>()[enemy.unitId];
    if (!unit) return;
    PopupThousandPassiveInfo::Enemy shown{unit->id, level.unitLevel};
    shown.title = "장수 정보";
    if (const JobType* const job = Rows<JobType>()[unit->jobType]) shown.job = job->name;
    if (setting) shown.desc = setting->desc;
    EnemyPassives passives;
    // Both branches are spans so that the loop can run over nothing when there is no setting.
    for (const int given : setting ? std::span<const int>(setting->passive) : std::span<const int>())
        if (const ArenaPassiveList* const row = Rows<ArenaPassiveList>()[given])
            passives.all.push_back(Util::InUse(*row));
    // An empty slot is pushed as well, which keeps the order weapon, armor, kit. Only ids above 0
    // contribute passives.
    for (const int treasure : {enemy.weaponId, enemy.armorId, enemy.kitId}) {
        shown.treasures.push_back(treasure);
        if (treasure > 0) passives.AddOfItem(treasure);
    }
    PopupThousandPassiveInfo::Show(shown, passives.all);
}

// ---- New heroes and bonuses

void ArenaUtil::ShowSelectedUnit(int unitId, const UserArenaLevel& level, engine::Callback<void()> callback) {
    // The hero must already be among the run's heroes. If not, the callback runs at once and
    // nothing is counted.
    const auto& hero = ArenaOwnData::instance().units->GetUserUnitFromID(unitId);
    if (!hero) return callback();
    // The new hero needs the level of the run before being presented. SetOwnUnitLevel goes through
    // the whole roster, so the other heroes are set again too.
    if (const ArenaLevel* const row = level.GetPd()) SetOwnUnitLevel(row->unitLevel);
    PopupGetUnitEffect::ShowArenaGetUnit(Mine().userArenaUnits->UnitSrl2Srl(hero->srl), 0,
                                         std::move(callback));
    // The count does not wait for the popup to be closed; only the caller's callback is tied to
    // it. The missions are checked once the count has been raised.
    Mine().achievements->OnUpdateAchievement(AchievementCheckType::ARENA_SUPPLY_UNIT, unitId, 1);
    CommonMissionsDistribution::CheckMissions();
}

// An unknown bonus only runs the callback. A treasure hands it to the reward popup, while for a
// passive or coins it runs straight after the text panel has been requested.
void ArenaUtil::ShowSelectedBonus(int bonusId, engine::Callback<void()> callback) {
    const ArenaGetBonus* const bonus = Rows<ArenaGetBonus>()[bonusId];
    if (!bonus) return callback();
    // Whatever is not a treasure counts as ARENA_SUPPLY_PSV, coins included.
    Mine().achievements->OnUpdateAchievement(
        bonus->treasure > 0 ? AchievementCheckType::ARENA_SUPPLY_TRE : AchievementCheckType::ARENA_SUPPLY_PSV,
        0, 1);
    CommonMissionsDistribution::CheckMissions();
    if (bonus->treasure > 0)
        return PopupGetReward::Show({RewardInfo{RewardInfo::Type::Item, bonus->treasure, 1}},
                                    "이번 회차의 무장전에서만 사용할 수 있습니다", std::move(callback));
    if (bonus->passive > 0)
        PanelPopupCenterText::Show("선택한 효과는 장수 관리에서 사용할 수 있습니다.",
                                   PanelPopupCenterText::toRead);
    else if (bonus->getCoinAmount > 0)
        PanelPopupCenterText::Show("획득한 무장전 주화는 호송 마차에서 사용할 수 있습니다.", 1.5f);
    // A treasure has returned above with the callback moved away, so it is not called twice.
    callback();
}

// ---- Maps

void ArenaUtil::SetTileInfoUI(engine::Object* tile, const ArenaStage& stage) {
    // Only the first tile of the stage is shown. An empty list yields the id 0.
    const Tile* const row = Rows<Tile>()[stage.tile.Get(0, 0)];
    Util::SetObjectVisible(tile, row != nullptr);
    if (!tile || !row) return;
    Util::SetUITexture(tile->Find("Icon"), SpritesLib::GetArenaBattleMapTileTexture(row->tileIcon));
    Util::SetUILabel(tile->Find("Label"), row->name);
}
void ArenaUtil::SetWeatherUI(const engine::Object* weathers, const ArenaStage& stage) {
    // The number of places limits how many weathers appear. Past the end of the list Get returns
    // 0, and a place without a row is switched off.
    for (int i = 0; weathers && i < weathers->childCount(); ++i) {
        engine::Object& place = *weathers->Child(i);
        const Weather* const row = Rows<Weather>()[stage.displayWeather.Get(i, 0)];
        place.SetActive(row);
        if (!row) continue;
        Util::SetUILabel(place.Find("Label"), row->name);
        Util::SetUISprite(place.Find("Sprite"), row->icon);
    }
}
