// Creates the world objects of an area's scenery.
#pragma once

#include <string>
#include <vector>

#include "game/model/levels/area_scenery.h"

class Object;

// Adds the object "Background". With `isMirrored`, an upside-down copy fills the space below it, under the bottom
// panel, which is visible while a popup hides the panel.
void LayGround(Object& area, const std::string& picture, bool isMirrored);

// Places the thing as authored, in the same sorting layer as the hidden items.
Object& AddSceneryThing(Object& parent, const SceneryThing& thing);

// Reports mistakes in the settings to the log.
Object& AddSceneryLights(Object& parent, const AreaScenery& scenery);  // returns their common parent
void AddSceneryComponents(Object& to, const ComponentRecords& components);

// Finds a prop of this area's object by a placement's Parent, such as "/Area park/Props/tree 120,340". Returns null if
// the path names another area or no prop.
Object* FindProp(Object& area, std::string_view parent);
std::string ParentPathOf(const Object& prop, const Object& area);
// The object whose children move with the prop.
Object& CarrierOf(Object& prop);

// How many of an area's props are built in one frame, so that the area takes about `maxFrames` frames. Four of those
// are left for its ground; if no others remain, all props are built at once.
int PropsPerFrame(int props, int maxFrames);

// A landmark is one of the largest things of an area together with its moving parts. It identifies the area while it is
// locked.
using Landmark = std::vector<SceneryThing>;
std::vector<Landmark> LandmarksOf(const AreaScenery& scenery, int most);
