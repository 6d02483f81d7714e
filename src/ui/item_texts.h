// The stats of an item in a label, a line for each.
#pragma once

namespace engine {
class Object;
}

namespace Util {

// So many lines at most, below -1 all. What is left of them goes to the passives: to all, or to none.
void SetItemStat(engine::Object* label, int itemID, int itemLevel, int lineNumLimit);

}  // namespace Util
