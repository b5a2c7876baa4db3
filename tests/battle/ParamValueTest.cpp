/*
 * Checks which changes a ParamValue reports and how its value answers to a new maximum.
 */
#include "battle/ParamValue.h"

#include <gtest/gtest.h>

#include <vector>

using Korvath::Model::Common::ParamValue;

TEST(ParamValue, TellsWhatWasAskedOfIt) {
    ParamValue hp(100);
    std::vector<int32_t> changes;
    hp.ChangedEvent.add([&](int32_t change) { changes.push_back(change); });
    hp.ChangeTo(100, true);
    // Only the part down to 0 is reported, -100 of -130, and the next request reports 0.
    hp.Change(-130);
    hp.Change(-1);
    hp.ChangeTo(50, false);
    EXPECT_EQ(changes, (std::vector{-100, 0})) << "a request beyond the bounds counts, one for the same value doesn't";
    EXPECT_EQ(hp.ToString(), "50/100");
}

TEST(ParamValue, KeepsItsShareOfANewMaximum) {
    ParamValue hp(100, 0, 33);
    // 33 of 100 is 49.5 of 150, which is rounded to 50.
    hp.SetMaxValue(150, true, false);
    EXPECT_EQ(hp.GetValue(), 50);
    hp.SetMaxValue(10, false, false);
    EXPECT_EQ(hp.GetValue(), 50) << "nothing is held to the bounds";

    ParamValue charge(0, 0, 7);
    charge.SetMaxValue(10, true, true);
    EXPECT_EQ(charge.GetValue(), 7) << "there was no share to keep";
}
