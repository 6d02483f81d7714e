/*
 * Sets the flag, the state's condition and the coloured texts that mark places. The flag and the
 * condition only switch or fill child objects. A label keeps its text and then picks its colour by
 * its own object's name, for which it may read the parent's name or a neighbouring label. Colours
 * for levels are relative to the player's level at the time of the call and do not follow it
 * later.
 */
#include "ui/widgets/place_marks.h"

#include "core/looks/sprites_lib.h"
#include "core/texts/languages.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text.h"
#include "player/land/town_rules.h"
#include "player/land/user_states.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"

using EnumData::StateCondition;

COMPONENT(NationFlagUI)
COMPONENT(StateConditionUI)
COMPONENT(CustomPlaceLabel)

void NationFlagUI::OnStarted() {
    // The flag is shown for one country code only; for the others the whole object is switched off
    // before a code is set.
    if (Util::GetCountryCode() != EnumData::CountryCode::KOR) return object().SetActive(false);
    SetNationCode(Util::GetCountryCodeTo3letter());
}
void NationFlagUI::SetNationCode(std::string_view code) {
    m_nationCode = code;
    Util::SetUISprite(object().Find("UISprite"), code);
    // The flag can also stand on the map, where it needs a renderer instead of a UI sprite;
    // without that child this step is left out.
    const engine::Object* const onMap = object().Find("SpriteRenderer");
    if (auto* const sprite = onMap ? onMap->Get<engine::SpriteRenderer>() : nullptr)
        sprite->SetSprite(SpritesLib::GetNationFlagSprite(code));
}

void StateConditionUI::SetStateCondition(const UserState* state) {
    // The order decides: a conquered state counts as conquered whatever its count says, and a
    // missing state counts as unaffected.
    SetStateCondition(!state                        ? StateCondition::Unaffected
                      : state->isConquered          ? StateCondition::Conquered
                      : state->conqueredCount() > 0 ? StateCondition::Affected
                                                    : StateCondition::Unaffected);
}
void StateConditionUI::SetStateCondition(StateCondition condition) {
    Util::SetObjectVisible(object().Find("conquered"), condition == StateCondition::Conquered);
    Util::SetObjectVisible(object().Find("affected"), condition == StateCondition::Affected);
    Util::SetObjectVisible(object().Find("unaffected"), condition == StateCondition::Unaffected);
}

void CustomPlaceLabel::SetText(LocalizedText text) {
    // The text is kept even without a mesh, since an "Owner" label reads it from its neighbour
    // through txt().
    m_text = text.Build();
    if (auto* const mesh = object().Get<engine::TextMesh>()) mesh->SetText(m_text);
    const engine::Object* const parent = object().parent();
    if (m_text.empty() || !parent) return;
    const auto showLevel = [this](std::string_view level) {
        // Text that is not a number leaves the colour as it is.
        if (const auto number = text::Parse<int>(level)) SetNameColor(GetLevelColor(*number));
    };
    if (object().name() == "Name") {
        // The parent of a "Name" object carries the town's id as its own name.
        if (const auto townId = text::Parse<int>(parent->name())) SetTownNameColor(*townId);
    } else if (object().name() == "Value") {
        showLevel(m_text);
    } else if (object().name() == "Owner") {
        // An owner's name takes the colour of the level beside it, so the level's text must be set
        // first; a later change of it does not reach this label.
        const engine::Object* const level = parent->Find("Level/Value");
        if (const auto* const label = level ? level->Get<CustomPlaceLabel>() : nullptr)
            showLevel(label->txt());
    }
}
void CustomPlaceLabel::SetNameColor(engine::Color color) {
    if (auto* const mesh = object().Get<engine::TextMesh>()) mesh->style.color = color;
}
void CustomPlaceLabel::SetTownNameColor(int townId) { SetNameColor(TownUtil::GetTownNameColor(townId)); }

engine::Color CustomPlaceLabel::GetLevelColor(int level) {
    // For a player of level 20, levels up to 15 are grey, 16 to 19 green, 20 yellow, 21 to 24
    // orange, and 25 or more red.
    const int above = level - Mine().info->level();
    return above < -4   ? engine::Color{0.596f, 0.596f, 0.596f}
           : above < 0  ? engine::Color{0.294f, 0.972f, 0}
           : above == 0 ? engine::Color{1, 0.831f, 0}
           : above <= 4 ? engine::Color{1, 0.376f, 0}
                        : engine::Color{1, 0, 0};
}
