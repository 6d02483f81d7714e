// StopWatch tells developers, in the log, how long a piece of code took.
//
//     StopWatch::StartTime("path finding");
//     …
//     StopWatch::PrintElapsedTime("path finding");
#pragma once

#include <string>

namespace StopWatch {

void StartFastTime();
void PrintFastElapsedTime();

// A watch goes on after a pause when it is started again.
void StartTime(const std::string& name);
void PauseTime(const std::string& name);
void PrintElapsedTime(const std::string& name);

}  // namespace StopWatch
