/*
 * Turns the XML elements of event scripts into C++ values. ReadAll cuts one name after the other
 * from its list with NextName, Children finds the elements of that name, and Get passes their text
 * to the Parse that fits the type. An element holds only a pointer into the pugixml document,
 * which must outlive it.
 */
#include "script/script_element.h"

#include <pugixml.hpp>

using Node = pugi::xml_node;

// Cuts the first name off the list that it is given: "type_, id" returns "type" and leaves "id".
// The last name has no comma, so the cut is limited to what is left.
std::string_view ScriptElement::NextName(std::string_view& names) {
    const std::string_view name = names.substr(0, names.find(','));
    names.remove_prefix(std::min(name.size() + 2, names.size()));  // a comma and a blank separate the names
    // fields named like C++ keywords end with _
    return name.ends_with('_') ? name.substr(0, name.size() - 1) : name;
}

std::vector<ScriptElement> ScriptElement::Children(std::string_view name) const {
    std::vector<ScriptElement> found;
    // Looks at direct children only, not at deeper elements.
    for (const Node child : Node(m_node))
        if (text::EqualsIgnoreCase(child.name(), name)) found.emplace_back(child.internal_object());
    return found;
}

std::vector<int> ScriptElement::WholeNumbers(std::string_view name) const {
    std::vector<int> numbers;
    for (const ScriptElement& child : Children(name)) {
        const std::string written = child.text();
        const auto number = text::Parse<int>(written);
        // Parse would turn such text into 0; here it must stop the script's loading.
        if (!number) throw std::invalid_argument("no whole number: " + written);
        numbers.push_back(*number);
    }
    return numbers;
}

std::optional<std::string> ScriptElement::Attribute(std::string_view name) const {
    const auto attribute = Node(m_node).attribute(std::string(name).c_str());
    // Keeps a missing attribute apart from an empty one, so that ReadAttribute leaves the value
    // alone.
    return attribute ? std::optional<std::string>(attribute.value()) : std::nullopt;
}
std::string ScriptElement::text() const { return Node(m_node).text().get(); }

void ScriptElement::Parse(const std::string& text, int& value) { value = text::Parse<int>(text).value_or(0); }
void ScriptElement::Parse(const std::string& text, float& value) {
    value = text::Parse<float>(text).value_or(0.0f);
}
// Only the word counts, in any case and with blanks around it; "1" is false.
void ScriptElement::Parse(const std::string& text, bool& value) {
    value = text::EqualsIgnoreCase(text::Trim(text), "true");
}
void ScriptElement::Parse(const std::string& text, std::uint8_t& value) {
    value = text::Parse<std::uint8_t>(text).value_or(std::uint8_t{0});
}
void ScriptElement::Parse(const std::string& text, std::string& value) {
    value = text::Replace(text::Replace(text, "\\n", "\n"), "\\r", "");
}
void ScriptElement::Get(IntVector2& value) const { value.ImportFromXml(Node(m_node)); }
void ScriptElement::Get(IntRect& value) const { value.ImportFromXml(Node(m_node)); }
