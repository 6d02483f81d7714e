// Keys name entities by the first fields of their records.
#pragma once

#include "core/int_vector2.h"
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
    FIELD(p_tile_effect) FIELD(custom_action_type) FIELD(custom_action_key) FIELD(custom_guild_action_type) \
        FIELD(p_corps_function_id) FIELD(p_guild_function_id) FIELD(history_id) FIELD(history_key)          \
            FIELD(passive_index) FIELD(p_siege_weapon)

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

struct KeyHash {
    template <class Key>
    std::size_t operator()(const Key& key) const {
        std::uint64_t mixed = 0;
#define FIELD(name)                                                                     \
    if constexpr (requires { key.name(); }) {                                           \
        mixed = (mixed ^ static_cast<std::uint64_t>(key.name())) * 0x9E3779B97F4A7C15u; \
        mixed ^= mixed >> 32;                                                           \
    }
        KEY_FIELDS(FIELD)
#undef FIELD
        return mixed;
    }
};
#undef KEY_FIELDS

}  // namespace GuildWar
