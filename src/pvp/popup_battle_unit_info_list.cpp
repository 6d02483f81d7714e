/*
 * Shows the units of both sides of a battle in a popup with one tab for each player. Show creates
 * the popup and sets its mode, and FindPlayers must then succeed before the battle is paused or
 * the panel opens. ShowPanelImpl fills the two tabs from m_players and selects one of them. The
 * tab handler puts that side's units into the grid, whose cells are BattleUnitInfoListItem. Where
 * players, units and passives come from depends on the mode: the data of the match, the opponent's
 * user data, or the units on the battlefield.
 */
#include "pvp/popup_battle_unit_info_list.h"

#include "battle/deck/battle_modes.h"
#include "battle/flow/control_flow.h"
#include "battle/hud/bottom_unit_info.h"
#include "battle/hud/watched_unit.h"
#include "battle/time_controller.h"
#include "battle/units/troop_man.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/arena.h"
#include "data/tables/rankings.h"
#include "data/tables/units.h"
#include "guild/guild_ui_mark_name.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/opponent_user_data.h"
#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/contests/user_competition_stats.h"
#include "player/contests/user_pvp_stats.h"
#include "player/land/user_battle_fields.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "player/units/user_unit_groups.h"
#include "pvp/arena/arena_util.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/buttons/zorvik_ui_button.h"
#include "ui/widgets/heroes/stat_meters.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(PopupBattleUnitInfoList)
COMPONENT(BattleUnitInfoListItem)

using EnumData::BattleMode;
using EnumData::Brawl_Unit_State;
using EnumData::UnitResType;
using Zorvik::UnitSide;

// The host of the match data stands for the own side. Null without a match, and perhaps for a side
// that has no player, so callers check the result before they use it.
static const BattlePlay::BattleUser* MatchPlayer(UnitSide side) {
    const auto& match = Match().battlePlayData;
    if (!match) return nullptr;
    return side == UnitSide::OWN ? match->host() : match->opponent();
}

// The button among the battle's buttons that opens the list of units.
class ClickPvpUnitListInfo : public ZorvikUIButton {
    void UpdateButtonState() override {}
    // The mode is passed on unchecked, because Show itself gives up in modes that FindPlayers
    // doesn't know.
    void OnClickImpl() override { PopupBattleUnitInfoList::Show(TheBattle().battleMode()); }
};
COMPONENT(ClickPvpUnitListInfo)

void PopupBattleUnitInfoList::Show(BattleMode mode) {
    // The popup has to exist before the players are looked up, since FindPlayers reads m_mode and
    // writes m_players. If that fails, it is destroyed before it was shown and before the battle
    // was paused, so there is nothing to undo.
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupBattleUnitInfoList>(PrefabsLib::battleUnitInfoListPopup());
    if (!popup) return;
    popup->m_mode = mode;
    if (!popup->FindPlayers()) return popup->object().Destroy();
    // A battle that was already paused stays the business of whoever paused it. The flag is set
    // just when this popup did it, so that closing doesn't resume a battle that was stopped for
    // another reason.
    if (mode == BattleMode::Arena && !TimeController::instance().paused()) {
        TimeController::instance().Pause();
        popup->m_hasStoppedBattle = true;
    }
    popup->ShowPanel();
}
void PopupBattleUnitInfoList::ClosePanelImpl() {
    // The time controller may already be gone when the popup closes, for instance with its scene,
    // so it is asked for before it is used.
    if (m_hasStoppedBattle && TimeController::hasInstance()) TimeController::instance().Resume();
}

// ---- The players

PopupBattleUnitInfoList::Player PopupBattleUnitInfoList::Of(const UserInfo& info) {
    // Players who haven't named their nation yet are shown with their lord's name.
    const Unit* const king = Rows<Unit>()[info.kingUnit];
    // The lord's name needs both an empty nation name and a known king row. Without the row,
    // NationName gets the empty name and decides what to show.
    return {.uid = info.uid,
            .name = info.nationName.empty() && king
                        ? LocalizedText(king->name)
                        : LocalizedText("{0}", NationName(info.uid, info.nationName)),
            .faceUnitId = info.VisibleFaceUnitID(),
            .skinItemId = info.SkinItemID};
}

// Fills m_players, own side first, from the source that belongs to the mode. False means that the
// mode has no such opponent or that a player's data is missing; entries may be partly filled by
// then, and Show drops the popup.
bool PopupBattleUnitInfoList::FindPlayers() {
    switch (m_mode) {
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl:
            for (const UnitSide side : {UnitSide::OWN, UnitSide::ENEMY}) {
                const BattlePlay::BattleUser* const user = MatchPlayer(side);
                if (!user) return false;
                // Compared by uid and not by side, because it also decides below whose tier can be
                // read from the player's own statistics.
                const bool isMine = user->uid == Mine().info->uid;
                // In the public tier, whose matches everybody may watch, opponents don't see each other's
                // names.
                const bool isHidden =
                    !isMine && runningMatch.isNormalBattle && Mine().competitionStats->isPublicTier();
                // The own tier comes from the player's competition statistics, the opponent's from
                // the grade that the match data carries. The name is replaced when hidden, but
                // face, points and tier are still shown.
                m_players[side == UnitSide::OWN ? 0 : 1] = {
                    .uid = user->uid,
                    .name = isHidden ? LocalizedText("경쟁전 상대")
                                     : LocalizedText("{0}", NationName(user->uid, user->nationName)),
                    .faceUnitId = user->faceUnitID,
                    .skinItemId = user->skinItemID,
                    .points = user->point,
                    .tier = isMine ? Mine().competitionStats->GetTier()
                                   : Util::GetTierByGrade(EnumData::TierType::Competition, user->tierGrade)};
            }
            return true;
        case BattleMode::AnnihilationWar: {
            const UserData* const players[] = {&Mine(), &OpponentUserData::instance()};
            for (std::size_t i = 0; i < m_players.size(); ++i) {
                // A player without a season record is shown with 1000 points; a record with 0
                // points is shown as 0.
                const UserPvpInfo* const season = players[i]->pvpStats->getLatest();
                m_players[i] = Of(*players[i]->info);
                m_players[i].points = season ? season->point : 1000;
                m_players[i].tier = players[i]->pvpStats->GetTier();
            }
            return true;
        }
        case BattleMode::BattleField:
            // Points and tier stay unset here and in the arena, so ShowProfile hides both for
            // these modes.
            m_players = {Of(*Mine().info), Of(*OpponentUserData::instance().info)};
            return true;
        case BattleMode::Arena:
            // The arena's opponent is optional data, so it is checked before its info is read.
            if (!EnemyData::instance()) return false;
            m_players = {Of(*Mine().info), Of(*EnemyData::instance()->info)};
            return true;
        default:
            return false;
    }
}

void PopupBattleUnitInfoList::ShowPanelImpl() {
    Util::SetUILabel(object().Find("Title/Label"), std::string(Util::GetBattleModeName(m_mode)));
    Turns().OnTurnOwnerChanged.Add({this, &PopupBattleUnitInfoList::OnTurnOwnerChanged});
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    if (!tabs) return;
    // Tabs and players are paired by position, and the smaller count limits the loop, so a layout
    // with one tab shows the own profile alone.
    for (std::size_t i = 0; i < std::min(m_players.size(), tabs->buttons().size()); ++i)
        ShowProfile(tabs->buttons()[i]->object(), m_players[i]);
    // Nothing else here fills the grid, so the handler has to be in place before the first tab is
    // selected.
    tabs->OnTabChanged.Add({this, &PopupBattleUnitInfoList::OnTabChanged});
    // The arena opens with the own units, the other modes with the opponent's.
    tabs->SelectTab(m_mode == BattleMode::Arena ? 0 : 1);
}

void PopupBattleUnitInfoList::ShowProfile(const engine::Object& tab, const Player& player) const {
    Util::SetUITexture(tab.Find("Face"),
                       SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(player.faceUnitId, player.skinItemId));
    Util::SetUILabel(tab.Find("Name"), player.name);
    // Visibility follows whether points are set and not their value: 0 points are shown, while
    // missing points hide the label and the 0 from value_or is never seen.
    Util::SetObjectVisible(tab.Find("Points"), player.points.has_value());
    Util::SetUILabel(tab.Find("Points"), {"{0}점", Util::Commify(player.points.value_or(0))});
    Util::SetObjectVisible(tab.Find("TierIcon"), player.tier != nullptr);
    if (player.tier)
        Util::SetUITexture(tab.Find("TierIcon"),
                           SpritesLib::GetTexture("TextureAtlas/UI/PVP/CompetitionTierIcon/" +
                                                  std::string(player.tier->icon)));
    if (auto* const guild = tab.GetInChildren<GuildUIMarkName>(true)) {
        // Guild marks appear in battles for fields alone. The user is set just then, after the
        // mark has been made active.
        guild->object().SetActive(m_mode == BattleMode::BattleField);
        if (m_mode == BattleMode::BattleField) guild->SetUserId(player.uid);
    }
}

// An owner that is neither of the two sides gives no message.
void PopupBattleUnitInfoList::OnTurnOwnerChanged() {
    if (runningBattle.currentTurnOwner == UnitSide::OWN)
        PanelPopupCenterText::Show("아군 차례입니다.", 1);
    else if (runningBattle.currentTurnOwner == UnitSide::ENEMY)
        PanelPopupCenterText::Show("적군 차례입니다.", 1);
}

// ---- The players' units

void PopupBattleUnitInfoList::OnTabChanged(ZorvikButton& tab) {
    auto* const grid = object().GetInChildren<UIReuseGrid>(true);
    if (!grid) return;
    // The tab's place among its siblings picks the side, so the order of tabs in the layout must
    // match m_players: the first is the own side.
    grid->ChangeItem(UnitsOf(tab.object().siblingIndex() == 0 ? UnitSide::OWN : UnitSide::ENEMY));
    // Brings the list back to its start, as the other side may have fewer units than the position
    // scrolled to.
    grid->SetPostion(0);
}

// Units who fight come first, then the waiting ones, and last the supporting one.
static std::vector<int> BrawlUnitIds(const BattlePlay::BattleUser& player) {
    // With 11 and 12 picked, 11 of them fighting, 12 and 13 in the queue and 14 supporting, the
    // result is 11, 12, 13, 14. Picked units that don't fight are skipped in the first loop; they
    // appear through the queue.
    std::vector<int> ids;
    for (const BattlePlay::BattleUnit& unit : player.pickedUnits)
        if (unit.brawlUnitState == Brawl_Unit_State::Fight) ids.push_back(unit.unitId);
    ids.insert(ids.end(), player.queueUnits.begin(), player.queueUnits.end());
    // The supporter is added while its state says so, which leaves it out if its state has become
    // another.
    if (player.GetBrawlUnitState(player.supportUnitId) == Brawl_Unit_State::Support)
        ids.push_back(player.supportUnitId);
    return ids;
}

// Gives the ids of a side in the order of display. The branches depend on their order: the
// annihilation war reads the current unit group of either player before the match data is
// considered, and the own side's picked heroes are used just when the battle isn't a multiplayer
// one. What is left is the opponent, with the defense group of the field or, as in the arena, the
// units on the battlefield.
static std::vector<int> UnitIdsOf(BattleMode mode, UnitSide side) {
    const bool isOwn = side == UnitSide::OWN;
    std::vector<int> ids;
    if (mode == BattleMode::AnnihilationWar) {
        // The cast gives both branches the common base type, so that the reference binds to either
        // player without a copy.
        const UserData& player = isOwn ? static_cast<const UserData&>(Mine()) : OpponentUserData::instance();
        if (const auto group = player.currentUserUnitGroup())
            for (const auto& entry : group->unitList) ids.push_back(entry->unitId);
    } else if (TheBattle().isMultiplayMode()) {
        if (const BattlePlay::BattleUser* const player = MatchPlayer(side))
            ids = mode == BattleMode::Competition_Brawl ? BrawlUnitIds(*player) : player->order;
    } else if (isOwn) {
        for (const UserUnit* const hero : TheBattle().GetPickedUserUnits()) ids.push_back(hero->id);
    } else if (mode == BattleMode::BattleField) {
        ids = OpponentUserData::instance().battleFieldDefenseGroups->GetDefenseGroupUnitId(ActingFieldId());
    } else {
        // Entries marked as extra tiles are skipped, so that they don't get rows of their own.
        for (const UnitData* const unit : TroopMan::instance().GetUnitsBySide(side))
            if (!unit->isExtraTile()) ids.push_back(unit->unitId());
    }
    return ids;
}

// Turns ids into units of the battle and keeps their order. An id of 0 and ids for which that side
// has no unit are dropped: from 11, 0, 12, with 12 not found, just the unit of 11 remains. Cells
// therefore never get null from here.
std::vector<UnitData*> PopupBattleUnitInfoList::UnitsOf(UnitSide side) const {
    std::vector<UnitData*> units;
    for (const int id : UnitIdsOf(m_mode, side))
        if (UnitData* const unit = id ? TroopMan::instance().GetUnitID2Unit(id, "", side) : nullptr)
            units.push_back(unit);
    return units;
}

// ---- A unit

// The arena passives of a unit: those that the player's hero has equipped, or those that the level gives to
// its enemy.
static std::vector<int> ArenaPassivesOf(const UnitData& unit) {
    std::vector<int> ids;
    if (unit.unitSide() == UnitSide::OWN) {
        // The hero holds serials of passives the player owns, which are looked up to get the
        // passive ids. Serials without an entry are skipped, and later passives move up a place.
        if (const auto& hero = Mine().userArenaUnits->GetArenaUnit(&unit.userUnit()))
            for (const std::uint64_t srl : hero->passives)
                if (const auto& passive = (*Mine().userArenaPassives)[srl]) ids.push_back(passive->passiveId);
        return ids;
    }
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    const ArenaNPCFormation* const formation = level ? level->GetNpcFormationPd() : nullptr;
    if (!formation) return ids;
    // An enemy's place in the level's group is also its place in the formation's settings: the
    // third unit of npcGroup uses npcSetting[2], the id of the row that lists its passives. A unit
    // outside the group, or a place beyond the settings, has no passives.
    const auto place = std::ranges::find(level->npcGroup, unit.unitId(), &ArenaUnitEntry::unitId);
    const int index = static_cast<int>(place - level->npcGroup.begin());
    if (place == level->npcGroup.end() || index >= formation->npcSetting.size()) return ids;
    if (const auto* const setting = Rows<ArenaNPCSetting>()[formation->npcSetting[index]])
        ids.assign(setting->passive.begin(), setting->passive.end());
    return ids;
}

// The state of a unit. In a brawl some units wait, and one supports the others.
static const char* StateText(const UnitData& unit) {
    // Death is checked first, so a fallen unit is shown as fallen whatever its brawl state says.
    if (!unit.isAlive()) return "전사";
    const BattlePlay::BattleUser* const player =
        TheBattle().isCompetitionBrawlMode() ? MatchPlayer(unit.unitSide()) : nullptr;
    // Outside a competition brawl, or without the player's match data, the unit counts as fighting
    // and gets an empty label.
    switch (player ? player->GetBrawlUnitState(unit.unitId()) : Brawl_Unit_State::Fight) {
        case Brawl_Unit_State::Fight:
            return "";
        case Brawl_Unit_State::Support:
            return "지원";
        default:
            return "대기";
    }
}
// Fallen units are darkened. So are hidden ones, and in a brawl the opponent's waiting units that haven't
// fought yet.
static bool IsInTheDark(const UnitData& unit) {
    if (!TheBattle().isCompetitionBrawlMode()) return !unit.isAlive() || unit.isHiddenByEvent();
    // In a brawl the own waiting units stay bright; just the opponent's in the state Queue_Hide
    // are darkened while alive. Being hidden by an event isn't looked at here.
    const BattlePlay::BattleUser* const player = MatchPlayer(unit.unitSide());
    return !unit.isAlive() || (player && player->uid != Mine().info->uid &&
                               player->GetBrawlUnitState(unit.unitId()) == Brawl_Unit_State::Queue_Hide);
}

// Cells are reused for other units while scrolling, so each part is set in both directions, shown
// or hidden. Skipping one would leave the look of the previous unit.
void BattleUnitInfoListItem::UpdateData(UnitData* const& unit) {
    const std::shared_ptr<UserUnit>& hero = unit->sharedUserUnit();
    const bool isOwn = unit->unitSide() == UnitSide::OWN;
    Util::SetObjectVisible(object().Find("Own"), isOwn);
    Util::SetObjectVisible(object().Find("Enemy"), !isOwn);
    Util::SetUITexture(object().Find("Face"), SpritesLib::GetFaceTexture(hero.get()));
    Util::SetUILabel(object().Find("Name"),
                     hero->unitInfo() ? LocalizedText(hero->unitInfo()->name) : LocalizedText());
    Util::SetUILabel(object().Find("State"), StateText(*unit));
    Util::SetObjectVisible(object().Find("Dark"), IsInTheDark(*unit));
    if (auto* const meter = object().GetInChildren<UnitStatMeter>(true)) {
        meter->SetUserUnit(hero.get());
        // The supporting unit of a brawl can't be attacked, so its HP isn't shown.
        const auto resource = static_cast<UnitResType>(hero->resourceType());
        // HP is hidden for a non-aggression unit unless HP is also its resource. MP and EP are
        // shown just for units that use them, so a unit with neither shows no second bar.
        Util::SetObjectVisible(meter->object().Find("progress_hp"),
                               !hero->isNonAggressionUnit() || resource == UnitResType::HP);
        Util::SetObjectVisible(meter->object().Find("progress_mp"), resource == UnitResType::MP);
        Util::SetObjectVisible(meter->object().Find("progress_ep"), resource == UnitResType::EP);
    }
    ShowEquipment(*this, *unit);
    const engine::Object* const passives = object().Find("Passive");
    const engine::Object* const gifts = object().Find("ArenaPassive");
    const bool isArena = TheBattle().isArenaMode();
    Util::SetObjectVisible(object().Find("Passive"), !isArena);
    Util::SetObjectVisible(object().Find("ArenaPassive"), isArena);
    // Outside the arena the unit's usual passives are shown and the arena places, hidden above,
    // aren't filled.
    if (!isArena) return WatchedUnit::ShowPassives(passives, *hero);
    const std::vector<int> ids = ArenaPassivesOf(*unit);
    // Goes over the places in the layout and not over the passives. With three places and two ids,
    // the third place gets null, which clears what a reused cell had there; ids beyond the last
    // place aren't shown.
    for (int i = 0; gifts && i < gifts->childCount(); ++i)
        ArenaUtil::ShowPassive(
            *gifts->Child(i),
            i < std::ssize(ids) ? Rows<ArenaPassiveList>()[ids[static_cast<std::size_t>(i)]] : nullptr);
}
