/*
 * Copies the server's constants from a parsed reply into the ClientConst globals, which are its
 * only output. A reply not marked as successful changes nothing. Otherwise the function walks down
 * to the "const" object and reads each value by key straight into its global.
 */
#include "core/client_const_parser.h"

#include "core/client_const.h"

namespace ClientConstParser {

void Deserialize(const JsonObject& reply) {
    if (!reply.Get("success", false)) return;
    const JsonObject constants = reply.Object("packet").Object("myData").Object("const");
    constants.Read("expBonusBaseCost", ClientConst::costUnitExpBoost);
    constants.Read("chatAllSendRankLimit", ClientConst::ChattingAllSendMinLevel);
    constants.Read("chatAllSendCost", ClientConst::ChattingAllSendCost);
    constants.Read("battleFieldCostMultiple", ClientConst::BattleFieldAttackCostMultiple);

    // The two costs are replaced only when the reply holds an array of exactly two; a plain number
    // or three entries leave both as they were.
    const json::value* const costs = constants.Object("treasureEnhance").Find("changeCost");
    if (costs && costs->is_array() && costs->get_array().size() == 2)
        for (const int i : {0, 1})
            ReadJson(costs->get_array()[i], ClientConst::treasureEnhancePassiveSetCost[i]);

    const JsonObject raid = constants.Object("raid");
    raid.Read("ExchangeRate", ClientConst::RaidExchangeRate);
    raid.Read("RefreshUnitsCost", ClientConst::RaidRefreshUnitsCost);
    raid.Read("MaxRage", ClientConst::RaidMaxRage);
    constants.Object("worldboss").Read("ticketPrice", ClientConst::WorldBossTicketPrice);
}

}  // namespace ClientConstParser
