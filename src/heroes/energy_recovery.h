// Gold gives tired heroes their energy back.
#pragma once

#include "ui/popups/consuming_popups.h"

namespace EnergyRecovery {

int PriceOf(int missingEnergy);  // of all heroes together

// Asks for all of them, by their names when they are few.
engine::RoutineOf<bool> Offer(std::vector<std::uint64_t> unitSrls);

// Asks, and has the server do it. False when the player or the server says no.
engine::RoutineOf<bool> Recover(PaymentQuestion question, std::vector<std::uint64_t> unitSrls, int gold);

// The same without a question.
engine::RoutineOf<bool> Pay(std::vector<std::uint64_t> unitSrls, int gold);

}  // namespace EnergyRecovery
