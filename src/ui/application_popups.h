// What the client itself has to say to the player: lost connections, updates, maintenance, towns under
// attack.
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

// Whether to send the failed request again or to go back to the title.
void ShowRetryRequestPopup(std::string_view failReason);
// The session is over; without a message of the server, a general one.
void ShowDisconnectedErrorPopup(std::string_view message = {});
// A purchase was interrupted; it is completed after a restart.
void ShowPurchaseErrorPopup();
void ShowMaintenancePopup();
// There is more to download, which the start does.
void ShowNewResourcesPopup();
// This version is no longer served; leads to the store.
void ShowClientUpdatePopup();

// Why the player can't do anything with a town: others spy it out, fight for it or have taken it.
LocalizedText GetTownInvadedMessage(EnumData::townStatusType status, TimeSpan remaining);
void ShowTownInvadedPopup(EnumData::townStatusType status, TimeSpan remaining,
                          engine::Callback<void(EnumData::townStatusType)> callback = {});
// Whether a reply refuses to change a town for that reason; then the player has been told.
bool TellTownInvaded(const Reply& reply, engine::Callback<void(EnumData::townStatusType)> callback = {});
void ShowTownsFallenPopup(LocalizedText message, engine::Callback<void()> callback = {});

// Tells what the player may not do, and why; nothing when it is allowed.
void ShowPopupBan(EnumData::BanContentsType type);
engine::Routine CheckBan(EnumData::BanContentsType type);  // as the server has it by now

// Why the publisher has refused a purchase.
void SettlementFailed(EnumData::QBErrorCode errorCode);

}  // namespace Util
