// Ways in which the computer leads a unit: AIs ids. Maps and scripts number the common ones from 0 to 11.
#pragma once

namespace nAI::Util {

inline constexpr int ms_aiIDCorrect = 9500001;

constexpr int CorrectId(int aiType) { return aiType > 11 ? aiType : aiType + ms_aiIDCorrect; }

}  // namespace nAI::Util
