// Rows of comma-separated text, as spreadsheets write them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class CsvReader {
public:
    explicit CsvReader(std::string_view text);

    // The next row that is not empty; false at the end. A quoted cell may hold commas, quotes ("" or \") and
    // line breaks; elsewhere \n, \r and \v stand for theirs.
    bool Read(std::vector<std::string>& cells);

private:
    bool TakeLine(std::string& line, bool isContinued);

    std::string_view m_rest;
};
