// Draws a picture at its object's position.
#pragma once

#include <string_view>

#include "engine/draw/sprites.h"
#include "engine/scene/object.h"

class SpriteView : public Component {
public:
    explicit SpriteView(std::string_view picture = {});

    const Sprite& Shown() const { return sprite; }
    // Returns the sprite for modification; changes show in this frame. The object sets its placement and object layer.
    Sprite& Change();
    void SetPicture(std::string_view name);

    // Cheaper ways to change what changes each frame.
    void Paint(const Color& tint, float white);
    void SetAlpha(float value) { Paint(sprite.Tint.WithAlpha(value), sprite.White); }
    // Applies an extra local transform to the picture only, for example for wind or a hop.
    void Bend(const Affine& value);

    bool IsVisible() const;  // whether a camera saw it in the last frame
    Rect Bounds() const;     // in the world

    void OnEnabled() override;
    void OnDisabled() override;
    void OnMoved() override;

private:
    friend class Stage;
    void Write();
    void Note();
    bool IsWrittenLater() const { return noted || id == SpriteId::None; }

    Sprite sprite;
    Affine bend;
    SpriteId id = SpriteId::None;
    bool noted = false, isChanged = false;
};

// For tweens: tweens.To<SpriteTint>(view, red, 0.3)
struct SpriteTint {
    using Value = Color;
    static Color Get(const SpriteView& view) { return view.Shown().Tint; }
    static void Set(SpriteView& view, Color value) { view.Change().Tint = value; }
};
struct SpriteAlpha {
    using Value = float;
    static float Get(const SpriteView& view) { return view.Shown().Tint.A; }
    static void Set(SpriteView& view, float value) { view.SetAlpha(value); }
};
struct SpriteWhite {
    using Value = float;
    static float Get(const SpriteView& view) { return view.Shown().White; }
    static void Set(SpriteView& view, float value) { view.Change().White = value; }
};
