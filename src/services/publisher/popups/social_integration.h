// Invites the player to follow the game on social networks. The first return to the game after opening a network's page
// earns its reward, once per network and device.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/tasks/signal.h"

class Registry;

// A row of the table of networks, in the source file.
struct SocialMediaType {
    std::string_view ConfigName;  // in the remote configuration
    std::string_view Name;        // in events and saved keys, and on its button
    std::string_view Logo;
};

struct SocialButtonData {
    std::string Name, Url;
    bool Active = false;
    int Reward = 0;  // coins
};
template <class F>
void Fields(F& f, SocialButtonData& r) {
    f("name", r.Name);
    f("url", r.Url);
    f("active", r.Active);
    f("reward", r.Reward);
}

struct SocialButtonList {
    std::vector<SocialButtonData> Buttons;
};
template <class F>
void Fields(F& f, SocialButtonList& r) {
    f("buttons", r.Buttons);
}

struct RewardInfo {
    int MaxReward = 0;
    bool AllSame = true;
};

class OrrivantSocialIntegration {
public:
    OrrivantSocialIntegration();

    void ShowSocialPopup();
    void SocialButtonClick(const SocialMediaType& platform);

    // The game credits the coins, which are GetReward(platform).
    Signal<const SocialMediaType&> OnSocialPopupRewardGrant;

    std::vector<SocialButtonData> GetActiveButtons();
    bool IsSocialEnabled(const SocialMediaType& platform) { return !GetUrl(platform).empty(); }
    int GetReward(const SocialMediaType& platform);
    std::string GetUrl(const SocialMediaType& platform);

    static const SocialMediaType* ParsePlatform(std::string_view name);  // null for an unknown name
    static RewardInfo GetRewardInfo(std::span<const SocialButtonData> buttons);
    static bool HasReceivedSocialReward(const SocialMediaType& platform);
    static void MarkSocialRewardReceived(const SocialMediaType& platform);

private:
    const SocialButtonList& GetConfig();
    const SocialButtonData* FindActive(const SocialMediaType& platform);
    void GrantRewardOnReturn();

    std::optional<SocialButtonList> config;
    const SocialMediaType* lastOpenedPlatform = nullptr;
    Connection focusGained;
};

void RegisterSocialPopup(Registry& registry);
