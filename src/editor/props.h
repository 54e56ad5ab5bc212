// The props of the areas on screen, which can carry markers.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class LevelEditor;
class Object;
class SpriteView;
struct Rect;

Object* FindProp(const LevelEditor& editor, std::string_view path);
std::string PathOfProp(const Object& prop);
std::vector<SpriteView*> PropsTouching(const LevelEditor& editor, const Rect& world);  // the frontmost first
// The order of a thing that stands on the ground there: props that stand farther down the map hide it.
int OrderAmongProps(const LevelEditor& editor, const Rect& thing);
