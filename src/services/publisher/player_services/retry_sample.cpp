/*
 * Builds a debug page that shows how repeated web requests behave. Each row of the table becomes
 * an option, and tapping it starts Send in the core's scope. Send picks the address and lets
 * RetryOnException call Get until it succeeds or the tries run out.
 */
#include "services/publisher/player_services/retry_sample.h"

#include "app/debug/debug_page.h"
#include "base/core/log.h"
#include "base/tasks/retry.h"
#include "engine/network/network.h"
#include "services/publisher/orrivant_core.h"

static const Logger logger{"RetrySample"};

namespace {

struct SampleRequest {
    const char* Name;
    const char* Path;     // on the development server; null for a host that does not exist
    const char* Purpose;  // for the log
    double (*SecondsBefore)(int tries);
};
// The delay grows with the tries in most rows: at 3 tries, 2.0 * 3 gives 6 seconds. The last row
// waits 3 seconds whatever the count.
constexpr SampleRequest Requests[] = {
    {"Succeeds", "/samples/ok", "that will succeed", [](int tries) { return 2.0 * tries; }},
    {"Fails", "/samples/fails", "that will fail", [](int tries) { return 2.0 * tries; }},
    {"Is late", "/samples/late", "that will be late", [](int tries) { return 2.0 * tries; }},
    {"Finds no host", nullptr, "to URI that doesn't exist", [](int tries) { return 0.1 * tries; }},
    {"Finds no host, waits 3 s", nullptr, "to URI that doesn't exist", [](int) { return 3.0; }},
};

Task<std::string> Get(Scope& scope, std::string url) {
    const WebAnswer answer = co_await The<Network>().Ask(scope, {.Url = std::move(url)});
    // A failed answer has to become an exception, since that is what makes RetryOnException try
    // again.
    if (!answer.Succeeded()) Fail("{}", answer.Error);
    co_return answer.Text;
}

Task<> Send(Scope& scope, const SampleRequest* request) {
    // Five retries after the first try make six tries in all.
    constexpr int Retries = 5;
    logger.Info("Sending request {}", request->Purpose);
    // The domain .invalid is reserved, so this name never resolves.
    const std::string url =
        request->Path ? The<OrrivantCore>().Settings().ApiHost + request->Path : "https://host.invalid";
    const auto get = [&scope, url] { return Get(scope, url); };
    logger.Info("{}", co_await RetryOnException<std::string>(scope, get, Retries, request->SecondsBefore));
}

}  // namespace

DebugPage RetrySample() {
    DebugPage page{"Web requests"};
    for (const SampleRequest& request : Requests) {
        // Offline, the rows that need the development server are left out.
        if (request.Path && !The<OrrivantCore>().IsOnline()) continue;
        // The pointer leads into the static table, so it stays valid after the loop and while Send
        // is suspended.
        const auto send = [sent = &request] { Send(The<OrrivantCore>().Life, sent).Forget(); };
        page.Options.push_back({.Name = request.Name, .Run = send});
    }
    return page;
}
