/*
 * Shows a unit's conditions as marks around it. Show first hides what was there, then turns the
 * rows of the conditions into marks: arrows at the feet that are switched on in place, marks at
 * the center, and a list for either side. MarkOf builds marks on demand and keeps them, so later
 * calls of Show reuse them. ShowPage lays a side's list over three places, and a timer calls
 * TurnPages while a side has more marks than fit.
 */
#include "battle/show/condition_marker_controller.h"

#include "battle/units/unit_data.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/conditions.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text_mesh.h"
#include "ui/construction.h"

COMPONENT(ConditionMarkerController)

static constexpr std::size_t placesOfASide = 3;

// Answers the mark of that template, or none without one. A mark without a picture shows the condition's
// icon.
engine::Object* ConditionMarkerController::MarkOf(std::string_view name, std::string_view icon) {
    // An empty result is kept too, so a template that gave no mark isn't tried again for the same
    // icon.
    const auto [found, isNew] = m_marks.try_emplace({std::string(name), std::string(icon)});
    engine::Ref<engine::Object>& mark = found->second;
    if (!isNew) return mark;
    mark = Util::InstantiateOn(PrefabsLib::GetBuffDebuff(name), &object(),
                               {.preserveLocalPosition = true, .preserveLocalScale = true});
    auto* const sprite = mark ? mark->Get<engine::SpriteRenderer>() : nullptr;
    if (sprite && !sprite->sprite().texture)
        if (const auto icons = SpritesLib::GetConditionAtlas())
            if (const engine::SpriteFrame* const frame = icons->Find(icon)) sprite->SetSprite(*frame);
    return mark;
}

// A count of 0 hides the number, which is how conditions that don't stack come without one.
static void ShowCount(engine::Object& mark, int count) {
    engine::Object* const number = mark.Find("Number");
    if (!number) return;
    number->SetActive(count >= 1);
    if (auto* const text = number->Get<engine::TextMesh>()) text->SetText(std::to_string(count));
}

// A unit with all five conditions of a group bears one mark in their place.
static constexpr struct {
    // The lowest id of the group; its other four conditions must have the ids that follow.
    int first;
    std::string_view mark, icon;
} groups[] = {{ToInt(EnumData::Conditions::ATK_UP), "BuffMark", "condition_36"},
              {ToInt(EnumData::Conditions::ATK_UP_2), "BuffMark", "condition_38"},
              {ToInt(EnumData::Conditions::ATK_DOWN), "DebuffMark", "condition_37"},
              {ToInt(EnumData::Conditions::ATK_DOWN_2), "DebuffMark", "condition_39"}};
static constexpr int sizeOfGroup = 5;

static bool IsComplete(int first, const UserUnit& hero) {
    for (int id = first; id < first + sizeOfGroup; ++id)
        if (!hero.HasConditions(id)) return false;
    return true;
}

// The mark and icon of a condition: those of its group, once that is complete.
static std::pair<std::string_view, std::string_view> LookOf(const Condition& row, int mark,
                                                            const UserUnit& hero) {
    // With a complete group, five conditions get the same look here, so MarkOf answers the same
    // object five times and Show lists it once.
    for (const auto& group : groups)
        if (row.id >= group.first && row.id < group.first + sizeOfGroup && IsComplete(group.first, hero))
            return {group.mark, group.icon};
    return {row.markerName[mark], row.icon};
}

void ConditionMarkerController::Show(const UnitData& unit) {
    using enum EnumData::ConditionViewType;
    // Marks stay in the map while hidden. Those that are still wanted are switched on again below.
    for (const auto& [name, mark] : m_marks)
        if (mark) mark->SetActive(false);
    for (const char* const holder : {"BuffArrow", "DebuffArrow"})
        if (engine::Object* const marks = object().Find(holder))
            for (int i = 0; i < marks->childCount(); ++i) marks->Child(i)->SetActive(false);
    // The lists are built anew, but the page of each side stays, so a change of conditions doesn't
    // throw the rotation back to its start.
    m_buffs.marks.clear();
    m_debuffs.marks.clear();

    for (const auto& condition : unit.userUnit().conditions()) {
        const Condition* const row = Rows<Condition>()[condition->conditionId];
        // Names and places are read in pairs by the same index, so a row with unequal numbers of
        // them is left out.
        if (!row || row->markerName.size() != row->viewLoc.size()) continue;
        const bool isBuff = row->buffType == 1;
        for (int i = 0; i < row->markerName.size(); ++i) {
            const auto place = static_cast<EnumData::ConditionViewType>(row->viewLoc[i]);
            if (place == BOTTOM) ShowAtFeet(isBuff ? "BuffArrow" : "DebuffArrow", row->markerName[i]);
            if (place != DEBUFF && place != BUFF && place != CENTER) continue;
            const auto [name, icon] = LookOf(*row, i, unit.userUnit());
            engine::Object* const mark = MarkOf(name, icon);
            if (!mark) continue;
            ShowCount(*mark, row->isStack == 1 ? condition->StackCount() : 0);
            if (place == CENTER) {
                mark->SetParent(object().Find("Center"), false);
                mark->SetActive(true);
                continue;
            }
            auto& marks = (place == BUFF ? m_buffs : m_debuffs).marks;
            if (std::ranges::find(marks, mark) == marks.end()) marks.push_back(mark);
        }
    }
    ShowPage(m_buffs);
    ShowPage(m_debuffs);

    // The timer runs just while a side has a fourth mark. One that is already running is left
    // alone, so that repeated calls don't add another.
    CentralTimer& timer = CentralTimer::instance();
    const CentralTimer::Callback turns{this, &ConditionMarkerController::TurnPages};
    const bool hasMore = std::max(m_buffs.marks.size(), m_debuffs.marks.size()) > placesOfASide;
    if (!hasMore)
        timer.RemoveTimer(turns);
    else if (!timer.HasTimer(turns))
        timer.AddTimer(ClientConst::CONDITION_ROTATION_TERM, turns);
}

void ConditionMarkerController::ShowAtFeet(const char* holder, std::string_view name) {
    const engine::Object* const marks = object().Find(holder);
    if (engine::Object* const mark = marks ? marks->Find(name) : nullptr) mark->SetActive(true);
}

void ConditionMarkerController::ShowPage(Side& side) {
    // Wraps after the last page and also when the list has shrunk. With 7 marks, page 2 still
    // shows the seventh, while page 3 gives 9 >= 7 and goes back to 0.
    if (side.page * placesOfASide >= side.marks.size()) side.page = 0;
    const engine::Object* const places = object().Find(side.places);
    for (std::size_t i = 0; places && i < side.marks.size(); ++i) {
        // Marks of different pages share a place: index 4 goes to place 1 and is seen on page 1.
        // The holder needs three children for this.
        side.marks[i]->SetParent(places->Child(static_cast<int>(i % placesOfASide)), false);
        side.marks[i]->SetActive(i / placesOfASide == side.page);
    }
}

void ConditionMarkerController::TurnPages() {
    // Both sides turn together. A side with three marks or fewer falls back to page 0 at once and
    // looks unchanged.
    for (Side* const side : {&m_buffs, &m_debuffs}) {
        ++side->page;
        ShowPage(*side);
    }
}
