// While somebody is selected whom the battle's script lets challenge others to a duel, these bear a sign.
#pragma once

#include "core/singleton.h"

class UnitData;

class DuelMarks : public SceneSingleton<DuelMarks> {
public:
    void Show(const UnitData& challenger);
    void Clear();

private:
    // of leaders, whose own signs are hidden meanwhile
    std::vector<engine::Ref<engine::Object>> m_marks, m_hidden;
};
