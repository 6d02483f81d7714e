// A content folder of a test's own, with small files in it. A picture's file ends in ".png", whatever its
// text.
#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <initializer_list>
#include <string>
#include <vector>

#include "engine/texture.h"

class ContentFolder {
public:
    struct File {
        std::string path;
        std::string text = "<object/>";
    };
    ContentFolder(std::initializer_list<File> files) {
        for (const File& file : files) {
            const auto path = m_folder / file.path;
            std::filesystem::create_directories(path.parent_path());
            if (path.extension() == ".png") {
                engine::Pixels(1, 1).SavePng(path);
            } else {
                std::ofstream(path) << file.text;
            }
        }
    }
    ~ContentFolder() { std::filesystem::remove_all(m_folder); }
    ContentFolder(const ContentFolder&) = delete;

    operator std::vector<std::filesystem::path>() const { return {m_folder}; }

private:
    std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("content." + std::to_string(getpid()));
};
