// Guilds and the guild siege war.
#pragma once

#include "core/enum.h"

namespace EnumData {

// Declares enumerations for guilds and their siege war, each keeping its member list as text for
// conversion to and from names. Members without a number count up from the one before, so
// inserting one shifts the codes behind it, and renaming one changes the text that parses. Counts
// such as Num and MemberJobCount are members like the rest and convert like them. Where two share
// a value, as Common and Valid do with 8, the first declared gives the text.
ENUM(GuildEmblemType, Normal, GuildWarReward)
ENUM(GuildAcceptType, auto_, review, never)
// The characters by which a job travels.
ENUM(GuildJopType, Independent = 48, Commander = 49, Adviser = 50, General = 51, Admiral = 52, Npc = 53,
     Applicant = 122, MemberJobCount = 4)
ENUM(GuildPermission, AcceptJoin, Ban, Mark, Motd, JoinCondition, Quit, Dismiss, Present, SiegeWarRegist,
     SiegeWarMng, SummonRaidAwaken, ChangeName, ReserveRaidAwaken, ManageBoard, Num)
ENUM(GuildMemberSortType, Name, Job, Rank, Point, BattlePoint, ActionDate, JoinDate, Contribution, Custom,
     RaidRage, WeeklyRaidRage, WeeklyContribution, BeforeWeeklyContribution, CompetitionTierName,
     CompetitionRank, CompetitionPoint, CompetitionWinningPoint, BeforeWeeklyRaidRage, None, ActivityPoint,
     WeeklyActivityPoint, BeforeWeeklyActivityPoint)
ENUM(GuildSiegeWarOrderType, DefenceSetting, Defence, Recon, Attack)
ENUM(GuildFacilityType, Fortress, Dependency, UnitReinforce, Tower, Barracks, Obstacle, SpecialEffect, Num)
ENUM(GuildSiegeObjectType, Tower, Barracks, Soldier, Obstacle, Facility, Headquarters, InnerCastle, Unit)
ENUM(GuildSiegeFacilitySlot, LeftFortress = 0, RightFortress = 1, LeftDependency = 2, RightDependency = 3,
     LeftFree1 = 4, LeftFree2 = 5, RightFree1 = 6, RightFree2 = 7, Common = 8, Valid = 8, Invalid = 999)
ENUM(GuildSiegeFacilitySlotType, Fortress, Dependent, Free, Common)
ENUM(GuildSiegeBuildingEffectTargetType, ByType, ByID)

}  // namespace EnumData
