/*
 * Keeps the player's options from two sources: preferences stored on the device, and settings and
 * notices that the server sends. Each preference enters itself in a list of its UserOptions when
 * constructed; Load walks that list and passes each value through Set, which stores it and runs
 * its effect, one of the Apply or Cancel methods here. The server's part is driven by two tables
 * of member pointers, which the parsing methods walk, so a new notice or setting needs a row there
 * besides its member.
 */
#include "player/user_options.h"

#include "battle/show/mini_map.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/looks/bgm_player.h"
#include "core/texts/languages.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "ui/widgets/heroes/unit_material.h"

namespace {

// The voice language is kept as text under its own key, outside the list of preferences, which
// hold only bool, int or float. Load therefore doesn't touch it, and voiceLanguage() reads it when
// needed.
constexpr const char* voiceLanguageKey = "VoiceLanguage";

// Notices for which the server remembers the player's choice: the names in its reply and in a request.
constexpr struct {
    // Both names are needed because they differ in style: "worldboss_instance" in the reply is
    // "worldBossInstance" in the request. Notices of local pushes, such as taxMaxNoti, have no row
    // and aren't part of this exchange.
    const char *member, *argument;
    Preference<bool> UserOptions::*isOn;
} serverNotices[] = {
    {"all_noti", "allNoti", &UserOptions::allNoti},
    {"town_fallen", "townFallen", &UserOptions::townFallenNoti},
    {"battlefield_plundered", "battlefieldPlundered", &UserOptions::battlefieldPlunderedNoti},
    {"raidawaken_summoned", "raidawakenSummoned", &UserOptions::raidawakenSummonNoti},
    {"raidawaken_success", "raidawakenSuccess", &UserOptions::raidawakenSuccessNoti},
    {"raidawaken_failed", "raidawakenFailed", &UserOptions::raidawakenFailedNoti},
    {"worldboss_contribution", "worldBossContribution", &UserOptions::worldBossContributionNoti},
    {"worldboss_instance", "worldBossInstance", &UserOptions::worldBossInstanceNoti},
    {"worldboss_rewardbegin", "worldBossRewardBegin", &UserOptions::worldBossRewardBeginNoti},
};

// The place of each setting in "config". For settings by platform this is the one of this client.
constexpr struct {
    // An empty group means that the key lies directly in "config": "publicTier" is read from
    // there, but "bd" from the object "raid" inside it.
    const char *group, *key;
    // The alternative held tells ParseServerConfig the type of the member. A setting of another
    // type needs a further alternative here.
    std::variant<bool UserOptions::*, int UserOptions::*, std::string UserOptions::*, DateTime UserOptions::*>
        setting;
} serverSettings[] = {
    {"specialPackage", "enable", &UserOptions::specialPackageEnabled},
    {"community", "android", &UserOptions::communityEnabled},
    {"coupon", "android", &UserOptions::couponEnabled},
    {"annihilation", "android", &UserOptions::annihilationEnabled},
    {"thousandbattle", "android", &UserOptions::thousandBattleEnabled},
    {"thousandbattle", "passsection_enable", &UserOptions::thousandBattlePassSectionEnabled},
    {"guild", "android", &UserOptions::guildEnabled},
    {"guildSiegeWar", "android", &UserOptions::guildSiegeWarEnable},
    {"guildWar", "enabled", &UserOptions::guildWarEnabled},
    {"", "guildBoard", &UserOptions::guildBoardEnabled},
    {"competition", "android", &UserOptions::competitionEnabled},
    {"competitionContinue", "enabled", &UserOptions::competitionContinueEnabled},
    {"competitionReplay", "enabled", &UserOptions::competitionReplayEnabled},
    {"competitionWatch", "enabled", &UserOptions::competitionWatchEnabled},
    {"userSpell", "enabled", &UserOptions::userSpellEnabled},
    {"", "publicTier", &UserOptions::publicTier},
    {"timeBox", "immediate_open", &UserOptions::timeBoxImmediateOpenEnabled},
    {"", "subscriptionLimit", &UserOptions::subscriptionLimit},
    {"treasure", "change", &UserOptions::treasureChangeEnabled},
    {"treasure", "piece", &UserOptions::treasurePieceEnabled},
    {"treasure", "compose", &UserOptions::treasureComposeEnabled},
    {"treasure", "enhance", &UserOptions::treasureEnhanceEnabled},
    {"customEvent", "filePath", &UserOptions::customEventFilePath},
    {"customLoading", "filePath", &UserOptions::customLoadingFIlePath},
    {"bulletin", "hide_limit", &UserOptions::bulletinHideLimit},
    {"bulletin", "hide_ratio", &UserOptions::bulletinHideRatio},
    {"bulletin", "enable", &UserOptions::bulletinEnable},
    {"chatting", "enable", &UserOptions::chatEnabled},
    {"chatting", "roomlocale", &UserOptions::chatRoomLocaleEnabled},
    {"returnUser", "days", &UserOptions::CheckReturnUserConditionDays},
    {"battleField", "enable", &UserOptions::battleFiledEnabled},
    {"harvest", "interval", &UserOptions::harvestAllInterval},
    {"multiBattle", "enable", &UserOptions::multiBattleEnabled},
    {"multiBattle", "limit", &UserOptions::multiBattleTryLimit},
    {"raid", "enable", &UserOptions::raidEnable},
    {"raid", "bd", &UserOptions::raidBlueDragonEnable},
    {"raid", "vb", &UserOptions::raidVermilionBirdEnable},
    {"raid", "bt", &UserOptions::raidBlackTortoiseEnable},
    {"raid", "wt", &UserOptions::raidWhiteTigerEnable},
    {"raid", "awaken", &UserOptions::raidAwakenEnable},
    {"rune", "enable", &UserOptions::runeEnable},
    {"rune", "invenMaxAmount", &UserOptions::runeInvenMaxAmount},
    {"rune", "compose", &UserOptions::runeComposeEnable},
    {"", "continuousDailyGiftStart", &UserOptions::continuousDailyGiftStart},
    {"unitSkin", "enable", &UserOptions::unitSkinItemEnable},
    {"relation", "enable", &UserOptions::relationEnabled},
    {"seasonpass", "enable", &UserOptions::seasonpassEnabled},
    {"arena", "enable", &UserOptions::arenaEnabled},
    {"instanceExpedition", "enable", &UserOptions::instanceExpeditionEnabled},
    {"", "resetUnitTraining", &UserOptions::resetUnitTrainingEnabled},
    {"", "playAnimationOption", &UserOptions::playAnimationOptionEnabled},
    {"", "checkMaintenanceOnResume", &UserOptions::checkMaintenanceOnResume},
    {"cashshop", "subscription", &UserOptions::subscriptionShopEnabled},
    {"cashshop", "package", &UserOptions::packageShopEnabled},
    {"cashshop", "recommend", &UserOptions::recommendShopEnabled},
};

}  // namespace

// ---- Preferences

AnyPreference::AnyPreference(UserOptions* options, const char* key, Value absent, Effect effect)
    : m_value(absent), m_options(options), m_key(key), m_effect(effect) {
    // The list keeps this address, so the preference must stay where it was constructed, and
    // m_preferences must be declared before the preferences in UserOptions.
    options->m_preferences.push_back(this);
}

void AnyPreference::Load() {
    // The copy carries both the type, which decides which one of the three lines below applies,
    // and the value to use when the device has none under this key.
    Value stored = m_value;
    if (bool* const value = std::get_if<bool>(&stored)) *value = engine::Stored().GetBool(m_key, *value);
    if (int* const value = std::get_if<int>(&stored)) *value = engine::Stored().GetInt(m_key, *value);
    if (float* const value = std::get_if<float>(&stored)) *value = engine::Stored().GetFloat(m_key, *value);
    // Going through Set also writes a default back to the device and runs the effect, so loaded
    // values are applied at once.
    Set(stored);
}

void AnyPreference::Set(Value value) {
    // Assigned before the effect runs, because effects read the preferences themselves. The new
    // value must have the type of the old one, since Load chooses its getter by the held type.
    m_value = value;
    if (const bool* const kept = std::get_if<bool>(&value)) engine::Stored().SetBool(m_key, *kept);
    if (const int* const kept = std::get_if<int>(&value)) engine::Stored().SetInt(m_key, *kept);
    if (const float* const kept = std::get_if<float>(&value)) engine::Stored().SetFloat(m_key, *kept);
    // A null effect means that nothing but storing is needed.
    if (m_effect) (m_options->*m_effect)();
}

void UserOptions::Load() {
    // Preferences load in the order of their construction, and effects run in between. An effect
    // that reads several of them may thus see some that aren't loaded yet, and has to bear being
    // run again.
    for (AnyPreference* const preference : m_preferences) preference->Load();
}

void UserOptions::ApplySound() {
    // The options say whether a channel is on, the engine whether it is mute, hence the negation.
    // The volume is set for mute channels too, so it is already right when the sound comes back.
    const auto apply = [](engine::SoundChannel channel, bool isOn, float volume) {
        engine::SoundManager::SetMute(channel, !isOn);
        engine::SoundManager::SetVolume(channel, volume);
    };
    apply(engine::SoundChannel::music, bgm, bgmVolume);
    apply(engine::SoundChannel::effect, soundEffect, seVolume);
    apply(engine::SoundChannel::voice, voice, voiceVolume);
    BGMPlayer::instance().MuteMusic(!bgm);
    BGMPlayer::instance().SetVolume(bgmVolume);
}
void UserOptions::ApplyVSync() { engine::Graphics::Current().SetVSyncCount(vsync); }
void UserOptions::ApplyConditionMarks() {
    // Without a TroopMan there are no units to update, and the choice is already stored.
    if (TroopMan::hasInstance()) TroopMan::instance().SetUnitConditionEffects(showBuffIcon);
}
void UserOptions::ApplyUnitMaterial() {  // there are only two materials
    using enum EnumData::UnitMaterialType;
    // The former material isn't remembered but taken to be the other one: Default now means
    // ColorBlind before. This also happens on loading, when nothing has changed, and a third
    // material would break it.
    prevUnitMtrlType = unitMtrlType == Default ? ColorBlind : Default;
    if (UnitMaterialPool::hasInstance()) UnitMaterialPool::instance().UpdateMaterialColor(unitMtrlType);
    if (!TroopMan::hasInstance()) return;
    // Only units of this group are refreshed, and those without a figure are passed over.
    for (const UnitData* const unit : TroopMan::instance().GetUnitsByGroup(Zorvik::UnitGroup::OWNALLY))
        if (unit->figure) unit->figure->OnUnitChanged();  // also updates the unit's box on the small map
    // Comes after the loop, which changes the units' boxes on the map. Without a TroopMan the
    // method has already returned, and the map isn't refreshed.
    if (MiniMap* const map = MiniMap::instance()) map->RefreshTexture();
}
void UserOptions::CancelLocalPushes() {
    using enum ZorvikPushType;
    // A push needs both allNoti and its own switch. With allNoti on and only taxMaxNoti off, just
    // HARVEST_FULL is cancelled; with allNoti off, all four are. Switching a notice on schedules
    // nothing here.
    if (!allNoti || !taxMaxNoti) PluginManager::CancelLocalPush(HARVEST_FULL);
    if (!allNoti || !freeTreasureBoxNoti) PluginManager::CancelLocalPush(FREE_TREASUREBOX_AVAILABLE);
    if (!allNoti || !instanceExpeditionNoti) PluginManager::CancelLocalPush(INSTANCE_EXPEDITION_COMPLETE);
    if (!allNoti || !worldBossRewardEndNoti) PluginManager::CancelLocalPush(WORLDBOSS_REWARD_END);
}

bool UserOptions::autoLogin() const {
    // The stored choice is kept but has no effect where this country code is valid.
    return m_autoLogin && !Util::IsValidCountryCode(EnumData::CountryCode::CHN);
}

EnumData::Locale UserOptions::voiceLanguage() {
    using enum EnumData::Locale;
    // The stored text is consulted only while no language is set and only for GLB. A text that
    // names no language gives NONE and leads to the country's language below, which is then stored
    // in its place.
    if (m_voiceLanguage == NONE && Util::IsValidCountryCode(EnumData::CountryCode::GLB))
        m_voiceLanguage =
            ParseEnum<EnumData::Locale>(engine::Stored().GetText(voiceLanguageKey)).value_or(NONE);
    if (m_voiceLanguage == NONE) SetVoiceLanguage(Util::GetVoiceLanguageByCountryCode());
    return m_voiceLanguage;
}
void UserOptions::SetVoiceLanguage(EnumData::Locale language) {
    m_voiceLanguage = language;
    // Stored by name because voiceLanguage() parses names. Renaming an enumerator would make
    // earlier choices unreadable, and the country's language would replace them.
    engine::Stored().SetText(voiceLanguageKey, EnumName(language));
}

// ---- Settings on the server

void UserOptions::ParseUserOptions(const JsonObject& reply) {
    const JsonObject notices = reply.Object("userOptions").Object("notiSetting");
    // An empty object means that the server has no choices yet: it gets the ones from this device,
    // which stay as they are.
    if (notices.members().empty()) return UpdateNotiSetting();
    // A notice missing from the reply counts as on; any number but 1 turns it off.
    for (const auto& notice : serverNotices) this->*notice.isOn = notices.Get(notice.member, 1) == 1;
}

void UserOptions::UpdateNotiSetting() {
    // The request body is a braced list whose length must be known to the compiler, so the table
    // is expanded by index into one pair per row. All notices are sent each time, not just the
    // changed one.
    [this]<std::size_t... i>(std::index_sequence<i...>) {
        HttpRequest::Send("/user/updateNotiSetting",
                          {{serverNotices[i].argument, static_cast<bool>(this->*serverNotices[i].isOn)}...},
                          {}, {.showNetworkIndicator = false});
    }
    (std::make_index_sequence<std::size(serverNotices)>());
}

void UserOptions::ParseServerConfig(const JsonObject& myData) {
    // Without "config" all settings keep their values, voice chat included.
    if (!myData.Find("config")) return;
    const JsonObject config = myData.Object("config");
    // The zone comes first: the settings tell dates, too.
    engine::Guard("gmt", [&] { GMTZONE = config.Object("gmt").Get("value", GMTZONE.load()); });
    for (const auto& entry : serverSettings) {
        engine::Guard(entry.key, [&] {
            // Tests the first character of the group's name, which is the terminating zero when
            // the name is empty.
            const JsonObject group = *entry.group ? config.Object(entry.group) : config;
            // The visit turns the entry into a pointer of its real type, so Read is compiled once
            // for each type and fills the member directly.
            std::visit([&](auto setting) { group.Read(entry.key, this->*setting); }, entry.setting);
        });
    }
    using enum EnumData::VoiceChatConfig;
    const JsonObject voiceChat = config.Object("voiceChat");
    voiceChatConfig = {};  // voice chat is off unless the reply names it
    // The flags are independent of each other: "enabled" and "guildwar" give Enabled and GuildWar
    // together, while "competition" alone sets Competition without Enabled.
    if (voiceChat.Get("enabled", false)) voiceChatConfig |= Enabled;
    if (voiceChat.Get("competition", false)) voiceChatConfig |= Competition;
    if (voiceChat.Get("guildwar", false)) voiceChatConfig |= GuildWar;
}

// The start itself already counts. There is no end: the gift stays enabled until a config brings a
// later start.
bool UserOptions::continuousDailyGiftEnabled() const { return ServerTime::Now() >= continuousDailyGiftStart; }
