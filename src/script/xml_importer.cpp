/*
 * Turns event scripts from XML into scenes of nested commands. Import loads the text and passes it
 * to Read, which makes a scene of each "Cmd" under "Event" while ReadCommand descends into the
 * children. Faults travel up as exceptions as far as Import, which logs them and returns false.
 * The forms of Import that take only a name, and ImportHelp, first reset their part of
 * EventScenario and then fill it.
 */
#include "script/xml_importer.h"

#include <pugixml.hpp>

#include "core/resource_manager.h"
#include "core/texts/format.h"
#include "script/event_scenario.h"

// A name without the ending passes unchanged, so callers can give either form.
std::string XmlImporter::NameOf(std::string_view name) {
    return text::Replace(text::Replace(name, ".xml", ""), ".XML", "");
}
static std::optional<std::string> Load(std::string_view name) {
    return ResourceManager::instance().LoadResource<std::string>(
        Format("Events/{0}.xml", XmlImporter::NameOf(name)));
}
bool XmlImporter::CheckEventScipt(std::string_view scriptName) { return Load(scriptName).has_value(); }

// A limit that protects the stack: scenes of real scripts nest far less deep.
static constexpr int deepest = 100;

static std::unique_ptr<EventCmdBase> ReadCommand(pugi::xml_node element, int depth) {
    const auto id = text::Parse<int>(element.attribute("ID").value());
    if (!id) throw std::invalid_argument("a command without an id");
    // The scene itself has depth 0, so a hundred levels may lie below it; a command at depth 101
    // fails the whole script.
    if (depth > deepest) throw std::invalid_argument("commands nest too deep");
    auto command = EventCmdBase::CreateCmd(*id);
    const ScriptElement script(element.internal_object());
    // For a command that can't be disabled, the attribute is ignored and enable keeps its value.
    if (command->CanBeDisabled()) script.ReadAttribute("Enable", command->enable);
    command->ImportXmlData(script);
    for (const pugi::xml_node child : element.children("Cmd"))
        command->AddChild(ReadCommand(child, depth + 1));
    return command;
}

// Records name scenes by their places, so an element that is no scene keeps its place as a closed scene.
static std::shared_ptr<EventScene> ReadScene(pugi::xml_node element) {
    // Only a readable command of another type becomes a closed scene. One without an id, or nested
    // too deep, still throws and ends the reading of the script.
    std::shared_ptr<EventCmdBase> command = ReadCommand(element, 0);
    if (auto scene = std::dynamic_pointer_cast<EventScene>(command)) return scene;
    const auto closed = std::make_shared<EventScene>();
    closed->ApplyOrRevertSceneClose(true);
    return closed;
}

EventScenes XmlImporter::Read(std::string_view xml) {
    pugi::xml_document document;
    if (const auto result = document.load_buffer(xml.data(), xml.size()); !result)
        throw std::invalid_argument(result.description());
    if (!document.child("Event")) throw std::invalid_argument("no event script");
    EventScenes scenes;
    for (const pugi::xml_node scene : document.child("Event").children("Cmd"))
        scenes.push_back(ReadScene(scene));
    return scenes;
}

bool XmlImporter::Import(std::string_view scriptName, EventScenes& scenes) {
    scenes.clear();
    const std::optional<std::string> xml = Load(scriptName);
    if (!xml) return false;
    try {
        // Assigned only once Read has finished, so a fault halfway through leaves scenes empty
        // rather than partly filled.
        scenes = Read(*xml);
        return true;
    } catch (const std::exception& fault) {
        engine::LogWarning(Format("event script {0}: {1}", scriptName, fault.what()));
        return false;
    }
}

bool XmlImporter::Import(std::string_view scriptName) {
    EventScenario& scenario = EventScenario::instance();
    scenario.ResetMain();
    // The name is set before loading, so it is there even when Import then fails.
    scenario.main.name = NameOf(scriptName);
    return Import(scriptName, scenario.main.scenes);
}
bool XmlImporter::ImportHelp(std::string_view scriptName) {
    EventScenario& scenario = EventScenario::instance();
    scenario.ResetHelp();
    scenario.help.name = NameOf(scriptName);
    return Import(scriptName, scenario.help.scenes);
}
