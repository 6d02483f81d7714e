/*
 * Finds a script's commands by their ID in its XML text and reads parameters from them, without
 * playing the script.
 */
#include "script/script_gifts.h"

#include <pugixml.hpp>

// The document lives only during this call, so read must copy what it needs and keep no
// ScriptElement.
template <class Read>
static void ForEachCommand(std::string_view xml, int id, const Read& read) {
    pugi::xml_document document;
    document.load_buffer(xml.data(), xml.size());
    const std::string commands = "//Cmd[@ID='" + std::to_string(id) + "']";
    for (const pugi::xpath_node& command : document.select_nodes(commands.c_str()))
        read(ScriptElement(command.node().internal_object()));
}

std::vector<ScriptGift> GiftsOf(std::string_view xml) {
    constexpr int itemGet = 804;
    std::vector<ScriptGift> gifts;
    ForEachCommand(xml, itemGet, [&](const ScriptElement& command) { command.Get(gifts.emplace_back()); });
    return gifts;
}
std::vector<int> NamedIn(std::string_view xml, int command, std::string_view parameter) {
    std::vector<int> named;
    // A command that lacks the parameter still adds an entry, which stays 0.
    ForEachCommand(xml, command,
                   [&](const ScriptElement& each) { each.Read(parameter, named.emplace_back()); });
    return named;
}
