#pragma once

namespace Runtime {

// Writes the exception that is being handled to the console.
void reportCaught() noexcept;

// Every call from this layer into game code goes through here: an exception ends that call, everything else goes on.
template <class Call>
void guarded(Call&& call) noexcept {
    try {
        call();
    } catch (...) {
        reportCaught();
    }
}

}  // namespace Runtime
