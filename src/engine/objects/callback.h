// Comparable callbacks, and events that keep them in order.
#pragma once

#include <cstring>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/log.h"
#include "engine/objects/ref.h"

namespace engine {

// The part of callbacks and events that doesn't depend on their arguments is compiled once.
namespace detail {

struct Bound {
    AnyRef life;
    bool isWatched = false;
    void* target = nullptr;
    std::byte operation[16] = {};
    std::shared_ptr<void> closure;
    void (*invoke)() = nullptr;  // cast back to its type by the callback

    bool IsOrphaned() const { return isWatched && !life.IsAlive(); }
    bool IsCallable() const { return invoke && !IsOrphaned(); }
    friend bool operator==(const Bound& a, const Bound& b);
};

class Handlers {
public:
    using List = std::vector<Bound>;

    void Add(Bound handler);
    bool Remove(const Bound& handler);
    void Clear() { m_list.reset(); }
    std::size_t size() const { return m_list ? m_list->size() : 0; }
    std::shared_ptr<const List> Snapshot() const { return m_list; }

private:
    List& Own();  // gives the list for a change: a copy while an event is being raised

    std::shared_ptr<List> m_list;
};

}  // namespace detail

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
    requires std::derived_from<T, Owner> Callback(T* target, Result (Owner::*operation)(Args...)) {
        SetOperation(target, operation);
    }
    template <class T, class Owner>
    requires std::derived_from<T, Owner> Callback(T* target, Result (Owner::*operation)(Args...) const) {
        SetOperation(target, operation);
    }

    template <class Call>
    requires(std::is_invocable_r_v<Result, Call&, Args...> && !std::same_as<std::decay_t<Call>, Callback>)
        Callback(Call&& call) {
        SetCall(std::forward<Call>(call));
    }
    // A lambda that is dropped with its owner.
    template <class T, class Call>
    requires(std::is_invocable_r_v<Result, Call&, Args...>&& std::derived_from<T, Living>)
        Callback(T* owner, Call&& call) {
        SetTarget(owner);
        SetCall(std::forward<Call>(call));
    }

    explicit operator bool() const { return m_bound.IsCallable(); }
    // Whether the callback's target was there once and is gone.
    bool IsOrphaned() const { return m_bound.IsOrphaned(); }
    const void* target() const { return m_bound.target; }

    Result operator()(Args... args) const { return Call(m_bound, std::forward<Args>(args)...); }

    friend bool operator==(const Callback&, const Callback&) = default;

private:
    template <class...>
    friend class Event;
    using Bound = detail::Bound;
    using Invoke = Result (*)(const Bound&, Args...);

    static Result Call(const Bound& bound, Args... args) {
        if (!bound.IsCallable()) return Result();
        return reinterpret_cast<Invoke>(bound.invoke)(bound, std::forward<Args>(args)...);
    }

    void SetInvoke(Invoke invoke) { m_bound.invoke = reinterpret_cast<void (*)()>(invoke); }

    template <class T>
    void SetTarget(T* target) {
        m_bound.target = const_cast<std::remove_const_t<T>*>(target);
        if constexpr (std::is_base_of_v<Living, T>) {
            m_bound.life = AnyRef(target);
            m_bound.isWatched = true;
        }
    }

    template <class T, class Operation>
    void SetOperation(T* target, Operation operation) {
        SetTarget(target);
        static_assert(sizeof operation <= sizeof m_bound.operation);
        std::memcpy(m_bound.operation, &operation, sizeof operation);
        SetInvoke([](const Bound& bound, Args... args) -> Result {
            Operation call;
            std::memcpy(&call, bound.operation, sizeof call);
            return (static_cast<T*>(bound.target)->*call)(std::forward<Args>(args)...);
        });
    }

    template <class Call>
    void SetCall(Call&& call) {
        using Stored = std::decay_t<Call>;
        // functions without captures are comparable as they are
        if constexpr (std::is_convertible_v<Stored, Result (*)(Args...)>) {
            Result (*function)(Args...) = call;
            if (!function) return;
            std::memcpy(m_bound.operation, &function, sizeof function);
            SetInvoke([](const Bound& bound, Args... args) -> Result {
                Result (*call)(Args...);
                std::memcpy(&call, bound.operation, sizeof call);
                return call(std::forward<Args>(args)...);
            });
        } else {
            m_bound.closure = std::make_shared<Stored>(std::forward<Call>(call));
            SetInvoke([](const Bound& bound, Args... args) -> Result {
                const auto keep = bound.closure;  // the call may replace this very callback
                return (*static_cast<Stored*>(keep.get()))(std::forward<Args>(args)...);
            });
        }
    }

    Bound m_bound;
};

// Takes a run-once callback out of its place before calling it, so that the call may set the next one.
template <class Result, class... Args, class... Given>
Result TakeAndCall(Callback<Result(Args...)>& callback, Given&&... args) {
    const auto taken = std::exchange(callback, nullptr);
    return taken(std::forward<Given>(args)...);
}

// An event calls its handlers, the oldest first. They may add and remove others meanwhile, which counts from
// the next time on. Handlers whose target is gone are passed over. A handler's exception is logged and ends
// that handler only.
template <class... Args>
class Event {
public:
    using Handler = Callback<void(Args...)>;

    void Add(Handler handler) { m_handlers.Add(std::move(handler.m_bound)); }
    // Takes out the newest equal handler; answers whether there was one.
    bool Remove(const Handler& handler) { return m_handlers.Remove(handler.m_bound); }
    void Clear() { m_handlers.Clear(); }
    bool IsEmpty() const { return size() == 0; }
    std::size_t size() const { return m_handlers.size(); }

    void Raise(Args... args) const {
        const auto snapshot = m_handlers.Snapshot();
        if (!snapshot) return;
        for (const detail::Bound& handler : *snapshot) {
            if (handler.IsCallable()) Guard("event handler", [&] { Handler::Call(handler, args...); });
        }
    }

private:
    detail::Handlers m_handlers;
};

}  // namespace engine
