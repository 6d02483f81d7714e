// A lord enters a running war, from the lobby on, and plays it.
#include "guildwar/battlefield/battle_field_controller.h"

#include "core/looks/kit2d_sprite_animator.h"
#include "core/texts/localization.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/guild_war.h"
#include "guild/guild_manager.h"
#include "guildwar/backend/manager.h"
#include "guildwar/battlefield/battle_field_camera_controller.h"
#include "guildwar/lobby/popup_guild_war_declare_war.h"
#include "guildwar/render/battle_field_tile_map.h"
#include "guildwar/war_turns.h"
#include "net/socket_io_client.h"
#include "server/game_server.h"
#include "support/lord_at_home.h"
#include "ui/ui_components.h"

using namespace GuildWar;

namespace {

// Fixture that brings a lord through the lobby to the battlefield. The constructor waits until the
// client knows of its guild membership, since the later steps depend on it. Scene, Field and
// Tables dereference what exists only during a battle, so they may be used only between Enter and
// leaving the field.
struct GuildWarField : LordAtHome {
    GuildWarField() {
        Localization::Load();
        GuildManager::RequestMe();
        EXPECT_TRUE(app.WaitUntil([] { return GuildManager::isGuildMember(); }));
    }
    // Enters the battle for a town: for one on which the guild has declared war, or for the guild's own.
    void Enter(int townId = 15130011) {
        GoWhereGuildsDeclareWar(app);
        // Only the default town is asked for; another id is taken for the guild's own town, which
        // needs no request. The request has to come after the step to declaring war and before the
        // step to fighting.
        if (townId == 15130011)
            Ask("/guildWar/attend", {{"p_battleworld_id", 15490001}, {"p_guildwar_town_id", townId}});
        GoWhereGuildsFight(app);
        PopupGuildWarDeclareWar::Show();
        const std::string popup = "Popup_DeclareWar/";
        // Gives false for a missing object as well as for an inactive one, so the wait below can
        // start before the popup has been filled.
        const auto isThere = [&](const char* path) {
            const engine::Object* const found = app.stage().Find("UI Root/" + popup + path);
            return found && found->IsActive();
        };
        ASSERT_TRUE(app.WaitUntil([&] { return isThere("Town/Name"); }));
        app.Step(30);
        Press(popup + "Map/Towns/" + std::to_string(townId));
        Press(popup + "Town/Act");
        // The field can exist while loading still goes on, so both conditions have to hold before
        // a test touches the scene.
        ASSERT_TRUE(app.WaitUntil([] {
            return GuildWarBattleFieldController::Field() && !ZorvikLoadIndicator::instance().isLoading();
        }));
        app.Step(30);
    }
    static GuildWarBattleFieldController& Scene() { return *GuildWarBattleFieldController::instance(); }
    static GuildWarBattleFieldManager& Field() { return *GuildWarBattleFieldController::Field(); }
    static DataTables& Tables() { return *Manager::instance().GetDataTable(); }

    // Whether the server carried out the order with this index.
    bool Order(int index) {
        // Empty until the answer comes, which tells "no answer yet" apart from a refusal.
        std::optional<bool> done;
        const auto listen = [&](int answered, const std::string& refusal) {
            // Answers to other orders come by here too and are passed over; an empty refusal means
            // success.
            if (answered == index) done = refusal.empty();
        };
        // The listener has a name because Remove needs the one that was added. It has to be
        // removed before the function returns, as the lambda refers to local variables.
        const engine::Callback<void(int, const std::string&)> listener(listen);
        Manager::instance().onResponse.Add(listener);
        EXPECT_TRUE(app.WaitUntil([&] { return done.has_value(); }));
        Manager::instance().onResponse.Remove(listener);
        // If the wait runs out without an answer, the order counts as refused.
        return done.value_or(false);
    }
    void Tap(TileKey tile) {
        // Input may be blocked for a while and the camera may move meanwhile, so the tile's place
        // on the screen is worked out only after the wait.
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Tap(
            engine::Camera::Main()->WorldToScreen(Scene().tileMap().mapInfo().GetHexTileWorldPosition(tile)));
        app.Step(3);
    }
    // Presses a tile near its edge, while the finger slips and takes the camera along.
    void TapWithASlip(TileKey tile) {
        using enum engine::TouchPhase;
        engine::Vec2 edge = Scene().tileMap().mapInfo().GetHexTileWorldPosition(tile);
        // A tile reaches half a width to each side of its centre, so 0.45 lies just inside the
        // right edge.
        edge.x += GuildWarMapInfo::tileWidth * 0.45f;
        // Taken once, before the first touch, so the finger's path on the screen stays the same
        // even when the camera moves.
        const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(edge);
        // The finger goes down, slips 9 and then 18 pixels to the left, and is lifted there. The
        // first entry spells out std::pair so that the list's type can be deduced.
        for (const auto& [phase, slip] : {std::pair(began, 0), {moved, 9}, {moved, 18}, {ended, 18}}) {
            app.input().PushTouch(1, phase, place - engine::Vec2{static_cast<float>(slip), 0});
            app.Step();
        }
    }
    // The player joins the battle and raises a corps beside the guild's camp.
    CorpsData* Raise() {
        Press(std::string("CorpsManagement/EntryCost/Join"));
        Answer("2btn/btn_yes");
        // The player's own user reaches the tables only after joining, and the button for a new
        // corps is pressed when it is there.
        EXPECT_TRUE(app.WaitUntil([] { return Tables().myUser(); }));
        app.Step(10);
        Press(std::string("CorpsManagement/CorpsCreate/Create"));
        app.Step(30);
        app.SavePicture("guild_war_corps_info");
        Press(std::string("Popup_CorpsInfo/Pages/BtnPassive"));
        EXPECT_TRUE(app.Get("UI Root/Popup_CorpsInfo/PassiveList").IsActive());
        app.SavePicture("guild_war_corps_passives");
        Press(std::string("Popup_CorpsInfo/Create"));
        app.Step(30);
        app.SavePicture("guild_war_create");
        // After Create the candidates are the tiles where the new corps may stand; the first
        // enabled one is taken.
        const auto& places = Tables().tileCandidatesData.tileCandidates();
        const auto free =
            std::ranges::find(places, TileState::Enabled, &TileCandidatesData::Candidate::state);
        // The fatal gtest macros return without a value and don't compile in a function that has a
        // result, so an exception ends the test instead.
        if (free == places.end()) throw std::runtime_error("no place is left");
        // Copied, because the tap can change the list of candidates to which the iterator belongs.
        const TileKey tile = free->tile->GridPos;
        Tap(tile);
        // The corps appears on the tile when the server's answer has reached the tables, so the
        // result is read after this wait.
        EXPECT_TRUE(app.WaitUntil([&] { return Tables().tileDataTables[tile]->OnCorps(); }));
        app.Step(10);
        return Tables().tileDataTables[tile]->OnCorps();
    }
};

}  // namespace

// Opens the camp's details, its information and its passives, closing each popup before the next
// button is pressed, and then leaves the battle.
TEST_F(GuildWarField, IsEnteredFromTheLobbyAndLeftAgain) {
    Enter();
    app.SavePicture("guild_war_field");
    // The camera shows the guild's own camp first. A tap on the camp opens its details.
    Tap(GetMyGuildBuilding(*Tables().myGuild())->GridPos());
    app.Step(10);
    EXPECT_TRUE(app.Get("UI Root/BottomDetailInfo/Panel/Name").IsActive());
    app.SavePicture("guild_war_building");
    Press(std::string("BottomDetailInfo/Panel/Info"));
    app.Step(30);
    app.SavePicture("guild_war_building_info");
    Press(std::string("Popup_BuildingInfo/Close"));
    app.Step(30);
    Press(std::string("BottomDetailInfo/Panel/ShowPassives"));
    app.Step(30);
    app.SavePicture("guild_war_passives");
    Press(std::string("GuildWarPopupPassiveList/Close"));
    Press(std::string("BtnNames"));
    EXPECT_FALSE(Scene().CorpsToggleValue);
    Press(std::string("BtnBack"));
    Answer("2btn/btn_yes");
    // Leaving takes the manager away, and Field() of the controller gives null from then on, so
    // the fixture's accessors can't be used below this line.
    EXPECT_TRUE(app.WaitUntil([] { return !Manager::HasInstance(); }));
    EXPECT_FALSE(GuildWarBattleFieldController::Field());
}

// Follows one corps from its creation to its dismissal, with a command, a move and a siege weapon
// in between. The steps build on each other through the field's selection, so their order matters.
TEST_F(GuildWarField, PlayersRaiseCorpsAndCommandThem) {
    app.server().Visit([](::World& world) {  // nobody else gets in the way
        ServerRecords& members = world.common()["guildMembers"];
        // The keys are gathered first, so that no record is changed while the loop still walks
        // over them.
        std::vector<ServerRecords::Key> keys;
        for (const auto& [uid, member] : members) keys.push_back(uid);
        for (const auto uid : keys) members.Change(uid).erase("computer");
    });
    Enter();
    CorpsData* const corps = Raise();
    ASSERT_TRUE(corps);
    Tap(corps->GridPos());
    EXPECT_EQ(Field().GetSelectedMyCorps(), corps);
    app.Step(10);
    // Commands are picked by their place in the row; the third child has to be the one whose id is
    // checked next.
    Press(*app.Get("UI Root/BottomButtons/Commands").Child(2));
    EXPECT_EQ(Field().GetTargetCorpsFunction()->id, 15190001) << "the command is the usual blow";
    app.SavePicture("guild_war_aim");
    Press(std::string("BottomButtons/Cancel"));
    // Cancel leaves the corps selected, so this is a second tap on it, which begins a move instead
    // of selecting.
    Tap(corps->GridPos());
    ASSERT_EQ(Field().GetSelectionState(), GuildWarBattleFieldManager::SelectionStates::SelectCorpsMove);
    app.Step(10);
    app.SavePicture("guild_war_move");
    const auto& tiles = Tables().tileCandidatesData.tileCandidates();
    const auto goal = std::ranges::find(tiles, TileState::Enabled, &TileCandidatesData::Candidate::state);
    ASSERT_NE(goal, tiles.end());
    const TileKey there = goal->tile->GridPos;
    // Although the camera goes along with the finger, the press still has to count as a tap on
    // this tile.
    TapWithASlip(there);
    EXPECT_TRUE(app.WaitUntil([&] { return corps->GridPos() == there; }));
    app.Step(30);
    app.SavePicture("guild_war_moved");
    Press(std::string("CorpsManagement/CorpsInfo/Info"));
    app.Step(30);
    app.SavePicture("guild_war_corps_detail");
    const auto& figure = *app.Get("UI Root/Popup_CorpsDetails").Find("Picture")->Get<kit2dSpriteAnimator>();
    EXPECT_TRUE(app.StepUntil([&] { return figure.ClipTimeSeconds() > 1; }, 60)) << "the corps moves";
    Press(std::string("Popup_CorpsDetails/BtnArtifice"));
    app.SavePicture("guild_war_corps_skills");
    Press(std::string("Popup_CorpsArtificeList/Close"));
    Press(std::string("Popup_CorpsDetails/Close"));
    app.Step(30);

    // The corps puts a siege weapon together, and is dismissed afterwards.
    Scene().StartCorpsCustomFunction(ECorpsCustomActionType::MountSiegeWeapon);
    app.Step(30);
    app.SavePicture("guild_war_siege_weapons");
    Press(std::string("Popup_SiegeWeaponCreate/Weapon2/Use"));
    // The weapon can be in the tables while input is still blocked, so the test waits for
    // IsBlockInput as well before it gives the next order.
    EXPECT_TRUE(app.WaitUntil([&] { return corps->siegeWeapon != nullptr; }));
    app.Step(30);
    app.SavePicture("guild_war_mounted");
    EXPECT_TRUE(app.WaitUntil([&] { return !Field().IsBlockInput(); }));
    const int id = corps->corps_id();  // the dismissed corps will be deleted
    Scene().StartCorpsCustomFunction(ECorpsCustomActionType::Dismiss);
    Answer("2btn/btn_yes");
    // A key that is no longer in the table yields null, which is how the dismissal shows.
    EXPECT_TRUE(app.WaitUntil([&] { return !Tables().corpsDataTables[CorpsKey(id)]; }));
    app.Step(2);
    EXPECT_EQ(Field().GetSelectionState(), GuildWarBattleFieldManager::SelectionStates::NoSelect);
}

// Joins the war by direct requests instead of the panels, then goes through marks, minimap and
// notices, and reaches the war's end with the socket closed.
TEST_F(GuildWarField, ShowsMarksAndNewsAndGoesOnWithoutItsSocket) {
    Enter();
    const WorldData& world = *Tables().worldData();
    Ask("/guildWar/battleWorldJoin", {{"season_detail_key", world.season_detail_key()},
                                      {"p_battleworld_id", world.p_battle_world_id()},
                                      {"p_guildwar_town_id", world.p_guildwar_town_id()}});
    // Order waits for the answer, so the first mark is set only after the server has accepted the
    // player's user.
    EXPECT_TRUE(Order(Manager::instance().RequestCreateUser()));
    std::vector<TileKey> marks;
    // Collects the tiles in the order in which marks arrive, so that the checks below can count
    // them.
    Scene().onPing.Add([&](const GuildWarPing&, TileKey tile) { marks.push_back(tile); });
    app.Step(2);
    Press(std::string("Minimap/Buttons/Flag"));
    ASSERT_TRUE(Field().GetTargetPing());
    const TileKey place = GetMyGuildBuilding(*Tables().myGuild())->GridPos();
    Tap(place);
    // One press on the flag is good for one mark: the tap uses it up, and the mark itself arrives
    // later through onPing.
    EXPECT_FALSE(Field().GetTargetPing());
    EXPECT_TRUE(app.WaitUntil([&] { return !marks.empty(); }));
    EXPECT_EQ(marks, std::vector{place});
    app.Step(20);
    app.SavePicture("guild_war_ping");

    // Marks can be set on the minimap, too, up to the land's corner.
    Press(std::string("Minimap/Buttons/Exclam"));
    // The minimap's point (-1, -1) has to give the tile (0, 0) and not a place outside the land.
    Scene().OnMinimapClicked({-1, -1});
    EXPECT_TRUE(app.WaitUntil([&] { return marks.size() == 2; }));
    EXPECT_EQ(marks.back(), TileKey(0, 0));

    // When no mark is being set, a tap on the minimap moves the camera.
    app.Tap("UI Root/Minimap/Panel/Map");
    app.Step(20);
    const auto camera = [] { return engine::Camera::Main()->object().position().x; };
    // The tap hits the middle of the map, and the land's centre lies at x = 0.
    EXPECT_NEAR(camera(), 0, 0.3f);
    app.Drag("UI Root/Minimap/Panel/Map", {-60, 0});
    const float there = camera();
    EXPECT_LT(there, -1);
    app.Drag("UI Root/Minimap/Buttons/Open", {-20, 0});
    // Compared exactly, since a drag that begins on a button must not move the camera at all.
    EXPECT_EQ(camera(), there) << "the finger has only slipped on a button";
    app.Tap("UI Root/Minimap/Buttons/Open");

    // Time passes until a guild conquers something, which the client shows.
    const auto hasNotice = [&] { return app.stage().Find("UI Root/TopRight/BattleNotice") != nullptr; };
    // At most 100 rounds of 5 seconds, so 500 seconds of war. Each round waits until the client
    // has caught up, so the loop stops soon after the notice appears.
    for (int i = 0; i < 100 && !hasNotice(); ++i) {
        // Read before time passes; otherwise the new state could already be in, and the wait would
        // look for one more.
        const int before = Manager::instance().GetWorldSeq();
        app.server().Visit([](::World& world) { world.PassTime(TimeSpan::FromSeconds(5)); });
        EXPECT_TRUE(app.WaitUntil([&] { return Manager::instance().GetWorldSeq() > before; }));
        app.Step(2);
    }
    ASSERT_TRUE(hasNotice());
    app.Step(5);
    app.SavePicture("guild_war_notice");

    // Without its socket the client asks by itself for what it has missed, such as the end.
    Manager::instance().object().Get<SocketIoClient>()->Close();
    // The 600 seconds pass in one go and end the war, and with the socket closed the news can't be
    // pushed to the client.
    app.server().Visit([](::World& world) { world.PassTime(TimeSpan::FromSeconds(600)); });
    app.Step(10, 7);
    EXPECT_TRUE(app.WaitUntil([&] { return UIComponents::instance().IsActiveSelf("VictoryPanel"); }));
    app.Step(60);
    app.SavePicture("guild_war_end");
}

TEST_F(GuildWarField, GuildsDefendTheirOwnTown) {
    // For this town Enter sends no request to attend, as it belongs to the guild already, which
    // puts the player on the defending side.
    Enter(15130010);
    EXPECT_EQ(Tables().myGuild()->position_type(), ToInt(EGuildWarGuildPositionType::Defender));
    EXPECT_TRUE(Raise());
    app.SavePicture("guild_war_defence");

    // The result tells of what comes by mail: for the player's deeds, and for the guild's victory.
    app.server().Visit([](::World& world) { world.PassTime(TimeSpan::FromSeconds(600)); });
    ASSERT_TRUE(app.WaitUntil([] { return UIComponents::instance().IsActiveSelf("VictoryPanel"); }));
    app.Step(60);
    app.SavePicture("guild_war_won");
    std::ptrdiff_t letters = 0;
    app.server().Visit([&](::World& world) {
        // Counted on the server once the result is on the screen, by title, among the mails of
        // this player only.
        letters = std::ranges::count_if(world.Of(mine.info->uid)["_mails"], [](const auto& mail) {
            return JsonObject(mail.second).Get("title", "") == "연합전 보상";
        });
    });
    // How many letters there are depends on how the war went, so the hint is compared with the
    // count: with none it has to be hidden, with one or more it has to show.
    EXPECT_EQ(app.Get("UI Root/VictoryPanel/Finish_GuildWar/Detail/Item/ByMail").IsActive(), letters > 0);
}
