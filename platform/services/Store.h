#pragma once

#include "platform/services/SavedFile.h"

#include <atomic>
#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace Services
{
// Replaces a device's app store. Request products and payments, then poll for the results. Payments that succeeded or
// wait for approval stay in the list, even after a restart, until FinishPayment.
//
// Nobody can really pay here: prices come from the price list, and payments end as `outcome` says.
class Store
{
public:
    struct Product
    {
        std::string id;
        float price = 0;
        std::string priceText; // formatted for the country
        std::string currency;
        std::string country;
    };
    struct Payment
    {
        enum class State
        {
            Purchasing,
            Purchased,
            Failed,
            Restored, // bought earlier, maybe on another device
            Deferred  // waits for approval, for example by a parent
        };
        std::string product;
        State state = State::Purchasing;
        int error = 0;
        int number = 0;        // unique while the program runs
        State outcome = state; // its state once it is safe on disk
    };
    enum Error
    {
        PaymentCancelled = 2,
        PaymentNotAllowed = 4
    };

    using PriceList = std::function<float(const std::string& product)>; // in dollars; 0: unknown product
    explicit Store(PriceList prices, std::filesystem::path path = {});  // without a path payments aren't kept

    void RequestProducts(const std::set<std::string>& ids);
    std::vector<Product> TakeProducts() { return std::exchange(found, {}); } // found since the last call

    void AddPayment(const std::string& product);
    void Update(); // once a frame; payments proceed once they are saved
    const std::vector<Payment>& GetPayments() const { return payments; }
    void FinishPayment(int number);
    void WaitForDisk() { file.Finish(); } // until all payments are saved

    Payment::State outcome = Payment::State::Purchased; // result of the next payments
    int error = 0;

private:
    Json::Value ToJson() const;
    void Write();

    const PriceList prices;
    std::vector<Product> found;
    std::vector<Payment> payments;
    int lastNumber = 0;
    std::atomic<int> writtenNumber = 0; // the last payment that was saved, or failed to be saved
    std::atomic<bool> isDiskFull = false;
    SavedFile file; // must be last, because its callbacks use the members above
};
}
