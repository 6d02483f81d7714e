// While somebody is selected whom the battle's script lets challenge others to a duel, these bear a sign.
#pragma once

#include "core/singleton.h"

class UnitData;

class DuelMarks : public SceneSingleton<DuelMarks> {
public:
    void Show(const UnitData& challenger);
    void Clear();

private:
    std::vector<engine::Ref<engine::Object>> m_marks, m_hidden;  // leaders bear no other sign meanwhile
};
