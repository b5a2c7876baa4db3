#pragma once

#include <memory>
#include <string>

#include "protocol/Enums.h"
#include "runtime/system/Http.h"

namespace Korvath::Network {

// One exchange with a server. What becomes of it, from a lost connection to an error page, ends in one code.
class KorvHttpClient {
public:
    using Headers = Runtime::OrderedMap<std::string, std::string>;
    using HttpErrorEnum = Common::HttpErrorEnum;

    static constexpr const char* badRequestText = "400 Bad Request";
    static constexpr const char* unauthorizedText = "401 Unauthorized";
    static constexpr const char* notFoundText = "404 Not Found";
    static constexpr const char* badGatewayText = "502 Bad Gateway";

    virtual ~KorvHttpClient() = default;

    // Begins; the stepper is over when the exchange has ended in any way.
    virtual std::shared_ptr<Runtime::Stepper> Send() = 0;
    virtual const std::string& Url() const = 0;
    // These two only when there is a response.
    virtual Headers ResponseHeaders() const = 0;
    virtual const Runtime::Bytes& ResponseData() const = 0;
    virtual int ResponseStatusCode() const = 0;  // -1 without a response
    virtual void Dispose() = 0;

    HttpErrorEnum ErrorCode();
    const std::string& ErrorText();
    bool IsSuccess() { return ErrorCode() == HttpErrorEnum::OK; }

    // What a text that stands in place of an answer means; INDEFINITE when it tells nothing.
    static HttpErrorEnum checkMsg(std::string_view msg);

protected:
    struct Verdict {
        HttpErrorEnum code = HttpErrorEnum::OK;
        std::string text;
    };
    virtual Verdict validateResponse() const = 0;

private:
    const Verdict& validated();

    std::optional<Verdict> verdict;
};

class KorvPackageHttpClient : public KorvHttpClient {
public:
    explicit KorvPackageHttpClient(Runtime::Http::Request request) : request(std::move(request)) {}

    std::shared_ptr<Runtime::Stepper> Send() override;
    const std::string& Url() const override { return request.address; }
    Headers ResponseHeaders() const override;
    const Runtime::Bytes& ResponseData() const override;
    int ResponseStatusCode() const override;
    void Dispose() override;

protected:
    Verdict validateResponse() const override;

private:
    const Runtime::Http::Response& Response() const;

    Runtime::Http::Request request;
    std::shared_ptr<Runtime::Http::Exchange> exchange;
};

namespace KorvHttpClientFactory {

// A GET with the settings' usual times where these are 0. All are milliseconds.
Runtime::Http::Request CreateRequest(const std::string& serverUrl, int connectTimeout, int timeout);
std::unique_ptr<KorvHttpClient> CreateHttpClient(const std::string& serverUrl, int connectTimeout, int timeout);
// A PUT.
std::unique_ptr<KorvHttpClient> CreateHttpClient(const std::string& serverUrl, int connectTimeout, int timeout,
                                                 Runtime::Bytes requestData, const KorvHttpClient::Headers& headers);

}  // namespace KorvHttpClientFactory
}  // namespace Korvath::Network
