/*
 * Passes its arguments on unchanged to ArrayUtils, which therefore settles the treatment of
 * ranges; CopyOfRange returns a new vector, while Fill writes into the caller's.
 */
#pragma once

#include "common/ArrayUtils.h"

// Array operations under their second names.
namespace Quorvane::Common::Port::Arrays {

template <class T>
std::vector<T> CopyOfRange(const std::vector<T>& array, int fromIndex, int toIndex) {
    return Collections::ArrayUtils::copyOfRange(array, fromIndex, toIndex);
}

template <class T>
void Fill(std::vector<T>& array, int fromIndex, int toIndex, const T& value) {
    Collections::ArrayUtils::fill(array, fromIndex, toIndex, value);
}

}  // namespace Quorvane::Common::Port::Arrays
