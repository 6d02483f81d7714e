// Reading and writing JSON. Numbers of 64 bits stay exact and members keep their order.
#pragma once

#include <array>
#include <boost/json.hpp>
#include <concepts>
#include <cstdint>
#include <ranges>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "core/date_time.h"
#include "core/enum.h"
#include "core/game_time.h"

namespace json = boost::json;

class JsonError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Parses a whole text. Accepts what servers send of names that were cut inside a character. Throws JsonError.
// A part that is kept keeps the memory of the whole text.
json::value ParseJson(std::string_view text);

// A view of an object that reads members by key; the object must outlive the view.
//     json.Read("srl", srl);                          an absent key, or null, keeps the value
//     const int count = json.Get("count", 1);
// Servers differ in how they write things: a number may come as decimal text and a text as a number, a flag
// as a whole number, and an object or a list without members as null, "", [] or {}. A value of another kind
// throws JsonError, with the key in its message.
class JsonObject {
public:
    JsonObject() = default;  // without members
    JsonObject(const json::object& object) : m_object(&object) {}
    JsonObject(const json::value& value);  // throws when the value is no object

    // The member, none when it is absent or null.
    const json::value* Find(std::string_view key) const;

    template <class T>
    void Read(std::string_view key, T& value) const;
    template <class T>
    T Get(std::string_view key, T none) const {
        Read(key, none);
        return none;
    }
    std::string Get(std::string_view key, const char* none) const { return Get(key, std::string(none)); }

    // Members that hold others; an absent one is empty.
    JsonObject Object(std::string_view key) const;
    const json::array& Array(std::string_view key) const;
    // A member that may also come as the text of its JSON; null for none, or an empty text.
    json::value Nested(std::string_view key) const;

    const json::object& members() const;

private:
    const json::object* m_object = nullptr;
};

const json::array& AsList(const json::value& json);  // throws when the value is no list

// How a value becomes a field. A record takes part with `void Read(const JsonObject&)`.
void ReadJson(const json::value& json, int& value);
void ReadJson(const json::value& json, std::int64_t& value);
void ReadJson(const json::value& json, std::uint64_t& value);  // negative numbers wrap around
void ReadJson(const json::value& json, double& value);
void ReadJson(const json::value& json, float& value);
void ReadJson(const json::value& json, bool& value);
void ReadJson(const json::value& json, std::string& value);
void ReadJson(const json::value& json, DateTime& value);  // a date of zeros stands for "never yet"
template <class Record>
requires requires(Record record, JsonObject json) { record.Read(json); }
void ReadJson(const json::value& json, Record& record) { record.Read(JsonObject(json)); }
// A member's name or number; what no member stands for throws.
int ReadJsonEnum(const json::value& json, const EnumTable& table);
template <Enumeration E>
void ReadJson(const json::value& json, E& value) {
    value = static_cast<E>(ReadJsonEnum(json, TableOf<E>()));
}
template <class T>
void ReadJson(const json::value& json, std::vector<T>& list);
template <class T, std::size_t size>
// elements that the JSON lacks are 0 or empty
void ReadJson(const json::value& json, std::array<T, size>& list);

// Writes compact JSON in the order of the calls.
//     writer.BeginObject();  writer.Write("srl", srl);  writer.Write("units", unitIds);  writer.EndObject();
// A record takes part with `void Serialize(JsonWriter&) const`.
class JsonWriter {
public:
    void BeginObject() { Begin('{'); }
    void EndObject() { m_text += '}'; }
    void BeginArray() { Begin('['); }
    void EndArray() { m_text += ']'; }
    // The name of the member whose value comes next.
    void Key(std::string_view key);

    template <class T>
    void Write(std::string_view key, const T& value) {
        Key(key);
        Write(value);
    }
    template <class T>
    void Write(const T& value);

    const std::string& text() const { return m_text; }

private:
    void Begin(char bracket);
    void Separate();
    void WriteText(std::string_view value);
    template <class Float>
    void WriteFloat(Float value);
    void WriteValue(const json::value& value);

    std::string m_text;
};

std::string ToJson(const json::value& value);

template <class T>
void JsonObject::Read(std::string_view key, T& value) const {
    const json::value* member = Find(key);
    if (!member) return;
    try {
        ReadJson(*member, value);
    } catch (const std::exception& error) {
        throw JsonError(std::string(key) + ": " + error.what());
    }
}

template <class T>
void ReadJson(const json::value& json, std::vector<T>& list) {
    const json::array& array = AsList(json);
    std::vector<T> read(array.size());
    for (std::size_t i = 0; i < read.size(); ++i) ReadJson(array[i], read[i]);
    list = std::move(read);
}

template <class T, std::size_t size>
void ReadJson(const json::value& json, std::array<T, size>& list) {
    const json::array& array = AsList(json);
    std::array<T, size> read{};
    for (std::size_t i = 0; i < std::min(size, array.size()); ++i)
        if (!array[i].is_null()) ReadJson(array[i], read[i]);
    list = std::move(read);
}

template <class T>
void JsonWriter::Write(const T& value) {
    if constexpr (requires { value.Serialize(*this); }) {
        value.Serialize(*this);
    } else if constexpr (std::same_as<T, bool>) {
        Separate();
        m_text += value ? "true" : "false";
    } else if constexpr (std::is_integral_v<T>) {
        Separate();
        m_text += std::to_string(value);
    } else if constexpr (std::is_floating_point_v<T>) {
        WriteFloat(value);
    } else if constexpr (std::convertible_to<const T&, std::string_view>) {
        WriteText(value);
    } else if constexpr (std::same_as<T, DateTime>) {
        WriteText(Util::GetGMTTime(value).ToString());  // as ReadJson reads it
    } else if constexpr (std::ranges::input_range<const T&> && !std::convertible_to<const T&, json::value>) {
        BeginArray();
        for (const auto& element : value) Write(element);
        EndArray();
    } else {
        WriteValue(value);
    }
}
