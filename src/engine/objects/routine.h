// Routines: operations that wait across frames.
//
//     Routine TownPanel::Harvest() {
//         co_await Seconds(0.5f);
//         co_await m_coins->FlyTo(m_purse);    // another routine; its exceptions come through
//     }
//     StartRoutine(Harvest());                 // runs at once up to the first wait
//
// A routine ends with its host, and when the host's object goes inactive. A routine that is a member function
// of something Living ends with that too; whoever waits for it goes on. Take parameters by value: references
// would outlive their owners. No capturing lambdas, no co_await inside catch.
#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/objects/ref.h"

namespace engine {

class Component;

namespace detail {

struct Task;

// The state of a routine's frame.
struct Frame {
    AnyRef self;  // the object whose member function the routine is
    bool hasSelf = false;
    std::coroutine_handle<> handle;
    Frame* caller = nullptr;                   // the frame that awaits this one
    std::coroutine_handle<>* place = nullptr;  // where the awaiting caller, or the task, keeps this frame
    Task* task = nullptr;
    std::exception_ptr error;

    Frame() = default;
    template <class Self, class... Args>
    explicit Frame(Self& self, Args&...) {
        if constexpr (std::derived_from<std::remove_const_t<Self>, Living>) {
            this->self = AnyRef(&self);
            hasSelf = true;
        }
    }

    std::suspend_always initial_suspend() noexcept { return {}; }
    struct Final {
        bool await_ready() noexcept { return false; }
        template <class Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> handle) noexcept {
            return Finish(handle.promise());
        }
        void await_resume() noexcept {}
    };
    Final final_suspend() noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }

    // Hands control back to the caller, or ends the task.
    static std::coroutine_handle<> Finish(Frame& frame) noexcept;
};

// Asked before a waiting routine is resumed. Lies in the waiting frame.
struct Wait {
    enum class Phase { update, fixedStep, endOfFrame, routineEnd };
    Phase phase = Phase::update;
    virtual bool IsOver() = 0;

protected:
    ~Wait() = default;
};

void Enter(Frame& caller, Frame& callee);
void Suspend(Frame& frame, Wait& wait);

}  // namespace detail

// The result type of a coroutine that waits: RoutineOf<Reply> answers a Reply to the routine that awaits it.
// If it is dropped with its object, the answer is an empty one.
template <class T = void>
class RoutineOf {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    RoutineOf(RoutineOf&& other) noexcept
        : m_frame(std::exchange(other.m_frame, nullptr)), m_promise(other.m_promise) {}
    RoutineOf& operator=(RoutineOf&&) = delete;
    ~RoutineOf() {
        if (m_frame) m_frame.destroy();
    }

    bool await_ready() const { return !m_frame; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> caller) {
        m_promise->place = &m_frame;
        detail::Enter(caller.promise(), *m_promise);
        return m_frame;
    }
    T await_resume() {
        if (!m_frame) return T();  // dropped
        if (m_promise->error) std::rethrow_exception(m_promise->error);
        if constexpr (!std::is_void_v<T>) return std::move(*m_promise->value);
    }

private:
    friend class Scheduler;
    explicit RoutineOf(promise_type& promise) : m_frame(Handle::from_promise(promise)), m_promise(&promise) {
        promise.handle = m_frame;
    }

    std::coroutine_handle<> m_frame;
    promise_type* m_promise;
};

template <class T>
struct RoutineOf<T>::promise_type : detail::Frame {
    using Frame::Frame;
    std::optional<T> value;
    RoutineOf get_return_object() { return RoutineOf(*this); }
    template <class Given>
    void return_value(Given&& given) {
        value.emplace(std::forward<Given>(given));
    }
};

template <>
struct RoutineOf<void>::promise_type : detail::Frame {
    using Frame::Frame;
    RoutineOf get_return_object() { return RoutineOf(*this); }
    void return_void() {}
};

using Routine = RoutineOf<void>;

// A started routine. Awaiting it waits for its end, however it ends.
class RoutineHandle {
public:
    bool IsRunning() const;
    void Stop();

    class Ended;
    Ended operator co_await() const;

private:
    friend class Scheduler;
    std::shared_ptr<detail::Task> m_task;
};

namespace detail {

template <class Condition>
struct Pause final : Wait {
    Condition condition;
    explicit Pause(Condition condition, Phase phase = Phase::update) : condition(std::move(condition)) {
        this->phase = phase;
    }
    bool IsOver() override { return condition(); }
    bool await_ready() const { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) {
        Suspend(handle.promise(), *this);
    }
    void await_resume() {}
};

struct TimeReached {
    double due;
    bool real;
    bool operator()() const;
};

inline constexpr auto atOnce = [] { return true; };

}  // namespace detail

class RoutineHandle::Ended final : public detail::Wait {
public:
    explicit Ended(RoutineHandle routine) : m_routine(std::move(routine)) { phase = Phase::routineEnd; }
    bool IsOver() override { return !m_routine.IsRunning(); }
    bool await_ready() { return IsOver(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) {
        detail::Suspend(handle.promise(), *this);
    }
    void await_resume() {}

private:
    RoutineHandle m_routine;
};
inline RoutineHandle::Ended RoutineHandle::operator co_await() const { return Ended(*this); }

// Things that a routine can wait for. No wait is over in the frame in which it began, except for the last
// two.
inline auto NextFrame() { return detail::Pause(detail::atOnce); }
detail::Pause<detail::TimeReached> Seconds(
    float seconds);  // of game time: slowed, hurried and paused with it
detail::Pause<detail::TimeReached> RealSeconds(float seconds);
template <std::predicate Condition>
auto Until(Condition condition) {
    return detail::Pause(std::move(condition));
}
template <std::predicate Condition>
auto While(Condition condition) {
    return detail::Pause([condition = std::move(condition)]() mutable { return !condition(); });
}
inline auto EndOfFrame() { return detail::Pause(detail::atOnce, detail::Wait::Phase::endOfFrame); }
inline auto FixedStep() { return detail::Pause(detail::atOnce, detail::Wait::Phase::fixedStep); }

// Runs waiting routines. Each application has one scheduler.
class Scheduler {
public:
    ~Scheduler();

    RoutineHandle Start(Component& host, Routine routine);
    // Resumes routines in the order of starting, if their wait belongs to the phase and is over.
    void Step(detail::Wait::Phase phase);
    void StopAll(const Component& host);
    // Frees the frames whose objects are gone. Called before the memory of those objects goes.
    void DropDead();

private:
    friend class RoutineHandle;
    void Run(detail::Task& task);
    void RunDue(detail::Wait::Phase phase);
    static void End(detail::Task& task);

    std::vector<std::shared_ptr<detail::Task>> m_tasks;
};

}  // namespace engine
