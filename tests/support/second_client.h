// Another client, as other players have one: a process of its own that plays one of this program's tests on
// the server of the test that has started it.
//
//     SecondClient twin(app, "MatchTwin.*");
//     …
//     EXPECT_TRUE(twin.HasPassed());
#pragma once

#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <thread>

#include "server/game_server.h"
#include "support/test_application.h"

class SecondClient {
public:
    SecondClient(TestApplication& app, const std::string& test) : m_app(app) {
        ::setenv(serverKey, app.server().url().c_str(), 1);
        ::setenv("DAY", DateTime::UtcNow().ToString().c_str(), 1);  // both have the same clock
        for (const char* const share : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX", "GTEST_SHARD_STATUS_FILE"})
            ::unsetenv(share);  // the other client has but one test
        std::string program = "/proc/self/exe", filter = "--gtest_filter=" + test;
        char* arguments[] = {program.data(), filter.data(), nullptr};
        EXPECT_EQ(::posix_spawn(&m_process, "/proc/self/exe", nullptr, nullptr, arguments, environ), 0);
        ::unsetenv(serverKey);
    }
    ~SecondClient() {
        if (m_process == 0 || ::waitpid(m_process, nullptr, WNOHANG) != 0) return;
        ::kill(m_process, SIGKILL);
        ::waitpid(m_process, nullptr, 0);
    }
    // Nothing is heard of a client that hangs, though it stays connected.
    void Hang() const { ::kill(m_process, SIGSTOP); }
    void Wake() const { ::kill(m_process, SIGCONT); }
    bool HasPassed() {
        int status = -1;
        if (WaitLong(m_app, [&] { return ::waitpid(m_process, &status, WNOHANG) != 0; })) m_process = 0;
        return status == 0;
    }

    // Steps in real time until the condition holds, since the other client has its own clock. False after a
    // minute.
    bool WaitFor(const std::function<bool()>& condition) {
        using namespace std::chrono;
        constexpr milliseconds frame{5};
        for (const auto begin = steady_clock::now(); steady_clock::now() - begin < minutes(1);) {
            if (condition()) return true;
            m_app.Step(1, duration<double>(frame).count());
            std::this_thread::sleep_for(frame);
        }
        return false;
    }

    // The server's address for the test of the other client; null when that test runs by itself.
    static const char* server() { return std::getenv(serverKey); }
    // Waits longer than usual: on a busy machine the other client takes its time. For both sides.
    static bool WaitLong(TestApplication& app, const std::function<bool()>& condition) {
        return app.WaitUntil(condition) || app.WaitUntil(condition) || app.WaitUntil(condition);
    }

private:
    static constexpr const char* serverKey = "CLIENT_SECOND_SERVER";
    TestApplication& m_app;
    pid_t m_process = 0;
};
