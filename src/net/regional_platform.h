// The platform of one region's publisher: accounts, payments, a floating toolbar. Requests go by their kind,
// one of each at a time, and are answered with a status.
#pragma once

#include <optional>

#include "core/enum.h"
#include "core/json.h"
#include "engine/objects/routine.h"

ENUM(VQRRequestType, SDKInit, AndroidPermissions, Login, Logout, Exit, FloatToolbar, ChannelInfo, UserCenter,
     EnableVQRStatistics, SubmitRoleData, Pay, CheckSupport, DisplayBulletin, UpdateUserInfo)

ENUM(VQRStatusCode, SDK_NOSUPPORT = -1, SDK_INIT_SUCCESS = 0, SDK_INIT_FAIL = 1, LOGIN_SUCCESS = 2,
     LOGIN_FAIL = 3, LOGIN_CANCEL = 4, LOGIN_SUCCESS_NON_PLATFORM = 5, HNDLE_FISHED = 6, ADDICTED_NO_USER = 7,
     ADDICTED_MINORITY = 8, ADDICTED_ADULTS = 9, ADDICTED_EXCEPTION = 10, LOGOUT_SUCCESS = 11,
     LOGOUT_FAIL = 12, LOGOUT_CANCEL = 13, GUEST_LOGIN_SUCCESS = 15, PAY_SUCCESS = 17, PAY_COMPLETE = 17,
     PAY_FAIL = 18, PAY_CANCEL = 19, PAY_SUBMITED = 20, CUSTOM_SUCCESS = 10000, CUSTOM_FAIL = 10001,
     FLOAT_TOOLBAR_NOSUPPORT = 10002)

namespace VQRBridge {

struct Result {
    VQRStatusCode status = VQRStatusCode::SDK_NOSUPPORT;
    json::value data = {};
};
// Sends nothing and gives none while a request of the same kind is unanswered.
engine::RoutineOf<std::optional<Result>> Call(VQRRequestType type, json::array arguments = {});

engine::Routine Logout();  // restarts the client
void ShowQuit();           // asks whether to leave the game

}  // namespace VQRBridge
