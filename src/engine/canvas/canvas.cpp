/*
 * Manages the views on one canvas and the scale between screen pixels and its units. A Sheet holds
 * the shared state: the views it owns, a ground node as the parent of their roots, the size and
 * the scale. Add creates a view, Move hands it to another owner, and End defers its removal
 * through the runtime. Ownership and the node tree are separate structures, so changes must keep
 * both in step. The canvas is also listed in runtime.Sheets by order, from construction until its
 * destructor.
 */
#include "engine/canvas/canvas.h"

#include <algorithm>
#include <cmath>

#include "base/core/log.h"
#include "base/text/did_you_mean.h"
#include "engine/canvas/runtime.h"
#include "engine/scene/lifecycle.h"

using canvas::Instance;
using canvas::Node;

static Logger logger{"Canvas"};

// With the default reference, a 1920x1080 window gives min(1.78, 1080 / 1536), about 0.70, where
// the full height would give 0.56.
float Scaler::ScaleFor(Vec2 pixels) const {
    const Vec2 scale{pixels.X / Reference.X, pixels.Y / Reference.Y};
    const bool isTurned = pixels.X > pixels.Y && Reference.X < Reference.Y;
    // The mean of both sides would be much too large on a landscape screen.
    const bool isMean = Match > 0 && Match < 1;
    if (Match == Fit || (isMean && isTurned)) {
        return std::min(scale.X, isTurned ? pixels.Y / LandscapeHeight : scale.Y);
    }
    // Blending logarithms treats enlarging and shrinking alike: scales of 2 and 0.5 at Match 0.5
    // give 1, where a plain average gives 1.25.
    return std::exp2(Lerp(std::log2(scale.X), std::log2(scale.Y), Match));
}

Canvas::Canvas(Interface& interface, CanvasSettings settings)
    : runtime(*interface.runtime), settings(std::move(settings)), sheet(std::make_unique<canvas::Sheet>(*this)) {
    // The ground is an instance without a template, so it points to this static prototype, which
    // outlives the canvases.
    static const canvas::Prototype Bare{.Name = "canvas", .Nodes = {Node{.Layout = canvas::LayoutKind::Stack}}};
    Instance& ground = sheet->Ground;
    ground.Runtime = &runtime;
    ground.Prototype = &Bare;
    ground.Sheet = sheet.get();
    ground.Root = runtime.Nodes.Take(Bare.Nodes);
    ground.Root->Instance = &ground;
    // The parameter has been moved from, so the member is read through `this`. Both calls need the
    // ground: SetOrder lists the sheet in the runtime, and Fit requests a layout of its root.
    SetOrder(this->settings.Order);
    Fit();
}

Canvas::~Canvas() {
    while (!sheet->Views.empty()) {
        // The view leaves the list before it ends, so the loop moves on whatever End does. The
        // ground node is given back after the views, whose roots lie under it.
        const std::unique_ptr<Instance> last = std::move(sheet->Views.back());
        sheet->Views.pop_back();
        runtime.End(*last);
    }
    runtime.Nodes.GiveBack(sheet->Ground.Root, 1);
    std::erase(runtime.Sheets, sheet.get());
}

// --- views

View& Canvas::Add(std::string_view name, Widget parent, bool shown) {
    const canvas::Prototype* prototype = runtime.FindPrototype(name);
    if (!prototype) {
        // An unknown name is logged here with a suggestion. A template that exists but has no
        // prototype gets the placeholder without a message from this method.
        if (!runtime.Templates->Has(name)) {
            logger.Error("there is no template '{}'{}", name, DidYouMean(name, runtime.Templates->Names()));
        }
        prototype = runtime.Templates->Placeholder(name);
    }
    Node* const frame = parent ? parent.Get() : sheet->Ground.Root;
    // Views directly on the ground have no outer instance and belong to the sheet; others belong
    // to the instance around their parent.
    Instance* const outer = frame == sheet->Ground.Root ? nullptr : frame->Instance;
    auto& home = outer ? outer->Parts : sheet->Views;
    home.push_back(runtime.Make(*prototype, *frame->Instance->Sheet, *frame, outer, true));
    Instance& instance = *home.back();
    instance.Root->Shown = shown;
    // Open begins in the Away pose so that TakePose has a change to play, while Make begins in
    // Shown.
    instance.View->pose = shown ? Pose::Shown : Pose::Away;
    runtime.SwitchViews(*instance.Root);
    return *instance.View;
}

View& Canvas::Make(std::string_view name, Widget parent) { return Add(name, parent, true); }

View& Canvas::Open(std::string_view name) {
    View& view = Add(name, {}, false);
    view.TakePose(Pose::Shown);
    return view;
}

// The owner follows from Outer and Sheet, so take an instance out before changing either, and look
// up its new home afterwards.
static std::vector<std::unique_ptr<Instance>>& HomeOf(Instance& instance) {
    return instance.Outer ? instance.Outer->Parts : instance.Sheet->Views;
}

// The instance must be in its home list, as the result of the search is used unchecked. With two
// inner templates, taking out entry 1 leaves a null there, while entry 2 is erased.
static std::unique_ptr<Instance> TakeOut(Instance& instance) {
    auto& home = HomeOf(instance);
    const auto found =
        std::find_if(home.begin(), home.end(), [&](const auto& part) { return part.get() == &instance; });
    std::unique_ptr<Instance> taken = std::move(*found);
    // Parts from the template are indexed by position, so their entries are not erased.
    const bool isOfTemplate =
        instance.Outer &&
        found - home.begin() < static_cast<std::ptrdiff_t>(instance.Outer->Prototype->InnerTemplates.size());
    if (!isOfTemplate) home.erase(found);
    return taken;
}

static void SetSheet(Instance& instance, canvas::Sheet& sheet) {
    instance.Sheet = &sheet;
    instance.ForEachInside([&](Instance& inner) { SetSheet(inner, sheet); });
}

void Canvas::Move(View& view, Widget parent) {
    Instance& instance = view.OwnInstance();
    Node* const frame = parent ? parent.Get() : sheet->Ground.Root;
    // The old parent needs a layout too, and can only be reached before the root is moved.
    runtime.RequestLayout(*instance.Root->Parent());
    std::unique_ptr<Instance> moved = TakeOut(instance);
    frame->Add(*moved->Root);
    moved->Outer = frame == sheet->Ground.Root ? nullptr : frame->Instance;
    SetSheet(*moved, *frame->Instance->Sheet);
    runtime.RequestLayout(*moved->Root);
    // `moved` is empty after the next line, so this reference keeps the instance within reach.
    Instance& there = *moved;
    HomeOf(there).push_back(std::move(moved));
    runtime.RefreshEnabled(*there.Root);
    runtime.SwitchViews(*there.Root);
}

void Canvas::End(View& view) {
    if (view.IsEnding()) return;
    runtime.Behaviours.SetEnding(view, true);
    // The callback holds a handle, since the view may be destroyed before it runs, for example
    // with its outer view. It captures the runtime and not the canvas, and finds the owner only
    // then, so a Move in between is respected.
    runtime.Behaviours.EndLater([&runtime = runtime, handle = view.root] {
        Node* const node = handle.Get();
        if (!node) return;
        const std::unique_ptr<Instance> ended = TakeOut(*node->Instance);
        runtime.End(*ended);
    });
}

View* Canvas::Find(std::string_view name) const {
    for (View* view : OpenViews()) {
        if (view->TemplateName() == name) return view;
    }
    return nullptr;
}

std::vector<View*> Canvas::OpenViews() const {
    std::vector<View*> open;
    // Later children lie on top, so walking back from the last one gives the top view first.
    for (Node* root = sheet->Ground.Root->Last(); root; root = root->Previous()) {
        View& view = *root->Instance->View;
        if (!view.IsEnding() && root->TakesRoom() && view.CurrentPose() != Pose::Away) open.push_back(&view);
    }
    return open;
}

// --- placement

void Canvas::SetScaler(const Scaler& scaler) {
    settings.Scale = scaler;
    Fit();
}

void Canvas::SetOrder(int order) {
    settings.Order = order;
    std::erase(runtime.Sheets, sheet.get());
    // Inserting before the first higher order puts this canvas above those of equal order. Erasing
    // it first keeps it listed once.
    const auto above = std::find_if(runtime.Sheets.begin(), runtime.Sheets.end(),
                                    [&](const canvas::Sheet* other) { return other->Canvas.settings.Order > order; });
    runtime.Sheets.insert(above, sheet.get());
}

void Canvas::SetBottomInset(int units) {
    sheet->Ground.Root->Pad[3] = static_cast<std::int16_t>(units);
    runtime.RequestLayout(*sheet->Ground.Root);
}

void Canvas::Fit() {
    // A World canvas gets its size from SetPlacement. For others, a 540x960 window with the
    // default scaler gives scale 0.5 and a size of 1080x1920 units.
    if (settings.Mode != CanvasMode::World) {
        sheet->Scale = settings.Scale.ScaleFor(runtime.Screen);
        sheet->Size = runtime.Screen / sheet->Scale;
    }
    runtime.RequestLayout(*sheet->Ground.Root);
}

void Canvas::SetPlacement(const Affine& unitsToWorld, Vec2 size, std::function<Vec2(Vec2)> convert) {
    placement = unitsToWorld;
    worldFromScreen = std::move(convert);
    // Layout depends on the size in units and not on the placement, so moving the canvas in the
    // world needs no new layout.
    if (sheet->Size == size) return;
    sheet->Size = size;
    runtime.RequestLayout(*sheet->Ground.Root);
}

Vec2 Canvas::Size() const { return sheet->Size; }
float Canvas::ScaleFactor() const { return sheet->Scale; }
Widget Canvas::Root() const { return Widget(sheet->Ground.Root); }

Vec2 Canvas::FromScreen(Vec2 pixels) const {
    if (settings.Mode != CanvasMode::World) return pixels / sheet->Scale;
    // Without a conversion the result is a point far outside, so a touch meets nothing near the
    // canvas.
    return worldFromScreen ? placement.Inverse() * worldFromScreen(pixels) : Vec2{-1e6f, -1e6f};
}
Vec2 Canvas::ToScreen(Vec2 units) const { return units * sheet->Scale; }

Rect Canvas::BoundsOf(const Widget& widget) const {
    const Node* node = widget.Get();
    if (!node) return {};
    const Rect there = canvas::BoundsOf(*node);
    const Canvas& other = node->Instance->Sheet->Canvas;
    // Screen pixels are the common ground: 10 units at scale 2 are 20 pixels, or 40 units at scale
    // 0.5. A widget of this canvas skips the conversion, which also keeps its bounds valid in
    // World mode.
    return &other == this ? there : Rect{FromScreen(other.ToScreen(there.Min)), FromScreen(other.ToScreen(there.Max))};
}

std::span<const Quad> Canvas::Quads() const { return sheet->Quads; }
int Canvas::Version() const { return sheet->Version; }
