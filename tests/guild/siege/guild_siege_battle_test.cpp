// An attack on another guild's facility, and the arrangement of one's own.
#include "battle/flow/ai_turns.h"
#include "battle/hud/popup_finish.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/guild_siege.h"
#include "guild/guild_manager.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_defence_controller.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_season.h"
#include "modes/played_mode.h"
#include "player/units/npc_data.h"
#include "ui/ui_components.h"

using EnumData::BattleMode;
using ObjectType = EnumData::GuildSiegeObjectType;
using Slot = EnumData::GuildSiegeFacilitySlot;
using Zorvik::UnitSide;

// Fixture for battles in their real scenes. Both references lead to the instances that the screens
// use themselves, so what a test stores in siege or flow is what the battle starts from.
struct GuildSiegeBattle : PlayedMode {
    GuildSiegeWarFlowController& flow = GuildSiegeWarFlowController::instance();
    GuildSiegeWarManager& siege = GuildSiegeWarManager::instance();

    // Brings the lord into the given part of the war with a guild, default decks and the war's
    // data loaded. Membership is awaited before the decks are set, and the decks are set before
    // the war is asked for. A failed ASSERT returns from this method only, so the test's body
    // would go on.
    void EnterIn(int sequence) {
        Enter("lord");
        PassToSequence(app, sequence);
        GuildManager::RequestMyGuild();
        ASSERT_TRUE(app.WaitUntil([] { return GuildManager::isGuildMember(); }));
        GuildSiegeWar::SetSiegeWarDefaultDeck();
        ASSERT_TRUE(Await(app, siege.GetSchedule()));
        ASSERT_TRUE(Await(app, siege.GetGuildSiegeWarInfo()));
    }
    bool IsShown(const std::string& scene) {
        return app.WaitUntil([&] {
            // The active scene alone isn't enough: while the load indicator is up or input is off,
            // the screen can't be used yet.
            return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading() &&
                   Util::GetInputState();
        });
    }
};

TEST_F(GuildSiegeBattle, IsFoughtAgainstADeckAndCountsForTheWar) {
    EnterIn(WarSequence::Atk1);
    ASSERT_TRUE(Await(app, siege.StartWar()));
    ASSERT_TRUE(Tap("1btn/btn"));
    PickHeroes(16);
    ASSERT_TRUE(Await(app, GuildSiegeWar::InitAttackDeck()));
    const auto enemy = siege.GetEnemyGuildData();
    ASSERT_TRUE(enemy);
    // A reference into the enemy guild's data, not a copy, so the count of decks still standing
    // can be compared through it after the battle.
    const GuildSiegeWarFacilityWar& target = *enemy->siegeWar().facilityWars[Slot::LeftDependency];
    ASSERT_TRUE(Await(app, enemy->siegeWar().GetFacilityDefenceInfo(target.slot)));
    // This one is a copy, so the defender chosen here stays the same whatever later replies do to
    // the list. at() throws if nobody defends the place.
    const auto defender = target.loadedMembers.at(0);

    // The target is stored twice, in siege and in flow. Both have to name the same facility,
    // defender and deck slot, or the battle that is shown and the one that is reported would
    // differ.
    siege.warId = siege.GetCurrentAtkWar()->warId;
    siege.facilityId = target.facilityId;
    siege.enemyGuildId = target.guildId;
    siege.enemyUserId = defender.memberId;
    siege.defencedeckSlot = defender.slot;
    flow.InitBattle(target.guildId, defender.memberId, target.slot, defender.slot, target.facilityId);
    SceneDataPipe::instance().SetBattleMode(BattleMode::GuildSiegeWar);
    // The battle takes place on the facility's own map, so the map's ID comes from the target's
    // row and has to be set before the deck panel is shown.
    SceneDataPipe::instance().battlemapID = target.row()->battleMapId;
    BattleDeck::instance()->ShowPanel();
    app.Step(30);
    app.SavePicture("guild_siege_deck");
    constexpr std::size_t places = 6;
    EXPECT_EQ(SceneDataPipe::instance().GetMaxUnit(), static_cast<int>(places));
    const auto cards = app.Get("Battle_Deck").GetAllInChildren<HeroListItem>();
    // Fills each of the six places with another card. at() throws if the player has fewer cards
    // than places.
    for (std::size_t i = 0; i < places; ++i) app.Tap(cards.at(i)->object());
    ASSERT_TRUE(Tap("Battle_Deck/BtnGoBattle"));
    app.Step(30);
    app.SavePicture("guild_siege_march");
    ASSERT_TRUE(TapUntilIn("BattleMap", "2btn/btn_yes"));
    ASSERT_TRUE(app.WaitUntil([] { return runningBattle.isUserMode() && !runningScript.isRunning; }));
    app.Step(60);
    app.SavePicture("guild_siege_battle");
    const auto* const deck = flow.targetDefenceDeck();
    // At least as many enemies as the deck has heroes. Towers and the keep can stand beside them,
    // so the numbers needn't be equal.
    EXPECT_GE(TroopMan::instance().GetAvailableUnitCnt(UnitSide::ENEMY),
              static_cast<int>(deck->unitList.size()));

    // Led by the computer, the heroes attack the keep, even when other units come to its help in the enemy's
    // turns.
    const UnitData& keep = *TroopMan::instance().GetUnitID2Units(1100403).at(0);
    AiTurns::instance().TurnOnAI();
    // The limit lets a battle that finds no end fail the test instead of running on.
    ASSERT_TRUE(app.StepUntil([] { return runningBattle.isEndBattle; }, 30000));
    EXPECT_TRUE(keep.isDead());
    // The end of the battle on the client comes first. The deck counts as fallen only when the
    // server's answer has been read, so this has to be awaited.
    ASSERT_TRUE(app.WaitUntil([&] { return deck->isFallen(); }))
        << "the server tells that the deck has fallen";
    app.Step(10);
    app.WaitUntil([] { return Util::GetInputState(); });
    app.Step(150);
    app.SavePicture("guild_siege_won");
    EXPECT_GT(siege.GetCurrentAtkWar()->atkPoint, 0);
    // One victory brings down one deck, while the number of decks placed there stays as it was.
    EXPECT_EQ(target.aliveCount(), target.loadedMemberNum() - 1);
}

TEST_F(GuildSiegeBattle, MembersArrangeTheirDecksOnTheFacilitysMap) {
    EnterIn(WarSequence::Def1);
    GuildSiegeWar& castle = MyGuildData::instance().siegeWar();
    ASSERT_TRUE(Await(app, castle.GetAllDefenceDecks()));
    const std::uint64_t me = player.info->uid;
    const auto places = castle.facilityWars.GetMemberLoadedFacilities(me);
    ASSERT_EQ(places.size(), 3u) << "the decks of the login defend already";

    flow.GoToDefence(places[0]->slot, me);
    ASSERT_TRUE(IsShown("Recon"));
    app.Step(30);
    app.SavePicture("guild_siege_defence");
    auto& defence = flow.defenceController();
    EXPECT_EQ(defence.pickedUnitIds().size(), 10u);
    EXPECT_EQ(defence.GetPickedNum(ObjectType::Tower), 2);

    // A tower is moved like a hero, but only to where towers can stand.
    const std::string setting = "Battlefield_DefenseSetting/", list = "GuildPopupSiegeWarFacilityDefSetting/",
                      variants = "GuildPopupSiegeWarDefenceFacilitySelect/";
    // Raises the experience in the client's copy only, and before the facilities are opened, so
    // that the list of variants has a second item to choose.
    for (auto& [id, facility] : castle.facilities.id2Facility) facility.exp = 100;  // two kinds of towers
    ASSERT_TRUE(Tap(setting + "Board/Siege/BtnFacilities"));
    // Takes away the two towers that stand there from the start, so that the counts below speak of
    // the newly placed tower alone.
    ASSERT_TRUE(Tap(list + "BtnRemoveAll"));
    EXPECT_EQ(defence.GetPickedNum(ObjectType::Tower), 0);
    ASSERT_TRUE(Tap(list + "Tower"));
    app.SavePicture("guild_siege_objects");
    ASSERT_TRUE(Tap(list + "BtnDefence"));
    // The item's number becomes the tower's subtype: item 1 is expected as subtype 1 after
    // placing, and item 0 as subtype 0 after the change.
    ASSERT_TRUE(Tap(variants + "Items/1"));
    app.SavePicture("guild_siege_variants");
    ASSERT_TRUE(Tap(variants + "BtnConfirm"));
    // Whether a place fits depends on what is being placed, so the search comes after the variant
    // is confirmed. The first fitting place is taken, and its tile is tapped again later to pick
    // the tower up.
    const auto place = std::ranges::find_if(
        defence.places(), [&](const DefencePlace& each) { return defence.IsFitting(each); });
    ASSERT_NE(place, defence.places().end());
    ASSERT_TRUE(defence.TryPlace(*place));
    app.Step(20);
    ASSERT_TRUE(Tap(setting + "UnitSelect/BtnConfirm"));
    EXPECT_EQ(defence.GetPickedNum(ObjectType::Tower), 1);
    BattlePlayer(app).TapTile(place->gridPos);
    app.Step(30);
    app.SavePicture("guild_siege_tower");
    ASSERT_TRUE(defence.arrangedObstacle());
    EXPECT_EQ(defence.GetSubType(*defence.arrangedObstacle()), 1);
    ASSERT_TRUE(Tap(setting + "UnitSelect/Variant/BtnVariant"));
    ASSERT_TRUE(Tap(variants + "Items/0"));
    // The condition also acts: with each pass it taps the confirm button if input is on and the
    // button is there. A single tap could fall into a moment when input is off.
    ASSERT_TRUE(app.WaitUntil([&] {
        if (Util::GetInputState() && app.stage().Find(variants + "BtnConfirm"))
            app.Tap(variants + "BtnConfirm");
        return defence.GetSubType(*defence.arrangedObstacle()) == 0;
    })) << "the obstacle has changed its kind";
    app.Step(5);
    app.SavePicture("guild_siege_tower_changed");
    ASSERT_TRUE(Tap(setting + "UnitSelect/BtnCancel")) << "its details are still shown";
    ASSERT_TRUE(Tap(setting + "Board/BtnConfirm"));
    ASSERT_TRUE(Tap("2btn/btn_yes"));
    const auto* const deck = flow.targetDefenceDeck();
    // Confirming sends the arrangement to the server. The deck is examined only once it carries
    // the facility's ID.
    ASSERT_TRUE(app.WaitUntil([&] { return deck->facilityId == places[0]->facilityId; }));
    // Both earlier towers were removed and one was placed, so one obstacle is left.
    EXPECT_EQ(deck->obstacleList.size(), 1u);
    EXPECT_TRUE((*deck->units().begin())->validArrange());
    ASSERT_TRUE(Tap("1btn/btn"));
    ASSERT_TRUE(TapUntilIn("WorldMap", setting + "Board/BtnWorldMap"));

    // The decks of the computer's soldiers have heroes of their own.
    const std::uint64_t soldier = MyGuildData::instance().GetHasDefenceDeckMembers().back()->uid;
    // at(0) throws if the soldier has no loaded facility, so the member has to come from those who
    // have a defence deck.
    flow.GoToDefence(castle.facilityWars.GetMemberLoadedFacilities(soldier).at(0)->slot, soldier);
    ASSERT_TRUE(IsShown("Recon"));
    EXPECT_TRUE(std::ranges::any_of(*OwnAllyData::instance()->units, [](const auto& hero) {
        const auto& treasure = hero->GetEquipment(UserUnit::EquipSlot::WeaponTreasure);
        // A hero without a treasure gives an empty pointer, which has to be tested before its
        // level is read.
        return treasure && treasure->EnhanceLevel() > 0;
    }));
}

TEST_F(GuildSiegeBattle, IsTriedAgainstAnOwnDeck) {
    EnterIn(WarSequence::Def1);
    GuildSiegeWar& castle = MyGuildData::instance().siegeWar();
    ASSERT_TRUE(Await(app, castle.GetAllDefenceDecks()));
    const std::uint64_t me = player.info->uid;
    const auto* const place = castle.facilityWars.GetMemberLoadedFacilities(me).at(0);
    // The player is both attacker and defender here, since the deck to fight against is named by
    // the player's own ID.
    ASSERT_TRUE(Await(app, flow.GotoShamBattle(place->facilityId, place->slot, me, {})));
    app.Step(30);
    ASSERT_TRUE(March());
    ASSERT_TRUE(app.WaitUntil([] { return runningBattle.isUserMode() && !runningScript.isRunning; }));
    const auto& troops = TroopMan::instance();
    const auto heroes = flow.targetDefenceDeck()->unitList.size();
    // Strictly more than the deck's heroes, unlike in the attack above, because the towers and the
    // keep have to be there as well.
    EXPECT_GT(troops.GetUnitsBySide(UnitSide::ENEMY).size(), heroes)
        << "towers and the keep fight beside the heroes";
    for (const UnitData* const unit : troops.GetUnitsBySide(UnitSide::ENEMY))
        EXPECT_FALSE(unit->userUnit().isMyUnit()) << "the player's heroes don't fight themselves";
    EXPECT_EQ(troops.GetUnitsBySide(UnitSide::OWN).size(), 4u);

    // Shows the end directly, so the practice needn't be fought out to see how it closes.
    UIComponents::instance().Item("VictoryPanel")->Get<PopupFinish>()->ShowFinishPanel(false);
    app.Step(200);
    app.SavePicture("guild_siege_practice");
    EXPECT_EQ(SceneDataPipe::instance().battleSrl, 0u);
}
