#include "core/client_const_parser.h"

#include "core/client_const.h"
#include "engine/log.h"

namespace ClientConstParser {

void GetConstData(const JsonObject& reply) {
    if (reply.Get("success", false)) NOT_BUILT("requests to the game server: /option/getConstData");
}

void Deserialize(const JsonObject& reply) {
    if (!reply.Get("success", false)) return;
    const JsonObject constants = reply.Object("packet").Object("myData").Object("const");
    constants.Read("expBonusBaseCost", ClientConst::costUnitExpBoost);
    constants.Read("chatAllSendRankLimit", ClientConst::ChattingAllSendMinLevel);
    constants.Read("chatAllSendCost", ClientConst::ChattingAllSendCost);
    constants.Read("battleFieldCostMultiple", ClientConst::BattleFieldAttackCostMultiple);

    std::vector<int> changeCost;
    constants.Object("treasureEnhance").Read("changeCost", changeCost);
    if (changeCost.size() == 2) std::ranges::copy(changeCost, ClientConst::treasureEnhancePassiveSetCost);

    const JsonObject raid = constants.Object("raid");
    raid.Read("ExchangeRate", ClientConst::RaidExchangeRate);
    raid.Read("RefreshUnitsCost", ClientConst::RaidRefreshUnitsCost);
    raid.Read("MaxRage", ClientConst::RaidMaxRage);
    constants.Object("worldboss").Read("ticketPrice", ClientConst::WorldBossTicketPrice);
}

}  // namespace ClientConstParser
