// Feasts, their shops and the training of the month have a row for each month in the tables, and some have
// rows for what that brings. When these months run out, the server goes on with the last twelve.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

// The tables that end before the year does, with the months that lack, by the path of their file.
std::map<std::string, std::string> AddLaterMonths(
    const std::function<std::optional<std::string>(const std::string& path)>& read, int lastYear);
