/*
 * Checks the document of events: how a new group and its chain of units are linked, and how
 * commands in XML become cells with named patterns. The first test edits a document in memory, the
 * second imports one from text and reads the typed values back. Both need no application.
 */
#include "tools/event_document.h"

#include <gtest/gtest.h>

#include <pugixml.hpp>

#include "support/known_player.h"

TEST(EventDocument, LeadsFromAStartToAnEnd) {
    EventGroupPool document;
    document.CreateEventGroupPool();
    EventGroup& group = document.groups.at(0);
    ASSERT_EQ(group.units.size(), 2u);
    EventUnit& start = group.units.at(group.startUnitSerial);
    // Kept before the insertion, which makes start point to the new unit. Afterwards the chain has
    // to be start, battle, end in both directions.
    const std::int64_t end = start.nextLinkedUnitSerial;
    const EventUnit& battle = group.InsertAfter(start, EnumData::EventUnitTypes::BATTLE);
    EXPECT_EQ(start.nextLinkedUnitSerial, battle.serial);
    EXPECT_EQ(battle.nextLinkedUnitSerial, end);
    EXPECT_EQ(group.units.at(end).preLinkedUnitSerial, battle.serial);
    // The expected 3 is the gap between 2 and 4, not the number after the highest.
    for (const int id : {2, 4}) document.groups.emplace_back(id);
    EXPECT_EQ(document.CreateGroupID(1), 3);
}

TEST(EventDocument, ReadsWhatItsCommandsSay) {
    const KnownPlayer player;
    const auto command = [](int id, const std::string& parameters) {
        return "<Cmd><Enable>True</Enable><ID>" + std::to_string(id) + "</ID><Memo/>" + parameters + "</Cmd>";
    };
    const std::string unit = "<UnitInfo><UnitID>5</UnitID><NickName>a</NickName></UnitInfo>";
    const std::string xml =
        "<Document><EventGroup><EventGroupID>7</EventGroupID><EventUnitPool><EventUnit><UnitSerial>9</"
        "UnitSerial>"
        "<EventUnitCellPool>" +
        command(510, unit + "<Dialog>One</Dialog><Face>2</Face><Dialog>Two</Dialog><Face>3</Face>") +
        command(205, "<Variable>12</Variable><Variable>1000</Variable>") +
        command(603, "<LinkedMapID>4</LinkedMapID><MapType>2</MapType><LinkedMapID>6</LinkedMapID>") +
        command(501, "<UnitID>1100001</UnitID><UnitID>1100004</UnitID>") +
        command(619, "<ItemID>3</ItemID><Level>2</Level><Final>true</Final>") +
        "<Cmd><Enable>True</Enable></Cmd>" +
        "</EventUnitCellPool></EventUnit></EventUnitPool></EventGroup></Document>";
    pugi::xml_document file;
    ASSERT_TRUE(file.load_string(xml.c_str()));
    EventGroupPool document;
    document.SetImportedXmlData(file.child("Document"));
    ASSERT_EQ(document.groups.size(), 1u);
    EXPECT_EQ(document.groups[0].groupID, 7);
    const EventUnit& step = document.groups[0].units.at(9);
    // The six cells include the entry without an ID, so the positions used below stay those of the
    // text.
    ASSERT_EQ(step.cells.size(), 6u);

    const std::vector<EventPattern>& lines = step.cells[0].patterns.at("Dialog").list;
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines[0].Get<std::string>("Dialog"), "One");
    EXPECT_EQ(lines[1].Get<int>("faceType"), 2) << "the line is read up to its fault";
    EXPECT_EQ(lines[1].Get<EventUnitReference>("unitInfo"), (EventUnitReference{5, "a"}));
    EXPECT_EQ(step.cells[1].patterns.at("").Get<int>("PositiveVariable1"), 12);
    const EventPattern& map = step.cells[2].patterns.at("LoadMap");
    EXPECT_EQ(map.Get<int>("nLinkedIndexOuter"), 4);
    EXPECT_EQ(map.Get<int>("nLinkedIndexInner"), 6);
    // Counted from 0, cell 3 is command 501, whose first unit is the answer. Cell 2 is command
    // 603, which adds no unit and gives 0.
    EXPECT_EQ(step.GetNextAddUnit(3), 1100001);
    EXPECT_EQ(step.GetNextAddUnit(2), 0);
    EXPECT_EQ(step.cells[4].patterns.at("BattleTrophy").list.at(0).Get<int>("nGrade"), 2);
    EXPECT_EQ(step.cells[5].serial, 0) << "the entry is no command";

    // A group number that isn't a number has to stop the import with an exception. This comes last
    // because a new import may change the document that step, lines and map refer to.
    ASSERT_TRUE(file.load_string("<D><EventGroup><EventGroupID>x</EventGroupID></EventGroup></D>"));
    EXPECT_THROW(document.SetImportedXmlData(file.child("D")), std::invalid_argument);
}
