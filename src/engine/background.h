// Work that takes long and needs nothing of the scene, such as unpacking files: it runs beside the frames.
//
//     const bool isWhole = co_await InBackground([file] { return Check(file); });
//
// The work may only touch what it was given. A routine that is dropped meanwhile holds the frame until it is
// done.
#pragma once

#include <future>

#include "engine/objects/routine.h"

namespace engine {

template <class T>
bool IsReady(const std::future<T>& work) {
    return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

template <std::invocable Call>
RoutineOf<std::invoke_result_t<Call&>> InBackground(Call call) {
    auto work = std::async(std::launch::async, std::move(call));
    co_await Until([&work] { return IsReady(work); });
    co_return work.get();
}

}  // namespace engine
