// Tells which scene is shown.
#pragma once

#include <string>

namespace LoadedSceneCheckUtil {

// Inline, so that all files that include this header share one variable.
inline std::string lastLoadedScene = "Entrance";  // the scene before; the scene loader keeps it

// Asked afresh on each call; while the name is empty, the checks below are all false.
const std::string& currentScene();  // empty while no application runs

// These checks compare whole names and heed upper and lower case, so a renamed scene must be
// renamed here too.
inline bool isBattleMap() { return currentScene() == "BattleMap"; }
inline bool isGuildWarBattleMap() { return currentScene() == "GuildWar"; }
inline bool isScenarioMap() { return currentScene() == "ScenarioMap"; }
inline bool isWorldMap() { return currentScene() == "WorldMap"; }
inline bool isTownMap() { return currentScene() == "Town"; }
inline bool isRecon() { return currentScene() == "Recon"; }
inline bool isStageSelect() { return currentScene() == "StageSelect"; }
inline bool isAnnihilationWar() { return currentScene() == "AnnihilationWar"; }
inline bool isThousandBattle() { return currentScene() == "ThousandBattle"; }
inline bool isInstanceScene() { return currentScene() == "Instance"; }
inline bool isCompetitionScene() { return currentScene() == "Competition"; }
inline bool isArenaScene() { return currentScene() == "Arena"; }
// Wider than isBattleMap: "Recon", "GuildWar" and "Duel" count as well, while "ScenarioMap" and
// "Arena" do not.
inline bool isBattleState() {
    return isBattleMap() || isRecon() || isGuildWarBattleMap() || currentScene() == "Duel";
}

}  // namespace LoadedSceneCheckUtil
