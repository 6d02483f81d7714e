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

ENUM(MLogLevel, INFO = 1, WARNING = 2, ERROR = 4)
ENUM(LogCategory, Default = 2, Debug = 4, InGame = 8)

struct MLogStackData {
    std::string filePath, fullMethodName;
    int line = 0;

    // The lines around a place, numbered, with that one marked; none without the file.
    static std::optional<std::string> GetSourceCode(const std::filesystem::path& file, int line,
                                                    int extentionLine);
};

struct MLogData {
    std::string message;
    MLogLevel level = MLogLevel::INFO;
    LogCategory category = LogCategory::Default;
    std::vector<MLogStackData> stackDataList = {};  // the innermost first
    DateTime date = DateTime::Now();

    std::string ToJSONString(int index) const;
    std::string ToXMLString(int index) const;
};

// To the engine's log, in pieces that fit into a line.
void WriteToConsole(const MLogData& data);

class MLogFileWriter {
public:
    CLASS_ENUM(LogFileType, JSON, XML)

    // In the pattern of its name, "$TIME" stands for the client's start. A document that is there already is
    // continued.
    MLogFileWriter(const std::filesystem::path& folder, LogFileType type, std::string_view pattern = "$TIME");
    const std::filesystem::path& path() const { return m_path; }
    bool Write(const MLogData& data);  // false: the file can't be written

private:
    std::filesystem::path m_path;
    LogFileType m_type;
    std::fstream m_file;
    int m_index = 0;
};
