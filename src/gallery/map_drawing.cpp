/*
 * Reads a map from JSON into plain structs. The Fields overloads pair each key with a member, and
 * ReadJson goes through them from the map down to its areas, things and items.
 */
#include "gallery/map_drawing.h"

#include <fstream>
#include <sstream>

#include "base/core/error.h"
#include "base/records/json.h"

template <class F>
void Fields(F& f, MapDrawing::Area& a) {
    f("id", a.Id);
    f("name", a.Name);
    f("ground", a.Ground);
    f("column", a.Column);
    f("row", a.Row);
}

template <class F>
void Fields(F& f, MapDrawing::Thing& t) {
    f("area", t.Area);
    f("sprite", t.Sprite);
    f("x", t.X);
    f("y", t.Y);
    f("scale", t.Scale);
    f("turn", t.Turn);
    f("depth", t.Depth);
    f("flip", t.Flip);
    f("motion", t.Motion);
}

template <class F>
void Fields(F& f, MapDrawing::Item& i) {
    // The cast picks the overload for Thing; without it this function would call itself without
    // end.
    Fields(f, static_cast<MapDrawing::Thing&>(i));
    f("kind", i.Kind);
    f("name", i.Name);
    f("touchX", i.TouchX);
    f("touchY", i.TouchY);
    f("touch", i.Touch);
}

template <class F>
void Fields(F& f, MapDrawing& m) {
    f("width", m.Width);
    f("height", m.Height);
    f("areaWidth", m.AreaWidth);
    f("areaHeight", m.AreaHeight);
    f("areas", m.Areas);
    f("things", m.Things);
    f("items", m.Items);
}

MapDrawing ReadMapDrawing(const std::filesystem::path& file) {
    std::ifstream in(file);
    std::stringstream text;
    // Inserting a buffer that yields no characters also sets the fail state, so an empty file is
    // refused here too.
    if (!in || !(text << in.rdbuf())) Fail("map '{}' cannot be read", file.string());
    MapDrawing map;
    Problems problems;
    if (!ReadJson(text.str(), map, problems, {.File = file.string()})) Fail("{}", problems.Text());
    return map;
}
