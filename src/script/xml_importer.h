// Loads event scripts: "Events/{name}.xml".
#pragma once

#include "script/event_cmd_base.h"

namespace XmlImporter {

// Throws for a script with faults.
EventScenes Read(std::string_view xml);

// False without such a script, or when it has faults: there are no scenes then.
bool Import(std::string_view scriptName, EventScenes& scenes);
// … to be played by the scene's EventScenario, in place of what it has.
bool Import(std::string_view scriptName);
bool ImportHelp(std::string_view scriptName);

std::string NameOf(std::string_view scriptName);    // by which its texts are found: without ".xml"
bool CheckEventScipt(std::string_view scriptName);  // whether there is one

}  // namespace XmlImporter
