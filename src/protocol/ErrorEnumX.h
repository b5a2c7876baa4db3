/*
 * Sorts error codes into groups, so that callers can ask for the kind of outcome instead of
 * listing codes. The checks are constexpr and keep no state; a code outside a group simply gives
 * false.
 */
#pragma once

#include <algorithm>

#include "protocol/Enums.h"

namespace Korvath::Network::Transport::Generated::ErrorEnumX {

using ::Generated::Korvath::Messages::ErrorEnum;

constexpr bool IsOk(ErrorEnum code) { return code == ErrorEnum::OK; }

// The player lacks something that the bank can sell.
constexpr bool IsNotEnoughError(ErrorEnum code) {
    constexpr ErrorEnum codes[] = {ErrorEnum::NOT_ENOUGH_COINS,         ErrorEnum::NOT_ENOUGH_CREDITS,
                                   ErrorEnum::NOT_ENOUGH_SCROLLS,       ErrorEnum::NOT_ENOUGH_LIVES,
                                   ErrorEnum::NOT_ENOUGH_ENERGY,        ErrorEnum::NOT_ENOUGH_GOLD_CHEST_KEYS,
                                   ErrorEnum::NOT_ENOUGH_EPIC_CHEST_KEY};
    // A further code joins this group only by being added to the list; the order there doesn't
    // matter.
    return std::find(std::begin(codes), std::end(codes), code) != std::end(codes);
}

// The player has it already: the answer that told him so got lost.
constexpr bool IsAlreadyOwnedError(ErrorEnum code) {
    return code == ErrorEnum::ALREADY_PURCHASED || code == ErrorEnum::OFFER_ALREADY_CONSUMED ||
           code == ErrorEnum::MERCHANTS_SLOT_ALREADY_CONSUMED;
}

constexpr bool IsNetworkError(ErrorEnum code) {
    // Both ends belong to the range. This relies on the enum's numbering: a code placed between
    // the two counts as a network error.
    return code >= ErrorEnum::NET_CONNECT_ERROR && code <= ErrorEnum::NET_CANCELED;
}

}  // namespace Korvath::Network::Transport::Generated::ErrorEnumX

namespace Korvath::Network::Common::ErrorEnumX {

constexpr bool IsOK(HttpErrorEnum code) { return code == HttpErrorEnum::OK; }

}  // namespace Korvath::Network::Common::ErrorEnumX
