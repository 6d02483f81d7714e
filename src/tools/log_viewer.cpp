/*
 * Shows the engine's log as a list that can be filtered by level, and runs what is typed as a
 * search or an order. OnUpdate turns new lines into records, ShowRecords gives the chosen ones to
 * the grid, and a click on a row comes back to the viewer through Select. Records, answers and
 * search results share one label, Detail/Text, so each replaces the one before. Saving reads the
 * engine's log anew and keeps its own position, apart from the list and its filter.
 */
#include "tools/log_viewer.h"

#include "battle/units/troop_man.h"
#include "core/optimize_option.h"
#include "core/scene_util.h"
#include "data/editor_lists.h"
#include "data/tables/towns.h"
#include "engine/application.h"
#include "engine/device/device.h"
#include "engine/drawing/text.h"
#include "engine/recent_log.h"
#include "engine/widgets/text_input.h"
#include "engine/widgets/toggle.h"
#include "tools/cheats.h"
#include "tools/colors.h"
#include "tools/log_spreadsheet.h"
#include "tools/map_editor.h"
#include "tools/map_orders.h"
#include "tools/object_commands.h"
#include "tools/search_helper.h"
#include "tools/tool_utils.h"
#include "tools/touch_pointer.h"
#include "ui/widget_util.h"

COMPONENT(LogViewer)
COMPONENT(LogViewerRow)

void LogViewer::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnLevel", &LogViewer::OnLevel);
    type.Operation("OnPointer", &LogViewer::OnPointer);
    type.Operation("Save", &LogViewer::Save);
    type.Operation("Find", &LogViewer::Find);
    type.Operation("Run", &LogViewer::Run);
    type.Operation("KillAllEnemies", &LogViewer::KillAllEnemies);
}

// ---- The log's lines

void LogViewer::OnUpdate() {
    const std::vector<engine::LogLine> lines = engine::RecentLog(m_lastLine);
    // Without this the list would be built anew on each update.
    if (lines.empty()) return;
    // Moves past lines that give no record, too, so that they aren't read again.
    m_lastLine = lines.back().number;
    for (const engine::LogLine& line : lines)
        if (auto record = MLogData::FromEngine(line))
            m_records.push_back(std::make_shared<MLogData>(std::move(*record)));
    ShowRecords();
}

// m_records keeps hidden records as well, so switching a level on again brings its old lines back.
// The copies are shared pointers, not whole records.
void LogViewer::ShowRecords() {
    std::vector<Record> shown;
    std::ranges::copy_if(m_records, std::back_inserter(shown), [this](const Record& record) {
        return MLogLevelExtention::Contains(record->level, m_levels);
    });
    std::ranges::reverse(shown);  // the latest first
    if (auto* const list = object().GetInChildren<UIReuseGrid>(true)) list->ChangeItem(std::move(shown));
}

void LogViewer::OnLevel() {
    const engine::Toggle* const changed = engine::Toggle::current();
    // The toggle's object must bear the name of a level, such as "WARNING"; with another name
    // nothing changes.
    const auto level = changed ? ParseEnum<MLogLevel>(changed->object().name()) : std::nullopt;
    if (!level) return;
    // Levels are bits: all three make 7, and switching WARNING (2) off leaves 5, which is INFO and
    // ERROR.
    m_levels = changed->value() ? m_levels | ToInt(*level) : m_levels & ~ToInt(*level);
    ShowRecords();
}

// Builds two texts side by side: a plain one for the clipboard and one for the label, with colour
// marks and escaped by AsWritten.
void LogViewer::Select(const MLogData& record) {
    std::string copied = record.message, shown = text::AsWritten(record.message), indent;
    for (const MLogStackData& frame : record.stackDataList) {
        const std::string lines = "\n" + indent + frame.fullMethodName + "\n" + indent + frame.filePath +
                                  ":" + text::From(frame.line);
        copied += lines;
        // The indent is empty only for the first frame, so just the innermost one is coloured.
        shown += indent.empty() ? "[4DB34D]" + text::AsWritten(lines) + "[-]" : text::AsWritten(lines);
        indent += "  ";
    }
    if (!record.stackDataList.empty()) {
        constexpr int linesAround = 3;
        const MLogStackData& first = record.stackDataList.front();
        // The excerpt already went through AsWritten and has marks of its own, so it is added as
        // it is. It is left out when the file can't be opened here, and it isn't copied.
        if (const auto source = MLogStackData::GetSourceCode(first.filePath, first.line, linesAround))
            shown += "\n" + *source;
    }
    Util::SetUILabel(object().Find("Detail/Text"), {"{0}", shown});
    constexpr float near = 10, soon = 0.4f;
    // Each click shows the record, and the second of a double click also copies it.
    if (MUtils::CheckGUIDoubleClick(engine::Application::instance().input().pointer(), near, soon))
        engine::SetClipboard(copied);
}

// Writes the lines since the last save into this run's document, and sends them to the script that collects
// logs, where there is one.
void LogViewer::Save() {
    // Static, so that a viewer made later goes on where the last save ended instead of writing the
    // same lines twice.
    static std::int64_t savedLine = 0;
    static std::optional<MLogFileWriter> writer;  // kept, so that records are numbered through the whole run
    const std::filesystem::path& folder = engine::Application::instance().dataFolder();
    // A change of the data folder makes a new writer there; otherwise the one from the last save
    // goes on.
    if (!writer || writer->path().parent_path() != folder)
        writer.emplace(folder, MLogFileWriter::LogFileType::JSON);
    MLogFileWriter& file = *writer;
    std::int64_t last = savedLine;
    for (const engine::LogLine& line : engine::RecentLog(savedLine)) {
        last = line.number;
        const auto record = MLogData::FromEngine(line);
        if (!record) continue;
        // Returns before savedLine moves on, so the next save starts again from the same line.
        if (!file.Write(*record)) return Tell("Not written: " + file.path().string());
        MLogSpreadsheetWriter::instance().Write(*record);
    }
    savedLine = last;
    Tell(file.path().string());
}

// ---- Orders

std::string LogViewer::Typed() const {
    // A window without an input counts as nothing typed.
    const auto* const input = object().GetInChildren<engine::TextInput>();
    return input ? input->value() : "";
}
void LogViewer::Tell(const std::string& answer) const {
    Util::SetUILabel(object().Find("Detail/Text"), {"{0}", text::AsWritten(answer)});
}

void LogViewer::Find() {
    using namespace SearchHelper;
    // These searches are alike in taking a name and giving an id, where 0 means that nothing was
    // found.
    constexpr std::pair<const char*, int (*)(std::string_view)> kinds[] = {
        {"Unit", GetMyUnitIdByUnitName},
        {"UnitTreeNode", GetUnitTreeNodeByUnitName},
        {"Town", GetTownIdByTownName},
        {"State", GetStateIdByStateName},
        {"Scenario", GetScenarioId},
        {"Storybook", GetStorybookId},
        {"Item", GetItemIdByName},
        {"BattleField", GetBattleFiledByName},
        {"RelationList", GetRelationIdByName},
        {"ArenaTheme", GetArenaThemeIdByName},
        {"ArenaGetBonus", GetArenaGetBonusIdByName}};
    // Most searches get the name without spaces, so that spacing makes no difference in what is
    // typed.
    const std::string name = text::Replace(Typed(), " ", "");
    std::string found;
    for (const auto& [kind, find] : kinds)
        if (const int id = find(name)) found += std::string(kind) + " " + text::From(id) + "\n";
    // Instances are looked up within one state at a time, so all states are gone through.
    for (const State& state : Rows<State>())
        if (const int id = GetInstanceIdByName(state.id, name)) found += "Instance " + text::From(id) + "\n";
    for (const int id : GetUnitTreeNodesByName(name)) found += "UnitTreeNode " + text::From(id) + "\n";
    // Gets the text with its spaces, because MapNames compares with names like "Name : 12". An
    // empty text would match every map, hence the check.
    for (const std::string& map : MapEditor::MapNames(Typed()))
        if (!name.empty()) found += "BattleMap " + map + "\n";
    // Units can be searched only while a TroopMan exists.
    if (TroopMan::hasInstance())
        for (const UnitData* const unit : GetUnitDatasByName(Zorvik::UnitGroup::ALL, name, true))
            found += "UnitData " + unit->gridPos().ToString() + "\n";
    const auto findEntries = [&](auto list, const char* kind) {
        // The list is a copy of the lambda's own, as it has to be loaded before its entries can be
        // read.
        list.Load();
        for (const EditorList::Entry& entry : list.entries())
            if (!name.empty() && text::Replace(entry.text, " ", "").find(name) != std::string::npos)
                found += std::string(kind) + " " + entry.text + "\n";
    };
    findEntries(MapObjectsForEditor(), "MapObject");
    findEntries(PassiveForEditor(), "Passive");
    findEntries(PassiveListForEditor(), "PassiveList");
    for (const std::string& type : MUtils::GetTypesByName(name)) found += type + "\n";
    Tell(found.empty() ? "Not Found" : found);
}

void LogViewer::Run() {
    // The order of trying matters: an empty answer means that it was no map order, then the cheats
    // are tried, and only what they refuse goes to the objects. Text that several of them know is
    // run by the first.
    ObjectAnswer answer{RunMapOrder(Typed())};
    if (answer.text.empty())
        answer = ZorvikCheatTool::Run(Typed()) ? ObjectAnswer{"Done"} : RunObjectCommand(Typed());
    Tell(answer.text);
    // The colour picker is shown just while the answer holds a colour, and any other answer hides
    // it again.
    Util::SetObjectVisible(object().Find("Detail/Color"),
                           std::holds_alternative<engine::Color>(answer.value));
}
// Sets the field that has been asked for, whose order stays to be typed on.
void LogViewer::OnColor(engine::Color color) {
    // What follows "=" is replaced, so picking several colours in a row doesn't pile them up.
    // Without "=" the whole text is taken as the field.
    const std::string typed = Typed(),
                      order = typed.substr(0, typed.find('=')) + "=" + MUtilColor::ToHex(color);
    if (auto* const input = object().GetInChildren<engine::TextInput>()) input->SetValue(order);
    Tell(RunObjectCommand(order).text);
}

void LogViewer::ShowPanelImpl() {
    // The toggle takes its value from the pointer itself, so that both agree when the window
    // opens.
    if (auto* const toggle = Util::GetSpecificComponent<engine::Toggle>(&object(), "Pointer"))
        toggle->SetValue(MTouchPointer::isOn());
    if (auto* const picker = object().GetInChildren<MColorPicker>(true))
        picker->ChangeColorAction.Add({this, &LogViewer::OnColor});
    // The label starts with the state of the optimization switches, until the first answer takes
    // its place.
    std::string switches;
    for (const auto& [name, isOn] : Wendrake::OptimizeOption::switches())
        switches += std::string(name) + (isOn ? " ON\n" : " OFF\n");
    Tell(switches);
}
void LogViewer::OnPointer() { MTouchPointer::Show(engine::Toggle::current()->value()); }

void LogViewer::KillAllEnemies() {
    // Does nothing while there is no TroopMan.
    if (TroopMan::hasInstance()) ZorvikCheatTool::KillAllEnemies();
}

// ---- A row

void LogViewerRow::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &LogViewerRow::OnClick);
}

void LogViewerRow::UpdateData(const LogViewer::Record& record) {
    constexpr engine::Color info{1, 1, 1}, warning{1, 1, 0.3f}, error{1, 0.3f, 0.3f};
    // Sharing the record keeps it alive for OnClick, whatever becomes of the viewer's list.
    m_record = record;
    Util::SetUILabel(object().Find("Time"), {"{0}", record->date.ToString("mm:ss\nffff")});
    // Each level sets a colour, the plain one too, so a row that showed an error before doesn't
    // stay red.
    Util::SetUILabel(object().Find("Message"),
                     record->level == MLogLevel::ERROR     ? error
                     : record->level == MLogLevel::WARNING ? warning
                                                           : info,
                     {"{0}", text::AsWritten(record->message)});
}

void LogViewerRow::OnClick() {
    // UpdateData must have given the row a record before this is called.
    if (auto* const viewer = object().GetInParents<LogViewer>()) viewer->Select(*m_record);
}
