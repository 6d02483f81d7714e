// Restoring the energy of tired heroes for gold.
#pragma once

#include "ui/popups/consuming_popups.h"

namespace EnergyRecovery {

int PriceOf(int missingEnergy);  // `missingEnergy` is the sum for all heroes

// Asks whether to restore these heroes for gold; the question names them when they are few.
engine::RoutineOf<bool> Offer(std::vector<std::uint64_t> unitSrls);

// Asks the player, and then restores the heroes. False when the player or the server refuses.
engine::RoutineOf<bool> Recover(PaymentQuestion question, std::vector<std::uint64_t> unitSrls, int gold);

// Restores the heroes without asking.
engine::RoutineOf<bool> Pay(std::vector<std::uint64_t> unitSrls, int gold);

}  // namespace EnergyRecovery
