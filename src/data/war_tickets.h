// The tickets for annihilation wars, which come back by themselves. The client shows them, and the server
// counts them.
#pragma once

#include <algorithm>
#include <cstdint>

struct WarTickets {
    int held = 0;
    std::uint64_t since = 0;  // the wait for the next ticket began then, in Unix milliseconds

    // Adds what has come back until now, one after each cooltime. No ticket is waited for while there are
    // most.
    void Recharge(std::uint64_t now, std::uint64_t cooltime, int most) {
        if (since == 0 || held >= most) {
            since = now;
        } else if (cooltime > 0 && now > since) {
            const std::uint64_t charged = (now - since) / cooltime;
            held += static_cast<int>(std::min(charged, static_cast<std::uint64_t>(most - held)));
            since += cooltime * charged;
        }
    }
};
