/*
 * Keeps a sprite in the stage's list in step with its object. Changes and moves only note the view
 * in the stage's `changed` list, and the stage calls Write for each noted view before it culls.
 * Paint and Bend go straight to the sprite list when no later write would carry their values.
 */
#include "engine/scene/sprite_view.h"

#include "base/core/the.h"
#include "engine/draw/picture.h"
#include "engine/scene/stage.h"

SpriteView::SpriteView(std::string_view picture) {
    if (!picture.empty()) sprite.Picture = The<Pictures>().Find(picture);
}

// The view is marked at the call, so call it again for each change instead of keeping the
// reference.
Sprite& SpriteView::Change() {
    isChanged = true;
    Note();
    return sprite;
}

void SpriteView::SetPicture(std::string_view name) { Change().Picture = The<Pictures>().Find(name); }

void SpriteView::Paint(const Color& tint, float white) {
    if (sprite.Tint == tint && sprite.White == white) return;
    sprite.Tint = tint;
    sprite.White = white;
    // With a change pending, Write passes on the whole sprite, tint included. Without an id,
    // OnEnabled does so.
    if (id != SpriteId::None && !isChanged) The<Stage>().sprites.Paint(id, tint, sprite.Grey, white);
}

void SpriteView::Bend(const Affine& value) {
    bend = value;
    if (!IsWrittenLater()) The<Stage>().sprites.Place(id, Owner().World() * value);
}

void SpriteView::OnEnabled() {
    const Object& owner = Owner();
    sprite.Placement = owner.World() * bend;
    sprite.Depth = -owner.WorldPosition().Z;
    sprite.ObjectLayer = static_cast<std::uint8_t>(owner.Layer());
    id = The<Stage>().sprites.Add(sprite);
    isChanged = false;
}

void SpriteView::OnDisabled() {
    Stage& stage = The<Stage>();
    stage.sprites.Remove(id);
    id = SpriteId::None;
    // Leaves a null, which the stage skips, so that the list never holds a view that is gone.
    if (noted) std::ranges::replace(stage.changed, this, static_cast<SpriteView*>(nullptr));
    noted = false;
}

void SpriteView::OnMoved() { Note(); }

void SpriteView::Note() {
    if (noted || id == SpriteId::None) return;
    noted = true;
    The<Stage>().changed.push_back(this);
}

void SpriteView::Write() {
    const Object& owner = Owner();
    const float depth = -owner.WorldPosition().Z;
    const auto layer = static_cast<std::uint8_t>(owner.Layer());
    SpriteList& sprites = The<Stage>().sprites;
    sprite.Placement = owner.World() * bend;
    // Only a change of the sprite or its object layer needs the full update; a plain move sends
    // the placement, and the depth if it differs.
    if (isChanged || layer != sprite.ObjectLayer) {
        sprite.Depth = depth;
        sprite.ObjectLayer = layer;
        isChanged = false;
        sprites.Change(id, sprite);
        return;
    }
    sprites.Place(id, sprite.Placement);
    if (depth != sprite.Depth) sprites.SetDepth(id, sprite.Depth = depth);
}

bool SpriteView::IsVisible() const { return id != SpriteId::None && The<Stage>().sprites.IsVisible(id); }

Rect SpriteView::Bounds() const {
    // Brings the sprite up to date at once. `noted` stays set because the view is still in the
    // stage's list.
    if (noted) const_cast<SpriteView*>(this)->Write();
    return id == SpriteId::None ? Rect{} : The<Stage>().sprites.Bounds(id);
}
