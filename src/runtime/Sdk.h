#pragma once

#include <functional>
#include <memory>
#include <string>

// Services of other makers that a phone's build links. A desktop has none of them: what stands in for each succeeds and
// notes the call for headless runs, never a key or token. All answers arrive on the main thread.
namespace Runtime {

class SocialSdk {
public:
    virtual ~SocialSdk() = default;
    virtual bool initialised() const = 0;
    virtual void initialise(std::function<void()> done) = 0;
    virtual void activated() = 0;  // the player sees the game again

    static SocialSdk& current();
};

class PublisherSdk {
public:
    struct Start {
        std::string appId;
        std::string clientSecret;
        std::string trackerKey;
        bool forwardMetrics = false;
        bool debug = false;
    };

    virtual ~PublisherSdk() = default;
    virtual void start(const Start& how) = 0;
    // Whether the game has linked it rightly, in words for developers.
    virtual void check(std::function<void(const std::string&)> answer) = 0;

    static PublisherSdk& current();
};

}  // namespace Runtime
