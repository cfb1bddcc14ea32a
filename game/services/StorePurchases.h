#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Singleton.h"
#include "platform/services/Store.h"

#include <map>

namespace Tavrel
{
// What the game's wares cost in the device's store, and how the last purchase
// goes.
//
// What was paid stays in the store's list until the shop has delivered it and
// the player's game is saved: it isn't lost when the game is closed in between,
// or when somebody approves it days later.
class StorePurchases
{
public:
    enum class Status
    {
        Failed = -1,
        Completed,
        UnderWay
    };

    static bool IsOpen();                 // false where nothing can be paid for
    static StorePurchases& GetInstance(); // of the device's store
    explicit StorePurchases(Services::Store& store) : store(store) {}

    void Update(bool isGameSaved = true); // once a frame

    const AsciiString& GetPriceText(const AsciiString& product); // empty until the store has answered
    const AsciiString& GetCurrency(const AsciiString& product);  // likewise

    void StartPurchase(const AsciiString& product);
    Status GetPurchaseStatus() const { return status; }       // of the last one
    const AsciiString& GetFailure() const { return failure; } // why it failed: "PURCHASE_CANCELLED", "PURCHASE_FAILED"

    std::vector<AsciiString> GetPaidProducts() const; // that the player hasn't got yet
    void FinishPurchase(const AsciiString& product);  // he has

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
    std::map<AsciiString, Offer> offers; // as they are shown
    std::set<std::string> requested;
    AsciiString pending; // the product that is being bought
    Status status = Status::Completed;
    AsciiString failure;
    std::set<int> delivered; // payments that end with the next save
};

// The store keeps its payments in that folder. Players can't pay; development
// builds can with the setting "store_pays".
struct DeviceStore : Singleton<DeviceStore>
{
    explicit DeviceStore(const std::filesystem::path& folder);

    Services::Store store;
    StorePurchases purchases;
};

inline Services::Store& GetDeviceStore() { return DeviceStore::GetInstance().store; }
} // namespace Tavrel
