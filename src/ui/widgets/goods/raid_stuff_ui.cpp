/*
 * Keeps an icon and a count in step with the material chosen through SetStuffType. While the
 * widget is enabled, UpdateUI runs again whenever the player's items or info are deserialized. A
 * tap looks the material up in a table of item ids and opens that item's tooltip at the widget's
 * place.
 */
#include "ui/widgets/goods/raid_stuff_ui.h"

#include "core/texts/number_util.h"
#include "player/goods/user_items.h"
#include "player/missions/raid_util.h"
#include "player/my_user_data.h"
#include "ui/tooltips/goods_tooltips.h"
#include "ui/widget_util.h"

COMPONENT(RaidStuffUI)

void RaidStuffUI::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickStuff", &RaidStuffUI::OnClickStuff);
}
void RaidStuffUI::SetStuffType(EnumData::RaidStuffType type) {
    m_stuffType = type;
    UpdateUI();
}

void RaidStuffUI::OnEnabled() {
    Mine().items->deserializeCallback.Add({this, &RaidStuffUI::UpdateUI});
    Mine().info->deserializeCallback.Add({this, &RaidStuffUI::UpdateUI});
    UpdateUI();
}
void RaidStuffUI::OnDisabled() {
    // The player's data can be gone before the widget is disabled; then there are no events left
    // to unsubscribe from.
    if (!MyUserData::hasInstance()) return;
    Mine().items->deserializeCallback.Remove({this, &RaidStuffUI::UpdateUI});
    Mine().info->deserializeCallback.Remove({this, &RaidStuffUI::UpdateUI});
}

void RaidStuffUI::UpdateUI() {
    // With NONE nothing is drawn, so the icon and number stay as they were.
    if (m_stuffType == EnumData::RaidStuffType::NONE) return;
    Util::SetUISprite(object().Find("Icon"), Util::GetRaidStuffSpriteName(m_stuffType));
    Util::SetUILabel(object().Find("Value"), Util::Commify(Util::GetRaidStuffAmount(m_stuffType)));
}

void RaidStuffUI::OnClickStuff() {
    using enum EnumData::RaidStuffType;
    constexpr std::pair<EnumData::RaidStuffType, int> itemLockers[] = {{TRACE, 6220033},
                                                                       {BLUEDRAGON_SOUL, 6220010},
                                                                       {BLUEDRAGON_STELE, 6220011},
                                                                       {VERMILIONBIRD_SOUL, 6220012},
                                                                       {VERMILIONBIRD_STELE, 6220013},
                                                                       {WHITETIGER_SOUL, 6220053},
                                                                       {WHITETIGER_STELE, 6220015}};
    // A material without a row in the table opens nothing; TRACE, for one, opens the tooltip of
    // item 6220033.
    for (const auto& [type, id] : itemLockers)
        if (type == m_stuffType) PopupTooltipGoods::Show(id, object().position());
}
