// Requests of the client when the player comes onto the world map. Nobody pays for offers or events here.
#include "server/call.h"

namespace {

void TellLoadings(Call& call) { call.packet["customLoading"] = {{"upserted", json::array()}}; }

const Serves greetings({{"/offer/useOffer", [](Call&) { throw Refusal("no offer"); }},
                        {"/customImages/getCustomLoadings", TellLoadings}});

}  // namespace
