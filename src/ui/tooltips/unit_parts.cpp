// The parts of tooltips about heroes, and about their effects as lords and mayors.
#include "core/client_const.h"
#include "core/looks/color_util.h"
#include "core/scene_util.h"
#include "data/job_util.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "data/town_util.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_town.h"
#include "player/units/effect_bonus.h"
#include "player/units/user_unit.h"
#include "player/user_data.h"
#include "ui/tooltips/tooltip_parts.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/leader_effects.h"
#include "ui/widgets/heroes/unit_ui.h"

using Type = TooltipSubject::Type;

bool TooltipParts::UnitHead(engine::Object& part, const TooltipSubject& subject) {
    const Unit* const unit = Rows<Unit>()[subject.id];
    // An id without a row in the table hides the whole head.
    if (!unit) return false;
    const JobType* const line = Rows<JobType>()[unit->jobType];
    Util::SetUILabel(part.Find("Name"), unit->name);
    Util::SetUILabel(part.Find("JobTypeValue"), line ? line->name : Text());
    Util::SetUILabel(part.Find("GradeValue"), UnitCommonFunc::GetUnitGrade(subject.id));
    if (auto* const face = part.GetInChildren<UnitUI>(true)) {
        // A reward takes precedence over the player's hero, and the hero over the plain unit; only
        // the plain unit uses the subject's skin.
        if (subject.reward) {
            face->SetReward(*subject.reward);
        } else if (subject.userUnit) {
            face->SetUserUnit(subject.userUnit.get());
        } else {
            face->SetUnit(subject.id, subject.skinItemId);
        }
    }
    return true;
}

bool TooltipParts::UnitStat(engine::Object& part, const TooltipSubject& subject) {
    // An id belongs to the table of the subject's type, so the type is checked first; otherwise
    // the id of an item could pick an unrelated hero.
    const Unit* const unit = subject.type == Type::Unit ? Rows<Unit>()[subject.id] : nullptr;
    if (!unit) return false;
    // A hero at hand shows his current stats, otherwise the table's base values are shown. The
    // constructor takes them in the order str, cha, wis, dex, luck, which differs from the order
    // of the rows below.
    const GeneralStat stat = subject.userUnit
                                 ? subject.userUnit->generalStat()
                                 : GeneralStat(unit->str, unit->cha, unit->wis, unit->dex, unit->luck);
    // Rows are found by name, so a template may leave some out. A stat of 0 is shown as a dash.
    for (const auto& [name, value] : {std::pair("Str", stat.str),
                                      {"Dex", stat.dex},
                                      {"Wis", stat.wis},
                                      {"Luck", stat.luck},
                                      {"Cha", stat.cha}})
        if (const engine::Object* const row = part.Find(name))
            Util::SetUILabel(row->Find("Value"), value == 0 ? "-" : std::to_string(value));
    return true;
}

// Shows the items that come with a hero who is a reward.
bool TooltipParts::UnitSubRewards(engine::Object& /*part*/, const TooltipSubject& subject) {
    return subject.type == Type::Unit && subject.reward;
}

// ---- Lords and mayors

namespace {

// Counts the units that the town's owner has in its defense decks. No town, or a town without an
// owner, counts as 0, so callers may pass null.
int DefendersOf(const UserTown* town) {
    const UserData* const owner = town ? town->ownerData() : nullptr;
    return owner ? owner->defenseDecks->GetNumUnitsIn(town->id) : 0;
}
int BonusOf(int defenders) {
    // The table is indexed by the number of defenders. The cast turns a negative number into a
    // huge one, so a single comparison gives 0 for numbers on either side of the table.
    const auto place = static_cast<std::size_t>(defenders);
    return place < std::size(ClientConst::mayorEffectBonus) ? ClientConst::mayorEffectBonus[place] : 0;
}

// Serves both tables of effects, which share the fields name and type; the caller words the worth,
// as only mayors have a bonus.
template <class Effect>
void ShowEffect(const engine::Object& head, const Effect& effect, LocalizedText worth) {
    Util::SetUILabel(head.Find("Name"), effect.name);
    Util::SetUILabel(head.Find("SkillType"), Util::GetLeaderEffectTypeDesc(effect.type));
    Util::SetUILabel(head.Find("Cond"), std::move(worth));
}

}  // namespace

bool TooltipParts::LeaderEffectHead(engine::Object& part, const TooltipSubject& subject) {
    const UserUnit* const hero = subject.userUnit.get();
    // The worth of an effect is computed from the hero, so without one there is nothing to show.
    if (!hero) return false;
    auto* const lordIcon = Util::GetSpecificComponent<LordEffectUI>(&part, "inst_LordEffect");
    auto* const mayorIcon = Util::GetSpecificComponent<MayorEffectUI>(&part, "inst_MayorEffect");
    // Whatever isn't a lord's effect is treated as a mayor's from here on. The template holds both
    // icons, and one of them is always switched off, so that a tooltip can change from one kind to
    // the other.
    const bool isLords = subject.type == Type::LordEffect;
    if (lordIcon) lordIcon->object().SetActive(isLords);
    if (mayorIcon) mayorIcon->object().SetActive(!isLords);
    if (lordIcon && isLords) lordIcon->SetLordEffect(subject.userUnit, false);
    if (mayorIcon && !isLords) mayorIcon->SetMayorEffect(subject.userUnit, subject.userTown, false);
    if (isLords) {
        const LordEffect* const effect = Rows<LordEffect>()[subject.id];
        if (effect) ShowEffect(part, *effect, {"{0}%", Util::GetLordEffectValue(*hero)});
        return effect != nullptr;
    }
    const MayorEffect* const effect = Rows<MayorEffect>()[subject.id];
    if (!effect) return false;
    // The bonus comes from the number of defenders and is shown beside the value, not added to it:
    // a value of 10 with a bonus of 3 reads 10%(+3%), and without a bonus just 10%.
    const int value = Util::GetMayorEffectValue(*hero), bonus = BonusOf(DefendersOf(subject.userTown.get()));
    ShowEffect(part, *effect,
               bonus < 1 ? LocalizedText{"{0}%", value}
                         : LocalizedText{"[19ff18]{0}%[ffffff]([ffd905]+{1}%[ffffff])", value, bonus});
    return true;
}

// Shows how long a lord's effect lasts, and when it can be used again. One that isn't used by hand always
// holds.
bool TooltipParts::LordEffectTime(engine::Object& part, const TooltipSubject& subject) {
    const LordEffect* const effect =
        subject.type == Type::LordEffect ? Rows<LordEffect>()[subject.id] : nullptr;
    if (!effect || !subject.userUnit || !subject.canUseLordEffect) return false;
    // The hero's level picks the step, and a negative index is raised to 0, the first step. Both
    // lists of times are read at this one index, so they need an entry for each step.
    const auto step = static_cast<std::size_t>(
        std::max(0, Util::GetIndexByLevel(effect->level, subject.userUnit->level())));
    // Times are in seconds and shown as hours and minutes: 5430 gives 5430 / 3600 = 1 and 90 % 60
    // = 30, so 01:30, and the last 30 seconds are dropped.
    for (const auto& [name, seconds] :
         {std::pair("Duration", effect->effectTime[step]), {"Cooltime", effect->coolTime[step]}})
        if (const engine::Object* const row = part.Find(name))
            Util::SetUILabel(row->Find("Value"), Format("{0:00}:{1:00}", seconds / 3600, seconds / 60 % 60));
    return true;
}

// Shows the bonus that a mayor gets for more defenders of the town.
bool TooltipParts::MayorEffectByDefenseDeck(engine::Object& part, const TooltipSubject& subject) {
    const MayorEffect* const effect =
        subject.type == Type::MayorEffect ? Rows<MayorEffect>()[subject.id] : nullptr;
    if (!effect) return false;
    // A town that isn't a castle is treated like no town at all: it then has 1 place and 0
    // defenders, so the rows 2 to 5 are all drawn as closed.
    const UserTown* const castle =
        subject.userTown && subject.userTown->isCastle() ? subject.userTown.get() : nullptr;
    // Reads the castle without a check, so it may only be called when there is one.
    const auto applies = [&] {
        using EnumData::LeaderEffectRange, EnumData::TownBuildingType;
        const auto plant = [&](TownBuildingType type) {
            return ToInt(TownUtil::GetLeaderEffectRange(castle->id, type));
        };
        // The effect reaches the castle if its range is all states, the castle's own state, or the
        // range that belongs to the castle's food or silver plant.
        const int range = effect->effectRange;
        return range == ToInt(LeaderEffectRange::AllState) || range == castle->townInfo->state ||
               range == plant(TownBuildingType::FOOD_PLANT) || range == plant(TownBuildingType::SILVER_PLANT);
    };
    const int places = castle ? castle->GetDefenceSlotCount() : 1, defenders = DefendersOf(castle);
    // The rows are children named "2" to "5". With 4 places and 3 defenders, row 3 is white if the
    // effect applies, rows 2 and 4 are grey as open, and row 5 is dark as closed.
    for (int count = 2; count <= 5; ++count) {
        const engine::Object* const row = part.Find(std::to_string(count));
        if (!row) continue;
        // The order of the tests matters: without a castle there are 0 defenders, so no count
        // matches and applies() is never reached with a null castle. Only the exact number of
        // defenders lights a row, not the smaller ones.
        const bool isReached = count <= places && count == defenders && applies();
        constexpr engine::Rgba reached{255, 255, 255}, open{156, 156, 156}, closed{64, 64, 64};
        const engine::Color color = Util::ToColor(isReached ? reached : count <= places ? open : closed);
        Util::SetUILabel(row->Find("Text"), color,
                         {isReached ? "{0} : [ffd905]+{1}%" : "{0} : +{1}%", count, BonusOf(count)});
        Util::SetUISpriteColor(row->Find("Icon"), color);
    }
    return true;
}
