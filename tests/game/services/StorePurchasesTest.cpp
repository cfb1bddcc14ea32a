/*
 * Checks how StorePurchases follows a store that answers later. Calls such as StartPurchase() only
 * ask for something, and Update() collects what has become of it. The payments live in the store's
 * own list, so they outlast a StorePurchases object and are taken out only when the goods are
 * delivered and saved.
 */
#include "game/services/StorePurchases.h"

#include <gtest/gtest.h>

using namespace Tavrel;
using Services::Store;

namespace
{
// A price of 0 stands for a product that the store doesn't have, so "gone" never gets a price
// text.
float FindPrice(const std::string& product) { return product == "gems" ? 4.99f : 0; }
}

TEST(StorePurchases, KnowsAPriceWhenTheStoreHasAnswered)
{
    Store store(FindPrice);
    StorePurchases purchases(store);
    for (const char* product : {"gems", "gone"})
        EXPECT_TRUE(purchases.GetPriceText(product).IsEmpty());
    purchases.Update(); // requests the products
    purchases.Update();
    EXPECT_EQ(purchases.GetPriceText("gems"), "$4.99");
    EXPECT_TRUE(purchases.GetPriceText("gone").IsEmpty());
}

TEST(StorePurchases, TellHowTheLastOneEnds)
{
    using State = Store::Payment::State;
    using Status = StorePurchases::Status;
    // A purchase that succeeds stays in the store's list until it is delivered, while a failed one
    // is removed at once. A deferred one ends the wait but gives nothing yet, so paid is 0 and the
    // payment stays.
    const struct
    {
        State state;
        Status status;
        size_t paid;
        size_t left; // payments left in the store's list
    } cases[] = {
        {State::Purchasing, Status::UnderWay, 0, 1},
        {State::Purchased, Status::Completed, 1, 1},
        {State::Failed, Status::Failed, 0, 0},
        {State::Deferred, Status::Completed, 0, 1}, // the player doesn't have to wait for the approval
    };
    for (const auto& expected : cases)
    {
        Store store(FindPrice);
        StorePurchases purchases(store);
        // Each case has a store of its own, and the outcome is set before the purchase starts.
        // Whatever it is, the status is UnderWay until the first Update().
        store.outcome = expected.state;
        purchases.StartPurchase("gems");
        EXPECT_EQ(purchases.GetPurchaseStatus(), Status::UnderWay);
        purchases.Update();
        EXPECT_EQ(purchases.GetPurchaseStatus(), expected.status) << int(expected.state);
        EXPECT_EQ(purchases.GetPaidProducts().size(), expected.paid) << int(expected.state);
        EXPECT_EQ(store.GetPayments().size(), expected.left) << int(expected.state);
    }
}

TEST(StorePurchases, KeepWhatWasPaidUntilItIsDelivered)
{
    Store store(FindPrice);
    // The temporary object is gone at the end of this line, and the payment is left only in the
    // store, where the next object finds it.
    StorePurchases(store).StartPurchase("gems"); // then the game is closed
    StorePurchases purchases(store);
    purchases.Update();
    ASSERT_EQ(purchases.GetPaidProducts(), std::vector<AsciiString>{"gems"});
    // The product leaves the list of paid ones at once, but the payment waits for an Update() that
    // is told the game is saved. If the game closed in between, the payment would still be there
    // to deliver again.
    purchases.FinishPurchase("gems");
    EXPECT_TRUE(purchases.GetPaidProducts().empty());
    purchases.Update(false);
    EXPECT_EQ(store.GetPayments().size(), 1u); // the player's game hasn't been saved yet
    purchases.Update(true);
    EXPECT_TRUE(store.GetPayments().empty());
}
