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
    std::vector<EventPattern> list;  // copies of the pattern, for kinds that a command has several of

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

// A command of a step.
struct EventUnitCell {
    std::int64_t serial = 0;  // serial of the step that the command belongs to
    int classCode = 201;      // the command's number in scripts
    bool enable = true;
    // patterns by kind; "" has the parameters of no kind
    std::map<std::string, EventPattern, std::less<>> patterns;

    EventUnitCell();
    int codeIndex() const;  // place in the table of commands; -1 when it isn't there
    void SetImportedXmlData(const pugi::xml_node& command, std::int64_t unitSerial);
};

struct EventUnit {
    EnumData::EventUnitTypes classCode = EnumData::EventUnitTypes::START;
    int classValue = 0;
    // serials; 0 stands for no step
    std::int64_t serial = 0, preLinkedUnitSerial = 0, nextLinkedUnitSerial = 0;
    std::vector<EventUnitCell> cells = {};
    int currentCellIndex = 0;  // the command that is edited

    // Units id of the hero who joins by the command that stands `offset` places behind the current one; 0 for
    // nobody.
    int GetNextAddUnit(int offset) const;
    void SetImportedXmlData(const pugi::xml_node& unit);
};

struct EventGroup {
    int groupID = 0;
    std::map<std::int64_t, EventUnit> units;
    std::int64_t startUnitSerial = 0;

    explicit EventGroup(int id = 0) : groupID(id) {}
    void CreateEventPool();  // begins anew with a start that leads to an end
    // Inserts a step between the target and the one that follows it.
    EventUnit& InsertAfter(EventUnit& target, EnumData::EventUnitTypes type);
    void SetImportedXmlData(const pugi::xml_node& group);

private:
    std::int64_t GetSerial() const;  // the current time, which no step has as its serial yet
};

struct EventGroupPool {
    std::vector<EventGroup> groups;

    void CreateEventGroupPool();  // begins anew with one group
    EventGroup& AddEventGroup();
    int CreateGroupID(int candidate) const;  // the first free group id from the candidate on
    // Reads a script. Throws for numbers that can't be read, and for steps of a group with the same serial.
    void SetImportedXmlData(const pugi::xml_node& document);
};
