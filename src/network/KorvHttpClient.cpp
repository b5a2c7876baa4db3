/*
 * Runs one HTTP exchange and reduces its outcome to an error code with a text. The factory fills
 * in a request with its timeouts, Send starts it and keeps the exchange, and ErrorCode and
 * ErrorText judge it through validateResponse. The first judgement is cached, so they must not be
 * asked before the stepper is over: a verdict of 'Running' would stay. Text pages are searched for
 * known phrases, other responses go by their status, and without a response the state of the
 * exchange decides.
 */
#include "network/KorvHttpClient.h"

#include <algorithm>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"
#include "services/GameSettings.h"

namespace Korvath::Network {

namespace Http = Runtime::Http;
using Common::HttpErrorEnum;

namespace {

// What proxies, gateways and HTTP stacks write into a page in place of an answer. The first match counts.
struct Phrase {
    std::string_view text;
    bool whole;  // the page says nothing else; letter case doesn't matter then
    HttpErrorEnum code;
};
// Order matters: "java.net" is also part of "java.net.UnknownHostException" and would hide that
// code if it came first.
constexpr Phrase PHRASES[] = {
    {KorvHttpClient::unauthorizedText, true, HttpErrorEnum::UNAUTHORIZED_401},
    {KorvHttpClient::badRequestText, true, HttpErrorEnum::BAD_REQUEST_400},
    {"couldn't connect to host", false, HttpErrorEnum::HAS_NO_RESPONSE_FROM_SERVER},
    {"The request timed out", false, HttpErrorEnum::HAS_NO_RESPONSE_FROM_SERVER},
    {"Recv failure: Connection was reset", false, HttpErrorEnum::HAS_NO_RESPONSE_FROM_SERVER},
    {KorvHttpClient::notFoundText, false, HttpErrorEnum::NOT_FOUND_404},
    {"Unable to resolve host", false, HttpErrorEnum::UNABLE_TO_RESOLVE_HOST},
    {KorvHttpClient::badGatewayText, false, HttpErrorEnum::BAD_GATEWAY_502},
    {"java.net.UnknownHostException", false, HttpErrorEnum::UNKNOWN_HOST_EXCEPTION},
    {"Could not resolve host", false, HttpErrorEnum::COULD_NOT_RESOLVE_HOST},
    {"java.net", false, HttpErrorEnum::JAVA_NET},
};

struct Status {
    int status;
    HttpErrorEnum code;
    const char* text;
};
// Statuses with a code of their own. Other failing ones share HTTP_STATUS_CODE and keep their
// number in the text.
constexpr Status STATUSES[] = {
    {400, HttpErrorEnum::BAD_REQUEST_400, KorvHttpClient::badRequestText},
    {401, HttpErrorEnum::UNAUTHORIZED_401, KorvHttpClient::unauthorizedText},
    {404, HttpErrorEnum::NOT_FOUND_404, KorvHttpClient::notFoundText},
    {502, HttpErrorEnum::BAD_GATEWAY_502, KorvHttpClient::badGatewayText},
};

}  // namespace

const KorvHttpClient::Verdict& KorvHttpClient::validated() {
    // Judged at the first question and never reset, so the code and the text come from the same
    // verdict and the returned references last as long as the client.
    if (!verdict) verdict = validateResponse();
    return *verdict;
}

HttpErrorEnum KorvHttpClient::ErrorCode() { return validated().code; }
const std::string& KorvHttpClient::ErrorText() { return validated().text; }

HttpErrorEnum KorvHttpClient::checkMsg(std::string_view msg) {
    // "401 UNAUTHORIZED" alone is recognised, but "Error: 401 Unauthorized" gives INDEFINITE, as
    // that phrase must be the whole page. "Error: 404 Not Found" is recognised, though only in
    // this letter case.
    const auto* found = std::ranges::find_if(PHRASES, [&](const Phrase& phrase) {
        return phrase.whole ? Runtime::equalsCaseBlind(msg, phrase.text) : msg.find(phrase.text) != msg.npos;
    });
    return found == std::end(PHRASES) ? HttpErrorEnum::INDEFINITE : found->code;
}

// The caller steps the same object that the member keeps for reading the response and state
// afterwards. A verdict already cached is not cleared here, so a client serves for one exchange.
std::shared_ptr<Runtime::Stepper> KorvPackageHttpClient::Send() { return exchange = Http::send(request); }

const Http::Response& KorvPackageHttpClient::Response() const {
    const Http::Response* response = exchange ? exchange->response() : nullptr;
    // Raised before Send as well as after an exchange that brought no response. When the verdict
    // is OK there was a response, since validateResponse gives OK for nothing else.
    if (!response) throw Runtime::NullReferenceError("There is no response.");
    return *response;
}

KorvHttpClient::Headers KorvPackageHttpClient::ResponseHeaders() const { return Response().headers; }
const Runtime::Bytes& KorvPackageHttpClient::ResponseData() const { return Response().body; }

int KorvPackageHttpClient::ResponseStatusCode() const {
    const Http::Response* response = exchange ? exchange->response() : nullptr;
    return response ? response->status : -1;
}

void KorvPackageHttpClient::Dispose() {
    if (exchange) exchange->release();
}

KorvHttpClient::Verdict KorvPackageHttpClient::validateResponse() const {
    if (const Http::Response* response = exchange ? exchange->response() : nullptr) {
        const std::string* type = response->headers.get("content-type");
        // Any text type marks a page in place of an answer, even with status 200. The value is
        // lowered first, so "Text/HTML" counts too.
        if (type && Runtime::toLower(*type).find("text") != type->npos) {
            std::string page = response->text();
            const HttpErrorEnum code = checkMsg(page);
            // A page without a known phrase gives RECONNECT_ACTION, so a text page never passes as
            // success. The whole page becomes the error text.
            return {code == HttpErrorEnum::INDEFINITE ? HttpErrorEnum::RECONNECT_ACTION : code, std::move(page)};
        }
        if (response->success()) return {};
        // 404 gives NOT_FOUND_404 with "404 Not Found"; 503 is not in the table and gives
        // HTTP_STATUS_CODE with "503 Bad HTTP status code".
        const auto* known = std::ranges::find(STATUSES, response->status, &Status::status);
        if (known != std::end(STATUSES)) return {known->code, known->text};
        return {HttpErrorEnum::HTTP_STATUS_CODE, std::to_string(response->status) + " Bad HTTP status code"};
    }
    // A client that was never sent counts as running and so ends at the last return.
    const Http::State state = exchange ? exchange->state() : Http::State::Running;
    if (state == Http::State::Failed) {
        const std::string reason = exchange->error();
        return {HttpErrorEnum::REQUEST_ERROR, reason.empty() ? "Unknown Request Error" : "Request Error: " + reason};
    }
    if (state == Http::State::Aborted) {
        Runtime::Console::warning("Request Aborted");
        return {HttpErrorEnum::REQUEST_ABORTED, ""};
    }
    if (state == Http::State::ConnectTimedOut) return {HttpErrorEnum::CONNECT_TIMEOUT, "Connection Timed Out"};
    if (state == Http::State::TimedOut) return {HttpErrorEnum::REQUEST_TIMEOUT, "Request Timed Out"};
    return {HttpErrorEnum::REQUEST_ERROR, "Invalid Request State 'Running'"};
}

Http::Request KorvHttpClientFactory::CreateRequest(const std::string& serverUrl, int connectTimeout, int timeout) {
    using S = Settings::GameSettings;
    return {.address = serverUrl,
            .connectMillis = S::timeOut(connectTimeout, S::USUAL_CONNECT_TIMEOUT),
            .totalMillis = S::timeOut(timeout, S::USUAL_TIMEOUT)};
}

std::unique_ptr<KorvHttpClient> KorvHttpClientFactory::CreateHttpClient(const std::string& serverUrl,
                                                                        int connectTimeout, int timeout) {
    return std::make_unique<KorvPackageHttpClient>(CreateRequest(serverUrl, connectTimeout, timeout));
}

std::unique_ptr<KorvHttpClient> KorvHttpClientFactory::CreateHttpClient(const std::string& serverUrl,
                                                                        int connectTimeout, int timeout,
                                                                        Runtime::Bytes requestData,
                                                                        const KorvHttpClient::Headers& headers) {
    Http::Request request = CreateRequest(serverUrl, connectTimeout, timeout);
    // The body is moved here and again into the client, so that a large one isn't copied on its
    // way.
    request.body = std::move(requestData);
    request.headers = {headers.begin(), headers.end()};
    return std::make_unique<KorvPackageHttpClient>(std::move(request));
}

}  // namespace Korvath::Network
