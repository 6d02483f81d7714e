/*
 * Spends a level ticket on a hero, either from the inventory or straight from a letter, and
 * announces the growth. ChooseHero opens the selection and starts UseOn, which awaits Use and
 * calls back on success. Use compares the hero before and after the request to show the effect and
 * report to missions. GetOutcome only predicts the result, for previews.
 */
#include "heroes/growth/level_ticket.h"

#include "battle/deck/battle_deck.h"
#include "data/job_util.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "heroes/growth/growth_report.h"
#include "heroes/growth/promotion_effect.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/navigation/short_cut_run.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

namespace {

// Everything is taken by value, because the routine outlives the selection callback that starts
// it.
engine::Routine UseOn(std::shared_ptr<UserUnit> hero, int itemId, int mailSrl,
                      engine::Callback<void()> onRaised) {
    if (co_await LevelTicket::Use(std::move(hero), itemId, mailSrl)) onRaised();
}

}  // namespace

// The class is settled first, and the reinforcement then follows from the lowest level of that
// class, not from the ticket's level. A hero of class level 3 whose ticket calls for only 2 stays
// at 3.
LevelTicket::Outcome LevelTicket::GetOutcome(const UserUnit& hero, int level) {
    const int jobLevel = std::max(hero.jobLevel(), LevelUtil::GetJobLevelThatReaches(hero.jobType(), level));
    return {jobLevel,
            std::max(hero.reinforceLevel(), Util::GetReinforceLevelByLevel(
                                                hero.id, Util::GetMinLevelByJobLevel(hero.id, jobLevel)))};
}

engine::RoutineOf<bool> LevelTicket::Use(std::shared_ptr<UserUnit> hero, int itemId, int mailSrl) {
    const Item* const ticket = Rows<Item>()[itemId];
    if (!ticket || hero->level() >= ticket->effectValue) co_return false;
    // Here the report holds absolute values, not gains. It must be filled before the request,
    // since the gains below are differences from it.
    const GrowthReport before{hero->level(), hero->reinforceLevel(), hero->jobLevel()};
    // For a letter the server gets the letter's srl in place of the item's id.
    const Reply reply =
        mailSrl != 0 ? co_await HttpRequest::SendAndWait("/mail/reuqestUnitLevelIUpFromMail",
                                                         {{"srl", mailSrl}, {"unitSrl", hero->srl}})
                     : co_await HttpRequest::SendAndWait("/unit/requestUnitLevelUpByItem",
                                                         {{"unitSrl", hero->srl}, {"item_id", itemId}});
    if (!reply.success()) co_return false;
    const GrowthReport grown{hero->level() - before.levels, hero->reinforceLevel() - before.reinforcements,
                             hero->jobLevel() - before.classes};
    std::vector<LocalizedText> lines = {{"장수의 LV이 {0}이 되었습니다.", hero->level()}};
    if (grown.reinforcements > 0)
        lines.push_back({"강화 단계가 {0}단계가 되었습니다.", hero->reinforceLevel() + 1});
    if (grown.classes > 0) lines.push_back({"{0}(으)로 승급하였습니다.", hero->job()->name});
    PromotionEffect::Show(*hero, "성장완료", lines);
    grown.Send(*hero);
    co_return true;
}

bool LevelTicket::ChooseHero(int itemId, int mailSrl, engine::Callback<void()> onRaised) {
    BattleDeck* const deck = BattleDeck::instance();
    const Item* const ticket = Rows<Item>()[itemId];
    if (!deck || !ticket) return false;
    // Only a ticket in a letter is checked for a suitable hero beforehand. The notice counts as
    // handled, hence true.
    if (mailSrl != 0 && std::ranges::none_of(*Mine().units, [ticket](const auto& hero) {
            return hero->level() < ticket->effectValue;
        })) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "조건에 맞는 장수가 존재하지 않습니다.");
        return true;
    }
    deck->ShowUnitSelect(*ticket, [=](UserUnit* chosen) {
        // The chosen hero is looked up again by srl to get a shared pointer, which keeps the hero
        // alive while the request runs.
        const auto hero = chosen ? (*Mine().units)[chosen->srl] : nullptr;
        if (hero) ShortCutRun::instance().StartRoutine(UseOn(hero, itemId, mailSrl, onRaised));
    });
    return true;
}
