#include "script/script_gifts.h"

#include <pugixml.hpp>

template <class Read>
static void ForEach(std::string_view xml, const char* commands, const Read& read) {
    pugi::xml_document document;
    document.load_buffer(xml.data(), xml.size());
    for (const pugi::xpath_node& command : document.select_nodes(commands))
        read(ScriptElement(command.node().internal_object()));
}

std::vector<ScriptGift> GiftsOf(std::string_view xml) {
    std::vector<ScriptGift> gifts;
    ForEach(xml, "//Cmd[@ID='804']",
            [&](const ScriptElement& command) { command.Get(gifts.emplace_back()); });
    return gifts;
}
std::vector<int> LettersOf(std::string_view xml) {
    std::vector<int> letters;
    ForEach(xml, "//Cmd[@ID='330']",
            [&](const ScriptElement& command) { command.Read("mailId", letters.emplace_back()); });
    return letters;
}
