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

// Whoever is logged in there: the player's number, the proof for the game server, the account's code. Before
// that the first two are what the installation sets.
inline std::string BRXqbsn, BRXKivToken, BRXCode;
inline std::string BRXCountryCode;  // where the player is, in two letters

void BRXSetEntrance();
engine::Routine GetCountryFromServer();
engine::RoutineOf<AccountResult> EnterKivReq();
engine::RoutineOf<AccountResult> GetUserInfoReq();
engine::RoutineOf<AccountResult> LoginReq();  // asks the player, and then for the same
void LogoutReq();                             // the client starts again
engine::RoutineOf<AccountResult> UnregisterService();

void PushInit();  // the publisher may now send notices

// How the desktop's launchers know the player.
engine::RoutineOf<std::string> GetLauncherToken(bool isSteam);
inline std::string ZtArenaToken;  // the player's session with the launcher's shop, once logged in through it
engine::RoutineOf<std::string> GetSteamCountryCode();
engine::RoutineOf<std::string> GetPublicIP();  // this machine's address, as others see it

bool IsSNSAccount();
std::string GetKivLoginMailAddr();  // or why it isn't shown
std::string_view GetAccountInfoSprite();

// ---- Permissions of the device

// Asks until the game has those without which it can't run.
engine::Routine RequestPermissions();
void RetryPermissionRequest(bool hasFocus);  // the player may have granted them elsewhere
// One that a feature needs, such as "android.permission.RECORD_AUDIO".
engine::RoutineOf<bool> RequestPermission(std::string usePermission);

// ---- What the publisher shows over the game

constexpr int GetGroupCodeByNationOS = 0;  // for ShowBanner and ShowBasePlate

engine::RoutineHandle ShowBanner(int groupCode);  // runs until the player has closed it
void ShowEndingBanner();                          // whether to leave the game
void ShowNotice();
void ShowWebView(std::string_view title, std::string_view url);
void ShowBasePlate(int groupCode);  // help and settings
void OfferWallConnect();            // shows what there is for the start
bool IsAvailableOfferwall();
void ShowOfferwall();
// The law of Japan wants players to read this before they pay.
engine::RoutineOf<EnumData::QBErrorCode> ShowSettlementFund(std::string itemName, std::string itemPrice,
                                                            std::string productId);

// The games of the device's maker, which show achievements too.
bool QBGpgsIsLogin();
engine::RoutineOf<bool> QBGpgsLogin();
engine::RoutineOf<bool> QBGpgsLogout();
inline engine::Event<bool> QBGpgsLoginChanged;  // whether the player is signed in now
void QBGpgsGFSetNationNameLogin();              // unless the player didn't want that
void QBGpgsShowAchievement();
void QBGpgsLoadAchievementData();
void QBGpgsUnlockAchievement(std::string_view achievementId);  // the id that it has there

// Adds to an achievement of the store, or tells how far the player has come in all.
void SteamAchievementAdvance(EnumData::SteamAchievement achievement, int value, bool isOverwrite = false);

// Reports of crashes. From the start on, every error that is logged goes there.
void CrashReport_Init();
void CrashReport_SetUserIdentifier(std::string_view userIdentifier);
void CrashReport_RecordCustomException(std::string_view name, std::string_view reason);

// Notices that the device shows by itself when their time has come.
void CancelLocalPush(ZorvikPushType type);

// ---- Statistics and offers

// What the player owns before a reply changes it, and what has come and gone with it.
void BackUpUserData();
void TrackEventByUserData(std::string_view url);
void TrackGetEquipment(std::uint64_t itemSrl);  // an item that is new to the player
void TrackCommodity(EnumData::GoodsType goodsType, std::string_view cause, int amount, bool isConsumption);
void TrackManufactureItem(std::uint64_t itemSrl);  // that the player has made …
void TrackManufactureItem(int itemId);             // … of a kind that is piled up
void TrackEnhance(std::uint64_t itemSrl, int levels, bool usedKeeper, int price);
void TrackTraining(const GeneralStat& trained, int exp = 0);
void TrackMission(int commonMissionId);  // that is complete
void TrackCity(int stateId);             // that was conquered
void TrackLogin();
void TrackGetGeneral(std::string_view treeName, int unitId);  // a new hero
void TrackPurchase(std::string_view productId, std::string_view currency, double price);
// The limit as "bought/allowed", or "0".
void TrackGoodsShop(std::string_view name, std::string_view limit, int cost, int freeGoldBefore,
                    int chargedGoldBefore);
void TrackUnionShop(const GuildShop& offer, int amount, int guildPoints, int guildLevel);
void TrackPurchaseTreasure(int itemId);
void TrackExchange(int ticketId, std::string_view cause, int amount, bool isConsumption);
// What came out of a box that was opened for goods, a token, or nothing: "G", "T", "F".
void TrackGotcha(std::string_view openCostType, int boxId, std::string_view resultName, int amount);
void SendFunnelEvent(int group, int step);  // how far a new player has come

// Offers that suit the moment, by name: "AppLaunch1".
void ShowPlacementContent(std::string_view placementName, bool addFirst = false);
void PreloadPlacementContents(std::string_view placementName);  // to have it at hand, until it is unloaded
void UnloadPlacmentContents(std::string_view placementName);
bool CheckContentReady(std::string_view placementName);  // or there is nothing to wait for
void SetPlacementPending(bool value);                    // what is ready waits
void CommunitySyncGameUserId(std::string_view brxCode);  // by which the players' forum knows the player
// What kind of player this is.
void SetUserID(std::string_view userId);
void SetUserLevel(int level);
void SetUserTags(std::string_view tag);
void AddUserTag(std::string_view tag);
void RemoveUserTag(std::string_view tag);
void SetPurchasedUserTag(std::string_view productId);  // the next of its chain is offered then
void SetCountryTag(EnumData::CountryCode country);
void SetLinkedAccountTag(bool isLinked);
void SetUserCustomCohort(EnumData::ZZCohort cohort, std::string_view value);

}  // namespace PluginManager
