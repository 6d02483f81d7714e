/*
 * Decides what a guild member may do. GetPermission is a fixed table from an office and a right to
 * yes or no; the HasPermission overloads narrow it by the siege war option and by the player's own
 * membership. The limits on offices and the rule of succession don't use that table.
 */
#include "guild/guild_permission.h"

#include "core/game_time.h"
#include "guild/guild_manager.h"
#include "player/user_options.h"

namespace GuildPermission {

bool GetPermission(Job job, Right permission) {
    switch (permission) {
        case AcceptJoin:
        case SiegeWarRegist:
        case SiegeWarMng:
        case SummonRaidAwaken:
        case ManageBoard:
            return job == Job::Commander || job == Job::Adviser || job == Job::General;
        case Ban:
        case Mark:
        case Motd:
        case JoinCondition:
        case Dismiss:
        case Present:
        case ChangeName:
        case ReserveRaidAwaken:
            return job == Job::Commander;
        case Quit:
            // The commander isn't listed, so the table refuses that office the right to quit.
            return job == Job::Adviser || job == Job::General || job == Job::Admiral;
        default:
            return false;
    }
}

std::optional<int> GetMaxJobMemberNum(Job job) {
    if (job == Job::Commander) return 1;
    if (job == Job::Adviser || job == Job::General) return 2;
    return {};
}

bool MaySucceed(Job job, DateTime commanderPlayed, DateTime now, bool hasAdviser, bool hasGeneral) {
    // Only the date counts, not the hour: last play on 1 March at 18:00 GMT gives since = 16 March
    // 00:00, and isLate turns true after 19 March 00:00.
    const DateTime since = Util::GetGMTTime(commanderPlayed).date() + TimeSpan::FromDays(15);
    now = Util::GetGMTTime(now);
    if (now <= since) return false;
    const bool isLate = now > since + TimeSpan::FromDays(3);
    switch (job) {
        case Job::Adviser:
            return true;
        case Job::General:
            return hasAdviser || isLate;
        case Job::Admiral:
            return (!hasAdviser && !hasGeneral) || isLate;
        default:
            return false;
    }
}

bool HasPermission(Job job, Right permission) {
    const bool isOfSiege = permission == SiegeWarRegist || permission == SiegeWarMng;
    return GetPermission(job, permission) && (!isOfSiege || UserOptions::instance().guildSiegeWarEnable);
}

bool HasPermission(Right permission) {
    const GuildMember* const me = GuildManager::myInfo();
    return me && me->isGuildMember() && HasPermission(me->guildJob, permission);
}

}  // namespace GuildPermission
