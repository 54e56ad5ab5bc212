// Screens and popups are entities whose views cover each other: the newest of each category is on top.
#pragma once

#include <vector>

#include "ecs/entity.h"

enum class ModalCategory {
    Screen,
    Popup,
    ModalPopup,      // the app's own dialogs, above everything else
    CollectionPage,  // has no stack: its views neither cover nor are covered
};

// The last transition requested of the modal's view.
enum class ModalState { Show, Hide, Suspend, Resume };

struct Modal {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "Modal"};
};

struct ModalCategoryRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ModalCategory"};
    ModalCategory Value = {};
};

struct ModalStateRecord {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ModalState"};
    ModalState Value = {};
};

// Marks the top modal of its stack.
struct TopModal {
    static constexpr ecs::Row Row{
        .Context = In::Game, .Name = "TopModal", .Events = {{On::SelfAdded, 254}, {On::SelfRemoved, 255}}};
};

// The open modals of one category, the top one last.
struct ModalStack {
    static constexpr ecs::Row Row{
        .Context = In::App, .Name = "ModalStack", .Events = {{On::Added, 6}}, .Lookup = ecs::Lookup::One};
    ModalCategory Category = {};
    std::vector<GameEntity> Value;
};

// The modals in the order in which they last came to the top, the most recent one last.
struct ModalHistory {
    static constexpr ecs::Row Row{.Context = In::Game, .Name = "ModalHistory", .Unique = true};
    std::vector<GameEntity> Value;
};
