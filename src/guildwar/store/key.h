// Keys name entities by the first fields of their records.
#pragma once

#include <stdexcept>

#include "core/int_vector2.h"
#include "engine/drawing/text.h"
#include "guildwar/store/wire.h"

namespace GuildWar {

using TileKey = IntVector2;  // column and row

// All fields of keys, in the order that they have in each of them.
#define KEY_FIELDS(FIELD)                                                                                   \
    FIELD(guild_id)                                                                                         \
    FIELD(user_id)                                                                                          \
    FIELD(p_place_id)                                                                                       \
    FIELD(corps_id)                                                                                         \
    FIELD(pos_x)                                                                                            \
    FIELD(pos_y)                                                                                            \
    FIELD(p_tile_effect)                                                                                    \
    FIELD(custom_action_type)                                                                               \
    FIELD(custom_action_key)                                                                                \
    FIELD(custom_guild_action_type) FIELD(p_corps_function_id) FIELD(p_guild_function_id) FIELD(history_id) \
        FIELD(history_key) FIELD(passive_index) FIELD(p_siege_weapon)

// The key of a record, or of anything else with its fields.
template <class Key>
Key KeyOf(const auto& record) {
    Key key;
#define FIELD(name) \
    if constexpr (requires { key.name(); }) key.mutate_##name(record.name());
    KEY_FIELDS(FIELD)
#undef FIELD
    return key;
}

// Calls with each number of a key, in their order, and with what sets it.
template <class Key>
void ForEachNumber(Key& key, auto call) {
#define FIELD(name)                         \
    if constexpr (requires { key.name(); }) \
        call(key.name(), [&key](auto value) { key.mutate_##name(value); });
    KEY_FIELDS(FIELD)
#undef FIELD
}

struct KeyHash {
    template <class Key>
    std::size_t operator()(const Key& key) const {
        std::uint64_t mixed = 0;
        ForEachNumber(key, [&mixed](auto number, const auto&) {
            mixed = (mixed ^ static_cast<std::uint64_t>(number)) * 0x9E3779B97F4A7C15u;
            mixed ^= mixed >> 32;
        });
        return mixed;
    }
};
#undef KEY_FIELDS

// A key as people write it: "15::300".
template <class Key>
std::string GetStringKey(const Key& key) {
    std::string written;
    ForEachNumber(key, [&written](auto number, const auto&) {
        written += (written.empty() ? "" : "::") + std::to_string(number);
    });
    return written;
}
// All of the key is 0 when the text has more or fewer numbers. Throws std::invalid_argument for a number that
// is none.
template <class Key>
Key GetKeyWithStringKey(std::string_view written) {
    const auto pieces = text::SplitFilled(written, ':');
    Key key;
    std::size_t count = 0;
    ForEachNumber(key, [&count](auto, const auto&) { ++count; });
    if (pieces.size() != count) return key;
    auto piece = pieces.begin();
    ForEachNumber(key, [&](auto number, const auto& set) {
        const auto read = text::Parse<decltype(number)>(*piece++);
        if (!read) throw std::invalid_argument("no key: " + std::string(written));
        set(*read);
    });
    return key;
}

}  // namespace GuildWar
