/*
 * Defines seeded random numbers and the shuffle built on them. The base class leaves the draws to
 * its subclass, and shuffle needs only nextInt(n), so it works with any generator. RandomInt keeps
 * its base apart from its running state, so reseed can start again from the base and a new
 * modifier.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <utility>

namespace Quorvane::Common::Random {

// A generator whose sequence is fixed by its base and modifier.
class DRandom {
public:
    virtual ~DRandom() = default;

    virtual void rebase(int32_t base) = 0;
    virtual void reseed(int64_t modifier) = 0;
    virtual int32_t next(int bits) = 0;
    virtual int32_t nextInt() = 0;
    // Uniform in [0, n); n must be positive.
    virtual int32_t nextInt(int32_t n) = 0;
    virtual std::span<uint8_t> nextBytes(std::span<uint8_t> bytes) = 0;  // the same bytes, filled
    virtual double nextDouble() = 0;
    virtual float nextFloat() = 0;
    virtual int32_t getBase() const = 0;

    template <class List>
    void shuffle(List& values) {
        // Fisher-Yates from the end: each step picks one of the first n values and fixes it at n -
        // 1. One value or none draws nothing.
        for (auto n = static_cast<int32_t>(std::size(values)); n > 1; --n) {
            std::swap(values[nextInt(n)], values[n - 1]);
        }
    }
};

// The 48-bit linear congruential generator of the drand48 family.
class RandomInt : public DRandom {
public:
    static constexpr int64_t Multiplier = 0x5DEECE66D;
    static constexpr int64_t Addend = 11;
    static constexpr int64_t Mask = (int64_t{1} << 48) - 1;

    // The state stays 0 without scrambling, unlike RandomInt(0), whose state starts at Multiplier.
    RandomInt() = default;
    explicit RandomInt(int32_t base);

    static constexpr int64_t initialScramble(int64_t seed) { return (seed ^ Multiplier) & Mask; }

    void rebase(int32_t base) override;
    void reseed(int64_t modifier) override;
    int32_t next(int bits) override;
    // Takes 32 bits, so negative values occur too.
    int32_t nextInt() override { return next(32); }
    int32_t nextInt(int32_t n) override;
    std::span<uint8_t> nextBytes(std::span<uint8_t> bytes) override;
    double nextDouble() override;
    float nextFloat() override;
    int32_t getBase() const override { return baseValue; }

    std::string ToString() const;

private:
    int32_t baseValue = 0;
    int64_t seed = 0;
};

}  // namespace Quorvane::Common::Random
