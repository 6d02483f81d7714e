/*
 * Answers questions about one kind of soldiers for the current player: whether it is owned, how
 * far it may be trained, why it can't be hired or trained, what training costs and how its card
 * looks. Nothing is stored here; the functions combine table rows with the player's level, VIP
 * level and features on every call. The two functions that give a reason return a ready message,
 * and an empty text means that nothing stands in the way.
 */
#include "world/soldiers/soldiers.h"

#include "core/features.h"
#include "data/kinds.h"
#include "data/level_util.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/soldiers.h"
#include "data/tables/units.h"
#include "player/my_user_data.h"
#include "player/units/unit_look.h"
#include "player/units/user_soldiers.h"
#include "player/units/user_unit.h"
#include "player/user_info.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/hero_figure.h"
#include "world/recon/recon_controller.h"

static constexpr int highestLevel = 99;  // of lords

bool Soldiers::IsOwned(int soldierId) { return Mine().soldiers->GetUserSoldier(soldierId) != nullptr; }

std::shared_ptr<UserUnit> Soldiers::MakeUnit(const Soldier& soldier, int level) {
    const Unit* const row = Rows<Unit>()[soldier.unitId];
    // Job type 0 stands in when the unit's row is missing, so a unit is built in that case too.
    const int jobType = row ? row->jobType : 0;
    auto unit = std::make_shared<UserUnit>(
        UserUnit::Description{.uid = Mine().info->uid,
                              .id = soldier.unitId,
                              .jobLevel = LevelUtil::GetJobLevelFromUnitLevel(jobType, level),
                              .exp = LevelUtil::GetUnitExpSum(level)});
    unit->SetReinforceLevel(LevelUtil::GetSoldierReinforce(level, jobType));
    unit->SetStat(true);
    return unit;
}

// ---- Limits of training

bool Soldiers::IsMaxLevel(int level) {
    return level >= LevelUtil::GetLimitedSoldierLevel(Mine().info->uid, highestLevel);
}
bool Soldiers::IsLimitLevel(int level) {
    return level >= LevelUtil::GetLimitedSoldierLevel(Mine().info->uid, Mine().info->level());
}
// Looks through all rows for the smallest fitting id, so their order doesn't matter. With a bonus
// of 5, a row with soldierMaxLv 20 fits level 24 (25 > 24) but not level 25. If no row fits, the
// result is highestLevel.
int Soldiers::GetNextRankForTraining(int level) {
    const int bonus = Features::Manager::GetValue(Ids::soldierTraining);
    int lowest = highestLevel;
    for (const LevelExp& row : Rows<LevelExp>())
        if (row.soldierMaxLv + bonus > level) lowest = std::min(lowest, row.id);
    return lowest;
}

// Only the first unmet condition is reported, in the order rank, VIP level, technology. A techId
// of 0 means that no technology is needed.
LocalizedText Soldiers::WhyNotRecruited(const Soldier& soldier) {
    const UserInfo& player = *Mine().info;
    if (player.level() < soldier.rank) return {"군주랭크 {0}이상 필요.", soldier.rank};
    if (player.vipLevel() < soldier.vipLv) return {"VIP {0}LV 이상 필요.", soldier.vipLv};
    const Tech* const tech = Rows<Tech>()[soldier.techId];
    if (soldier.techId != 0 && Features::Manager::GetTechLevel(soldier.techId, player.uid) < soldier.techLv)
        return {"연구 {0} {1}LV 이상 필요.", tech ? LocalizedText(tech->name).Build() : std::string(),
                soldier.techLv};
    return "";
}
LocalizedText Soldiers::WhyNotTrained(int level) {
    // Asked first, because the other message names a rank to reach, and at the top level no rank
    // would help.
    if (IsMaxLevel(level)) return "최고 레벨입니다.";
    return IsLimitLevel(level) ? LocalizedText("군주랭크 {0}이상 필요.", GetNextRankForTraining(level)) : "";
}

// Adds the price of each step, the level reached not included: from 3 to 5 with upValue 2 it is
// 3*4*2 + 4*5*2 = 64. If `to` isn't above `from`, the cost is 0.
int Soldiers::GetTrainingCost(const Soldier& soldier, int from, int to) {
    int cost = 0;
    for (int level = from; level < to; ++level) cost += level * (level + 1) * soldier.upValue;
    return cost;
}

// ---- Display

void Soldiers::Show(engine::Object* card, int soldierId, int level) {
    const Soldier* const soldier = Rows<Soldier>()[soldierId];
    const Unit* const unit = soldier ? Rows<Unit>()[soldier->unitId] : nullptr;
    if (!card || !unit) return;
    Util::SetUILabel(card->Find("Name"), unit->name);
    Util::SetUILabel(card->Find("Sort"), {"LV.{0}", level});
    engine::Object* const place = card->Find("unitImage");
    if (!place) return;
    const UnitLook look{.unitId = unit->id,
                        .jobType = unit->jobType,
                        .jobLevel = LevelUtil::GetJobLevelFromUnitLevel(unit->jobType, level)};
    // A figure already on the card is used again, so showing another kind there doesn't pile up
    // figures.
    if (auto* const figure = place->GetInChildren<HeroFigure>())
        figure->Show(look);
    else if (HeroFigure* const created = HeroFigure::Create(look, place, 84))
        created->SetDepth(4);
}

void Soldiers::RefreshRecon() {
    if (ReconController* const recon = ReconController::instance()) recon->UpdateAndDrawUnitSlots();
}
