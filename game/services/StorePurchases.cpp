/*
 * Stands between the game's shop and the device's store. Update moves the store forward, takes in
 * prices that have arrived, looks for the result of the latest purchase and sends off new price
 * requests. A paid product is listed by GetPaidProducts until FinishPurchase marks its payment as
 * delivered, and a later Update with a saved game finishes that payment in the store. The status
 * follows only the product bought last, whereas paid products are found in the store's list
 * whatever the status is.
 */
#include "game/services/StorePurchases.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "game/defs/MetaTables.h"

namespace Tavrel
{
namespace
{
using Payment = Services::Store::Payment;

float FindPrice(const std::string& product)
{
    const ShopItemMeta* item = GetMetaTables()->FindStoreItem(product);
    return item ? item->price : 0;
}

const char* DescribeError(int error)
{
    switch (error)
    {
    case Services::Store::PaymentCancelled: return "the player has cancelled it";
    case Services::Store::PaymentNotAllowed: return "payments aren't possible here";
    default: return "the payment failed";
    }
}

bool CanPay()
{
#ifdef NDEBUG // otherwise a setting could give players for free what others pay for
    return false;
#else
    return GetServiceNumber("store_pays") == 1;
#endif
}
}

DeviceStore::DeviceStore(const std::filesystem::path& folder)
    : store(FindPrice, folder.empty() ? folder : folder / "store.json"), purchases(store)
{
    if (CanPay())
        return;
    // IsOpen looks for exactly this pair of values, so both have to be set for the shop to count
    // as closed.
    store.outcome = Payment::State::Failed;
    store.error = Services::Store::PaymentNotAllowed;
}

bool StorePurchases::IsOpen()
{
    const Services::Store& store = GetDeviceStore();
    return store.outcome != Payment::State::Failed || store.error != Services::Store::PaymentNotAllowed;
}

StorePurchases& StorePurchases::GetInstance() { return DeviceStore::GetInstance().purchases; }

void StorePurchases::Update(bool isGameSaved)
{
    store.Update();
    for (const Services::Store::Product& product : store.TakeProducts())
    {
        const bool isWhole = product.country == "CN"; // prices have no decimals there
        offers[AsciiString(product.id)] = {isWhole ? Format("{0} 元", int(product.price))
                                                   : AsciiString(product.priceText),
                                           AsciiString(product.currency)};
    }
    ProcessPayments();
    // Until the game is saved, the numbers stay in the set for a later call. The exchange empties
    // it, so each number is finished once.
    if (isGameSaved)
        for (const int number : std::exchange(delivered, {}))
            store.FinishPayment(number);
    if (!requested.empty())
        store.RequestProducts(std::exchange(requested, {}));
}

const StorePurchases::Offer& StorePurchases::GetOffer(const AsciiString& product)
{
    // The first question stores an empty offer, which keeps later frames from requesting the
    // product again. The returned reference stays valid when other products are added, since a map
    // doesn't move its elements.
    const auto [found, isNew] = offers.try_emplace(product);
    if (isNew)
        requested.insert(std::string(product.View()));
    return found->second;
}

const AsciiString& StorePurchases::GetPriceText(const AsciiString& product) { return GetOffer(product).priceText; }

const AsciiString& StorePurchases::GetCurrency(const AsciiString& product) { return GetOffer(product).currency; }

void StorePurchases::StartPurchase(const AsciiString& product)
{
    pending = product;
    status = Status::UnderWay;
    failure.Clear();
    store.AddPayment(std::string(product.View()));
}

void StorePurchases::ProcessPayments()
{
    // The copy stays intact while FinishPayment is called inside the loop. Going from the back,
    // the first payment that settles the status also makes isPending false for the rest, so an
    // entry nearer the front for the same product can't overwrite the result.
    const std::vector<Payment> payments = store.GetPayments();
    for (auto payment = payments.rbegin(); payment != payments.rend(); ++payment)
    {
        const bool isPending = status == Status::UnderWay && pending == payment->product;
        // These two leave nothing to deliver and can go at once. A purchased one has to stay until
        // its product is delivered and saved.
        if (payment->state == Payment::State::Failed || payment->state == Payment::State::Restored)
            store.FinishPayment(payment->number);
        if (!isPending || payment->state == Payment::State::Purchasing || payment->state == Payment::State::Restored)
            continue;
        status = payment->state == Payment::State::Failed ? Status::Failed : Status::Completed;
        if (status == Status::Completed)
            continue;
        const bool isCancelled = payment->error == Services::Store::PaymentCancelled;
        failure = isCancelled ? "PURCHASE_CANCELLED" : "PURCHASE_FAILED";
        Log("The store didn't sell {0}: {1}", pending, DescribeError(payment->error));
    }
}

bool StorePurchases::IsWaiting(const Payment& payment) const
{
    // A delivered payment remains in the store's list until the next save. Without the second
    // test, the shop would be told to deliver it again.
    return payment.state == Payment::State::Purchased && !delivered.contains(payment.number);
}

std::vector<AsciiString> StorePurchases::GetPaidProducts() const
{
    std::vector<AsciiString> paid;
    for (const Payment& payment : store.GetPayments())
        if (IsWaiting(payment))
            paid.emplace_back(payment.product);
    return paid;
}

void StorePurchases::FinishPurchase(const AsciiString& product)
{
    // Marks one payment per call, so a product that was paid twice needs two deliveries and two
    // calls.
    for (const Payment& payment : store.GetPayments())
        if (IsWaiting(payment) && product == payment.product)
        {
            delivered.insert(payment.number);
            return;
        }
}
}
