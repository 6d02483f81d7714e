/*
 * Builds the title, fills it and removes it again after a few seconds. Show creates the prefab,
 * has SetBattleAreaInfo write the place and SetUserInfo the players, and then waits and fades it
 * out. Both versions of Of reduce their source to a Player, one from UserData and one from the
 * BattleUser of a match, so that ShowPlayer needs to know nothing about modes. Widgets are found
 * by their paths, which have to agree with the prefab.
 */
#include "pvp/world_battle_title.h"

#include "battle/deck/battle_modes.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/battle_fields.h"
#include "data/tables/battle_maps.h"
#include "data/tables/rankings.h"
#include "data/tables/towns.h"
#include "engine/objects/tween.h"
#include "engine/widgets/grid.h"
#include "guild/guild_ui_mark_name.h"
#include "player/contests/opponent_user_data.h"
#include "player/contests/user_competition_stats.h"
#include "player/contests/user_pvp_stats.h"
#include "player/land/user_battle_fields.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "player/own_nation_name.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(WorldBattleTitle)

using EnumData::BattleMode;
using Player = WorldBattleTitle::Player;

static bool IsMatch(BattleMode mode) { return SceneDataPipe::IsCompetitionMode(mode); }

bool WorldBattleTitle::IsFor(BattleMode mode) {
    using enum BattleMode;
    return mode == Siege || mode == Sham || mode == AnnihilationWar || mode == BattleField || IsMatch(mode);
}

engine::Routine WorldBattleTitle::Show(BattleMode mode) {
    auto* const made = Util::InstantiateOnUIRoot<WorldBattleTitle>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/WorldBattleTitle"));
    if (!made) co_return;
    made->SetBattleAreaInfo(mode);
    made->SetUserInfo(mode);
    constexpr double seen = 3;
    constexpr float fading = 0.3f;
    // The title can be destroyed by others during the waits, so it is tested again after them
    // before it is used.
    const engine::Ref<engine::Object> title = &made->object();
    // Waits in 12 steps of 0.25 seconds, 3 seconds in all. The short steps let a match that ends
    // early remove the title within about a quarter of a second.
    for (double waited = 0; waited < seen && !(IsMatch(mode) && runningBattle.isEndBattle); waited += 0.25)
        co_await engine::RealSeconds(0.25f);
    if (title) engine::Tween::AlphaTo(*title, 0, {.time = fading});
    // Lasts as long as the tween, so the title is destroyed only when it has faded.
    co_await engine::RealSeconds(fading);
    if (title) title->Destroy();
}

// ---- The place

void WorldBattleTitle::SetBattleAreaInfo(BattleMode mode) {
    const SceneDataPipe& battle = TheBattle();
    const BattleMap* const map = Rows<BattleMap>()[battle.battlemapID];
    // For an unknown map the label is emptied, so no text of the prefab stays visible.
    Util::SetUILabel(object().Find("Title/Name"), map ? LocalizedText(map->mapTitle) : LocalizedText());
    Util::SetUILabel(object().Find("Title/BattleType"), Util::GetBattleModeName(mode));
    for (const char* const picture : {"Title/Map", "Land"})
        Util::SetUISprite(object().Find(picture), SpritesLib::GetBattleMapImage(battle.battlemapID));
    // Stays 0 in matches and in the annihilation war, which take no state from a field or town.
    int stateId = 0;
    if (mode == BattleMode::BattleField) {
        const BattleField* const field = Rows<BattleField>()[ActingFieldId()];
        stateId = field ? field->state : 0;
    } else if (const Town* const town = Rows<Town>()[ActingTownId()];
               town && (mode == BattleMode::Siege || mode == BattleMode::Sham)) {
        stateId = town->state;
        // Castles can share a map, so the town's own name is shown.
        Util::SetUILabel(object().Find("Title/Name"), town->name);
    }
    const State* const state = Rows<State>()[stateId];
    Util::SetUILabel(object().Find("Title/Place"), state ? LocalizedText(state->name) : LocalizedText());
}

// ---- The players

void WorldBattleTitle::SetUserInfo(BattleMode mode) {
    if (!IsMatch(mode)) {
        ShowPlayer("Player", Of(mode, Mine()));
        // A copy that can be changed: uid 0 makes ShowPlayer hide the guild.
        Player enemy = Of(mode, OpponentUserData::instance());
        const auto& match = WarOfAnnihilation().matchInfo.selectedEnemy;
        // Computer opponents are in no guild.
        if (mode == BattleMode::AnnihilationWar && match && match->isNpc) enemy.uid = 0;
        ShowPlayer("Enemy", enemy);
    } else if (BattlePlay::BattlePlayData* const match = Match().battlePlayData.get();
               match && match->host() && match->opponent()) {
        // Depends on the player's own stats, not on the opponent's, and is applied to the enemy
        // only.
        const bool isHidden = Match().isNormalBattle() && Mine().competitionStats->isPublicTier();
        // The host is shown here instead of Mine(), so somebody who watches sees the two who
        // fight.
        ShowPlayer("Player", Of(mode, *match->host(), false));
        ShowPlayer("Enemy", Of(mode, *match->opponent(), isHidden));
    }
    const bool isWar = mode == BattleMode::AnnihilationWar;
    // In the annihilation war exactly one side gets the mark, and in other modes neither does.
    Util::SetObjectVisible(object().Find("Player/First"), isWar && runningBattle.isOwnGroupFirst);
    Util::SetObjectVisible(object().Find("Enemy/First"), isWar && !runningBattle.isOwnGroupFirst);
    // Of fills in faces only for the annihilation war and matches, so in the remaining modes their
    // place is empty.
    if (!isWar && !IsMatch(mode)) TakeRoomOfFaces();
}

// Without the heroes' faces below them, the players stand in the middle of what is left under the title.
void WorldBattleTitle::TakeRoomOfFaces() {
    constexpr float down = 84;
    // Moves each part relative to where it is, for example from y 100 to 16. A second call would
    // move it again, so this may run only once for a title.
    for (const char* const part : {"Player", "Versus", "Enemy"})
        if (engine::Object* const shown = object().Find(part))
            shown->SetLocalPosition(shown->localPosition() - engine::Vec3{0, down, 0});
}

static void SetTier(Player& player, const Tier& tier) {
    player.tier = tier.name;
    player.tierIcon =
        SpritesLib::GetTexture("TextureAtlas/UI/PVP/CompetitionTierIcon/" + std::string(tier.icon));
}
Player WorldBattleTitle::Of(BattleMode mode, const UserData& user) {
    const UserInfo& info = *user.info;
    // These values are the same for all modes. What follows adds the force, whose source depends
    // on the mode, and for the annihilation war also faces, tier and points.
    Player player{.uid = info.uid,
                  .face = SpritesLib::GetUserVisibleFaceUnitTexture(&info),
                  .name = {"{0}", NationNameOf(info)},
                  .level = info.level(),
                  .rankBefore = info.annihilationPrevRank};
    if (mode == BattleMode::AnnihilationWar) {
        const auto group = user.currentUserUnitGroup();
        // Without a group an empty list is used, which leaves no faces and a force of 0.
        for (const auto& entry : group ? group->unitList : UserUnitGroup::UnitList()) {
            player.faces.push_back(
                SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(entry->unitId, entry->skinItemId));
            // A unit that the user's units don't contain still shows its face, but adds nothing to
            // the force.
            if (const auto& hero = user.units->GetUserUnitFromID(entry->unitId))
                player.force += hero->nonCombatPower();
        }
        const Tier* const tier = user.pvpStats->GetTier();
        const auto* const latest = user.pvpStats->getLatest();
        if (tier) SetTier(player, *tier);
        // A user without a latest entry is shown with a fixed 1,000 points.
        player.points = latest ? Util::Commify(latest->point) : "1,000";
    } else if (mode == BattleMode::BattleField) {
        const int fieldId = ActingFieldId();
        // Decided for each user separately: one who has an entry for this field is shown with the
        // power of his defense group there, the other with the units picked for this battle.
        player.force = (*user.battleFields)[fieldId]
                           ? user.battleFieldDefenseGroups->GetDefenseGroupPower(user, fieldId)
                           : TheBattle().GetPickedUnitCombatPower();
    } else if (const auto king = user.kingUnit()) {
        // Sieges and sham battles show the king's power alone. Without a king the force stays 0.
        player.force = king->combatPower();
    }
    return player;
}

Player WorldBattleTitle::Of(BattleMode mode, const BattlePlay::BattleUser& user, bool isHidden) {
    // Hiding replaces the name and sets uid to 0, which removes the guild. Face, level, tier and
    // heroes are still shown.
    Player player{.uid = isHidden ? 0 : user.uid,
                  .face = SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(user.faceUnitID, user.skinItemID),
                  .name = isHidden ? LocalizedText("경쟁전 상대")
                                   : LocalizedText("{0}", NationName(user.uid, user.nationName)),
                  .level = user.level};
    for (std::size_t i = 0; i < user.pickedUnits.size(); ++i) {
        const BattlePlay::BattleUnit& unit = user.pickedUnits[i];
        const bool isBanned = user.IsBanned(unit.unitId);
        // In a brawl the position decides, whether or not the unit is banned: of seven picks,
        // those at 0, 1, 2 and 6 get a face. In other modes each unit that isn't banned gets one.
        const bool begins = mode == BattleMode::Competition_Brawl ? i < 3 || i == 6 : !isBanned;
        // Counts all units that aren't banned, also those without a face. Seven such picks in a
        // brawl give four faces but the force of seven.
        if (!isBanned) player.force += unit.hero->nonCombatPower();
        if (begins)
            player.faces.push_back(
                SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(unit.unitId, unit.skinItemId));
    }
    // Points are set together with the tier, so without a tier both labels are empty.
    if (const Tier* const tier = Util::GetTierByGrade(EnumData::TierType::Competition, user.tierGrade)) {
        SetTier(player, *tier);
        player.points = Util::Commify(user.point);
    }
    return player;  // friends meet without a tier
}

void WorldBattleTitle::ShowPlayer(const char* side, const Player& player) {
    const engine::Object* const block = object().Find(side);
    if (!block) return;
    Util::SetUITexture(block->Find("Face"), player.face);
    Util::SetUILabel(block->Find("Name"), player.name);
    Util::SetUILabel(block->Find("Level"), {"LV.{0}", player.level});
    Util::SetUILabel(block->Find("Force"), Util::Commify(player.force));
    Util::SetUILabel(block->Find("Tier"), player.tier);
    Util::SetUILabel(block->Find("Points"), player.points);
    // The icon's widget is hidden without a texture, so it can't keep showing the prefab's
    // picture.
    Util::SetObjectVisible(block->Find("TierIcon"), player.tierIcon != nullptr);
    Util::SetUITexture(block->Find("TierIcon"), player.tierIcon);
    // Only places 1 to 10 are shown: 0 means no place, and 11 is already hidden. The label below
    // is written in either case, as it is hidden along with its parent.
    const bool isRanked = player.rankBefore >= 1 && player.rankBefore <= 10;
    Util::SetObjectVisible(block->Find("Rank"), isRanked);
    Util::SetUILabel(block->Find("Rank/Label"), {"{0}위", player.rankBefore});
    if (auto* const guild = block->GetInChildren<GuildUIMarkName>(true)) {
        // The mark is switched off for uid 0, and SetUserId is never called with it.
        guild->object().SetActive(player.uid != 0);
        if (player.uid != 0) guild->SetUserId(player.uid);
    }
    const engine::Object* const faces = block->Find("Faces");
    // The prefab's children limit how many faces fit. With five children and three faces, children
    // 0 to 2 are filled and 3 and 4 hidden; faces beyond the last child are left out.
    for (int i = 0; faces && i < faces->childCount(); ++i) {
        const auto place = static_cast<std::size_t>(i);
        faces->Child(i)->SetActive(place < player.faces.size());
        if (place < player.faces.size())
            Util::SetUITexture(faces->Child(i)->Find("Face"), player.faces[place]);
    }
    // Comes last, because the grid should be arranged once it is settled which children are
    // active.
    if (auto* const layout = faces ? faces->Get<engine::Grid>() : nullptr) layout->Reposition();
}
