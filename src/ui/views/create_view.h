// To show something, create an entity that names a template; its view is created later in the same frame. Pass data to
// the view as records of the entity:
//
//   CreateGamePopup("UnlockNextAreaPopup", AreaId{3});
//   CreateView("CompassView", Parent{item}, Pooled{});
//
// Destroying the entity (Set<Destroyed>(true)) destroys the view.
#pragma once

#include "ecs/contexts.h"
#include "ui/views/modal_records.h"
#include "ui/views/view_records.h"

template <class... Records>
GameEntity CreateView(std::string asset, Records... records) {
    return Game().Create(Asset{std::move(asset)}, std::move(records)...);
}

template <class... Records>
GameEntity CreateModal(ModalCategory category, CanvasType on, std::string asset, Records... records) {
    return CreateView(std::move(asset), OnCanvas{on}, Modal{}, ModalCategoryRecord{category}, std::move(records)...);
}

// Screens and popups on the game's canvas.
template <class... Records>
GameEntity CreateGameScreen(std::string asset, Records... records) {
    return CreateModal(ModalCategory::Screen, CanvasType::Game, std::move(asset), std::move(records)...);
}
template <class... Records>
GameEntity CreateGamePopup(std::string asset, Records... records) {
    return CreateModal(ModalCategory::Popup, CanvasType::Game, std::move(asset), std::move(records)...);
}

// Screens and popups on the app's canvas, above the game's.
template <class... Records>
GameEntity CreateAppScreen(std::string asset, Records... records) {
    return CreateModal(ModalCategory::Screen, CanvasType::App, std::move(asset), std::move(records)...);
}
template <class... Records>
GameEntity CreateAppPopup(std::string asset, Records... records) {
    return CreateModal(ModalCategory::Popup, CanvasType::App, std::move(asset), std::move(records)...);
}
// Opens in a stack of its own, so it neither suspends ordinary popups nor is suspended by them.
template <class... Records>
GameEntity CreateModalPopup(std::string asset, Records... records) {
    return CreateModal(ModalCategory::ModalPopup, CanvasType::App, std::move(asset), std::move(records)...);
}
