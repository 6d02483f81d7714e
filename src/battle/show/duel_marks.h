// Signs over the units whom the selected unit can challenge to a duel, as the battle's script allows it.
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
