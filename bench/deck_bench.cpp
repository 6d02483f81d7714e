// The deck and the list of a player with 500 heroes: opening them, sorting them, and every reply that touches
// a hero.
#include "battle/deck/battle_deck.h"
#include "battle/deck/battle_deck_left_box.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "data/permanent_data.h"
#include "data/tables/units.h"
#include "engine/files/resources.h"
#include "engine/widgets/button.h"
#include "frames.h"
#include "heroes/lists/popup_hero_list.h"
#include "player/my_user_data.h"
#include "player/units/unit_sorting.h"
#include "ui/construction.h"

namespace {

struct DeckScreen {
    // Each step needs the one before it: the heroes name rows of the loaded tables, the deck is
    // built for the player and the battle mode set here, and it hangs on the UI root that is made
    // just before it.
    DeckScreen() : app({std::filesystem::temp_directory_path(), {SOURCE_FOLDER "/sample"}, nullptr}) {
        PermanentData::instance().Reload([&](const std::string& path) { return app.resources().Read(path); });
        json::array units;
        // The serials run from 1 to 500, so no hero replaces another. The kinds repeat once the
        // table is used up, and the experience is out of order, which gives a sort something to
        // do: hero 200 has 7400 % 5000 = 2400.
        for (int i = 0; i < 500; ++i)
            units.push_back({{"srl", i + 1},
                             {"user_id", 7},
                             {"unit_id", Rows<Unit>().begin()[i % Rows<Unit>().size()].id},
                             {"exp", i * 37 % 5000},
                             {"energy", 100}});
        const json::value mine{{"user", {{"user_id", 7}}}, {"units", {{"upserted", units}}}};
        MyUserData::instance().Deserialize(mine);
        SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Raid);
        Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/UI/Root"), nullptr);
        deck = Util::InstantiateOnUIRoot<BattleDeck>(PrefabsLib::GetPrefab("Prefabs/Battle/BattleDeck"));
    }
    engine::Application app;
    BattleDeck* deck;
};

void OpenDeck(benchmark::State& state) {
    DeckScreen screen;
    MeasureFrames(state, screen.app, [&] {
        // Hidden first, so that each frame opens the deck anew instead of finding it open.
        screen.deck->setVisible(false);
        screen.deck->ShowPanel();
    });
}
BENCHMARK(OpenDeck)->Unit(benchmark::kMillisecond)->UseManualTime();

void ListHeroesAnew(benchmark::State& state) {
    DeckScreen screen;
    screen.deck->ShowPanel();
    auto& list = *screen.deck->battleDeckLeftBox();
    // The argument carries the kind of sorting as a number, one run for each kind registered
    // below.
    list.SetSortType(EnumData::SortType{static_cast<int>(state.range(0))});
    MeasureFrames(state, screen.app, [&] { list.UpdateUI(); });
}
BENCHMARK(ListHeroesAnew)
    ->Arg(ToInt(EnumData::SortType::LEV))
    ->Arg(ToInt(EnumData::SortType::NAME))
    ->Arg(ToInt(EnumData::SortType::BAT))
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime();

void OpenHeroList(benchmark::State& state) {
    DeckScreen screen;
    MeasureFrames(state, screen.app, [&] {
        // The popup of the last frame must go at once, or they would pile up. The first frame
        // finds none.
        if (engine::Object* const open = Util::GetUIObjectOnRoot("HeroListPopup")) open->DestroyNow();
        PopupHeroList::Show(nullptr);
    });
}
BENCHMARK(OpenHeroList)->Unit(benchmark::kMillisecond)->UseManualTime();

void SortHeroList(benchmark::State& state) {
    DeckScreen screen;
    PopupHeroList::Show(nullptr);
    constexpr const char* strength = "HeroListPopup/Headers/4";
    // The button is looked up again in every frame, so the measured time includes the search by
    // path.
    MeasureFrames(state, screen.app,
                  [&] { Util::GetUIObjectOnRoot(strength)->Get<engine::Button>()->Click(); });
}
BENCHMARK(SortHeroList)->Unit(benchmark::kMillisecond)->UseManualTime();

}  // namespace
