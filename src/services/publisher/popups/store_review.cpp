/*
 * Runs a review request in two steps, asking the kit for a review flow and then launching it, and
 * turns the outcome into one bool. RequestReview lets one run in at a time through
 * isRequestRunning, RunFlow makes the kit calls and logs how they went, and Run clears the flag
 * and passes the bool on. The functions in Orrivant wrap this in events, one for the request and
 * one for its outcome.
 */
#include "services/publisher/popups/store_review.h"

#include "engine/device/device.h"
#include "services/publisher/monitoring.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_log.h"

namespace {

void Log(const std::string& text) { OrrivantLog::Log("RATE-US", text); }

std::string GetTaskError(const ReviewKit::Result& result) { return result.Error.empty() ? "unknown" : result.Error; }

class ReviewKitOnDesk final : public ReviewKit {
public:
    Task<Result> RequestReviewFlow(Scope& scope) override {
        const bool isGiven = co_await The<Device>().Ask(scope, Party::Store, "a review");
        co_return Result{isGiven, isGiven ? "" : "the store declined"};
    }
    Task<Result> LaunchReviewFlow(Scope&) override {
        The<Journal>().Write("review: the prompt is shown");
        co_return Result{.IsSuccessful = true};
    }
};

}  // namespace

std::unique_ptr<ReviewKit> MakeReviewKitOnDesk() { return std::make_unique<ReviewKitOnDesk>(); }

void OrrivantStoreReview::RequestReview(std::function<void(bool)> onResult) {
    // The exchange sets the flag and returns its old value, so a call goes on only if no other run
    // had set it.
    if (!std::exchange(isRequestRunning, true)) return Run(life, std::move(onResult)).Forget();
    Log("Review request ignored, another request is already running");
    if (onResult) onResult(false);
}

Task<> OrrivantStoreReview::Run(Scope& scope, std::function<void(bool)> onResult) {
    const bool hasRun = co_await RunFlow(scope);
    // Cleared before the callback, so that a callback which asks for another review is not
    // refused.
    isRequestRunning = false;
    if (onResult) onResult(hasRun);
}

Task<bool> OrrivantStoreReview::RunFlow(Scope& scope) {
    // Names the step under way for the catch block below, and changes before the launch.
    const char* failure = "Store review request failed: ";
    try {
        const ReviewKit::Result request = co_await kit->RequestReviewFlow(scope);
        if (!request.IsSuccessful) {
            Log("Store review info request failed: " + GetTaskError(request));
            co_return false;
        }
        failure = "Store review flow failed: ";
        const ReviewKit::Result launch = co_await kit->LaunchReviewFlow(scope);
        Log(launch.IsSuccessful ? "Store review flow completed"
                                : "Store review flow launch failed: " + GetTaskError(launch));
        co_return launch.IsSuccessful;
    } catch (const std::exception& error) {
        // An exception ends here as a plain false. If it escaped, Run would not reach the line
        // that clears the flag, and later requests would be refused.
        Log(failure + std::string(error.what()));
    }
    co_return false;
}

void Orrivant::RequestRateUs(int level, const std::string& source) {
    const auto report = [level, source](std::string_view type) { Event(type, level, Params().Set("source", source)); };
    report("RateUs_ShowCalled");
    The<OrrivantStoreReview>().RequestReview(
        [report](bool wasShown) { report(wasShown ? "RateUs_Shown" : "RateUs_NotShown"); });
}

void Orrivant::ShowRateUsPopup() { RequestRateUs(The<MonitoringUtils>().GetCurrentLevel().Level, "on_demand"); }
