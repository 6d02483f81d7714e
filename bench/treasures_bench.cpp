// The treasures of a player who has 2,000: the workshop's list when it opens, when it is sorted anew, and
// when one is chosen.
#include "core/looks/prefabs_lib.h"
#include "data/permanent_data.h"
#include "data/tables/items.h"
#include "engine/files/resources.h"
#include "frames.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/ui_components.h"

namespace {

// The tables must be loaded before treasures can be picked from them, and the user's data and the
// UI root must be there before the panel opens. One frame runs before the panel is looked up.
struct Workshop {
    Workshop() : app({std::filesystem::temp_directory_path(), {SOURCE_FOLDER "/sample"}, nullptr}) {
        PermanentData::instance().Reload([&](const std::string& path) { return app.resources().Read(path); });
        const auto treasures = Rows<Item>().Where([](const Item& item) {
            return item.tresureType == ToInt(EnumData::TreasureType::MULTIPLAY1) && item.tier == 7;
        });
        json::array items, enhances;
        // The 2,000 treasures have srl 1 to 2000 and take their kinds in turn from those found, so
        // at least one must exist.
        for (std::size_t i = 0; i < 2000; ++i) {
            items.push_back(
                {{"srl", i + 1}, {"item_id", treasures[i % treasures.size()]->id}, {"amount", 1}});
            // item_srl ties the level to the treasure above. Since 7 and 12 share no divisor, the
            // levels run 0, 7, 2, 9, 4, 11 and so on through all twelve, which leaves the list
            // unsorted.
            enhances.push_back({{"item_srl", i + 1}, {"level", i * 7 % 12}, {"max_level", i * 7 % 12}});
        }
        const json::value mine{{"user", {{"user_id", 7}}},
                               {"items", {{"upserted", items}}},
                               {"treasureEnhances", {{"upserted", enhances}}}};
        MyUserData::instance().Deserialize(mine);
        Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/UI/Root"), nullptr);
        Open();
        app.Frame();
        panel = UIComponents::instance().Item("TreasureCreComp")->Get<PanelTreasureCraft>();
    }
    static void Open() { PanelTreasureCraft::Show(PanelTreasureCraft::TreasureCraftType::Enhance); }

    engine::Application app;
    PanelTreasureCraft* panel = nullptr;
};

void OpenTreasures(benchmark::State& state) {
    Workshop workshop;
    // Closing and opening again makes up one measured round. The pointer to the panel was taken
    // once, in the constructor, so this counts on the object outliving ClosePanel.
    MeasureFrames(state, workshop.app, [&] {
        workshop.panel->ClosePanel();
        Workshop::Open();
    });
}
BENCHMARK(OpenTreasures)->Unit(benchmark::kMillisecond)->UseManualTime();

void SortTreasures(benchmark::State& state) {
    Workshop workshop;
    // The panel stays open and its data unchanged; only the list is marked to be made again, so
    // the cost of opening is left out.
    MeasureFrames(state, workshop.app, [&] { workshop.panel->Invalidate(); });
}
BENCHMARK(SortTreasures)->Unit(benchmark::kMillisecond)->UseManualTime();

void ChooseTreasure(benchmark::State& state) {
    Workshop workshop;
    MeasureFrames(state, workshop.app, [&] { workshop.panel->UpdateChoice(); });
}
BENCHMARK(ChooseTreasure)->Unit(benchmark::kMillisecond)->UseManualTime();

}  // namespace
