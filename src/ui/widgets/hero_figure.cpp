/*
 * Puts a unit's look on an object made from a prefab and plays its actions. Create scales the
 * object to the tile and calls Show, which stores the look, passes it to the material and then
 * calls Play. Play picks the clip for action and direction, and ends by sizing the shadow, which
 * depends on the direction too.
 */
#include "ui/widgets/hero_figure.h"

#include "core/client_const.h"
#include "core/kit2d_sprite_animator.h"
#include "core/prefabs_lib.h"
#include "data/permanent_data.h"
#include "data/tables/jobs.h"
#include "ui/widgets/unit_material.h"

COMPONENT(HeroFigure)

HeroFigure* HeroFigure::Create(const UnitLook& look, engine::Object* parent, float tileSize) {
    auto* const figure = Util::InstantiateOn<HeroFigure>(PrefabsLib::m_ownTroopUnitPath(), parent,
                                                         {.preserveLocalPosition = true});
    if (!figure) return nullptr;
    const float scale = tileSize / ClientConst::UNIT_SIZE;
    figure->object().SetLocalScale({scale, scale});
    figure->Show(look);
    return figure;
}

void HeroFigure::Show(const UnitLook& look) {
    m_look = look;
    if (auto* const material = object().Get<UnitMaterial>()) material->OnUnitChanged(look);
    Play(m_action);
}

void HeroFigure::Play(std::string_view action, Direction direction) {
    auto* const animator = object().Get<kit2dSpriteAnimator>();
    if (!animator) return;
    // Left and right share the _L clips; flipX below mirrors them for right.
    constexpr std::string_view postfixes[] = {"_B", "_L", "_L", "_F"};
    const std::string postfix(postfixes[ToInt(direction) % 4]);
    m_look.faceDirection = direction;
    // Show passes m_action itself, so action may be a view of the string that is set here; read
    // m_action from here on.
    m_action = action;
    // The fallback is stored, so a later Show goes on with Ready and not with the action that was
    // asked for.
    if (!animator->GetClipByName(m_action + postfix)) m_action = "Ready";
    animator->Play(m_action + postfix);
    if (auto* const sprite = object().Get<engine::SpriteRenderer>())
        sprite->flipX = direction == Direction::right;
    ScaleShadow();
}

void HeroFigure::ScaleShadow() {
    const JobType* const job = PermanentData::instance().jobTypes[m_look.jobType];
    engine::Object* const shadow = object().Find("Shadow");
    if (!job || !shadow) return;
    const bool isFromTheSide =
        m_look.faceDirection == Direction::left || m_look.faceDirection == Direction::right;
    // The table holds percentages: 80 gives a scale of 0.8.
    const float scale = static_cast<float>(isFromTheSide ? job->lShadow : job->fShadow) / 100;
    shadow->SetLocalScale({scale, scale});
}

void HeroFigure::SetDepth(int depth) {
    if (auto* const sprite = object().Get<engine::SpriteRenderer>()) sprite->SetOrder(depth);
    const engine::Object* const shadow = object().Find("Shadow");
    if (auto* const sprite = shadow ? shadow->Get<engine::SpriteRenderer>() : nullptr)
        sprite->SetOrder(depth - 1);
}
