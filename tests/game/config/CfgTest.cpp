/*
 * Pins down how loosely typed JSON turns into numbers, flags, texts, parameter maps and sounds,
 * and how the repository answers for the definitions put into it. The getters convert a value of a
 * near form, such as a number written as text, and throw on many others. A fallback stands in for
 * an absent key, not for a bad value of a number or flag.
 */
#include "data/Cfg.h"

#include <gtest/gtest.h>

#include "battle/SoundGroupEx.h"
#include "battle/skills/SkillDef.h"
#include "data/Enums.h"
#include "data/JsonConfigLoader.h"
#include "game/config/ConfigRepository.h"

using namespace Korvath::Game::Config;

TEST(Cfg, ConvertsNumbersFlagsAndTexts) {
    const auto record = Runtime::parseJson(R"({"text":"7","real":7.0,"half":7.5,"flag":true,"zero":0,"two":2,
        "quarter":"0.25","word":" TRUE ","yes":"yes","map":{"a":1},"none":null})");
    EXPECT_EQ(Cfg::GetInt(record, "text"), 7);
    EXPECT_EQ(Cfg::GetInt(record, "real"), 7);
    EXPECT_EQ(Cfg::GetInt(record, "absent", 3), 3);
    EXPECT_THROW(Cfg::GetInt(record, "half"), Runtime::FormatError);
    EXPECT_THROW(Cfg::GetInt(record, "flag"), Runtime::FormatError);
    // A key that is present but null throws, even though an absent one gives the fallback.
    EXPECT_THROW(Cfg::GetInt(record, "none"), Runtime::NullReferenceError);
    EXPECT_FLOAT_EQ(Cfg::GetFloat(record, "two"), 2);
    EXPECT_FLOAT_EQ(Cfg::GetFloat(record, "quarter"), 0.25f);
    EXPECT_FALSE(Cfg::GetBool(record, "zero", true));
    EXPECT_TRUE(Cfg::GetBool(record, "two"));
    EXPECT_TRUE(Cfg::GetBool(record, "word"));
    EXPECT_THROW(Cfg::GetBool(record, "yes"), Runtime::FormatError);
    // A number isn't turned into text, and the fallback comes back instead of an error.
    EXPECT_EQ(Cfg::GetString(record, "two", "none"), "none");
    EXPECT_EQ(Cfg::GetCollection(record, "map")->size(), 1u) << "a single value is a list of one";
    EXPECT_FALSE(Cfg::GetCollection(record, "absent"));
    EXPECT_THROW(Cfg::GetIntOrThrow(record, "absent"), Runtime::KeyNotFoundError);
    EXPECT_THROW(Cfg::GetInt(Runtime::Value(), "text"), Runtime::NullReferenceError);
}

TEST(JsonHelper, MergesParametersKeyByKey) {
    const auto record = Runtime::parseJson(R"({"customParams":{"a":2,"b":3}})");
    Runtime::Value parameters = Runtime::parseJson(R"({"a":1,"c":4})");
    // The record wins on a shared key (a becomes 2), brings its new key (b) and leaves the rest
    // alone (c).
    JsonHelper::PopulateParams(record, parameters, "customParams");
    EXPECT_EQ(parameters, Runtime::parseJson(R"({"a":2,"c":4,"b":3})"));

    Runtime::Value missing;
    JsonHelper::PopulateParams(record, missing, "other");
    EXPECT_TRUE(missing.isMap());
}

TEST(SoundGroupEx, ReadsSoundsWithoutRegardToCase) {
    const auto sounds = Korvath::Model::Common::SoundGroupEx::ParseSounds(
        JsonConfigLoader().LoadRecFromString(R"({"attack":"Swing","Nonsense":"x","DEATH":"Fall"})"));
    using Korvath::Model::Common::SoundKey;
    // "Nonsense" matches no sound key and is dropped without an error, which leaves two of the
    // three entries.
    EXPECT_EQ(sounds.size(), 2u);
    EXPECT_EQ(sounds.at(SoundKey::Attack), "Swing");
    EXPECT_EQ(sounds.at(SoundKey::Death), "Fall");
}

TEST(ConfigRepository, AnswersUnknownIdsWithNothing) {
    ConfigRepository repository;
    EXPECT_TRUE(repository.empty());
    auto spear = std::make_shared<Drund::Skills::SkillDef>();
    spear->id = 8300;
    repository.AddSkillDef(spear);
    EXPECT_EQ(repository.GetSkillDef(8300), spear.get());
    EXPECT_EQ(repository.GetSkillDef(1), nullptr);
    // An id can be taken once; even the very same object is refused the second time.
    EXPECT_THROW(repository.AddSkillDef(spear), Runtime::ArgumentError);
}
