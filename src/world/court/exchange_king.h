// The lord and a town's mayor take each other's place.
#pragma once

#include "engine/objects/callback.h"

class Reply;

namespace ExchangeKing {

// Asks the player, who pays with food, and again when the server has refused.
void Show(int townId, int kingId, int needFood, engine::Callback<void(const Reply&)> onChanged);

// One change that has led to the other.
void TellNewLord(int townId, engine::Callback<void()> onConfirm);
void TellNewMayor(int townId);

}  // namespace ExchangeKing
