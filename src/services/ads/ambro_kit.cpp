/*
 * Simulates on the desktop the kit for ad boards. Each surface starts a coroutine in its
 * constructor that runs an auction on AdNetworkOnDesk, waits as long as an ad would last, and
 * reports through the signals of AmbroSurface and, for a paid ad, through the hook. The hook and
 * the pause flag live in the kit and are read by the surfaces through a reference, so the kit must
 * outlive the surfaces it made.
 */
#include "services/ads/ambro_kit.h"

#include "base/text/text.h"
#include "engine/device/journal.h"
#include "services/ads/ad_network_on_desk.h"

namespace {

class AmbroKitOnDesk : public AmbroKit {
public:
    void Initialize(const Settings&) override { The<Journal>().Write("boards: started"); }
    void Uninitialize() override { Hook = {}; }
    void SetGdprConsent(bool consent, std::string_view) override {
        The<Journal>().Write("boards: consent {}", consent);
    }
    void SetPaused(bool isPaused) override { IsPaused = isPaused; }
    void RegisterUriHook(std::string_view, std::function<void(const Arguments&)> hook) override {
        Hook = std::move(hook);
    }
    std::unique_ptr<AmbroSurface> CreateSurface(bool isHorizontal) override;

    std::function<void(const Arguments&)> Hook;
    bool IsPaused = false;
};

class SurfaceOnDesk : public AmbroSurface {
public:
    SurfaceOnDesk(AmbroKitOnDesk& kit, bool isHorizontal) : kit(kit), isHorizontal(isHorizontal) {
        // Runs in the body, when all members including life already exist, since Play uses them at
        // once.
        Play(life).Forget();
    }

    std::string Picture() const override { return isHorizontal ? "ad-board-wide" : "ad-board-tall"; }
    Vec2 Scale() const override { return isHorizontal ? Vec2{1.8f, 1} : Vec2{1, 1.5f}; }
    bool IsClickable() const override { return isPlaying; }
    void Interact() override { The<Journal>().Write("ads: clicked board single"); }

private:
    Task<> Play(Scope& scope) {
        constexpr double AdSeconds = 15, RetrySeconds = 10;
        while (true) {
            const std::optional<double> ecpm = co_await AdNetworkOnDesk::RunAuction(scope, "board", "single");
            const SimulatedAnswer::Kind answer = The<AdNetworkOnDesk>().AnswerFor("board", "single").Type;
            // A silent network ends the loop for good: this surface raises no further signal, not
            // even ChannelEmpty.
            if (answer == SimulatedAnswer::Kind::Silent) co_return;
            co_await Until([this] { return !kit.IsPaused; });

            // No price and a failure to show are treated alike: ChannelEmpty, then a wait before
            // the next auction. Past this branch ecpm has a value, which Pay(*ecpm) relies on.
            isPlaying = ecpm && answer != SimulatedAnswer::Kind::FailsToShow;
            if (!isPlaying) {
                ChannelEmpty.Raise();
                co_await WaitUnpaused(scope, RetrySeconds);
                continue;
            }
            The<Journal>().Write("ads: show board single");
            PlaybackStarted.Raise();
            Pay(*ecpm);
            co_await WaitUnpaused(scope, AdSeconds);
            The<Journal>().Write("ads: closed board single");
            PlaybackComplete.Raise();
        }
    }

    Task<> WaitUnpaused(Scope&, double seconds) {
        while (seconds > 0) {
            co_await NextFrame();
            // Only unpaused frames count, so a 15 second ad that is paused for 5 seconds completes
            // after 20.
            if (!kit.IsPaused) seconds -= The<Clock>().Delta();
        }
    }

    void Pay(double ecpm) {
        The<Journal>().Write("ads: paid board single");
        // Calling an empty std::function would throw, and the hook is empty before RegisterUriHook
        // and after Uninitialize.
        if (!kit.Hook) return;
        kit.Hook({{"ecpm", ToText(ecpm)},
                  {"price", ToText(ecpm / 1000)},
                  {"cur", "USD"},
                  {"country", "US"},
                  {"adv_domain", "example.com"},
                  {"campaign_id", "test"},
                  {"channel", isHorizontal ? "horizontal" : "vertical"}});
    }

    AmbroKitOnDesk& kit;
    const bool isHorizontal;
    bool isPlaying = false;
    Scope life{"simulated board"};
};

std::unique_ptr<AmbroSurface> AmbroKitOnDesk::CreateSurface(bool isHorizontal) {
    The<Journal>().Write("boards: {} surface", isHorizontal ? "horizontal" : "vertical");
    return std::make_unique<SurfaceOnDesk>(*this, isHorizontal);
}

}  // namespace

std::unique_ptr<AmbroKit> MakeAmbroKitOnDesk() { return std::make_unique<AmbroKitOnDesk>(); }
