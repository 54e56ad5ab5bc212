/*
 * Puts the public calls of the user interface on top of one shared runtime, which holds the
 * templates, theme, pictures, texts, sheets and input state. Load reads the template files into a
 * new library and a copy of the theme, swaps them in when the result may be used, and then has the
 * open views rebuilt. Touches and keys are handed straight to the runtime's input handlers. The
 * searches walk the node trees of the open views, topmost view first, and partly ask the touch
 * code what a tap would really hit. In a frame Step runs first, and Layout then places and paints
 * the sheets that need it.
 */
#include "engine/canvas/interface.h"

#include <algorithm>
#include <functional>
#include <span>
#include <thread>

#include "base/core/clock.h"
#include "base/core/error.h"
#include "base/core/log.h"
#include "base/core/the.h"
#include "base/files/files.h"
#include "base/text/did_you_mean.h"
#include "engine/canvas/runtime.h"
#include "engine/draw/picture.h"

using canvas::Node;
using canvas::Runtime;

static Logger logger{"Interface"};

namespace canvas {

Runtime::Runtime(Interface& owner)
    : Owner(owner),
      AllPictures(The<Pictures>()),
      AllFonts(The<Fonts>()),
      Clock(The<::Clock>()),
      Behaviours(The<Lifecycle>()) {
    // An empty library stands here until the first Load, because HasTemplate, Attribute and
    // SetTexts use Templates without checking for null.
    Templates = std::make_unique<Library>(Theme, AllPictures);
    Templates->SetClasses(&Classes);
}

Runtime::~Runtime() = default;

// Places the whole tree of a sheet again, but only if its root was marked or its size differs from
// the one it was last placed for. A change elsewhere must therefore mark the root, or nothing
// moves.
void Runtime::LayOut(Sheet& sheet) {
    Node& root = *sheet.Ground.Root;
    if (!root.NeedsLayout && root.Width == sheet.Size.X && root.Height == sheet.Size.Y) return;
    const bool isInWorld = sheet.Canvas.Settings().Mode == CanvasMode::World;
    const float scale = sheet.Scale;
    Layout.Safe = {};
    // The safe area is kept in screen pixels and the layout works in canvas units: 88 pixels at a
    // scale of 2 become 44 units. A canvas in the world keeps the zero margins set above.
    if (!isInWorld) Layout.Safe = {Safe.Left / scale, Safe.Top / scale, Safe.Right / scale, Safe.Bottom / scale};
    Layout.Place(root, sheet.Size.X, sheet.Size.Y);
    // The exchange empties the list before the loop, so a move is used up here and does not turn
    // up again when the next sheet is laid out with the same Layout object.
    for (const Layout::Glide& moved : std::exchange(Layout.Glides, {})) {
        if (sheet.IsResized) continue;  // after a resize, widgets jump instead of gliding
        // The offset is added rather than assigned, so a widget that is moved again while it still
        // glides keeps the rest of its earlier drift.
        moved.Target->Drift += moved.OldOffset;
        Animations.StartTransition(*moved.Target, Transition::Effect::Drift, {}, Theme.TransitionOf("release"));
    }
    sheet.IsResized = false;
    sheet.RequestFullRepaint();
    // The tip points at a widget that may just have moved, so it is placed after the layout.
    if (Tip.Exists()) PlaceTip();
}

}  // namespace canvas

Interface::Interface() : runtime(std::make_unique<Runtime>(*this)) { SetPlainClass<View>(); }
// Defined where Runtime is a complete type, which unique_ptr needs to delete it.
Interface::~Interface() = default;

// --- content

namespace {

// Collects the members that a view class lists in Describe. Each view has them at the same distance from its start.
class MemberCollector : public Names {
public:
    // The View may lie somewhere inside the whole object if the class has several bases.
    // dynamic_cast to void* finds the beginning of the whole object, which the range check needs,
    // while offsets count from the View.
    MemberCollector(canvas::ViewClass& type, const View& sample, std::size_t size)
        : type(type),
          start(reinterpret_cast<const char*>(&sample)),
          object(static_cast<const char*>(dynamic_cast<const void*>(&sample)), size) {}

private:
    // Turns the address of a member into its distance from the View, which holds for all views of
    // the class. In an object whose View begins at byte 16, a member at byte 40 gets 24, and one
    // in a base before the View gets a negative number. A member outside the object has no fixed
    // distance and is refused.
    std::ptrdiff_t OffsetOf(std::string_view name, const void* member) const {
        const char* const place = static_cast<const char*>(member);
        // std::less gives a total order even for pointers into unrelated objects, where a plain <
        // would promise nothing.
        if (std::less()(place, object.data()) || !std::less()(place, object.data() + object.size())) {
            Fail("view class '{}': what Describe calls '{}' is no member of the view itself", type.Name, name);
        }
        return place - start;
    }
    void AddValue(std::string_view name, ValueBase& value) override {
        type.Values.push_back({std::string(name), OffsetOf(name, &value)});
    }
    void AddList(std::string_view name, ListBase& list) override {
        type.Lists.push_back({std::string(name), OffsetOf(name, &list)});
    }
    void AddWidget(std::string_view name, Widget& widget) override {
        type.Widgets.push_back({std::string(name), OffsetOf(name, &widget)});
    }
    void AddOperation(std::string_view name, canvas::Operation run) override {
        type.Operations.push_back({std::string(name), std::move(run)});
    }

    canvas::ViewClass& type;
    const char* start;
    std::span<const char> object;  // all bytes of the sample, of which a base class may lie before the View
};

}  // namespace

void Interface::AddClass(std::string_view name, std::size_t size, std::unique_ptr<View> (*make)(),
                         void (*add)(Lifecycle&, View&)) {
    // Cuts off the namespace: in "game::Shop" the last colon is at 5, so 6 characters go and
    // "Shop" remains.
    name.remove_prefix(name.find_last_of(':') + 1);  // npos + 1 is 0
    canvas::ViewClass& type = runtime->Classes[std::string(name)];
    // The entry is replaced as a whole, so registering a class again does not list its members
    // twice.
    type = {.Name = std::string(name), .Make = make, .Register = add};
    // Describe needs a real object, so one view is made just to be asked. It dies at the end of
    // this method, and for values, lists and widgets only names and offsets are kept.
    const std::unique_ptr<View> sample = make();
    MemberCollector names(type, *sample, size);
    sample->Describe(names);
}

void Interface::SetPlainClass(std::unique_ptr<View> (*make)(), void (*add)(Lifecycle&, View&)) {
    // No sample is made here, so the plain class has no described values, lists, widgets or
    // operations.
    runtime->PlainClass = {.Make = make, .Register = add};
}

// All template and theme files, folder by folder, sorted by name.
static std::vector<std::filesystem::path> TemplateFilesIn(const std::vector<std::string>& folders) {
    std::vector<std::filesystem::path> files;
    std::error_code failed;
    for (const std::string& folder : folders) {
        const std::size_t first = files.size();
        // With an error code, a folder that cannot be opened gives an empty loop instead of an
        // exception. If no folder yields a file, ReadTemplates reports it.
        for (const auto& entry : std::filesystem::directory_iterator(folder, failed)) {
            const bool isTheme = entry.path().filename() == "theme.json";
            if (isTheme || entry.path().extension() == ".ui") files.push_back(entry.path());
        }
        // The iterator promises no order. Only the part added for this folder is sorted, so the
        // files of an earlier folder still come before those of a later one.
        std::sort(files.begin() + static_cast<std::ptrdiff_t>(first), files.end());
    }
    return files;
}

// Reads all files of the runtime's folders. What theme.json says goes into `theme`.
static std::unique_ptr<canvas::Library> ReadTemplates(Runtime& r, Theme& theme, Problems& found) {
    const std::vector<std::filesystem::path> files = TemplateFilesIn(r.Folders);
    if (files.empty()) found.Add(r.Folders.empty() ? std::string() : r.Folders[0], 0, "holds no templates");
    auto templates = std::make_unique<canvas::Library>(r.Theme, r.AllPictures);
    // The list is renewed even if this load fails in the end. ReloadChanged then waits for the
    // next change instead of reading the same faulty files again and again.
    r.Files.clear();
    for (const auto& file : files) {
        std::error_code failed;
        // The time is taken before the text is read, so a write in between still counts as a
        // change at the next check.
        r.Files.emplace_back(file, std::filesystem::last_write_time(file, failed));
        std::optional<std::string> text = ReadFile(file.string());
        const std::string name = file.filename().string();
        if (!text) {
            found.Add(name, 0, "cannot be read");
        } else if (name == "theme.json") {
            // Goes into the caller's copy, since the runtime's theme must stay as it is until the
            // load has succeeded.
            theme.Read(*text, name, found);
        } else {
            templates->Read(name, std::move(*text), found);
        }
    }
    return templates;
}

// Tells the templates what they may use.
static void Connect(Runtime& r, canvas::Library& templates, Problems& found) {
    templates.SetClasses(&r.Classes);
    templates.SetTexts(r.Texts, found);
    // One known name tells whether the pictures of the interface are there. Without them the check
    // would report the picture names in the templates as unknown.
    if (r.AllPictures.Has("button-primary")) templates.CheckPictureNames();
    templates.CheckKinds(found);
}

static std::unique_ptr<canvas::Library> LoadFirst(Runtime& r, Problems& found) {
    // Unlike Reload, this returns the library even when problems were found, because there may be
    // no earlier one to go on with.
    Theme theme = r.Theme;
    std::unique_ptr<canvas::Library> templates;
    {
        // The index of the pictures takes as long to read as all templates, so both are read at once.
        const std::jthread pictures([&r] { r.AllPictures.Open("interface"); });
        templates = ReadTemplates(r, theme, found);
    }
    // The picture thread was joined at the end of the block above, so Connect can ask for picture
    // names here.
    Connect(r, *templates, found);
    r.Theme = std::move(theme);
    return templates;
}

// Returns null if anything is wrong, also in a template of which a view is open.
static std::unique_ptr<canvas::Library> Reload(Runtime& r, Problems& found) {
    Theme theme = r.Theme;
    std::unique_ptr<canvas::Library> templates = ReadTemplates(r, theme, found);
    // Templates are otherwise read when first used. Reading them now brings their faults to light
    // while the old library can still be kept.
    templates->ReadAll(found);
    Connect(r, *templates, found);
    if (found.Any()) return nullptr;
    // The new library was given the runtime's theme, so that must hold the new values while the
    // templates of the open views are built on trial. Afterwards `theme` holds the old values, and
    // a second swap restores them if a build fails.
    std::swap(r.Theme, theme);
    for (const View* view : r.Owner.OpenViews()) templates->Find(view->TemplateName(), found);
    if (!found.Any()) return templates;
    std::swap(r.Theme, theme);
    return nullptr;
}

bool Interface::Load(const std::vector<std::string>& folders) {
    Runtime& r = *runtime;
    ::Problems found;
    // Must be compared before Folders is overwritten. The same folders mean a reload, which is all
    // or nothing; other folders are loaded as if for the first time.
    const bool isReload = r.Folders == folders;
    r.Folders = folders;
    std::unique_ptr<canvas::Library> templates = isReload ? Reload(r, found) : LoadFirst(r, found);
    r.LoadProblems = found.Lines();
    for (const std::string& line : r.LoadProblems) logger.Error("{}", line);
    if (templates) {
        std::swap(r.Templates, templates);  // the open views use the old ones until they are rebuilt
        // After the swap `templates` holds the old library until Load returns, so the prototypes
        // that open views point to live on while the views are rebuilt.
        r.RebuildViews();
    }
    return !found.Any();
}

bool Interface::ReloadChanged() {
    // Looks at the files of the last load only. A file that was added to a folder since then is
    // picked up when one of the known files changes.
    const bool changed = std::any_of(runtime->Files.begin(), runtime->Files.end(), [](const auto& file) {
        // Some editors save by putting a new file in the place of the old one: for a moment there is none.
        std::error_code missing;
        const auto written = std::filesystem::last_write_time(file.first, missing);
        return !missing && written != file.second;
    });
    // Passes a copy, because Load assigns to runtime->Folders while it still uses its argument.
    return changed && Load(std::vector(runtime->Folders));
}

const std::vector<std::string>& Interface::Problems() const { return runtime->LoadProblems; }

std::string_view Interface::Attribute(std::string_view templateName, std::string_view attribute) const {
    return runtime->Templates->Attribute(templateName, attribute);
}
bool Interface::HasTemplate(std::string_view name) const { return runtime->Templates->Has(name); }
bool Interface::HaveSameClass(std::string_view one, std::string_view other) const {
    const canvas::ViewClass* a = runtime->Templates->ClassOf(one);
    const canvas::ViewClass* b = runtime->Templates->ClassOf(other);
    // Comparing Make finds the same C++ class even if it was registered under two names. If either
    // template has no class, the result is true only when both have none.
    return a && b ? a->Make == b->Make : a == b;
}
bool Interface::IsPopup(std::string_view templateName) const {
    // FindPrototype builds a template that is not built yet, so Popups, which asks this for each
    // name, can take long the first time.
    const canvas::Prototype* prototype = runtime->FindPrototype(templateName);
    return prototype && prototype->Nodes.front().IsPopup;
}

std::vector<std::string_view> Interface::Popups() const {
    std::vector<std::string_view> names = runtime->Templates->Names();
    std::erase_if(names, [this](std::string_view name) { return !IsPopup(name); });
    return names;
}

void Interface::BuildNextTemplate() {
    const std::string_view next = runtime->Templates->NextUnbuilt();
    if (!next.empty()) runtime->FindPrototype(next);
}

void Interface::PrefetchPicturesOf(std::string_view templateName) {
    const canvas::Prototype* prototype = runtime->FindPrototype(templateName);
    if (!prototype) return;
    for (const Node& node : prototype->Nodes) {
        if (node.Picture) node.Picture->Prefetch();
    }
    // Nested views and list rows have prototypes of their own and are visited one by one. The
    // nodes of inlined templates were already among those above.
    for (const canvas::InnerTemplate& inner : prototype->InnerTemplates) PrefetchPicturesOf(inner.Template);
}

void Interface::SetTexts(const Texts* texts) {
    // The pointer is kept and handed to the library of each later load, so the texts must outlive
    // their use here.
    runtime->Texts = texts;
    ::Problems problems;
    runtime->Templates->SetTexts(texts, problems);
    for (const std::string& line : problems.Lines()) logger.Error("{}", line);
    runtime->RefreshTexts();
}

void Interface::SetTheme(std::string_view palette) {
    Runtime& r = *runtime;
    const std::string before = r.Theme.Palette();
    if (before == palette) return;
    if (!r.Theme.ChoosePalette(palette)) {
        logger.Error("the theme has no palette '{}'{}", palette, DidYouMean(palette, r.Theme.PaletteNames()));
        return;
    }
    // A palette other than the default has its own set of recoloured pictures.
    if (palette != "Default") r.AllPictures.Open("interface-" + std::string(palette));
    // Going from "Dark" to "Default" opens nothing and unloads "interface-Dark". The default set
    // is never unloaded here, since other palettes replace only part of what is drawn.
    if (before != "Default") r.AllPictures.Unload("interface-" + before);
    // A repaint is enough for the colours. If the pictures have a new version, Layout asks for a
    // new placement itself.
    for (canvas::Sheet* sheet : r.Sheets) sheet->RequestFullRepaint();
}

const Theme& Interface::CurrentTheme() const { return runtime->Theme; }

// --- window and fingers

static void MarkPaddedBySafeArea(Node& node) {
    // The safe area can change while a sheet keeps its size, and then LayOut would skip the sheet
    // if no node had asked for layout.
    if (node.Safe) node.RequestLayout();
    for (Node* child = node.First(); child; child = child->Next()) MarkPaddedBySafeArea(*child);
}

void Interface::Resize(Vec2 pixels, SafeArea safe) {
    Runtime& r = *runtime;
    if (r.Screen == pixels && r.Safe == safe) return;
    // Has to be read before Screen changes, to be compared with the new orientation below.
    const bool wasLandscape = IsLandscape();
    r.Screen = pixels;
    r.Safe = safe;
    for (canvas::Sheet* sheet : r.Sheets) {
        sheet->Canvas.Fit();
        sheet->IsResized = true;
        MarkPaddedBySafeArea(*sheet->Ground.Root);
    }
    if (IsLandscape() != wasLandscape) {
        // The open views follow the new orientation before anyone is told, so listeners of both
        // signals find them up to date.
        r.ApplyOrientation();
        OrientationChanged.Raise();
    }
    Resized.Raise();
}

SafeArea Interface::Safe() const { return runtime->Safe; }
bool Interface::IsLandscape() const { return runtime->IsLandscape(); }

void Interface::SetTextPictures(const std::vector<std::string>& names) {
    runtime->Text.Pictures.clear();
    for (const std::string& name : names) runtime->Text.Pictures.push_back(runtime->AllPictures.Find(name));
    runtime->RefreshTexts();
}

bool Interface::Press(int finger, Vec2 at) { return runtime->TouchInput.Press(finger, at); }
void Interface::Move(int finger, Vec2 at) { runtime->TouchInput.Move(finger, at); }
void Interface::Release(int finger, Vec2 at) { runtime->TouchInput.Release(finger, at); }
void Interface::Cancel(int finger) { runtime->TouchInput.Cancel(finger); }
bool Interface::Wheel(Vec2 at, Vec2 notches) { return runtime->TouchInput.Wheel(at, notches); }
bool Interface::Hover(std::optional<Vec2> mouse) { return runtime->TouchInput.Hover(mouse); }
void Interface::Type(std::string_view text) { runtime->TextInput.Type(text); }
bool Interface::Key(std::string_view name) { return runtime->TextInput.Key(name); }
bool Interface::IsTyping() const { return runtime->TextInput.IsTyping(); }

bool Interface::Covers(Vec2 at) const { return runtime->TouchInput.HitTest(at) != nullptr; }
Widget Interface::WidgetAt(Vec2 at) const { return Widget(runtime->TouchInput.HitTest(at)); }

// --- finding

std::vector<View*> Interface::OpenViews() const {
    std::vector<View*> all;
    // Sheets are kept in drawing order, so going backwards gives the topmost first.
    for (auto sheet = runtime->Sheets.rbegin(); sheet != runtime->Sheets.rend(); ++sheet) {
        for (View* view : (*sheet)->Canvas.OpenViews()) {
            if (!view->Root().Get()->Ghost) all.push_back(view);
        }
    }
    return all;
}

static Widget FindUsable(Node& node, const auto& matches) {
    if (!node.TakesRoom()) return {};
    // A disabled node does not match, but its children are still searched, whereas a node that
    // takes no room hides its whole subtree. The node itself is tried before its children.
    if (matches(node) && !(node.States & canvas::IsDisabled)) return Widget(&node);
    for (Node* child = node.First(); child; child = child->Next()) {
        if (const Widget found = FindUsable(*child, matches)) return found;
    }
    return {};
}

static Widget FindIn(Node& root, std::string_view name) {
    const auto isCalled = [name](Node& node) {
        const auto& calls = node.Instance->Prototype->OperationCalls;
        // A widget with "-> Open Shop" is found by its own name, by "Open" and by "Shop".
        return Widget(&node).Name() == name || std::any_of(calls.begin(), calls.end(), [&](const auto& call) {
                   return call.Node == node.Number && (call.Operation == name || call.Argument == name);
               });
    };
    const auto isLabelled = [name](Node& node) {
        return node.Control != canvas::ControlKind::None && Widget(&node).Text() == name;
    };
    // The whole tree is searched for names first, so a widget called "Play" wins over an earlier
    // button that merely shows the text "Play".
    const Widget called = FindUsable(root, isCalled);
    return called ? called : FindUsable(root, isLabelled);
}

// False where something covers the widget and would get the tap instead.
static bool IsHitAtCentre(canvas::Runtime& runtime, const View& view, Widget widget) {
    const Vec2 centre = view.OwnCanvas().ToScreen(widget.Centre());
    const canvas::Touches& touches = runtime.TouchInput;
    // The topmost node at the centre may be a label or picture within the widget, so the loop
    // below climbs its parents until it meets the widget.
    const Node* hit = view.TakesInput() && !touches.IsStray(centre) ? touches.HitTest(centre) : nullptr;
    while (hit && hit != widget.Get()) hit = hit->Parent();
    return hit != nullptr;
}

Widget Interface::FindToTap(std::string_view name) const {
    // In "Shop/Buy" the slash is at 4, so "Buy" is looked for in views of the template "Shop"
    // only.
    const std::size_t slash = name.find('/');
    const std::string_view wanted = slash == name.npos ? std::string_view() : name.substr(0, slash);
    for (const View* view : OpenViews()) {
        if (!wanted.empty() && view->TemplateName() != wanted) continue;
        const Widget found = FindIn(*view->Root().Get(), wanted.empty() ? name : name.substr(slash + 1));
        if (!found) continue;
        // The first view that has the widget decides. If it is covered there, the result is empty
        // and lower views are not tried.
        return IsHitAtCentre(*runtime, *view, found) ? found : Widget();
    }
    return {};
}

void Interface::ScrollTo(std::string_view name) const {
    const std::vector<View*> views = OpenViews();
    const Widget found = views.empty() ? Widget() : FindIn(*views.front()->Root().Get(), name);
    // Goes from the inside out, so with nested scroll areas an outer one is asked after the inner
    // one has scrolled.
    for (Widget around = found.Parent(); around; around = around.Parent()) around.SetScroll(around.ScrollFor(found));
}

std::vector<Widget> Interface::FindAllToTap() const {
    std::vector<Widget> all;
    for (const View* view : OpenViews()) {
        // FindUsable serves as a walker here: the matcher collects the widgets itself and never
        // reports a match, so the search does not stop.
        FindUsable(*view->Root().Get(), [&](Node& node) {
            const bool reacts = node.Control != canvas::ControlKind::None || node.HasListener;
            const Widget widget(&node);
            if (reacts && widget.IsEnabled() && IsHitAtCentre(*runtime, *view, widget)) all.push_back(widget);
            return false;  // visits all nodes
        });
    }
    return all;
}

static Widget LastButton(Node& node) {
    if (!node.TakesRoom()) return {};
    // Goes backwards and into the children first, so the result is the button that comes last in
    // the template's order.
    for (Node* child = node.Last(); child; child = child->Previous()) {
        if (const Widget found = LastButton(*child)) return found;
    }
    // A button on the edge is a close or info button, never the main one.
    const bool isMain = node.Control == canvas::ControlKind::Button && node.EdgeAnchor == canvas::Alignment{} &&
                        !(node.States & canvas::IsDisabled);
    return isMain ? Widget(&node) : Widget();
}

Widget Interface::FindGoOnButton() const {
    const std::vector<View*> views = OpenViews();
    if (views.empty()) return {};
    Node& root = *views.front()->Root().Get();
    const bool waits = root.IsPopup || Attribute(views.front()->TemplateName(), "GoOn") == "yes";
    return waits ? LastButton(root) : Widget();
}

Widget Interface::FindById(std::string_view id) const {
    Widget first;
    // Several widgets may carry the same id, and entries can outlast their widgets. The first one
    // that is seen wins, or else the first that still exists.
    for (const auto& [name, widget] : runtime->Ids) {
        if (name != id || !widget.Exists()) continue;
        if (widget.IsSeen()) return widget;
        if (!first) first = widget;
    }
    return first;
}

View* Interface::ShowTip(Widget target, std::string_view text, std::string_view templateName) {
    Node* node = target.Get();
    return node ? runtime->ShowTip(*node, text, templateName) : nullptr;
}

// --- frame

void Interface::Step() {
    runtime->Step();
    constexpr float FileCheckInterval = 0.5f;
    // The time adds up even while files are not watched, so switching WatchesFiles on usually
    // leads to a check at once.
    runtime->SecondsSinceFileCheck += runtime->Clock.UnscaledDelta();
    if (WatchesFiles && runtime->SecondsSinceFileCheck >= FileCheckInterval) {
        runtime->SecondsSinceFileCheck = 0;
        ReloadChanged();
    }
}

void Interface::Layout() {
    Runtime& r = *runtime;
    r.Text.PicturesVersion = r.AllPictures.Version();
    for (canvas::Sheet* sheet : r.Sheets) {
        Node& root = *sheet->Ground.Root;
        const int pictures = r.AllPictures.Version(), fonts = r.AllFonts.Version();
        // Other pictures may have other sizes and move their neighbours, so the layout is asked
        // for before LayOut decides whether to skip the sheet. New letters lead to a repaint only.
        if (sheet->PicturesVersion != pictures) r.RequestLayout(root);
        const bool isNew = sheet->PicturesVersion != pictures || sheet->FontsVersion != fonts;
        r.LayOut(*sheet);
        sheet->PicturesVersion = pictures;
        if (isNew) sheet->RequestFullRepaint();
        // Painting may replace letters that an earlier part of the sheet uses. The version from before makes the next
        // frame paint it again.
        sheet->FontsVersion = fonts;
        if (sheet->NeedsRepaint) r.Paint(*sheet);
    }
}

const std::vector<Canvas*>& Interface::Canvases() const {
    // The list is a member that is refilled, so the returned reference shows new contents after
    // the next call.
    std::vector<Canvas*>& all = runtime->DrawnCanvases;
    all.clear();
    for (canvas::Sheet* sheet : runtime->Sheets) all.push_back(&sheet->Canvas);
    return all;
}
