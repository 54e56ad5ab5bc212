/*
 * Fills a demo screen with lists read from the content folders and runs it over a tappable map.
 * The constructor loads templates, registers view classes, loads the interface descriptions and
 * only then makes the state, which builds the map and the screen. The screen publishes its values
 * and methods by name; a tap on a list comes back with a row number that indexes the same list.
 * The map reports a find through a callback that writes Found, which Print reads later.
 */
#include "gallery/gallery.h"

#include <algorithm>
#include <cmath>

#include "app/hub/app_paused_service.h"
#include "app/startup/registry.h"
#include "base/core/clock.h"
#include "base/core/log.h"
#include "base/core/the.h"
#include "base/records/fields.h"
#include "base/records/problems.h"
#include "engine/canvas/interface.h"
#include "engine/frame/engine.h"
#include "engine/scene/camera.h"
#include "engine/scene/objects.h"
#include "engine/scene/templates.h"
#include "engine/scene/trail_view.h"
#include "engine/sound/audio.h"
#include "engine/tween/tween.h"
#include "gallery/packer.h"
#include "gallery/park.h"
#include "gallery/popup_samples.h"
#include "game/economy/widgets/banner.h"
#include "game/economy/widgets/bullets_and_stars.h"
#include "game/economy/widgets/register.h"
#include "game/economy/widgets/tooltip_product_rewards_view.h"
#include "game/economy/world_cards/level_grid_element.h"
#include "game/level/flow/medal_panel.h"
#include "ui/texts/localization.h"
#include "ui/timers/timer_view.h"
#include "ui/timers/timers.h"

static Logger logger{"Gallery"};

namespace {

class SampleCard : public HomeLevelGridElement {
    void OnEnabled() override {
        Name = "City Park";
        Picture = "card-park";
        Root().SetEnabled(false);
    }
};

struct NamedRow {
    std::string Name;
};
template <class F>
void Fields(F& f, NamedRow& r) {
    f("Name", r.Name);
}

// Row i of EaseRows, widget i of dots and name i here belong together, so the order may change but
// the three must be filled from this one array.
constexpr std::string_view EaseNames[] = {
    "Linear",    "InSine",     "OutSine",    "InOutSine",    "InQuad",     "OutQuad",   "InOutQuad",   "InCubic",
    "OutCubic",  "InOutCubic", "InQuart",    "OutQuart",     "InOutQuart", "InQuint",   "OutQuint",    "InOutQuint",
    "InExpo",    "OutExpo",    "InOutExpo",  "InCirc",       "OutCirc",    "InOutCirc", "InBack",      "OutBack",
    "InOutBack", "InElastic",  "OutElastic", "InOutElastic", "InBounce",   "OutBounce", "InOutBounce",
};

// Gives the file names without extension, sorted because a directory is walked in no fixed order.
// A missing folder throws. Extensions are compared exactly, dot and case included, and two files
// that differ only by extension give two rows.
std::vector<NamedRow> FilesIn(const std::filesystem::path& folder, std::initializer_list<std::string_view> kinds) {
    std::vector<NamedRow> rows;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        const bool fits = std::ranges::find(kinds, file.path().extension()) != kinds.end();
        if (fits) rows.push_back({file.path().stem()});
    }
    std::ranges::sort(rows, {}, &NamedRow::Name);
    return rows;
}

class GalleryScreen : public View {
public:
    Value<std::string> Found{"Tap a hidden thing"};
    Value<int> Seconds{0}, Percent{0};
    Value<float> Progress{0.0f};
    Value<bool> Evening{false}, Music{true};
    Value<std::string> Name;
    List<NamedRow> Effects, EaseRows, SoundRows, Popups;

    // These strings are what the interface descriptions refer to, so a name changed here must be
    // changed there too.
    void Describe(Names& names) override {
        names("Found", Found)("Seconds", Seconds)("Percent", Percent)("Progress", Progress)("Evening", Evening);
        names("Music", Music)("Name", Name)("Effects", Effects)("EaseRows", EaseRows)("SoundRows", SoundRows);
        names("SetEvening", &GalleryScreen::SetEvening)("PlayEffect", &GalleryScreen::PlayEffect);
        names("PlaySound", &GalleryScreen::PlaySound)("Gift", gift)("ShowRewards", &GalleryScreen::ShowRewards);
        names("Popups", Popups)("OpenPopup", &GalleryScreen::OpenPopup);
        names("Try", [] {})("TurnPage", &GalleryScreen::TurnPage)("ShowNews", &GalleryScreen::ShowNews);
    }

    // Must run once, after the canvas has made the screen: it fills parts that have to exist
    // already, and dots is appended to without being cleared.
    void Fill(const Folders& folders) {
        Effects.Show(FilesIn(folders.Content / "effects", {".json"}));
        SoundRows.Show(FilesIn(folders.Generated / "sounds", {".wav", ".ogg"}));
        const auto stopwatch = The<TimerService>().Make<StopwatchTimer>(Life, "");
        stopwatch->IsPausedDuringModalUi = false;  // the gallery has no modal service
        Part<TimerView>()->Show(stopwatch);
        Part<StarsView>()->SetStarsAmount(2);
        // TurnPage counts on these four pages, numbered 0 to 3.
        Part<PaginationBulletGroup>()->Setup(4);
        Part<LevelMedalPanel>()->Show(
            {{"mode-classic", true}, {"mode-pairs", true}, {"mode-time", false}, {"mode-elite", false}});
        std::vector<std::string> pictures;
        // The pictures are named after the files with a prefix, so cup.json stands for
        // "jumble-cup".
        for (const NamedRow& item : FilesIn(folders.Generated / "things/jumble", {".json"}))
            pictures.push_back("jumble-" + item.Name);
        Part<Packer>()->SetPictures(std::move(pictures));
        std::vector<NamedRow> popups;
        for (std::string& name : PopupSampleNames()) popups.push_back({std::move(name)});
        Popups.Show(std::move(popups));
        std::vector<NamedRow> eases;
        for (const std::string_view ease : EaseNames) eases.push_back({std::string(ease)});
        EaseRows.Show(std::move(eases));
        // The rows exist only after EaseRows.Show, so the dots are looked up here and not earlier.
        for (int i = 0; i < EaseRows.Count(); ++i) dots.push_back(EaseRows.Row(i).Find("Dot"));
        for (std::size_t i = 0; i < dots.size(); ++i) {
            The<Tweens>()
                .To<WidgetShift>({Life, dots[i]}, {440, 0}, 1.5)
                .Curve(ease::Find(EaseNames[i]))
                .Loops(Tween::Endless, true);
        }
    }

    void OnFrame() override {
        const double time = The<Clock>().Time();
        Seconds = static_cast<int>(time);
        // The cosine keeps this between 0 and 1: it is 0 at time 0, 1 at about 9.4 seconds and 0
        // again at about 18.8.
        Progress = static_cast<float>(0.5 - 0.5 * std::cos(time / 3));
        // Rounds instead of cutting off, so 0.996 shows as 100 and not 99.
        Percent = static_cast<int>(std::lround(Progress * 100));
    }

private:
    void ShowRewards() { ShowRewardTip(gift, {RowOf("coin", 100), RowOf("compass", 2), RowOf("lantern", 1)}); }
    void OpenPopup(const Act& act) { OwnCanvas().Open(Popups[act.Row].Name); }
    void ShowNews() { Part<UISlidingBannerView>()->ShowBanner("tab-events", "A new event has begun!"); }
    void TurnPage() {
        // This local name hides the member dots, which holds the widgets of the ease page.
        PaginationBulletGroup& dots = *Part<PaginationBulletGroup>();
        // Goes 0, 1, 2, 3 and back to 0.
        dots.Select(dots.Page() < 3 ? dots.Page() + 1 : 0);
    }
    void SetEvening(const Act& act) { The<Interface>().SetTheme(act.IsOn ? "Dark" : "Default"); }
    // Starting a sound stops the previous one, because music is long.
    void PlaySound(const Act& act) {
        const AudioClip* clip = The<Audio>().Find(SoundRows[act.Row].Name);
        // Has to be worked out before Stop, which ends the playing it asks about. A tap on the
        // sound now playing only silences it; a tap on another one switches to that.
        const bool stops = sound.IsPlaying() && sound.Clip == clip;
        sound.Stop();
        sound.Clip = clip;
        if (!stops) sound.Play();
    }

    void PlayEffect(const Act& act) {
        // Effects are placed relative to the camera, so they appear in view wherever the map has
        // been panned.
        const Vec2 centre = The<Objects>().First<Camera>()->Owner().WorldPosition().XY();
        Object& effect = The<Templates>().Make(Effects[act.Row].Name);
        // The position stored in the template is kept as an offset from the centre of the view.
        effect.SetWorldPosition(effect.LocalPosition().XY() + centre);
        // A trail shows only behind something that moves, so such an effect is flown along a
        // curve. With the centre at (10, 6) it starts at (7.5, 3), is pulled towards (8, 11) and
        // ends at (12.5, 7).
        if (effect.Get<TrailView>()) {
            const Vec2 from = centre + Vec2{-2.5f, -3}, over = centre + Vec2{-2, 5}, to = centre + Vec2{2.5f, 1};
            The<Tweens>().Bezier<ObjectPlace>(effect, from, over, to, 1.2);
        }
        // Three seconds outlast the flight of 1.2. The reference is checked because the effect may
        // be gone by then.
        Later(Life, 3, [ref = effect.Ref()] {
            if (ref) ref->Destroy();
        });
    }

    std::vector<Widget> dots;
    Widget gift;
    AudioSource sound;
};

}  // namespace

// Members are made in this order and destroyed in reverse, so the canvas and its screen go before
// the map and the timer service that Fill uses.
struct Gallery::State {
    explicit State(const Folders& folders) : Map(folders.Generated / "worlds") {
        Screen.Fill(folders);
        // Setting this after the map is built is early enough, because items look at OnFound only
        // when tapped. The captured address stays valid as the state lives behind a unique_ptr.
        Map.OnFound = [this](const std::string& name) { Screen.Found = name; };
    }

    LocalizationService Texts;
    Provided<AppPausedService> Pauses;
    Provided<TimerService> Timers;
    Park Map;
    Canvas Screens{The<Interface>(), {.Name = "Gallery"}};
    GalleryScreen& Screen = Screens.Make<GalleryScreen>("GalleryScreen");
};

Gallery::Gallery(Engine& engine) {
    const Folders& folders = engine.Options().Folders;
    Problems problems;
    The<Templates>().Load(folders.Content / "things", problems);
    The<Templates>().Load(folders.Content / "effects", problems);
    The<Templates>().Load(folders.Content / "gallery", problems);
    // Problems in templates are logged and do not stop the gallery.
    for (const std::string& line : problems.Lines()) logger.Error("{}", line);

    Interface& interface = The<Interface>();
    Registry registry({.Views = &interface});
    RegisterWidgets(registry);
    AddPopupSamples(interface);
    interface.AddClass<LevelMedalPanel>();
    interface.AddClass<SampleCard>("HomeLevelGridElement");
    interface.AddClass<TimerView>();
    interface.AddClass<Packer>();
    interface.AddClass<GalleryScreen>("GalleryScreen");
    interface.Load({folders.Content / "interface", folders.Content / "gallery"});
    // Needs the classes and descriptions above, and comes before the sign, which is placed by the
    // camera that the map adds.
    state = std::make_unique<State>(folders);
    Object& sign = The<Templates>().Make("gallery-sign");
    sign.SetWorldPosition(The<Objects>().First<Camera>()->Owner().WorldPosition().XY());
    engine.AppStep = [] { The<Tasks>().RunMainThreadActions(); };
}

// Defined here because the unique_ptr can delete State only where its type is complete.
Gallery::~Gallery() = default;

std::string Gallery::Print() const {
    const Rect seen = The<Objects>().First<Camera>()->Seen();
    return fmt::format(R"({{"found":"{}","sees":[{:.4f},{:.4f},{:.4f},{:.4f}]}})", *state->Screen.Found, seen.Min.X,
                       seen.Min.Y, seen.Max.X, seen.Max.Y);
}
