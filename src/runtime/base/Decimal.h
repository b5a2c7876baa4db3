#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Runtime {

// A decimal number that keeps the scale it was written with: "5.00" prints 5.00.
class Decimal {
public:
    Decimal() = default;
    Decimal(int64_t whole) : digits(whole) {}
    static std::optional<Decimal> parse(std::string_view text);

    std::string text() const;
    double toDouble() const;

    // By value: 5.0 equals 5.
    std::strong_ordering operator<=>(const Decimal& other) const;
    bool operator==(const Decimal& other) const { return (*this <=> other) == 0; }
    Decimal operator+(const Decimal& other) const;
    Decimal operator*(const Decimal& other) const;

private:
    // Drops digits behind the point until the rest fits.
    static Decimal fitted(__int128 digits, int32_t scale);

    int64_t digits = 0;
    int32_t scale = 0;
};

}  // namespace Runtime
