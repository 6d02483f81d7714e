// The records and keys of the guild war as they travel (guild_war.fbs), with their reader and writer.
#pragma once

#include <flatbuffers/flatbuffers.h>

#undef FLATBUFFERS_FINAL_CLASS  // the client's entities derive from their records
#define FLATBUFFERS_FINAL_CLASS

#include "guildwar/store/guild_war_generated.h"

namespace GuildWar {

using namespace GuildWarFlatBuffer;  // GuildWar::CorpsKey, GuildWar::Corps, …
using GuildWarFlatBuffer::Guild;     // other rooms have classes of that name, too
using GuildWarFlatBuffer::GuildHistory;
using GuildWarFlatBuffer::World;

// The root of a buffer that is whole, or none.
const data* ReadBuffer(std::string_view bytes);
// A text of such a buffer, by a record's index; empty when the buffer has no texts.
std::string TextOf(const data& root, int index);

}  // namespace GuildWar
