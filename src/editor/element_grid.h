// The grid of items or shapes in a settings panel.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/view.h"

struct GridElement {
    std::string Id, Icon, Tint;
    bool IsLarge = false, IsSelected = false;
};

template <class F>
void Fields(F& f, GridElement& e) {
    f("Id", e.Id);
    f("Icon", e.Icon);
    f("Tint", e.Tint);
    f("IsLarge", e.IsLarge);
    f("IsSelected", e.IsSelected);
}

// The marker's own element comes first when the panel opens, and then stays where it is while the designer tries
// others.
void ShowGrid(List<GridElement>& grid, std::vector<GridElement> elements, std::string_view firstId,
              std::string_view selectedId);
