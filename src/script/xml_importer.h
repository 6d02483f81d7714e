// Loads event scripts: "Events/{name}.xml".
#pragma once

#include "script/event_cmd_base.h"

namespace XmlImporter {

// Throws for a script with faults.
EventScenes Read(std::string_view xml);

// False without such a script, or when it has faults: scenes is empty then.
bool Import(std::string_view scriptName, EventScenes& scenes);
// Loads the main script of the scene's EventScenario, in place of the one that it has.
bool Import(std::string_view scriptName);
bool ImportHelp(std::string_view scriptName);

// the name by which the script's texts are found: without ".xml"
std::string NameOf(std::string_view scriptName);
bool CheckEventScipt(std::string_view scriptName);  // whether the script exists

}  // namespace XmlImporter
