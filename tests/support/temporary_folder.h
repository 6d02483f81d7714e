// A folder that goes with the test.
#pragma once

#include <stdlib.h>

#include <filesystem>

// Makes a folder with a unique name and removes it with all its contents at the end; a copy would
// remove it twice.
class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "client-test-XXXXXX").string();
        // mkdtemp replaces the six X in the string itself, so name holds the real path afterwards.
        if (!::mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
        m_path = name;
    }
    ~TemporaryFolder() {
        // Taking an error code keeps remove_all from throwing in a destructor.
        std::error_code ignored;
        std::filesystem::remove_all(m_path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& path() const { return m_path; }
    std::filesystem::path operator/(std::string_view name) const { return m_path / name; }

private:
    std::filesystem::path m_path;
};
