/*
 * Checks that classes can be made from their names and that enum values turn into names and back.
 * Sample types stand in their own namespace, so the full names with dots can be seen.
 */
#include "runtime/base/Factory.h"

#include <gtest/gtest.h>

#include "runtime/base/Enum.h"
#include "runtime/base/Error.h"

namespace Sample::Skills {

// ByName is the signature the factory works with: make() takes a name and then this int.
struct Skill {
    using ByName = Skill(int);

    virtual ~Skill() = default;
    int level = 0;
};
struct Fireball : Skill {
    explicit Fireball(int at) { level = at; }
};

enum class Element : int32_t { Fire = 1, Ice = 2 };
// The argument has no name because only its type counts; it picks the rows of this enum.
constexpr auto enumRows(Element) {
    return std::to_array<Runtime::EnumRow<Element>>({{Element::Fire, "Fire"}, {Element::Ice, "Ice"}});
}

}  // namespace Sample::Skills

namespace {

using namespace Runtime;
using namespace Sample::Skills;

TEST(Factory, MakesClassesByTheirFullName) {
    using Skills = Factory<Skill::ByName>;
    EXPECT_TRUE(Skills::has("Sample.Skills.Fireball"));
    const auto skill = Skills::make("Sample.Skills.Fireball", 3);
    EXPECT_EQ(skill->level, 3);
    EXPECT_EQ(typeNameOf(*skill), "Sample.Skills.Fireball");
    EXPECT_EQ(simpleTypeName<Fireball>(), "Fireball");
    EXPECT_THROW(Skills::make("Fireball", 3), KeyNotFoundError);
}

TEST(Enum, ParsesAsTheCallerAllows) {
    EXPECT_EQ(nameOf(Element::Ice), "Ice");
    EXPECT_EQ(nameOf(Element{9}), "");
    EXPECT_EQ(parseEnum<Element>("Fire"), Element::Fire);
    EXPECT_EQ(parseEnum<Element>("fire"), std::nullopt);
    EXPECT_EQ(parseEnum<Element>("fire", {.caseBlind = true}), Element::Fire);
    EXPECT_EQ(parseEnum<Element>("9"), std::nullopt);
    // Numbers are taken without a look at the rows, so a value without a name can come out.
    EXPECT_EQ(parseEnum<Element>("9", {.numbersToo = true}), Element{9});
}

}  // namespace

// Nothing else ties Fireball to the factory; without this line has() and make() wouldn't find it.
template struct Runtime::Registered<Sample::Skills::Fireball>;
