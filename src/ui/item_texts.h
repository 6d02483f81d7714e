// Item stats in a label, a line for each.
#pragma once

namespace engine {
class Object;
}

namespace Util {

// Shows at most lineNumLimit lines of stats, or all when it is below -1. If a line is left over, all passives
// follow.
void SetItemStat(engine::Object* label, int itemID, int itemLevel, int lineNumLimit);

}  // namespace Util
