/*
 * Answers for a system without these services: calls that act are noted in the recording, and
 * callbacks go through post() instead of running inside the call, so a caller must not count on an
 * answer before it returns.
 */
#include "runtime/Sdk.h"

#include "runtime/Recording.h"
#include "runtime/Threads.h"
#include "runtime/World.h"

namespace Runtime {

namespace {

void note(const char* call) { Recording::add("sdk", call); }

class NoSocialSdk : public SocialSdk {
public:
    bool initialised() const override { return ready; }
    void initialise(std::function<void()> done) override {
        note("social.initialise");
        // Set before done is posted, so initialised() is already true when done runs.
        ready = true;
        post(std::move(done));
    }
    void activated() override { note("social.activated"); }

    bool ready = false;
};

class NoPublisherSdk : public PublisherSdk {
public:
    void start(const Start&) override { note("publisher.start"); }
    void check(std::function<void(const std::string&)> answer) override {
        note("publisher.check");
        post([answer = std::move(answer)] { answer("There are no publisher services on this system."); });
    }
};

NoSocialSdk social;
NoPublisherSdk publisher;

// social is static, so its flag would otherwise last as long as the process.
const OnClear forget([] { social.ready = false; });

}  // namespace

SocialSdk& SocialSdk::current() { return social; }
PublisherSdk& PublisherSdk::current() { return publisher; }

}  // namespace Runtime
