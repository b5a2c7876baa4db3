/*
 * Holds what a creature is like as one number in which each tag is a bit of its own. The operators
 * combine and cut such numbers and keep the enum's type, and CreatureTagExtensions builds its
 * tests and changes on them. Tags are passed by value: adding or removing gives a new set, and the
 * caller has to store it.
 */
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "runtime/base/Enum.h"

namespace Korvath::Model::Agents {

// What a creature is like; tags add up.
enum class CreatureTag : int32_t {
    // Each value is a power of two, so that sums stay unambiguous: 5 can only be fly and boss. A
    // new tag needs the next free bit.
    fly = 1,
    elite = 2,
    boss = 4,
    summon = 8,
    aoe = 16,
    hide = 32,
    range = 64,
    suicide = 128,
    melee = 256,
    ground = 512,
    immobile = 1024,
    loot = 2048,
    tower = 4096,
    minion = 8192,
    ignore = 16384,
    sniper = 32768,
    thrower = 65536
};
// Gives the enum helpers each tag with its text. A tag without a row here would have no name to be
// listed or printed by.
constexpr auto enumRows(CreatureTag) {
    using enum CreatureTag;
    return std::to_array<Runtime::EnumRow<CreatureTag>>({{fly, "fly"},
                                                         {elite, "elite"},
                                                         {boss, "boss"},
                                                         {summon, "summon"},
                                                         {aoe, "aoe"},
                                                         {hide, "hide"},
                                                         {range, "range"},
                                                         {suicide, "suicide"},
                                                         {melee, "melee"},
                                                         {ground, "ground"},
                                                         {immobile, "immobile"},
                                                         {loot, "loot"},
                                                         {tower, "tower"},
                                                         {minion, "minion"},
                                                         {ignore, "ignore"},
                                                         {sniper, "sniper"},
                                                         {thrower, "thrower"}});
}

constexpr CreatureTag operator|(CreatureTag a, CreatureTag b) {
    return static_cast<CreatureTag>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr CreatureTag operator&(CreatureTag a, CreatureTag b) {
    return static_cast<CreatureTag>(static_cast<int32_t>(a) & static_cast<int32_t>(b));
}
// Also sets the bits that belong to no tag, so the result is good as a mask for & and not as a set
// of tags.
constexpr CreatureTag operator~(CreatureTag tag) { return static_cast<CreatureTag>(~static_cast<int32_t>(tag)); }

class CreatureTagExtensions {
public:
    // A target of several tags must be there in full: 5 has 4, but not 6. A target of 0 is found
    // in every set.
    static constexpr bool HasTag(CreatureTag tag, CreatureTag target) { return (tag & target) == target; }
    static bool HasAnyTag(CreatureTag tag, std::span<const CreatureTag> targets);
    static std::vector<CreatureTag> ExtractAllTags(CreatureTag tag);
    static constexpr CreatureTag AddTag(CreatureTag tag, CreatureTag target) { return tag | target; }
    // Clearing a tag that isn't set changes nothing: 7 without elite is 5, and 5 without elite
    // stays 5.
    static constexpr CreatureTag RemoveTag(CreatureTag tag, CreatureTag target) { return tag & ~target; }
    // Without the tags that tell nothing about how a creature fights.
    static constexpr CreatureTag RemoveUnusedTags(CreatureTag tags) {
        using enum CreatureTag;
        // For example fly, elite and range (67) become elite and range (66).
        return RemoveTag(tags, fly | hide | ground | immobile);
    }
};

// "fly, elite"
std::string toText(CreatureTag tags);

}  // namespace Korvath::Model::Agents
