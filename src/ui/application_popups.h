// Popups of the client itself: lost connections, updates, maintenance, towns under attack.
#pragma once

#include "core/date_time.h"
#include "core/enums/platform.h"
#include "core/enums/shops.h"
#include "core/enums/world.h"
#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"

class Reply;

namespace Util {

// Asks whether to send the failed request again or to go back to the title.
void ShowRetryRequestPopup(std::string_view failReason);
// Ends the session and restarts the client. An empty message is replaced by a general one.
void ShowDisconnectedErrorPopup(std::string_view message = {});
// Restarts the client to complete a purchase that was interrupted.
void ShowPurchaseErrorPopup();
void ShowMaintenancePopup();
// Restarts the client, since new resources are downloaded at the start.
void ShowNewResourcesPopup();
// Leads to the store, since this version of the client is no longer served.
void ShowClientUpdatePopup();

// Why the player can't do anything with a town: others spy it out, fight for it or have taken it.
LocalizedText GetTownInvadedMessage(EnumData::townStatusType status, TimeSpan remaining);
void ShowTownInvadedPopup(EnumData::townStatusType status, TimeSpan remaining,
                          engine::Callback<void(EnumData::townStatusType)> callback = {});
// Whether a reply refuses to change a town because it is under attack; then the player has been told.
bool TellTownInvaded(const Reply& reply, engine::Callback<void(EnumData::townStatusType)> callback = {});
void ShowTownsFallenPopup(LocalizedText message, engine::Callback<void()> callback = {});

// Tells the player of a ban and its reason; does nothing when there is no ban.
void ShowPopupBan(EnumData::BanContentsType type);
engine::Routine CheckBan(EnumData::BanContentsType type);  // asks the server for bans, then shows this one

// Tells the player why the publisher has refused a purchase.
void SettlementFailed(EnumData::QBErrorCode errorCode);

}  // namespace Util
