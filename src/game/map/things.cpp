#include "game/map/things.h"

#include "engine/scene/templates.h"
#include "game/map/item_view.h"

void AddMapThings(Templates& templates) { templates.AddClass<CollectableView>("CollectableView"); }
