// A value that no object holds, but that is about the player who is logged in: whoever logs in next on this
// device finds it as it was at first. Everything else about a player belongs to a manager (core/singleton.h)
// or to the player's records, which a restart drops.
//
//     static inline OfPlayer<std::string> ms_whisperToName;
#pragma once

#include <utility>

class ValueOfPlayer {
public:
    static void ForgetAll() {  // called by each restart
        for (ValueOfPlayer* each = s_first; each; each = each->m_next) each->Forget();
    }

protected:
    ValueOfPlayer() : m_next(std::exchange(s_first, this)) {}
    ~ValueOfPlayer() = default;

private:
    virtual void Forget() = 0;

    static inline ValueOfPlayer* s_first = nullptr;
    ValueOfPlayer* const m_next;
};

template <class T>
class OfPlayer final : ValueOfPlayer {
public:
    T& operator*() { return m_value; }
    T* operator->() { return &m_value; }
    operator T&() { return m_value; }
    void operator=(T value) { m_value = std::move(value); }

private:
    void Forget() override { m_value = T(); }

    T m_value{};
};
