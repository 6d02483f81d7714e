/*
 * Shows a hero's stats, class ranges and skill button, and opens the related popups. UpdateUI
 * passes the hero to whichever meters the template contains and then draws the ranges. The buttons
 * reach their methods through the names registered in Describe, so these names must match those in
 * the template.
 */
#include "heroes/details/panel_unit_stat.h"

#include "battle/hud/popup_skill_list.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/jobs.h"
#include "heroes/details/popup_unit_history.h"
#include "player/units/user_unit.h"
#include "social/board/panel_board.h"
#include "ui/popups/help_panel.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/stat_meters.h"

COMPONENT(PanelUnitStat)

void PanelUnitStat::Describe(engine::ComponentClass& type) {
    type.Operation("ShowUnitHistoryPanel", &PanelUnitStat::ShowUnitHistoryPanel);
    type.Operation("ShowUnitSkills", &PanelUnitStat::ShowUnitSkills);
    type.Operation("ShowUnitBoard", &PanelUnitStat::ShowUnitBoard);
    type.Operation("ShowHelp", &PanelUnitStat::ShowHelp);
}

// Doesn't depend on PanelUnitStat: any object that has the children "AttackRange" and
// "EffectRange" can be passed as the page.
void ShowJobRanges(const engine::Object& page, int jobId) {
    Util::SetUISprite(page.Find("AttackRange/Picture"), SpritesLib::GetJobHitRange(jobId));
    const engine::SpriteFrame effect = SpritesLib::GetJobEffectRange(jobId);
    // classes that hit only one tile have no effect range
    Util::SetObjectVisible(page.Find("EffectRange"), bool(effect));
    Util::SetUISprite(page.Find("EffectRange/Picture"), effect);
}

void PanelUnitStat::UpdateUI() {
    const UserUnit& hero = *userUnit();
    // Each meter is optional, so a template may leave some of them out.
    if (auto* const meter = object().GetInChildren<TroopsStatMeter>(true)) meter->SetUserUnitStat(hero);
    if (auto* const meter = object().GetInChildren<GeneralStatMeter>(true)) meter->SetUserUnit(hero);
    if (auto* const meter = object().GetInChildren<UnitStatMeter>(true)) meter->SetUserUnit(&hero);
    ShowJobRanges(object(), hero.jobID());
    // The row is found by the class type, while the ranges above go by the job id. Without a row,
    // or with an empty skill id, the button stays disabled.
    const GetSkill* const skills = Rows<GetSkill>()[hero.jobType()];
    Util::SetButtonEnable(object().Find("BtnArtifice"), skills && !skills->skillId.empty());
}

void PanelUnitStat::ShowUnitHistoryPanel() { PopupUnitHistory::Show(userUnit()); }
void PanelUnitStat::ShowUnitSkills() { PopupSkillList::Show(userUnit(), nullptr); }
void PanelUnitStat::ShowUnitBoard() {
    PanelBoard::Show(EnumData::BoardType::Unit, userUnit()->id, userUnit()->skinItemId);
}
void PanelUnitStat::ShowHelp() { HelpPanel::Show(); }
