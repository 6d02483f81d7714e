// Comparable callbacks, and events that keep them in order.
#pragma once

#include <cstring>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/log.h"
#include "engine/ref.h"

namespace engine {

template <class Signature>
class Callback;

// A target and an operation. Two callbacks are equal when both are, so one that is made anew finds the old:
//     event.Add({this, &Panel::Refresh});  …  event.Remove({this, &Panel::Refresh});
// A target that is Living is watched: once it is gone, calling does nothing. A capturing lambda is equal only
// to its own copies; give it a Living owner when it touches one.
template <class Result, class... Args>
class Callback<Result(Args...)> {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class T, class Owner>
    requires std::derived_from<T, Owner> Callback(T* target, Result (Owner::*operation)(Args...))
        : Callback(target, operation, 0) {}
    template <class T, class Owner>
    requires std::derived_from<T, Owner> Callback(T* target, Result (Owner::*operation)(Args...) const)
        : Callback(target, operation, 0) {}

    template <class Call>
    requires(std::is_invocable_r_v<Result, Call&, Args...> && !std::same_as<std::decay_t<Call>, Callback>)
        Callback(Call&& call) {
        SetCall(std::forward<Call>(call));
    }
    // A lambda that ends with its owner.
    template <class T, class Call>
    requires(std::is_invocable_r_v<Result, Call&, Args...>&& std::derived_from<T, Living>)
        Callback(T* owner, Call&& call)
        : m_life(owner), m_watched(true), m_target(owner) {
        SetCall(std::forward<Call>(call));
    }

    explicit operator bool() const { return m_invoke && (!m_watched || m_life.IsAlive()); }
    // Whether its target was there once and is gone.
    bool IsOrphaned() const { return m_watched && !m_life.IsAlive(); }
    const void* target() const { return m_target; }

    Result operator()(Args... args) const {
        if (!*this) return Result();
        return m_invoke(*this, std::forward<Args>(args)...);
    }

    friend bool operator==(const Callback& a, const Callback& b) {
        return a.m_invoke == b.m_invoke && a.m_target == b.m_target && a.m_closure == b.m_closure &&
               std::memcmp(a.m_operation, b.m_operation, sizeof a.m_operation) == 0;
    }

private:
    template <class T, class Operation>
    Callback(T* target, Operation operation, int) : m_target(const_cast<std::remove_const_t<T>*>(target)) {
        static_assert(sizeof operation <= sizeof m_operation);
        std::memcpy(m_operation, &operation, sizeof operation);
        if constexpr (std::is_base_of_v<Living, T>) {
            m_life = AnyRef(target);
            m_watched = true;
        }
        m_invoke = [](const Callback& self, Args... args) -> Result {
            Operation call;
            std::memcpy(&call, self.m_operation, sizeof call);
            return (static_cast<T*>(self.m_target)->*call)(std::forward<Args>(args)...);
        };
    }

    template <class Call>
    void SetCall(Call&& call) {
        using Stored = std::decay_t<Call>;
        if constexpr (std::is_convertible_v<Stored, Result (*)(Args...)>) {  // comparable as it is
            Result (*function)(Args...) = call;
            if (!function) return;
            std::memcpy(m_operation, &function, sizeof function);
            m_invoke = [](const Callback& self, Args... args) -> Result {
                Result (*call)(Args...);
                std::memcpy(&call, self.m_operation, sizeof call);
                return call(std::forward<Args>(args)...);
            };
        } else {
            m_closure = std::make_shared<Stored>(std::forward<Call>(call));
            m_invoke = [](const Callback& self, Args... args) -> Result {
                const auto keep = self.m_closure;  // the call may drop this very callback
                return (*static_cast<Stored*>(keep.get()))(std::forward<Args>(args)...);
            };
        }
    }

    AnyRef m_life;
    bool m_watched = false;
    void* m_target = nullptr;
    std::byte m_operation[16] = {};
    std::shared_ptr<void> m_closure;
    Result (*m_invoke)(const Callback&, Args...) = nullptr;
};

// Takes a run-once callback out of its place before calling it, so that the call may set the next one.
template <class Result, class... Args, class... Given>
Result TakeAndCall(Callback<Result(Args...)>& callback, Given&&... args) {
    const auto taken = std::exchange(callback, nullptr);
    return taken(std::forward<Given>(args)...);
}

// Handlers in the order in which they were added. Raising walks a snapshot: a handler that is taken out
// meanwhile still runs, unless its target is gone; one that is added waits for the next raise. A handler's
// exception is logged and ends that handler only.
template <class... Args>
class Event {
public:
    using Handler = Callback<void(Args...)>;

    void Add(Handler handler) {
        if (handler) Own().push_back(std::move(handler));
    }
    // Takes out the newest equal handler; answers whether there was one.
    bool Remove(const Handler& handler) {
        if (!m_handlers) return false;
        for (std::size_t i = m_handlers->size(); i-- > 0;) {
            if ((*m_handlers)[i] == handler) {
                auto& own = Own();
                own.erase(own.begin() + static_cast<std::ptrdiff_t>(i));
                return true;
            }
        }
        return false;
    }
    void Clear() { m_handlers.reset(); }
    bool IsEmpty() const { return !m_handlers || m_handlers->empty(); }
    std::size_t size() const { return m_handlers ? m_handlers->size() : 0; }

    void Raise(Args... args) const {
        const auto snapshot = m_handlers;
        if (!snapshot) return;
        for (const Handler& handler : *snapshot) {
            if (handler) Guard("event handler", [&] { handler(args...); });
        }
    }

private:
    // The list for changing: a copy when a raise is walking it.
    std::vector<Handler>& Own() {
        if (!m_handlers) {
            m_handlers = std::make_shared<std::vector<Handler>>();
        } else if (m_handlers.use_count() > 1) {
            m_handlers = std::make_shared<std::vector<Handler>>(*m_handlers);
        }
        std::erase_if(*m_handlers, [](const Handler& handler) { return handler.IsOrphaned(); });
        return *m_handlers;
    }

    std::shared_ptr<std::vector<Handler>> m_handlers;
};

}  // namespace engine
