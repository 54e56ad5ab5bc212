/*
 * Draws the running tutorial from the TutorialShown record on each frame and turns taps into
 * changes of the game's records. OnFrame copies the record into the bound values, asks Spot for
 * the target's rectangle and passes it on to the veil and the hands; an empty rectangle stands for
 * a target that can't be seen. No step is advanced from here: GoOn clears the offer that a waiting
 * step polls, and Stop removes ActiveTutorial. The popup view is independent of that flow and
 * takes its texts from the mode of the current map.
 */
#include "game/level/tutorial/tutorial_screen.h"

#include <cmath>
#include <numbers>

#include "base/core/log.h"
#include "base/text/text.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/interface.h"
#include "engine/scene/camera.h"
#include "engine/tween/tween.h"
#include "game/level/hud/bottom_panel.h"
#include "game/level/hud/mode_colors.h"
#include "game/level/tutorial/tutorial_records.h"
#include "game/map/camera/camera_service.h"
#include "game/map/map_service.h"
#include "game/model/modes/game_mode_data.h"
#include "game/model/progression/game_mode_rules.h"
#include "game/model/worlds/world_data.h"
#include "ui/texts/localization.h"
#include "ui/views/world_view.h"

namespace {

const Logger logger{"Tutorial"};

constexpr float ThingSize = 190, Margin = 14, Softness = 18, Corner = 40;  // of the hole round what is pointed at
// At 1.6 a second, a tint of 0.8 takes half a second to appear.
constexpr float TintPerSecond = 1.6f, HandHeight = 174;

// How far a hand is on its way there and back.
float Swing(double seconds, double period) {
    // Goes from 0 to 1 in half a period and back to 0 in the other half. With a period of 1.2, 0.6
    // seconds give 1.
    return static_cast<float>(0.5 - 0.5 * std::cos(seconds / period * 2 * std::numbers::pi));
}

}  // namespace

void TutorialScreen::Describe(Names& names) {
    names("Picture", Picture)("IsSpeaking", IsSpeaking)("IsHigh", IsHigh)("BlocksInput", BlocksInput);
    names("OffersSpot", OffersSpot)("OffersAll", OffersAll);
    names("Veil", veil)("Ring", ring)("Hand", hand)("OtherHand", otherHand)("Mouse", mouse)("Wheel", wheel)(
        "SpotButton", spotButton);
    names("Bubble", bubble)("Words", words);
    names("GoOn", &TutorialScreen::GoOn)("Stop", &TutorialScreen::Stop);
}

// Applies the record at once, so the bound values don't keep their defaults until the next frame.
void TutorialScreen::OnLinked() { OnFrame(); }

const TutorialShown& TutorialScreen::Shown() const { return LinkedEntity().Get<TutorialShown>(); }

void TutorialScreen::OnFrame() {
    if (!LinkedEntity() || !LinkedEntity().Has<TutorialShown>()) return;  // it has just ended
    const TutorialShown& shown = Shown();
    Picture = shown.Picture;
    IsHigh = shown.IsHigh;
    BlocksInput = shown.BlocksInput;
    OffersSpot = shown.Offer == TutorialOffer::OnSpot;
    OffersAll = shown.Offer == TutorialOffer::Anywhere;
    // Speaks only when the key changes; otherwise the bubble's entrance would restart on every
    // frame.
    if (said != shown.Text) Speak(shown.Text);

    if (checkedElement != shown.Element) CheckElement(shown.Element);

    // While a target cannot be seen the screen stays clear, so that the player can look for it.
    const Rect spot = Spot();
    const float wanted = shown.HasTarget && spot.Width() <= 0 ? 0 : shown.Tint;
    const float step = TintPerSecond * The<Clock>().UnscaledDelta();
    // The clamp limits the change per frame and still lands exactly on the wanted tint once less
    // than one step is left. Unscaled time keeps the fade independent of the game's speed.
    tint += std::clamp(wanted - tint, -step, step);
    veil.SetAlpha(tint);
    if (spot.Width() > 0) PointAt(spot);
    // The hole is closed only for a tint without a target. During a fade-out it stays where it
    // was, so the target isn't covered while the veil is still visible.
    if (!shown.HasTarget && wanted > 0) veil.SetHole({}, 0, 0);
    MoveHands(spot);
}

void TutorialScreen::CheckElement(const std::string& id) {
    checkedElement = id;
    // Only reports the missing id. Spot looks the widget up again on each frame, so one that
    // appears later is still pointed at.
    if (!id.empty() && !The<Interface>().FindById(id)) logger.Error("Can't find UiElementId {}", id);
}

void TutorialScreen::Speak(const std::string& key) {
    said = key;
    // Each new text starts the hand's motion from the beginning.
    pointing = 0;
    IsSpeaking = !key.empty();
    if (key.empty()) return backEntry.reset();

    // The entry that stops the tutorial exists only while a text is shown. A following text
    // replaces the entry of the one before.
    backEntry.emplace(*this, [this] { Stop(); });
    words.SetKey(key);
    // The tweens name only their end values, so the starting ones have to be set first.
    bubble.SetAlpha(0);
    bubble.SetScale(0.8f);
    The<Tweens>().To<WidgetAlpha>({WhileLinked, bubble}, 1, 0.2).On(Time::Real);
    The<Tweens>().To<WidgetScale>({WhileLinked, bubble}, {1, 1}, 0.36).Curve(ease::OutBack).On(Time::Real);
}

Rect TutorialScreen::Spot() const {
    const TutorialShown& shown = Shown();
    // An entity takes precedence over a widget id. Its view in the world is tried first and gives
    // a square of 190 units round the item; failing that, its card gives its own bounds plus the
    // margin.
    if (shown.Thing) {
        if (const auto* thing = ViewOf<WorldView>(shown.Thing)) {
            const Vec2 middle = OwnCanvas().FromScreen(MapCamera().ToScreen(thing->Owner().WorldPosition().XY()));
            return Rect{middle, middle}.Grown(ThingSize / 2);
        }
        const auto* card = ViewOf<UiView>(shown.Thing);
        return card && card->Root().IsSeen() ? OwnCanvas().BoundsOf(card->Root()).Grown(Margin) : Rect{};
    }
    const Widget element = shown.Element.empty() ? Widget() : The<Interface>().FindById(shown.Element);
    return element.IsSeen() ? OwnCanvas().BoundsOf(element).Grown(Margin) : Rect{};
}

bool TutorialScreen::IsOnMap() const {
    const GameEntity thing = Shown().Thing;
    return thing && ViewOf<WorldView>(thing);
}

void TutorialScreen::PointAt(const Rect& spot) {
    // Half of ThingSize equals half the side of the square from Spot, which makes the hole round
    // an item a circle. Cards and widgets get rounded corners.
    veil.SetHole(spot, IsOnMap() ? ThingSize / 2 : Corner, Softness);
    spotButton.PlaceAt(spot.Centre());
}

// The hand does what the player is to do.
void TutorialScreen::MoveHands(const Rect& spot) {
    pointing += The<Clock>().UnscaledDelta();
    const bool hasSpot = spot.Width() > 0;
    // The bubble and the hand's resting place are shifted by the same half of the side panel's
    // room, so they stay in line with each other.
    const Vec2 beside{SidePanelRoom() / 2, 0};
    bubble.SetShift(beside);
    Vec2 middle = hasSpot ? spot.Centre() : OwnCanvas().Size() * Vec2{0.5f, 0.52f} + beside;
    const TutorialHand does = Shown().Hand;
    ring.Show(does == TutorialHand::Taps && IsOnMap());
    if (hasSpot) ring.PlaceAt(middle);
    mouse.Show(does == TutorialHand::TurnsWheel);
    // The wheel replaces both hands, which are hidden here because the return skips the lines that
    // would otherwise update them.
    if (does == TutorialHand::TurnsWheel) {
        hand.Hide();
        otherHand.Hide();
        mouse.PlaceAt(middle);
        return wheel.SetShift({0, Lerp(-16.0f, 16.0f, Swing(pointing, 1.2))});
    }
    // A tapping hand needs a target to press on. Drags and pinches can be shown without one, at
    // the resting place.
    hand.Show(does != TutorialHand::None && (does != TutorialHand::Taps || hasSpot));
    otherHand.Show(does == TutorialHand::Pinches);

    Vec2 away;
    // The turn is cleared on each frame, since only a low target sets it below and the next target
    // may be higher up.
    hand.SetTurn(0);
    if (does == TutorialHand::Taps) {
        // The fingertip presses on the middle of the target. A target low on the screen is pointed at from above.
        const float lifted = Swing(pointing, 0.9);
        away = Vec2{8, -11} * lifted;
        // Below 174 + 100 = 274 units the hand is turned round and moved to the target's upper
        // edge, from where it swings between 12 and 42 units away. The ring was placed before this
        // change, so it stays on the centre.
        if (middle.Y < HandHeight + 100) {
            hand.SetTurn(180);
            middle.Y = spot.Max.Y;
            away = Vec2{0, 12} + Vec2{0, 30} * lifted;
        }
        ring.SetScale(1 + 0.12f * lifted);
    } else if (does == TutorialHand::Drags) {
        away = {0, Lerp(-190.0f, 190.0f, Swing(pointing, 2.4))};  // a wide window sees all across
    } else if (does == TutorialHand::Pinches) {
        // The two hands get opposite offsets from the same middle, so they move apart and together
        // symmetrically.
        away = Vec2{1, 0.4f} * Lerp(45.0f, 170.0f, Swing(pointing, 2));
    }
    hand.PlaceAt(middle + away);
    otherHand.PlaceAt(middle - away);
    otherHand.SetScale(Vec2{-1, 1});
}

// WaitArrowClick polls for this value, so this is what lets the tutorial continue.
void TutorialScreen::GoOn() { Game().Get<TutorialShown>().Offer = TutorialOffer::None; }

// The record may already be gone, because the end of a Lesson removes it too.
void TutorialScreen::Stop() { Game().RemoveIfPresent<ActiveTutorial>(); }

void TutorialPopupView::Describe(Names& names) {
    names("Title", Title)("Description", Description)("Icon", Icon)("Start", &TutorialPopupView::Start);
    names("Picture", Picture)("TitleColor", TitleColor)("Fill", Fill);
}

void TutorialPopupView::OnLinked() {
    const MapData* map = CurrentMap();
    if (!map) return Close();
    const GameModeData& mode = ModeOf(*map);
    // A map's own name is used only if its mode isn't special and the override isn't empty.
    // Otherwise the title comes from the mode's text key.
    const bool isNamedByMap = !IsSpecial(mode.Type) && !map->MapNameOverride.empty();
    Title = isNamedByMap ? LocalizedNameOverride(*map) : "@" + TextKey(mode);
    TitleColor = ToText(mode.NameLabelColor);
    Fill = FillOf(mode);
    // The listener below keeps this function, which holds the mode by reference, so the mode's
    // data must outlive the subscription. The description is built again with each added
    // LocalizationRecord, while the other values are set once.
    const auto describe = [this, &mode] {
        Description =
            mode.TutorialDescription.empty() ? "@" + TextKey(mode, "Text") : TutorialDescriptionFormatted(mode);
    };
    describe();
    Listeners.On<Added<LocalizationRecord>>(The<AppContext>(), describe);
    Icon = mode.Icon.Key;
    Picture = map->MapIconOverrideRef.Key;
}

void TutorialPopupView::Start() {
    // The mode is marked before the popup closes. Without a current map it just closes.
    if (const MapData* map = CurrentMap()) SetTutorialComplete(ModeOf(*map));
    Close();
}
