// The nation on the local game server: what it researches, and what its people think of their lord.
#include "data/level_util.h"
#include "data/permanent_data.h"
#include "data/tables/lords.h"
#include "server/goods.h"

using EnumData::GoodsType;
using Key = ServerRecords::Key;

namespace {

const PermanentData& Tables() { return PermanentData::instance(); }

// A technology without a record counts as level 0, so nothing has to be written before the first
// research.
int ResearchOf(Holder& player, int techId) {
    const json::object* const tech = player["techs"].Find(static_cast<Key>(techId));
    return tech ? static_cast<int>(NumberOf(*tech, "lev")) : 0;
}

void Research(Call& call) {
    const Tech* const tech = Tables().teches[call.arguments.Get("techId", 0)];
    Require(tech, "no such technology");
    const Tech* const previous = Tables().teches[tech->previous];
    // A "previous" below 1 means that nothing has to come first. Otherwise the one before must
    // stand at its own highest level, and an id that is not in the table refuses the call.
    Require(tech->previous < 1 || (previous && ResearchOf(call.player, previous->id) >= previous->maxLv),
            "not researched");
    const int level = ResearchOf(call.player, tech->id);
    Require(level < tech->maxLv, "max level");
    // Each list holds one value per level, and its last value serves all levels beyond: with {1,
    // 5, 9}, level 1 gives 5 and level 4 gives 9. An empty list gives 0, so it asks for no rank
    // and costs nothing.
    const auto now = [&](const Ints& values) {
        return values.empty() ? 0 : values[std::min(level, static_cast<int>(values.size()) - 1)];
    };
    Require(
        LevelUtil::GetUserLevel(static_cast<int>(NumberOf(call.player.user(), "exp"))) >= now(tech->needRank),
        "not enough lord level");
    const int type = now(tech->cType), cost = now(tech->cVal);
    if (cost > 0) Pay(call.player, GoodsType{type}, cost);
    call.player["techs"].ChangeOrAdd(static_cast<Key>(tech->id))["lev"] = level + 1;
    call.reply["goodsType"] = type;
    call.reply["cost"] = cost;
}

const Serves nation({{"/tech/UpdateTech", Research}});

}  // namespace
