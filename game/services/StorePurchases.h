#pragma once

#include "engine/core/AsciiString.h"
#include "platform/services/Store.h"

#include <map>

namespace Tavrel
{
Services::Store& GetDeviceStore();

// What the game's wares cost in the device's store, and how the last purchase goes.
//
// What was paid stays in the store's list until the shop has delivered it: it isn't lost when the game is closed in
// between, or when somebody approves it days later.
class StorePurchases
{
public:
    enum class Status
    {
        Failed = -1,
        Completed,
        UnderWay
    };

    static StorePurchases& GetInstance();
    explicit StorePurchases(Services::Store& store) : store(store) {}

    void Update(); // once a frame

    const AsciiString& GetPriceText(const AsciiString& product); // empty until the store has answered

    void StartPurchase(const AsciiString& product);
    Status GetPurchaseStatus() const { return status; } // of the last one

    std::vector<AsciiString> GetPaidProducts() const; // that the player hasn't got yet
    void FinishPurchase(const AsciiString& product);  // he has

private:
    void ProcessPayments();

    Services::Store& store;
    std::map<AsciiString, AsciiString> prices; // as they are shown
    std::set<std::string> requested;
    AsciiString pending; // the product that is being bought
    Status status = Status::Completed;
};
}
