#include "game/services/StorePurchases.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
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
}

Services::Store& GetDeviceStore()
{
    static Services::Store store(FindPrice);
#ifdef NDEBUG // whoever develops the game gets what he buys; players can't have for nothing what others pay for
    store.outcome = Payment::State::Failed;
    store.error = Services::Store::PaymentNotAllowed;
#endif
    return store;
}

StorePurchases& StorePurchases::GetInstance()
{
    static StorePurchases purchases(GetDeviceStore());
    return purchases;
}

void StorePurchases::Update()
{
    for (const Services::Store::Product& product : store.TakeProducts())
    {
        const bool isWhole = product.country == "CN"; // prices have no small coins there
        prices[AsciiString(product.id)] =
            isWhole ? Format("{0} 元", int(product.price)) : AsciiString(product.priceText);
    }
    ProcessPayments();
    if (!requested.empty())
        store.RequestProducts(std::exchange(requested, {}));
}

const AsciiString& StorePurchases::GetPriceText(const AsciiString& product)
{
    const auto [found, isNew] = prices.try_emplace(product);
    if (isNew)
        requested.insert(std::string(product.View()));
    return found->second;
}

void StorePurchases::StartPurchase(const AsciiString& product)
{
    pending = product;
    status = Status::UnderWay;
    store.AddPayment(std::string(product.View()));
}

void StorePurchases::ProcessPayments()
{
    for (size_t i = store.GetPayments().size(); i-- > 0;)
    {
        const Payment payment = store.GetPayments()[i];
        const bool isPending = status == Status::UnderWay && pending == payment.product;
        if (payment.state == Payment::State::Failed || payment.state == Payment::State::Restored)
            store.FinishPayment(i);
        if (!isPending || payment.state == Payment::State::Purchasing || payment.state == Payment::State::Restored)
            continue;
        status = payment.state == Payment::State::Failed ? Status::Failed : Status::Completed;
        if (status == Status::Failed)
            Log("The store didn't sell {0}: error {1}", pending, payment.error);
    }
}

std::vector<AsciiString> StorePurchases::GetPaidProducts() const
{
    std::vector<AsciiString> paid;
    for (const Payment& payment : store.GetPayments())
        if (payment.state == Payment::State::Purchased)
            paid.emplace_back(payment.product);
    return paid;
}

void StorePurchases::FinishPurchase(const AsciiString& product)
{
    const auto& payments = store.GetPayments();
    for (size_t i = 0; i < payments.size(); ++i)
        if (payments[i].state == Payment::State::Purchased && product == payments[i].product)
            return store.FinishPayment(i);
}
}
