// How something is shown: an entity is made that names a template, and its view is there later in the same frame. What
// the view needs to know travels as records of the entity:
//
//     CreateGamePopup("UnlockNextAreaPopup", AreaId{3});
//     CreateView("CompassView", Parent{item}, Pooled{});
//
// The entity's end (Set<Destroyed>(true)) ends the view.
#pragma once

#include "ecs/contexts.h"
#include "ui/modals/modal_records.h"
#include "ui/views/view_records.h"

template <class... Records>
GameEntity CreateView(std::string asset, Records... records) {
    return The<GameContext>().Create(Asset{std::move(asset)}, std::move(records)...);
}

template <class... Records>
GameEntity CreateModal(ModalCategory category, CanvasType on, std::string asset, Records... records) {
    return CreateView(std::move(asset), OnCanvas{on}, Modal{}, ModalCategoryRecord{category}, std::move(records)...);
}

// Of the game that is played.
template <class... Records>
GameEntity CreateGameScreen(std::string asset, Records... records) {
    return CreateModal(ModalCategory::Screen, CanvasType::Game, std::move(asset), std::move(records)...);
}
template <class... Records>
GameEntity CreateGamePopup(std::string asset, Records... records) {
    return CreateModal(ModalCategory::Popup, CanvasType::Game, std::move(asset), std::move(records)...);
}

// Of the app, over all that belongs to the game.
template <class... Records>
GameEntity CreateAppScreen(std::string asset, Records... records) {
    return CreateModal(ModalCategory::Screen, CanvasType::App, std::move(asset), std::move(records)...);
}
template <class... Records>
GameEntity CreateAppPopup(std::string asset, Records... records) {
    return CreateModal(ModalCategory::Popup, CanvasType::App, std::move(asset), std::move(records)...);
}
// Covers no other popup and is covered by none.
template <class... Records>
GameEntity CreateModalPopup(std::string asset, Records... records) {
    return CreateModal(ModalCategory::ModalPopup, CanvasType::App, std::move(asset), std::move(records)...);
}
