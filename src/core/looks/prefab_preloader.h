// Loads templates ahead, so that the first one of its kind doesn't hold up the game: those that a scene needs
// soon before it is shown, the others while it runs. One a frame.
//     <PrefabPreloader atOnce="Prefabs/UnitClass/kit2dUnit|Prefabs/GUIPrefabs/DamageFont" later="…"/>
#pragma once

#include "engine/objects/object.h"

class PrefabPreloader : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnCreated() override;
    void OnUpdate() override;

    int LoadAtOnce();  // answers how many are left

private:
    static int LoadNext(std::vector<std::string>& paths);

    std::string m_atOnceList, m_laterList;
    std::vector<std::string> m_atOnce, m_later;  // the next one last
};
