/*
 * Lets a unit speak in battle: it picks who is seen speaking, plays the sound and shows the text
 * until it has gone. The three routines start with SpeakerOf and end early if the table rows they
 * need are missing. Skill names and critical lines go through Show, which owns its prefab from
 * creation to destruction, while last words go to the popup dialog. Last words also share one
 * static queue, so defeats that overlap are heard one at a time.
 */
#include "battle/show/unit_lines.h"

#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/enums/skills.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/tables/skills.h"
#include "data/tables/units.h"
#include "engine/objects/tween.h"
#include "engine/widgets/sprite.h"
#include "player/user_options.h"
#include "script/show/popup_dialog.h"
#include "ui/construction.h"
#include "ui/ui_label_localized.h"

namespace {

// The speaker of a unit's lines: in a story the unit can have another name and face.
struct Speaker {
    // Null when the unit table has no such row, so callers test it before they read from it.
    const Unit* unit;
    int faceId;
};
Speaker SpeakerOf(const UnitData& unit) {
    const SceneDataPipe& battle = TheBattle();
    const int lookUnitId = unit.userUnit().lookUnitID;
    const auto& units = Rows<Unit>();
    if (lookUnitId > 0 && (battle.isScenarioMode() || battle.isRelationMode()))
        return {units[lookUnitId], PermanentDataUtil::GetFaceIdFromUnitId(lookUnitId)};
    return {units[unit.unitId()],
            PermanentDataUtil::GetFaceIdFromUnitIdAndSkinId(unit.unitId(), unit.userUnit().skinId())};
}

bool Speak(int soundGroupId) {
    bool isVoice = false;
    const SoundsLib::AudioClipPtr sound = SoundsLib::GetResource(soundGroupId, isVoice);
    // The result tells ShowSkillMsg whether it has to play its substitute sound.
    if (!sound) return false;
    isVoice ? engine::SoundManager::PlayVoice(sound) : engine::SoundManager::PlaySE(sound);
    return true;
}

// Shows a line until it has faded. The battle's pace is that of the line, too.
engine::Routine Show(PrefabsLib::Template prefab, Speaker speaker, std::string text, float seconds) {
    const engine::Ref<engine::Object> line = Util::InstantiateOnUIRoot(prefab);
    if (!line) co_return;
    if (auto* const face = Util::GetSpecificComponent<engine::TextureView>(line, "Face"))
        face->SetTexture(SpritesLib::GetFaceTextureByFaceId(speaker.faceId));
    if (auto* const name = Util::GetSpecificComponent<UILabelLocalized>(line, "Text_Bg/Name"))
        name->SetContext(speaker.unit->name);
    if (auto* const label = Util::GetSpecificComponent<UILabelLocalized>(line, "Text_Bg/Label"))
        label->SetContext(std::move(text));
    // The fade comes on top of this time: a critical line with 0.8 stays for 0.8 + 0.2 = 1 second.
    co_await engine::Seconds(seconds);
    constexpr float fading = 0.2f;
    if (line) engine::Tween::AlphaTo(*line, 0, {.time = fading});
    co_await engine::Seconds(fading);
    // The line is tested anew after each wait, since it may have been destroyed meanwhile.
    if (line) line->Destroy();
}

}  // namespace

engine::Routine UnitLines::ShowSkillMsg(const UnitData* caster, int skillId) {
    const Skill* const skill = Rows<Skill>()[skillId];
    const Speaker speaker = SpeakerOf(*caster);
    if (!skill || !speaker.unit) co_return;
    const bool hasFace = skill->grade == ToInt(EnumData::SkillGrade::WithFace);
    // Speak stands first so that the skill's own sound is tried for skills without a face too;
    // those play it and end without a wait.
    if (!Speak(skill->speechSE) && hasFace) engine::SoundManager::PlaySE(SoundsLib::m_audioclip_art_name());
    if (hasFace) co_await Show(PrefabsLib::m_battleFaceFx(), speaker, std::string(skill->name), 1);
}

engine::Routine UnitLines::ShowCriticalMsg(const UnitData* attacker) {
    const Speaker speaker = SpeakerOf(*attacker);
    if (!speaker.unit || UserOptions::instance().skipCriticalDialog) co_return;
    Speak(speaker.unit->criticalSE);
    co_await Show(PrefabsLib::m_attackCritFaceFx(), speaker, GetCriticalMsg(speaker.unit->id), 0.8f);
}

namespace {

// A place among the last words of units that have fallen together: they speak one after the other.
class LastWords {
public:
    // The queue holds addresses in order of arrival, which is why copying is ruled out below.
    LastWords() { s_waiting.push_back(this); }
    ~LastWords() { std::erase(s_waiting, this); }
    LastWords(const LastWords&) = delete;
    // The queue can't be empty here, because this object stays in it as long as it lives.
    bool AreNext() const { return s_waiting.front() == this; }

private:
    static inline std::vector<const LastWords*> s_waiting;
};

}  // namespace

engine::Routine UnitLines::ShowDefeatMsg(const UnitData* fallen) {
    const Speaker speaker = SpeakerOf(*fallen);
    const Hero* const hero = speaker.unit ? Rows<Hero>()[speaker.unit->heroId] : nullptr;
    // Units with nothing to say leave before they take a place, so they hold up nobody.
    if (!hero || hero->defeatMsg.empty() || !fallen->userUnit().showDefeatMsg) co_return;
    // Lives until the dialog below has ended; its destructor then lets the next one speak.
    const LastWords words;
    co_await engine::Until([&words] { return words.AreNext(); });
    Speak(speaker.unit->retreatSE);
    co_await PopUpDialog::Say({.speaker = fallen,
                               .unitId = speaker.unit->id,
                               .faceId = speaker.faceId,
                               .text = std::string(hero->defeatMsg)});
}

std::string UnitLines::GetCriticalMsg(int unitId) {
    const Unit* const unit = Rows<Unit>()[unitId];
    const Hero* const hero = unit ? Rows<Hero>()[unit->heroId] : nullptr;
    if (!hero) return {};
    if (!hero->criticalMsg.empty()) return std::string(hero->criticalMsg);
    const CharType* const character = Rows<CharType>()[hero->charType];
    if (!character || character->criticalMsg.empty()) return {};
    // The list isn't empty at this point, so the bound is at least 1.
    const int line = RandomGenerater::Next(static_cast<int>(character->criticalMsg.size()), true);
    return std::string(character->criticalMsg[static_cast<std::size_t>(line)]);
}
