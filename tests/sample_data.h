// Game data for tests: the sample content, with tables of the test's own in place of some of it.
//
//     const SampleData data = {{"Skills", "id:int\tmp:int\n1\t5"}};
#pragma once

#include <map>
#include <string>

#include "data/table.h"

class SampleData {
public:
    using Tables = std::map<std::string, std::string>;  // text by table name

    SampleData(std::initializer_list<Tables::value_type> tables = {}) { Load(tables); }
    explicit SampleData(const Tables& tables) { Load(tables); }
    ~SampleData() { Load({}); }
    SampleData(const SampleData&) = delete;

private:
    static void Load(const Tables& tables);
};
