// The frame around a guild's mark, by the guild's rank in the guild war.
#pragma once

#include "core/texts/format.h"

namespace Util {

inline std::string GetGuildWarkFrameSpriteName(int rank, bool big) {
    const int first = rank >= 1 && rank <= 3 ? 2 * rank + 1 : 1;
    return Format("GuildMarkFrame_{0:00}", big ? first : first + 1);
}

}  // namespace Util
