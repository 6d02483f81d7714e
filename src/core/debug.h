// What only developers see.
#pragma once

namespace Debug {

#ifdef NDEBUG
inline constexpr bool isDebugBuild = false;
#else
inline constexpr bool isDebugBuild = true;
#endif

}  // namespace Debug
