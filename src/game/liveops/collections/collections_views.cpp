/*
 * Shows the album to the player: a button with the overall count, a banner for one place, and a
 * page where places are unlocked by video and badges are claimed. The views save no progress
 * themselves. They read CollectionsService and the records on the game context when they link, and
 * the button and the page read them again when a one-frame record is added. A tap on the page
 * changes the state through the service first and redraws afterwards.
 */
#include "game/liveops/collections/collections_views.h"

#include <fmt/ranges.h>

#include "app/config/config.h"
#include "app/startup/registry.h"
#include "base/math/numbers.h"
#include "engine/tween/tween.h"
#include "game/economy/coins/coins_service.h"
#include "game/economy/currencies/balance_label_view.h"
#include "game/economy/currencies/currencies_service.h"
#include "game/level/hud/picture_look.h"
#include "game/liveops/collections/collections.h"
#include "game/map/tracking/level_tracking_info.h"
#include "game/model/items/items.h"
#include "game/model/worlds/world_data.h"
#include "services/ads/paid_video.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/sound/sounds.h"

namespace {

// Goes both into the ad call and into the coin transaction, so a change here shows up in both.
constexpr const char* Location = "collections";

const std::vector<AssetRef<CollectionQuest>>& Quests() { return Config<TrovaraCollectionsConfig>().Quests; }
int SizeOf(const CollectionQuest& quest) { return static_cast<int>(quest.ItemsOnCollection.size()); }
// The service counts the empty places, so the found ones are the rest: 6 places with 4 uncollected
// give 2.
int FoundIn(const CollectionQuest& quest) {
    return SizeOf(quest) - CollectionsService::NumberOfUncollectedItems(quest);
}

class CollectionsUiButtonView : public UiView {
public:
    void Describe(Names& names) override {
        names("Found", Found)("Total", Total)("HasNews", HasNews)("OpenAlbum", &CollectionsUiButtonView::OpenAlbum);
    }

private:
    void OnLinked() override {
        const GameContext& game = Game();
        Listeners.On<Added<CollectionsActivated>>(game, [this] { Refresh(); });
        Listeners.On<Added<CollectionsAnyRewardStateChanged>>(game, [this] { Refresh(); });
        Listeners.On<Added<CollectionsBannerRequest>>(game, [this] { Refresh(); });
        Refresh();
    }

    void Refresh() {
        const GameContext& game = Game();
        Total = game.Get<CollectionsTotalQuestItemCount>().Value;
        // Derived from the two records: 12 in total with 9 uncollected shows 3. Total has to be
        // assigned first, as this line reads it back.
        Found = *Total - game.Get<CollectionsTotalUncollectedQuestItemCount>().Value;
        HasNews = CollectionsService::FirstClaimableQuest() != nullptr;
    }

    void OpenAlbum() { Game().Set<CollectionsRequestProgressPopup>(true); }

    Value<int> Found, Total;
    Value<bool> HasNews;
};

class CollectionItemFoundBannerView : public UiView {
public:
    void Describe(Names& names) override { names("Picture", Picture)("Title", Title)("Found", Found)("Total", Total); }

private:
    void OnLinked() override {
        const CollectionMapItem place = LinkedEntity().Get<CollectionsBanner>().Value;
        Picture = place.Item->Icon.Key;
        Title = "@" + place.Quest->Title;
        Found = FoundIn(*place.Quest);
        Total = SizeOf(*place.Quest);
    }

    Value<std::string> Picture, Title;
    Value<int> Found, Total;
};

class CollectionsProgressPopupView : public ModalStageView {
public:
    void Describe(Names& names) override {
        names("Tabs", Tabs)("Items", Items)("Title", Title)("Badge", Badge)("Coins", Coins);
        names("Found", Found)("Total", Total)("Share", Share);
        names("IsComplete", IsComplete)("IsClaimed", IsClaimed)("CanClaim", CanClaim);
        names("ShowSet", &CollectionsProgressPopupView::ShowSet)("Unlock", &CollectionsProgressPopupView::Unlock);
        names("Claim", &CollectionsProgressPopupView::Claim);
    }

private:
    void OnLinked() override {
        // Everything below needs a set: front() on an empty list is undefined, and Refresh reads
        // through quest.
        if (Quests().empty()) return Close();
        const GameContext& game = Game();
        const auto* last = game.Find<LastCollectionItemCollectedOnQuest>();
        quest = CollectionsService::FirstClaimableQuest();
        if (!quest) quest = last ? last->Value : Quests().front().Get();
        Listeners.On<Added<CollectionsProgressPopupRefreshRequest>>(game, [this] { RefreshAndCelebrate(); });
        Refresh();
    }

    // Rebuilds the whole page from the state. Tabs follow the order of Quests() and items that of
    // ItemsOnCollection, because ShowSet and Unlock use the tapped row as an index into those
    // lists.
    void Refresh() {
        std::vector<CollectionTabRow> tabs;
        for (const AssetRef<CollectionQuest>& set : Quests()) {
            tabs.push_back({.Badge = set->Badge.Key,
                            .IsOpen = set.Get() == quest,
                            .IsComplete = FoundIn(*set) == SizeOf(*set),
                            .CanClaim = CollectionsService::CanClaim(*set)});
        }
        Tabs.Show(std::move(tabs));

        Title = "@" + quest->Title;
        Badge = quest->Badge.Key;
        Found = FoundIn(*quest);
        Total = SizeOf(*quest);
        Share = Ratio(*Found, *Total);
        IsComplete = *Found == *Total;
        IsClaimed = CollectionsService::IsClaimed(*quest);
        CanClaim = CollectionsService::CanClaim(*quest);
        const int coins = CollectionsService::BadgeCoins();
        Coins = coins > 0 ? std::to_string(coins) : "";

        std::vector<CollectionItemRow> rows;
        for (const CollectionQuestItem& item : quest->ItemsOnCollection) {
            const bool isFound = CollectionsService::IsCollected(item);
            rows.push_back(
                {item.Icon.Key, "@" + (isFound ? TextKey(*item.ItemData) : TextKey(*item.WorldData)), isFound});
        }
        Items.Show(std::move(rows));
        // Has to follow Items.Show, since it looks up widgets in the rows. Found rows are set too,
        // with an empty look name, so that a former silhouette does not stay one.
        for (int row = 0; row < *Total; ++row) {
            SetPictureLook(Items.Row(row).Find("Image"), Items[row].IsFound ? "" : "Silhouette");
        }
    }

    // Bumps the places that were filled since the page was last shown.
    void RefreshAndCelebrate() {
        // Items still holds what the page last showed, while the service knows the present state.
        // A row that is false in the first and true in the second is new. Refresh must come after
        // this loop, as it overwrites Items and the difference would be gone.
        for (int row = 0; row < *Total; ++row) {
            if (Items[row].IsFound || !CollectionsService::IsCollected(quest->ItemsOnCollection[row])) continue;
            The<Tweens>().Punch<WidgetScale>({WhileLinked, Items.Row(row)}, {0.2f, 0.2f}, 0.75, 6).On(Time::Real);
            CreateAppAudio("group-complete");
        }
        Refresh();
    }

    void ShowSet(const Act& act) {
        quest = Quests()[act.Row].Get();
        Refresh();
    }

    void Unlock(const Act& act) {
        // The place is fixed at the tap and the view is not captured, so it stays the tapped one
        // even if another tab is opened before the callback runs.
        const auto fill = [place = CollectionMapItem{quest, &quest->ItemsOnCollection[act.Row]}] {
            CollectionsService::Collect(place, true);
            // Comes after Collect, so that the page finds the place filled when it compares.
            Game().Set<CollectionsProgressPopupRefreshRequest>(true);
        };
        PayForVideo(*this, GetAdCallParameters("Collections", Location), act.Widget, fill);
    }

    void Claim(const Act& act) {
        if (!CollectionsService::CanClaim(*quest)) return;
        CollectionsService::MarkClaimed(*quest);
        // A badge worth no coins is still claimed; just the payment is left out.
        if (const int coins = CollectionsService::BadgeCoins(); coins > 0) {
            The<CurrenciesService>().CollectCurrencyAtPosition(OriginAt(act.Widget), coins, MainCurrency(),
                                                               CoinTransaction(Location));
        }
        CreateAppAudio("badge");
        Refresh();
        PlayAnimation("Award");
    }

    List<CollectionTabRow> Tabs;
    List<CollectionItemRow> Items;
    Value<std::string> Title, Badge, Coins;
    Value<int> Found, Total;
    Value<float> Share;
    Value<bool> IsComplete, IsClaimed, CanClaim;
    // The set on the page. OnLinked or ShowSet assigns it before Refresh reads it.
    const CollectionQuest* quest = nullptr;
};

// Doubled braces are literal ones in fmt. A full set prints as
// "Sea":{"found":6,"total":6,"claimed":false}. The Id goes in unescaped, so it must hold no
// quotes. The play scripts read these keys by name, as in daily.album.sets.Sea.found.
std::string PrintAlbum() {
    std::vector<std::string> sets;
    for (const AssetRef<CollectionQuest>& quest : Quests()) {
        sets.push_back(fmt::format(R"("{}":{{"found":{},"total":{},"claimed":{}}})", quest->Id, FoundIn(*quest),
                                   SizeOf(*quest), CollectionsService::IsClaimed(*quest)));
    }
    return fmt::format(R"({{"active":{},"sets":{{{}}}}})", CollectionsService::IsActive(), fmt::join(sets, ","));
}

}  // namespace

void RegisterCollections(Registry& registry) {
    registry.AddConfig<TrovaraCollectionsConfig>("TrovaraCollections");
    registry.AddAsset<CollectionQuest>("album-sets");
    registry.AddView<CollectionsUiButtonView>("AlbumButton");
    registry.AddView<CollectionItemFoundBannerView>();
    registry.AddView<CollectionsProgressPopupView>("CollectionsProgressPopup");
    registry.AddPrint("daily.album", PrintAlbum);
}
