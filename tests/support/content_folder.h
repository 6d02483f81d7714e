// A content folder of a test's own, with small files in it. A picture's file ends in ".png", whatever its
// text.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "engine/drawing/texture.h"
#include "engine/files/files.h"
#include "support/temporary_folder.h"

class ContentFolder {
public:
    struct File {
        std::string path;
        std::string text = "<object/>";
    };
    ContentFolder(std::initializer_list<File> files) {
        for (const File& file : files) {
            const auto path = m_folder / file.path;
            const bool stands = engine::WriteFile(path, file.text);
            if (!stands) throw std::runtime_error("cannot write " + path.string());
            if (path.extension() == ".png") engine::Pixels(1, 1).SavePng(path);
        }
    }
    const std::filesystem::path& path() const { return m_folder.path(); }
    operator std::vector<std::filesystem::path>() const { return {path()}; }

private:
    TemporaryFolder m_folder;
};
