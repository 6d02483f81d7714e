// Rules of guilds that several screens share.
#pragma once

#include <string>
#include <string_view>

struct GuildPresentHistory;

namespace GuildManager {

// Whether a text is valid; if not, the player is told what is wrong.
bool ValidateGuildName(const std::string& guildName);
bool ValidateRecruitMsg(const std::string& recruitMsg, int limitLength);

// How an entry of the present log came about: a key of the texts.
std::string_view GetPresentTypeText(const GuildPresentHistory& history);
std::string GetDonationExpireDate();

}  // namespace GuildManager
