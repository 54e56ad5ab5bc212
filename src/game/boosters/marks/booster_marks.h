// Shows on an item that the compass, a dart or the lantern has chosen it. In the template of an item this component
// stands beside CollectableMarks, which does the drawing.
#pragma once

#include "ui/views/world_view.h"

class CollectableMarks;

class BoosterMarks : public WorldView {
public:
    void OnLinked() override;

private:
    CollectableMarks& Marks() const;
};
