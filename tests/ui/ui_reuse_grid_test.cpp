/*
 * Checks that a list of 200 entries is shown by a few rows that the grid fills again as it
 * scrolls. MakeCells has to come first, as it supplies the rows that ChangeItem and SetPostion
 * then fill through NameRow::UpdateData. The test goes on to cover the end of the list, messages
 * to the rows, a shorter list and entries of the wrong type.
 */
#include "ui/ui_reuse_grid.h"

#include <gtest/gtest.h>

#include "engine/objects/template.h"
#include "support/test_application.h"
#include "ui/ui_label_localized.h"

namespace {

class NameRow : public UIReuseScrollViewCell<std::string> {
public:
    // Makes Mark known by its name, which is how SendMessageFromCellList finds it.
    static void Describe(engine::ComponentClass& type) { type.Operation("Mark", &NameRow::Mark); }
    void UpdateData(const std::string& name) override {
        // Index counts from 0, the shown number from 1.
        object().GetInChildren<UILabelLocalized>(true)->SetContext({"{0}. {1}", Index + 1, name});
    }

private:
    void Mark(int) { ++marks; }

public:
    // Shared by all rows, so it counts the calls to the grid's rows together and has to be reset
    // before a count.
    static inline int marks = 0;
};

}  // namespace

TEST(UIReuseGrid, ShowsALongListWithAFewRows) {
    TestApplication app;
    engine::Object* const root = app.stage().Instantiate(*app.templates().Load("Prefabs/UI/Root"));
    app.Step();
    auto* const grid = app.stage()
                           .Instantiate(*app.templates().Load("Prefabs/UI/LongList"), root)
                           ->GetInChildren<UIReuseGrid>();
    const engine::Object* const row = app.templates().Load("Prefabs/UI/Row");
    grid->MakeCells([&] {
        engine::Object* const made = app.stage().Instantiate(*row);
        made->Add<NameRow>();
        return made;
    });
    int pages = 0;
    grid->callBackNextLoading = [&pages] { ++pages; };
    std::vector<std::string> names;
    // Squares keep an entry's text apart from its index: index 100 holds 101 * 101 = 10201, so a
    // row filled with the wrong entry is noticed.
    for (int i = 1; i <= 200; ++i) names.push_back("row " + std::to_string(i * i));
    grid->ChangeItem(names);
    // An entry that no row shows at the moment has no cell and gives an empty string.
    const auto textOf = [&](int index) {
        engine::Object* const cell = grid->CellOf(index);
        return cell ? cell->GetInChildren<UILabelLocalized>()->text() : "";
    };
    EXPECT_EQ(textOf(0), "1. row 1");
    EXPECT_EQ(textOf(199), "");
    EXPECT_EQ(pages, 0);

    grid->SetPostion(100);
    app.Step();
    EXPECT_EQ(textOf(100), "101. row 10201");
    app.SavePicture("long_list");
    // Far beyond the last index, 199: the grid has to stop at the end, and reaching it asks for
    // the next page once.
    grid->SetPostion(5000);
    EXPECT_EQ(textOf(199), "200. row 40000");
    EXPECT_EQ(pages, 1);

    NameRow::marks = 0;
    grid->SendMessageFromCellList("Mark", 1);
    // One call for each row that exists, not for each of the 200 entries.
    EXPECT_EQ(NameRow::marks, static_cast<int>(grid->cells().size()));
    grid->ChangeItem(std::vector<std::string>{"only one"});
    EXPECT_EQ(textOf(0), "1. only one");

    engine::LogCapture log;
    // The rows show strings, so a list of int is refused with a message in the log.
    grid->ChangeItem(std::vector{7});
    EXPECT_TRUE(log.Has("shows other entries"));
}
