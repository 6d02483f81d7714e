// Game data for tests: the sample content, with tables of the test's own in place of some of it.
//
//     const SampleData data = {{"Skills", "id:int\tmp:int\n1\t5"}};
#pragma once

#include "data/permanent_data.h"
#include "engine/files/resources.h"

class SampleData {
public:
    using Tables = std::map<std::string, std::string>;  // text by table name

    SampleData(std::initializer_list<Tables::value_type> tables = {}) { Load(tables); }
    explicit SampleData(const Tables& tables) { Load(tables); }
    ~SampleData() { Load({}); }
    SampleData(const SampleData&) = delete;

private:
    static void Load(const Tables& tables) {
        static const engine::Resources sample({SOURCE_FOLDER "/sample"});
        PermanentData::instance().Reload([&](const std::string& path) {
            const auto own = tables.find(std::filesystem::path(path).stem());
            return own != tables.end() ? own->second : sample.Read(path);
        });
    }
};
