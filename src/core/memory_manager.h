// Frees memory when its use has grown by some megabytes, and keeps a log of it for those who look for leaks.
#pragma once

#include "engine/objects/object.h"

// The use of memory, in megabytes.
struct MemoryUse {
    double heapReserved = 0, heapUsed = 0;
    double other = 0;  // memory of the process beside the heap
    double pictures = 0;

    static MemoryUse Now();
};

class MemoryManager : public engine::Component {
public:
    // The manager of the first scene, which outlives it.
    static MemoryManager* instance() { return ms_instance; }

    bool pause = false;  // while scenes change, growth is nothing to worry about
    // Memory has just been freed: growth counts from here.
    void Reset();

    void OnCreated() override;
    void OnStarted() override { StartRoutine(Watch()); }

    MemoryUse (*measure)() = MemoryUse::Now;

private:
    engine::Routine Watch();
    void Check();
    double UsedHeap() const;
    void LogUse();

    static inline engine::Ref<MemoryManager> ms_instance;
    double m_baseUsedHeap = 0;  // the least since memory was freed
    double m_maxUsedHeap = 0;
    bool m_headerLogged = false;
};
