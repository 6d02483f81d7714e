/*
 * Shows a unit as an animated figure, in one of two ways that IsOfStory tells apart by the
 * material. Battle figures have side clips and take the shadow size from their job, by direction;
 * story figures have only front and back clips and take it from the unit. Look, direction and
 * action are kept in m_look and m_action, so that one can change while the others stay.
 */
#include "ui/widgets/heroes/hero_figure.h"

#include "core/client_const.h"
#include "core/looks/kit2d_sprite_animator.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "ui/widgets/heroes/unit_material.h"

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
    // Story figures are drawn from the front and from behind, all others also from the side.
    constexpr std::string_view postfixes[] = {"_B", "_L", "_L", "_F"}, inStories[] = {"_B", "_F", "_B", "_F"};
    const std::string postfix((IsOfStory() ? inStories : postfixes)[ToInt(direction) % 4]);
    m_look.faceDirection = direction;
    // Show and Face pass m_action as a view, so action may refer to the string that changes here;
    // don't read it below this line.
    m_action = action;
    // Replaces the stored action too: once a look lacks it, Show and Face go on with Ready.
    if (!animator->GetClipByName(m_action + postfix)) m_action = "Ready";
    animator->Play(m_action + postfix);
    // Battle figures mirror the _L clip for right only; story figures have no side clip and are
    // mirrored for both sides.
    if (auto* const sprite = object().Get<engine::SpriteRenderer>())
        sprite->flipX = direction == Direction::right || (IsOfStory() && direction == Direction::left);
    ScaleShadow();
}

// A figure without a material counts as a battle figure.
bool HeroFigure::IsOfStory() const {
    const auto* const material = object().Get<UnitMaterial>();
    return material && !material->isBattleUnit;
}

void HeroFigure::ScaleShadow() {
    const Unit* const unit = Rows<Unit>()[m_look.unitId];
    const JobType* const job = Rows<JobType>()[m_look.jobType];
    engine::Object* const shadow = object().Find("Shadow");
    // Only the row that is used below has to exist; without it the shadow keeps its scale.
    if (!shadow || !(IsOfStory() ? unit != nullptr : job != nullptr)) return;
    const bool isFromTheSide =
        m_look.faceDirection == Direction::left || m_look.faceDirection == Direction::right;
    const int percent = IsOfStory() ? unit->shadowSize : isFromTheSide ? job->lShadow : job->fShadow;
    const float scale = static_cast<float>(percent) / 100;
    shadow->SetLocalScale({scale, scale});
}

void HeroFigure::SetDepth(int depth) {
    if (auto* const sprite = object().Get<engine::SpriteRenderer>()) sprite->SetOrder(depth);
    const engine::Object* const shadow = object().Find("Shadow");
    if (auto* const sprite = shadow ? shadow->Get<engine::SpriteRenderer>() : nullptr)
        sprite->SetOrder(depth - 1);
}
