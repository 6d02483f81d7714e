/*
 * Builds a member table with three columns from markup, fills it with made-up members, and checks
 * the order of the rows and which member is selected. SetMembers hands over the records, Rows lets
 * the table settle and reads one column back, and taps on headings or rows go through the app as a
 * user's would. The callbacks set in the fixture supply the third column and count the selections.
 */
#include "guild/guild_member_list_view.h"

#include <gmock/gmock.h>

#include "engine/objects/template.h"
#include "engine/widgets/label.h"
#include "guild/guild_member.h"
#include "support/known_player.h"
#include "ui/construction.h"

using testing::ElementsAre;

namespace {

struct MemberTable : testing::Test {
    // The UI root has to exist before the table is adopted under it. The markup gives each heading
    // its sort types and a priority, and the column named Own is sorted by the functions set
    // below.
    MemberTable() {
        player.app.MakeUIRoot();
        const std::string xml = R"(<use template="Prefabs/GUIPrefabs/Guild/MemberTable"><at path="Columns">
            <use template="Prefabs/GUIPrefabs/Guild/MemberColumn" name="Job" position="-300,0"><GuildUIMemberCategory sortTypes="Job"/></use>
            <use template="Prefabs/GUIPrefabs/Guild/MemberColumn" name="Name"><GuildUIMemberCategory sortTypes="Name|Rank" sortPiriority="1" isAscending="true"/></use>
            <use template="Prefabs/GUIPrefabs/Guild/MemberColumn" name="Own" position="300,0"><GuildUIMemberCategory sortTypes="Custom" sortPiriority="2"/></use>
            </at></use>)";
        root = player.app.stage().Adopt(player.app.templates().Read(xml, "test"), Util::GetUIRoot());
        list = root->Get<GuildUIMemberListObject>();
        // One entry serves the Custom column: the first function gives the cell's text, the second
        // compares two members, and the third picks out members who are kept at the end, here
        // those with 2 points.
        list->customColumns = {
            {[](const GuildMember& member) { return member.name + "!"; },
             [](const GuildMember& a, const GuildMember& b) { return a.guildPoint - b.guildPoint; },
             [](const GuildMember& member) { return member.guildPoint == 2; }}};
        list->onSelectedItem = [this] { ++selections; };
    }
    // The uid comes from the first letter of the name, so two records made with the same name
    // stand for the same member. Names must not be empty, and different members need different
    // first letters.
    static std::shared_ptr<GuildMember> Make(const char* name, char job, int points) {
        auto member = std::make_shared<GuildMember>();
        member->uid = static_cast<std::uint64_t>(name[0]);
        member->name = name;
        member->guildJob = GuildMember::Job{job};
        member->guildPoint = points;
        return member;
    }
    // The cells are the last three children of a row, so column 0 is at childCount - 3 and the
    // default 1 is the name. The steps let the table rebuild its rows before they are read.
    std::vector<std::string> Rows(int column = 1) {
        player.app.Step(2);
        std::vector<std::string> texts;
        for (const auto* const row : root->GetAllInChildren<GuildUIRecruitMemberListItem>())
            texts.push_back(
                row->object().Child(row->object().childCount() - 3 + column)->Get<engine::Label>()->text());
        return texts;
    }
    KnownPlayer player;
    engine::Object* root = nullptr;
    GuildUIMemberListObject* list = nullptr;
    int selections = 0;
};

}  // namespace

TEST_F(MemberTable, SortsByTheColumnThatWasTappedLast) {
    list->SetMembers({Make("C", '4', 1), Make("A", '4', 3), Make("B", '1', 2)});
    EXPECT_THAT(Rows(), ElementsAre("B", "A", "C")) << "the commander, then by name";
    EXPECT_THAT(Rows(2), ElementsAre("B!", "A!", "C!"));
    // By points alone the order would be C 1, B 2, A 3. B is picked out by the third function, so
    // C and A are sorted without it and B follows; the second tap turns round just those two.
    player.app.Tap(*root->Find("Columns/Own"));
    EXPECT_THAT(Rows(), ElementsAre("C", "A", "B"));
    player.app.Tap(*root->Find("Columns/Own"));
    EXPECT_THAT(Rows(), ElementsAre("A", "C", "B")) << "B belongs behind all others in either direction";
}

TEST_F(MemberTable, KeepsTheSelectedMemberWhenTheListChanges) {
    list->SetMembers({Make("A", '4', 0), Make("B", '1', 0)});
    // Nothing has been tapped yet: the table selects its first row by itself, and that is the
    // commander.
    EXPECT_EQ(list->selected()->name, "B");
    // Called for its steps alone, so that there are rows to tap.
    Rows();
    player.app.Tap(root->GetAllInChildren<GuildUIRecruitMemberListItem>()[1]->object());
    EXPECT_EQ(list->selected()->name, "A");
    // One call for the selection made by the table and one for the tap.
    EXPECT_EQ(selections, 2);
    // This A is a new object with the uid of the old one, so its 5 points show that the selection
    // isn't held to the old record.
    list->SetMembers({Make("A", '4', 5), Make("C", '2', 0)});
    EXPECT_EQ(list->selected()->guildPoint, 5) << "the selection follows the member's new record";
    // The selected member is gone, so the selection passes to a member who is still listed; with
    // an empty list it becomes null.
    list->SetMembers({Make("C", '2', 0)});
    EXPECT_EQ(list->selected()->name, "C");
    list->SetMembers({});
    EXPECT_FALSE(list->selected());
}
