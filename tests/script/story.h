// Event scripts of a test's own, in a small battle.
#pragma once

#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "support/sample_battle.h"

inline std::string Cmd(int id, const std::string& content = "", const std::string& attributes = "") {
    return "<Cmd ID=\"" + std::to_string(id) + "\" " + attributes + ">" + content + "</Cmd>";
}
inline std::string Mark(int index) {
    return Cmd(807, "<VariableValue>" + std::to_string(index) + "</VariableValue>");
}
inline const std::string never = "<Cmd ID=\"702\"/>";  // fails: the player has sent nobody into battle
inline const std::string menuOn = Cmd(310, "<Show> True </Show>");

struct Story : SampleBattle {
    void Play(const std::string& scenes) {
        Script().main.scenes = XmlImporter::Read("<Event>" + scenes + "</Event>");
        Script().Run();
    }
    // The marks that the script has come by.
    std::string Marks() const {
        std::string marks;
        for (int i = 1; i <= 9; ++i)
            if (Script().GetVariable(i) == 1) marks += std::to_string(i);
        return marks;
    }
    static EventScenario& Script() { return EventScenario::instance(); }  // the script of the scene
};
