// The scene's lighting and physics settings. The maps are flat pictures: they take the ambient colour, but have no
// depth for fog and reflections, and nothing on them falls.
#pragma once

#include "base/math/math.h"

enum class FogMode { Linear = 1, Exponential, ExponentialSquared };

struct LightingConfig {
    bool UseDirectionalLight = false;  // adds the thing "Trovara Directional Light", or that of another game
    Color AmbientColor;

    // Read and shown, but without an effect.
    bool Fog = false;
    Color FogColor;
    ::FogMode FogMode = ::FogMode::Linear;
    float Density = 0, FogStart = 0, FogEnd = 0, ReflectionIntensity = 0;
};
template <class F>
void Fields(F& f, LightingConfig& c) {
    f("UseDirectionalLight", c.UseDirectionalLight);
    f("AmbientColor", c.AmbientColor);
    f("Fog", c.Fog);
    f("FogColor", c.FogColor);
    f("FogMode", c.FogMode);
    f("Density", c.Density);
    f("FogStart", c.FogStart);
    f("FogEnd", c.FogEnd);
    f("ReflectionIntensity", c.ReflectionIntensity);
}

struct PhysicsConfig {
    // Read and shown, but without an effect.
    Vec3 Gravity3D;
    Vec2 Gravity2D;
};
template <class F>
void Fields(F& f, PhysicsConfig& c) {
    f("Gravity3D", c.Gravity3D);
    f("Gravity2D", c.Gravity2D);
}
