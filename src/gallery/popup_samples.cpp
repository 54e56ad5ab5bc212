/*
 * Lets popups be opened with invented data and without the game logic that normally feeds them.
 * One table says which values, numbers, operations, rewards and inner cards a template needs, and
 * a single view class publishes them under those names. The interface makes views by class name,
 * so each table entry gets a class of its own, registered under the name of its template.
 * AddPopupSamples has to run before a name from PopupSampleNames is opened.
 */
#include "gallery/popup_samples.h"

#include <algorithm>
#include <array>

#include "base/records/fields.h"
#include "base/text/text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "game/economy/widgets/chest_view.h"
#include "game/level/announcements/announcement_popups.h"
#include "game/level/flow/map_modes_popup.h"
#include "game/liveops/collections/collections_views.h"
#include "game/liveops/daily_bonus/daily_bonus_popup.h"
#include "game/model/products/consumable_data.h"

namespace {

// An empty value is false, and any other is true.
struct Sample {
    // Serves as the name of both the template and its class. SampleView also compares it with
    // fixed strings to add special lists, so a renamed template must be renamed there as well.
    // Entries that do not name their fields depend on the order of these members.
    std::string_view Template;
    // Name and text, copied into the view when it is made. A view has room for 24; the longest
    // list here, BannerValues, has 16.
    std::vector<std::pair<std::string_view, std::string_view>> Values = {};
    std::vector<std::string_view> Rewards = {};  // pictures for its reward cells or its chest
    // Names that the template's buttons call. They are bound to a function that does nothing,
    // except that "Purchase" also marks the entry as a store card.
    std::vector<std::string_view> Operations = {};
    bool IsPart = false;  // it appears only inside popups
    // For names that must be bound as numbers and not as text. A view has room for two.
    std::vector<std::pair<std::string_view, float>> Numbers = {};
    std::vector<std::pair<std::string_view, std::string_view>> Cards = {};  // a container, and a template made in it
    std::string_view Price = {};  // for its BuyButton, which otherwise offers a video
};

// The four result popups share this data, so success and failure differ only by their templates.
Sample ResultSample(std::string_view name) {
    // The fields are given by position: the empty braces after the values stand for no rewards, so
    // that the last list lands in Operations.
    return {name,
            {{"Title", "@Trovara.Maps.hard-1.Name"},
             {"TitleColor", "white"},
             {"Picture", "card-small-fair"},
             {"Icon", "mode-hard"},
             {"Fill", "marigold"},
             {"Coins", "30"},
             {"HasCoins", "yes"},
             {"HasPurse", "yes"},
             {"HasMultiplier", ""},
             {"ContinueText", "@MapResult.Claim"},
             {"CanContinue", "yes"},
             {"IsLeaving", ""}},
            {},
            {"Continue", "MissOut"}};
}

// The inset chooses between two kinds of offer. Without one, the popup shows a remaining time, a
// discount and an old price; with one, as for "card-harbour", these three are empty and so count
// as false. The arguments are kept as views, so they must be literals or live as long as the
// table.
Sample OfferSample(std::string_view name, std::string_view title, std::string_view header, std::string_view text,
                   std::string_view inset = {}) {
    // The old price of $3.98 is twice the price of $1.99, which agrees with the discount of 50 %.
    // The price is no bound value of this template: ShowPrice passes it on to the button inside.
    return {.Template = name,
            .Values = {{"Title", title},
                       {"HeaderImage", header},
                       {"Inset", inset},
                       {"Description", text},
                       {"RemainingTime", inset.empty() ? "23h 59m 57s" : ""},
                       {"IsOver", ""},
                       {"Discount", inset.empty() ? "-50%" : ""},
                       {"OldPrice", inset.empty() ? "$3.98" : ""},
                       {"IsOffline", ""},
                       {"Background", "cream"},
                       {"TextColor", "ink"}},
            .Rewards = {"coin", "magnifier", "compass"},
            .Price = "$1.99"};
}

// Shared by the two banner entries of the table. It has to stand above Samples, which copies it,
// because globals in one file are initialised from top to bottom.
const std::vector<std::pair<std::string_view, std::string_view>> BannerValues = {{"Name", "@Product.ExplorerChest"},
                                                                                 {"NameColor", "white"},
                                                                                 {"Description", ""},
                                                                                 {"Icon", "chest"},
                                                                                 {"RewardIcon", ""},
                                                                                 {"CustomBackground", ""},
                                                                                 {"HasFlare", ""},
                                                                                 {"Price", "$4.99"},
                                                                                 {"OriginalPrice", ""},
                                                                                 {"Discount", ""},
                                                                                 {"CanBuy", "yes"},
                                                                                 {"Sticker", "@Store.BestValue"},
                                                                                 {"IsNew", ""},
                                                                                 {"OneTimeOnly", ""},
                                                                                 {"TimeLeft", ""},
                                                                                 {"Amount", "2,000"}};

// The position of an entry is the template argument of its class, and the order here is the order
// of the gallery's list. A new entry is registered without further code; set IsPart if it makes
// sense only inside another popup. The table is built at start-up, so no initialiser of a global
// in another file may read it.
const Sample Samples[] = {
    OfferSample("StarterPackOfferPopup", "@StarterPack.Name", "sale-header-starter-pack",
                "@StarterPack.Name.Description"),
    OfferSample("Trovara ExpirableSpecialOfferPopup", "@ProOffer.Name", "sale-header-pro", "@ProOffer.Description"),
    OfferSample("TimeLimitedOfferPopup", "@BlackFriday.Name", "sale-header-black-friday", "@BlackFriday.Description"),
    OfferSample("Trovara AlmostThereSpecialOfferPopup", "@AlmostThere.Name", "sale-header-almost-there",
                "@AlmostThere.OneLeft", "card-harbour"),
    {"HelperCurrencyOffersPopup", {{"Discount", "34%\nOFF"}, {"IsBought", ""}}, {"compass", "magnifier", "hourglass"}},
    {"Trovara NoAdsPopup",
     {{"HeaderImage", "sale-header-no-ads"}, {"CloseText", "@NoAdsPopup.NotNow"}, {"HasTwoOffers", "yes"}}},
    {.Template = "NoAdsProductCardView",
     .Values = {{"Icon", "no-ads"},
                {"Name", "@Product.NoAds"},
                {"Description", "@Product.NoAds.Description"},
                {"Discount", ""},
                {"OriginalPrice", ""},
                {"RemainingTime", ""},
                {"HasRewards", ""}},
     .IsPart = true,
     .Price = "$4.99"},

    {"StorePurchaseSuccessPopup",
     {{"Name", "@Product.Compass"},
      {"NameColor", "inkDeep"},
      {"Icon", "compass"},
      {"RewardIcon", ""},
      {"CanContinue", "yes"},
      {"HasCoins", ""}},
     {"compass"}},
    {"GenericChestPopupView",
     {{"Title", "@Reward.Title"},
      {"OpenPanel", ""},
      {"ClaimPanel", "yes"},
      {"CanClaim", "yes"},
      {"DoubleClaimPanel", "yes"},
      {"HasMultiplier", ""}},
     {"coin", "darts"},
     {"OpenWithVideo", "DoubleClaim"}},
    {"BoosterCurrencyOfferPopupView",
     {{"BoosterName", "@Product.Lantern"}, {"BoosterDescription", "@Booster.Lantern.Text"}, {"Purchased", ""}},
     {"lantern"}},
    {"BoosterOutOfCurrencyPopupView",
     {{"BoosterName", "@Product.Lantern"}, {"BoosterDescription", "@Booster.Lantern.Text"}, {"Purchased", ""}},
     {"lantern"}},
    {"GetFreeBoosterPopup",
     {{"Title", "@Product.Hourglass"}, {"Description", "@Booster.Hourglass.Text"}},
     {"hourglass"}},
    {"LanternUnlockedPopup",
     {{"Icon", "lantern"},
      {"NameText", "@Product.Lantern"},
      {"DescriptionText", "@Booster.Lantern.Text"},
      {"InitialAmountText", "×1"}}},
    ResultSample("MapResultPopup SpecialMode Success"),
    ResultSample("MapResultPopup HardMode Success"),
    ResultSample("MapResultPopup SpecialMode Failure"),
    ResultSample("MapResultPopup HardMode Failure"),
    {"TimeModeTimeoutPopup", {{"CanAddTime", "yes"}, {"CanMissOut", "yes"}}, {}, {"MissOut"}},
    {.Template = "TimeoutScoreView", .Values = {{"Found", "12"}, {"Total", "30"}, {"IsClose", ""}}, .IsPart = true},
    {"TutorialPopup",
     {{"Title", "@Trovara.Modes.Pairs.Name"},
      {"Description", "@Trovara.Modes.Pairs.Text"},
      {"TitleColor", "white"},
      {"Picture", ""},
      {"Icon", "mode-pairs"},
      {"Fill", "lagoon"}},
     {},
     {"Start"}},
    {"TimeLimitedEventCompletePopup",
     {{"Name", "@Events.Weekend.Name"}, {"Time", "3:42"}, {"HasRewards", "yes"}},
     {"coin"}},
    {"CurrencyUnlockedPopupView", {{"Icon", "ticket-spring"}}},
    {"ChallengesUnlockedPopup",
     {{"Icon", "tab-challenges"}, {"CanPlay", "yes"}, {"CanWait", "yes"}},
     {},
     {"OpenChallenges"}},
    {"MapModesPopup", {{"Title", "City Park"}}, {}, {"Play"}},
    {"EliteHuntLevelSelectionPopup", {{"Title", "City Park"}}, {}, {"Play"}},
    {"SurfacingPopup",
     {{"Title", "@NightMode.Surfacing.Title"}, {"Text", "@NightMode.Surfacing.Text"}},
     {},
     {"GoThere"}},
    {"DailyMilestoneCompletedPopup", {{"CompletedCount", "12"}, {"Completed", ""}, {"HasPicture", ""}}, {"coin"}},
    {"ProgressChestPopup",
     {{"OpenPanel", ""},
      {"ClaimPanel", "yes"},
      {"CanClaim", "yes"},
      {"DoubleClaimPanel", "yes"},
      {"HasMultiplier", ""}},
     {"coin", "magnifier"},
     {"OpenWithVideo", "DoubleClaim"}},
    {"DailyBonusChestPopup",
     {{"OpenPanel", ""}, {"ClaimPanel", "yes"}, {"CanClaim", "yes"}, {"DoubleClaimPanel", ""}, {"HasMultiplier", ""}},
     {"coin", "darts"},
     {"OpenWithVideo", "DoubleClaim"}},
    {"DailyBonusPopup", {{"Title", "@DailyBonus.Title"}, {"Logo", ""}, {"IsReady", "yes"}}, {}, {"Claim", "Choose"}},
    {"DailyCollectionsCompletedPopup", {{"Picture", "set-pinata"}}, {"coin"}},
    {"CollectionsTutorialPopup"},
    {.Template = "CollectionsProgressPopup",
     .Values = {{"Title", "@Collections.Toys.Name"},
                {"Badge", "album-badge-toys"},
                {"Coins", "100"},
                {"Found", "2"},
                {"Total", "3"},
                {"IsComplete", ""},
                {"IsClaimed", ""},
                {"CanClaim", ""}},
     .Operations = {"ShowSet", "Unlock", "Claim"},
     .Numbers = {{"Share", 0.67f}}},
    {"WantedQuestPopup",
     {{"Portrait", "portrait-raccoon"},
      {"Name", "@Trovara.Objects.raccoon.Name"},
      {"Story", "@Wanted.raccoon.Story"},
      {"Logo", ""},
      {"CanSkip", "yes"}},
     {},
     {"SkipCurrentQuest"}},
    {"WantedCompletedPopup",
     {{"Portrait", "portrait-badger"}, {"Name", "@Trovara.Objects.badger.Name"}, {"Story", "@Wanted.badger.Story"}},
     {"coin"}},
    {"HuntFrenzyUITutorialPopupView", {{"MapImage", "card-harbour"}, {"Icon", "frenzy-ambulance"}, {"Time", "1:00"}}},
    {"HuntFrenzyProgressPopupView",
     {{"HeaderStepText", "@Frenzy.AllStagesCompleted"},
      {"HeaderColor", "leaf"},
      {"PopupTitleText", ""},
      {"ProgressDescriptionText", ""},
      {"ContinueInstructionText", ""},
      {"RVButtonText", "@Frenzy.CollectTwice"},
      {"ContinueButtonText", "@Frenzy.Collect"},
      {"ChestImage", "chest-silver"},
      {"Share", "1"},
      {"IsQuestFullyCompleted", "yes"},
      {"IsOnChestPage", "yes"},
      {"HasVideo", "yes"},
      {"HasVideoCaption", ""},
      {"CanClaim", ""},
      {"CanContinue", "yes"}},
     {"coin", "magnifier"},
     {"Claim", "WatchVideo"}},
    {"LeaderboardRankupPopupView",
     {{"Cup", "cup-chief"},
      {"League", "@League.Chief"},
      {"RibbonColor", "plum"},
      {"Finds", "128"},
      {"CanContinue", "yes"}}},
    {.Template = "StandingsRow", .Values = {{"Medal", ""}, {"Rank", ""}, {"Score", ""}, {"IsOwn", ""}}, .IsPart = true},
    {"LeaderboardLeaguesPopupView", {{"Percentage", "90"}, {"CanContinue", "yes"}}},
    {.Template = "LeaderboardTimer", .Values = {{"Timer", "2d 3h"}, {"IsOver", ""}}, .IsPart = true},
    {.Template = "LeaderboardLeagueElementView",
     .Values = {{"Cup", "cup-officer"},
                {"League", ""},
                {"TextColor", "ink"},
                {"IsLocked", "yes"},
                {"HasGift", "yes"},
                {"IsCurrent", ""},
                {"Shines", ""}},
     .Operations = {"ShowRewards"},
     .IsPart = true},
    {"LeaderboardLeagueRankUpPopupView",
     {{"PrevCup", "cup-chief"},
      {"NextCup", "cup-sheriff"},
      {"League", "@League.Sheriff"},
      {"HasChest", ""},
      {"CanContinue", ""},
      {"IsChestOpen", ""}}},
    {"LeaderboardLeagueWeekEndPopupView",
     {{"Cup", "cup-chief"}, {"League", "@League.Chief.Capitals"}, {"RibbonColor", "plum"}}},
    {.Template = "LeaderboardRewardPopup",
     .Values = {{"CanContinue", "yes"}},
     .Cards = {{"Rewards", "LeaderboardRewardIconView"}}},
    {.Template = "LeaderboardRewardIconView",
     .Values = {{"Icon", "avatar-1"}, {"Amount", ""}, {"Name", "@BattlePass.Avatar.Name"}, {"IsSkin", "yes"}},
     .IsPart = true},
    {"UserStuckPopup", {}, {"magnifier"}},
    {"ExistingUserInitialCurrencyClaimPopupView", {{"Amount", "50"}, {"CurrencyName", "Coins"}, {"IsClaimed", ""}}},
    {"HiddenCoinsTreasureFoundPopup", {{"Amount", "24"}, {"IsRare", "yes"}, {"IsClaimed", ""}, {"HasMultiplier", ""}}},
    {"CurrencyCompensationPopup",
     {{"Title", "Say goodbye to Coins"},
      {"Description", "We no longer support Coins.."},
      {"ConversionText", "Your 120 Coins were converted"}},
     {"magnifier", "compass", "hourglass"}},
    {"PremiumMapIapPopup"},
    {"EndOfContentPopup"},
    {"PremiumMapUnlockedPopup", {{"Text", "@PremiumMap.Unlocked.PremiumItems"}}, {}, {"PlayNow"}},

    {.Template = "UIPremiumMapInfoView",
     .Values = {{"PremiumMapName", "@Trovara.Worlds.vikings.Name"},
                {"Title", ""},
                {"PremiumMapImage", "premium-vikings"},
                {"DescriptionText", "@PremiumMap.Vikings.ItemUse"},
                {"HasDescription", "yes"},
                {"PremiumItemIcon", "pickup-vikings"},
                {"PremiumItemToUnlockText", "6/15"},
                {"ProgressBar", "0.4"},
                {"HasProgressBar", "yes"},
                {"IsPurchaseOffered", "yes"},
                {"TimeLeft", ""},
                {"DiscountLabel", "50% OFF"},
                {"HasDiscountTag", "yes"},
                {"IsTagPulsing", "yes"}},
     .IsPart = true},
    {.Template = "CountdownTimerView", .Values = {{"Time", "14h 59m"}}, .IsPart = true},
    {.Template = "SkelvarFestEventItemView",
     .Values = {{"EventName", "@SkelvarFest.Theme.Space"},
                {"EventColor", "plum"},
                {"Character", "fest-space"},
                {"Preview", "card-harbour"},
                {"PlayersOnline", "728"},
                {"PrizeAmount", "75"},
                {"EntryFee", "25"},
                {"HasPlayButton", ""},
                {"HasTimer", ""}},
     .Operations = {"Race"},
     .IsPart = true},
    {.Template = "SkelvarFestAnnouncementPopupView",
     .Values =
         {{"EntryFee", "25"}, {"FirstPrize", "75"}, {"SecondPrize", "50"}, {"ThirdPrize", "25"}, {"CanWait", "yes"}},
     .Operations = {"PlayMode"}},
    {.Template = "SkelvarFestRaceConcludedPopupView",
     .Values = {{"Title", "@SkelvarFest.Popups.RaceConcludedPopup.Title.Win"},
                {"ContinueText", "@SkelvarFest.Popups.RaceConcludedPopup.Button.Win"},
                {"Avatar", "avatar-0"},
                {"Medal", "silver"},
                {"Rank", "2"},
                {"Found", "11"},
                {"Total", "12"},
                {"CoinsEarned", "50"},
                {"IsWin", "yes"},
                {"IsLeaving", ""}},
     .Operations = {"Continue"}},
    {"SkelvarFestOneTimeOfferPopupView", {{"MapName", "@Trovara.Worlds.snow.Name"}, {"MapPreview", "card-snow"}}},
    {"StorePopup"},
    {.Template = "UpsellShopPopup", .Cards = {{"Original", "StoreItemView"}, {"Upsell", "StoreItemView"}}},
    {.Template = "BoosterShopPopupView",
     .Values = {{"Title", "@Product.Lantern"},
                {"Description", "@Booster.Lantern.Text"},
                {"Icon", "lantern"},
                {"IsFolded", ""},
                {"HasRvButton", "yes"}},
     .Operations = {"SeeMore", "WatchVideo"},
     .Cards = {{"IAPContainer", "ShopItemBaseView"}, {"StoreOffer", "StoreItemView"}}},
    {.Template = "SeasonalEventTicketsShopPopupView",
     .Values = {{"Title", "@Store.Tickets"},
                {"Description", "@Store.Tickets.Text"},
                {"Icon", "ticket-spring"},
                {"IsFolded", ""}},
     .Operations = {"SeeMore"},
     .Cards = {{"IAPContainer", "ShopItemBaseView"}}},
    {.Template = "ShopRewardedPopup",
     .Values = {{"Title", "@Product.Lantern"}, {"Description", "@Booster.Lantern.Text"}},
     .Cards = {{"IAPContainer", "ShopItemBaseView"}}},
    {.Template = "StoreView",
     .Values = {{"IsWaiting", ""}, {"HasBackground", "yes"}},
     .IsPart = true,
     .Numbers = {{"PaddingTop", 26}, {"Spacing", 24}},
     .Cards = {{"StoreItemsContainer", "BaseStoreProductView"},
               {"StoreItemsContainer", "StoreSectionView"},
               {"StoreItemsContainer", "DailyFreeCoinsShopView"},
               {"StoreItemsContainer", "FreeCoinsRvShopView"}}},
    {.Template = "StoreSectionView",
     .Values = {{"Name", "@Store.Boosters"}, {"Icon", ""}},
     .IsPart = true,
     .Cards = {{"ProductsContainer", "SingleBoostsStoreProductView"}}},
    {"BaseStoreProductView", BannerValues, {"coin", "compass", "magnifier"}, {"Purchase"}, true, {{"IconScale", 1}}},
    {"StoreItemView", BannerValues, {"coin", "compass"}, {"Purchase"}, true, {{"IconScale", 1}}},
    {.Template = "SingleBoostsStoreProductView",
     .Values = {{"Name", "@Product.Darts"}, {"NameColor", "ink"}, {"Icon", "darts"}, {"Amount", "×3"}},
     .IsPart = true},
    {.Template = "DailyFreeCoinsShopView",
     .Values = {{"Name", "@Store.DailyGift"},
                {"NameColor", "ink"},
                {"Icon", "gift"},
                {"Amount", "25"},
                {"CanBuy", ""},
                {"TimeLeft", "05h 12m"}},
     .Operations = {"Claim"},
     .IsPart = true},
    {.Template = "FreeCoinsRvShopView",
     .Values = {{"Name", "@Product.Coins"},
                {"NameColor", "ink"},
                {"Icon", "coins-1"},
                {"Amount", "25"},
                {"CanBuy", "yes"},
                {"TimeLeft", ""},
                {"Limit", "2/5"}},
     .Operations = {"Claim"},
     .IsPart = true},
    {.Template = "ShopItemBaseView",
     .Values =
         {{"Icon", "pack-lantern"}, {"Amount", "×5"}, {"CustomBackground", ""}, {"Price", "$1.99"}, {"IsRewarded", ""}},
     .Operations = {"Purchase"},
     .IsPart = true},
    {.Template = "BoosterCountShopUIView", .Values = {{"Image", "compass"}, {"Count", "3"}}, .IsPart = true},

    {.Template = "TrovaraCurrencyBalanceLabelView", .Values = {{"Balance", "1,250"}, {"Icon", "coin"}}, .IsPart = true},
    {.Template = "EliteHuntButtonPanel",
     .Values = {{"Found", "12"}, {"Total", "60"}, {"IsCompleted", ""}},
     .Operations = {"Play"},
     .IsPart = true},
    {.Template = "InteractiveCoinMultiplierView",
     .Values = {{"Multiplier", "3"},
                {"MultipliedReward", "90"},
                {"BaseReward", "30"},
                {"CanChoose", "yes"},
                {"CanCancel", "yes"}},
     .Operations = {"Watch", "TakePlain"},
     .IsPart = true},
    {.Template = "AddTimeButton",
     .Values = {{"SecondsToAdd", "60"}, {"Amount", "2"}, {"OffersVideo", ""}},
     .Operations = {"AddTime"},
     .IsPart = true},
    {.Template = "TrovaraCurrencyIconView", .Values = {{"Icon", "coin"}}, .IsPart = true},
    {.Template = "TrovaraRvCurrencyClaimButtonView",
     .Values = {{"CurrencyEnabled", "yes"}, {"AmountString", "25"}},
     .IsPart = true},
    {.Template = "CurrencyClaimButtonView",
     .Values = {{"LabelText", "+25"}, {"CurrencyIcon", "coin"}, {"IsAvailable", "yes"}, {"RvRequired", "yes"}},
     .Operations = {"Claim"},
     .IsPart = true},
    {.Template = "CurrencyPurchaseButtonView",
     .Values = {{"CostLabelText", "90"}, {"CurrencyIcon", "coin"}, {"NotAffordable", ""}, {"SoldOut", ""}},
     .Operations = {"Buy"},
     .IsPart = true},
    {.Template = "BuyButton",
     .Values = {{"Look", "joy"}, {"IsVideo", "yes"}, {"Icon", ""}, {"Price", "@Shop.Free"}},
     .Operations = {"Buy"},
     .IsPart = true},
};

// One completed and one locked row, so that both looks can be seen. The fields left out keep their
// defaults.
std::vector<MapModeRow> SampleMaps() {
    return {{.Icon = "mode-time",
             .Name = "@Trovara.Modes.Time.Name",
             .Text = "@Trovara.Modes.Time.Text",
             .Fill = "coral",
             .IsCompleted = true},
            {.Icon = "mode-pairs",
             .Name = "@Trovara.Modes.Pairs.Name",
             .Text = "@Trovara.Modes.Pairs.Text",
             .Fill = "lagoon",
             .IsLocked = true}};
}

// One card for each state: taken, due today, still to come, and a chest, which has no amount.
std::vector<DailyBonusCard> SampleGifts() {
    return {{.Day = 1, .Look = "done", .Icon = "coin", .Amount = "×50", .IsTaken = true},
            {.Day = 2, .Look = "now", .Icon = "magnifier", .Amount = "×1", .IsToday = true},
            {.Day = 3, .Icon = "coin", .Amount = "×75"},
            {.Day = 4, .Icon = "chest-gold", .IsChest = true}};
}

// Shows any one entry of the table. The constructor copies the texts and numbers, Describe binds
// them under the entry's names, and OnEnabled fills the lists and makes the inner cards. What a
// template needs beyond the table is chosen by comparing its name.
class SampleView : public View {
public:
    // Keeps a reference, so the sample must outlive the view; the entries of Samples do, as they
    // last as long as the program.
    explicit SampleView(const Sample& sample) : sample(sample) {
        // Value i belongs to name i of the entry, and Describe and Set rely on that. With a 25th
        // value, at throws instead of writing past the array.
        for (std::size_t i = 0; i < sample.Values.size(); ++i) values.at(i) = std::string(sample.Values[i].second);
        for (std::size_t i = 0; i < sample.Numbers.size(); ++i) numbers.at(i) = sample.Numbers[i].second;
    }

    // Binds only what the entry lists, plus a few lists for particular templates. The conditions
    // have to match those in OnEnabled, or a list would be bound and stay empty, or be filled and
    // never shown.
    void Describe(Names& names) override {
        for (std::size_t i = 0; i < sample.Values.size(); ++i) names(sample.Values[i].first, values.at(i));
        for (std::size_t i = 0; i < sample.Numbers.size(); ++i) names(sample.Numbers[i].first, numbers.at(i));
        // The empty function gives each button something to call, so a tap is accepted and changes
        // nothing.
        for (const std::string_view operation : sample.Operations) names(operation, [] {});
        if (sample.Template == "ChallengesUnlockedPopup") names("Modes", modes);
        if (ListsMaps()) names("Maps", maps);
        // A store card takes its rewards from a bound list of its own; other templates get them
        // through a RewardViews part, if they have one.
        if (IsStoreCard()) names("Rewards", cardRewards);
        if (sample.Template == "DailyBonusPopup") names("Cards", gifts);
        if (sample.Template == "CollectionsProgressPopup") names("Tabs", albumTabs)("Items", albumItems);
        // Not part of the table: the size stays at the 260 that iconSize starts with.
        if (sample.Template == "StorePurchaseSuccessPopup") names("IconSize", iconSize);
    }

    // Can run again when the view is shown again. Lists and rewards are then shown anew, but the
    // inner cards are made only the first time.
    void OnEnabled() override {
        if (!sample.Price.empty()) ShowPrice();
        if (ListsMaps()) maps.Show(SampleMaps());
        // The exchange returns the old flag and sets it in one step: false on the first run, which
        // makes the cards, and true from then on. Without it each showing would add another set of
        // cards.
        if (!std::exchange(hasCards, true)) {
            // The cards are samples too, so they bring their own data and may make cards in turn:
            // StoreView makes a StoreSectionView, which makes a SingleBoostsStoreProductView
            // inside itself.
            for (const auto& [container, card] : sample.Cards) OwnCanvas().Make(card, Find(container));
            // The rows of these two popups differ from one another, while the table has one set of
            // values per template, so they are made in code and changed afterwards.
            if (sample.Template == "LeaderboardRankupPopupView") MakeRanks();
            if (sample.Template == "LeaderboardLeaguesPopupView") MakeLeagues();
        }
        Find("BannerBackground").SetTint({0.48f, 0.33f, 0.6f, 1});
        Find("Footer").SetTint({0.32f, 0.21f, 0.41f, 1});
        if (sample.Template == "DailyBonusPopup") gifts.Show(SampleGifts());
        if (sample.Template == "CollectionsProgressPopup") {
            // One tab is open and the other complete with something to claim, so the two looks
            // stand side by side.
            albumTabs.Show({{.Badge = "album-badge-toys", .IsOpen = true},
                            {.Badge = "album-badge-sea", .IsComplete = true, .CanClaim = true}});
            // Two items are marked true and one false, which agrees with the table's entry: Found
            // is 2, Total is 3 and Share is 0.67. Change them together.
            albumItems.Show({{"album-teddy-bear", "@Trovara.Objects.teddy-bear.Name", true},
                             {"album-robot", "@Trovara.Objects.robot.Name", true},
                             {"album-yo-yo", "@Trovara.Worlds.station.Name", false}});
        }
        std::vector<RewardRow> rows;
        // The table gives pictures only, so every reward gets the amount 3: "coin" and "darts"
        // become two rows of 3.
        for (const std::string_view picture : sample.Rewards) rows.push_back(RowOf(std::string(picture), 3));
        if (IsStoreCard()) cardRewards.Show(rows);
        // FindPart gives null for a template without such a part, so popups with no reward cells
        // pass through here unchanged. The chest below is treated alike, and a template may have
        // both.
        if (auto* cells = FindPart<RewardViews>()) cells->Show(rows);
        if (auto* chest = FindPart<ChestView>()) {
            chest->Setup(rows, {.ChestOn = {"chest-silver-open"}, .ChestOff = {"chest-silver"}});
            // The chest is seen closed for a second before it opens. The callback holds a plain
            // pointer to a part of this view, so it must not outlast the view; hence the wait is
            // bound to WhileOn.
            The<Tweens>().After(WhileOn, 1, [chest] { chest->ShowOpening(); });
        }
    }

private:
    // Changes a value in this one view and leaves the table as it is, so several copies of a
    // template can differ. A name that the entry does not list is ignored without a message, so a
    // name set here must also stand in the table.
    void Set(std::string_view name, std::string_view value) {
        for (std::size_t i = 0; i < sample.Values.size(); ++i) {
            if (sample.Values[i].first == name) values.at(i) = std::string(value);
        }
    }

    // Shows the player's own row with three rivals before it and three after it.
    void MakeRanks() {
        constexpr int OwnRank = 412;
        // The rows are 104 high, so this leaves a gap of 15 between them.
        constexpr float RowPitch = 119;
        // The slot counts from -3 to 3 along with the seven names: "Otter" gets #409, "Player7" at
        // slot 0 gets #412 and "Marten" gets #415. Adding a name means moving the start, or the
        // own row falls on another name.
        for (int slot = -3; const char* name : {"Otter", "Heron", "Badger", "Player7", "Lynx", "Puffin", "Marten"}) {
            // The class registered for this template derives from SampleView, so the new view can
            // be taken as one and its private Set called.
            auto& row = OwnCanvas().Make<SampleView>("StandingsRow", Find("LeaderboardElementContainer"));
            row.Set("Rank", "#" + std::to_string(OwnRank + slot));
            row.Set("IsOwn", slot == 0 ? "yes" : "");
            row.Find("NameText").SetText(name);
            row.Root().SetSize({780, 104});
            // The slot is raised only here, after the last use in this pass. The shift uses the
            // value before that: slot -3 gives 357, slot 0 gives 0 and slot 3 gives -357.
            row.Root().SetShift({0, static_cast<float>(-slot++) * RowPitch});
        }
    }

    // Makes one row per league from the same template. The table's values, locked and with a gift,
    // stay as they are for all but the last.
    void MakeLeagues() {
        // Each name is turned into a std::string, since the joins below would not compile with two
        // plain literals.
        for (const std::string league : {"Sheriff", "Chief", "Sergeant", "Inspector", "Detective", "Officer"}) {
            auto& row = OwnCanvas().Make<SampleView>("LeaderboardLeagueElementView", Find("LeagueElementHolder"));
            // Pictures use small letters and texts do not: "Chief" gives "cup-chief" here and
            // "@League.Chief.Capitals" below.
            row.Set("Cup", "cup-" + LowerCase(league));
            row.Set("League", "@League." + league + ".Capitals");
            // "Officer" plays the player's present league, so it alone is marked as current,
            // unlocked and left without a gift.
            if (league != "Officer") continue;
            row.Set("IsCurrent", "yes");
            row.Set("IsLocked", "");
            row.Set("HasGift", "");
        }
    }

    // Turns the buy button inside this popup from its table values, a free video offer, into a
    // plain purchase at the entry's price, such as "$1.99". OnEnabled calls it only for entries
    // that have a price.
    void ShowPrice() {
        for (View* part : Parts()) {
            // The parts of a popup may be of other classes, for which the cast gives null, and
            // other samples may be among them, hence the check of the template as well.
            auto* button = dynamic_cast<SampleView*>(part);
            if (!button || button->sample.Template != "BuyButton") continue;
            button->Set("Look", "buy");
            button->Set("IsVideo", "");
            button->Set("Price", sample.Price);
        }
    }

    // Store cards are known by their operation and not by name. ShopItemBaseView therefore counts
    // too, although its entry has no rewards, and gets an empty list.
    bool IsStoreCard() const { return std::ranges::count(sample.Operations, "Purchase") > 0; }
    // Asked both when binding and when filling, so the two steps agree on which popups have the
    // list.
    bool ListsMaps() const {
        return sample.Template == "MapModesPopup" || sample.Template == "EliteHuntLevelSelectionPopup";
    }

    const Sample& sample;
    std::array<Value<std::string>, 24> values;  // bound values must lie inside the view
    std::array<Value<float>, 2> numbers;
    List<RewardRow> cardRewards;
    // Set at the first showing and never cleared, since the cards stay in the view.
    bool hasCards = false;
    List<AnnouncedMode> modes;
    List<MapModeRow> maps;
    List<DailyBonusCard> gifts;
    List<CollectionTabRow> albumTabs;
    List<CollectionItemRow> albumItems;
    Value<float> iconSize{260};
};

// AddClass takes a type and a name but no sample, so the entry has to be part of the type. Each
// index gives a separate class whose constructor needs no arguments.
template <std::size_t Index>
struct SampleViewOf : SampleView {
    SampleViewOf() : SampleView(Samples[Index]) {}
};

// The fold makes one AddClass call per index, from first to last: index 0 registers
// SampleViewOf<0> as "StarterPackOfferPopup". Entries marked as parts are registered as well,
// because popups make them by name.
template <std::size_t... Index>
void AddClasses(Interface& interface, std::index_sequence<Index...>) {
    (interface.AddClass<SampleViewOf<Index>>(Samples[Index].Template), ...);
}

}  // namespace

// The count is taken from the array at compile time, so it follows the table when entries are
// added or removed.
void AddPopupSamples(Interface& interface) { AddClasses(interface, std::make_index_sequence<std::size(Samples)>()); }

// Gives the names in table order, as strings of their own that the caller may move from.
std::vector<std::string> PopupSampleNames() {
    std::vector<std::string> names;
    for (const Sample& sample : Samples) {
        // Parts such as "StandingsRow" are left out, as they are not meant to be opened alone.
        if (!sample.IsPart) names.emplace_back(sample.Template);
    }
    return names;
}
