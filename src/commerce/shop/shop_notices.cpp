/*
 * Makes the notices callable by name from a shop's template and shows the parts that belong to the
 * country in force.
 */
#include "commerce/shop/shop_notices.h"

#include "core/texts/languages.h"
#include "ui/widget_util.h"

COMPONENT(ShopNotices)

void ShopNotices::Describe(engine::ComponentClass& type) {
    type.Operation("ShowTerms", &ShopNotices::ShowTerms);
    type.Operation("ShowSpcCommTransAct", &ShopNotices::ShowSpcCommTransAct);
    type.Operation("ShowSettlementAct", &ShopNotices::ShowSettlementAct);
    type.Operation("ShowTreasureProbability", &ShopNotices::ShowTreasureProbability);
}
// Each part is set on its own, so both are hidden where neither country code holds.
void ShopNotices::OnCreated() {
    Util::SetObjectVisible(object().Find("Korea"), Util::IsValidCountryCode(EnumData::CountryCode::KOR));
    Util::SetObjectVisible(object().Find("Japan"), Util::IsValidCountryCode(EnumData::CountryCode::JPN));
}
