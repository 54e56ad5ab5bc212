// A simulated ad network for the desktop. As with a real one, loads take time and have a price, a floor above the price
// gets no fill, and every ad that is shown pays. It answers by the game's clock, so a script gives the same run each
// time.
#pragma once

#include <map>
#include <memory>
#include <optional>

#include "engine/canvas/canvas.h"
#include "services/ads/manager/mediation_kit.h"

class Registry;

// What the network does with the requests of a format; a script sets it with `ad-network`.
struct SimulatedAnswer {
    enum class Kind : std::uint8_t { Fill, NoFill, FailsToShow, Silent };

    Kind Type = Kind::Fill;
    double Ecpm = 10;
};

class AdNetworkOnDesk : public MediationKit {
public:
    AdNetworkOnDesk();  // also provides MediationKit, HeaderBidder, AmbroKit and the parent publisher's adapter
    ~AdNetworkOnDesk() override;

    // Formats and units go by their names in scripts. An empty unit stands for all.
    void SetAnswer(const std::string& format, const std::string& unit, SimulatedAnswer answer);
    SimulatedAnswer AnswerFor(std::string_view format, std::string_view unit) const;
    // Writes the journal's lines, takes the time of a load and returns its price; nothing for no fill.
    static Task<std::optional<double>> RunAuction(Scope& scope, std::string format, std::string unit, double floor = 0);

    std::string_view Showing() const { return showing; }  // the format of the ad on the screen, or empty
    bool IsBannerVisible() const { return bannerView != nullptr; }

    void SetSdkKey(std::string_view) override {}
    void SetVerboseLogging(bool) override {}
    void SetUserId(std::string_view id) override;
    void SetSegmentCollection(const std::vector<MediationSegment>& segments) override;
    void SetDoNotSell(bool doNotSell) override;
    void SetHasUserConsent(bool hasConsent) override;
    void SetExtraParameter(std::string_view key, std::string_view value) override;
    void InitializeSdk() override;
    void ShowMediationDebugger() override;
    void TrackEvent(std::string_view name, const Params& parameters) override;
    void SetExtraParameter(AdFormat, const std::string& unit, std::string_view key, std::string_view value) override;
    void SetLocalExtraParameter(AdFormat, const std::string&, std::string_view, std::string_view) override {}

    void Load(AdFormat format, const std::string& unit) override;
    bool IsReady(AdFormat format, const std::string& unit) const override;
    void Show(AdFormat format, const std::string& unit) override;

    void CreateBanner(const std::string& unit) override;
    void SetBannerPlacement(const std::string&, std::string_view placement) override { bannerPlacement = placement; }
    void SetBannerBackgroundColor(const std::string&, Color color) override;
    void ShowBanner(const std::string& unit) override;
    void HideBanner(const std::string& unit) override;
    void DestroyBanner(const std::string& unit) override;
    float GetAdaptiveBannerHeight(float) const override { return 50; }

private:
    struct Unit {
        double Floor = 0;
        std::optional<AdInfo> Loaded;
        bool IsLoading = false;
    };
    struct Companions;

    Task<> Initialize(Scope& scope);
    Task<> LoadUnit(Scope& scope, AdFormat format, std::string id);
    Task<> ShowUnit(Scope& scope, AdFormat format, std::string id, std::optional<AdInfo> ad);
    Task<> PayForBanner(Scope& scope, AdInfo ad);
    void Tell(std::string_view what, AdFormat format, const AdInfo& ad, Signal<const AdInfo&> AdCallbacks::* callback);

    const Provide<MediationKit> kitHere{*this};
    const std::unique_ptr<Companions> companions;
    std::map<std::pair<std::string, std::string>, SimulatedAnswer> answers;  // by format and unit
    std::map<std::pair<AdFormat, std::string>, Unit> units;
    bool isInitialized = false;
    int creatives = 0;
    std::string_view showing;

    Canvas adCanvas, bannerCanvas;
    View* bannerView = nullptr;
    std::string bannerPlacement;
    Color bannerColor{1, 1, 1, 1};
    Scope bannerLife{"simulated banner"};
    Scope life{"simulated ad network"};
};

void RegisterAdNetworkOnDesk(Registry& registry);
