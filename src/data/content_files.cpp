/*
 * Reads the raw content files and compares them with the loaded tables, adding one line of text to
 * a list for each mistake. The table and text checks read their files row by row, while the checks
 * of templates and scripts get their elements from ForEachElement, a plain search for angle
 * brackets. Paths found that way go to Has, which also looks up single pictures in sheets and
 * remembers each sheet it has read. The tables must be loaded before the checks run, because ids
 * are looked up in them. Apart from those sheets the checks share no state, so their order is
 * free.
 */
#include "data/content_files.h"

#include <set>

#include "core/texts/csv.h"
#include "core/texts/format.h"
#include "data/permanent_data.h"
#include "data/tables/ai.h"
#include "data/tables/jobs.h"
#include "data/tables/story.h"
#include "engine/drawing/text.h"
#include "script/script_gifts.h"

namespace {

// Elements of event scripts that name a row of a table.
constexpr struct {
    // The table must be the exact name of a loaded table: CheckScripts uses the place it finds
    // without asking whether there is one.
    const char *element, *table;
} rowNames[] = {{"AIType", "AIs"},          {"DisableUnitID", "Units"},     {"EnableUnitID", "Units"},
                {"EnemyUnitID", "Units"},   {"MapObjectIds", "MapObjects"}, {"MyUnitID", "Units"},
                {"ObjectID", "MapObjects"}, {"SaveFlagID", "SaveFlags"},    {"SpActionID", "Passives"},
                {"UnitID", "Units"}};

// Elements of event scripts that name a file.
constexpr struct {
    // The text of the element replaces {0}, so a MovieName of "Intro" leads to "Movies/Intro". A
    // Texture already holds its whole path.
    const char *element, *path;
} fileNames[] = {{"MovieName", "Movies/{0}"}, {"MusicFileName", "Sound/BGM/{0}"}, {"Texture", "{0}"}};

// Begins the texts that some languages write without the word "달성" behind their numbers.
constexpr std::string_view savesWords = "{0} {1:0.#}% / ";

// The places for values in a text: "02" for "{0} x{2:#,##0}".
std::string PlacesIn(std::string_view text) {
    // A set sorts the digits and drops repeats, so a translation may change the order of its
    // values or repeat one: "{1} {0} {1}" and "{0} {1}" both give "01".
    std::set<char> places;
    for (std::size_t i = 1; i < text.size(); ++i)
        if (text[i - 1] == '{' && text[i] >= '0' && text[i] <= '9') places.insert(text[i]);
    return {places.begin(), places.end()};
}

// Gives a view into the element, valid as long as the text behind it, or an empty one if the
// attribute is absent or has no value.
std::string_view Attribute(std::string_view element, std::string_view name) {
    // The blank in front keeps "atlas" from matching the end of a longer attribute name.
    const auto at = element.find(Format(" {0}=\"", name));
    if (at == std::string_view::npos) return {};
    // The 3 stands for the blank, the equals sign and the opening quote around the name.
    element.remove_prefix(at + name.size() + 3);
    return element.substr(0, element.find('"'));
}

}  // namespace

bool ContentFiles::Has(std::string_view path) {
    const auto colon = path.find(':');
    if (colon == std::string_view::npos)
        return m_files.Has(path, {"", ".png", ".jpg", ".xml", ".ogg", ".wav", ".clips", ".atlas"});
    // The part before the colon is the sheet, the part behind it the picture.
    const std::string atlas(path.substr(0, colon));
    const auto [known, isNew] = m_atlases.try_emplace(atlas);
    // Each sheet is read once. A missing one is remembered as a lone line break, so every picture
    // in it counts as missing. The break in front lets the first line be found like the others.
    if (isNew) known->second = "\n" + m_files.Read(atlas + ".atlas").value_or("");
    // The line break and the blank enclose the name, so "white" finds a line that begins with
    // "white " but not one with "white2 ".
    return known->second.find(Format("\n{0} ", path.substr(colon + 1))) != std::string::npos;
}

template <class Check>
void ContentFiles::ForEachElement(std::string_view folder, Check check) {
    for (const auto& [name, file] : m_files.List(folder)) {
        const std::string path = Format("{0}/{1}", folder, name);
        if (!name.ends_with(".xml")) continue;
        const std::string text = m_files.Read(path).value_or("");
        // Works on one file: "<UnitID>12</UnitID>" hands over "UnitID" with "12", then "/UnitID"
        // with what follows it. Closing tags therefore reach the check too.
        for (std::size_t begin = 0; (begin = text.find('<', begin)) != std::string::npos;) {
            const std::string_view rest = std::string_view(text).substr(begin + 1);
            // A comment is skipped up to its own end mark, so that elements inside it aren't
            // checked.
            const bool isComment = rest.starts_with("!--");
            // Without an end mark the element reaches to the end of the text, and the search then
            // stops.
            const auto size = std::min(rest.find(isComment ? "-->" : ">"), rest.size());
            begin += size + 1;
            if (isComment) continue;
            // begin stands on the closing bracket here. The limit matters for an element that is
            // never closed, as substr throws for a start beyond the end.
            const std::string_view behind = std::string_view(text).substr(std::min(begin + 1, text.size()));
            check(path, rest.substr(0, size), behind.substr(0, behind.find('<')));
        }
    }
}

std::vector<std::string> ContentFiles::CheckTables() {
    std::vector<std::string> problems;
    for (const TableBase* const table : Tables().tables()) {
        const std::string asset = m_files.Read(Format("PermanentData/{0}.asset", table->name())).value_or("");
        const auto lines = text::SplitFilled(asset, '\n');
        // A table whose file is missing or empty is no mistake here.
        if (lines.empty()) continue;
        std::vector<std::size_t> keys;  // the place of the id, or of both keys of a matrix
        const auto header = text::Split(lines[0], '\t');
        for (std::size_t i = 0; i < header.size(); ++i) {
            // A heading may carry more behind a colon; only the part before it is the column's
            // name.
            const std::string_view name = header[i].substr(0, header[i].find(':'));
            if (std::ranges::find(table->rowType().columns, name, &RowType::Column::name) ==
                table->rowType().columns.end())
                problems.push_back(Format("{0}: has no column {1}", table->name(), name));
            if (name == "id" || name == "left" || name == "right") keys.push_back(i);
        }
        std::set<std::string> known;
        for (const std::string_view line : std::span(lines).subspan(1)) {
            const auto cells = text::Split(line, '\t');
            // The blank before each part keeps pairs of keys apart: 1 and 12 give " 1 12", 11 and
            // 2 give " 11 2". A cell that a short row lacks counts as empty.
            std::string key;
            for (const std::size_t place : keys)
                key += " " + std::string(place < cells.size() ? cells[place] : "");
            if (!known.insert(key).second)
                problems.push_back(Format("{0}{1}: stands there twice", table->name(), key));
        }
    }
    return problems;
}

std::vector<std::string> ContentFiles::CheckTexts() {
    std::vector<std::string> problems;
    const auto check = [&](const std::string& file) {
        const std::string table = m_files.Read(file).value_or("");
        CsvReader reader(table);
        std::vector<std::string> header, cells;
        reader.Read(header);
        // Without a Korean column this is the number of headings, which the test of isOwn below
        // turns down.
        const auto korean = static_cast<std::size_t>(std::ranges::find(header, "Korean") - header.begin());
        while (reader.Read(cells)) {
            if (cells.size() != header.size()) {
                problems.push_back(Format("{0}: {1} has {2} cells, the heading has {3}", file, cells[0],
                                          cells.size(), header.size()));
                // A row of another length must not go on: its cells would stand under the wrong
                // headings, and header[i] could reach past the end.
                continue;
            }
            const bool isOwn = korean < cells.size() && !cells[korean].empty();
            // The Korean text sets which values the others must have. Where it is empty, the first
            // cell takes its place.
            const std::string places = PlacesIn(cells[isOwn ? korean : 0]);
            // An empty cell is a text not yet translated and passes.
            for (std::size_t i = 1; i < cells.size(); ++i)
                if (!cells[i].empty() && PlacesIn(cells[i]) != places && !cells[0].starts_with(savesWords))
                    problems.push_back(Format("{0}: {1} has other values in {2}", file, cells[0], header[i]));
        }
    };
    check("Localization.csv");
    for (const auto& [name, file] : m_files.List("Events/Localization"))
        if (name.ends_with(".csv")) check("Events/Localization/" + name);
    return problems;
}

std::vector<std::string> ContentFiles::CheckTemplates() {
    std::vector<std::string> problems;
    const auto check = [&](const std::string& file, std::string_view element, std::string_view) {
        const auto require = [&](std::string_view path) {
            if (!Has(path)) problems.push_back(Format("{0}: names {1}, which is missing", file, path));
        };
        // Only both attributes together name a picture in a sheet; they are joined with a colon,
        // as Has expects.
        const std::string_view atlas = Attribute(element, "atlas"), sprite = Attribute(element, "sprite");
        if (!atlas.empty() && !sprite.empty()) require(Format("{0}:{1}", atlas, sprite));
        // "Prefabs/One|Prefabs/Two", "Chat=Prefabs/Chat"
        for (const std::string_view quoted : text::Split(element, '"'))
            for (std::string_view path : text::Split(quoted, '|')) {
                // Without an equals sign rfind gives npos, and adding 1 makes that 0, so the path
                // stays whole. "Chat=Prefabs/Chat" loses its first 5 characters.
                path.remove_prefix(path.rfind('=') + 1);
                // Splitting at quotes also yields attribute names and ordinary values. Only pieces
                // that begin with one of these folders are taken for paths.
                for (const char* const root : {"Movies/", "Prefabs/", "Sound/", "TextureAtlas/"})
                    if (path.starts_with(root)) require(path);
            }
    };
    for (const char* const folder : {"Prefabs", "Scenes"}) ForEachElement(folder, check);
    return problems;
}

// Checks both ways: each row must name a class that exists, and each class whose first job has a
// target area must have a row.
std::vector<std::string> ContentFiles::CheckStrikes() {
    std::vector<std::string> problems;
    constexpr std::string_view file = "CommonTrigger/CommonTriggers.asset", begin = "strikes job ";
    std::set<int> known;
    const std::string rows = m_files.Read(file).value_or("");
    for (std::string_view row : text::Split(rows, '\n')) {
        if (!row.starts_with(begin)) continue;
        row.remove_prefix(begin.size());
        // Reads the number up to the next blank; one that can't be read becomes 0 and is looked up
        // like any other.
        const int jobType = text::Parse<int>(row.substr(0, row.find(' '))).value_or(0);
        known.insert(jobType);
        if (!Rows<JobType>().Contains(jobType))
            problems.push_back(Format("{0}: names {1}, which is not in JobTypes", file, jobType));
    }
    for (const JobType& jobType : Rows<JobType>()) {
        // The first job stands for the whole class. A class without jobs, or whose first job has
        // no row, is passed over.
        const Job* const job = jobType.job.empty() ? nullptr : Rows<Job>()[jobType.job[0]];
        if (job && job->targetArea != 0 && !known.contains(jobType.id))
            problems.push_back(Format("{0}: tells no strikes of {1}", file, jobType.id));
    }
    return problems;
}

std::vector<std::string> ContentFiles::CheckScripts() {
    std::vector<std::string> problems;
    const auto tables = Tables().tables();
    ForEachElement("Events", [&](const std::string& file, std::string_view element, std::string_view value) {
        const auto isIt = [element](const auto& each) {
            // Both names go through Key, so spellings that share a key count as the same element.
            return engine::Resources::Key(each.element) == engine::Resources::Key(element);
        };
        if (const auto row = std::ranges::find_if(rowNames, isIt); row != std::end(rowNames)) {
            // Text that isn't a number becomes 0, and ids of 0 or less are not looked up.
            int id = text::Parse<int>(value).value_or(0);
            // AI ids are converted before the lookup, but the message shows the value as the
            // script has it.
            if (std::string_view(row->table) == "AIs") id = nAI::CorrectId(id);
            const auto table = std::ranges::find(tables, row->table, &TableBase::name);
            if (id > 0 && !(*table)->Contains(id))
                problems.push_back(
                    Format("{0}: {1} names {2}, which is not in {3}", file, element, value, row->table));
        }
        if (const auto name = std::ranges::find_if(fileNames, isIt); name != std::end(fileNames))
            if (const std::string path = Format(name->path, value); !value.empty() && !Has(path))
                problems.push_back(Format("{0}: names {1}, which is missing", file, path));
    });
    // A story can be begun again, so the server only gives what a flag remembers.
    for (const Scenario& scenario : Rows<Scenario>()) {
        // Only scripts that a Scenario row names are searched for gifts, while the walk above
        // takes every .xml file it finds under Events.
        const std::string file = Format("Events/{0}.xml", scenario.eventScript);
        for (const ScriptGift& gift : GiftsOf(m_files.Read(file).value_or("")))
            if (gift.saveFlagID <= 0)
                problems.push_back(
                    Format("{0}: ItemGet gives {1} without a SaveFlagID", file, gift.rewardId));
    }
    return problems;
}
