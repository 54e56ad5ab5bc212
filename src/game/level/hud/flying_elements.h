// Plays the flights described in flying_records.h.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/containers/resetable_object_pool.h"
#include "ecs/reactive.h"
#include "game/economy/flights/flying_elements_service.h"
#include "ui/views/ui_view.h"

struct ItemData;

FlyingElementInfo FlyingItem(const ItemData& item);  // with the timing used for items
GameEntity SpawnFlyingItem(std::string_view itemId, FlyingElementInfo info, std::string customId = {});

int FindsInTheAir();  // only the map's own items
int FindsInTheAir(std::string_view itemId);
void EndItemFlights();  // cancels them without a landing

// Owns the layer on which flights are drawn, and raises FlyingAnimationPrepare for each new flight.
class InitializeFlyingElementsSystem : public Reactive {
public:
    InitializeFlyingElementsSystem();
    void Initialise();
};

class FlyingElementView : public View {
public:
    Value<std::string> Picture;
    Widget Icon, Shine;
    void Describe(Names& names) override { names("Picture", Picture)("Icon", Icon)("Shine", Shine); }
};

class FlyingElementsSpawnerView : public UiView {
public:
    FlyingElementsSpawnerView();
    ~FlyingElementsSpawnerView() override;
    void OnFrame() override;

private:
    struct Flight;

    void OnLinked() override;
    void Prepare(GameEntity entity);
    void Begin(Flight& flight);
    void Place(Flight& flight, float way);
    void Land(Flight& flight);
    void Finish(Flight& flight);
    Vec2 TargetOf(Flight& flight) const;
    static bool IsSeen(const Flight& flight);

    std::vector<std::unique_ptr<Flight>> flights;
    ResetableObjectPool<FlyingElementView*> pool;
    std::vector<Quad> quads;
};
