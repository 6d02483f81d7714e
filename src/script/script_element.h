// An element of an event script. A missing parameter leaves the value as it was; one that can't be read
// counts as 0, false or empty. Scripts rely on both.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/enum.h"
#include "core/enum_pool.h"
#include "core/int_vector2.h"

namespace pugi {
struct xml_node_struct;
}

class ScriptElement {
public:
    explicit ScriptElement(pugi::xml_node_struct* node) : m_node(node) {}

    // Reads parameters by a list of their names, as PARAMETERS makes it. Each is the child element of that
    // name, in whatever case; a list takes all such elements, in their order.
    void ReadAll(std::string_view names, auto&... values) const { (Read(NextName(names), values), ...); }
    template <class T>
    void Read(std::string_view name, T& value) const {
        if (const auto found = Children(name); !found.empty()) found[0].Get(value);
    }
    template <class T>
    void Read(std::string_view name, std::vector<T>& list) const {
        for (const ScriptElement& child : Children(name)) {
            T value{};
            child.Get(value);
            list.push_back(std::move(value));
        }
    }
    template <class T>
    void ReadAttribute(std::string_view name, T& value) const {
        if (const auto found = Attribute(name)) Parse(*found, value);
    }

    // Reads a list of whole numbers. A script with anything else in such a list isn't played.
    std::vector<int> WholeNumbers(std::string_view name) const;

    std::vector<ScriptElement> Children(std::string_view name) const;
    std::string text() const;  // the element's text as it is written

    template <class T>
    void Get(T& value) const {
        Parse(text(), value);
    }
    void Get(IntVector2& value) const;
    void Get(IntRect& value) const;
    template <class Record>
    void Get(Record& record) const requires requires {
        record.ImportFromXml(*this);
    }
    { record.ImportFromXml(*this); }

private:
    static void Parse(const std::string& text, int& value);
    static void Parse(const std::string& text, float& value);
    static void Parse(const std::string& text, bool& value);
    static void Parse(const std::string& text, std::uint8_t& value);
    static void Parse(const std::string& text, std::string& value);  // "\n" in it breaks the line
    template <Enumeration E>
    static void Parse(const std::string& text,
                      E& value) {  // a number; one that stands for nothing counts as 0
        int number = 0;
        Parse(text, number);
        const EnumTable& table = TableOf<E>();
        if (!table.isFlags() && !table.Find(number)) number = 0;
        value = Wendrake::EnumPool::GetEmum<E>(number);
    }
    std::optional<std::string> Attribute(std::string_view name) const;
    static std::string_view NextName(std::string_view& names);

    pugi::xml_node_struct* m_node;
};

// Names the fields of a record that are read from scripts, each by its name.
#define PARAMETERS(...) \
    void ImportFromXml(const ScriptElement& script) { script.ReadAll(#__VA_ARGS__, __VA_ARGS__); }
