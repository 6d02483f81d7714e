// Checks that the content has the pictures, sounds, templates and rows that its files name. While the game
// runs, a missing one is no error, so that nobody would notice.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/files/resources.h"

class ContentFiles {
public:
    explicit ContentFiles(const engine::Resources& files) : m_files(files) {}

    // Whether a file is there. The path has no ending; "TextureAtlas/UI/Base:white" is a picture in a sheet.
    bool Has(std::string_view path);

    // Each check gives one line for each mistake.
    std::vector<std::string> CheckTables();  // finds what loading a table drops without a word
    std::vector<std::string> CheckTexts();   // finds rows that a comma has split, and lost values
    std::vector<std::string> CheckTemplates();
    std::vector<std::string> CheckScripts();
    std::vector<std::string> CheckStrikes();  // checks what the blows of each class look like

private:
    // Hands over each element of the files below a folder: "Label size="20,20"", and what stands behind it.
    template <class Check>
    void ForEachElement(std::string_view folder, Check check);

    const engine::Resources& m_files;
    std::map<std::string, std::string> m_atlases;
};
