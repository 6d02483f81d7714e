// The player's preferences, and the settings that the server makes for everybody.
//
//     if (UserOptions::instance().vibration) …
//     UserOptions::instance().vibration = true;      // kept on the device, for all accounts
#pragma once

#include <atomic>
#include <variant>

#include "core/client_const.h"
#include "core/enums/battle.h"
#include "core/enums/modes.h"
#include "core/enums/platform.h"
#include "core/enums/world.h"
#include "core/json.h"
#include "core/singleton.h"

class UserOptions;

class AnyPreference {
public:
    using Effect = void (UserOptions::*)();
    AnyPreference(const AnyPreference&) = delete;

protected:
    using Value = std::variant<bool, int, float>;
    AnyPreference(UserOptions* options, const char* key, Value absent, Effect effect);
    void Set(Value value);  // stores the value and runs the effect

    Value m_value;

private:
    friend UserOptions;
    void Load();

    UserOptions* const m_options;
    const char* const m_key;
    const Effect m_effect;
};

template <class T>
class Preference : public AnyPreference {
    using Kept = std::conditional_t<std::is_enum_v<T>, int, T>;

public:
    Preference(UserOptions* options, const char* key, T absent, Effect effect = nullptr)
        : AnyPreference(options, key, static_cast<Kept>(absent), effect) {}
    operator T() const { return static_cast<T>(std::get<Kept>(m_value)); }
    Preference& operator=(T value) {
        Set(static_cast<Kept>(value));
        return *this;
    }
};

class UserOptions : public Singleton<UserOptions> {
    friend AnyPreference;
    // Declared first, because the preferences below add themselves here.
    std::vector<AnyPreference*> m_preferences;
    void ApplySound();
    void ApplyVSync();
    void ApplyConditionMarks();
    void ApplyUnitMaterial();
    void CancelLocalPushes();

public:
    void Load();
    void OnCreated() override { Load(); }
    void OnDestroyed() override { GMTZONE = 0; }

    // ---- Preferences of the player, with their keys and default values

    // In battle
    Preference<bool> panelSimple{this, "panelSimple", true};
    Preference<bool> showTargetHP{this, "showTargetHP", true};
    Preference<bool> showMiniMap{this, "showMiniMap", true};
    Preference<bool> showBuffIcon{this, "showBuffIcon", true, &UserOptions::ApplyConditionMarks};
    Preference<bool> selectUnitAuto{this, "selectUnitAuto", false};
    Preference<bool> unitMoveWait{this, "unitMoveWait", true};
    Preference<bool> dialogAuto{this, "dialogAuto", false};
    Preference<bool> optionBySpeed{this, "optionBySpeed", false};
    Preference<bool> skipCriticalDialog{this, "skipCriticalDialog", false};
    Preference<bool> applyCriticalSpeed{this, "applyCriticalSpeed", true};
    Preference<bool> skipPincerAtk{this, "skipPincerAtk", false};
    Preference<bool> skipSupportAtk{this, "skipSupportAtk", false};
    bool quickSlot = true;  // not stored: on at every start

    // Elsewhere
    Preference<bool> chatOneLine{this, "chatOneLine", true};
    Preference<bool> chatEmoticon{this, "chatEmoticon", true};
    Preference<bool> vipAutoHarvest{this, "vipAutoHarvest", false};
    Preference<bool> hideOtherHeroTreasure{this, "hideOtherHeroTre", false};
    Preference<EnumData::AutoMoveStateType> autoInstanceMoveStateType{this, "AutoInstanceMoveStateType",
                                                                      EnumData::AutoMoveStateType::Left};
    Preference<bool> autoInstanceMoveStateOn{this, "AutoInstanceMoveStateON", false};
    Preference<EnumData::UserInfoOpenRange> replayOpenRange{this, "ReplayOpenRange",
                                                            EnumData::UserInfoOpenRange::All};
    bool autoLogin() const;  // always off in China
    void SetAutoLogin(bool isOn) { m_autoLogin = isOn; }

    // Screen and device
    Preference<bool> vibration{this, "vibration", false};
    Preference<bool> useOSFont{this, "useOSFont", false};
    Preference<int> vsync{this, "vsync", 1, &UserOptions::ApplyVSync};  // screen refreshes per frame
    Preference<EnumData::UnitMaterialType> prevUnitMtrlType{this, "prevUnitMtrlType",
                                                            EnumData::UnitMaterialType::ColorBlind};
    Preference<EnumData::UnitMaterialType> unitMtrlType{
        this, "unitMtrlType", EnumData::UnitMaterialType::Default, &UserOptions::ApplyUnitMaterial};

    // Sound
    Preference<bool> bgm{this, "bgm", true, &UserOptions::ApplySound};
    Preference<bool> soundEffect{this, "soundEffect", true, &UserOptions::ApplySound};
    Preference<bool> voice{this, "voice", true, &UserOptions::ApplySound};
    Preference<float> bgmVolume{this, "bgmVolume", 0.3f, &UserOptions::ApplySound};
    Preference<float> seVolume{this, "seVolume", 0.7f, &UserOptions::ApplySound};
    Preference<float> voiceVolume{this, "voiceVolume", 0.7f, &UserOptions::ApplySound};
    // The country's language until the player chooses one; only some countries have a choice.
    EnumData::Locale voiceLanguage();
    void SetVoiceLanguage(EnumData::Locale language);

    // Voice chat
    Preference<bool> voiceChatSpeaking{this, "voiceChatSpeaking", true};
    Preference<bool> voiceChatListening{this, "voiceChatListening", true};
    Preference<float> voiceChatSpeakingVolume{this, "voiceChatSpeakingVolume",
                                              ClientConst::VoiceChatSpeakingDefaultVolume};
    Preference<float> voiceChatListeningVolume{this, "voiceChatListeningVolume",
                                               ClientConst::VoiceChatListeningDefaultVolume};
    Preference<EnumData::VoiceChatCompetitionChannel> voiceChatCompetitionChannel{
        this, "voiceChatCompetitionChannel", EnumData::VoiceChatCompetitionChannel::MyWatcher};
    Preference<EnumData::VoiceChatGuildWarChannel> voiceChatGuildWarChannel{
        this, "voiceChatGuildWarChannel", EnumData::VoiceChatGuildWarChannel::MyGuild};
    Preference<bool> voiceChatMikeCompetition{this, "voiceChatMikeCompetition", false};

    // Notices while the game doesn't run: four from the device, the others from the server
    Preference<bool> allNoti{this, "allNoti", true, &UserOptions::CancelLocalPushes};
    Preference<bool> taxMaxNoti{this, "taxMaxNoti", true, &UserOptions::CancelLocalPushes};
    Preference<bool> freeTreasureBoxNoti{this, "freeTreasureBoxNoti", true, &UserOptions::CancelLocalPushes};
    Preference<bool> instanceExpeditionNoti{this, "instanceExpeditionNoti", true,
                                            &UserOptions::CancelLocalPushes};
    Preference<bool> worldBossRewardEndNoti{this, "worldBossRewardEndNoti", true,
                                            &UserOptions::CancelLocalPushes};
    Preference<bool> townFallenNoti{this, "townFallenNoti", true};
    Preference<bool> battlefieldPlunderedNoti{this, "battlefieldPlunderedNoti", true};
    Preference<bool> raidawakenSummonNoti{this, "raidawakenSummonNoti", true};
    Preference<bool> raidawakenSuccessNoti{this, "raidawakenSuccessNoti", true};
    Preference<bool> raidawakenFailedNoti{this, "raidawakenFailedNoti", true};
    Preference<bool> worldBossContributionNoti{this, "worldBossContributionNoti", true};
    Preference<bool> worldBossInstanceNoti{this, "worldBossInstanceNoti", true};
    Preference<bool> worldBossRewardBeginNoti{this, "worldBossRewardBeginNoti", true};
    // Takes over the notice choices that the server remembers, from the reply to a login. If the server has
    // none, it gets this device's.
    void ParseUserOptions(const JsonObject& reply);
    void UpdateNotiSetting();

    // For developers
    Preference<bool> debugSetting{this, "debugSetting", true};
    Preference<bool> hudFPS{this, "hudFPS", true};
    Preference<bool> debugLogin{this, "debugLogin", true};
    Preference<bool> debugGuildWarEffectParticle{this, "debugGuildWarEffectParticle", true};
    Preference<bool> debugGuildWarSound{this, "debugGuildWarSound", true};
    Preference<bool> debugGuildWarEffect{this, "debugGuildWarEffect", true};
    Preference<bool> debugGuildWarFont{this, "debugGuildWarFont", true};

    // ---- Settings by the server, which aren't stored

    // Takes over "config" of a reply's "myData".
    void ParseServerConfig(const JsonObject& myData);

    // Hours by which the game's time zone is ahead of UTC. All threads that read dates ask for it.
    static inline std::atomic<int> GMTZONE = 0;
    bool checkMaintenanceOnResume = true;
    std::string customEventFilePath, customLoadingFIlePath;  // base addresses of pictures

    // Story and battle
    bool multiBattleEnabled = false;  // the same battle several times in a row
    int multiBattleTryLimit = 50;
    bool playAnimationOptionEnabled = true;  // the player may choose to skip support attacks and the like
    bool relationEnabled = false, unitSkinItemEnable = false, resetUnitTrainingEnabled = true;

    // Items
    bool treasureChangeEnabled = false, treasurePieceEnabled = false, treasureComposeEnabled = false;
    bool treasureEnhanceEnabled = true;
    bool runeEnable = false, runeComposeEnable = false;
    int runeInvenMaxAmount = 200;
    bool timeBoxImmediateOpenEnabled = false;

    // Towns and instances
    int harvestAllInterval = 20;  // seconds between two harvests of all towns
    bool instanceExpeditionEnabled = false, battleFiledEnabled = true;
    bool raidEnable = false, raidAwakenEnable = false;
    bool raidBlueDragonEnable = false, raidVermilionBirdEnable = false, raidBlackTortoiseEnable = false,
         raidWhiteTigerEnable = false;

    // Against others
    bool annihilationEnabled = false, arenaEnabled = false;
    bool thousandBattleEnabled = false, thousandBattlePassSectionEnabled = true;
    bool competitionEnabled = false, competitionContinueEnabled = false, competitionReplayEnabled = false,
         competitionWatchEnabled = false, userSpellEnabled = false;
    int publicTier = 6;  // the tier from which everybody may see a player's replays
    bool guildEnabled = false, guildSiegeWarEnable = false, guildWarEnabled = false, guildBoardEnabled = true;
    EnumData::VoiceChatConfig voiceChatConfig = EnumData::VoiceChatConfig::Enabled |
                                                EnumData::VoiceChatConfig::Competition |
                                                EnumData::VoiceChatConfig::GuildWar;

    // Talk
    bool communityEnabled = false, chatEnabled = false, chatRoomLocaleEnabled = false;
    bool bulletinEnable = false;
    // A post is hidden after this number of votes against it, if they are also this percentage of all votes.
    int bulletinHideLimit = 10, bulletinHideRatio = 70;

    // Shops and gifts
    bool specialPackageEnabled = false, couponEnabled = false, seasonpassEnabled = false;
    bool subscriptionShopEnabled = false, packageShopEnabled = false, recommendShopEnabled = false;
    int subscriptionLimit = 60;  // a subscription can only be extended when no more days than this are left
    // The days of absence after which a player counts as returning.
    int CheckReturnUserConditionDays = ClientConst::CheckReturnUserConditionDays;
    DateTime continuousDailyGiftStart = DateTime::MaxValue;
    bool continuousDailyGiftEnabled() const;

private:
    Preference<bool> m_autoLogin{this, "autoLogin", true};
    EnumData::Locale m_voiceLanguage = EnumData::Locale::NONE;
};
