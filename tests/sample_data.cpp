/*
 * Reloads the game's data, taking a table from the test's texts if its name is the file's stem,
 * otherwise from the sample.
 */
#include "sample_data.h"

#include "data/permanent_data.h"
#include "engine/files/resources.h"

void SampleData::Load(const Tables& tables) {
    static const engine::Resources sample({SOURCE_FOLDER "/sample"});
    PermanentData::instance().Reload([&](const std::string& path) {
        const auto own = tables.find(std::filesystem::path(path).stem());
        return own != tables.end() ? own->second : sample.Read(path);
    });
}
