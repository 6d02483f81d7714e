/*
 * Chooses which of the six pictures below the gauge is visible. Both SetType overloads turn their
 * type into a picture's name and pass it to ShowOnly, so the later call replaces the choice of the
 * earlier one, whichever overload made it.
 */
#include "ui/widgets/goods/reward_progressbar_ui.h"

#include "ui/widget_util.h"

COMPONENT(RewardProgressbarUI)

using EnumData::GoodsType;
using EnumData::ItemType;

// Names are compared as text. "Icon_Gold" shows that picture and hides the other five; a name
// outside the list hides all six.
static void ShowOnly(const engine::Object& gauge, std::string_view shown) {
    for (const char* const icon : {"Icon_Food", "Icon_Silver", "Icon_Gold", "Icon_EnchanceKeep",
                                   "Icon_Enchance", "Icon_TreasureCreate"})
        Util::SetObjectVisible(gauge.Find(icon), icon == shown);
}

void RewardProgressbarUI::SetType(GoodsType type) {
    ShowOnly(object(), type == GoodsType::Food     ? "Icon_Food"
                       : type == GoodsType::Silver ? "Icon_Silver"
                       : type == GoodsType::Gold   ? "Icon_Gold"
                                                   : "");
}
void RewardProgressbarUI::SetType(ItemType type) {
    ShowOnly(object(), type == ItemType::ENHANCE_TICKET     ? "Icon_Enchance"
                       : type == ItemType::ENHANCE_KEEPER   ? "Icon_EnchanceKeep"
                       : type == ItemType::CRAFT_INGREDIENT ? "Icon_TreasureCreate"
                                                            : "");
}
