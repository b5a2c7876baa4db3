#include "protocol/CommandHttpMessageConverter.h"

#include <gtest/gtest.h>

#include "Samples.h"
#include "protocol/BinaryCommandHeaderUtils.h"
#include "protocol/ByteStream.h"
#include "protocol/Commands.h"
#include "protocol/Deserialization.h"
#include "protocol/Equipment.h"
#include "protocol/Json.h"
#include "protocol/KorvModuleContext.h"
#include "protocol/Rewards.h"
#include "protocol/Session.h"
#include "protocol/Shop.h"

namespace Quorvane::Serialization {
namespace {

using namespace Generated::Korvath::Messages::Client;
using namespace Generated::Korvath::Messages::Server;
using Generated::Com::Quorvane::Connections::Http::HttpProtoCommand;
using Ported::Buffers::DynamicChannelBufferBE;

struct LogLines : Logging::ConsoleLogger {
    void info(std::string_view message) override { lines.emplace_back(message); }
    void error(std::string_view message) override { lines.emplace_back(message); }
    void error(std::string_view message, const std::exception&) override { lines.emplace_back(message); }

    std::vector<std::string> lines;
};

class Converter : public testing::Test {
protected:
    Converter() {
        generated::KorvModuleContext::INSTANCE.init(context);
        BinaryCommandHeaderUtils::switcher = 0;
    }

    std::string bytes(const BasicCommand& command) {
        DynamicChannelBufferBE buffer(0);
        return Runtime::toHex(converter.serializeToBytes(command, buffer));
    }
    void read(const Runtime::Bytes& body) {
        ByteStream stream(body);
        commands.clear();
        converter.readFromStream(stream, headerIx, commands);
    }
    std::string failure(const Runtime::Bytes& body) {
        try {
            read(body);
        } catch (const Runtime::Error& error) {
            return error.message();
        }
        return "no error";
    }
    template <class T>
    Shared<T> back(const T& command) {
        DynamicChannelBufferBE buffer(0);
        read(converter.serializeToBytes(command, buffer));
        return commands.at(0).template as<T>();
    }
    // A frame for a body that no writer would make.
    static Runtime::Bytes frame(int16_t id, const Runtime::Bytes& body) {
        DynamicChannelBufferBE buffer(0);
        BinaryCommandHeaderUtils::writeHeader(buffer, id, static_cast<int32_t>(body.size()));
        buffer.writeBytes(std::span(body));
        return {buffer.array()->begin(), buffer.array()->begin() + buffer.writerIndex()};
    }

    LogLines log;
    ApplicationContext context{log};
    CommandHttpMessageConverter converter{log, context.serializer};
    CommandHttpMessageConverter::Commands commands;
    int64_t headerIx = 0;
};

TEST_F(Converter, WritesKnownBytes) {
    ErrorResponse error;
    error.id = error.requestId = 7;
    error.errCode = 1;
    error.errMessage = "bad";
    EXPECT_EQ(bytes(error),
              "DF03E840000011"
              "00000007"
              "00000007"
              "00000001"
              "0003626164");
    EXPECT_EQ(bytes(error).substr(0, 14), "7783E880000011");

    HttpProtoCommand envelope;
    envelope.commandId = 2;
    envelope.payload = {1, 2, 3, 4, 5};
    EXPECT_EQ(bytes(envelope),
              "DF00014000000C"
              "000200"
              "00000005"
              "0102030405");

    StageRewardRequest reward;
    reward.chapter = 2;
    reward.stage = 10;
    reward.advertisingBonus = true;
    EXPECT_EQ(bytes(reward).substr(14),
              "00000000"
              "00000002"
              "0000000A"
              "FF");
}

TEST_F(Converter, EveryCommandComesBackAsItWasWritten) {
    const auto samples = sampleCommands();
    DynamicChannelBufferBE buffer(0);
    read(converter.serializeToBytes(samples, buffer));
    ASSERT_EQ(commands.size(), samples.size());
    for (size_t i = 0; i < samples.size(); ++i) {
        EXPECT_EQ(commands[i]->getClassName(), samples[i]->getClassName());
        EXPECT_EQ(commands[i]->toJson(), samples[i]->toJson());
    }
}

TEST_F(Converter, EveryCommandSurvivesItsJson) {
    for (const auto& sample : sampleCommands()) {
        const auto& type = context.serializer.GetCommandType(context.serializer.GetCommandId(typeid(*sample)));
        for (const JsonStyle style : {JsonStyle::Message, JsonStyle::Table, JsonStyle::IndentedTable}) {
            const auto copy = type.make();
            const std::string json = sample->toJson(style);
            JsonReader reader(json);
            copy->readJson(reader);
            EXPECT_EQ(copy->toJson(), sample->toJson());
        }
    }
}

TEST_F(Converter, MissingCollectionsComeBackEmpty) {
    const auto profile = makeShared<Generated::Korvath::Messages::Structures::UserProfileStructure>();
    CheckInResponse response;
    response.id = 4294967296 + 5;
    response.userProfile = profile;
    const auto read = back(response);
    EXPECT_EQ(read->id, 5);
    EXPECT_NE(read->errMessage, nullptr);
    EXPECT_NE(read->userProfile->heroes, nullptr);
    EXPECT_NE(read->userProfile->abGroup, nullptr);
    EXPECT_EQ(read->userProfile->adsAndOffersStructure, nullptr);
    EXPECT_EQ(read->battlePass, nullptr);
}

TEST_F(Converter, AClassIsWrittenUnderItsOwnId) {
    DisassembleEquipResponse disassembled;
    const auto read = back(disassembled);
    ASSERT_NE(read, nullptr);
    EXPECT_EQ(context.serializer.GetCommandId(typeid(*read)), 1020);
    EXPECT_EQ(read->ToString().find("{\"COMMAND\": \"DisassembleEquipResponse\", \"id\": 0"), 0u);
}

TEST_F(Converter, KeepsWhatItReadBeforeACutOffFrame) {
    EXPECT_TRUE((read({}), commands.empty()));
    DynamicChannelBufferBE buffer(0);
    auto body = converter.serializeToBytes({makeShared<ErrorResponse>(), makeShared<FastBattleRequest>()}, buffer);
    body.pop_back();
    log.lines.clear();
    read(body);
    EXPECT_EQ(commands.size(), 1u);
    EXPECT_EQ(headerIx, 7 + 14);
    EXPECT_EQ(log.lines.at(0).find("IN << #1: {\"COMMAND\": \"ErrorResponse\""), 0u);
    EXPECT_EQ(log.lines.at(1), "readCount [17] < commandData.length [18]");
}

TEST_F(Converter, BadBodiesRaiseWithThePartlyReadCommand) {
    EXPECT_EQ(failure(frame(999, {})), "Can't find serializer for command: 999");
    EXPECT_EQ(failure({0xDF}), "The stream has ended.");
    try {
        read(frame(1000, {0, 0, 0, 7, 0, 0}));
        FAIL();
    } catch (const DeserializationException& error) {
        EXPECT_EQ(dynamic_cast<const ErrorResponse&>(*error.self).id, 7);
        EXPECT_EQ(error.message().find("in deserialization [Generated.Korvath.Messages.Server.ErrorResponse]: "), 0u);
        EXPECT_NE(error.message().find("Need 4, maximum is 2"), std::string::npos);
        EXPECT_NE(error.message().find("\nself: {\"COMMAND\": \"ErrorResponse\", \"id\": 7"), std::string::npos);
    }
    for (const Runtime::Bytes& body :
         {Runtime::Bytes{0, 2, 1, 0, 0, 0, 0x10, 1, 2, 3}, Runtime::Bytes{0, 2, 1, 0xFF, 0xFF, 0xFF, 0xFF}})
        EXPECT_EQ(failure(frame(1, body))
                      .find("in deserialization [Generated.Com.Quorvane.Connections.Http.HttpProtoCommand]: "),
                  0u);
    // A count that lies: fails at the first element that isn't there, without room for 65535.
    EXPECT_NE(failure(frame(18, {0, 0, 0, 1, 0xFF, 0xFF, 0, 0, 0, 5})).find("Need 4, maximum is 0"), std::string::npos);
}

TEST_F(Converter, EachRecordAroundADamagedOneTellsWhatItHas) {
    const Runtime::Bytes cutOffTask = {0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 1, 0, 2};
    log.lines.clear();
    EXPECT_THROW(read(frame(1024, cutOffTask)), DeserializationException);
    ASSERT_EQ(log.lines.size(), 6u);
    EXPECT_EQ(log.lines[1], R"(self: {"type": KILL_ENEMY, "amount": 0})");
    EXPECT_EQ(log.lines[3], R"(self: {"id": "", "task": null, "tiers": []})");
    EXPECT_TRUE(log.lines[5].ends_with(R"("errMessage": "", "pass": null, "season": null})"));
}

TEST_F(Converter, RefusesWhatItsCountsCannotTell) {
    BugReport report;
    report.body = std::string(65536, 'x');
    EXPECT_THROW(bytes(report), Runtime::ArgumentError);
    report.body.resize(65535);
    EXPECT_EQ(back(report)->body.size(), 65535u);
    RepeatLevelUpAwardRequest repeat;
    repeat.levels = std::vector<int32_t>(65536);
    EXPECT_THROW(bytes(repeat), Runtime::ArgumentError);
    GetProfileResponse profile;
    profile.profileStructure = makeShared<Generated::Korvath::Messages::Structures::UserProfileStructure>();
    profile.profileStructure->subscriptions = {RawJson{"{}"}};
    EXPECT_THROW(bytes(profile), Runtime::NotSupportedError);
}

TEST_F(Converter, PassesOverReservedPlaces) {
    const Runtime::Bytes offers = {0, 0, 0, 9, 0, 0, 0, 0, 0, 0, 0, 1, 0, 2, 'a', 'b', 0, 0, 1};
    auto body = frame(2004, offers);
    const auto next = frame(26, {0, 0, 0, 3});
    body.insert(body.end(), next.begin(), next.end());
    read(body);
    ASSERT_EQ(commands.size(), 2u);
    EXPECT_EQ(commands[0].as<OffersNotification>()->specialOffers, nullptr);
    EXPECT_EQ(commands[1].as<GetInboxRequest>()->id, 3);
}

TEST_F(Converter, SecretsReachNoLog) {
    HttpProtoCommand envelope;
    envelope.payload = std::vector<uint8_t>(200, 'h');
    int secrets = 0;
    for (const auto& command : sampleCommands()) {
        const bool secret = command->ToString().find("***") != std::string::npos;
        envelope.commandId = context.serializer.GetCommandId(typeid(*command));
        EXPECT_EQ(envelope.ToString().ends_with("\"payload\": 200 bytes}"), secret) << command->getClassName();
        secrets += secret;
    }
    EXPECT_GE(secrets, 4);

    LinkProfileResponse linked;
    EXPECT_NE(linked.ToString().find("\"token\": null"), std::string::npos);
    linked.token = "hidden";
    bytes(linked);
    for (const auto& line : log.lines) EXPECT_EQ(line.find("hidden"), std::string::npos);
}

TEST_F(Converter, BrokenTextsAreMended) {
    BugReport report;
    report.subject = "a\xC3";
    report.body = "\xE2\x82 é";
    EXPECT_EQ(report.toJson().substr(report.toJson().find("\"subject")), R"("subject":"a�","body":"� é"})");
    EXPECT_TRUE(bytes(report).ends_with("000461EFBFBD0006EFBFBD20C3A9"));
}

TEST_F(Converter, AFewBytesGetNoEndlessMemory) {
    const std::string json = "{\"runs\":[{},{},{},{},{},{},{},{}]}";
    CheckInRequest request;
    JsonReader enough(json, MemoryLimit(10'000)), tooLittle(json, MemoryLimit(1000));
    request.readJson(enough);
    EXPECT_EQ(request.runs.size(), 8u);
    EXPECT_THROW(request.readJson(tooLittle), Runtime::FormatError);
}

TEST_F(Converter, UnknownClassesAndIdsAreNamed) {
    generated::korvath::messages::client::Ping ping;
    const auto text = [](const std::function<void()>& call) -> std::string {
        try {
            call();
        } catch (const Runtime::Error& error) {
            return error.message();
        }
        return "no error";
    };
    const auto& serializer = context.serializer;
    EXPECT_EQ(text([&] { bytes(ping); }), "Can't find serializer for object: {\"COMMAND\": \"Ping\"}");
    EXPECT_EQ(text([&] { serializer.GetCommandId(typeid(ping)); }).find("Invalid command type generated.korvath"), 0u);
    EXPECT_EQ(text([&] { serializer.GetCommandType(3); }), "Invalid command type 3");
    EXPECT_EQ(text([&] { serializer.getCommandSerializerById(3); }), "Can't find serializer for command: %d3");
    EXPECT_EQ(serializer.GetCommandType(1002).name(), "Generated.Korvath.Messages.Server.CheckInResponse");
}

}  // namespace
}  // namespace Quorvane::Serialization
