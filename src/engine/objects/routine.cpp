/*
 * Runs coroutines as tasks that the frame loop resumes. Scheduler::Start wraps a routine in a
 * task, Run resumes its innermost frame until that waits again or the outermost one returns, and
 * Step looks for waits of one phase that are over. Between runs, `top` names the frame to resume
 * and `wait` its condition, which usually lies inside that frame; awaiting and returning move
 * `top` along the chain of callers. End frees the outermost frame, and the frames that it awaits
 * go with it.
 */
#include "engine/objects/routine.h"

#include "engine/application.h"
#include "engine/log.h"
#include "engine/objects/object.h"

namespace engine {
namespace detail {

struct Task {
    Ref<Component> host;
    Frame* rootFrame = nullptr;
    std::coroutine_handle<> root;
    Frame* top = nullptr;  // the innermost frame, which waits or runs; none when the root has returned
    Wait* wait = nullptr;
    std::int64_t waitingSince = 0;  // frame in which the wait began
    bool running = false;
    bool stopped = false;
};

// Returning the caller's handle resumes it without deepening the stack. With no caller, the no-op
// coroutine makes resume() in Run return, and the empty `top` tells Run that the routine is
// through.
std::coroutine_handle<> Frame::Finish(Frame& frame) noexcept {
    frame.task->top = frame.caller;
    return frame.caller ? frame.caller->handle : std::noop_coroutine();
}

void Enter(Frame& caller, Frame& callee) {
    callee.caller = &caller;
    callee.task = caller.task;
    callee.task->top = &callee;
}

void Suspend(Frame& frame, Wait& wait) {
    frame.task->wait = &wait;
    frame.task->waitingSince = Application::instance().time().frame;
}

bool TimeReached::operator()() const {
    const Time& time = Application::instance().time();
    return (real ? time.sinceStart : time.now) >= due;
}

namespace {

// Frees the frame; those that it awaits lie inside it and go too.
void Free(std::coroutine_handle<>& place) { std::exchange(place, nullptr).destroy(); }

// Drops the frames whose own object is gone. Routines that awaited them go on at the next chance.
void DropDeadFrames(Task& task) {
    // The walk goes outwards, so the outermost dead frame is the one kept. If A awaits B, B awaits
    // C, and B and C are dead, B is freed with C inside it and A becomes `top`.
    Frame* dead = nullptr;
    for (Frame* frame = task.top; frame; frame = frame->caller) {
        if (frame->hasSelf && !frame->self.IsAlive()) dead = frame;
    }
    if (!dead) return;
    // The old wait may lie in the frame about to be freed, so the caller gets one that outlives it
    // and is over at once.
    static Pause<decltype(atOnce)> released(atOnce);
    task.top = dead->caller;
    task.wait = &released;
    // Empties the awaiter's handle, which makes its await_resume give an empty answer. For the
    // outermost frame that handle is `root`, so the task has ended.
    Free(*dead->place);
}

}  // namespace
}  // namespace detail

using detail::Task;
using Phase = detail::Wait::Phase;

detail::Pause<detail::TimeReached> Seconds(float seconds) {
    return detail::Pause(detail::TimeReached{Application::instance().time().now + seconds, false});
}

detail::Pause<detail::TimeReached> RealSeconds(float seconds) {
    return detail::Pause(detail::TimeReached{Application::instance().time().sinceStart + seconds, true});
}

bool RoutineHandle::IsRunning() const { return m_task && m_task->root && !m_task->stopped; }

void RoutineHandle::Stop() {
    if (m_task) Scheduler::End(*m_task);
}

Scheduler::~Scheduler() {
    for (const auto& task : m_tasks) End(*task);
}

RoutineHandle Scheduler::Start(Component& host, Routine routine) {
    RoutineHandle handle;
    if (!Ref<Component>(&host) || !host.object().IsActive()) {
        LogWarning("routine not started: " + host.object().name() + " is inactive");
        return handle;
    }
    const auto task = std::make_shared<Task>();
    task->host = &host;
    task->rootFrame = task->top = routine.m_promise;
    task->rootFrame->task = task.get();
    task->rootFrame->place = &task->root;
    task->root = std::exchange(routine.m_frame, nullptr);
    m_tasks.push_back(task);
    handle.m_task = task;
    Run(*task);
    return handle;
}

void Scheduler::Run(Task& task) {
    task.wait = nullptr;
    task.running = true;
    task.top->handle.resume();
    task.running = false;
    if (task.top && !task.stopped) return;  // waits again
    // An inner exception arrives here if no awaiting routine caught it. It lies in the frame, so
    // it is reported before End frees that.
    if (!task.top && task.rootFrame->error) {
        Guard("routine", [&] { std::rethrow_exception(task.rootFrame->error); });
    }
    End(task);
}

void Scheduler::Step(Phase phase) {
    RunDue(phase);
    RunDue(Phase::routineEnd);
    std::erase_if(m_tasks, [](const auto& task) { return !task->root; });
}

void Scheduler::RunDue(Phase phase) {
    const std::int64_t now = Application::instance().time().frame;
    for (bool again = true; again;) {
        again = false;
        const std::size_t count = m_tasks.size();  // routines that start meanwhile have already run to their
                                                   // first wait
        for (std::size_t i = 0; i < count; ++i) {
            const auto task = m_tasks[i];
            if (!task->root || task->running) continue;
            detail::DropDeadFrames(*task);
            if (!task->root || !task->wait || task->wait->phase != phase) continue;
            // NextFrame awaited in frame 10 is passed over for the rest of frame 10 and resumed in
            // frame 11 at the earliest.
            if (phase == Phase::update && task->waitingSince == now) continue;
            bool over = true;
            Guard("condition of a routine", [&] { over = task->wait->IsOver(); });
            if (!over) continue;
            Run(*task);
            again = phase == Phase::routineEnd;  // routines that end may release others
        }
    }
}

void Scheduler::StopAll(const Component& host) {
    for (std::size_t i = 0; i < m_tasks.size(); ++i) {
        if (const auto task = m_tasks[i]; task->host == &host) End(*task);
    }
}

void Scheduler::DropDead() {
    for (std::size_t i = 0; i < m_tasks.size(); ++i) {
        const auto task = m_tasks[i];
        if (!task->root || task->running) continue;
        if (!task->host) {
            End(*task);
        } else {
            detail::DropDeadFrames(*task);
        }
    }
}

// Ends a task: at once while it waits, after its next wait while it runs.
void Scheduler::End(Task& task) {
    task.stopped = true;
    // A running frame can't be destroyed under itself. Run sees the flag when resume() returns,
    // and calls End again.
    if (task.running || !task.root) return;
    task.top = nullptr;
    detail::Free(task.root);
}

}  // namespace engine
