// Statistics of what players do. They go out as they happen, and nobody waits for an answer.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Statistics {

// Reports an event with up to 20 words and 30 numbers, which its readers know by their places.
void Track(std::string_view category, std::string_view event, const std::vector<std::string>& words,
           const std::vector<int>& numbers);
// The amounts of what the player owns, with which the numbers of most events begin.
std::vector<int> Owned(std::initializer_list<int> more = {});

// Reports once a day how popular the player is, and which towns (Towns ids) were lost or have rioted.
void TrackEnterWorldmap(const std::vector<int>& lostTownIds, const std::vector<int>& riotOccurredTownIds);

}  // namespace Statistics
