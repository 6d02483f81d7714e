/*
 * Replaces the program's operator new with one that counts, and measures work by that count and by
 * the processor time of the calling thread. CountAllocations and MeasureFrames note the counter
 * before and after the work, and Report spreads the difference over the iterations. MeasureFrames
 * sets the time of each iteration itself.
 */
#include <atomic>
#include <cstdlib>
#include <ctime>
#include <new>

#include "engine/drawing/texture.h"
#include "frames.h"

static std::atomic<std::int64_t> allocations = 0;

void* operator new(std::size_t size) {
    ++allocations;
    // malloc may answer a request for 0 bytes with null, but new must not, so at least one byte is
    // asked for.
    if (void* const memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

double ThreadSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

static void Report(benchmark::State& state, std::int64_t allocated) {
    state.counters["allocations"] = static_cast<double>(allocated) / static_cast<double>(state.iterations());
}

void CountAllocations(benchmark::State& state, const std::function<void()>& work) {
    const std::int64_t before = allocations;
    for (auto _ : state) work();
    Report(state, allocations - before);
}

void MeasureFrames(benchmark::State& state, engine::Application& app, const std::function<void()>& change) {
    const auto frame = [&] {
        change();
        app.Frame();
        app.graphics().Draw();
    };
    for (int i = 0; i < 3; ++i) {  // the first frames bring pictures and letters to the card
        frame();
        app.graphics().Present();
    }
    app.graphics().SetVSyncCount(0);  // thousands of frames that wait for the screen take minutes
    std::int64_t allocated = 0;
    for (auto _ : state) {
        // Noted anew for each frame, so that what Present allocates stays out of the sum, as its
        // time does.
        const std::int64_t before = allocations;
        const double start = ThreadSeconds();
        frame();
        state.SetIterationTime(ThreadSeconds() - start);
        allocated += allocations - before;
        app.graphics().Present();
    }
    Report(state, allocated);
    state.counters["vertices"] = static_cast<double>(app.graphics().shown().vertices.size());
    state.counters["MB of pictures"] = static_cast<double>(app.textures().bytes()) / (1 << 20);
}

BENCHMARK_MAIN();
