/*
 * Runs the social popup, whose buttons open the publisher's pages on social networks and can earn
 * a coin reward once per network. ShowSocialPopup filters the remote button list, picks the
 * headline by the rewards and fills the popup; a tap comes back through Follow to
 * SocialButtonClick, which opens the link and remembers the network in lastOpenedPlatform. The
 * reward is granted when the game regains focus, not at the tap. The Store keeps which networks
 * have been rewarded, so the mark outlasts the run.
 */
#include "services/publisher/popups/social_integration.h"

#include <algorithm>

#include "app/startup/registry.h"
#include "engine/device/device.h"
#include "engine/store/store.h"
#include "services/publisher/orrivant.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/popups/base_popup.h"
#include "services/publisher/popups/hyperlink_utils.h"
#include "services/publisher/popups/popup_manager.h"
#include "services/publisher/popups/remote_record.h"
#include "ui/texts/localization.h"

namespace {

constexpr const char* Tag = "OrrivantSocialIntegration";
constexpr std::string_view SocialTemplate = "OrrivantUI SocialPopup";

// ConfigName must be in lower case, because ParsePlatform lowers the name it is given and then
// compares exactly. Name is also part of the stored reward key, so changing it would make the game
// forget rewards already received.
constexpr SocialMediaType Platforms[] = {
    {.ConfigName = "instagram", .Name = "Instagram", .Logo = "publisher-photos"},
    {.ConfigName = "facebook", .Name = "Facebook", .Logo = "publisher-friends"},
    {.ConfigName = "tiktok", .Name = "TikTok", .Logo = "publisher-videos"},
    {.ConfigName = "reddit", .Name = "Reddit", .Logo = "publisher-forum"},
};

std::string RewardKey(const SocialMediaType& platform) { return fmt::format("social_reward_{}", platform.Name); }

struct SocialButtonItem {
    // Points into Platforms, which lives as long as the program, so items can be copied freely. It
    // is left out of Fields, as the template does not show it.
    const SocialMediaType* Platform = nullptr;
    std::string Title, Logo, CoinText, Primary;
    bool HasCoins = false;
};
template <class F>
void Fields(F& f, SocialButtonItem& r) {
    f("Title", r.Title);
    f("Logo", r.Logo);
    f("CoinText", r.CoinText);
    f("Primary", r.Primary);
    f("HasCoins", r.HasCoins);
}

class SocialPopup : public BasePopup {
public:
    void Describe(Names& names) override {
        BasePopup::Describe(names);
        names("Content", Content)("HasButtons", HasButtons)("Follow", &SocialPopup::Follow);
        names("topContainer", Top)("bottomContainer", Bottom);
    }

    void Initialize(const std::string& content, std::span<const SocialButtonData> buttons) {
        Log("Initializing");
        // The style must be applied before the loop below, which copies Primary into each item; a
        // later change would not reach them.
        ApplyHtmlColor(Primary, ApplyStyle(PopupType::Social).ButtonPrimary);
        Content = HyperlinkUtils::CleanText(content);
        Log("Content set: " + content);
        HasButtons = !buttons.empty();
        if (buttons.empty()) return OrrivantLog::LogError("SocialPopup", "No active social buttons found in config");

        for (const SocialButtonData& button : buttons) {
            // The dereference relies on the caller passing the list from GetActiveButtons, which
            // has dropped the names that ParsePlatform does not know.
            const SocialMediaType& platform = *OrrivantSocialIntegration::ParsePlatform(button.Name);
            // A reward of 50 gives the text "+50", and HasCoins is set only while that reward has
            // not been received. A reward of 0 or less gives an empty text and no coins.
            items.push_back(
                {.Platform = &platform,
                 .Title = std::string(platform.Name),
                 .Logo = std::string(platform.Logo),
                 .CoinText = button.Reward > 0 ? fmt::format("+{}", button.Reward) : "",
                 .Primary = Primary,
                 .HasCoins = button.Reward > 0 && !OrrivantSocialIntegration::HasReceivedSocialReward(platform)});
            Log(fmt::format("Button created for platform: {} with reward: {}", platform.Name, button.Reward));
        }
        ShowItems();
    }

    // Serves the player's close button. The manager's CloseCurrentPopup calls View::Close
    // directly, so a popup that is replaced does not log a click.
    void Close() override {
        Log("Close button clicked");
        Log("Closing");
        BasePopup::Close();
    }

private:
    static constexpr int TopCount = 2;

    static void Log(const std::string& text) { OrrivantLog::Log("SocialPopup", text); }

    void ShowItems() {
        // The first two items go to the top list and the rest to the bottom one. With a single
        // item the minimum is 1, which keeps the split from passing the end; the bottom list is
        // then empty.
        const auto split = items.begin() + std::min<std::ptrdiff_t>(TopCount, std::ssize(items));
        Top.Show({items.begin(), split});
        Bottom.Show({split, items.end()});
    }

    void Follow(const Act& act) {
        // Row counts within its own list, so items of the bottom list are shifted by TopCount: its
        // row 1 is item 3. This must match the split in ShowItems.
        const int index = act.Row + (act.Widget.Parent() == Find("topContainer") ? 0 : TopCount);
        SocialButtonItem& item = items.at(static_cast<std::size_t>(index));
        The<OrrivantSocialIntegration>().SocialButtonClick(*item.Platform);
        item.HasCoins = false;
        ShowItems();
    }

    std::vector<SocialButtonItem> items;
    List<SocialButtonItem> Top, Bottom;
    Value<std::string> Content;
    Value<bool> HasButtons;
};

}  // namespace

OrrivantSocialIntegration::OrrivantSocialIntegration()
    : focusGained(The<OrrivantCore>().OnApplicationFocusTrue.Connect([this] { GrantRewardOnReturn(); })) {}

const SocialButtonList& OrrivantSocialIntegration::GetConfig() {
    // A value that is missing or malformed is kept as an empty list, so it is read and logged once
    // and not on every call.
    if (!config) {
        config = ReadRemoteRecord<SocialButtonList>(The<RemoteValues>(), "tembla_social_popup_config", Tag,
                                                    "social media config")
                     .value_or(SocialButtonList{});
    }
    return *config;
}

const SocialMediaType* OrrivantSocialIntegration::ParsePlatform(std::string_view name) {
    const auto* found = std::ranges::find(Platforms, LowerCase(name), &SocialMediaType::ConfigName);
    return found == std::end(Platforms) ? nullptr : found;
}

std::vector<SocialButtonData> OrrivantSocialIntegration::GetActiveButtons() {
    // Works on a copy, because the cached list must keep its inactive entries: FindActive relies
    // on them to stop at the first match.
    std::vector<SocialButtonData> buttons = GetConfig().Buttons;
    std::erase_if(buttons, [](const SocialButtonData& button) {
        return !button.Active || !ParsePlatform(button.Name) || button.Url.empty();
    });
    return buttons;
}

// Only the first entry with the network's name counts.
const SocialButtonData* OrrivantSocialIntegration::FindActive(const SocialMediaType& platform) {
    for (const SocialButtonData& button : GetConfig().Buttons) {
        // If "TikTok" is listed first as inactive and again as active, the result is null.
        if (EqualAnyCase(button.Name, platform.ConfigName)) return button.Active ? &button : nullptr;
    }
    return nullptr;
}

int OrrivantSocialIntegration::GetReward(const SocialMediaType& platform) {
    const SocialButtonData* button = FindActive(platform);
    return button ? std::max(button->Reward, 0) : 0;
}

std::string OrrivantSocialIntegration::GetUrl(const SocialMediaType& platform) {
    const SocialButtonData* button = FindActive(platform);
    return button ? button->Url : "";
}

RewardInfo OrrivantSocialIntegration::GetRewardInfo(std::span<const SocialButtonData> buttons) {
    RewardInfo info;
    for (const SocialButtonData& button : buttons) {
        info.MaxReward = std::max(info.MaxReward, button.Reward);
        // Negative rewards count as 0 here, so -5 and 0 are the same. Calling front is valid
        // because the loop body runs only if there is a button.
        info.AllSame = info.AllSame && std::max(button.Reward, 0) == std::max(buttons.front().Reward, 0);
    }
    return info;
}

void OrrivantSocialIntegration::ShowSocialPopup() {
    auto* const popup = The<OrrivantPopupManager>().ShowPopup<SocialPopup>(SocialTemplate);
    if (!popup) return;
    const std::vector<SocialButtonData> buttons = GetActiveButtons();
    const RewardInfo reward = GetRewardInfo(buttons);
    // Rewards of 50 and 50 choose the text for equal coins, 50 and 100 the "up to" text with 100,
    // and no rewards the plain text. The number is passed in each case.
    const char* const key = reward.MaxReward == 0 ? "Publisher.Social.Text"
                            : reward.AllSame      ? "Publisher.Social.Coins"
                                                  : "Publisher.Social.UpToCoins";
    popup->Initialize(FormatText(Localized(key), {std::int64_t{reward.MaxReward}}), buttons);
    // With no buttons the popup stays open with its text alone, but no event is sent.
    if (buttons.empty()) return;

    std::string names;
    for (const SocialButtonData& button : buttons) names += (names.empty() ? "" : ",") + button.Name;
    Orrivant::Event("tembla_socials_show_popup", -1, Params().Set("socialButtons", names));
}

void OrrivantSocialIntegration::SocialButtonClick(const SocialMediaType& platform) {
    const std::string url = GetUrl(platform);
    if (url.empty()) return;
    Orrivant::Event("tembla_socials_button_click", -1, Params().Set("socialApp", platform.Name));
    OrrivantLog::Log(Tag, fmt::format("Opening social media URL for {}: {}", platform.Name, url));
    // Remembered only if the link was opened, so that a failed attempt followed by an ordinary
    // return to the game grants nothing.
    if (The<Device>().OpenLink(url)) lastOpenedPlatform = &platform;
}

bool OrrivantSocialIntegration::HasReceivedSocialReward(const SocialMediaType& platform) {
    return The<Store>().GetInt(RewardKey(platform)) == 1;
}

void OrrivantSocialIntegration::MarkSocialRewardReceived(const SocialMediaType& platform) {
    The<Store>().SetInt(RewardKey(platform), 1);
    The<Store>().Save();
}

void OrrivantSocialIntegration::GrantRewardOnReturn() {
    if (!lastOpenedPlatform) return;
    // Cleared while it is read, so one opened link is considered at one return only; later gains
    // of focus end at the check above.
    const SocialMediaType& platform = *std::exchange(lastOpenedPlatform, nullptr);
    if (HasReceivedSocialReward(platform)) {
        return OrrivantLog::Log(Tag, fmt::format("Reward already received for {}", platform.Name));
    }
    // The mark is saved before the handlers are told. If the game ends in between, the next run
    // finds the reward already received and does not grant it twice.
    MarkSocialRewardReceived(platform);
    OnSocialPopupRewardGrant.Raise(platform);
    const int reward = GetReward(platform);
    OrrivantLog::Log(Tag, fmt::format("Reward granted for {}: {} coins", platform.Name, reward));
    Orrivant::Event("tembla_socials_reward_grant", -1, Params().Set("platform", platform.Name).Set("reward", reward));
}

// Binds the class to the template that ShowSocialPopup opens. The manager casts the opened view to
// SocialPopup and refuses it if the class is another.
void RegisterSocialPopup(Registry& registry) { registry.AddView<SocialPopup>(SocialTemplate); }
