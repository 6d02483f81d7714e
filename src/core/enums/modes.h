// Competitive modes: rankings, battle field, arena, multiplay and voice chat.
#pragma once

#include "core/enum.h"

namespace EnumData {

// Rankings, tiers and statistics.
ENUM(rankGroup, User, Guild)
ENUM(rankType, Indicator, Annihilation, Competition, Sham, Title, GuildWar)
ENUM(rankTab, current, lastWeek)
ENUM(rankRewardTargetType, grade, percent)
ENUM(rankUpdateType, Day = 1, OneWeek = 2, TwoWeeks = 3, Month = 4, Season = 5)
ENUM(rankUpdateDayOfWeek, NA, Mon, Tue, Wed, Thu, Fri, Sat, Sun)
ENUM(TierType, Annihilation, Raid, Competition)
ENUM(TierRangeType, Point, Percentage)
ENUM(LeagueType, None, AnnihilationWar)
// Single bits.
ENUM(PvpStatType, Season = 1, Total = 2, Attack = 4, Defense = 8, AllStance = 16, Win = 32, Lose = 64)
FLAGS_ENUM(CompetitionStatType, Season = 1, Total = 2, Win = 4, Lose = 8)
ENUM(PvpUnitStatisticsType, All, TopRanker, Support, SupportTopRanker)

// Battle field.
ENUM(BattleFieldDefenseMode, None, ReadyArrange, Arrange, ReadyMove, Move)
ENUM(BattleFieldRewardType, None, FoodsHourly, SilverHourly, EnhanceTicketHourly, EnhanceKeeperHourly,
     GoldHourly, TreasureCreateTicketHourly)
ENUM(WaitIndexType, Error, Entrance)
ENUM(BattleFieldUnitType, Random, Tanker, Melee, Projectile, Magical, Healer, MAX)
// Power levels.
ENUM(BattleFieldMatchingUserPower, Weak = 10000, Normal = 15000, Strong = 15001)
ENUM(BattleFieldAreaType, UserUnitArea0 = 0, UserUnitArea1 = 1, UserUnitArea2 = 2, UserUnitArea3 = 3,
     UserUnitArea4 = 4, UserUnitArea5 = 5, SoldierArea = 99)
ENUM(BattleFieldSearchType, Neutral, Occupied)

// Arena.
ENUM(ArenaState, Open, Fail, GiveUp, Complete, ClosedByAdmin, ConfirmClosedByUser)
ENUM(ArenaGloalPassiveType, None, All, Own, Enemy)
ENUM(ArenaPassiveType, None, Own, Enemy, Handicap)
ENUM(ArenaLockState, Unlock, CompleteLock, Lock)
ENUM(ArenaSpeechType, None, BattleStart, Win)
ENUM(ArenaPresetType, Preset = 1, Bonus = 2)

// Real-time multiplay and voice chat.
ENUM(UserSpellType, ChangeHP, ChangeBuff, ChangeDebuff, ChangeOrdering, PauseTurn, SwapSlot)
ENUM(MultiplayUserState, Online, Offline, Matching, Battle, Watching, Replay, Unstable, FriendlyWaiting)
ENUM(MultiplayWatchUnableReason, UnabledByHost, HostDisconnected, HostBattleEnd, Full, AlreadyWatching,
     HostJoinFriendlyMatch, WatchOtherPlayer)
ENUM(MultiplayInviteUnableReason, None, UnableStatus, NotLobby, Denied, DeniedByFriendlyMatch, AlreadyDenied,
     RoomIsFull, Cancel, HostJoinFriendlyMatch)
ENUM(MultiplayState, NoMatchingInfo, InvalidBattlePlayData, MyBattleEnd, OpponentBattleEnd)
ENUM(MultiplayWatchEndReason, UserLeaved, AllPlayerDisconnected, UnabledByHost, HostDisconnected, HostQuit,
     BattleDesynced, HostJoinFriendlyMatch, WatchOtherPlayer)
ENUM(MultiplayBattleResult, None, NoGame, Win, Lose, Retreat, Disconnected)
ENUM(MultiplayShareMode, Replay, Watch)
ENUM(MultiplayEarlyRetreatReason, None, Turn, UnitDead)
ENUM(QueueSlotActionType, Add, Except, Change)
ENUM(Brawl_Unit_State, Fight, Queue_Hide, Queue, Queue_Rest, Support)
ENUM(FriendlyMatchingRoomState, Lobby, Battle)
ENUM(FriendlyMatchingError, None, InvalidRoomId, AlreadyJoin, RoomIsFull, BattleState, Kickedout, NotHost,
     NoMember)
ENUM(UserInfoOpenRange, All, Guild, None)
ENUM(VoiceChatUseScene, Setting, Competition, GuildWar)
ENUM(VoiceChatCompetitionChannel, MyWatcher)
ENUM(VoiceChatGuildWarChannel, MyGuild)
FLAGS_ENUM(VoiceChatConfig, Enabled = 1, Competition = 2, GuildWar = 4)

}  // namespace EnumData
