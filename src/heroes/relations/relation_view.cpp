/*
 * Turns a bond's table row and the player's own data into what the screens show: the bond's state,
 * its battle conditions, and its stars, faces, stats and passives. StateOf ranks the bond and
 * ShowState picks a label by that rank, StepsOf gathers the conditions as plain values without
 * touching a widget, and the Show functions for lists pass a count and a callback to FillPlaces,
 * which fits the children of an object to the count. Nothing is kept between calls, so a screen
 * has to call again once the player's data has changed.
 */
#include "heroes/relations/relation_view.h"

#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/localization.h"
#include "core/texts/localized_text.h"
#include "core/texts/number_util.h"
#include "data/passive_util.h"
#include "data/tables/missions.h"
#include "data/tables/passives.h"
#include "data/tables/relations.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "heroes/relations/relation_actions.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_relations.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "ui/widgets/heroes/stat_labels.h"
#include "ui/widgets/heroes/unit_ui.h"

using EnumData::StatType;
using EnumData::UnitRelationPassiveTriggerType;
using RelationView::Step;

// The checks run from the furthest state to the earliest and the first that holds wins, so a bond
// that is both under way and ready to be completed counts as CompleteAble. Locked is what remains.
RelationView::Progress RelationView::StateOf(const RelationList& relation) {
    const UserUnitRelations& mine = *Mine().unitRelations;
    return mine.IsCompleted(relation.id)      ? Progress::Completed
           : mine.IsCompleteAble(relation.id) ? Progress::CompleteAble
           : mine.IsDoing(relation.id)        ? Progress::Doing
                                              : Progress::Locked;
}
void RelationView::ShowState(engine::Object* label, const RelationList& relation) {
    // The state's number is the index, so the looks must stand in the order of Progress: Doing is
    // 1 and takes the second entry. A new state needs its look at the same position.
    static constexpr struct {
        const char* name;
        engine::Rgba color;
    } looks[] = {{"잠김", {150, 146, 134}},
                 {"진행 중", {240, 214, 140}},
                 {"완료 가능", {120, 255, 140}},
                 {"완료", {121, 255, 250}}};
    const auto& look = looks[ToInt(StateOf(relation))];
    Util::SetUILabel(label, Util::ToColor(look.color), look.name);
}

// ---- Steps

static Step HeroesOf(const RelationList& relation) {
    // The count starts at 0 instead of the default 1, because the loop raises it for each hero it
    // finds.
    Step step{.kind = Step::Kind::Heroes, .maximum = 0};
    for (const int unitId : relation.unitId) {
        const Unit* const unit = Rows<Unit>()[unitId];
        // The first id without a row ends the list; ids behind it add neither a name nor to the
        // maximum.
        if (!unit) break;
        const auto& hero = Mine().units->GetUserUnitFromID(unitId);
        step.text += (step.maximum++ > 0 ? ", " : "") + std::string(Localization::Get(unit->name));
        // The comparison adds 0 or 1, and a hero the player doesn't own adds 0. With level 30
        // required and heroes at 35, at 30 and not owned, the step stands at 2 of 3.
        step.progress += hero && hero->realLevel() >= relation.unitLevel;
    }
    // With a required level below 1 the text asks only for recruiting the heroes and names no
    // level.
    step.text += relation.unitLevel < 1 ? LocalizedText(" 등용").Build()
                                        : LocalizedText{" LV.{0} 달성", relation.unitLevel}.Build();
    return step;
}

// The heroes' step comes first and is there for each bond; the achievement and the missions follow
// if the bond names them.
std::vector<Step> RelationView::StepsOf(const RelationList& relation) {
    const MyUserData& mine = Mine();
    std::vector<Step> steps{HeroesOf(relation)};
    if (relation.missionStoryBook > 0) {
        const Achievement* const row = Rows<Achievement>()[relation.missionStoryBook];
        // An achievement id without a row ends the whole list, so the missions are left out too.
        if (!row) return steps;
        const auto& record = (*mine.achievements)[row->id];
        // An achievement is either done or not: progress is 0 or 1 against the default maximum of
        // 1. Its own count appears only in the task text.
        steps.push_back({.kind = Step::Kind::Achievement,
                         .id = row->id,
                         .text = std::string(Localization::Get(row->name)),
                         .task = LocalizedText(row->desc, Util::Commify(row->countVal)).Build(),
                         .progress = record && record->IsCompleted() ? 1 : 0});
    }
    for (const int id : relation.mission) {
        // Ids below 1 aren't looked up. The first such id, or one without a row, ends the
        // missions.
        const CommonMission* const row = id > 0 ? Rows<CommonMission>()[id] : nullptr;
        if (!row) break;
        const auto& record = (*mine.commonMissions)[id];
        // The recorded value isn't capped: 7 of 5 is possible and counts as done. Without a record
        // the progress is 0.
        steps.push_back(
            {.kind = Step::Kind::Mission,
             .id = id,
             .text = std::string(Localization::Get(row->name)),
             .task = LocalizedText(row->desc, Util::Commify(row->countVal)).Build(),
             .progress = record ? record->value : 0,
             .maximum = row->countVal,
             .isPaid = row->checkType == ToInt(EnumData::CommonMissionCheckType::RELATION_PAY_GOODS)});
    }
    return steps;
}

// ---- Widgets

// Fills the children of `places` in order, adds copies of the first where there are too few, and hides those
// that are left over.
template <class Fill>
static void FillPlaces(engine::Object* places, int count, const Fill& fill) {
    // Copies are made of child 0, so an object without children stays empty. With 2 children and a
    // count of 5, three copies are added; a later call with 1 hides four of the five and removes
    // none.
    while (places && places->childCount() > 0 && places->childCount() < count)
        Util::InstantiateOn(places->Child(0), places, {.preserveLocalPosition = true});
    for (int i = 0; places && i < places->childCount(); ++i) {
        // The place is switched on before it is filled, so that the callback can still hide it, as
        // ShowPassives does.
        places->Child(i)->SetActive(i < count);
        if (i < count) fill(*places->Child(i), i);
    }
    if (auto* const grid = places ? places->Get<engine::Grid>() : nullptr) grid->Reposition();
}

void RelationView::ShowTier(engine::Object* stars, int tier) {
    FillPlaces(stars, tier, [](engine::Object&, int) {});
}

void RelationView::ShowFaces(engine::Object* faces, const RelationList& relation) {
    FillPlaces(faces, relation.unitId.size(), [&](engine::Object& place, int i) {
        auto* const face = place.GetInChildren<UnitUI>();
        if (!face) return;
        const int unitId = relation.unitId[i];
        const auto& hero = Mine().units->GetUserUnitFromID(unitId);
        face->SetUnit(unitId, hero ? hero->skinItemId : 0);
        // The id is copied into the handler, since the tap comes long after this function's
        // references have gone.
        face->OnClickHandler = [unitId](UnitUI&) { UnitRelationUIUtil::OpenUnitSubmenuPopup(unitId, false); };
    });
}

void RelationView::ShowStats(engine::Object* stats, const RelationList& relation) {
    FillPlaces(stats, relation.baseStatType.size(), [&](engine::Object& place, int i) {
        auto* const stat = place.GetInChildren<BaseStatUI>();
        if (!stat) return;
        // Type and value belong together by position, so both lists need the same order and a
        // value for each type.
        const StatType type{relation.baseStatType[i]};
        const int value = relation.baseStatVal[i];
        stat->SetStat(type, value);
        stat->OnClickCallback = [=] {
            Util::ShowTooltip(PrefabsLib::passiveTooltip(),
                              {.type = TooltipSubject::Type::BaseStat, .id = ToInt(type), .amount = value});
        };
    });
}

void RelationView::ShowPassives(engine::Object* passives, const RelationList& relation) {
    FillPlaces(passives, relation.passive.size(), [&](engine::Object& place, int i) {
        // The bond names an entry of PassiveList, which joins a passive with its value. Both
        // lookups can fail, and then the place is hidden even if others follow it.
        const PassiveList* const row = Rows<PassiveList>()[relation.passive[i]];
        const Passive* const passive = row ? Rows<Passive>()[row->passive] : nullptr;
        place.SetActive(passive != nullptr);
        if (!passive) return;
        const LocalizedText when = UnitRelationUIUtil::GetPassiveTriggerTypeText(
            UnitRelationPassiveTriggerType{relation.passiveType[i]}, relation.passiveUnitCount[i]);
        if (auto* const icon = place.GetInChildren<PassiveUI>()) {
            icon->SetPassive(passive, row->val);
            icon->SetIsTreasurePassive(true);
            icon->OnClickCallback = [row, passive, when](SpecialStateUI&) {
                Util::ShowTooltip(PrefabsLib::passiveTooltip(),
                                  {.type = TooltipSubject::Type::RelationPassive,
                                   .id = passive->id,
                                   .passive = {.passiveId = passive->id, .val = row->val},
                                   .passiveList = row,
                                   .origin = when});
            };
        }
        Util::SetUILabel(place.Find("Name"), Util::GetPassiveName(passive, row->val));
        // The condition is put directly before the description; the same condition goes into the
        // tooltip as its origin.
        Util::SetUILabel(place.Find("Desc"), when.Build() + Util::GetPassiveDescByList(row->id).Build());
    });
}
