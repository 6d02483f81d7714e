/*
 * Turns the XML of event scripts into pools, groups, steps and commands, and builds new groups and
 * steps in memory. Reading goes down level by level: the pool makes a group for each element, the
 * group its steps, a step its commands, and a command looks up its parameter elements in a table
 * that names the pattern and field where each value goes. Steps are kept in a map by serial and
 * refer to their neighbours by serial too, so whoever changes the order has to update the links on
 * both sides. Numbers that can't be parsed end the reading with an exception.
 */
#include "tools/event_document.h"

#include <pugixml.hpp>

#include "core/date_time.h"
#include "data/tables/story.h"
#include "data/tables/units.h"

using EnumData::EventUnitTypes;
using Node = pugi::xml_node;

// An empty element, and equally a node that isn't there, gives 0, because pugixml returns an empty
// text for both. Other text that is no number throws, with the name of the element in the message.
template <class T>
static T ReadNumber(const Node& node) {
    const std::string written(text::Trim(node.text().get()));
    if (written.empty()) return 0;
    const auto number = text::Parse<T>(written);
    if (!number) throw std::invalid_argument(std::string(node.name()) + " is no number: " + written);
    return *number;
}
// Spaces around the word and its case don't matter, but "1" or "yes" count as false, as does an
// empty element.
static bool ReadFlag(const Node& node) {
    return text::EqualsIgnoreCase(text::Trim(node.text().get()), "true");
}

// Gets the place of a row from the distance between its address and the first row, so the rows
// must lie one behind the other in memory. An id without a row gives -1.
static int IndexOf(const auto& table, int id) {
    const auto* const row = table[id];
    return row ? static_cast<int>(row - table.begin()) : -1;
}

// ---- The parameters of commands

namespace {

// How the elements of a command are read: "element kind field", in the order in which that is done. An
// element "*" is any. Kinds: i number, k up to 999, c up to 99 (others are passed over), r decimal, f flag, t
// text, p position, u unit, I and T lists of numbers and texts, =… a value that comes with the element, + the
// parameters so far are added to the list of that kind. Other commands have a routine of their own below.
struct CommandParameters {
    // One entry can serve several commands, and a command can have several entries: 609 shares one
    // with 608 and has another for Relief.
    std::initializer_list<int> ids;
    // Key of the pattern in the cell that receives the fields, unless a field names another one
    // with a dot.
    const char* pattern;
    // Entries are separated by semicolons, their three words by single spaces. An element may
    // appear in several entries, and their order counts: "Dialog t Dialog" must stand before
    // "Dialog + Dialog", or the copy would be made without the new text.
    const char* elements;
};
// Defaults work by order as well. For 320, Position sets delay to 0.5, and a Waiting element that
// comes later in the script replaces it; a Waiting before Position would be overwritten by the
// 0.5.
const CommandParameters commands[] = {
    {{204}, "Selection", "UnitID i nUnitIndex;Selection T lSelection;SaveFlagID i nSaveFlagID"},
    {{205}, "", "Variable k PositiveVariable1;SaveFlagID i m_nVariable"},
    {{209}, "", "ScenarioID i m_nVariableTemp"},
    {{211}, "", "* i m_nVariableTemp"},
    {{301}, "", "Strings t m_sStringTemp;Strings =true m_bFlagTemp;Waiting f m_bFlagTemp"},
    {{302}, "VictoryCondition", "Strings t WinCondition;Place t LoseCondition"},
    {{303, 612}, "", "* t m_sStringTemp"},
    {{304}, "MapProperty", "Chapter i nNumber;Title t Description"},
    {{305}, "MapProperty", "Description t Description"},
    {{306}, "", "Movie i m_nVariableTemp"},
    {{307}, "", "MusicFileName t m_sStringTemp"},
    {{308}, "", "SoundFileName t m_sStringTemp;PlayCount k PositiveVariable1"},
    {{309}, "", "TimeWait r m_fFloating"},
    {{310, 702}, "", "* f m_bFlagTemp"},
    {{311}, "AppearUnit", "UnitInfo u unitInfo;Position p vPos;Direction i nDirect;Action i nActionID"},
    {{312}, "UnitDirection", "UnitInfo u unitInfo;Direction i nDirect;Action i nActionID"},
    {{313}, "UnitAction", "UnitInfo u unitInfo;Action i nActionClassID"},
    {{314}, "UnitShapeChange", "UnitInfo u unitInfo;TargetInfo u targetInfo"},
    {{315}, "ImportantArea", "StartPosition p vStartPos;EndPosition p vEndPos;Remind f bOption"},
    {{316}, "UnitGrade", "UnitInfo u unitInfo;UnitInfo =0 nParam;Type i nParam"},
    {{317}, "MagicSkill", "Magic i nMagicIndex;Position p vPos;Flag f bOption"},
    {{318}, "UnitAttribution", "Param1 i nAttributiton;Param2 i nParam"},
    {{319},
     "MapProperty",
     "Option1 f bOption1;Option2 f bOption2;Option3 f bOption3;Option3 =true bWaiting;"
     "Waiting f bWaiting;Description t Description"},
    {{320},
     "UnitFace",
     "UnitID i nUnitIndex;Position p vPos;Position =0.5 delay;Waiting r delay;Face i faceType"},
    {{321}, "UnitFace", "UnitID i nUnitIndex;Position p vPos;Position =2.0 delay;Waiting r delay"},
    {{322},
     "UnitFace",
     "UnitInfo portrait nUnitIndex;UnitInfo =0.5 delay;UnitID i nUnitIndex;UnitID =0.5 delay;"
     "Waiting r delay"},
    {{324}, "Property", "UnitInfo u unitInfo;Waiting f bFlag"},
    {{401},
     "TourneyAttack",
     "UnitInfo1 u unitInfo1;UnitInfo2 u unitInfo2;Group1 i groupIndex1;Group2 i groupIndex2"},
    {{402}, "TourneyUnit", "IsOurTroop f bIsOurTroop;DualAction i nTourneyActionIndex;Dialog T lDialog"},
    {{404}, "TourneyUnit", "IsOurTroop f bIsOurTroop;DualAction i nTourneyActionIndex"},
    {{405}, "TourneyUnit", "IsOurTroop f bIsOurTroop;Delay f bDelay;Dialog T lDialog"},
    {{406},
     "TourneyAttack",
     "IsOurTroop f bIsOurTroop;DualAttack_1 i nTourneyActionIndex1;IsCritical f bCriticalAttack"},
    {{407},
     "TourneyAttack",
     "IsOurTroop f bIsOurTroop;DualAttack_2 i nTourneyActionIndex2;IsHitable f bIsHitable"},
    {{408}, "TourneyUnit", "IsEnemyTroop f bIsEnemyTroop"},
    {{421}, "SelectObject", "Prefab t ObjectName;Animation t UnitName"},
    {{422},
     "Dialog_Base",
     "UnitInfo u unitInfo;Waiting f bWaiting;Type i typeParam;Face i faceType;Direct i direction;"
     "Dialog t Dialog;Dialog + Dialog"},
    {{423}, "SelectObject", "Animation t UnitName;OnOff i onOff;Delay f delay"},
    {{431},
     "TutorialPrefabLoad",
     "PrefabName t prefabName;DestroyAnywhereTouched f destroyAnywhereTouched;UIPath T relativeUIPaths"},
    {{434}, "checkCFStatus", "Status t status"},
    {{435}, "setUiCompStatus", "Status t status"},
    {{501}, "AddUnit", "UnitID I unitLIst;Joining i nJoining;LevelPlus i nStep"},
    {{502},
     "DestroyUnit",
     "Scope i nExtent;UnitInfo u unitInfo;StartPosition p vStartPos;EndPosition p vEndPos;"
     "GroupIndex i nGroupIndex"},
    {{503, 610},
     "UseableItem",
     "UnitID i nUnitIndex;WeaponItem i nWeaponIndex;WeaponLevel i nWeaponGradeIndex;"
     "InstrumentItem i nInstrumentIndex;InstrumentLevel i nInstrumentGradeIndex;ExtraItem i nExtraItem"},
    {{504}, "AddObject", "Position p vPos;State i nState;Option1 f bOption1;Option2 f bOption2"},
    {{505},
     "BattleFieldObject",
     "ObjectID i ObjectIndex;CreationIndex i CreationIndex;Attribution i AttributeValue;Position p vPos;"
     "Focus f IsFocus;Waiting f Waiting"},
    {{507},
     "AdjoinUnits",
     "UnitInfo1 u unitInfo1;UnitInfo2 u unitInfo2;Direction i nDirect;DirectOption f bDirecting;"
     "BeforeDelay f bDelayBeforeAct;AfterDelay f bDelayAfterAct"},
    {{508},
     "UnitAction",
     "UnitInfo u unitInfo;TargetInfo u targetInfo;BattleAction i nBattleActionID;"
     "BeforeDelay f bDelayBeforeAct;AfterDelay f bDelayAfterAct"},
    {{509, 519},
     "UnitMove",
     "Mode i nModeIndex;UnitInfo u unitInfo;BFIndex i nBFIndex;Position p vPos;Direction i nDirect;"
     "Waiting f bWaiting"},
    {{510},
     "Dialog_Base",
     "UnitInfo u unitInfo;Waiting f bWaiting;Type i typeParam;Face i faceType;Dialog t Dialog;"
     "Dialog + Dialog"},
    {{511},
     "DialogEx",
     "UnitInfo speaker lUnitIndexList;Dialog t Dialog;Type i typeParam;Face i faceType;Waiting f Waiting"},
    {{512}, "Property", "UnitInfo u unitInfo;Flag f bFlag"},
    {{514}, "UnitMove", "CharOrBF i nModeIndex;UnitInfo u unitInfo;BFIndex i nBFIndex"},
    {{515},
     "PropertyEx",
     "CharOrBF i nModeIndex;UnitInfo u unitInfo;BFIndex i nBFIndex;StartPosition p vStartPos;"
     "EndPosition p vEndPos;ForceType i nGroupIndex;Attribution i nAttributiton;Changing i nChanging;"
     "State i nStateIndex;HP i nHP;MP i nMP"},
    {{516},
     "DestroyUnit",
     "Scope i nExtent;UnitInfo u unitInfo;AITarget i nAIIndex;StartPosition p vStartPos;"
     "EndPosition p vEndPos;GroupIndex i nGroupIndex;TargetUnitID id targetInfo;"
     "TargetUnitInfo u targetInfo;TargetPosition p vTargetPos"},
    {{518},
     "DestroyUnit",
     "Scope i nExtent;UnitInfo u unitInfo;StartPosition p vStartPos;EndPosition p vEndPos;"
     "GroupIndex i nGroupIndex;Death f bDeath;ShowRetreatMsg f showRetreatMsg"},
    {{601},
     "DeckSetting",
     "ForceEnableZorvik f forceEnableZorvik;BattleUnitCount c BattleUnits;EnableUnitID deck lPickedUp;"
     "DisableUnitID deck lLimitedOut"},
    {{602},
     "UnitSpawnInfo",
     "BFIndex i nBFIndex;Direction i nDirect;Position p vPos;Hide f bHide;Hide =0 nOptimalJob;"
     "OptimalJob i nOptimalJob;GroupNo i nGroupNo;FriendNo i nFriendNo;CashNo i nCashedNo"},
    {{603}, "LoadMap", "MapType i eMapType;LinkedMapID map eMapType"},
    {{604},
     "DeckSetting",
     "UnitCount c BattleUnits;EnableUnitID deck lPickedUp;DisableUnitID deck lLimitedOut"},
    {{607},
     "MapVariableQuantity",
     "Flag_1 f bFlag1;Flag_2 f bFlag2;MaxCount i nCount;Grade i nGrade;Valor_1 i nEnymyValor;"
     "Valor_2 i nOwnValor;EnemyUnitID i nEnemyLeaderID;MyUnitID i nOwnLeaderID;Weather i nWeatherIndex"},
    {{608, 609},
     "UnitJoiningCondition",
     "UnitInfo u unitInfo;Hide f bIsHide;Direction i nDirect;Grade i nQuality;AITarget i nAIIndex;"
     "LevelPlus i nGradeIndex;Position p vPos;TargetUnitID i nTargetUnitIndex;"
     "TargetPosition p vTargetPos;TargetPosition + UnitJoiningConditionList"},
    {{609}, "UnitJoiningCondition", "Relief f bIsRelief"},
    {{611}, "VictoryCondition", "VictoryString t WinCondition;LoseString t LoseCondition"},
    {{614}, "Goal", "Sign i nCalSignIndex;Param i nParam"},
    {{615}, "MapVariableQuantity", "Weather i nWeatherIndex"},
    {{619},
     "Trophy",
     "ExcessGold i BattleTrophy.nExcessGold;Final f BattleTrophy.bFinal;ItemID i nItemID;Level i nGrade;"
     "Level + BattleTrophy;ScenarioBlock01 f BattleTrophy.scenarioBlock01;"
     "ScenarioBlock02 f BattleTrophy.scenarioBlock02"},
    {{620},
     "UnitSpawnInfo",
     "BFIndex i nBFIndex;Position p vPos;Direction i nDirect;Hide f bHide;OptimalJob i nOptimalJob;"
     "GroupNo i nGroupNo;CashNo i nCashedNo;AITarget i aiIndex;TargetUnitID i targetIndex;"
     "TargetPosition p targetPos"},
    {{701}, "VariableCheck", "TrueVariable I lVarialble1;FalseVariable I lVarialble2"},
    {{703}, "UnitEntryArea", "UnitInfo u unitInfo;Position p vStartPos"},
    {{704}, "UnitEntryArea", "UnitInfo u unitInfo;StartPosition p vStartPos;EndPosition p vEndPos"},
    {{705}, "Property", "UnitInfo u unitInfo"},
    {{706}, "AdjoinUnits", "UnitInfo1 u unitInfo1;UnitInfo2 u unitInfo2;Neighboring f bNeighboring"},
    {{707, 808},
     "UnitAttribution",
     "UnitInfo u unitInfo;Attributiton i nAttributiton;Param i nParam;Sign i nCalSignIndex"},
    {{708, 801}, "Goal", "Goal i nGoalIndex;Param i nParam;Sign i nCalSignIndex"},
    {{709}, "AddUnit", "UnitID I unitLIst;Joining i nJoining;Sign i nCalSignIndex"},
    {{710}, "Goal", "Param i nParam;Sign i nCalSignIndex"},
    {{711}, "", "Precedence i m_nVariableTemp"},
    {{712},
     "MapUnitCount",
     "ForceType i nGroupIndex;Param i nParam;Sign i nCalSignIndex;AreaType i nTargetAreaIndex;"
     "StartPosition p vStartPos;EndPosition p vEndPos"},
    {{802}, "UnitGrade", "UnitInfo u unitInfo;Grade i nParam"},
    {{803}, "UnitJob", "UnitID i nUnitIndex;ForceType i nJobIndex"},
    {{804},
     "UseableItem",
     "ItemID i nItemIndex;ItemGrade i nItemGradeIndex;UnitID i nUnitIndex;ChangeView f bChangeView;"
     "SaveFlagID i nSaveFlagID;ItemQuantity i nItemQuantity;* one nItemQuantity"},
    {{807}, "VariableCheckBase", "VariableFlag f bEnable;VariableValue k Variable"},
    {{810}, "AdjoinUnits", "UnitID_1 id unitInfo1;UnitID_2 id unitInfo2"},
};

// Changes just the members whose child element exists. The others keep what the reference held
// before, which matters where one reference is filled repeatedly.
void ReadUnit(const Node& element, EventUnitReference& unit) {
    if (const Node id = element.child("UnitID")) unit.unitId = ReadNumber<int>(id);
    if (const Node name = element.child("NickName")) unit.nickName = name.text().get();
}

// Reads heroes who must fight or may not: each stands in one of the two lists, once.
void AddToDeck(const Node& element, EventUnitCell& cell, EventPattern& deck, std::string_view list) {
    const int id = ReadNumber<int>(element);
    const int index = IndexOf(Rows<Unit>(), id);
    // The index is stored even when the hero is then not added to a list. Adding a pattern here
    // leaves the reference `deck` valid, since a std::map doesn't move its elements.
    cell.patterns[""].Of<int>("m_nVariableTemp") = index;
    // Both lists are searched, so the first mention wins: a hero read from EnableUnitID and then
    // again from DisableUnitID stays in lPickedUp alone.
    for (const char* const each : {"lPickedUp", "lLimitedOut"})
        if (std::ranges::count(deck.Get<std::vector<EventUnitReference>>(each), id,
                               &EventUnitReference::unitId))
            return;
    // An id without a row has index -1 and is left out, so the row looked up for the name exists.
    // The row at place 0 is left out too.
    if (index > 0)
        deck.Of<std::vector<EventUnitReference>>(list).push_back({id, std::string(Rows<Unit>()[id]->name)});
}

// Stores one element in one field as the kind demands. Besides the kinds explained at the table it
// knows id, portrait, speaker, deck, map and one; an unknown kind changes nothing.
void ReadParameter(const Node& element, std::string_view kind, std::string_view field, EventUnitCell& cell,
                   EventPattern& pattern) {
    // Texts are stored as they stand here, with spaces at their ends, whereas ReadNumber and
    // ReadFlag trim.
    const std::string written = element.text().get();
    if (kind == "i") {
        pattern.Of<int>(field) = ReadNumber<int>(element);
    } else if (kind == "k" || kind == "c") {
        const int number = ReadNumber<int>(element);
        // A number out of range leaves the field untouched: for k, 999 is stored but 1000 and -1
        // are not, and a field that was never set then still reads as 0.
        if (number >= 0 && number <= (kind == "k" ? 999 : 99)) pattern.Of<int>(field) = number;
    } else if (kind == "r") {
        pattern.Of<float>(field) = ReadNumber<float>(element);
    } else if (kind == "f") {
        pattern.Of<bool>(field) = ReadFlag(element);
    } else if (kind == "t") {
        pattern.Of<std::string>(field) = written;
    } else if (kind == "p") {
        // The coordinates are read separately; one that is missing keeps its former value, or 0 if
        // the field is new.
        auto& place = pattern.Of<engine::Vec2>(field);
        if (const Node x = element.child("X")) place.x = ReadNumber<float>(x);
        if (const Node y = element.child("Y")) place.y = ReadNumber<float>(y);
    } else if (kind == "u") {
        ReadUnit(element, pattern.Of<EventUnitReference>(field));
    } else if (kind == "id") {
        pattern.Of<EventUnitReference>(field).unitId = ReadNumber<int>(element);
    } else if (kind == "I") {
        // Lists grow by one entry per element, so three UnitID elements give three ids in the
        // order of the script.
        pattern.Of<std::vector<int>>(field).push_back(ReadNumber<int>(element));
    } else if (kind == "T") {
        pattern.Of<std::vector<std::string>>(field).push_back(written);
    } else if (kind == "=true") {
        pattern.Of<bool>(field) = true;
    } else if (kind == "=0") {
        // Clears a value until a later element sets it: for 602, Hide puts nOptimalJob to 0 and
        // OptimalJob then fills it.
        pattern.Of<int>(field) = 0;
    } else if (kind.starts_with('=')) {
        // Takes the rest of the kind as a decimal, "=0.5" becoming 0.5. The tests for =true and =0
        // must come before, since this branch would store them as float, and Get returns a value
        // just for the type that was stored.
        pattern.Of<float>(field) = text::Parse<float>(kind.substr(1)).value_or(0.0f);
    } else if (kind == "+") {
        // Copies the fields without the list, so copies don't nest. The pattern keeps its fields
        // afterwards, and the next copy starts from them. For 619, ItemID 5, Level 2, ItemID 7,
        // Level 1 add {5, 2} and {7, 1} to the list of BattleTrophy.
        const EventPattern copy{pattern.fields, {}};
        cell.patterns[std::string(field)].list.push_back(copy);
    } else if (kind == "portrait") {
        // A fresh reference, so that a missing UnitID or NickName gives 0 or an empty name and
        // nothing of an earlier element. The id goes into the field, the name into the pattern
        // without a kind.
        EventUnitReference unit;
        ReadUnit(element, unit);
        pattern.Of<int>(field) = unit.unitId;
        cell.patterns[""].Of<std::string>("m_sStringTemp") = unit.nickName;
    } else if (kind == "speaker") {  // of several speakers with one name the first
        // Dialog_Base holds the speaker who was read last, while the list in the command's own
        // pattern collects the speakers with different names.
        auto& unit = cell.patterns["Dialog_Base"].Of<EventUnitReference>("unitInfo");
        ReadUnit(element, unit);
        auto& speakers = pattern.Of<std::vector<EventUnitReference>>(field);
        if (std::ranges::count(speakers, unit.nickName, &EventUnitReference::nickName) == 0)
            speakers.push_back(unit);
    } else if (kind == "deck") {
        AddToDeck(element, cell, pattern, field);
    } else if (kind == "map") {
        // The order matters: the map type is the index into this array, so type 2 stores the
        // linked id in nLinkedIndexInner.
        constexpr const char* links[] = {"nLinkedIndexOuter", "nLinkedIndexHuge", "nLinkedIndexInner",
                                         "nLinkedIndexBattle"};
        // The type must already have been read, so MapType has to precede LinkedMapID in the
        // script; without it the type counts as 0. For types outside 0 to 3 the linked id is
        // dropped.
        const int type = pattern.Get<int>(field);
        if (type >= 0 && type < std::ssize(links)) pattern.Of<int>(links[type]) = ReadNumber<int>(element);
    } else if (kind == "one") {
        // Stands last in the entry for 804 and applies to any of its elements. ItemID alone leaves
        // a quantity of 1, a later ItemQuantity of 5 replaces that, and a written 0 becomes 1.
        if (pattern.Get<int>(field) == 0) pattern.Of<int>(field) = 1;
    }
}

// Goes through the whole table without stopping at the first match, because a command may have
// more than one entry. An element that no entry names is ignored.
void ReadParameters(const Node& element, EventUnitCell& cell) {
    for (const CommandParameters& command : commands) {
        if (std::ranges::find(command.ids, cell.classCode) == command.ids.end()) continue;
        const std::string elements = command.elements;
        for (const std::string_view each : text::Split(elements, ';')) {
            const auto words = text::Split(each, ' ');
            // Names are compared exactly, including case. A table entry with too few words throws
            // from at().
            if (words.at(0) != "*" && words[0] != element.name()) continue;
            std::string_view field = words.at(2);
            std::string pattern = command.pattern;
            // "BattleTrophy.nExcessGold" goes to the field nExcessGold of the pattern
            // BattleTrophy, although the pattern of command 619 is Trophy.
            if (const std::size_t dot = field.find('.'); dot != std::string_view::npos) {
                pattern = field.substr(0, dot);
                field.remove_prefix(dot + 1);
            }
            // The pattern comes into being with the first element that belongs to it, so its
            // presence in the cell shows that such an element was read. GetNextAddUnit relies on
            // this.
            ReadParameter(element, words.at(1), field, cell, cell.patterns[pattern]);
        }
    }
}

}  // namespace

// A flag that was never set would read as false; this one has to begin as true, and a command that
// reads it can still switch it off.
EventUnitCell::EventUnitCell() { patterns[""].Of<bool>("m_bFlagTemp") = true; }

int EventUnitCell::codeIndex() const { return IndexOf(Rows<EventCommand>(), classCode); }

// The first element of a condition tells whether it is on, the second what it is; the third is the editor's
// own.
void EventUnitCell::SetImportedXmlData(const Node& command, std::int64_t unitSerial) {
    const std::vector<Node> elements(command.begin(), command.end());
    const auto isNamed = [&](std::size_t place, std::string_view name) {
        return std::string_view(elements[place].name()).find(name) != std::string_view::npos;
    };
    // Without both leading elements the cell stays as constructed, with command 201 and serial 0.
    // The size is tested first, since isNamed accesses the elements by place.
    if (elements.size() < 2 || !isNamed(0, "Enable")) return;
    enable = ReadFlag(elements[0]);
    // If the second name has no "ID" in it, the number stays 201 and no parameters are read, but
    // the flag and the serial are still taken over.
    if (isNamed(1, "ID")) {
        // Must be set before the loop, because ReadParameters chooses its table entries by
        // classCode.
        classCode = ReadNumber<int>(elements[1]);
        for (std::size_t i = 3; i < elements.size(); ++i) ReadParameters(elements[i], *this);
    }
    serial = unitSerial;
}

// ---- Steps and groups

int EventUnit::GetNextAddUnit(int offset) const {
    // With the current command at 2, an offset of 1 looks at command 3 and an offset of -1 at
    // command 1. Places before the first or behind the last command give 0.
    const int place = currentCellIndex + offset;
    if (place < 0 || place >= std::ssize(cells)) return 0;
    // Recognises the command by its pattern, not by its number: the table gives AddUnit to 501 and
    // to 709. Of several heroes the first is returned.
    const auto found = cells[static_cast<std::size_t>(place)].patterns.find("AddUnit");
    if (found == cells[static_cast<std::size_t>(place)].patterns.end()) return 0;
    const auto units = found->second.Get<std::vector<int>>("unitLIst");
    return units.empty() ? 0 : units[0];
}

// Values whose element is missing stay as they were. UnitSerial has to come before
// EventUnitCellPool, since the commands receive the serial known at that moment.
void EventUnit::SetImportedXmlData(const Node& unit) {
    for (const Node each : unit) {
        const std::string_view name = each.name();
        if (name == "ClassCode") classCode = static_cast<EventUnitTypes>(ReadNumber<int>(each));
        if (name == "ClassValue") classValue = ReadNumber<int>(each);
        if (name == "UnitSerial") serial = ReadNumber<std::int64_t>(each);
        if (name == "PreLinkedUnitSerial") preLinkedUnitSerial = ReadNumber<std::int64_t>(each);
        if (name == "NextLinkedUnitSerial") nextLinkedUnitSerial = ReadNumber<std::int64_t>(each);
        if (name != "EventUnitCellPool") continue;
        // A further pool in the same step replaces the commands of the former one instead of
        // adding to them.
        cells.clear();
        for (const Node command : each.children("Cmd"))
            cells.emplace_back().SetImportedXmlData(command, serial);
    }
}

// Asks the clock again until it shows a tick that no step of this group uses, so it may wait
// briefly. Serials are thus unique within a group, not across groups.
std::int64_t EventGroup::GetSerial() const {
    std::int64_t serial = 0;
    do serial = DateTime::UtcNow().ticks();
    while (units.contains(serial));
    return serial;
}

void EventGroup::CreateEventPool() {
    units.clear();
    startUnitSerial = GetSerial();
    // The end takes the next number without asking the clock. If the start has 1000 and the end
    // 1001, an insertion at tick 1001 is held up by GetSerial until the clock moves on.
    const std::int64_t end = startUnitSerial + 1;
    units[startUnitSerial] = {.serial = startUnitSerial, .nextLinkedUnitSerial = end};
    units[end] = {.classCode = EventUnitTypes::END, .serial = end, .preLinkedUnitSerial = startUnitSerial};
}

// The target must be a step of this group. Its reference stays valid when the new step is added,
// because std::map doesn't move its elements; the returned one stays valid until the step is
// erased.
EventUnit& EventGroup::InsertAfter(EventUnit& target, EventUnitTypes type) {
    const std::int64_t serial = GetSerial();
    EventUnit& unit = units[serial];
    unit = {.classCode = type,
            .serial = serial,
            .preLinkedUnitSerial = target.serial,
            .nextLinkedUnitSerial = target.nextLinkedUnitSerial};
    // Searches with find, since the last step has 0 as its next serial and operator[] would create
    // an empty step there.
    if (const auto next = units.find(target.nextLinkedUnitSerial); next != units.end())
        next->second.preLinkedUnitSerial = serial;
    // Comes last, as the lines above still need the old link. Inserting 9 between 1 and 2 gives 9
    // the neighbours 1 and 2, then 2 gets 9 as its predecessor and 1 gets 9 as its successor.
    target.nextLinkedUnitSerial = serial;
    return unit;
}

// Without an EventUnitPool the group keeps the steps it already has, and without an EventGroupID
// its number.
void EventGroup::SetImportedXmlData(const Node& group) {
    if (const Node id = group.child("EventGroupID")) groupID = ReadNumber<int>(id);
    const Node pool = group.child("EventUnitPool");
    if (!pool) return;
    units.clear();
    for (const Node each : pool.children("EventUnit")) {
        EventUnit unit;
        unit.SetImportedXmlData(each);
        // The first step in the script is the start, whatever its serial; the map itself is sorted
        // by serial and couldn't tell this later.
        if (units.empty()) startUnitSerial = unit.serial;
        // emplace doesn't overwrite, so a repeated serial shows as false. Steps without a
        // UnitSerial have 0, and a second one of them in a group throws as well.
        if (!units.emplace(unit.serial, std::move(unit)).second)
            throw std::invalid_argument("two steps with one serial");
    }
}

void EventGroupPool::CreateEventGroupPool() {
    groups.clear();
    AddEventGroup();
}
// Gives the group a free number and a start and end at once. The returned reference holds until
// the next group is added, because the vector may then move its elements.
EventGroup& EventGroupPool::AddEventGroup() {
    // The number of groups plus one is just a first guess: with groups 1 and 3 it is 3, which is
    // taken, so the new group gets 4.
    const int id = CreateGroupID(static_cast<int>(groups.size()) + 1);
    EventGroup& group = groups.emplace_back(id);
    group.CreateEventPool();
    return group;
}
int EventGroupPool::CreateGroupID(int candidate) const {
    while (std::ranges::count(groups, candidate, &EventGroup::groupID) > 0) ++candidate;
    return candidate;
}
// Expects the EventGroup elements as direct children of the node. Each group first gets a number
// and steps of its own, which its element then replaces as far as it has them. After an exception
// the former groups are gone.
void EventGroupPool::SetImportedXmlData(const Node& document) {
    groups.clear();
    for (const Node each : document.children("EventGroup")) AddEventGroup().SetImportedXmlData(each);
}
