// Event scripts as an editor for them holds them: groups of steps that lead from one to the next, each with
// its commands. The game itself plays another form (script/xml_importer.h).
#pragma once

#include <variant>

#include "core/enums/scripts.h"
#include "engine/math.h"

namespace pugi {
class xml_node;
}

struct EventUnitReference {
    int unitId = 0;  // Units id
    std::string nickName;
    bool operator==(const EventUnitReference&) const = default;
};

// The parameters of one kind, by their names. What was never set is 0, false or empty.
struct EventPattern {
    using Value = std::variant<int, bool, float, std::string, engine::Vec2, EventUnitReference,
                               std::vector<int>, std::vector<std::string>, std::vector<EventUnitReference>>;
    std::map<std::string, Value, std::less<>> fields;
    std::vector<EventPattern> list;  // copies, of kinds that a command has several of

    template <class T>
    T Get(std::string_view field) const {
        const auto found = fields.find(field);
        const T* const value = found == fields.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : T();
    }
    template <class T>
    T& Of(std::string_view field) {
        Value& value = fields[std::string(field)];
        if (!std::holds_alternative<T>(value)) value = T();
        return std::get<T>(value);
    }
};

// A command.
struct EventUnitCell {
    std::int64_t serial = 0;  // of the step that it belongs to
    int classCode = 201;      // as scripts name it
    bool enable = true;
    std::map<std::string, EventPattern, std::less<>> patterns;  // by kind; "" has what is of none

    EventUnitCell();
    int codeIndex() const;  // in the table of commands; -1: it isn't there
    void SetImportedXmlData(const pugi::xml_node& command, std::int64_t unitSerial);
};

struct EventUnit {
    EnumData::EventUnitTypes classCode = EnumData::EventUnitTypes::START;
    int classValue = 0;
    std::int64_t serial = 0, preLinkedUnitSerial = 0, nextLinkedUnitSerial = 0;  // 0: none
    std::vector<EventUnitCell> cells = {};
    int currentCellIndex = 0;  // that is edited

    // Who joins by a command so far behind the current one: Units id, 0 for nobody.
    int GetNextAddUnit(int offset) const;
    void SetImportedXmlData(const pugi::xml_node& unit);
};

struct EventGroup {
    int groupID = 0;
    std::map<std::int64_t, EventUnit> units;
    std::int64_t startUnitSerial = 0;

    explicit EventGroup(int id = 0) : groupID(id) {}
    void CreateEventPool();  // anew: a start that leads to an end
    // Between a step and the one that follows it.
    EventUnit& InsertAfter(EventUnit& target, EnumData::EventUnitTypes type);
    void SetImportedXmlData(const pugi::xml_node& group);

private:
    std::int64_t GetSerial() const;  // the time, unless a step has that
};

struct EventGroupPool {
    std::vector<EventGroup> groups;

    void CreateEventGroupPool();  // anew, with one group
    EventGroup& AddEventGroup();
    int CreateGroupID(int candidate) const;  // the first that is free from there on
    // Throws for numbers that are none, and for steps of a group with the same serial.
    void SetImportedXmlData(const pugi::xml_node& document);
};
