#include "commerce/events/shop_events.h"

#include "commerce/store/panel_exchange_store.h"
#include "core/game_time.h"
#include "net/server_time.h"

static std::vector<ShopEvent>& Announced() {
    static std::vector<ShopEvent> events;
    return events;
}

void ShopEvent::Read(const JsonObject& json) {
    json.Read("scope", scope);
    json.Read("title", title);
    json.Read("start_date", startDate);
    json.Read("end_date", endDate);
}
bool ShopEvent::IsActivated() const {
    const DateTime now = Util::GetGMTTime(ServerTime::Now());
    return startDate <= now && now < endDate;
}

void ShopEvents::Deserialize(const JsonObject& packet) { packet.Read("eventShops", Announced()); }
bool ShopEvents::InProgress() {
    return std::ranges::any_of(Announced(), &ShopEvent::IsActivated) || PanelExchangeStore::InProgressEvent();
}
