// Features that a player's research and VIP rank open: conveniences, discounts, daily limits. A feature is a
// row of the tables Teches or VipFeatures and goes by its Korean name or its id:
//
//     if (Features::Manager::IsEnabled("전체징수")) …
//     price -= price * Features::Manager::GetValue(2400019) / 100;
//
// An unknown feature is closed and worth 0. Player 0 is the player of this client.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/texts/localized_text.h"

struct Tech;
struct VipFeature;

namespace Features {

struct Row {
    const Tech* tech = nullptr;  // either the technology or the VIP feature, or none
    const VipFeature* vip = nullptr;

    Row(int id);
    Row(std::string_view name);
    Row(const char* name) : Row(std::string_view(name)) {}
};

namespace Manager {

bool IsEnabled(Row feature, std::uint64_t uid = 0);
int GetValue(Row feature, std::uint64_t uid = 0);
int GetTechLevel(int techId, std::uint64_t uid);  // 0 for a technology that isn't researched
// The message for a player whose VIP rank is too low.
LocalizedText GetLockedMessage(Row feature);
// The VIP rank from which the feature is worth so much; 1 before the player's data has come.
int GetLevelWithValue(Row feature, int value);

}  // namespace Manager

// The value of a technology at that level.
int ValueAtLevel(const Tech& tech, int level);
int ValueAtLevel(const VipFeature& feature, int vipLevel);
int LevelWithValue(const VipFeature& feature, int value);

}  // namespace Features
