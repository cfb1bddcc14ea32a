/*
 * Simulates purchases whose results show once they are saved. AddPayment appends a payment as
 * Purchasing, and Write saves the list. The callback, which may run on the queue's thread, touches
 * just two atomics, and Update reads them to move payments on.
 */
#include "platform/services/Store.h"

#include <cmath>
#include <cstdio>

namespace Services
{
using State = Store::Payment::State;

Store::Store(PriceList prices, std::filesystem::path path) : prices(std::move(prices)), file(std::move(path))
{
    const Json::Value saved = file.Load();
    if (saved.isArray())
        for (const Json::Value& payment : saved)
            if (payment.isObject() && payment["product"].isString())
                payments.push_back({payment["product"].asString(),
                                    payment["isPaid"] == true ? State::Purchased : State::Deferred, 0, ++lastNumber});
    writtenNumber = lastNumber;
    // Entries skipped above are missing from ToJson, so the two values differ and a copy of the
    // file is kept.
    file.CheckLoaded(saved, ToJson());
}

void Store::RequestProducts(const std::set<std::string>& ids)
{
    for (const std::string& id : ids)
    {
        const float price = prices(id);
        if (price <= 0)
            continue;
        // As a float, 4.99 is slightly less, so cutting off would give 498 cents; rounding gives
        // 499.
        const long cents = std::lround(double(price) * 100);
        char text[32];
        std::snprintf(text, sizeof text, "$%ld.%02ld", cents / 100, cents % 100);
        found.push_back({id, price, text, "USD", "US"});
    }
}

void Store::AddPayment(const std::string& product)
{
    payments.push_back({product, State::Purchasing, error, ++lastNumber, outcome});
    Write();
}

void Store::Update()
{
    for (Payment& payment : payments)
        if (payment.state == State::Purchasing && payment.number <= writtenNumber)
            payment.state = isDiskFull ? State::Failed : payment.outcome;
}

void Store::FinishPayment(int number)
{
    if (std::erase_if(payments, [number](const Payment& payment) { return payment.number == number; }) > 0)
        Write();
}

Json::Value Store::ToJson() const
{
    Json::Value saved(Json::arrayValue);
    // Goes by `outcome`, because a new payment's `state` is still Purchasing when it is first
    // saved.
    for (const Payment& payment : payments)
        if (payment.outcome == State::Purchased || payment.outcome == State::Deferred)
        {
            Json::Value& entry = saved.append(Json::objectValue);
            entry["product"] = payment.product;
            entry["isPaid"] = payment.outcome == State::Purchased;
        }
    return saved;
}

void Store::Write()
{
    file.Save(ToJson(),
              [this, number = lastNumber](bool isWritten)
              {
                  // Set before `writtenNumber`, because Update reads that first and then relies on
                  // this flag.
                  isDiskFull = !isWritten;
                  writtenNumber = number;
              });
}
}
