// The magnifying glass shows one item: the camera glides to it, and it gets a circle. The mode of the map decides which
// item that is, through GameModeData::MagnifyingGlassBehavior.
#pragma once

#include "ecs/entity.h"
#include "ecs/feature.h"

struct GameModeData;

class IMagnifyingGlassBehavior {
public:
    virtual ~IMagnifyingGlassBehavior() = default;
    virtual bool CanBeUsed() const = 0;
    virtual void Execute() const = 0;
};

// A mode derives from this class and supplies the search.
class BaseMagnifyingGlassBehavior : public IMagnifyingGlassBehavior {
public:
    bool CanBeUsed() const override { return bool(FindHintTargetEntity()); }
    void Execute() const override;

protected:
    virtual GameEntity FindHintTargetEntity() const = 0;  // null if there is nothing to show
    virtual void ShowHintTarget(GameEntity target) const;
};

class DefaultMagnifyingGlassBehavior : public BaseMagnifyingGlassBehavior {
private:
    GameEntity FindHintTargetEntity() const override;
};
template <class F>
void Fields(F&, DefaultMagnifyingGlassBehavior&) {}

const IMagnifyingGlassBehavior& MagnifyingGlassBehaviorOf(const GameModeData& mode);

class MagnifyingGlassFeature : public Feature {
public:
    MagnifyingGlassFeature();
};
