/*
 * Pins down the arithmetic of the number wrappers where plain C++ numbers would trap, be undefined
 * or compare too strictly. Whole numbers wrap around and survive division by zero, fractions
 * compare with a tolerance, and conversions between the wrappers are limited to certain
 * directions.
 */
#include <gtest/gtest.h>

#include <limits>

#include "framework/data/NumberField.h"

using namespace Module;

TEST(NumberField, WholeNumbersNeverFault) {
    IntField seven(7), minus(-7);
    int least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
    // Dividing by zero gives 0 and leaves the whole number as remainder, so quotient * divisor +
    // remainder still gives 7.
    EXPECT_EQ((seven / 0).value(), 0);
    EXPECT_EQ((seven % 0).value(), 7);
    EXPECT_EQ((minus / 2).value(), -3);
    EXPECT_EQ((minus % 2).value(), -1);
    EXPECT_EQ((IntField(most) + 1).value(), least);
    // 1 + 2^31 is too large by 2^32 and wraps to least + 1.
    EXPECT_EQ((1 - IntField(least)).value(), least + 1);
    // The true quotient, 2^31, doesn't fit an int, and the plain division may trap on it.
    EXPECT_EQ((IntField(least) / -1).value(), least);
    EXPECT_EQ((IntField(least) % -1).value(), 0);
    EXPECT_EQ((IntField(most) * IntField(most)).value(), 1);
    // The shift count is taken modulo the width: 33 becomes 1 for 32 bits, as does 65 for 64 bits.
    EXPECT_EQ((IntField(1) << 33).value(), 2);
    EXPECT_EQ((LongField(1) << 65).value(), 2);
    EXPECT_EQ((IntField(-8) >> 1).value(), -4);
    EXPECT_EQ((~IntField(0)).value(), -1);
    EXPECT_EQ((6 ^ IntField(3)).value(), 5);
}

TEST(NumberField, FractionsAreEqualWhenTheyAreClose) {
    EXPECT_TRUE(FloatField(0.1f) == 0.10009f);
    EXPECT_FALSE(FloatField(0.1f) == 0.1002f);
    EXPECT_TRUE(0.1002f != FloatField(0.1f));
    EXPECT_TRUE(DoubleField(1.0) == DoubleField(1.000009));
    EXPECT_FALSE(DoubleField(1.0) == DoubleField(1.00002));
    // Against a plain double the tolerance is wider than between two fields, where 1.00002 was
    // already different.
    EXPECT_TRUE(DoubleField(1.0) == 1.00009);
    FloatField apart(1e-4f), none(std::nanf(""));
    // Both comparisons are strict, so at the tolerance itself, as with NaN, neither holds. Don't
    // replace one by the negation of the other.
    EXPECT_FALSE(apart == 0.0f);  // exactly the tolerance
    EXPECT_FALSE(apart != 0.0f);
    EXPECT_FALSE(none == none);
    EXPECT_FALSE(none != none);
    EXPECT_EQ((FloatField(-5.5f) % 2.0f).value(), -1.5f);
    EXPECT_TRUE(std::isinf((FloatField(1) / 0.0f).value()));
}

TEST(NumberField, ConvertsToWhatHoldsMore) {
    // 2^24 + 1 is the first whole number a float can't hold; the result is rounded as a float
    // although a double could keep it.
    EXPECT_EQ(DoubleField(IntField(16777217)).value(), 16777216.0);
    EXPECT_EQ(LongField(IntField(-3)).value(), -3);
    FloatField half = FloatField(0.5f) * IntField(3);
    EXPECT_EQ(half.value(), 1.5f);
    half += 1;
    EXPECT_EQ(half, 2.5f);
    static_assert(!std::is_convertible_v<float, FloatField>);
    static_assert(!std::is_convertible_v<DoubleField, FloatField>);
    // Seven significant digits are written.
    EXPECT_EQ(FloatField(1234.5678f).ToString(), "1234.568");
    EXPECT_EQ(IntField(-12).ToString(), "-12");
    EXPECT_EQ(BoolField(true).ToString(), "True");
    EXPECT_FALSE((BoolField(false) & true).value());
    EXPECT_TRUE((!BoolField(false) ^ false).value());
}
