#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Singleton.h"
#include "platform/services/Store.h"

#include <map>

namespace Tavrel
{
// Prices and purchases in the device's store.
//
// Paid products stay in the store's list until the shop has delivered them and the player's game is saved. So nothing
// is lost if the game is closed in between, or if a payment is approved days later.
class StorePurchases
{
public:
    enum class Status
    {
        Failed = -1,
        Completed,
        UnderWay
    };

    static bool IsOpen();                 // false if payments aren't possible here
    static StorePurchases& GetInstance(); // uses the device's store
    explicit StorePurchases(Services::Store& store) : store(store) {}

    void Update(bool isGameSaved = true); // once a frame

    const AsciiString& GetPriceText(const AsciiString& product); // empty until the store has answered
    const AsciiString& GetCurrency(const AsciiString& product);  // empty until the store has answered

    void StartPurchase(const AsciiString& product);
    Status GetPurchaseStatus() const { return status; }       // status of the latest purchase
    const AsciiString& GetFailure() const { return failure; } // why it failed: "PURCHASE_CANCELLED", "PURCHASE_FAILED"

    std::vector<AsciiString> GetPaidProducts() const; // paid, but not delivered yet
    void FinishPurchase(const AsciiString& product);  // call it after delivering the product

private:
    struct Offer
    {
        AsciiString priceText;
        AsciiString currency;
    };

    const Offer& GetOffer(const AsciiString& product);
    void ProcessPayments();
    bool IsWaiting(const Services::Store::Payment& payment) const;

    Services::Store& store;
    std::map<AsciiString, Offer> offers; // by product
    std::set<std::string> requested;
    AsciiString pending; // the product that is being bought
    Status status = Status::Completed;
    AsciiString failure;
    std::set<int> delivered; // payments to finish with the next save
};

// Stores payments in the folder. They only succeed in debug builds with the setting "store_pays".
struct DeviceStore : Singleton<DeviceStore>
{
    explicit DeviceStore(const std::filesystem::path& folder);

    Services::Store store;
    StorePurchases purchases;
};

inline Services::Store& GetDeviceStore() { return DeviceStore::GetInstance().store; }
}
