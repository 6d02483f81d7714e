/*
 * Checks a received buffer once, so that its texts can then be looked up by index without further
 * tests. ReadBuffer verifies the structure and then the text indices of the records, and TextOf
 * relies on that.
 */
#include "guildwar/store/wire.h"

namespace GuildWar {

namespace {

// Whether a record's text is one of the buffer's. A buffer without any leaves all of them empty.
bool IsText(const data& root, int index) {
    return !root.strings() || (index >= 0 && index < static_cast<int>(root.strings()->size()));
}

template <class Records, class... Texts>
bool HaveTexts(const data& root, const Records* records, Texts... texts) {
    return !records || std::ranges::all_of(*records, [&](const auto* record) {
        return (IsText(root, (record->*texts)()) && ...);
    });
}

}  // namespace

// The root points into the given bytes, which must outlive it.
const data* ReadBuffer(std::string_view bytes) {
    const auto* start = reinterpret_cast<const uint8_t*>(bytes.data());
    flatbuffers::Verifier verifier(start, bytes.size());
    if (!VerifydataBuffer(verifier)) return nullptr;
    const data& root = *Getdata(start);
    // The verifier knows nothing of indices into the list of strings, so they are checked here. A
    // new text field needs its own entry, or TextOf may read past the list.
    const bool isWhole =
        (!root.world() || IsText(root, root.world()->map())) &&
        HaveTexts(root, root.guild(), &Guild::guild_name) &&
        HaveTexts(root, root.user(), &User::nation_name) &&
        HaveTexts(root, root.corps_information(), &CorpsInformation::nation_name) &&
        HaveTexts(root, root.direction_combat_message(), &DirectionCombatMessage::message_params_guild,
                  &DirectionCombatMessage::message_params_other);
    return isWhole ? &root : nullptr;
}

// The index must come from a field that ReadBuffer has checked.
std::string TextOf(const data& root, int index) {
    return root.strings() ? root.strings()->Get(static_cast<unsigned>(index))->str() : "";
}

}  // namespace GuildWar
