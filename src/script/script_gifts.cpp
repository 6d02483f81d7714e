#include "script/script_gifts.h"

#include <pugixml.hpp>

std::vector<ScriptGift> GiftsOf(std::string_view xml) {
    pugi::xml_document document;
    document.load_buffer(xml.data(), xml.size());
    std::vector<ScriptGift> gifts;
    for (const pugi::xpath_node& command : document.select_nodes("//Cmd[@ID='804']"))
        ScriptElement(command.node().internal_object()).Get(gifts.emplace_back());
    return gifts;
}
