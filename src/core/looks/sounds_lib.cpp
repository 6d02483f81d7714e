/*
 * Turns table ids and game events into audio clips by choosing a name or path below "Sound/" and
 * loading it. Group sounds run from a SoundGroup row to a Sound row to the path in the player's
 * voice language, and unit voices build on that with a fallback from unit to job. Callers must be
 * ready for a null clip, while an unlisted weather throws.
 */
#include "core/looks/sounds_lib.h"

#include "core/battle/random_generater.h"
#include "core/texts/languages.h"
#include "data/tables/conditions.h"
#include "data/tables/jobs.h"
#include "data/tables/sounds.h"
#include "data/tables/tiles.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "player/units/user_unit.h"
#include "player/user_options.h"

namespace SoundsLib {

namespace {

// The path of a sound in the player's voice language, below "Sound/"; empty without one.
Text SoundPath(int soundId) {
    const Sound* sound = Rows<Sound>()[soundId];
    const int language = Util::GetVoiceLanguageIndex(UserOptions::instance().voiceLanguage());
    // The language index picks the path, so a Sound row must hold one for each index
    // GetVoiceLanguageIndex can give.
    return sound ? sound->path[static_cast<std::size_t>(language)] : Text();
}

AudioClipPtr LoadSound(Text path) { return path.empty() ? nullptr : GetAudioClip(path); }

}  // namespace

// Ids from 1 up share one track, whether or not the town has a row.
AudioClipPtr GetTownBGM(int townId) { return townId < 1 ? nullptr : GetAudioClip("BGM/Track24"); }

AudioClipPtr GetEndPopupSoundEffect(bool isWin) { return BuildMagicSE(isWin ? "SE_Win" : "SE_Lose"); }

AudioClipPtr GetMoveSoundEffect(int jobId, int tileId) {
    const Job* job = Rows<Job>()[jobId];
    const Tile* tile = Rows<Tile>()[tileId];
    // A tile row with an empty SE also falls through to the job; with neither, the name stays
    // empty and the result is null.
    const Text name = tile && !tile->SE.empty() ? tile->SE : job ? job->moveSE : Text();
    return name.empty() ? nullptr : BuildMagicSE(name);
}

AudioClipPtr GetConditionSoundEffect(int conditionId, bool isCast, bool isSpeedyAnimation) {
    if (conditionId < 1) return nullptr;
    // This comes before the table is read, so a positive id gets the short sound even without a
    // row.
    if (isSpeedyAnimation) return BuildMagicSE("SE_M_24");
    const Condition* condition = Rows<Condition>()[conditionId];
    return condition ? BuildMagicSE(isCast ? condition->castSE : condition->clearSE) : nullptr;
}

AudioClipPtr GetWeatherSoundEffect(Zorvik::Weather weatherId) {
    using enum Zorvik::Weather;
    constexpr std::pair<Zorvik::Weather, const char*> names[] = {
        {serenity, "SE_M_Serenity"}, {cloud, "SE_M_Cloud"}, {rain, "SE_M_Rain"},
        {snow, "SE_M_Snow"},         {storm, "SE_M_Storm"}, {fog, "SE_M_13"}};
    for (const auto& [weather, name] : names) {
        if (weather == weatherId) return BuildMagicSE(name);
    }
    // Reached when no entry matched, so a new weather needs an entry in names.
    throw std::runtime_error(EnumName(weatherId) + " is not implemented.");
}

AudioClipPtr GetBuildingUpgradeSE(int townID, EnumData::TownBuildingType buildingType) {
    using enum EnumData::TownBuildingType;
    if (buildingType == CASTLE) return BuildMagicSE("SE_C_Castle");
    if (buildingType != SILVER_PLANT && buildingType != FOOD_PLANT) return BuildMagicSE("SE_Lock_On");
    const Town* town = Rows<Town>()[townID];
    if (!town) return nullptr;
    const bool isSilver = buildingType == SILVER_PLANT;
    const TownFunctionGroup* group =
        Rows<TownFunctionGroup>()[isSilver ? town->silverPlantFunctionGroups : town->foodPlantFunctionGroups];
    Text icon = group ? group->icon : Text();
    // Some icons share a clip: Wood for silver gives SE_C_BlackSmith and Fish for food gives
    // SE_C_Sea, while other icons enter the name unchanged.
    if (isSilver && (icon == "Pottery" || icon == "Wood")) icon = "BlackSmith";
    if (!isSilver && (icon == "Port" || icon == "Fish")) icon = "Sea";
    return BuildMagicSE(Format("SE_C_{0}", icon));
}

AudioClipPtr GetUnitVoice(const UserUnit* unitUnit) {
    return unitUnit ? GetUnitVoice(unitUnit->id, unitUnit->jobID()) : nullptr;
}

AudioClipPtr GetUnitVoice(int unitId, int jobID) {
    const Unit* unit = Rows<Unit>()[unitId];
    if (!unit) return nullptr;
    bool isVoice;
    // Passing the flag selects the overload that draws at random; its value is not used here. A
    // missing or empty group, or a sound without a path, leads on to the job.
    if (auto own = GetResource(unit->selectSE, isVoice)) return own;
    const Job* job = Rows<Job>()[jobID];
    return job ? GetResource(job->selectSE, isVoice) : nullptr;
}

AudioClipPtr GetResource(int soundAliasID, bool& isVoice) {
    const SoundGroup* group = Rows<SoundGroup>()[soundAliasID];
    if (!group || group->snd.empty()) return nullptr;
    const int index = RandomGenerater::Next(group->snd.size(), true);
    const Text path = SoundPath(group->snd[static_cast<std::size_t>(index)]);
    // The first folder decides: "Voice/a/b" gives true. When there is no group or path, the flag
    // keeps the caller's value.
    if (!path.empty()) isVoice = path.substr(0, path.find('/')) == "Voice";
    return LoadSound(path);
}

AudioClipPtr GetResource(int soundAliasID, int soundIndex) {
    const SoundGroup* group = Rows<SoundGroup>()[soundAliasID];
    // The caller must keep soundIndex within the group.
    return group ? LoadSound(SoundPath(group->snd[static_cast<std::size_t>(soundIndex)])) : nullptr;
}

}  // namespace SoundsLib
