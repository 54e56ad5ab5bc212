// Asks the store to show its rating prompt inside the game.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/tasks/task.h"

// The store's review kit.
class ReviewKit {
public:
    struct Result {
        bool IsSuccessful = false;
        std::string Error;  // may be empty also after a failure
    };

    virtual ~ReviewKit() = default;
    virtual Task<Result> RequestReviewFlow(Scope& scope) = 0;
    virtual Task<Result> LaunchReviewFlow(Scope& scope) = 0;  // after a successful request
};

// The desktop's stand-in, which writes to the journal. A script makes it refuse with `answer store no`.
std::unique_ptr<ReviewKit> MakeReviewKitOnDesk();

class OrrivantStoreReview {
public:
    explicit OrrivantStoreReview(std::unique_ptr<ReviewKit> kit = MakeReviewKitOnDesk()) : kit(std::move(kit)) {}

    // Calls `onResult` once, with whether the prompt ran to its end; the store does not tell if the player rated. While
    // another request runs, the answer is false, at once.
    void RequestReview(std::function<void(bool)> onResult = {});

private:
    Task<> Run(Scope& scope, std::function<void(bool)> onResult);
    Task<bool> RunFlow(Scope& scope);

    const std::unique_ptr<ReviewKit> kit;
    bool isRequestRunning = false;
    Scope life{"store review"};
};

namespace Orrivant {

// Asks for the prompt, and reports to the publisher whether it was shown.
void RequestRateUs(int level, const std::string& source = "level_completed");
void ShowRateUsPopup();

}  // namespace Orrivant
