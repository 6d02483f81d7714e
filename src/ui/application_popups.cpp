#include "ui/application_popups.h"

#include "engine/log.h"

namespace Util {

void ShowRetryRequestPopup(std::string_view) { NOT_BUILT("the popup that offers to send a request again"); }
void ShowDisconnectedErrorPopup(std::string_view) { NOT_BUILT("the popup that tells of a lost session"); }
void ShowClientUpdatePopup() { NOT_BUILT("the popup that leads to the store"); }

}  // namespace Util
