// Work that takes long and needs nothing of the scene, such as unpacking files: it runs beside the frames.
//
//     const bool isWhole = co_await InBackground([file] { return Check(file); });
//
// The work may only touch what it was given. A routine that is dropped meanwhile holds the frame until it is
// done.
#pragma once

#include <SDL_thread.h>

#include <future>

#include "engine/objects/routine.h"

namespace engine {

// Whether frames wait for what goes on beside them: work here, web requests, and what sockets have still to
// say. A test whose frames do so sees the same thing in the same frame each time.
inline bool framesWait = false;

// What SDL has noted for a thread, such as its last error, stays in memory until the thread says that it
// ends.
struct SdlThread {
    ~SdlThread() { SDL_TLSCleanup(); }
};

template <std::invocable Call>
std::future<std::invoke_result_t<Call&>> Begin(Call call) {
    auto work = std::async(std::launch::async, [call = std::move(call)]() mutable {
        const SdlThread thread;
        return call();
    });
    if (framesWait) work.wait();
    return work;
}

template <class T>
bool IsReady(const std::future<T>& work) {
    return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

template <std::invocable Call>
RoutineOf<std::invoke_result_t<Call&>> InBackground(Call call) {
    auto work = Begin(std::move(call));
    co_await Until([&work] { return IsReady(work); });
    co_return work.get();
}

}  // namespace engine
