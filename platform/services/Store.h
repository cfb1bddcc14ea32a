#pragma once

#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace Services
{
// The store through which a device sells what belongs to a program. Products and payments are asked for, and whoever
// asks looks later what has come of it; a payment stays in the list until it is finished.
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
    };
    static constexpr int PaymentNotAllowed = 4; // an error

    using PriceList = std::function<float(const std::string& product)>; // in dollars; 0: there is no such product
    explicit Store(PriceList prices) : prices(std::move(prices)) {}

    void RequestProducts(const std::set<std::string>& ids);
    std::vector<Product> TakeProducts() { return std::exchange(found, {}); } // those that were found since

    void AddPayment(const std::string& product) { payments.push_back({product, outcome, error}); }
    const std::vector<Payment>& GetPayments() const { return payments; }
    void FinishPayment(size_t index) { payments.erase(payments.begin() + std::ptrdiff_t(index)); }

    Payment::State outcome = Payment::State::Purchased; // of the next payments
    int error = 0;

private:
    const PriceList prices;
    std::vector<Product> found;
    std::vector<Payment> payments;
};
}
