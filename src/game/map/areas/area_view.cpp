#include "game/map/areas/area_view.h"

#include "app/config/config.h"
#include "game/content/trovara_config.h"

Rect MapAreaView::Bounds() const {
    return Rect::Around(Owner().WorldPosition().XY(), Config<TrovaraConfig>().AreaSize);
}
