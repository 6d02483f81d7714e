// The four sacred beasts, in the order of their tabs.
#pragma once

#include "core/enums/items.h"
#include "core/enums/missions.h"
#include "core/enums/world.h"
#include "player/user_options.h"

// Keeps what the raid screens need to know of a beast in one fixed table. They come to a row by
// the raid's number through Of or by the name of a clicked tab through OfTab, and ask IsOffered,
// which reads the player's options anew at each call.
struct RaidBoss {
    EnumData::RaidType type;
    const char* button;  // the beast's tab
    bool UserOptions::*isEnabled;
    EnumData::RaidStuffType soul, stele;
    EnumData::AchievementCategory achievements;

    bool IsOffered() const { return UserOptions::instance().*isEnabled; }

    static const RaidBoss all[4];
    // The number is the position plus one, so 3 gives all[2]. Numbers outside 1 to 4 are clamped:
    // 0 gives the first beast, 5 the last.
    static const RaidBoss& Of(int raidType) { return all[std::clamp(raidType, 1, 4) - 1]; }
    static const RaidBoss* OfTab(std::string_view button) {
        // Compares the text of the names. A tab that belongs to no beast gives null.
        const auto found = std::ranges::find(all, button, &RaidBoss::button);
        return found == std::end(all) ? nullptr : found;
    }
};

// Of counts on this order. The table stands outside the struct because RaidBoss is incomplete
// until its closing brace.
inline constexpr RaidBoss RaidBoss::all[4] = {
    {EnumData::RaidType::BLUE_DRAGON, "BtnBlueDragon", &UserOptions::raidBlueDragonEnable,
     EnumData::RaidStuffType::BLUEDRAGON_SOUL, EnumData::RaidStuffType::BLUEDRAGON_STELE,
     EnumData::AchievementCategory::BlueDragon},
    {EnumData::RaidType::VERMILION_BIRD, "BtnVermilionBird", &UserOptions::raidVermilionBirdEnable,
     EnumData::RaidStuffType::VERMILIONBIRD_SOUL, EnumData::RaidStuffType::VERMILIONBIRD_STELE,
     EnumData::AchievementCategory::VermilionBird},
    {EnumData::RaidType::WHITE_TIGER, "BtnWhiteTiger", &UserOptions::raidWhiteTigerEnable,
     EnumData::RaidStuffType::WHITETIGER_SOUL, EnumData::RaidStuffType::WHITETIGER_STELE,
     EnumData::AchievementCategory::WhiteTiger},
    {EnumData::RaidType::BLACK_TORTOISE, "BtnBlackTortoise", &UserOptions::raidBlackTortoiseEnable,
     EnumData::RaidStuffType::BLACKTORTOISE_SOUL, EnumData::RaidStuffType::BLACKTORTOISE_STELE,
     EnumData::AchievementCategory::BlackTortoise}};
