#include "battle/hud/show_panel_animation.h"

#include "battle/effects/effect_exp.h"
#include "battle/effects/effect_integer.h"
#include "battle/units/unit_data.h"
#include "core/scene_data_pipe.h"
#include "core/scene_util.h"
#include "data/permanent_data.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "engine/tween.h"
#include "engine/widgets/grid.h"
#include "player/user_options.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/unit_ui.h"

COMPONENT(ShowPanelAnimation)

using EnumData::BattleMode;
using EnumData::UnitResType;
using Zorvik::UnitSide;

static const char* NameOf(ShowPanelAnimation::Target side) {
    return side == ShowPanelAnimation::Target::left ? "AttackStatusLeft" : "AttackStatusRight";
}

ShowPanelAnimation* ShowPanelAnimation::Get(Target side) {
    engine::Object* const panel = UIComponents::instance().Item(NameOf(side));
    return panel ? panel->Get<ShowPanelAnimation>() : nullptr;
}

void ShowPanelAnimation::HideAll() {
    for (const Target side : {Target::left, Target::right})
        UIComponents::instance().SetVisible(NameOf(side), false);
}

// ---- What the blow has changed

static std::vector<EffectBase::Pointer> EffectsOf(const AttackBase& blow) {
    std::vector<EffectBase::Pointer> effects;
    for (const auto& [unit, reached] : blow.resultPerUnit)
        for (const ResultPerUnit& result : reached.listResultPerUnit) {
            effects.insert(effects.end(), result.targetEffects.begin(), result.targetEffects.end());
            effects.insert(effects.end(), result.triggerEffects.begin(), result.triggerEffects.end());
        }
    return effects;
}

std::vector<GaugeAnimation::AnimValues> GaugeMoves::ThroughLevels(int from, int to, int firstLevel,
                                                                  int lastLevel) {
    std::vector<GaugeAnimation::AnimValues> moves;
    for (int level = firstLevel; level <= lastLevel; ++level) {
        const LevelExp* const row = PermanentData::instance().levelExps[level];
        if (!row || row->unitNeedEXP <= 0) break;  // the last level
        moves.push_back(
            {from - row->unitExpSum, std::min(to - row->unitExpSum, row->unitNeedEXP), row->unitNeedEXP});
        from = row->unitExpSum + row->unitNeedEXP;
    }
    return moves;
}

// ---- The panel

engine::Object* ShowPanelAnimation::Find(const char* gauge) const {
    return object().Find(std::string("Gauges/") + gauge);
}

void ShowPanelAnimation::InitPanel(const UnitData& unit, const UnitData& other, const AttackBase& blow) {
    object().SetActive(true);
    m_gauges.clear();
    ShowUnit(unit, other);
    const UserUnit& hero = unit.userUnit();
    const std::vector<EffectBase::Pointer> effects = EffectsOf(blow);

    constexpr std::pair<const char*, UnitResType> points[] = {{"HP", UnitResType::HP},
                                                              {"MP", UnitResType::MP}};
    for (const auto& [name, type] : points) {
        const int max = hero.maxRes()[type];
        std::optional<int> before, after;
        for (const EffectPointsBase* const effect : EffectBase::GetEffectOf<EffectPointsBase>(effects)) {
            if (effect->targetUnitData() != &unit || effect->resType() != type) continue;
            if (!before) before = effect->fromValue();
            after = effect->toValue();
        }
        ShowGauge(name, before.value_or(hero.res()[type]), max,
                  before != after ? Moves{{*before, *after, max}} : Moves{});
        // The simple look leaves them to the bars over the units.
        Util::SetObjectVisible(Find(name), max > 0 && !UserOptions::instance().panelSimple);
    }

    Moves gained;
    for (const EffectUnitExpBase* const effect : EffectBase::GetEffectOf<EffectUnitExpBase>(effects))
        if (effect->targetUnitData() == &unit && effect->fromValue() != effect->toValue())
            std::ranges::copy(GaugeMoves::ThroughLevels(effect->fromValue(), effect->toValue(),
                                                        effect->prevLev(), effect->lev()),
                              std::back_inserter(gained));
    const int now = gained.empty() ? hero.expOnCurrentLevToShow() : gained.front().from;
    ShowGauge("Exp", now, gained.empty() ? hero.needExp() : gained.front().max, std::move(gained));
    if (auto* const gauges = Util::GetSpecificComponent<engine::Grid>(&object(), "Gauges"))
        gauges->Reposition();
}

void ShowPanelAnimation::ShowUnit(const UnitData& unit, const UnitData& other) const {
    const auto& tables = PermanentData::instance();
    const UserUnit& hero = unit.userUnit();
    const bool isOwnGroup = unit.unitSide() == UnitSide::OWN || unit.unitSide() == UnitSide::ALLY;
    const Unit* const row = tables.units[unit.unitId()];
    Util::SetUILabel(object().Find("Name"), row ? LocalizedText(row->name) : LocalizedText());
    Util::SetUILabel(object().Find("Job"), hero.job() ? LocalizedText(hero.job()->name) : LocalizedText());
    Util::SetUILabel(object().Find("Level"), {"LV.{0}", hero.level()});
    Util::SetUISpriteColor(object().Find("Side"),
                           isOwnGroup ? engine::Color{0.53f, 0, 0} : engine::Color{0, 0.19f, 0.53f});
    Util::SetUILabel(object().Find("Tile"), {"지형정보 {0}%", unit.GetTileJobDefenese()});
    if (auto* const face = object().GetInChildren<UnitUI>(true)) {
        const BattleMode mode = SceneDataPipe::instance().battleMode();
        if (hero.lookUnitID >= 1 && (mode == BattleMode::Scenario || mode == BattleMode::Relation))
            face->SetUnit(hero.lookUnitID, 0);
        else
            face->SetUnit(unit.unitId(), hero.skinItemId);
    }
    const int own = hero.jobType(), others = other.userUnit().jobType();
    const int strength = tables.jobRelations[own][others], weakness = tables.jobRelations[others][own];
    constexpr engine::Color green{0.45f, 0.9f, 0.45f}, white, red{1, 0.45f, 0.45f};
    Util::SetUILabel(object().Find("Relation"),
                     strength > weakness   ? green
                     : strength < weakness ? red
                                           : white,
                     {"{0}%", strength});
}

void ShowPanelAnimation::ShowGauge(const char* name, int value, int max, Moves moves) {
    engine::Object* const gauge = Find(name);
    if (!gauge) return;
    const bool isFull = max <= 0;  // the last level
    if (auto* const bar = gauge->GetInChildren<engine::ProgressBar>(true)) {
        engine::Tween::Stop(bar->object());
        bar->SetValue(isFull ? 1 : static_cast<float>(value) / static_cast<float>(max));
    }
    Util::SetUILabel(gauge->Find("Value"),
                     isFull ? LocalizedText("MAX") : LocalizedText("{0}/{1}", value, max));
    if (!moves.empty()) m_gauges.push_back({name, std::move(moves)});
}

void ShowPanelAnimation::StartAnimation() {
    for (Gauge& changed : std::exchange(m_gauges, {})) {
        const engine::Object* const gauge = Find(changed.name);
        const bool isHit =
            changed.name == std::string_view("HP") && changed.moves[0].to < changed.moves[0].from;
        GaugeAnimation::StartAnimation(gauge->GetInChildren<engine::ProgressBar>(true),
                                       Util::GetSpecificComponent<UILabelLocalized>(gauge, "Value"),
                                       std::move(changed.moves));
        if (engine::Object* const face = isHit ? object().Find("Face") : nullptr)
            engine::Tween::ShakePosition(*face, {6, 6, 0}, {.time = 0.3f, .isLocal = true});
    }
}
