/*
 * Reads SVG text into shapes and paths. ReadSvg parses the XML, takes the size from the root and
 * lets Reader walk the tree, collecting shapes in document order. Path data is first split into
 * commands, which ReadSvgPath samples into points, flipped and scaled, while ReadPath keeps them
 * as a spline in the drawing's own coordinates. Bad numbers throw ArgumentError, which ReadPath
 * turns into an empty result.
 */
#include "base/geometry/svg.h"

#include <algorithm>
#include <boost/property_tree/xml_parser.hpp>
#include <cmath>
#include <sstream>

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/text/text.h"

static Logger logger{"Svg"};

namespace {

using Element = boost::property_tree::ptree;

// `what` only tells the reader of the message where the number stood.
float Number(std::string_view text, std::string_view what) {
    float number = 0;
    if (!FromText(Trimmed(text), number)) Fail<ArgumentError>("{}: '{}' is no number", what, text);
    return number;
}

// --- paths

struct Command {
    char Letter;
    std::vector<float> Numbers;
};

bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// "M10,20C-5-6 7 8 9 9Z": a minus sign begins a new number.
std::vector<Command> ReadCommands(std::string_view d) {
    std::vector<Command> commands;
    for (std::size_t at = 0; at < d.size();) {
        if (IsLetter(d[at])) {
            commands.push_back({d[at++], {}});
        } else if (std::string_view(" \t\r\n,").find(d[at]) != std::string_view::npos) {
            ++at;
        } else {
            // Starting one further on keeps a leading minus in its number, so "-5-6" is read as -5
            // and then -6.
            std::size_t end = at + 1;
            while (end < d.size() && !IsLetter(d[end]) && std::string_view(" \t\r\n,-").find(d[end]) == d.npos) ++end;
            // Numbers are stored with the latest command, so there must be one.
            if (commands.empty()) Fail<ArgumentError>("the path '{}' begins without a command", d);
            commands.back().Numbers.push_back(Number(d.substr(at, end - at), "path"));
            at = end;
        }
    }
    if (commands.empty()) Fail<ArgumentError>("the path '{}' has no command", d);
    return commands;
}

// Pair 1 is numbers 2 and 3, so the command needs at least four.
Vec2 PlaceIn(const Command& command, std::size_t pair) {
    if (command.Numbers.size() < pair * 2 + 2) Fail<ArgumentError>("a path's {} lacks a number", command.Letter);
    return {command.Numbers[pair * 2], command.Numbers[pair * 2 + 1]};
}

// The end point of an H, V, L or M command.
Vec2 EndOf(const Command& command, const std::vector<Vec2>& points) {
    if (command.Letter == 'M' || command.Letter == 'L') return PlaceIn(command, 0);
    // H and V give one coordinate and take the other from the point before.
    if (points.empty() || command.Numbers.empty())
        Fail<ArgumentError>("a path's {} has nothing to go from", command.Letter);
    return command.Letter == 'H' ? Vec2{command.Numbers[0], points.back().Y}
                                 : Vec2{points.back().X, command.Numbers[0]};
}

// --- elements

std::string Attribute(const Element& element, const char* name, const char* otherwise = "") {
    // Boost's property tree keeps the attributes of an element in a child named "<xmlattr>".
    return element.get(std::string("<xmlattr>.") + name, std::string(otherwise));
}

float NumberOf(const Element& element, const char* name, const char* otherwise = "") {
    return Number(Attribute(element, name, otherwise), name);
}

// The value after a name such as "fill:", up to any of the characters in `ends`.
std::string StyleOf(std::string_view style, std::string_view name, std::string_view ends) {
    // In "fill:#F00;stroke:red", the name "fill:" with the end ";" gives "#F00". Without an end
    // character the value runs to the end of the text.
    const std::size_t at = style.find(name);
    if (at == style.npos) return {};
    const std::string_view rest = style.substr(at + name.size());
    return std::string(rest.substr(0, rest.find_first_of(ends)));
}

int ColorPart(std::string_view text) {
    int part = 0;
    if (!FromText(Trimmed(text), part) || part < 0 || part > 255)
        Fail<ArgumentError>("'{}' is no part of a colour", text);
    return part;
}

// Returns false for an empty colour or "none".
bool ReadColor(const std::string& text, Color& color) {
    // Set first, so that an absent colour is also transparent.
    color = {0, 0, 0, 0};
    if (text.empty() || text.find("none") != text.npos) return false;
    if (const std::size_t open = text.find('('); text.starts_with("rgb") && open != text.npos) {
        const std::string inside = text.substr(open + 1, text.find(')') - open - 1);
        const std::vector<std::string_view> parts = Split(inside);
        if (parts.size() < 3) Fail<ArgumentError>("'{}' is no colour", text);
        // Alpha is written from 0 to 1 but the other parts from 0 to 255. Bringing it to their
        // range lets one division serve all four: 0.5 becomes 128.
        const float alpha = parts.size() > 3 ? std::nearbyint(Number(parts[3], "alpha") * 255) : 255;
        color = Color{static_cast<float>(ColorPart(parts[0])), static_cast<float>(ColorPart(parts[1])),
                      static_cast<float>(ColorPart(parts[2])), std::clamp(alpha, 0.0f, 255.0f)} *
                (1 / 255.0f);
        return true;
    }
    static constexpr std::pair<std::string_view, std::string_view> Named[] = {
        {"black", "#000000"},  {"white", "#FFFFFF"}, {"red", "#FF0000"},  {"green", "#008000"}, {"blue", "#0000FF"},
        {"yellow", "#FFFF00"}, {"gray", "#808080"},  {"grey", "#808080"}, {"orange", "#FFA500"}};
    // Names are replaced before the length check below, which would otherwise take "blue" or
    // "grey" for a short hex colour.
    std::string hex = text;
    for (const auto& [name, is] : Named) {
        if (text == name) hex = is;
    }
    // "#F0A" becomes "#FF00AA"; a fourth digit is the alpha.
    if (hex.size() == 4 || hex.size() == 5) {  // #F0A: each digit stands for two
        std::string wide = "#";
        for (const char digit : hex.substr(1)) wide.append(2, digit);
        hex = wide;
    }
    if (FromText(hex, color)) return true;
    logger.Warn("Color string: '{}' could not be parsed. Returning black.", text);
    color = {0, 0, 0, 1};
    return false;
}

void ReadShape(const Element& element, SvgShape& shape) {
    const std::string style = Attribute(element, "style");
    std::string fill = Attribute(element, "fill"), stroke = Attribute(element, "stroke"), width;
    // A style attribute replaces the separate fill, stroke and stroke-width attributes altogether;
    // they are not consulted for what it leaves out.
    if (!style.empty()) {
        fill = StyleOf(style, "fill:", ";");
        stroke = StyleOf(style, "stroke:", ";");
        // Ends at the unit as well, so "2px" gives "2".
        width = StyleOf(style, "stroke-width:", "px;");
    } else {
        // A stroke colour without a width is drawn 1 wide; without a colour the width defaults to
        // 0 and there is no stroke.
        const bool isDrawn = !stroke.empty() && stroke.find("none") == stroke.npos;
        width = Attribute(element, "stroke-width", isDrawn ? "1" : "0");
    }
    shape.Id = Attribute(element, "id");
    shape.HasFill = ReadColor(fill, shape.Fill);
    shape.HasStroke = FromText(width, shape.StrokeWidth) && shape.StrokeWidth > 0;
    ReadColor(stroke, shape.Stroke);
}

struct Reader {
    float PointsPerUnit, Scale;
    SvgData Data;

    // The y axis of SVG points down, so y changes its sign.
    Vec2 Placed(float x, float y) const { return Vec2{x, -y} * Scale; }

    // `isClip` holds for the direct children of a clipPath, whose rectangles are left out while
    // other shapes are still collected.
    void Read(const Element& parent, bool isClip) {
        for (const auto& [name, element] : parent) {
            if (name == "path") {
                // The reference stays valid because nothing is added to the paths until the
                // recursive call below, after its last use.
                SvgPath& path = Data.Paths.emplace_back(ReadSvgPath(Attribute(element, "d"), PointsPerUnit, Scale));
                ReadShape(element, path);
            } else if (name == "rect" && !isClip) {
                SvgRect& rect = Data.Rects.emplace_back();
                rect.Position = Placed(NumberOf(element, "x", "0"), NumberOf(element, "y", "0"));
                rect.Size = {NumberOf(element, "width"), NumberOf(element, "height")};
                // "rotate(45 10 10)" gives "45"; the centre of rotation is not read.
                const std::string turn = StyleOf(Attribute(element, "transform"), "rotate(", " ,)");
                if (!turn.empty()) FromText(turn, rect.Rotation);
                ReadShape(element, rect);
            } else if (name == "circle" || name == "ellipse") {
                const bool isCircle = name == "circle";
                SvgEllipse& ellipse = (isCircle ? Data.Circles : Data.Ellipses).emplace_back();
                ellipse.Position = Placed(NumberOf(element, "cx"), NumberOf(element, "cy"));
                ellipse.Radius = {NumberOf(element, isCircle ? "r" : "rx"), NumberOf(element, isCircle ? "r" : "ry")};
                ReadShape(element, ellipse);
            }
            // Descends into every element, known or not, so shapes inside groups end up in the
            // same flat lists.
            Read(element, name == "clipPath");
        }
    }
};

}  // namespace

// Works in three passes: collects points in the units of the drawing, then flips and scales them,
// then drops repeated ones. `pointsPerUnit` therefore refers to lengths before scaling.
SvgPath ReadSvgPath(std::string_view d, float pointsPerUnit, float scale) {
    SvgPath path;
    const std::vector<Command> commands = ReadCommands(d);
    for (std::size_t i = 0; i < commands.size(); ++i) {
        const Command& command = commands[i];
        switch (command.Letter) {
            case 'H':
            case 'V':
                // Of several in a row only the last counts.
                if (i + 1 < commands.size() && commands[i + 1].Letter == command.Letter) break;
                [[fallthrough]];
            case 'M':
            case 'L':
                path.Points.push_back(EndOf(command, path.Points));
                break;
            case 'C': {
                if (path.Points.empty()) Fail<ArgumentError>("a path's C has nothing to go from");
                // Starts where the last command ended, so the order of the commands matters.
                const BezierCurve curve(path.Points.back(), PlaceIn(command, 0), PlaceIn(command, 1),
                                        PlaceIn(command, 2));
                // A curve of length 4 at 2 points per unit gets 8 points. Even the shortest gets
                // 3, which also keeps the divisor below from being zero.
                const int count =
                    static_cast<int>(std::clamp(std::nearbyint(curve.Length() * pointsPerUnit), 3.0f, 1e5f));
                for (int n = 0; n < count; ++n) {
                    // Runs from t = 0 to t = 1 with both ends included. The first repeats the
                    // point already in the list, and the last pass removes it.
                    path.Points.push_back(curve.At(static_cast<float>(n) / static_cast<float>(count - 1)));
                }
                break;
            }
            case 'Z':
                path.IsClosed = true;
                break;
            default:
                break;
        }
    }
    for (Vec2& point : path.Points) point = Vec2{point.X, -point.Y} * scale;

    // Drop consecutive duplicates. The first point is compared with the last.
    std::vector<Vec2> kept;
    for (const Vec2 point : path.Points) {
        // For a square whose fifth point repeats the first, the first is dropped and four stay. If
        // all points coincide, none is left.
        const Vec2 before = kept.empty() ? path.Points.back() : kept.back();
        // This is a squared length, so points closer than 0.00001 count as the same.
        if (LengthSquared(point - before) >= 1e-10f) kept.push_back(point);
    }
    path.Points = std::move(kept);
    return path;
}

// Unlike ReadSvgPath it neither samples, flips nor scales, and it gives up on commands that it
// cannot represent.
std::optional<BezierSpline> ReadPath(std::string_view d) {
    std::vector<Vec2> points;
    const auto goStraight = [&](Vec2 to) {
        const Vec2 from = points.back();
        // Handles at the thirds make a straight cubic: from 0 to 9 they are 3 and 6. A line of no
        // length adds no curve, as with a Z when the path is already back at its start.
        if (from != to) points.insert(points.end(), {Lerp(from, to, 1 / 3.0f), Lerp(from, to, 2 / 3.0f), to});
    };
    try {
        for (const Command& command : ReadCommands(d)) {
            // Allows exactly one M, and only as the first command, since a spline is a single
            // connected path.
            if ((command.Letter == 'M') != points.empty()) return {};
            if (command.Letter == 'M') {
                points.push_back(PlaceIn(command, 0));
            } else if (command.Letter == 'C') {
                // Six numbers add one curve and twelve add two. An odd count makes PlaceIn throw
                // on the last pair.
                for (std::size_t i = 0; i * 2 < command.Numbers.size(); ++i) points.push_back(PlaceIn(command, i));
            } else if (command.Letter == 'Z') {
                goStraight(points.front());
            } else if (command.Letter == 'L' || command.Letter == 'H' || command.Letter == 'V') {
                goStraight(EndOf(command, points));
            } else {
                return {};
            }
        }
        // The constructor throws if the points do not form whole curves, for example after an M
        // alone, and that too ends in the handler below.
        return BezierSpline(std::move(points));
    } catch (const ArgumentError&) {
        return {};
    }
}

SvgData ReadSvg(std::string_view text, float pointsPerUnit, float scale) {
    Element document;
    std::istringstream stream{std::string(text)};
    try {
        boost::property_tree::read_xml(stream, document);
    } catch (const boost::property_tree::xml_parser_error& error) {
        Fail<ArgumentError>("line {}: {}", error.line(), error.message());
    }
    // Comments before the root element are siblings of it in the tree.
    const auto root = std::ranges::find_if(document, [](const auto& child) { return child.first != "<xmlcomment>"; });
    if (root == document.end()) Fail<ArgumentError>("the drawing is empty");
    const auto sizeOf = [&](const char* name) {
        const std::string size = Attribute(root->second, name);
        // A relative size such as "100%" has nothing to refer to here, so 100 stands in for any
        // percentage.
        return size.find('%') == size.npos ? Number(size, name) : 100;
    };
    Reader reader{pointsPerUnit, scale, {}};
    reader.Data.Width = sizeOf("width");
    reader.Data.Height = sizeOf("height");
    reader.Read(root->second, false);
    // The explicit move is needed because a member of a local object is not moved from by itself.
    return std::move(reader.Data);
}
