// The one popup and the one countdown button that all offers for money share. OfferPresentation holds what differs.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/math/math.h"
#include "ecs/entity.h"
#include "ui/texts/durations.h"

class Registry;
struct ProductData;

struct OfferPresentation {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "OfferPresentation"};
    const ProductData* Product = nullptr;
    std::string HeaderImage = {}, PackName = {};
    std::string Description = {};  // a text, or after @ the key of one
    std::string Inset = {};        // an optional picture in the header
    float PercentageOff = 0;       // of a price that is only shown; 0 shows no discount
    std::optional<Color> BackgroundColor = {}, TextColor = {};

    std::string EntryPoint = {};
    std::string StartSound = {};  // empty: none

    // Without it the offer has no countdown. It returns nothing while the offer does not run.
    std::function<std::optional<TimeSpan>()> TimeLeft = {};
    DurationFormat PopupCountdown = DurationFormat::OfferPopup, ButtonCountdown = DurationFormat::OfferButton;
    bool ClosesWhenOver = false;  // otherwise the popup stays and says that the offer has ended

    std::function<void()> OnDeclined = {};  // runs if the player closes the popup while the store is reachable
};

// On the entity of a button of the HUD, together with an OfferPresentation.
struct OfferButton {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "OfferButton"};
    std::function<void()> Open;
};

// The button is playing its closing animation, and no longer counts as its offer's button.
struct ViewBeingDestroyed {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ViewBeingDestroyed"};
};

constexpr const char* StarterPackPopup = "StarterPackOfferPopup";
constexpr const char* ExpirableOfferPopup = "Trovara ExpirableSpecialOfferPopup";
constexpr const char* AlmostTherePopup = "Trovara AlmostThereSpecialOfferPopup";
constexpr const char* TimeLimitedOfferPopup = "TimeLimitedOfferPopup";

void ShowOfferPopup(std::string templateName, OfferPresentation offer);

// The button is on the HUD of each map for which `isShown` holds, unless the map has a timer.
GameEntity SpawnOfferButton(OfferPresentation offer, std::function<void()> open, std::function<bool()> isShown = {});
void DespawnOfferButton(GameEntity button);
int ShownOfferButtonsCount();

void RegisterOfferViews(Registry& registry);
