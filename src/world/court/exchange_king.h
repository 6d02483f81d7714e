// Exchanging the lord and a town's mayor.
#pragma once

#include "engine/objects/callback.h"

class Reply;

namespace ExchangeKing {

// Asks whether to pay the food for the exchange, and asks again when the server has refused.
void Show(int townId, int kingId, int needFood, engine::Callback<void(const Reply&)> onChanged);

// TellNewLord and TellNewMayor tell the player about both changes: the first names the new lord first, the
// second the new mayor.
void TellNewLord(int townId, engine::Callback<void()> onConfirm);
void TellNewMayor(int townId);

}  // namespace ExchangeKing
