// A store on the web that some players come from. Its goods and payments go through the game server, and the
// player confirms each payment on a page. No build sells there; the login keeps what it would need
// (ZorvikIABManager::SetArgument).
#pragma once

#include "commerce/purchase/store_back_end.h"
#include "commerce/purchase/store_records.h"

namespace ArenaStore {

constexpr std::string_view marketName = "QKA", marketDescription = "Vornel Arena";

enum ErrorCode {
    UNDEFINED_ERROR = -200000,
    CANCEL_TRANSACTION = -200001,
    IMPROPER_TRANSACTION_STATUS = 4000005,
    INVALID_AUTHORIZATION_TOKEN = 4010001,
    INTERNAL_SERVER_ERROR = 5000001
};

// A thing that was bought in the web store, or is about to be.
struct Item {
    std::string itemId, itemTransactionId, name, description, status;
    int price = 0;
    bool isPrepayedOnly = false;

    void Read(const JsonObject& json);
    int GetPurchaseState() const;  // the state as ZorvikIAB::Purchase has it, or -1: not settled, -2: unknown
    ZorvikIAB::Purchase ToPurchase(const std::string& token) const;
};

using StoreBackEnd::Answer;

Answer Init();
// The answer is the text of a ZorvikIAB::Inventory.
engine::RoutineOf<Answer> QueryInventory();
// The answer is the text of the purchase, once the player has confirmed it.
engine::RoutineOf<Answer> PurchaseProduct(std::string itemId);
// Reads from the address of the last page how the payment ended.
Answer ReadResult(std::string_view address, const Item& item);
std::string GetErrorMessage(std::string_view error);

}  // namespace ArenaStore
