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
// The store through which a device sells what belongs to a program. Products and payments are asked for, and whoever
// asks looks later what has come of it. What was paid, or waits for somebody's approval, stays in the list until it is
// finished, however often the program is started meanwhile.
//
// This machine has no such store, and nobody can pay here. What the price list names is on show all the same, and a
// payment ends as it is told to.
class Store
{
public:
    struct Product
    {
        std::string id;
        float price = 0;
        std::string priceText; // as people of the country write it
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
            Restored, // bought earlier, perhaps on another device
            Deferred  // somebody else has to approve it first
        };
        std::string product;
        State state = State::Purchasing;
        int error = 0;
        int number = 0;        // tells payments apart while the program runs
        State outcome = state; // as soon as it is safe on the disk
    };
    enum Error
    {
        PaymentCancelled = 2,
        PaymentNotAllowed = 4
    };

    using PriceList = std::function<float(const std::string& product)>; // in dollars; 0: there is no such product
    explicit Store(PriceList prices, std::filesystem::path path = {});  // an empty path: payments end with the program

    void RequestProducts(const std::set<std::string>& ids);
    std::vector<Product> TakeProducts() { return std::exchange(found, {}); } // those that were found since

    void AddPayment(const std::string& product);
    void Update(); // once a frame: a payment is made as soon as it is written down
    const std::vector<Payment>& GetPayments() const { return payments; }
    void FinishPayment(int number);
    void WaitForDisk() { file.Finish(); } // until all payments are written down

    Payment::State outcome = Payment::State::Purchased; // of the next payments
    int error = 0;

private:
    void Write();

    const PriceList prices;
    std::vector<Product> found;
    std::vector<Payment> payments;
    int lastNumber = 0;
    std::atomic<int> writtenNumber = 0; // of the last payment that the disk has taken or refused
    std::atomic<bool> isDiskFull = false;
    SavedFile file; // the last member: it may still call back
};
}
