// Remembers the state before each run of a command, so that the run can be taken back. A scene with the
// script's menu on is played again and again, and its commands run each time: each run leaves what was before
// it, and the latest is taken back first.
#pragma once

#include <utility>
#include <vector>

template <class T>
class RunMemory {
public:
    void Note(T before) { m_runs.push_back(std::move(before)); }
    T Take() {  // an empty value when no run is noted
        if (m_runs.empty()) return {};
        T before = std::move(m_runs.back());
        m_runs.pop_back();
        return before;
    }

private:
    std::vector<T> m_runs;
};
