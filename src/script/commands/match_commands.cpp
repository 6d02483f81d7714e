// Commands of the scripts that lead matches between players.

#include "battle/field/arrow_rain.h"
#include "core/enums/signs.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/user_spells/user_spell_rule.h"
#include "script/event_cmd_base.h"

using Zorvik::UnitSide;

namespace {

// Places that give points for spells to the side that holds them.
struct EventCmd539 final : EventCmdBase {
    COMMAND(EventCmd539, 539, "ObjectCreateTacticsResource", mapObjectIds, positions)
    std::vector<int> mapObjectIds;
    std::vector<IntVector2> positions;
    void Do() override {
        if (UserSpellRule::IsOn()) UserSpellRule::instance().CreateTacticsObject(mapObjectIds, positions);
    }
};

struct EventCmd640 final : EventCmdBase {
    COMMAND(EventCmd640, 640, "SetArrowRainSetting", turns, leftArrowAreas, rightArrowAreas, arrowDamages,
            arrowMpDamages)
    std::vector<int> turns;  // the turn from which each stage applies
    std::vector<IntRect> leftArrowAreas, rightArrowAreas;
    std::vector<int> arrowDamages, arrowMpDamages;  // in percent
    void Do() override {
        if (turns.empty()) return Fail();
        Battle::ArrowRain::instance().SetArrowRain(turns, leftArrowAreas, rightArrowAreas, arrowDamages,
                                                   arrowMpDamages);
    }
};

// How many of a player's units wait to take the place of others.
struct EventCmd734 final : EventCondition {
    COMMAND(EventCmd734, 734, "CheckTagQueue", unitSide, queueCount, sign)
    UnitSide unitSide = UnitSide::OWN;
    int queueCount = 0;
    EnumData::CompareSign sign = EnumData::CompareSign::GREATER_THAN_OR_EQUAL_TO;
    bool Holds() override {
        BattlePlay::BattlePlayData* const match = Match().battlePlayData.get();
        const bool isHost = unitSide == UnitSide::OWN || unitSide == UnitSide::ALLY;
        const BattlePlay::BattleUser* const player = !match   ? nullptr
                                                     : isHost ? match->host()
                                                              : match->opponent();
        return EnumData::CheckCompare(player ? player->GetQueueUnitCount() : 0, queueCount, sign);
    }
};

}  // namespace
