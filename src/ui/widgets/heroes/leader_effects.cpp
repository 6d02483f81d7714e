/*
 * Fills the badges of lord and mayor from the skill in the hero's unit row. Both share Show for
 * icon and level, and both keep what they were given, so that Explain can act on a later tap: it
 * opens the tooltip, or calls OnClickHandler if the automatic tooltip is off. A hero or row that
 * is missing leads to a null effect, which stands for an unknown one.
 */
#include "ui/widgets/heroes/leader_effects.h"

#include "core/looks/prefabs_lib.h"
#include "data/job_util.h"
#include "data/tables/lords.h"
#include "data/tables/units.h"
#include "player/land/user_town.h"
#include "player/units/effect_bonus.h"
#include "player/units/user_unit.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"

COMPONENT(LordEffectUI)
COMPONENT(MayorEffectUI)

namespace {

const LordEffect* LordEffectOf(const UserUnit* unit) {
    const Unit* const row = unit ? unit->unitInfo() : nullptr;
    return row ? Rows<LordEffect>()[row->lordSkill] : nullptr;
}
const MayorEffect* MayorEffectOf(const UserUnit* unit) {
    const Unit* const row = unit ? unit->unitInfo() : nullptr;
    return row ? Rows<MayorEffect>()[row->mayorSkill] : nullptr;
}

// The effect is non-null only if the unit is, so unit needs no check of its own. Without an effect
// the icon is LordEffect_q, for mayors too, and the level is empty.
template <class Effect>
void Show(const engine::Object& object, const Effect* effect, const UserUnit* unit, bool isUseful = true) {
    engine::Object* const icon = object.Find("Icon");
    Util::SetUISprite(icon, effect ? std::string_view(effect->icon) : "LordEffect_q");
    Util::SetUISpriteColor(icon, isUseful ? engine::Color{} : engine::Color{0.5f, 0.5f, 0.5f});
    // The index counts from 0: index 2 reads LV.3.
    Util::SetUILabel(object.Find("Level"),
                     effect ? LocalizedText("LV.{0}", Util::GetIndexByLevel(effect->level, unit->level()) + 1)
                            : LocalizedText());
}

}  // namespace

void LordEffectUI::SetLordEffect(std::shared_ptr<UserUnit> lord, bool autoTooltip) {
    m_lord = std::move(lord);
    m_autoTooltip = autoTooltip;
    Show(object(), LordEffectOf(m_lord.get()), m_lord.get());
}
void LordEffectUI::Explain() {
    // The handler is called even if there is no effect.
    if (!m_autoTooltip) return OnClickHandler(*this);
    if (!LordEffectOf(m_lord.get())) return;
    if (auto* const tooltip = Util::ShowTooltip(PrefabsLib::lordEffectTooltip()))
        tooltip->UpdateLordEffect(m_lord);
}

void MayorEffectUI::SetMayorEffect(std::shared_ptr<UserUnit> mayor, std::shared_ptr<UserTown> town,
                                   bool autoPopup) {
    m_mayor = std::move(mayor);
    m_town = std::move(town);
    m_autoPopup = autoPopup;
    const MayorEffect* const effect = MayorEffectOf(m_mayor.get());
    // An absent effect isn't greyed, but a present one is when no town is given.
    const bool isUseful = !effect || (m_town && Util::IsInReachOfEffect(m_town->id, effect->effectRange));
    Show(object(), effect, m_mayor.get(), isUseful);
}
void MayorEffectUI::Explain() {
    if (!m_autoPopup) return OnClickHandler(*this);
    if (!MayorEffectOf(m_mayor.get())) return;
    if (auto* const tooltip = Util::ShowTooltip(PrefabsLib::mayorEffectTooltip()))
        tooltip->UpdateMayorEffect(m_mayor, m_town);
}
