// Measures our own part of a frame: everything but what the graphics card does with it.
#pragma once

#include <benchmark/benchmark.h>

#include <functional>

#include "engine/application.h"

// Runs the work and counts how often it asks for memory.
void CountAllocations(benchmark::State& state, const std::function<void()>& work);

// The time that this thread has worked, whatever else the machine does.
double ThreadSeconds();

// Steps and draws frames, each after `change`; also counts how often a frame asks for memory, and how much it
// draws. Benchmarks that use it say UseManualTime().
void MeasureFrames(
    benchmark::State& state, engine::Application& app, const std::function<void()>& change = [] {});
