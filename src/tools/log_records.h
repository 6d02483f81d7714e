// A log that other programs can read: records with their time, level and place in the sources, written one by
// one into a JSON or XML document that is whole at any time.
#pragma once

#include <filesystem>
#include <fstream>
#include <optional>
#include <string>
#include <vector>

#include "core/date_time.h"
#include "core/enum.h"
#include "engine/recent_log.h"

ENUM(MLogLevel, INFO = 1, WARNING = 2, ERROR = 4)
ENUM(LogCategory, Default = 2, Debug = 4, InGame = 8)

// Sums of levels, each of which is a bit.
namespace MLogLevelExtention {
constexpr int getAllLevelCode() {
    return ToInt(MLogLevel::INFO) | ToInt(MLogLevel::WARNING) | ToInt(MLogLevel::ERROR);
}
constexpr bool Contains(MLogLevel level, int levelSum) { return (levelSum & ToInt(level)) == ToInt(level); }
}  // namespace MLogLevelExtention

struct MLogStackData {
    std::string filePath, fullMethodName;
    int line = 0;

    std::string shortMethodName() const;  // the name without its arguments
    // Reads the frames of a trace, one a line: "Run (Text name) (at Scripts/Run.code:42)", with a path from
    // the project's folder, or a method alone. Other lines are passed over.
    static std::vector<MLogStackData> ParseTrace(std::string_view trace,
                                                 const std::filesystem::path& project);

    // The lines around a place in a source for a label, numbered, with that line marked; none without the
    // file.
    static std::optional<std::string> GetSourceCode(const std::filesystem::path& file, int line,
                                                    int extentionLine);
};

struct MLogData {
    std::string message;
    MLogLevel level = MLogLevel::INFO;
    LogCategory category = LogCategory::Default;
    std::vector<MLogStackData> stackDataList = {};  // frames, the innermost first
    DateTime date = DateTime::Now();

    // Makes a record of a line of the client's log, whose message may end with a trace. None for lines that
    // these tools have logged themselves.
    static std::optional<MLogData> FromEngine(const engine::LogLine& line);

    std::string ToJSONString(int index) const;
    std::string ToXMLString(int index) const;
};

// Writes a record to the engine's log, in pieces that fit into a line.
void WriteToConsole(const MLogData& data);

class MLogFileWriter {
public:
    CLASS_ENUM(LogFileType, JSON, XML)

    // In the pattern of its name, "$TIME" stands for the client's start, "$PROJECT_NAME" for its folder. A
    // document that is there already is continued.
    MLogFileWriter(const std::filesystem::path& folder, LogFileType type, std::string_view pattern = "$TIME");
    const std::filesystem::path& path() const { return m_path; }
    bool Write(const MLogData& data);  // false: the file can't be written

private:
    std::filesystem::path m_path;
    LogFileType m_type;
    std::fstream m_file;
    int m_index = 0;
};
