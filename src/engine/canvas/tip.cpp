// Tooltips. Their look is the theme's "Tip" template, with an arrow below that points at the target.
#include <algorithm>

#include "engine/canvas/runtime.h"

namespace canvas {

View* Runtime::ShowTip(Node& target, std::string_view text, std::string_view templateName) {
    CloseTip();
    if (!Templates->Has(templateName) || !IsSeen(target)) return nullptr;
    Sheet& sheet = *target.Instance->Sheet;
    View& view = sheet.Canvas.Make(templateName);
    Tip = view.Root();
    TipTarget = Widget(&target);
    Instance& instance = *Tip.Get()->Instance;
    if (const int slot = instance.Prototype->FindSlot("Text"); slot >= 0)
        instance.Receive(static_cast<std::uint16_t>(slot), ToBoundValue(std::string(text)));
    PlaceTip();
    Tip.Get()->Squeeze = 0.8f;
    Animations.StartTransition(*Tip.Get(), Transition::Effect::Squeeze, {1, 0}, Theme.TransitionOf("release"));
    return &view;
}

void Runtime::CloseTip() {
    if (Node* const tip = std::exchange(Tip, {}).Get()) tip->Instance->Sheet->Canvas.End(*tip->Instance->View);
}

// Places the tooltip above its target and within the screen. The arrow stays over the target's centre.
void Runtime::PlaceTip() {
    Node *const tip = Tip.Get(), *const target = TipTarget.Get();
    if (!tip) return;
    if (!target || !IsSeen(*target)) return CloseTip();
    constexpr float Edge = 24, Above = 28;
    Sheet& sheet = *tip->Instance->Sheet;
    LayOut(sheet);
    const Rect thing = BoundsOf(*target);
    const float middle = thing.Centre().X, half = tip->Width / 2;
    const float centre = std::clamp(middle, Edge + half, std::max(sheet.Size.X - Edge - half, Edge + half));
    Tip.PlaceAt({centre, thing.Max.Y + Above}, {0.5f, 0});
    if (const int pointer = tip->Instance->Prototype->FindNode("Pointer"); pointer >= 0) {
        const float reach = std::max(half - 40, 0.0f);
        tip->Instance->Root[pointer].Shift.X = std::clamp(middle - centre, -reach, reach);
    }
    RequestRepaint(*tip);
}

}  // namespace canvas
