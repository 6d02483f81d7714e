/*
 * Turns each event type into a token by way of a settings list named after its enum member, with
 * one comma-separated entry for each region, and hands the token to the platform's trackEvent
 * call. Event by type and EventLocalization both end in the Event that takes a token.
 */
#include "net/attribution_tracking.h"

#include "core/texts/languages.h"
#include "engine/application.h"
#include "engine/files/settings.h"
#include "net/platform.h"

namespace AttributionTracking {

// The event's token of each region; empty where the region doesn't count the event.
static std::vector<std::string> TokensOf(std::string_view event) {
    const engine::Settings& settings = engine::Application::instance().settings();
    const std::string list = settings.Text("ATTRIBUTION_" + std::string(event));
    const auto tokens = text::Split(list, ',');
    std::vector<std::string> own(tokens.begin(), tokens.end());
    // Pads a short list with empty tokens, so that TokenOf can index it with any country index
    // below 5.
    own.resize(5);
    return own;
}

static std::string TokenOf(EventType type) {
    return TokensOf(EnumName(type))[static_cast<std::size_t>(Util::GetCountryCodeIndex())];
}

void Event(EventType type) { Event(TokenOf(type)); }

void Event(std::string_view androidToken) { Platform::instance().Call("trackEvent", {androidToken}); }

void EventLocalization(std::string_view androidToken) {
    for (const EnumMember& event : TableOf<EventType>().members()) {
        const auto tokens = TokensOf(event.name);
        if (std::ranges::find(tokens, androidToken) != tokens.end())
            return Event(static_cast<EventType>(event.value));
    }
    // A token that stands in no list is sent as it came.
    Event(androidToken);
}

void SetRevenue(double amount, std::string_view currency) {
    Platform::instance().Call("trackEvent", {TokenOf(EventType::PURCHASE), amount, currency});
}

}  // namespace AttributionTracking
