/*
 * Turns lines of the engine's log into records, and records into JSON or XML or back into log
 * lines. FromEngine cuts a message from the trace below it, and ParseTrace makes frames of that
 * trace, which both text forms then list through FramesOf. A writer puts each new record over the
 * closing text of its document and writes that text again behind it, so the document is complete
 * after a successful write. WriteToConsole marks its pieces with a prefix by which FromEngine
 * passes them over, so records don't come round again.
 */
#include "tools/log_records.h"

#include <boost/json/serialize.hpp>
#include <boost/json/string.hpp>

#include "engine/drawing/text.h"
#include "engine/log.h"
#include "tools/tool_utils.h"

namespace {

// The fixed text around the records. A separator has to end with a line break, because Write puts
// it over the one that follows the last record.
struct Document {
    std::string_view begin, end, separator;
};
// by LogFileType
constexpr Document documents[] = {{"{\"root\":[\n", "]}", ",\n"}, {"<root>\n", "</root>", "\n"}};

// The result brings its own quotation marks, so callers add none around it.
std::string Quoted(std::string_view text) { return boost::json::serialize(boost::json::string(text)); }
std::string Escaped(std::string_view text) {
    std::string escaped;
    for (const char letter : text) switch (letter) {
            case '&':
                escaped += "&amp;";
                break;
            case '<':
                escaped += "&lt;";
                break;
            case '>':
                escaped += "&gt;";
                break;
            case '"':
                escaped += "&quot;";
                break;
            // Without the cast, bytes of 128 and more would be negative where char is signed, and
            // letters outside ASCII would be dropped as control characters.
            default:
                // XML can't hold other control characters.
                if (static_cast<unsigned char>(letter) >= ' ' || letter == '\n' || letter == '\t')
                    escaped += letter;
        }
    return escaped;
}
// Each piece of a long message is a log line of its own, so each needs the prefix.
constexpr std::string_view ownPrefix = "[Tolvane] ";

std::string TimeOf(const MLogData& data) { return data.date.ToString("HH:mm:ss.ffff"); }

// Lists the frames of a record, each further in than the one that called it.
std::vector<std::string> FramesOf(const MLogData& data) {
    std::vector<std::string> frames;
    // The number of frames so far is the depth: the first gets no dash, the third gets "--".
    for (const MLogStackData& frame : data.stackDataList)
        frames.push_back(std::string(frames.size(), '-') + frame.filePath +
                         " Line:" + text::From(frame.line) + " - " + frame.fullMethodName);
    return frames;
}

}  // namespace

std::optional<std::string> MLogStackData::GetSourceCode(const std::filesystem::path& file, int line,
                                                        int extentionLine) {
    std::ifstream in(file);
    if (!in) return std::nullopt;
    std::string excerpt, each;
    for (int number = 1; number <= line + extentionLine && std::getline(in, each); ++number) {
        if (number < line - extentionLine) continue;
        const std::string shown = text::From(number) + ": " + text::AsWritten(each);
        // The colour marks go on after AsWritten, so that it treats only the source's own text.
        excerpt += number == line ? "[E6994D]" + shown + "[-]" : shown;
        if (number < line + extentionLine) excerpt += '\n';
    }
    return excerpt;
}

std::string MLogStackData::shortMethodName() const {
    // Without " (" find gives npos, and substr then returns the whole name.
    return fullMethodName.substr(0, fullMethodName.find(" ("));
}

std::vector<MLogStackData> MLogStackData::ParseTrace(std::string_view trace,
                                                     const std::filesystem::path& project) {
    std::vector<MLogStackData> frames;
    for (const std::string_view piece : text::SplitFilled(trace, '\n')) {
        constexpr std::string_view place = ") (at ";
        // In "Run (Text name) (at Scripts/Run.code:42)" at is 14, the bracket that closes the
        // arguments, the path starts at 20 and the colon is at 36. The last colon is taken, so
        // that others within the path do no harm.
        const std::size_t at = piece.find(place), colon = piece.rfind(':');
        if (at == std::string_view::npos) {
            if (piece.find(" (") != std::string_view::npos) frames.push_back({"", std::string(piece)});
            continue;
        }
        const std::size_t path = at + place.size();
        // When there is no colon, npos passes the first check and fails the second. The 2 taken
        // off the length is for the colon and the closing bracket. A place whose number can't be
        // read gives no frame.
        const auto line = colon > path && colon < piece.size()
                              ? text::Parse<int>(piece.substr(colon + 1, piece.size() - colon - 2))
                              : std::nullopt;
        if (line)
            frames.push_back(
                {project / piece.substr(path, colon - path), std::string(piece.substr(0, at + 1)), *line});
    }
    return frames;
}

std::optional<MLogData> MLogData::FromEngine(const engine::LogLine& line) {
    if (line.message.starts_with(ownPrefix)) return std::nullopt;
    // The line has a system clock time and the record a DateTime, so the age carries it over: a
    // line logged 2.5 seconds ago gets the present time less 2.5 seconds.
    const std::chrono::duration<double> age = std::chrono::system_clock::now() - line.time;
    // A message of one line ends at its size, which leaves an empty trace to parse.
    const std::size_t end = std::min(line.message.find('\n'), line.message.size());
    MLogData data{.message = line.message,
                  .level = line.level == engine::LogLevel::error     ? MLogLevel::ERROR
                           : line.level == engine::LogLevel::warning ? MLogLevel::WARNING
                                                                     : MLogLevel::INFO,
                  .stackDataList = MLogStackData::ParseTrace(std::string_view(line.message).substr(end),
                                                             std::filesystem::current_path()),
                  .date = DateTime::Now() - TimeSpan::FromSeconds(age.count())};
    // The message is cut to its first line only if frames were found below it; other messages of
    // several lines stay whole.
    if (!data.stackDataList.empty()) data.message.resize(end);
    if (data.stackDataList.empty() && line.place.line() > 0)
        data.stackDataList.push_back(
            {line.place.file_name(), line.place.function_name(), static_cast<int>(line.place.line())});
    return data;
}

std::string MLogData::ToJSONString(int index) const {
    std::string stack;
    for (const std::string& frame : FramesOf(*this)) stack += frame + '\n';
    // Only message and stack can hold characters that JSON must escape, so the other values are
    // put between quotation marks directly.
    return "{ \"index\":\"" + text::From(index) + "\", \"level\":\"" + EnumName(level) + "\", \"time\":\"" +
           TimeOf(*this) + "\", \"category\":\"" + EnumName(category) + "\", \"message\":" + Quoted(message) +
           ", \"stack\":" + Quoted(stack) + " }";
}
std::string MLogData::ToXMLString(int index) const {
    std::string element = "<log index=\"" + text::From(index) + "\" level=\"" + EnumName(level) +
                          "\" time=\"" + TimeOf(*this) + "\" category=\"" + EnumName(category) + "\">" +
                          Escaped(message);
    for (const std::string& frame : FramesOf(*this)) element += "\t<stack>" + Escaped(frame) + "</stack>\n";
    return element + "</log>";
}

void WriteToConsole(const MLogData& data) {
    constexpr int longest = 1000;
    const engine::LogLevel level = data.level == MLogLevel::ERROR     ? engine::LogLevel::error
                                   : data.level == MLogLevel::WARNING ? engine::LogLevel::warning
                                                                      : engine::LogLevel::info;
    const int length = text::Length(data.message);
    if (length > longest) engine::LogInfo("Log length is too long.");
    // A message of 2300 goes out as pieces of 1000, 1000 and 300, all with the record's level. An
    // empty message logs nothing.
    for (int start = 0; start < length; start += longest)
        engine::Log(level, std::string(ownPrefix) +
                               text::Substring(data.message, start, std::min(longest, length - start)));
}

MLogFileWriter::MLogFileWriter(const std::filesystem::path& folder, LogFileType type,
                               std::string_view pattern)
    : m_type(type) {
    // Set when the first writer is made and shared by later ones, so that a writer with the same
    // folder, type and pattern continues the same document.
    static const std::string start = DateTime::Now().ToString("yyyy_MM_dd HH_mm_ss");
    const std::string name =
        text::Replace(text::Replace(pattern, "$PROJECT_NAME", MUtils::GetProjectName()), "$TIME", start);
    m_path = folder / (name + "." + text::ToLower(EnumName(type)));
    std::ofstream(m_path, std::ios::app);  // makes the file when it is missing
    // Opening for both reading and writing keeps the content but fails on a missing file, hence
    // the line above. Binary mode keeps line breaks at one byte, which the offsets in Write count
    // on, and starting at the end lets tellp tell the size.
    m_file.open(m_path, std::ios::in | std::ios::out | std::ios::binary | std::ios::ate);
    const Document& document = documents[ToInt(type)];
    if (m_file && m_file.tellp() == 0) m_file << document.begin << document.end << std::flush;
}

bool MLogFileWriter::Write(const MLogData& data) {
    const Document& document = documents[ToInt(m_type)];
    const auto endLength = static_cast<std::streamoff>(document.end.size());
    m_file.seekp(0, std::ios::end);
    // The size is asked rather than m_index, which starts at 0 for each writer even when the
    // document already has records. An empty JSON document has 10 + 2 bytes; its first record goes
    // 2 bytes before the end, later ones 3.
    const bool isFirst = m_file.tellp() == static_cast<std::streamoff>(document.begin.size()) + endLength;
    // The new record overwrites the document's end, and the line break that the separator has, too.
    m_file.seekp(isFirst ? -endLength : -endLength - 1, std::ios::end);
    if (!isFirst) m_file << document.separator;
    ++m_index;
    m_file << (m_type == LogFileType::JSON ? data.ToJSONString(m_index) : data.ToXMLString(m_index)) << '\n'
           << document.end << std::flush;
    // The stream's error state isn't cleared anywhere, so after one failure later calls return
    // false too.
    return m_file.good();
}
