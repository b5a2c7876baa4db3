#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "common/Compatibility.h"
#include "runtime/base/Names.h"
#include "runtime/base/Random.h"
#include "runtime/base/Vectors.h"

// Chance for the battle: elements, signs, roundings and places.
namespace Quorvane::Utils::RandomUtils {

using Runtime::Vector3;

// Of [min, max] without the excluded numbers, which are ascending and distinct.
int GetRandomExcluding(int min, int max, std::span<const int> excluded);

int GetRandomSign();
// Rounds up as often as the fraction says: 2.3 gives 3 three times out of ten.
int GetValueFromFloatRange(float value);

Vector3 GetRandomVector3Between(Vector3 min, Vector3 max);                  // on the line between them
Vector3 GetRandomPointBetweenTwoCircles(float minRadius, float maxRadius);  // z is 0
// On the ground near a place: at most `max` away, and the squared distance is at least `min`.
Vector3 GetRandomPos(Vector3 basePos, float min, float max);
Vector3 GetRandomPosOnColliderSurface(const Runtime::BoxCollider& collider, float borderOffset);

template <class L>
decltype(auto) GetRandom(L& list) {
    return Common::Compatibility::get(list, Runtime::Random::whole(0, Common::Compatibility::size(list)));
}

// An element that isn't excluded; any element when all are.
template <class L>
decltype(auto) GetRandomExcluding(L& list, const std::vector<typename L::value_type>& excluded) {
    std::vector<int> indexes;
    for (const auto& element : excluded) {
        const auto found = std::ranges::find(list, element);
        if (found != std::end(list)) indexes.push_back(static_cast<int>(found - std::begin(list)));
    }
    std::ranges::sort(indexes);
    indexes.erase(std::ranges::unique(indexes).begin(), indexes.end());
    if (indexes.empty() || indexes.size() == std::size(list)) return GetRandom(list);
    return list[GetRandomExcluding(0, static_cast<int>(std::size(list)) - 1, indexes)];
}

template <class L>
decltype(auto) GetRandomExcluding(L& list, const typename L::value_type& excluded) {
    return GetRandomExcluding(list, std::vector{excluded});
}

}  // namespace Quorvane::Utils::RandomUtils
