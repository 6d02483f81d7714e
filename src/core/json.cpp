/*
 * Reads JSON text into trees and typed values and writes them back as compact text. ParseJson
 * builds the tree, JsonObject and AsList open its objects and lists, and the ReadJson overloads
 * convert single values; what doesn't fit throws a JsonError. JsonObject keeps a pointer into the
 * tree, so the tree must outlive it. JsonWriter appends to one string and tells from its last
 * character whether a comma is due.
 */
#include "core/json.h"

#include "core/enum_pool.h"
#include "core/game_time.h"
#include "engine/drawing/text.h"

namespace {

// Deeper nesting is a parse error, which also bounds the recursion of WriteValue over parsed
// trees.
constexpr int maxDepth = 256;

template <class Int>
Int ReadWhole(const json::value& json) {
    if (const std::int64_t* value = json.if_int64(); value && std::in_range<Int>(*value))
        return static_cast<Int>(*value);
    if (const std::uint64_t* value = json.if_uint64(); value && std::in_range<Int>(*value))
        return static_cast<Int>(*value);
    // Numbers written as text are taken too. A fraction is refused, and so is 3000000000 for a
    // 32-bit int.
    if (const json::string* value = json.if_string()) {
        if (const auto number = text::Parse<Int>(*value)) return *number;
    }
    throw JsonError("not a whole number of " + std::to_string(sizeof(Int) * 8) + " bits");
}

// Whether a value stands for an object or a list without members.
bool IsNothing(const json::value& json) {
    if (const json::string* const text = json.if_string()) return text->empty();
    if (const json::array* const list = json.if_array()) return list->empty();
    if (const json::object* const object = json.if_object()) return object->empty();
    return json.is_null();
}

json::value Parse(std::string_view text, json::error_code& error) {
    json::parse_options options;
    // Needed for the output of UnescapeHalves, whose three-byte halves are not valid UTF-8.
    options.allow_invalid_utf8 = true;
    options.max_depth = maxDepth;
    // Blocks for the whole tree in place of one for each value: that takes half the time, also to free them.
    const auto memory = json::make_shared_resource<json::monotonic_resource>(text.size());
    // The tree shares ownership of the memory, so the blocks live as long as a value uses them.
    return json::parse(json::string_view(text.data(), text.size()), error, memory, options);
}

// Writes halves of surrogate pairs, which the parser refuses as "\ud83d", as their three bytes.
std::string UnescapeHalves(std::string_view json) {
    const auto unitAt = [&](std::size_t at) -> int {
        unsigned unit = 0;
        if (json.substr(at, 2) != "\\u" || json.size() < at + 6) return -1;
        const char* digits = json.data() + at + 2;
        return std::from_chars(digits, digits + 4, unit, 16).ptr == digits + 4 ? static_cast<int>(unit) : -1;
    };
    std::string result;
    for (std::size_t i = 0; i < json.size();) {
        const int unit = unitAt(i);
        const bool isHigh = unit >= 0xD800 && unit < 0xDC00, isLow = unit >= 0xDC00 && unit < 0xE000;
        // A high half was read at i, so i + 6 is at most the size and substr can't throw.
        const int next = isHigh ? unitAt(i + 6) : -1;
        const bool isPair = next >= 0xDC00 && next < 0xE000;
        std::size_t size = unit >= 0 ? isPair ? 12 : 6 : json[i] == '\\' ? 2 : 1;
        if ((isHigh && !isPair) || isLow)
            text::AppendCodePoint(result, static_cast<char32_t>(unit));
        else
            result += json.substr(i, size);
        i += size;
    }
    return result;
}

}  // namespace

json::value ParseJson(std::string_view text) {
    json::error_code error;
    json::value value = Parse(text, error);
    // The rewriting is tried after a failure, so ordinary texts are parsed once. An error that
    // remains is that of the second attempt.
    if (error) value = Parse(UnescapeHalves(text), error);
    if (error) throw JsonError("not JSON: " + error.message());
    return value;
}

JsonObject::JsonObject(const json::value& value) : m_object(value.if_object()) {
    if (!m_object && !IsNothing(value)) throw JsonError("not an object");
}
const json::object& JsonObject::members() const {
    static const json::object none;
    return m_object ? *m_object : none;
}
const json::value* JsonObject::Find(std::string_view key) const {
    const json::value* value = m_object ? m_object->if_contains({key.data(), key.size()}) : nullptr;
    // A null member counts as absent, so callers needn't tell the two apart.
    return value && !value->is_null() ? value : nullptr;
}
JsonObject JsonObject::Object(std::string_view key) const {
    const json::value* value = Find(key);
    // Checked here and not left to the constructor, so that the message names the key.
    if (value && !value->is_object() && !IsNothing(*value))
        throw JsonError(std::string(key) + ": not an object");
    return value ? JsonObject(*value) : JsonObject();
}
const json::array& JsonObject::Array(std::string_view key) const {
    // This has to be a lasting object: with a temporary in the conditional below, the member would
    // be copied, and the returned reference would point into the dead copy.
    static const json::value none;
    const json::value* value = Find(key);
    if (value && !value->is_array() && !IsNothing(*value)) throw JsonError(std::string(key) + ": not a list");
    return AsList(value ? *value : none);
}
json::value JsonObject::Nested(std::string_view key) const {
    const json::value* const value = Find(key);
    const json::string* const text = value ? value->if_string() : nullptr;
    // A member may carry JSON as text, which is parsed into a tree of its own; a blank text gives
    // null.
    if (text) return text::Trim(*text).empty() ? json::value() : ParseJson(*text);
    return value ? *value : json::value();
}

const json::array& AsList(const json::value& json) {
    static const json::array none;
    if (!json.is_array() && !IsNothing(json)) throw JsonError("not a list");
    return json.is_array() ? json.get_array() : none;
}

void ReadJson(const json::value& json, int& value) { value = ReadWhole<int>(json); }
void ReadJson(const json::value& json, std::int64_t& value) { value = ReadWhole<std::int64_t>(json); }
void ReadJson(const json::value& json, std::uint64_t& value) {
    const std::int64_t* number = json.if_int64();
    // A negative number wraps round instead of failing: -1 becomes 18446744073709551615.
    value = number ? static_cast<std::uint64_t>(*number) : ReadWhole<std::uint64_t>(json);
}
void ReadJson(const json::value& json, double& value) {
    const json::string* text = json.if_string();
    const auto number = text ? text::Parse<double>(*text) : std::nullopt;
    if (!json.is_number() && !number) throw JsonError("not a number");
    value = number ? *number : json.to_number<double>();
}
void ReadJson(const json::value& json, float& value) {
    double number;
    ReadJson(json, number);
    value = static_cast<float>(number);
}
void ReadJson(const json::value& json, bool& value) {
    // A number is true unless it is 0; texts such as "1" are refused.
    if (!json.is_bool() && !json.is_int64()) throw JsonError("neither true nor false");
    value = json.is_bool() ? json.get_bool() : json.get_int64() != 0;
}
void ReadJson(const json::value& json, std::string& value) {
    if (!json.is_string() && !json.is_number()) throw JsonError("not a text");
    // A number becomes the text that the writer makes of it: 12 gives "12", and the float 5.0
    // gives "5.0".
    value = json.is_string() ? std::string(json.get_string()) : ToJson(json);
}
void ReadJson(const json::value& json, DateTime& value) {
    const json::string* text = json.if_string();
    // Month 0 and day 0 are no calendar date, so this text is dealt with before ReadDate sees it.
    if (text && *text == "0000-00-00 00:00:00") {
        value = DateTime::MinValue;
    } else if (const auto date = text ? Util::ReadDate(*text) : std::nullopt) {
        value = *date;
    } else {
        throw JsonError("not a date");
    }
}

int ReadJsonEnum(const json::value& json, const EnumTable& table) {
    if (const json::string* name = json.if_string()) return Wendrake::EnumPool::GetEmum(table, *name);
    return Wendrake::EnumPool::GetEmum(table, ReadWhole<int>(json));
}

// A value follows a bracket, its key or, after a comma, another value.
void JsonWriter::Separate() {
    // At the very start the text counts as an open bracket, so no comma is written. A written
    // string ends in its quotation mark, so a bracket or colon inside it can't mislead the check.
    const char last = m_text.empty() ? '[' : m_text.back();
    if (last != '{' && last != '[' && last != ':') m_text += ',';
}
void JsonWriter::Begin(char bracket) {
    Separate();
    m_text += bracket;
}
void JsonWriter::Key(std::string_view key) {
    // WriteText puts the comma before the key; the colon added after it then keeps Separate from
    // putting one before the value.
    WriteText(key);
    m_text += ':';
}
void JsonWriter::WriteText(std::string_view value) {
    static constexpr char hex[] = "0123456789abcdef";
    const auto escape = [&](char32_t unit) {
        m_text += "\\u";
        // Four hex digits, the highest first: 0x1f is written as 001f.
        for (int shift = 12; shift >= 0; shift -= 4) m_text += hex[unit >> shift & 15];
    };
    Separate();
    m_text += '"';
    // ASCII is handled byte by byte; for the rest TakeCodePoint takes a whole code point off the
    // view, which moves the loop on. Halves that UnescapeHalves stored as three bytes become
    // escapes again.
    while (!value.empty()) {
        const char c = value[0];
        if (static_cast<unsigned char>(c) < 0x80) {
            value.remove_prefix(1);
            if (c == '"' || c == '\\')
                (m_text += '\\') += c;
            else if (c == '\n')
                m_text += "\\n";
            else if (static_cast<unsigned char>(c) < 0x20)
                escape(static_cast<char32_t>(c));
            else
                m_text += c;
        } else if (const char32_t codePoint = text::TakeCodePoint(value);
                   codePoint >= 0xD800 && codePoint < 0xE000) {
            escape(codePoint);  // half of a surrogate pair has no UTF-8 that others would read
        } else {
            text::AppendCodePoint(m_text, codePoint);
        }
    }
    m_text += '"';
}
template <class Float>
void JsonWriter::WriteFloat(Float value) {
    Separate();
    // JSON has no form for infinity or NaN.
    if (!std::isfinite(value)) {
        m_text += "null";
        return;
    }
    char buffer[32];
    // to_chars gives the shortest digits that read back as the same value of this type, so a float
    // 0.1 stays 0.1 and isn't widened to a double's digits.
    const std::string_view digits(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
    m_text += digits;
    // the point tells readers that the number is a float
    if (digits.find_first_of(".e") == digits.npos) m_text += ".0";
}
// The template is defined in this source file, so both types are instantiated here for callers
// elsewhere to link.
template void JsonWriter::WriteFloat(float);
template void JsonWriter::WriteFloat(double);

void JsonWriter::WriteValue(const json::value& value) {
    switch (value.kind()) {
        case json::kind::null:
            // Null is appended directly, so the comma has to be seen to here; the other cases
            // leave it to the calls they make.
            Separate();
            m_text += "null";
            break;
        case json::kind::bool_:
            return Write(value.get_bool());
        case json::kind::int64:
            return Write(value.get_int64());
        case json::kind::uint64:
            return Write(value.get_uint64());
        case json::kind::double_:
            return Write(value.get_double());
        case json::kind::string:
            return WriteText(value.get_string());
        case json::kind::array:
            BeginArray();
            for (const json::value& element : value.get_array()) WriteValue(element);
            EndArray();
            break;
        case json::kind::object:
            BeginObject();
            for (const auto& [key, member] : value.get_object()) Write(key, member);
            EndObject();
            break;
    }
}

std::string ToJson(const json::value& value) {
    JsonWriter writer;
    writer.Write(value);
    return writer.text();
}
