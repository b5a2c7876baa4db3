/*
 * Tests the binary protocol, first its parser on bytes in memory, then both kinds of client
 * connection over a real socket. Commands are turned into frames by the same serializer that the
 * connections use, and the tests then cut, join or damage them or let a small server on the
 * loopback address send them. The connections work on threads of their own, so results are awaited
 * by polling, and what they did is read from a log that is locked on each access.
 */
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>

#include "common/ConsoleLogger.h"
#include "network/socket/ClientConnection.h"
#include "protocol/BinaryCommandHeaderUtils.h"
#include "protocol/BinarySerializeUtils.h"
#include "protocol/BinarySerializer.h"
#include "protocol/ByteStream.h"
#include "protocol/KorvModuleContext.h"
#include "protocol/Serializers.h"
#include "runtime/base/Text.h"

using namespace Quorvane;
using namespace Quorvane::Connection;
using Generated::Korvath::Testcase::FakeRequest;
using Generated::Korvath::Testcase::FakeResponse;
using Generated::Korvath::Testcase::TestRequest;
using Generated::Korvath::Testcase::TestResponse;

namespace {

// Keeps what the connection says.
class Log : public Logging::ConsoleLogger {
public:
    void error(std::string_view message) override { add(message); }
    void error(std::string_view message, const std::exception&) override { add(message); }
    void info(std::string_view) override {}
    void trace(std::string_view message) override { add(message); }
    int count(std::string_view part) {
        const std::scoped_lock hold(lock);
        return static_cast<int>(
            std::ranges::count_if(lines, [&](const std::string& line) { return line.find(part) != line.npos; }));
    }

private:
    void add(std::string_view message) {
        const std::scoped_lock hold(lock);
        lines.emplace_back(message);
    }
    // The connection's threads write lines while the test counts them, so both sides take this
    // lock.
    std::mutex lock;
    std::vector<std::string> lines;
};

struct Protocol {
    Protocol() {
        Logging::ConsoleLoggerFactoryImpl::createFactory();
        generated::KorvModuleContext::INSTANCE.init(context);
    }
    Runtime::Bytes frame(const AbstractCommand& command) const {
        Ported::Buffers::DynamicChannelBufferBE buffer(64);
        context.serializer.serializeCommand(command, buffer);
        return Serialization::BinarySerializeUtils::getBytes(buffer);
    }
    // Must be declared before the context, which is built with a reference to it and is destroyed
    // first.
    Log log;
    Serialization::ApplicationContext context{log};
};

class Frames : public testing::Test, protected Protocol {
protected:
    Frames() { trace.traceEnabled = true; }
    // Plays the part of a socket that has just delivered these bytes. Parsing calls back once for
    // each whole command, and pack() readies the state so that the next piece joins what was left
    // over.
    void read(Runtime::BytesView bytes) {
        std::ranges::copy(bytes, state.buffer.begin());
        state.parse(static_cast<int>(bytes.size()), context.serializer, trace, log, "socket",
                    [this](const auto& command) { ids.push_back(command->id); });
        state.pack();
    }
    static Runtime::Bytes joined(std::initializer_list<Runtime::Bytes> parts) {
        Runtime::Bytes all;
        for (const auto& part : parts) all.insert(all.end(), part.begin(), part.end());
        return all;
    }
    Runtime::Bytes request(int64_t id) const {
        TestRequest command;
        command.id = id;
        return frame(command);
    }

    Log trace;
    ConnectionState state;
    std::vector<int64_t> ids;
};

TEST_F(Frames, ArriveInPieces) {
    const Runtime::Bytes bytes = request(7);
    const Runtime::BytesView whole(bytes);
    // The frame has 19 bytes, 7 of them header. After 5 the header is incomplete; after 5 + 6 = 11
    // there are 11 - 7 = 4 bytes of the command; the last 8 complete it. No id may show up before
    // that.
    for (const auto& [from, count] : {std::pair(0, 5), {5, 6}, {11, 8}}) {
        EXPECT_TRUE(ids.empty());
        read(whole.subspan(static_cast<size_t>(from), static_cast<size_t>(count)));
    }
    EXPECT_EQ(ids, std::vector<int64_t>{7});
    EXPECT_EQ(trace.count("missing bytes of the header, available=5"), 1);
    EXPECT_EQ(trace.count("missing bytes of the command, available=4"), 1);
}

TEST_F(Frames, ComeTogetherAndMayBeLongerThanTheirReaderKnows) {
    Runtime::Bytes longer = request(1);
    longer.push_back(0xAB);
    // The seventh byte is the last of the header and the lowest of the length, raised here to
    // cover the byte appended. The reader must go by the length and skip what it doesn't know, or
    // the second frame would seem to begin at 0xAB.
    longer[6] += 1;  // a newer server's field
    read(joined({longer, request(2), request(3)}));
    EXPECT_EQ(ids, (std::vector<int64_t>{1, 2, 3}));
}

// Bytes that are no header are skipped until a frame is found. Ahead of the first valid frame this
// happens silently; later it is logged, and just once for the whole piece of rubbish.
TEST_F(Frames, AreFoundAgainBehindRubbish) {
    read(joined({{0}, request(1)}));
    EXPECT_EQ(log.count("IllegalCommandHeader"), 0) << "nothing valid has come yet";
    read({request(2)});
    EXPECT_EQ(ids, (std::vector<int64_t>{1, 2}));
    read(joined({{0, 0, 0}, request(3)}));
    for (int i = 0; i < 4; ++i) read({request(4)});
    EXPECT_EQ(log.count("IllegalCommandHeader"), 1);
    // How many of the frames with id 4 are read isn't laid down here, only that the frame right
    // behind the rubbish isn't lost.
    EXPECT_EQ(ids.at(2), 3);
}

// What the server sends when it lets a player in.
struct Welcome : TestResponse, Serialization::BasicEnterAccount {
    std::string getSessionKey() const override { return "key"; }
};

class Server {
public:
    Server() : listener(socket(AF_INET, SOCK_STREAM, 0)) {
        // The port stays 0, so the system picks a free one, and getsockname() tells afterwards
        // which. Tests running side by side therefore don't collide.
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        listen(listener, 4);
        port = ntohs(address.sin_port);
    }
    ~Server() {
        hangUp();
        close(listener);
    }
    // The system completes a client's connection as soon as the socket listens. A test can thus
    // call connect() first and accept() after it on the same thread.
    void accept() { line = ::accept(listener, nullptr, nullptr); }
    void hangUp() {
        // The descriptor is set to -1 as it is closed, so hanging up twice, as the destructor may
        // do, doesn't close a number that belongs to something else by then.
        if (line >= 0) close(std::exchange(line, -1));
    }
    void say(const Runtime::Bytes& bytes) const { EXPECT_GT(write(line, bytes.data(), bytes.size()), 0); }
    Runtime::Bytes hear(size_t count) const {
        Runtime::Bytes bytes(count);
        // MSG_WAITALL waits for the full count, so a frame may arrive in several pieces. It falls
        // short when the other side closes, and the expectation fails.
        EXPECT_EQ(recv(line, bytes.data(), count, MSG_WAITALL), static_cast<ssize_t>(count));
        return bytes;
    }

    int port = 0;

private:
    int listener;
    int line = -1;
};

bool soon(const std::function<bool()>& condition) {
    // At least 60,000 * 10 ms, about ten minutes, before it gives up; the condition is then asked
    // once more for the result.
    for (int i = 0; i < 60'000 && !condition(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return condition();
}

// The descriptor of the listing itself is counted too, but in each call alike, so that comparisons
// hold.
auto openFiles() { return std::ranges::distance(std::filesystem::directory_iterator("/proc/self/fd")); }

template <class T>
class Stream : public testing::Test, protected Protocol {
protected:
    // Declared first because the connection needs its port, which also means that the connection
    // is destroyed before the server, and both before the log and context of the base.
    Server server;
    T connection{"127.0.0.1", server.port, makeShared<FakeRequest>(), makeShared<FakeResponse>(), log, context};
};
using Kinds = testing::Types<SocketClientConnection, RunnableClientConnection>;
TYPED_TEST_SUITE(Stream, Kinds);

TYPED_TEST(Stream, TalksAnswersPingsAndNoticesAnEnd) {
    auto& connection = this->connection;
    auto& context = this->context;
    EXPECT_FALSE(connection.send(TestRequest()));
    EXPECT_EQ(this->log.count("Not connected"), 1);
    // The context has to know the command before a frame of it arrives, so it is registered ahead
    // of connect().
    context.serializer.addCommandSerializer(
        {&typeid(Welcome), []() -> Shared<Serialization::BasicCommand> { return makeShared<Welcome>(); }}, 1051,
        std::make_shared<Serialization::CommandBinarySerializer<Welcome>>(this->log, context.serializer));

    const auto before = openFiles();
    // The second round uses the same connection again after its end, which must leave it fit for
    // another connect().
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(connection.connect());
        this->server.accept();
        this->server.say(this->frame(Welcome()));
        ASSERT_TRUE(soon([&] { return this->log.count("Welcome") > 0 || connection.getSessionKey() == "key"; }));
        this->server.say(this->frame(FakeRequest()));
        const auto answer = this->server.hear(this->frame(FakeResponse()).size());
        // The third byte is the low one of the command's number: 1100 = 4 * 256 + 76, so 76 stands
        // here.
        EXPECT_EQ(answer[2], 1100 & 0xFF);

        std::vector<std::thread> senders;
        // Four threads send 50 requests each at the same time. If their bytes mixed, one of the
        // 200 frames read below wouldn't begin with a header for command 51.
        for (int i = 0; i < 4; ++i)
            senders.emplace_back([&] {
                for (int n = 0; n < 50; ++n) EXPECT_TRUE(connection.send(TestRequest()));
            });
        for (auto& sender : senders) sender.join();
        const size_t size = this->frame(TestRequest()).size();
        for (int i = 0; i < 200; ++i) {
            const auto bytes = this->server.hear(size);
            Serialization::ByteStream frame(bytes);
            ASSERT_EQ(Serialization::BinaryCommandHeaderUtils::getCommandIdFrom(
                          Serialization::BinaryCommandHeaderUtils::readHeader(frame)),
                      51);
        }
        this->server.hangUp();
        EXPECT_TRUE(soon([&] { return !connection.connected(); }));
        // Fewer where an earlier test's connection has ended meanwhile.
        EXPECT_TRUE(soon([&] { return openFiles() <= before; })) << "the socket is closed too";
    }
    // A listener for FakeRequest is there from the start, as the first removal shows; the second
    // finds none left.
    EXPECT_THROW(connection.addCommandListener(Runtime::typeName<FakeRequest>(), {}), Runtime::ArgumentError);
    EXPECT_TRUE(connection.removeCommandListener(Runtime::typeName<FakeRequest>()));
    EXPECT_FALSE(connection.removeCommandListener(Runtime::typeName<FakeRequest>()));
}

TEST(StreamAddress, OfNobodyIsAnOrdinaryFailure) {
    Protocol protocol;
    // Names under .invalid are reserved and don't resolve. The failure must come back as false,
    // with the host named once in the log, and not as an exception.
    RunnableClientConnection connection("no.such.host.invalid", 1, makeShared<FakeRequest>(),
                                        makeShared<FakeResponse>(), protocol.log, protocol.context);
    EXPECT_FALSE(connection.connect());
    EXPECT_EQ(protocol.log.count("no.such.host.invalid"), 1);
}

TEST(RunnableClientConnection, PingsWhenItHasNothingToSay) {
    Protocol protocol;
    Server server;
    RunnableClientConnection connection("127.0.0.1", server.port, makeShared<FakeRequest>(), makeShared<FakeResponse>(),
                                        protocol.log, protocol.context);
    const size_t size = protocol.frame(FakeRequest()).size();
    // Set before connecting, and long enough that no ping falls due while doPing() is asked for
    // the first time.
    connection.setPingInterval(3'600'000);
    ASSERT_TRUE(connection.connect());
    server.accept();
    EXPECT_FALSE(connection.doPing());
    connection.setPingInterval(50);
    // Nobody calls doPing() here: the connection sends the request by itself once the short
    // interval has passed, and hear() waits for it. The byte compared is the low one of the
    // number, 100 for FakeRequest.
    EXPECT_EQ(server.hear(size)[2], 100) << "unasked";
    connection.setPingInterval(0);
    EXPECT_TRUE(connection.doPing());
}

}  // namespace
