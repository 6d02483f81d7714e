/*
 * Draws a battle's missions as a row of seals, together with the goods won and the price of a
 * replay. ShowVictoryGrade lays down the seals from earlier battles and ShowStampingEffect stamps
 * this battle's successes over them, so they must run in that order. Both walk the same sorted
 * missions, which ties each mission to its seal by place.
 */
#include "battle/results/finish_with_seals.h"

#include "battle/field/battle_missions.h"
#include "battle/results/finish_popup_color.h"
#include "core/looks/sounds_lib.h"
#include "core/texts/number_util.h"
#include "data/mission_func.h"
#include "data/tables/missions.h"
#include "engine/device/sound.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/price.h"
#include "ui/widget_util.h"

engine::Object* FinishWithSeals::Seal(std::size_t place) const {
    // Places count from 0, the objects from 1: place 0 is "Seal1".
    return object().Find("StampInfo/Seal" + std::to_string(place + 1));
}

void FinishWithSeals::ShowVictoryGrade(int grade) const {
    const auto missions = BattleMissions::instance().GetSortedMissions();
    for (std::size_t i = 0; i < missions.size(); ++i) {
        engine::Object* const seal = Seal(i);
        // A layout may have fewer seals than the battle has missions; the rest are passed over.
        if (!seal) continue;
        seal->SetActive(true);
        Util::SetUILabel(seal->Find("Info"), MissionFunc::GetMissionString(missions[i]->row->id));
        // A grade of 2 marks the first two seals as won and leaves the third open.
        Util::SetUISprite(seal, grade > static_cast<int>(i) ? "mission_seal_p" : "mission_seal_d");
        Util::SetObjectVisible(seal->Find("SuccessFX"), false);
    }
}

void FinishWithSeals::ShowStampingEffect() const {
    const auto missions = BattleMissions::instance().GetSortedMissions();
    for (std::size_t i = 0; i < missions.size(); ++i) {
        engine::Object* const seal = Seal(i);
        if (!seal) continue;
        const bool hasAchieved = missions[i]->IsSucceed();
        // A mission that failed this time keeps its sprite, so a seal won earlier is not lost.
        if (hasAchieved) Util::SetUISprite(seal, "mission_seal_s");
        Util::SetObjectVisible(seal->Find("SuccessFX"), hasAchieved);
        const engine::Object* const info = seal->Find("Info");
        if (const auto* const colors = info ? info->Get<FinishPopupColor>() : nullptr)
            colors->Judge(hasAchieved);
    }
    // One sound serves all seals, outside the loop.
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_stampOn());
}

void FinishWithSeals::UpdateGoods(const JsonObject& reply) const {
    for (const auto& [label, key] : {std::pair("UserExp", "addUserExp"),
                                     {"Silver", "addSilver"},
                                     {"Food", "addFood"},
                                     {"Stamp", "addHonor"}})
        Util::SetUILabel(object().Find("Reward/" + std::string(label)), Util::Commify(reply.Get(key, 0)));
}

void FinishWithSeals::ShowReplayFood(int food) const {
    // The last argument says whether the player's food covers the price; exactly enough will do.
    Util::SetAmount(object().Find("BottomMenu/BtnReplay/Food"), food, Mine().info->food() >= food);
}
