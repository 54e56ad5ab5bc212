/*
 * Keeps a mask's object at the place its entity gives, and can draw the mask's shape in a colour
 * for the level editor. With an entity, OnLinked and its listeners apply parent, position, angle
 * and scale through Place. Without one, the editor calls Setup and the setters instead.
 */
#include "game/map/areas/mask_view.h"

#include "engine/scene/collider.h"
#include "engine/scene/sprite_view.h"
#include "game/map/placement_records.h"
#include "game/model/levels/level_design.h"

void MaskView::OnLinked() {
    if (Collider* collider = Owner().Get<Collider>()) collider->SetEnabled(false);
    Place();
    // A change of the angle or scale alone does not call Place; they are applied along with the
    // next change of position or parent.
    Listeners.On<SelfAdded<LocalPosition3>>(LinkedEntity(), [this] { Place(); });
    Listeners.On<SelfAdded<MapParent>>(LinkedEntity(), [this] { Place(); });
}

void MaskView::Place() {
    const GameEntity mask = LinkedEntity();
    if (Object* parent = mask.Get<MapParent>().Value.Get()) Owner().SetParent(parent, Keep::Local);
    Owner().SetLocal({.Position = mask.Get<LocalPosition3>().Value,
                      .Angles = {0, 0, mask.Get<Angle>().Value},
                      .Scale = Vec3(mask.Get<Scale>().Value, 1)});
}

void MaskView::Setup(const LevelMaskInfo& mask) {
    SetScale(mask.Scale.X, mask.Scale.Y);
    SetAngle(mask.Angle);
}

void MaskView::SetColor(Color color) { Highlight().Get<SpriteView>()->Change().Tint = color; }

void MaskView::SetShown(bool isShown) {
    Highlight().SetActive(isShown);
    if (Collider* collider = Owner().Get<Collider>()) collider->SetEnabled(isShown);
}

Object& MaskView::Highlight() {
    // The child is made at the first use, so SetColor and SetShown work in either order on the
    // same one. It copies the picture of the mask's own sprite, if there is one.
    if (Object* made = Owner().Find("Highlight")) return *made;
    Object& highlight = Owner().NewChild("Highlight");
    Sprite& sprite = highlight.Add<SpriteView>().Change();
    if (const SpriteView* shape = Owner().Get<SpriteView>()) sprite.Picture = shape->Shown().Picture;
    sprite.Layer = SortingLayer::AboveAll;
    return highlight;
}
