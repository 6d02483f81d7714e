// Owns what a C library handed out, and gives it back with the library's own function.
#pragma once

#include <memory>

namespace engine {

template <auto Free>
struct FreeWith {
    void operator()(auto* thing) const { Free(thing); }
};

template <class T, auto Free>
using Owned = std::unique_ptr<T, FreeWith<Free>>;

}  // namespace engine
