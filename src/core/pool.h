// A PooledList is a vector that leaves its memory to the next list of its kind. It is for lists that the
// rules of a battle make hundreds of times for one decision. A plain vector can take one over, and keeps the
// memory.
//
// With the switch `usePool` off, PooledLists are like any other vector. Main thread only.
#pragma once

#include <vector>

#include "core/optimize_option.h"

namespace Wendrake {

template <class T>
class Pool;

class IPool {
public:
    virtual void Clear() = 0;

protected:
    ~IPool() = default;
};

class PoolMgr {
public:
    template <class T>
    static Pool<T>& Get() {
        static Pool<T> pool;
        return pool;
    }
    static void Clear() {
        for (IPool* const pool : pools) pool->Clear();
    }

private:
    template <class T>
    friend class Pool;
    static inline std::vector<IPool*> pools;
};

// Whatever is given back is moved into the pool, so nobody can use it any longer or give it back again.
template <class T>
class Pool final : public IPool {
public:
    Pool() { PoolMgr::pools.push_back(this); }
    Pool(const Pool&) = delete;

    T New() {
        if (!OptimizeOption::usePool || m_restored.empty()) return T();
        T latest = std::move(m_restored.back());
        m_restored.pop_back();
        return latest;
    }
    void Delete(T&& one) {
        if (OptimizeOption::usePool) m_restored.push_back(std::move(one));
    }
    void Clear() override {
        if (OptimizeOption::usePool) m_restored.clear();
    }

private:
    std::vector<T> m_restored;
};

template <class T>
class PooledList : public std::vector<T> {
    using List = std::vector<T>;

public:
    PooledList() : List(PoolMgr::Get<List>().New()) {}
    PooledList(PooledList&&) = default;
    PooledList& operator=(PooledList&&) = default;
    ~PooledList() {
        this->clear();
        if (this->capacity() > 0) PoolMgr::Get<List>().Delete(std::move(*this));
    }
};

}  // namespace Wendrake
