/*
 * Searches the props of the loaded areas by path or by place, and finds the order of a thing
 * standing among them. The search by place walks each area's tree, then sorts over all areas.
 */
#include "editor/props.h"

#include "editor/level_editor.h"
#include "engine/scene/sprite_view.h"
#include "game/map/areas/area_view.h"
#include "game/map/areas/scenery_objects.h"

namespace {

// An object that is off or belongs to a marker is skipped with everything below it.
void CollectProps(const Object& top, const Rect& world, std::vector<SpriteView*>& found) {
    for (const Object* child : top.Children()) {
        if (!child->IsOn() || child->Get<BaseLevelEditorLDElement>()) continue;
        SpriteView* sprite = child->Get<SpriteView>();
        if (sprite && sprite->Bounds().Overlaps(world)) found.push_back(sprite);
        CollectProps(*child, world, found);
    }
}

}  // namespace

Object* FindProp(const LevelEditor& editor, std::string_view path) {
    for (const auto& area : editor.LoadedAreas()) {
        if (Object* prop = FindProp(area->Root(), path)) return prop;
    }
    return nullptr;
}

std::string PathOfProp(const Object& prop) {
    return ParentPathOf(prop, prop.Up<MapAreaView>(Inactive::Include)->Owner());
}

std::vector<SpriteView*> PropsTouching(const LevelEditor& editor, const Rect& world) {
    std::vector<SpriteView*> props;
    for (const auto& area : editor.LoadedAreas()) CollectProps(*area->View().Props, world, props);
    std::ranges::stable_sort(props, std::greater(), [](const SpriteView* prop) { return prop->Shown().Order; });
    return props;
}

int OrderAmongProps(const LevelEditor& editor, const Rect& thing) {
    const std::vector<SpriteView*> props = PropsTouching(editor, thing);
    const auto isBehind = [&thing](const SpriteView* prop) { return prop->Owner().WorldPosition().Y >= thing.Min.Y; };
    // The props come frontmost first. With orders 9, 7 and 4, of which 7 and 4 stand behind, the
    // thing gets 8; with none behind, it gets 3.
    const auto behind = std::ranges::find_if(props, isBehind);
    if (behind != props.end()) return (*behind)->Shown().Order + 1;
    return props.empty() ? 0 : props.back()->Shown().Order - 1;
}
