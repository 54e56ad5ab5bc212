/*
 * Fills the grid with firstId's element in front; if that id is missing, it logs an error and
 * leaves the grid alone.
 */
#include "editor/element_grid.h"

#include "base/records/fields.h"
#include "editor/level_editor.h"

void ShowGrid(List<GridElement>& grid, std::vector<GridElement> elements, std::string_view firstId,
              std::string_view selectedId) {
    const auto first = std::ranges::find(elements, firstId, &GridElement::Id);
    if (first == elements.end()) return EditorLog.Error("Can't find item '{}' in grid.", firstId);
    // With A, B, C and first at C, this gives C, A, B.
    std::rotate(elements.begin(), first, first + 1);
    for (GridElement& element : elements) element.IsSelected = element.Id == selectedId;
    grid.Show(std::move(elements));
}
