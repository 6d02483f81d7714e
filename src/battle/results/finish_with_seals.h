// The base of result screens with missions: it shows the missions as seals, and the goods that were won.
#pragma once

#include "battle/results/finish_base.h"

class FinishWithSeals : public FinishBase {
protected:
    // Shows the seals that were won before, and then those of this battle.
    void ShowVictoryGrade(int grade) const;
    void ShowStampingEffect() const;
    void UpdateGoods(const JsonObject& reply) const;
    void ShowReplayFood(int food) const;

private:
    engine::Object* Seal(std::size_t place) const;
};
