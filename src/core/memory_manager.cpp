/*
 * Measures the heap once a second and gives free memory back to the system when use has grown far
 * enough above a base. Watch takes the first base and logs each round, even while paused; Check
 * moves the base down when use falls and takes a new one after freeing. Reset does the same for
 * callers at a moment of their own choosing.
 */
#include "core/memory_manager.h"

#include <malloc.h>
#include <unistd.h>

#include <fstream>

#include "core/optimize_option.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/drawing/texture.h"

using Wendrake::OptimizeOption;

COMPONENT(MemoryManager)

namespace {

constexpr double megabyte = 1048576;

template <class... Values>
void LogMemory(std::string_view format, const Values&... values) {
    if (OptimizeOption::memoryLog) engine::LogInfo("MemoryManager::" + Format(format, values...));
}

}  // namespace

MemoryUse MemoryUse::Now() {
    const auto heap = mallinfo2();
    MemoryUse use;
    // Large blocks that malloc maps on their own are in neither arena nor uordblks, so hblkhd is
    // added to both sums.
    use.heapReserved = static_cast<double>(heap.arena + heap.hblkhd) / megabyte;
    use.heapUsed = static_cast<double>(heap.uordblks + heap.hblkhd) / megabyte;
    double pages = 0, residentPages = 0;
    // The first two numbers are the total and the resident pages. If the file cannot be read, both
    // stay 0, and so does `other`.
    std::ifstream("/proc/self/statm") >> pages >> residentPages;
    const double resident = residentPages * static_cast<double>(sysconf(_SC_PAGESIZE)) / megabyte;
    // Reserved heap that was never touched is not resident, so the difference can fall below 0.
    use.other = std::max(0.0, resident - use.heapReserved);
    use.pictures = static_cast<double>(engine::Textures::Current().bytes()) / megabyte;
    return use;
}

void MemoryManager::OnCreated() {
    object().KeepAcrossScenes();
    ms_instance = this;
}

double MemoryManager::UsedHeap() const {
    const double used = measure().heapUsed;
    LogMemory(" monoUsed : {0:0.##}", used);
    return used;
}

void MemoryManager::Reset() {
    malloc_trim(0);
    LogMemory(" Memory manager was reset.");
    m_baseUsedHeap = std::floor(UsedHeap());
    LogUse();
}

engine::Routine MemoryManager::Watch() {
    m_baseUsedHeap = UsedHeap();
    for (;;) {
        co_await engine::RealSeconds(1);
        LogUse();
        if (OptimizeOption::useMemoryManager && !pause) Check();
    }
}

void MemoryManager::Check() {
    const double current = UsedHeap();
    m_baseUsedHeap = std::min(m_baseUsedHeap, current);
    // The peak is never lowered, not even by Reset.
    m_maxUsedHeap = std::max(m_maxUsedHeap, current);
    double threshold = m_baseUsedHeap + 10;
    // With base 100 and peak 300 the threshold is 280 instead of 110. The fixed 10 megabytes still
    // decide while the peak is near the base.
    if (OptimizeOption::useAdaptiveGCThreshold)
        threshold = std::max(threshold, std::lerp(m_baseUsedHeap, m_maxUsedHeap, 0.9));
    if (current < threshold) return;

    LogMemory(" GC.collect will be called. base : {0}, current : {1}, max : {2}, threshold : {3}",
              m_baseUsedHeap, current, m_maxUsedHeap, threshold);
    if (OptimizeOption::unloadUsedAssetsWhenGCCollect) engine::Textures::Current().ReleaseUnused();
    malloc_trim(0);
    // Growth counts from what could not be freed; with the old base, the next round could pass the
    // threshold again at once.
    m_baseUsedHeap = UsedHeap();
    LogUse();
}

void MemoryManager::LogUse() {
    if (!OptimizeOption::memoryLog) return;
    if (!std::exchange(m_headerLogged, true))
        LogMemory(
            "desc\tseconds\tframe\tmanaged_r\tmanaged_u\tnative_r\tnative_u\tgfx\ttotal_allocated\ttotal_"
            "used");
    const engine::Time& time = engine::Application::instance().time();
    const MemoryUse use = measure();
    std::string line = "desc";
    for (const double figure :
         {time.sinceStart, static_cast<double>(time.frame), use.heapReserved, use.heapUsed, use.other,
          use.other, use.pictures, use.heapReserved + use.other + use.pictures,
          use.heapUsed + use.other + use.pictures})
        line += Format("\t{0:0.##}", figure);
    LogMemory(line);
}
