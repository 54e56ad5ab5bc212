/*
 * Turns JSON files into templates and templates into objects. Loading parses a file into a tree of
 * ThingRecords, which Read converts into Things whose component settings are already parsed; Make
 * later builds objects from such a tree without touching JSON. The table of classes joins both
 * halves: an entry knows its settings type, how to create settings and how to add the component.
 * The constructor registers the engine's components, and others must be registered before the
 * templates that name them are loaded.
 */
#include "engine/scene/templates.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "base/core/log.h"
#include "base/core/the.h"
#include "base/records/json.h"
#include "base/text/lines.h"
#include "engine/draw/renderer.h"
#include "engine/scene/animator.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"
#include "engine/scene/ground_view.h"
#include "engine/scene/objects.h"
#include "engine/scene/particle_view.h"
#include "engine/scene/sprite_view.h"
#include "engine/scene/trail_view.h"

static Logger logger{"Templates"};

// An object as it stands in the file. Its components are still raw text here, because their types
// are known only once ReadParts has looked up their names.
struct ThingRecord {
    std::string Name;
    bool Active = true;
    int Layer = 0;
    Vec3 Position, Angles, Scale{1, 1, 1};
    ComponentRecords Components;
    std::vector<ThingRecord> Children;
};

template <class F>
void Fields(F& f, ThingRecord& t) {
    f("Name", t.Name);
    f("Active", t.Active);
    f("Layer", t.Layer);
    f("Position", t.Position);
    f("Angles", t.Angles);
    f("Scale", t.Scale);
    f("Components", t.Components);
    f("Children", t.Children);
}

namespace {

// Stands in for settings where a component has none, so that plain classes take the same path as
// the others. With no fields, any key given in a file is an unknown one.
struct NoSettings {};
template <class F>
void Fields(F&, NoSettings&) {}

struct DaylightStop {
    float Position = 0;
    Color Tint;
};
template <class F>
void Fields(F& f, DaylightStop& s) {
    // The key in the file differs from the name of the field.
    f("At", s.Position);
    f("Tint", s.Tint);
}

struct DaylightSettings {
    Vec2 Centre;
    float Radius = 1;
    std::vector<DaylightStop> Stops;  // three of them

    // Makes a new light at each call, so cameras made from the same template do not share one.
    std::shared_ptr<Daylight> Make() const {
        auto light = std::make_shared<Daylight>(Daylight{.Centre = Centre, .Radius = Radius});
        // Bounded by both sizes: surplus stops are ignored, and with only two given, the later
        // ones keep the defaults of Daylight.
        for (std::size_t i = 0; i < std::min(Stops.size(), std::size(light->Stops)); ++i) {
            light->Stops[i] = {Stops[i].Position, Stops[i].Tint};
        }
        return light;
    }
};
template <class F>
void Fields(F& f, DaylightSettings& s) {
    f("Centre", s.Centre);
    f("Radius", s.Radius);
    f("Stops", s.Stops);
}

struct CameraSettings {
    float HalfHeight = 9.6f;
    Color Background{0.5f, 0.8f, 0.95f, 1};
    int Depth = 0;
    std::optional<DaylightSettings> Light;
};
template <class F>
void Fields(F& f, CameraSettings& s) {
    f("HalfHeight", s.HalfHeight);
    f("Background", s.Background);
    f("Depth", s.Depth);
    f("Light", s.Light);
}

// The name in Picture hides the picture pointer of the base, which is therefore not read from the
// file.
struct SpriteSettings : Sprite {
    std::string Picture;
};
template <class F>
void Fields(F& f, SpriteSettings& s) {
    f("Picture", s.Picture);
    f("Tint", s.Tint);
    f("Size", s.Size);
    f("FlipX", s.FlipX);
    f("FlipY", s.FlipY);
    f("Layer", s.Layer);
    f("Order", s.Order);
    f("Masking", s.Masking);
    f("Grey", s.Grey);
    f("White", s.White);
}

struct GroundSettings {
    std::string Picture;
};
template <class F>
void Fields(F& f, GroundSettings& s) {
    f("Picture", s.Picture);
}

struct CircleSettings {
    float Radius = 0.5f;
    Vec2 Centre;
};
template <class F>
void Fields(F& f, CircleSettings& s) {
    f("Radius", s.Radius);
    f("Centre", s.Centre);
}

struct BoxSettings {
    Vec2 Size{1, 1}, Centre;
};
template <class F>
void Fields(F& f, BoxSettings& s) {
    f("Size", s.Size);
    f("Centre", s.Centre);
}

struct PolygonSettings {
    std::vector<Vec2> Points;
};
template <class F>
void Fields(F& f, PolygonSettings& s) {
    f("Points", s.Points);
}

}  // namespace

// Stands outside the unnamed namespace because argument-dependent lookup searches the namespace of
// TrailLook itself.
template <class F>
void Fields(F& f, TrailLook& l) {
    f("Seconds", l.Seconds);
    f("Width", l.Width);
    f("Colors", l.Colors);
    f("Layer", l.Layer);
    f("Order", l.Order);
}

Templates::Templates() {
    AddClass<SpriteSettings>("SpriteView", [](Object& to, const SpriteSettings& s) {
        SpriteView& view = to.Add<SpriteView>(s.Picture);
        // The constructor has looked up the picture by name. The assignment below copies the whole
        // Sprite base, whose own picture pointer was never filled in, so the one found is saved
        // and put back.
        const Picture* picture = view.Shown().Picture;
        view.Change() = s;
        view.Change().Picture = picture;
    });
    AddClass<AnimatorSettings>("Animator", [](Object& to, const auto& s) { to.Add<Animator>(s); });
    AddClass<CameraSettings>("Camera", [](Object& to, const CameraSettings& s) {
        Camera& camera = to.Add<Camera>();
        camera.HalfHeight = s.HalfHeight;
        camera.Background = s.Background;
        camera.SetDepth(s.Depth);
        if (s.Light) camera.Light = s.Light->Make();
    });
    AddClass<GroundSettings>("GroundView", [](Object& to, const auto& s) { to.Add<GroundView>(s.Picture); });
    AddClass<ParticleSettings>("ParticleView",
                               [](Object& to, const auto& s) { to.Add<ParticleView>(s, s.Layer, s.Order); });
    AddClass<TrailLook>("TrailView", [](Object& to, const auto& s) { to.Add<TrailView>(s); });
    AddClass<CircleSettings>("CircleCollider",
                             [](Object& to, const auto& s) { to.Add<CircleCollider>(s.Radius, s.Centre); });
    AddClass<BoxSettings>("BoxCollider", [](Object& to, const auto& s) { to.Add<BoxCollider>(s.Size, s.Centre); });
    AddClass<PolygonSettings>("PolygonCollider", [](Object& to, const auto& s) { to.Add<PolygonCollider>(s.Points); });
}

Templates::~Templates() = default;

// Registers a component that has no settings. Call it before loading templates that use the name:
// ReadParts resolves names while it loads, and drops a component that it does not know.
// Registering a name again replaces its entry.
void Templates::AddPlainClass(std::string name, void (*add)(Object& to)) {
    classes[std::move(name)] = {
        .SettingsType = &TypeOf<NoSettings>,
        .NewSettings = []() -> std::shared_ptr<void> { return std::make_shared<NoSettings>(); },
        .AddTo = [add](Object& to, const void*) { add(to); },
    };
}

void Templates::Load(const std::string& folder, Problems& problems) {
    // A missing folder counts as one without templates and is not reported.
    if (!std::filesystem::exists(folder)) return;
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() == ".json") files.push_back(entry.path());
    }
    // The iterator's order is unspecified. Sorting makes the problems appear in the same order on
    // each run.
    std::ranges::sort(files);
    for (const std::filesystem::path& file : files) {
        std::stringstream text;
        text << std::ifstream(file).rdbuf();
        // The template's name is its path within the folder, without the extension:
        // "ui/button.json" becomes "ui/button".
        Add(file.lexically_relative(folder).replace_extension(), text.str(), file, problems);
    }
}

// Adds a template, or replaces the one of that name. If the JSON cannot be read, an earlier
// template of that name stays.
void Templates::Add(std::string name, std::string_view json, const std::string& file, Problems& problems) {
    ThingRecord record;
    if (!ReadJson(json, record, problems, {.File = file, .ReportUnknown = true})) return;
    // The root is named after the template, whatever its record says: "ui/button" gives "button".
    // Without a slash, rfind returns npos, adding 1 wraps to 0, and the whole name is used.
    record.Name = name.substr(name.rfind('/') + 1);
    things[name] = Read(record, name, file, json, problems);
}

// Converts a record and, by recursion, its children. The path grows with each level, as in
// "ui/button/label", so that a problem deep in the tree can be located.
Templates::Thing Templates::Read(const ThingRecord& record, const std::string& path, const std::string& file,
                                 std::string_view text, Problems& problems) const {
    Thing thing{.Name = record.Name,
                .Active = record.Active,
                .Layer = record.Layer,
                .Placement = {record.Position, record.Angles, record.Scale},
                .Parts = ReadParts(record.Components, path, file, text, problems)};
    for (const ThingRecord& child : record.Children) {
        thing.Children.push_back(Read(child, path + "/" + child.Name, file, text, problems));
    }
    return thing;
}

std::vector<Templates::Part> Templates::ReadParts(const ComponentRecords& components, const std::string& path,
                                                  const std::string& file, std::string_view text,
                                                  Problems& problems) const {
    std::vector<Part> parts;
    for (const auto& [name, settings] : components) {
        // Find the line number for error messages.
        const int line = LineNumber(text, text.find(settings.Text));
        const auto known = classes.find(name);
        if (known == classes.end()) {
            // Reported and skipped, so that the remaining components are still read and one pass
            // can report several problems.
            problems.Add(file, line, "{}: there is no component '{}'", path, name);
            continue;
        }
        // The part keeps a pointer to the entry in `classes`, so entries must stay in place as
        // long as templates exist.
        Part part{&known->second, name, known->second.NewSettings()};
        // The result is not checked: a part whose settings have problems is still kept, and the
        // problems are in the report.
        ReadJson(settings.Text, known->second.SettingsType(), part.Settings.get(), problems,
                 {.File = file, .FirstLine = line, .ReportUnknown = true});
        parts.push_back(std::move(part));
    }
    return parts;
}

// Adds components to an existing object, with no source text to search for line numbers. Unlike
// Make, it does not switch the object off meanwhile; a caller that wants no callbacks before the
// last component is added must do so.
void Templates::AddComponents(Object& to, const ComponentRecords& components, const std::string& file,
                              Problems& problems) const {
    for (const Part& part : ReadParts(components, to.Name(), file, {}, problems)) {
        part.Class->AddTo(to, part.Settings.get());
    }
}

// Parses the components without creating any. The settings belong to a temporary list, so `visit`
// must not keep the pointer after it returns.
void Templates::CheckComponents(const ComponentRecords& components, const std::string& path, const std::string& file,
                                Problems& problems, const std::function<void(const Type&, void*)>& visit) const {
    for (const Part& part : ReadParts(components, path, file, {}, problems)) {
        visit(part.Class->SettingsType(), part.Settings.get());
    }
}

// Callers get an object in any case: for an unknown template it is an empty one with the requested
// name, and the error is logged.
Object& Templates::Make(std::string_view name, Object* parent) const {
    const auto known = things.find(name);
    Object& object = The<Objects>().New(known == things.end() ? std::string(name) : known->second.Name, parent);
    if (known == things.end()) {
        logger.Error("there is no template '{}'", name);
        return object;
    }
    // Keep the object inactive until it is complete, so that no callback sees it half built.
    object.SetActive(false);
    Fill(object, known->second);
    // Comes last, as this is the moment when a finished object may start to run.
    object.SetActive(known->second.Active);
    return object;
}

// Sets layer and placement before the components are added, so that those find them in place.
void Templates::Fill(Object& object, const Thing& thing) {
    object.SetLayer(thing.Layer);
    object.SetLocal(thing.Placement);
    for (const Part& part : thing.Parts) part.Class->AddTo(object, part.Settings.get());
    for (const Thing& child : thing.Children) {
        Object& made = object.NewChild(child.Name);
        // A child may be switched on before it is filled, because the root above it is still off.
        made.SetActive(child.Active);
        Fill(made, child);
    }
}

// Looks only at the root's own components, not at those of its children, and returns null if the
// template or component is unknown. The caller must cast to the settings type registered under
// that component name. The template owns the settings, so do not keep the pointer beyond a reload.
const void* Templates::FindSettings(std::string_view name, std::string_view component) const {
    const auto known = things.find(name);
    if (known == things.end()) return nullptr;
    const auto part = std::ranges::find(known->second.Parts, component, &Part::Name);
    return part == known->second.Parts.end() ? nullptr : part->Settings.get();
}
