/*
 * Shows the settings screen and passes each change on to the service or record that owns it. The
 * values the template displays are filled when the screen is linked, and the offer to remove ads
 * is kept current afterwards by signals from the store and the ad service. Other features
 * contribute sections by template name; these are made on each Show and ended after each Hide.
 * Switches and the rating and restore buttons also report their use to tracking.
 */
#include "game/menu/settings/settings_screen_view.h"

#include "app/config/config.h"
#include "app/data/saved_record.h"
#include "app/device/taptic_feedback.h"
#include "app/startup/registry.h"
#include "app/tracking/tracking.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"
#include "engine/device/device.h"
#include "engine/tween/tween.h"
#include "game/economy/no_ads/no_ads_features.h"
#include "game/economy/no_ads/no_ads_service.h"
#include "game/map/music/music_records.h"
#include "game/map/music/music_switch_config.h"
#include "services/ads/ad_service.h"
#include "services/no_ads/no_ads.h"
#include "services/purchases/fendral_iap_service.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/rating/app_rating.h"
#include "ui/screens/instagram.h"
#include "ui/screens/settings_sections.h"
#include "ui/sound/sounds.h"
#include "ui/themes/themes.h"

namespace {

class TrovaraSettingsScreenView : public ModalStageView {
public:
    void Describe(Names& names) override {
        names("HasMusic", HasMusic)("Music", Music)("Sound", Sound)("Vibration", Vibration)("Version", Version);
        names("Sections", Sections)("SetMusic", &TrovaraSettingsScreenView::SetMusic)(
            "SetSound", &TrovaraSettingsScreenView::SetSound);
        names("SetVibration", &TrovaraSettingsScreenView::SetVibration)("Rate", &TrovaraSettingsScreenView::Rate);
        names("CanVibrate", CanVibrate)("HasStorePage", HasStorePage);
        names("Dark", Dark)("SetDark", &TrovaraSettingsScreenView::SetDark);
        names("Restore", &TrovaraSettingsScreenView::Restore)("HasInstagram", HasInstagram);
        names("OpenInstagram", OpenInstagram);
        names("HasNoAds", HasNoAds)("NoAdsPrice", NoAdsPrice)("BuyNoAds", OfferNoAds);
    }

    void OnLinked() override {
        HasMusic = Config<MusicSwitchConfig>().MusicEnabled;
        SavedRecords<MusicMuted>::Restore();  // a game without Trovara's music has not done so
        // The record says that music is muted, while the switch shows that it is on, hence the
        // negation here and in SetMusic.
        Music = !Game().Has<MusicMuted>();
        Sound = !The<AudioService>().IsMuted();
        Vibration = IsVibrationEnabled();
        CanVibrate = The<Device>().CanVibrate;
        HasStorePage = The<Device>().HasStorePage;
        Dark = The<Interface>().CurrentTheme().Palette() == "Dark";
        HasInstagram = HasInstagramButton();
        HasNoAds = OffersNoAds();
        ShowNoAdsPrice();
        // The price was already set above in case the store is ready. If it was not, this replaces
        // the "no internet" text once the store has started.
        The<IapService>().Initialized.Connect(WhileLinked, [this] { ShowNoAdsPrice(); });
        // Removes or brings back the offer while the screen exists, for example when ads are
        // disabled by a purchase made from it.
        The<AdService>().AdsDisabledChanged.Connect(Life, [this](bool) { HasNoAds = OffersNoAds(); });
        Version = std::string(The<Device>().App.Version);
    }

    // The feature sections must exist before SlideIn, which moves only the children it finds at
    // that moment.
    void Show(std::function<void()> done) override {
        ModalStageView::Show(std::move(done));
        MakeFeatureSections();
        SlideIn();
    }

    // The feature sections are ended only once the base class reports the screen hidden, so they
    // do not vanish from a screen that is still leaving. The callback may be empty.
    void Hide(std::function<void()> done) override {
        ModalStageView::Hide([this, done = std::move(done)] {
            EndFeatureSections();
            if (done) done();
        });
    }

private:
    // While the feature for a limited time without ads is active, its popup takes the place of the
    // direct purchase.
    static void OfferNoAds() {
        if (NoAdsService::IsRemoveAdsForXDaysFeatureActive()) return NoAdsPopupService::ShowNoAdsPopupView();
        BuyNoAds("settings_menu");
    }

    void ShowNoAdsPrice() {
        const IapService& store = The<IapService>();
        NoAdsPrice = store.IsInitialized() ? store.GetProductPrice(*Config<IapConfig>().NoAds) : "@Shop.NoInternet";
    }

    // Ends the earlier sections first, so showing the screen again does not double them.
    void MakeFeatureSections() {
        EndFeatureSections();
        for (const std::string& name : The<SettingsSections>().Templates) {
            const Widget section = OwnCanvas().Make(name, Sections).Root();
            // The new section is already counted. With 5 children laid out, the first one makes 6
            // and moves to index 3, leaving two behind it; the next makes 7 and moves to index 4,
            // so the sections keep the order of Templates.
            section.MoveTo(Sections.ChildCount() - 3);  // the promotion and the version stay last
            featureSections.push_back(section);
        }
    }

    // The list is emptied before anything is ended, so a second call finds nothing to do. Widgets
    // that are already gone are skipped.
    void EndFeatureSections() {
        for (const Widget& section : std::exchange(featureSections, {})) {
            if (section) OwnCanvas().End(*section.Owner());
        }
    }

    // One after the other. On a landscape screen, where they would run into those beside them, all at once.
    void SlideIn() {
        constexpr double Seconds = 0.5;
        // Seconds between the starts of neighbouring sections. In portrait the third one starts
        // after 0.06 seconds, while the first is still moving.
        const double between = The<Interface>().IsLandscape() ? 0 : 0.03;
        for (int i = 0; i < Sections.ChildCount(); ++i) {
            const Widget section = Sections.Child(i);
            // Every section is put one canvas width aside at once, so those with a delay wait out
            // of view rather than in their final place. The tween then brings the shift back to
            // zero.
            section.SetShift({OwnCanvas().Size().X, 0});
            The<Tweens>().To<WidgetShift>({WhileLinked, section}, {}, Seconds).Delay(i * between).Curve(ease::OutBack);
        }
    }

    static void Track(const char* button, bool on) { The<Tracking>().TrackButtonClicked(button, on ? "on" : "off"); }

    void SetMusic(const Act& act) {
        Game().Set<MusicMuted>(!act.IsOn);
        // Setting the record changes only the running game; this keeps the choice for the next
        // start.
        SavedRecords<MusicMuted>::Save();
        Track("music", act.IsOn);
    }
    void SetSound(const Act& act) {
        The<AudioService>().SetMuted(!act.IsOn);
        Track("sound", act.IsOn);
    }
    void SetVibration(const Act& act) {
        SetVibrationEnabled(act.IsOn);
        Track("vibration", act.IsOn);
        TapticFeedback(NotificationFeedback::Success);
    }
    void SetDark(const Act& act) {
        ChooseTheme(act.IsOn ? "Dark" : "Default");
        Track("dark_theme", act.IsOn);
    }
    void Rate() {
        The<Tracking>().TrackButtonClicked("appstore_rating");
        The<AppRatingService>().RateUserInitiated("settings_menu");
    }

    void Restore() {
        The<Tracking>().TrackButtonClicked("noads_restore");
        // The screen does not wait for the result.
        The<FendralIapService>().RestorePurchases().Forget();
    }

    Value<bool> HasInstagram, HasNoAds, HasMusic, HasStorePage, CanVibrate, Music, Sound, Vibration, Dark;
    Value<std::string> Version, NoAdsPrice;
    Widget Sections;
    // Only the sections made by MakeFeatureSections, so that ending them leaves the template's own
    // children alone.
    std::vector<Widget> featureSections;
};

}  // namespace

// Scripts open and close the screen by this name.
void AddSettingsScreen(Registry& registry) { registry.AddView<TrovaraSettingsScreenView>("Trovara SettingsScreen"); }
