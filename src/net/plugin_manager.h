// The one place through which the game reaches the services of its platform.
#pragma once

#include <string>
#include <string_view>

#include "core/enums/items.h"
#include "core/enums/platform.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"

struct GeneralStat;
struct GuildShop;

ENUM(ZorvikPushType, KIVPUSH, HARVEST_FULL, FREE_TREASUREBOX_AVAILABLE, BATTLEFIELD_PLUNDERED,
     RAIDAWAKEN_SUMMONED, RAIDAWAKEN_SUCCESS, RAIDAWAKEN_FAILED, TOWN_FALLEN, INSTANCE_EXPEDITION_COMPLETE,
     WORLDBOSS_CONTRIBUTION, WORLDBOSS_INSTANCE, WORLDBOSS_REWARD_BEGIN, WORLDBOSS_REWARD_END)

namespace PluginManager {

// ---- The publisher's account

enum class AccountResult {
    failed,
    succeeded,
    authCrash,  // the account must be logged in anew
    canceled,
    maintenance
};

// The account that is logged in: the player's number, the proof for the game server, the account's code.
// Before a login the first two are those that the installation sets.
inline std::string BRXqbsn, BRXKivToken, BRXCode;
inline std::string BRXCountryCode;  // the player's country, in two letters

void BRXSetEntrance();
engine::Routine GetCountryFromServer();
engine::RoutineOf<AccountResult> EnterKivReq();
engine::RoutineOf<AccountResult> GetUserInfoReq();
engine::RoutineOf<AccountResult> LoginReq();  // shows the login, then gets the account's data
void LogoutReq();                             // restarts the client
engine::RoutineOf<AccountResult> UnregisterService();

void PushInit();  // the publisher may now send notices

// The token by which the desktop's launcher knows the player.
engine::RoutineOf<std::string> GetLauncherToken(bool isSteam);
inline std::string ZtArenaToken;  // the player's session with the launcher's shop, once logged in through it
engine::RoutineOf<std::string> GetSteamCountryCode();
engine::RoutineOf<std::string> GetPublicIP();  // this machine's address, as others see it

bool IsSNSAccount();
std::string GetKivLoginMailAddr();  // the account's address, or a text why it isn't shown
std::string_view GetAccountInfoSprite();

// ---- Permissions of the device

// Asks the player until the game has all permissions without which it can't run.
engine::Routine RequestPermissions();
void RetryPermissionRequest(bool hasFocus);  // permissions may have been granted outside the game
// Asks for a permission that a feature needs, such as "android.permission.RECORD_AUDIO".
engine::RoutineOf<bool> RequestPermission(std::string usePermission);

// ---- Pages of the publisher over the game

constexpr int GetGroupCodeByNationOS = 0;  // for ShowBanner and ShowBasePlate

engine::RoutineHandle ShowBanner(int groupCode);  // runs until the player has closed the banner
void ShowEndingBanner();                          // asks whether to leave the game
void ShowNotice();
void ShowWebView(std::string_view title, std::string_view url);
void ShowBasePlate(int groupCode);  // shows help and settings
void OfferWallConnect();            // shows the offers for the game's start
bool IsAvailableOfferwall();
void ShowOfferwall();
// The notice about payments, which the law of Japan wants players to read before they pay.
engine::RoutineOf<EnumData::QBErrorCode> ShowSettlementFund(std::string itemName, std::string itemPrice,
                                                            std::string productId);

// The games of the device's maker, which show achievements too.
bool QBGpgsIsLogin();
engine::RoutineOf<bool> QBGpgsLogin();
engine::RoutineOf<bool> QBGpgsLogout();
inline engine::Event<bool> QBGpgsLoginChanged;  // whether the player is signed in now
void QBGpgsGFSetNationNameLogin();  // signs the player in, unless the player has signed out before
void QBGpgsShowAchievement();
void QBGpgsLoadAchievementData();
void QBGpgsUnlockAchievement(std::string_view achievementId);  // an id of the device's maker

// Adds to the player's progress in an achievement of the store, or replaces it (isOverwrite).
void SteamAchievementAdvance(EnumData::SteamAchievement achievement, int value, bool isOverwrite = false);

// Starts the reports of crashes. Every error that is logged from then on is reported.
void CrashReport_Init();
void CrashReport_SetUserIdentifier(std::string_view userIdentifier);
void CrashReport_RecordCustomException(std::string_view name, std::string_view reason);

// Cancels a notice that the device would show at its time.
void CancelLocalPush(ZorvikPushType type);

// ---- Statistics and offers

// BackUpUserData keeps what the player owns before a reply changes it; TrackEventByUserData reports the
// difference.
void BackUpUserData();
void TrackEventByUserData(std::string_view url);
void TrackGetEquipment(std::uint64_t itemSrl);  // an item that is new to the player
void TrackCommodity(EnumData::GoodsType goodsType, std::string_view cause, int amount, bool isConsumption);
void TrackManufactureItem(std::uint64_t itemSrl);  // an item that the player has made
void TrackManufactureItem(int itemId);             // the same for a kind that is piled up
void TrackEnhance(std::uint64_t itemSrl, int levels, bool usedKeeper, int price);
void TrackTraining(const GeneralStat& trained, int exp = 0);
void TrackMission(int commonMissionId);  // a mission that is complete
void TrackCity(int stateId);             // a state that was conquered
void TrackLogin();
void TrackGetGeneral(std::string_view treeName, int unitId);  // a new hero
void TrackPurchase(std::string_view productId, std::string_view currency, double price);
// The limit of purchases reads "bought/allowed", or "0".
void TrackGoodsShop(std::string_view name, std::string_view limit, int cost, int freeGoldBefore,
                    int chargedGoldBefore);
void TrackUnionShop(const GuildShop& offer, int amount, int guildPoints, int guildLevel);
void TrackPurchaseTreasure(int itemId);
void TrackExchange(int ticketId, std::string_view cause, int amount, bool isConsumption);
// Reports what came out of a box. The openCostType tells what has opened the box: "G" for goods, "T" for a
// token, "F" for nothing.
void TrackGotcha(std::string_view openCostType, int boxId, std::string_view resultName, int amount);
void SendFunnelEvent(int group, int step);  // reports how far a new player has come

// Shows an offer that suits the moment. The placement names that moment: "AppLaunch1".
void ShowPlacementContent(std::string_view placementName, bool addFirst = false);
void PreloadPlacementContents(std::string_view placementName);  // keeps the offer ready until it is unloaded
void UnloadPlacmentContents(std::string_view placementName);
bool CheckContentReady(std::string_view placementName);  // also true while no placement waits
void SetPlacementPending(bool value);                    // true lets ready placements wait
// the code by which the players' forum knows the player
void CommunitySyncGameUserId(std::string_view brxCode);
// SetUserID and the functions below it describe the player to the service that chooses the offers.
void SetUserID(std::string_view userId);
void SetUserLevel(int level);
void SetUserTags(std::string_view tag);
void AddUserTag(std::string_view tag);
void RemoveUserTag(std::string_view tag);
void SetPurchasedUserTag(std::string_view productId);  // makes the next product of the chain ready for sale
void SetCountryTag(EnumData::CountryCode country);
void SetLinkedAccountTag(bool isLinked);
void SetUserCustomCohort(EnumData::ZZCohort cohort, std::string_view value);

}  // namespace PluginManager
