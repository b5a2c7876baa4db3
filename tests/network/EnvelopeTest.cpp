#include <gtest/gtest.h>

#include "network/HeaderAuthenticator.h"
#include "network/KorvCommandTransformer.h"
#include "network/KorvHttpClient.h"
#include "network/MainConnection.h"
#include "protocol/KorvModuleContext.h"
#include "protocol/Session.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"
#include "runtime/system/Preferences.h"
#include "services/GameSettings.h"

using namespace Korvath::Network;
using namespace Generated::Korvath::Messages::Client;
using namespace Generated::Korvath::Messages::Server;
using Envelope = KorvCommandTransformer::HttpProtoCommand;
using Generated::Com::Quorvane::Connections::Http::HttpProtoEncoding;
using Generated::Korvath::Testcase::TestRequest;
using Korvath::makeShared;
using Korvath::Shared;
using Korvath::Settings::GameSettings;

namespace {

class Transformer : public testing::Test {
protected:
    Transformer() { generated::KorvModuleContext::INSTANCE.init(context); }
    ~Transformer() override { GameSettings::reset(); }

    Shared<Envelope> wrapped(Shared<Quorvane::Serialization::BasicCommand> command) {
        return transformer.TransformRequest(std::move(command)).as<Envelope>();
    }

    Quorvane::Logging::ConsoleLogger log;
    Quorvane::Serialization::ApplicationContext context{log};
    KorvCommandTransformer transformer{context.serializer};
};

TEST_F(Transformer, WrapsAndNumbersRequests) {
    const auto first = makeShared<BugReport>();
    first->subject = "é";
    const auto envelope = wrapped(first);
    EXPECT_EQ(envelope->commandId, 10);
    EXPECT_EQ(Runtime::asText(envelope->payload), "{\"id\":" + std::to_string(first->id) +
                                                      ",\"sentFromBackground\":false,\"subject\":\"é\",\"body\":null}");
    const auto second = makeShared<BugReport>();
    wrapped(second);
    EXPECT_EQ(second->id, first->id + 1);
    EXPECT_EQ(transformer.TransformRequest(envelope), envelope);
}

TEST_F(Transformer, CompressesFromTheThresholdOn) {
    const auto report = makeShared<BugReport>();
    report->body = std::string(500, 'x');
    const size_t size = wrapped(report)->payload.size();
    for (const auto& [threshold, compressed] :
         {std::pair(size, true), {size + 1, false}, {size_t{0}, false}, {size_t{1}, true}}) {
        GameSettings::UncompressedThresholdInBytes = static_cast<int>(threshold);
        EXPECT_EQ(KorvCommandTransformer::NeedCompress(size), compressed) << threshold;
    }
    const auto envelope = wrapped(report);
    EXPECT_EQ(envelope->encoding, HttpProtoEncoding::COMPRESSED_JSON);
    EXPECT_EQ(transformer.TransformResponse(envelope).as<BugReport>()->body, report->body);
}

TEST_F(Transformer, FindsTheRequestOfAnAnswerAmongTheLastTwenty) {
    std::vector<Shared<TestRequest>> requests;
    for (int i = 0; i < 25; ++i) wrapped(requests.emplace_back(makeShared<TestRequest>()));
    const auto answerTo = [&](const auto& request) {
        const auto answer = makeShared<ErrorResponse>();
        answer->requestId = request->id;
        return transformer.TransformResponse(answer).template as<ErrorResponse>()->request;
    };
    EXPECT_EQ(answerTo(requests[24]), requests[24]);
    EXPECT_EQ(answerTo(requests[5]), requests[5]);
    EXPECT_FALSE(answerTo(requests[4]));
}

TEST_F(Transformer, RefusesWhatItCantUnwrap) {
    const auto envelope = [](int16_t id, int encoding, std::string_view text) {
        const auto made = makeShared<Envelope>();
        made->commandId = id;
        made->encoding = static_cast<HttpProtoEncoding>(encoding);
        made->payload = std::vector<uint8_t>(text.begin(), text.end());
        return made;
    };
    EXPECT_EQ(transformer.TransformResponse(envelope(1002, 0, R"({"new":[1],"errMessage":null,"serverTime":5})"))
                  .as<CheckInResponse>()
                  ->serverTime,
              5);
    EXPECT_FALSE(transformer.TransformResponse(envelope(1002, 0, "null")));
    EXPECT_THROW(transformer.TransformResponse(envelope(999, 0, "{}")), Runtime::ArgumentError);
    EXPECT_THROW(transformer.TransformResponse(envelope(1002, 2, "{}")), Runtime::ArgumentError);
    EXPECT_THROW(transformer.TransformResponse(envelope(1002, 1, "{}")), Runtime::FormatError);
    // Unpacks to more than anybody sends.
    const Runtime::Bytes bomb = Runtime::gzip(Runtime::Bytes(65u << 20, ' '), 9);
    EXPECT_THROW(transformer.TransformResponse(envelope(1002, 1, Runtime::asText(bomb))), Runtime::FormatError);
}

TEST(Connection, WaitsNoLongerThanTheSettingsSay) {
    const auto request = KorvHttpClientFactory::CreateRequest("", 0, 0);
    EXPECT_EQ(request.connectMillis, 10'000);
    EXPECT_EQ(request.totalMillis, 20'000);
    EXPECT_EQ(KorvHttpClientFactory::CreateRequest("", 0, 300).totalMillis, 300);
}

TEST(Connection, TakesNoSessionKeyBeforeItBegins) {
    const auto connection = MainConnectionFactory::createConnection();
    connection->SetSessionKey("key");
    EXPECT_FALSE(connection->IsAuthorized());
    EXPECT_EQ(MainConnectionFactory::createConnection(), connection) << "there is only one";
}

class Headers : public testing::Test {
protected:
    Headers() {
        for (const auto& row : Runtime::valuesOf<AuthHeader>())
            if (row.value != AuthHeader::USER_AUTH_TOKEN) headers.Set(row.value, "value");
    }
    ~Headers() override { Runtime::Preferences::remove("auth.user.token"); }
    std::string sentWith(const Quorvane::Serialization::BasicCommand& command) const {
        std::vector<std::string> names;
        for (const auto& [name, value] : headers.GetRawAuthHeaders(command)) names.push_back(name.substr(6));
        return Runtime::join(" ", names);
    }
    HeaderAuthenticator headers;
};

TEST_F(Headers, ShowTheDeviceUntilThereIsAToken) {
    EXPECT_EQ(sentWith(TestRequest()),
              "version device device-platform device-model device-os platform platform-user platform-token");
    headers.UpdateAuthHeaders({{"x-krv-user-token", "secret"}, {"x-krv-new", "1"}, {"X-KRV-VERSION", "2"}});
    EXPECT_EQ(Runtime::Preferences::text("auth.user.token"), "secret");
    EXPECT_EQ(headers[AuthHeader::VERSION], "value");
    EXPECT_EQ(sentWith(TestRequest()), "version device user-token");
    EXPECT_EQ(sentWith(LinkProfileRequest()), "version device device-platform device-model device-os user-token");
    headers.Set(AuthHeader::USER_AUTH_TOKEN, std::nullopt);
    EXPECT_FALSE(headers.IsAuthorized());
    EXPECT_THROW(headers[AuthHeader::USER_AUTH_TOKEN], Runtime::KeyNotFoundError);
}

}  // namespace
