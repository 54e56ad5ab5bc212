// Keeps the camera's intended view inside the safe area, on screens of any aspect ratio.
#pragma once

#include "ecs/subscriptions.h"
#include "engine/scene/object.h"

struct SafeAreaRecord;
class Templates;

class SafeAreaCamera : public Component {
public:
    explicit SafeAreaCamera(float aspect) : aspect(aspect) {}
    void OnStart() override;

private:
    void Fit(const SafeAreaRecord& area);

    const float aspect;  // width / height of the intended view
    float halfHeight = 0;
    Vec3 position;
    Subscriptions listeners{Life};
};

void AddSafeAreaCamera(Templates& templates);
