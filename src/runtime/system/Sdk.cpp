/*
 * Supplies desktop substitutes for the services that a phone's build links. Each is a single
 * object behind a static accessor; its methods record the call under a dotted name and hand any
 * callback to post() instead of calling it themselves. Tests choose the outcome through
 * setSdkAnswer(), which fills a map that the substitutes look into when they are called. An answer
 * must therefore be set before the call that it is meant for. OnClear empties the map and resets
 * part of the state.
 */
#include "runtime/system/Sdk.h"

#include "runtime/base/Recording.h"
#include "runtime/base/Text.h"
#include "runtime/base/Threads.h"
#include "runtime/scene/World.h"
#include "runtime/system/App.h"
#include "runtime/system/SdkAnswers.h"

namespace Runtime {

namespace {

Value::Map answers;

class NoSocialSdk final : public SocialSdk {
public:
    bool initialised() const override { return ready; }
    void initialise(std::function<void()> done) override {
        noteSdkCall("social.initialise");
        // Set before the callback is posted, so that initialised() is already true when it runs.
        ready = true;
        post(std::move(done));
    }
    void activated() override { noteSdkCall("social.activated"); }
    void event(const std::string& name, const Value::Map& values) override {
        noteSdkCall("social.event", name, values);
    }
    bool setTracking(bool allowed) override {
        noteSdkCall("social.tracking", allowed ? "on" : "off");
        return true;
    }

    bool ready = false;
};

class NoPublisherSdk final : public PublisherSdk {
    void start(const Start&) override { noteSdkCall("publisher.start"); }
    void setUser(const std::string& id) override { noteSdkCall("publisher.user", id); }
    void reportRegistration() override { noteSdkCall("publisher.registration"); }
    void reportLogin() override { noteSdkCall("publisher.login"); }
    void check(std::function<void(const std::string&)> answer) override {
        noteSdkCall("publisher.check");
        post([answer = std::move(answer)] { answer("There are no publisher services on this system."); });
    }
};

class NoAccountSdk final : public AccountSdk {
    // The account of this machine: address and token with a blank between them.
    static Value settled() {
        const std::string account = Application::setting("KORVATH_ACCOUNT");
        if (account.empty()) return {};
        // Without a blank, find gives npos, and min brings it down to the length so that both
        // substr calls stay in range. "name token" splits into "name" and "token"; "name" alone
        // leaves the token empty, which signIn() refuses.
        const size_t blank = std::min(account.find(' '), account.size());
        return Value::Map{{"email", account.substr(0, blank)},
                          {"idToken", std::string(trim(std::string_view(account).substr(blank)))}};
    }
    void signIn(bool silent, std::function<void(const Answer&)> answer) override {
        noteSdkCall("account.signIn", silent ? "silent" : "interactive");
        // An answer set by a test goes before the account from the setting.
        const Value set = sdkAnswer("account.signIn").isNull() ? settled() : sdkAnswer("account.signIn");
        // With neither of them the callback is dropped, so the caller must be able to live without
        // an answer.
        if (set.isNull()) return;
        Answer given;
        if (set.isMap()) {
            const auto text = [&](const char* name) {
                const Value* value = set.get(name);
                return value && value->isText() ? value->toText() : "";
            };
            given = {Outcome::SignedIn, text("email"), text("idToken"), ""};
            // Both parts are required. The replacement names just the error, so its outcome is the
            // default, Failed, and the half-filled address or token is gone.
            if (given.email.empty() || given.idToken.empty())
                given = {.error = "The account has no address or no token."};
        } else if (set.toText() == "cancelled") {
            given.outcome = Outcome::Cancelled;
        } else {
            // Any other text becomes the error message as it is, and the outcome stays Failed:
            // "failed" arrives as a failure with that word as its reason.
            given.error = set.toText();
        }
        post([answer = std::move(answer), given] { answer(given); });
    }
};

class NoGameCentreSdk final : public GameCentreSdk {
    void authenticate(std::function<void(bool, const std::string&)> answer) override {
        noteSdkCall("gameCentre.signIn");
        const Value& set = sdkAnswer("gameCentre.signIn");
        if (!set.isText()) return;
        const bool failed = set.toText() == "failed";
        // Copies the outcome and the id into the callback, since `set` refers to a stored answer
        // that may be replaced before the callback runs. On failure the id is empty.
        post([answer = std::move(answer), failed, id = failed ? "" : set.toText()] { answer(!failed, id); });
    }
};

class NoAnalyticsSdk final : public AnalyticsSdk {
    void check(std::function<void(bool)> answer) override {
        noteSdkCall("analytics.check");
        post([answer = std::move(answer)] { answer(true); });
    }
    void event(const std::string& name, const Value::Map& values) override {
        noteSdkCall("analytics.event", name, values);
    }
};

class NoAttributionSdk final : public AttributionSdk {
public:
    // The name is the prefix of all recorded calls and of the installId answer, so the two
    // instances stay apart: "attribution.start" and "makerAttribution.start".
    explicit NoAttributionSdk(std::string name) : name(std::move(name)) {}

private:
    void start(const Start&) override { noteSdkCall(name + ".start"); }
    void setCustomer(const std::string&) override { noteSdkCall(name + ".customer"); }  // it is the player's login
    void setUninstallToken(const std::string&) override { noteSdkCall(name + ".uninstallToken"); }
    void event(const std::string& event, const Value::Map& texts) override {
        noteSdkCall(name + ".event", event, texts);
    }
    std::string installId() const override {
        const Value& id = sdkAnswer(name + ".installId");
        return id.isText() ? id.toText() : "";
    }

    std::string name;
};

NoSocialSdk social;
NoPublisherSdk publisher;
NoAccountSdk account;
NoGameCentreSdk gameCentre;
NoAnalyticsSdk analytics;
NoAttributionSdk attribution("attribution");
NoAttributionSdk attributionOfMaker("makerAttribution");

// These objects live as long as the program, so without this the answers, the initialised state
// and the listeners for the push token would carry over into whatever runs next.
const OnClear forgetSdk([] {
    answers.clear();
    social.ready = false;
    analytics.pushToken.clear();
});

}  // namespace

SocialSdk& SocialSdk::current() { return social; }
PublisherSdk& PublisherSdk::current() { return publisher; }
AccountSdk& AccountSdk::current() { return account; }
GameCentreSdk& GameCentreSdk::current() { return gameCentre; }
AnalyticsSdk& AnalyticsSdk::current() { return analytics; }
AttributionSdk& AttributionSdk::current() { return attribution; }
AttributionSdk& AttributionSdk::ofMaker() { return attributionOfMaker; }

void setSdkAnswer(std::string_view call, Value answer) {
    // Three of the calls are also events that nobody asks for, so setting them raises a signal.
    // Each callback takes its own copy of the text, which must happen before the answer is moved
    // into the map at the end. Null is no text: it raises nothing and merely replaces the stored
    // answer.
    if (call == "analytics.pushToken" && answer.isText())
        post([token = answer.toText()] { analytics.pushToken.raiseGuarded(token); });
    if (call == "attribution.conversion" && answer.isText())
        post([data = answer.toText()] { attribution.conversionData.raiseGuarded(data); });
    if (call == "attribution.link" && answer.isText())
        post([data = answer.toText()] { attribution.openedByLink.raiseGuarded(data); });
    answers.set(std::string(call), std::move(answer));
}

const Value& sdkAnswer(std::string_view call) {
    // One lasting null, so that a reference can be returned for an unknown call too. A reference
    // to a stored answer should be used before the answers change.
    static const Value none;
    const Value* answer = answers.get(std::string(call));
    return answer ? *answer : none;
}

bool sdkAnswers(std::string_view call, std::string_view text) {
    const Value& answer = sdkAnswer(call);
    // False as well when nothing was set or the answer is a map.
    return answer.isText() && answer.toText() == text;
}

void noteSdkCall(std::string_view call, std::string_view with, const Value::Map& values) {
    Value::Map entry{{"call", std::string(call)}};
    // Empty parts are left out: a call with the name "level" and no values is recorded with just
    // "call" and "with".
    if (!with.empty()) entry.set("with", std::string(with));
    if (!values.empty()) entry.set("values", values);
    Recording::add("sdk", std::move(entry));
}

}  // namespace Runtime
