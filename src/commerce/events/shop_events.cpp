/*
 * Keeps the announced sales in one list that lives as long as the program, and compares their
 * starts with a date stored on the device for each player. HasNews only reads that date; Remember
 * moves it forward and then has the menu's alarms updated.
 */
#include "commerce/events/shop_events.h"

#include "commerce/store/panel_exchange_store.h"
#include "core/game_time.h"
#include "core/texts/format.h"
#include "engine/device/preferences.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "world/menu/marked_menu.h"

static std::vector<ShopEvent>& Announced() {
    static std::vector<ShopEvent> events;
    return events;
}

void ShopEvent::Read(const JsonObject& json) {
    json.Read("scope", scope);
    json.Read("title", title);
    startDate = Util::GetGMTTime(json.Get("start_date", startDate));
    endDate = Util::GetGMTTime(json.Get("end_date", endDate));
}
bool ShopEvent::IsActivated() const {
    const DateTime now = Util::GetGMTTime(ServerTime::Now());
    // The start belongs to the sale, the end doesn't: a sale from the 1st to the 3rd is over at
    // the first moment of the 3rd.
    return startDate <= now && now < endDate;
}

void ShopEvents::Deserialize(const JsonObject& packet) { packet.Read("eventShops", Announced()); }

// The start of the newest sale that the player has seen.
static std::string SeenKey() { return Format("SHOP_EVENT_SEEN_{0}", Mine().info->uid); }
static DateTime Seen() {
    return DateTime::Parse(engine::Stored().GetText(SeenKey())).value_or(DateTime::MinValue);
}

bool ShopEvents::HasNews() {
    return PanelExchangeStore::InProgressEvent() ||
           std::ranges::any_of(Announced(), [seen = Seen()](const ShopEvent& sale) {
               return sale.IsActivated() && sale.startDate > seen;
           });
}
void ShopEvents::Remember() {
    // Beginning with the stored date keeps it from moving back when no sale is active.
    DateTime newest = Seen();
    for (const ShopEvent& sale : Announced())
        if (sale.IsActivated()) newest = std::max(newest, sale.startDate);
    engine::Stored().SetText(SeenKey(), newest.ToString());
    MarkedMenu::UpdateAlarms();
}
