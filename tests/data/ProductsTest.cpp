/*
 * Checks how shop products and special offers read their text fields. InitProductsByParams() turns
 * the type and price texts into typed fields and can be run again after a text has changed. Prices
 * in game kinds come out of GetSortedPricesByPriority(), by preference and not in the order of the
 * text. Real money is kept apart from these and shown through cashPriceString.
 */
#include "data/Products.h"

#include <gtest/gtest.h>

#include "protocol/Shop.h"
#include "runtime/base/Error.h"

using namespace Korvath::Resources::Payments;
using Generated::Korvath::Common::WithdrawKindEnum;
using Korvath::Common::BankProductLabel;
using Korvath::Common::BankProductType;

namespace {

PaymentResource withPrice(std::string price) {
    PaymentResource product;
    product.priceString = std::move(price);
    product.InitProductsByParams();
    return product;
}

}  // namespace

TEST(PaymentResource, ReadsRealMoney) {
    PaymentResource product = withPrice("CASH:5.00*");
    // The asterisk is taken off priceString itself, so later readers meet a plain number.
    EXPECT_EQ(product.priceString, "CASH:5.00");
    EXPECT_TRUE(product.IsPayment());
    EXPECT_EQ(product.cashPriceString, "5.00 $");
    // A product sold for money has no list of prices, and asking for one throws rather than giving
    // an empty list.
    EXPECT_THROW(product.GetSortedPricesByPriority(), Runtime::Error);

    product.priceString = "CREDITS:10";
    product.InitProductsByParams();
    EXPECT_FALSE(product.IsPayment()) << "once moved to crystals it no longer costs money";

    product.priceString = "CASH:much";
    EXPECT_THROW(product.InitProductsByParams(), Runtime::FormatError);
}

TEST(PaymentResource, OffersPricesByPriority) {
    const PaymentResource product = withPrice("CREDITS:100; GOLD_CHEST_KEY:1;ADVERTISING:0");
    const auto& prices = product.GetSortedPricesByPriority();
    ASSERT_EQ(prices.size(), 3u);
    EXPECT_EQ(prices[0], Korvath::GUI::Bank::PriceByPriority::Advertising);
    EXPECT_EQ(prices[1].PriceKind, WithdrawKindEnum::GOLD_CHEST_KEY);
    EXPECT_EQ(prices[2].Value, 100);
    // withPrice runs inside the expectation too, so either step may throw. COINS is a valid kind
    // in other prices, but a product can't be priced in it.
    for (const char* wrong : {"COINS:5", "CREDITS", "CREDITS:1;CREDITS:2", "CREDITS:x"})
        EXPECT_THROW(withPrice(wrong).GetSortedPricesByPriority(), Runtime::Error) << wrong;
}

TEST(PaymentResource, ReplacesThePriceOfOneKind) {
    PaymentResource product = withPrice("ADS_PER_DAY : 5;CREDITS:10");
    // Reading the prices before the update makes sure that it also reaches a list asked for
    // earlier, not just priceString.
    EXPECT_EQ(product.GetSortedPricesByPriority()[0].Value, 5);
    product.UpdatePriceByKind(WithdrawKindEnum::ADS_PER_DAY, 3);
    EXPECT_EQ(product.priceString, "ADS_PER_DAY:3;CREDITS:10");
    EXPECT_EQ(product.GetSortedPricesByPriority()[0].Value, 3);
    // A kind that the price doesn't have is not added.
    product.UpdatePriceByKind(WithdrawKindEnum::LIFE, 1);
    EXPECT_EQ(product.priceString, "ADS_PER_DAY:3;CREDITS:10");
}

TEST(PaymentResource, SortsItselfIntoTheShop) {
    PaymentResource product;
    product.paymentTypeKey = "CHEST";
    product.productType = " ";
    product.productLabel = "OnlyOnce";
    product.InitProductsByParams();
    EXPECT_EQ(product.paymentType, PaymentType::CHEST);
    EXPECT_EQ(product.bankProductType, BankProductType::NONE);
    EXPECT_EQ(product.label, BankProductLabel::OnlyOnce);
    EXPECT_FALSE(product.IsForSelling());

    product.paymentTypeKey = "Chest";
    product.productType = "SHELF";
    EXPECT_THROW(product.InitProductsByParams(), Runtime::ArgumentError);
    EXPECT_EQ(product.paymentType, PaymentType::CHEST) << "a bad text leaves the product as it was";
}

TEST(SpecialOfferResource, TakesNameAndCodeFromItsKey) {
    Generated::Korvath::Messages::Structures::OfferStructure structure;
    structure.paymentKey = "offer.weekly.3";
    structure.priceString = "ADVERTISING:1";
    structure.value = Korvath::Common::ResourceRarity::EPIC;
    const SpecialOfferResource offer(structure);
    // The key is parted at its last dot, so the name may contain dots itself.
    EXPECT_EQ(offer.namePayment, "offer.weekly");
    EXPECT_EQ(offer.codePayment, "3");
    EXPECT_EQ(offer.paymentType, PaymentType::SPECIAL_OFFER);
    EXPECT_EQ(offer.label, BankProductLabel::None);

    structure.paymentKey = nullptr;
    EXPECT_THROW(SpecialOfferResource{structure}, Runtime::NullReferenceError);
}
