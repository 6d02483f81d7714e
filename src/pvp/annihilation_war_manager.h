// The annihilation war, as the server tells it.
#pragma once

#include <cstdint>

struct AnnihilationWarMatchInfo {
    std::uint64_t ticketCooltimeMs = 0;  // after which a ticket comes back; 0 as long as nobody has told
};

class AnnihilationWarManager {
public:
    static AnnihilationWarManager& instance() {
        static AnnihilationWarManager manager;
        return manager;
    }
    AnnihilationWarMatchInfo matchInfo;
    int selectedAnnihilationWarId = 0;  // AnnihilationWars id
};
