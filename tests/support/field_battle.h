// A battle on the sample's first map that no script leads: four heroes and an ally against four bandits.
#pragma once

#include "battle/field/geo_man.h"
#include "core/back_button.h"
#include "core/battle/scene_data_pipe.h"
#include "core/zorvik_load_indicator.h"
#include "support/known_player.h"
#include "support/sample_troops.h"

struct FieldBattle : KnownPlayer {
    FieldBattle() : KnownPlayer({{"BattleMaps", "id:int\tturn:int\tprefab:text\n4000001\t20\tBattleMap_1"}}) {
        SceneDataPipe::instance().battlemapID = 4000001;
        engine::Object& keys = *app.stage().Create("Keys");
        keys.KeepAcrossScenes();
        keys.Add<BackButtonManager>();
        // Loads the scene as the game does.
        ZorvikLoadIndicator& loader = ZorvikLoadIndicator::instance();
        loader.LoadScene("BattleMap", false);
        app.StepUntil([] { return GeoMan::hasInstance() && GeoMan::instance().dimension().x > 0; });
        PlaceSampleTroops();
        app.StepUntil([&loader] { return !loader.isLoading(); });
    }
};
