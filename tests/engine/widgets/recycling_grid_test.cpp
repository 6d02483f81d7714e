/*
 * Checks which entries the cells of a RecyclingGrid show while a list scrolls, grows, shrinks or
 * changes its direction. Names is a grid whose Bind writes the entry's number into the cell's tag,
 * and Shown reads these tags in the order of the cells. Recycling sets up the window, the scroll
 * view and the grid; Make creates the cells. Columns, direction and the like are set before Make,
 * and DropCells comes first when they change.
 */
#include "engine/widgets/recycling_grid.h"

#include <gmock/gmock.h>

#include "engine/widgets/ui_root.h"
#include "support/test_application.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class Names : public RecyclingGrid {
public:
    // The counters are public so that the tests can change the length of the list and reset what
    // was counted.
    int count = 100, binds = 0, ends = 0;

private:
    int entryCount() const override { return count; }
    void Bind(Object& cell, int entry) override {
        ++binds;
        cell.tag = std::to_string(entry);
    }
    void OnEndInSight() override { ++ends; }
};

struct Recycling : testing::Test {
    Recycling() {
        Object* const root = app.stage().Create("UI Root");
        root->Add<UIRoot>();
        Object* const list = app.stage().Create("List", root);
        list->Add<Panel>()->viewSize = {300, 400};
        ScrollView* const view = list->Add<ScrollView>();
        Object* const object = app.stage().Create("Grid", list);
        // The window's origin is its middle, so its upper left corner lies at -300 / 2 and 400 /
        // 2.
        object->SetLocalPosition({-150, 200});
        grid = object->Add<Names>();
        grid->scrollView = view;
        grid->cellSize = {300, 90};
    }
    void Make() {
        grid->MakeCells([this] { return app.stage().Create("row"); });
        grid->Refresh();
    }
    // The texts of the cells, with "-" for hidden cells.
    std::vector<std::string> Shown() {
        std::vector<std::string> shown;
        for (const auto& cell : grid->cells()) shown.push_back(cell->IsActive() ? cell->tag.text() : "-");
        return shown;
    }
    TestApplication app;
    Names* grid;
};

}  // namespace

TEST_F(Recycling, CellsGoRoundWhileTheListScrolls) {
    Make();
    // 400 / 90 rounds up to five rows, and one more lets a row come in while another goes out.
    EXPECT_THAT(Shown(), ElementsAre("0", "1", "2", "3", "4", "5"));
    grid->ScrollTo(900);
    // Entry 10 is at the top, as 900 / 90 = 10. An entry keeps to the cell of its number modulo 6:
    // 12 is in the first cell, 10 in the fifth.
    EXPECT_THAT(Shown(), ElementsAre("12", "13", "14", "15", "10", "11"));
    EXPECT_EQ(grid->CellOf(11)->localPosition(), Vec3(0, -990));
    EXPECT_EQ(grid->scrollView->panel().clipOffset, Vec2(0, -900)) << "the window stands still";

    grid->binds = 0;
    grid->scrollView->MoveBy({0, 60});
    app.Step();
    // At 960 the upper edge is still within entry 10, which ends at 990; at 1020 that entry is
    // out, and its cell takes 16.
    EXPECT_EQ(grid->binds, 0);
    grid->scrollView->MoveBy({0, 60});
    app.Step();
    EXPECT_EQ(grid->binds, 1) << "only the cell that came round is filled anew";
    EXPECT_THAT(Shown(), ElementsAre("12", "13", "14", "15", "16", "11"));
}

TEST_F(Recycling, ShortAndGrowingLists) {
    grid->count = 3;
    Make();
    EXPECT_THAT(Shown(), ElementsAre("0", "1", "2", "-", "-", "-"));
    EXPECT_EQ(grid->ends, 1);
    grid->count = 40;
    grid->Refresh();
    // With 40 entries the end is out of sight again, so growing alone tells nothing.
    EXPECT_EQ(grid->ends, 1);
    grid->ScrollTo(grid->scrollRange());
    app.Step(3);
    EXPECT_EQ(grid->ends, 2) << "the end is told once, not in every frame";
    EXPECT_TRUE(grid->CellOf(39));
    grid->count = 2;
    grid->Refresh();
    EXPECT_THAT(Shown(), ElementsAre("0", "1", "-", "-", "-", "-"))
        << "a short list begins at its first entry";
}

TEST_F(Recycling, ALargerWindowGetsMoreCells) {
    Make();
    grid->scrollView->panel().viewSize.y = 600;
    // A step is enough: the grid notices the new size itself. 600 / 90 rounds up to seven rows,
    // and one more makes eight.
    app.Step();
    EXPECT_THAT(Shown(), ElementsAre("0", "1", "2", "3", "4", "5", "6", "7"));
}

TEST_F(Recycling, UpwardsSidewaysAndInColumns) {
    grid->columns = 2;
    grid->count = 5;
    grid->cellSize = {150, 200};
    Make();
    EXPECT_THAT(Shown(), ElementsAre("0", "1", "2", "3", "4", "-"));
    // Entry 3 is in the second row and the second column of cells 150 wide and 200 high.
    EXPECT_EQ(grid->CellOf(3)->localPosition(), Vec3(150, -200));

    grid->DropCells();
    grid->columns = 1;
    grid->isCentered = true;
    grid->direction = Names::Direction::up;
    grid->object().SetLocalPosition({-150, -200});
    Make();
    EXPECT_THAT(Shown(), ElementsAre("4", "3", "2")) << "the newest entry is the lowest";
    // Centred cells are placed by their middle along the direction: entry 3 is second from below,
    // so 200 + 100.
    EXPECT_EQ(grid->CellOf(3)->localPosition(), Vec3(0, 300));

    grid->DropCells();
    grid->direction = Names::Direction::right;
    grid->scrollView->movement = ScrollView::Movement::horizontal;
    Make();
    EXPECT_THAT(Shown(), ElementsAre("0", "1", "2"));
    grid->ScrollTo(320);
    // 320 / 150 puts entry 2 at the left edge. It keeps its cell, while those of 0 and 1 take 3
    // and 4.
    EXPECT_THAT(Shown(), ElementsAre("3", "4", "2"));
    EXPECT_EQ(grid->CellOf(2)->localPosition(), Vec3(375, 0));
}
