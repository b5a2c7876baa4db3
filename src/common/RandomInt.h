#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <utility>

namespace Quorvane::Utils {

// A 32-bit linear congruential generator. Ciphers draw their keys from it, so its sequence never changes.
class RandomInt {
public:
    RandomInt() = default;
    explicit RandomInt(int32_t baseValue) { rebase(baseValue); }
    virtual ~RandomInt() = default;

    static constexpr int32_t initialScramble(int32_t seed) { return seed ^ c; }

    virtual void rebase(int32_t baseValue);
    virtual void reseed(int32_t modifier);
    virtual int32_t nextInt();
    // In (-n, n): a negative state close to 0 is handed out as it is.
    virtual int32_t nextInt(int32_t n);
    virtual std::span<int8_t> nextBytes(std::span<int8_t> bytes);  // the same bytes, filled
    // In [0, 1], both ends included.
    virtual double nextDouble();
    virtual int32_t next(int bits);

    template <class List>
    void shuffle(List& values) {
        for (auto n = static_cast<int32_t>(std::size(values)); n > 1; --n) {
            const int32_t drawn = nextInt(n);
            std::swap(values[drawn < 0 ? drawn + n : drawn], values[n - 1]);
        }
    }

    std::string ToString() const;

private:
    static constexpr uint32_t a = 1103515245;
    static constexpr int32_t c = 12345;

    int32_t baseValue = 0;
    int32_t seed = 0;
};

}  // namespace Quorvane::Utils
