// The marks around a unit that tell its conditions. Of those at its sides three can be seen at a time; more
// take turns.
#pragma once

#include <map>

#include "engine/objects/object.h"

class UnitData;

class ConditionMarkerController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show(const UnitData& unit);  // shows the conditions that the unit has now

private:
    // Marks at one side, in the order in which they came.
    struct Side {
        const char* places;  // the child that holds the places of the marks
        std::vector<engine::Object*> marks = {};
        std::size_t page = 0;
    };
    engine::Object* MarkOf(std::string_view name, std::string_view icon);
    void ShowAtFeet(const char* holder, std::string_view name);
    void ShowPage(Side& side);
    void TurnPages();

    Side m_buffs{"Buffs"}, m_debuffs{"Debuffs"};
    // Marks by template and icon, lest two conditions of a kind have two marks.
    std::map<std::pair<std::string, std::string>, engine::Ref<engine::Object>> m_marks;
};
