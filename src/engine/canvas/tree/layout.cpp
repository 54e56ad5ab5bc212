/*
 * Works out the sizes and places of widgets by measuring and then placing them. WantedWidth and
 * WantedHeight measure a node from its children and cache the results in it; WantedWidth also
 * decides whether the node is Empty and so left out. Place sets a node's size and hands its
 * children to the routine for its layout, then to PlaceFloating; these call Put, which calls Place
 * for the child. Share carries a child's width in a row, or its height in a column, from one loop
 * to the next. Place skips nodes whose size is unchanged, unless NeedsLayout is set.
 */
#include "engine/canvas/tree/layout.h"

#include <algorithm>
#include <utility>

namespace canvas {

namespace {

// A leaf without a font size is treated as a picture or a plain surface.
bool IsLabel(const Node& node) { return node.Layout == LayoutKind::Leaf && node.FontSize > 0; }

// Containers take all the available width; labels and pictures keep their own. A picture with "cover" has no width of
// its own and stretches too.
bool Stretches(const Node& node) {
    // A value below 0 means unset, for fixed, maximum and cached sizes alike.
    return (node.Layout != LayoutKind::Leaf || node.Covers) && !node.Hugs && node.FixedWidth < 0;
}

// Whether the node can shrink: it scrolls, or contains something that does.
bool GivesWay(const Node& node) {
    if (node.Scrolls) return true;
    // A fixed height shields the parent: whatever scrolls inside cannot make this node lower.
    if (node.Layout == LayoutKind::Leaf || node.FixedHeight >= 0) return false;
    for (const Node* child = node.First(); child; child = child->Next()) {
        // Floating children add nothing to the height, so they cannot give any back.
        if (child->TakesRoom() && !child->Floats() && GivesWay(*child)) return true;
    }
    return false;
}

// Turns an alignment into a fraction of the spare room: Start gives 0, the next value 0.5 and the
// one after it 1. A place of 0 is unset and takes the default.
float Part(std::uint8_t place, std::uint8_t unset) { return static_cast<float>((place ? place : unset) - Start) / 2; }

// Pictures keep their proportions when one side is given.
Vec2 PictureSize(const Node& node) {
    if (!node.Picture) return {std::max(node.FixedWidth, 0.0f), std::max(node.FixedHeight, 0.0f)};
    const Vec2 own = node.Picture->WidgetSize();
    if (node.FixedWidth >= 0 && node.FixedHeight >= 0) return {node.FixedWidth, node.FixedHeight};
    // A picture of 200 by 100 with a fixed width of 50 becomes 25 high. A picture without a width
    // of its own gives 0 instead of a division by zero.
    if (node.FixedWidth >= 0) return {node.FixedWidth, own.X > 0 ? node.FixedWidth * own.Y / own.X : 0};
    if (node.FixedHeight >= 0) return {own.Y > 0 ? node.FixedHeight * own.X / own.Y : 0, node.FixedHeight};
    return own;
}

}  // namespace

Layout::Insets Layout::InsetsOf(const Node& node) const {
    // The bits of Safe choose the sides that also keep clear of the safe area: 5 is 1 + 4, so left
    // and right.
    return {static_cast<float>(node.Pad[0]) + (node.Safe & 1 ? Safe.Left : 0),
            static_cast<float>(node.Pad[1]) + (node.Safe & 2 ? Safe.Top : 0),
            static_cast<float>(node.Pad[2]) + (node.Safe & 4 ? Safe.Right : 0),
            static_cast<float>(node.Pad[3]) + (node.Safe & 8 ? Safe.Bottom : 0)};
}

bool Layout::IsInFlow(Node& node) {
    if (!node.TakesRoom() || node.Floats()) return false;
    // Measuring is what sets Empty. It also fills the cache, so callers may read the child's
    // WantedWidth directly afterwards.
    WantedWidth(node);
    return !node.Empty;
}

float Layout::WantedWidth(Node& node) {
    if (node.WantedWidth >= 0) return node.WantedWidth;
    float wanted = 0;
    bool hasContent = false;
    if (IsLabel(node)) {
        wanted = text.OneLineWidth(node);
        hasContent = wanted > 0;
        if (node.MaxWidth >= 0 && wanted > node.MaxWidth) {
            // A text that breaks takes only the width of its longest line.
            const NodeText::Fit& fit = text.Fit(node, node.MaxWidth);
            // If the text was made smaller to fit, its line width is not used, and the limit below
            // applies instead.
            if (fit.Breaks && fit.FontSize == node.FontSize) wanted = fit.Size.X;
        }
    } else if (node.Layout == LayoutKind::Leaf) {
        wanted = PictureSize(node).X;
        hasContent = node.Picture || node.Tint.IsSet();
    } else {
        const float gap = node.Gap[0];
        float sum = 0, widest = 0;
        int count = 0;
        for (Node* child = node.First(); child; child = child->Next()) {
            if (!IsInFlow(*child)) {
                // A floating child keeps its parent from being empty, though it adds no width.
                hasContent |= child->TakesRoom() && child->Floats();
                continue;
            }
            sum += child->WantedWidth;
            ++count;
            // Wide children take the room that is there, so they do not make the columns wider.
            if (!child->Wide) widest = std::max(widest, child->WantedWidth);
        }
        const auto columns = static_cast<float>(std::max<int>(node.Columns, 1));
        // Three children of 50 with a gap of 10 need 150 + 20 = 170.
        if (node.Layout == LayoutKind::Row && count > 0) wanted = sum + gap * static_cast<float>(count - 1);
        // All columns are as wide as the widest child: three columns for a widest child of 50 and
        // a gap of 10 need 170, however many children there are.
        if (node.Layout == LayoutKind::Grid) wanted = widest * columns + gap * (columns - 1);
        if (node.Layout == LayoutKind::Column || node.Layout == LayoutKind::Stack) wanted = widest;
        // A tinted panel without children counts as content. One whose children are all hidden
        // does not, and disappears with them.
        hasContent |= count > 0 || (!node.First() && (node.Picture || node.Tint.IsSet()));
        wanted += InsetsOf(node).Across();
    }
    // The order decides which limit wins: a fixed width replaces the minimum, and the maximum
    // comes last. With a minimum of 200 and a maximum of 150, the result is 150.
    wanted = std::max(wanted, node.MinWidth);
    // A fixed size or a share in growth keeps a node without content in the layout, for example as
    // a spacer.
    node.Empty = !hasContent && node.FixedWidth < 0 && node.FixedHeight < 0 && node.Grow == 0;
    if (node.FixedWidth >= 0) wanted = node.FixedWidth;
    if (node.MaxWidth >= 0) wanted = std::min(wanted, node.MaxWidth);
    return node.WantedWidth = wanted;
}

float Layout::WidthIn(Node& child, float room) {
    // A fixed width is kept even if it exceeds the room.
    if (child.FixedWidth >= 0) return child.FixedWidth;
    if (!Stretches(child)) return std::min(WantedWidth(child), room);
    return child.MaxWidth >= 0 ? std::min(room, child.MaxWidth) : room;
}

// Growing children share the spare width. If the row is too narrow, scrolling children shrink first, then all without a
// fixed width shrink in proportion.
void Layout::ShareWidths(Node& row, float room) {
    float used = 0, grow = 0, scrolling = 0, soft = 0;
    int count = 0;
    for (Node* child = row.First(); child; child = child->Next()) {
        if (!IsInFlow(*child)) continue;
        // Everyone starts from the wanted width; the second loop only corrects it.
        child->Share = child->WantedWidth;
        used += child->Share;
        grow += child->Grow;
        ++count;
        // Children without a fixed width fall into two pools, which are drawn on one after the
        // other.
        if (child->FixedWidth < 0) (child->Scrolls ? scrolling : soft) += child->Share;
    }
    // Negative when the children do not fit.
    float rest = room - used - row.Gap[0] * static_cast<float>(std::max(count - 1, 0));
    // A scrolling row keeps the wanted widths, since its content may be wider than the row. Spare
    // room that nobody grows into is left for the alignment.
    if (row.Scrolls || (rest >= 0 && grow == 0)) return;
    // If 50 are missing and the pools hold 30 and 100, scrolling children give all their 30 and
    // the others 20, so each of the latter keeps 80 percent of its width.
    const float fromScrolling = std::clamp(-rest, 0.0f, scrolling),
                fromSoft = std::clamp(-rest - fromScrolling, 0.0f, soft);
    for (Node* child = row.First(); child; child = child->Next()) {
        if (!IsInFlow(*child)) continue;
        if (rest >= 0) {
            // `grow` cannot be 0 here because of the return above. With 60 to spare, children that
            // grow by 1 and 2 get 20 and 40.
            child->Share += rest * child->Grow / grow;
        } else if (child->FixedWidth < 0) {
            const float all = child->Scrolls ? scrolling : soft, taken = child->Scrolls ? fromScrolling : fromSoft;
            if (all > 0) child->Share *= 1 - taken / all;
        }
    }
}

float Layout::WantedHeight(Node& node, float width) {
    if (node.FixedHeight >= 0) return node.FixedHeight;
    // The cache holds one width at a time, so asking for another width measures again and replaces
    // it.
    if (node.WantedHeight >= 0 && node.WidthOfWantedHeight == width) return node.WantedHeight;
    const Insets insets = InsetsOf(node);
    const float room = std::max(width - insets.Across(), 0.0f), gap = node.Gap[1];
    float wanted = 0;
    switch (node.Layout) {
        case LayoutKind::Leaf:
            if (IsLabel(node)) {
                if (node.Text && !node.Text->Text.empty()) wanted = text.Fit(node, width).Size.Y;
            } else {
                const Vec2 own = PictureSize(node);
                // A picture that is too wide, or one that covers, takes its height from the
                // offered width: 400 by 200 in a width of 100 becomes 50 high.
                const bool follows = own.X > 0 && (own.X > width || node.Covers);
                wanted = follows ? own.Y * width / own.X : own.Y;
            }
            break;
        case LayoutKind::Row:
            // Sets the Share of the children, which the loop below reads. Heights depend on it
            // because texts break at that width.
            ShareWidths(node, room);
            for (Node* child = node.First(); child; child = child->Next()) {
                if (IsInFlow(*child)) wanted = std::max(wanted, WantedHeight(*child, child->Share));
            }
            break;
        case LayoutKind::Column: {
            int count = 0;
            for (Node* child = node.First(); child; child = child->Next()) {
                if (IsInFlow(*child)) {
                    wanted += WantedHeight(*child, WidthIn(*child, room));
                    ++count;
                }
            }
            wanted += gap * static_cast<float>(std::max(count - 1, 0));
            break;
        }
        case LayoutKind::Stack:
            for (Node* child = node.First(); child; child = child->Next()) {
                if (IsInFlow(*child)) wanted = std::max(wanted, WantedHeight(*child, WidthIn(*child, room)));
            }
            break;
        case LayoutKind::Grid:
            // Without insets, the grid only measures and moves nothing.
            wanted = GridHeight(node, room, nullptr);
            break;
    }
    if (node.Layout != LayoutKind::Leaf) {
        // The safe area's inset is added to the minimum height.
        const float safe = insets.Down() - static_cast<float>(node.Pad[1] + node.Pad[3]);
        wanted = std::max(wanted + insets.Down(), node.MinHeight + safe);
    }
    // The height is valid for this width alone, so both are stored together.
    node.WidthOfWantedHeight = width;
    return node.WantedHeight = wanted;
}

// Columns are equally wide, and a partial last line follows the grid's alignment. In a grid with its least number of
// columns, a "wide" child gets its own line. One that has room for more begins with it, and other lines stand beside
// it.
class Layout::Grid {
public:
    // Holds the column count and cell width for one pass, either measuring or placing.
    Grid(Layout& layout, Node& grid, float room, const Insets* insets)
        : layout(layout),
          grid(grid),
          room(room),
          gap{static_cast<float>(grid.Gap[0]), static_cast<float>(grid.Gap[1])},
          insets(insets),
          least(std::max<int>(grid.Columns, 1)),
          columns(least) {
        // One gap is added to the room because n columns have n - 1 gaps: a room of 320 with a gap
        // of 10 and columns of at least 100 gives 330 / 110 = 3. The cells are then (320 - 20) / 3
        // = 100 wide.
        if (grid.MinColumn > 0) columns = std::max(least, static_cast<int>((room + gap.X) / (grid.MinColumn + gap.X)));
        cell = (room - gap.X * static_cast<float>(columns - 1)) / static_cast<float>(columns);
    }

    // Measuring and placing run through the same code, so the height promised is the height used;
    // PlaceChild does nothing while measuring.
    float Height() {
        if (grid.Packed) return PackedHeight();
        float top = 0;
        Node* next = grid.First();
        // With columns to spare, the wide children come first, whatever their position among the
        // others. Each takes some of the other children beside it and moves `next` past them.
        if (columns > least) {
            for (Node* child = grid.First(); child; child = child->Next()) {
                if (child->Wide && layout.IsInFlow(*child)) AddBeside(*child, next, top);
            }
        }
        // A line without children means that the end is reached.
        for (Line line = LineFrom(next, columns); line.Count > 0; line = LineFrom(line.End, columns)) {
            if (top > 0) top += gap.Y;
            Place(line, columns, 0, top, line.Height);
            top += line.Height;
        }
        return top;
    }

private:
    struct Line {
        Node *First = nullptr, *End = nullptr;
        int Count = 0;
        float Height = 0;
    };

    // There are no lines: each child goes to the column that ends first.
    float PackedHeight() {
        // Holds where the next child would begin in each column, gap included.
        std::vector<float> ends(static_cast<std::size_t>(columns));
        for (Node* child = grid.First(); child; child = child->Next()) {
            if (!layout.IsInFlow(*child)) continue;
            // Among equal columns the leftmost is taken.
            const auto end = std::ranges::min_element(ends);
            const float height = layout.WantedHeight(*child, layout.WidthIn(*child, cell));
            PlaceChild(*child, cell, (cell + gap.X) * static_cast<float>(end - ends.begin()), *end, height);
            *end += height + gap.Y;
        }
        // Removes the gap after the last child. Without children, this would be negative, hence
        // the limit.
        return std::max(std::ranges::max(ends) - gap.Y, 0.0f);
    }

    bool HasOwnLine(const Node& child) const { return child.Wide && columns == least; }
    // In a grid with columns to spare, wide children are left to AddBeside and must be skipped
    // here.
    bool IsInLine(Node& child) { return (!child.Wide || columns == least) && layout.IsInFlow(child); }
    // Three cells of 100 with a gap of 10 are 320 wide, because the gaps between them belong to
    // the width.
    float Across(int cells) const { return cell * static_cast<float>(cells) + gap.X * static_cast<float>(cells - 1); }
    float Offered(const Node& child) const { return HasOwnLine(child) ? room : cell; }

    // Collects children up to `most` cells and measures the line's height. The range from First to
    // End can contain children that do not belong to the line, so whoever walks it must test
    // IsInLine again.
    Line LineFrom(Node* first, int most) {
        Line line{first, first};
        for (; line.End && line.Count < most; line.End = line.End->Next()) {
            Node& child = *line.End;
            if (!IsInLine(child)) continue;
            // The wide child is not consumed; it begins the next line.
            if (HasOwnLine(child) && line.Count > 0) break;
            line.Height = std::max(line.Height, layout.WantedHeight(child, layout.WidthIn(child, Offered(child))));
            ++line.Count;
            if (!HasOwnLine(child)) continue;
            // The break skips the loop's own step, so End is moved past the wide child here.
            line.End = child.Next();
            break;
        }
        return line;
    }

    // The lines beside it, from `next` on, share its height if they are lower.
    void AddBeside(Node& wide, Node*& next, float& top) {
        if (top > 0) top += gap.Y;
        // Of 5 columns with a least number of 3, the wide child takes 3, and lines of 2 stand
        // beside it.
        const int beside = columns - least;
        const float own = layout.WantedHeight(wide, layout.WidthIn(wide, Across(least)));
        float used = 0;
        int lines = 0;
        Node* end = next;
        for (Line line = LineFrom(next, beside); line.Count > 0; line = LineFrom(end, beside)) {
            const float after = used + (lines > 0 ? gap.Y : 0) + line.Height;
            // The first line is taken in any case; a further one only if it ends no more than half
            // its height below the wide child. With a height of 200, lines of 80 and a gap of 10,
            // two lines end at 170, and the third would end at 260, beyond 240.
            if (lines > 0 && after > own + line.Height / 2) break;
            used = after;
            end = line.End;
            ++lines;
        }
        // In that example, (200 - 170) / 2 adds 15 to both lines, so they end level with the wide
        // child.
        const float height = std::max(own, used), more = lines > 0 ? (height - used) / static_cast<float>(lines) : 0;
        float at = top;
        // The same lines are collected again, now that their final height is known. This also
        // moves the caller's `next` past them.
        for (; lines > 0; --lines) {
            const Line line = LineFrom(next, beside);
            Place(line, beside, Across(least) + gap.X, at, line.Height + more);
            at += line.Height + more + gap.Y;
            next = line.End;
        }
        PlaceChild(wide, Across(least), 0, top, height);
        top += height;
    }

    void Place(const Line& line, int most, float left, float top, float height) {
        // A single cell of 100 in a line of 320 moves by 110 if centred, and a full line does not
        // move.
        left += (Across(most) - Across(line.Count)) * Part(grid.Align.X, Start);
        for (Node* child = line.First; child != line.End; child = child->Next()) {
            if (!IsInLine(*child)) continue;
            // A child with its own line starts at the left edge and is offered the whole room.
            PlaceChild(*child, Offered(*child), HasOwnLine(*child) ? 0 : left, top, height);
            left += cell + gap.X;
        }
    }

    void PlaceChild(Node& child, float offered, float left, float top, float height) {
        if (!insets) return;
        const float width = layout.WidthIn(child, offered);
        // Containers that stretch fill the line's height, so that panels side by side end level.
        // Others keep their own height and are centred.
        const bool isSurface = Stretches(child) && child.FixedHeight < 0;
        const float own = isSurface ? height : layout.WantedHeight(child, width);
        layout.Put(child, insets->Left + left + (offered - width) / 2, insets->Top + top + (height - own) / 2, width,
                   own);
    }

    Layout& layout;
    Node& grid;
    const float room;
    const Vec2 gap;
    const Insets* const insets;  // null when only the height is wanted
    const int least;
    int columns;
    float cell;
};

float Layout::GridHeight(Node& grid, float room, const Insets* insets) {
    return Grid(*this, grid, room, insets).Height();
}

Vec2 Layout::PlaceRow(Node& row, const Insets& insets) {
    const float room = row.Width - insets.Across(), down = row.Height - insets.Down(), gap = row.Gap[0];
    ShareWidths(row, room);
    // Starts one gap below zero to make up for the gap counted with the first child.
    float used = -gap;
    for (Node* child = row.First(); child; child = child->Next()) {
        if (IsInFlow(*child)) used += child->Share + gap;
    }
    // If the children are too wide, the row starts at its left edge whatever the alignment.
    float left = insets.Left + std::max(room - used, 0.0f) * Part(row.Align.X, Start);
    for (Node* child = row.First(); child; child = child->Next()) {
        if (!IsInFlow(*child)) continue;
        const float width = child->Share;
        // A fixed height may exceed the row; a measured one is cut to it.
        const float height = child->Tall               ? down
                             : child->FixedHeight >= 0 ? child->FixedHeight
                                                       : std::min(WantedHeight(*child, width), down);
        Put(*child, left, insets.Top + (down - height) * Part(row.Align.Y, Middle), width, height);
        left += width + gap;
    }
    // The width used may exceed the row's, and that is what gives a scrolling row its range.
    return {used + insets.Across(), row.Height};
}

Vec2 Layout::PlaceColumn(Node& column, const Insets& insets) {
    const float room = column.Width - insets.Across(), down = column.Height - insets.Down(), gap = column.Gap[1];
    float used = 0, grow = 0, scrolling = 0, pictures = 0;
    int count = 0;
    for (Node* child = column.First(); child; child = child->Next()) {
        if (!IsInFlow(*child)) continue;
        // In a column, Share holds the height before growing or shrinking.
        child->Share = WantedHeight(*child, WidthIn(*child, room));
        used += child->Share;
        grow += child->Grow;
        ++count;
        if (child->FixedHeight >= 0) continue;
        if (GivesWay(*child)) scrolling += child->Share;
        if (child->Picture && child->Layout == LayoutKind::Leaf) pictures += child->Share;
    }
    used += gap * static_cast<float>(std::max(count - 1, 0));
    // A scrolling column is never short of room, so its children keep their heights.
    const float rest = column.Scrolls ? std::max(down - used, 0.0f) : down - used;
    // Scrolling children shrink first, then pictures. If 100 are missing with 60 and 80 to take
    // from, the first give 60 and the pictures 40, half their height. What is still missing lets
    // the children run over the lower edge.
    const float fromScrolling = std::clamp(-rest, 0.0f, scrolling);
    const float fromPictures = std::clamp(-rest - fromScrolling, 0.0f, pictures);
    float top = insets.Top;
    // Growing children use up the spare height, which leaves nothing to align.
    if (grow == 0) top += std::max(rest, 0.0f) * Part(column.Align.Y, Start);
    for (Node* child = column.First(); child; child = child->Next()) {
        if (!IsInFlow(*child)) continue;
        float width = WidthIn(*child, room), height = child->Share;
        if (rest > 0 && grow > 0) height += rest * child->Grow / grow;
        if (rest < 0 && child->FixedHeight < 0) {
            if (GivesWay(*child)) {
                if (scrolling > 0) height *= 1 - fromScrolling / scrolling;
            } else if (child->Picture && child->Layout == LayoutKind::Leaf && pictures > 0) {
                height *= 1 - fromPictures / pictures;
                // The width shrinks by the same factor as the height, so the picture is not
                // distorted.
                width *= height / child->Share;
            }
        }
        // A label's own alignment overrides the column's.
        const std::uint8_t side = IsLabel(*child) && child->Align.X ? child->Align.X : column.Align.X;
        Put(*child, insets.Left + (room - width) * Part(side, Start), top, width, height);
        top += height + gap;
    }
    // This is the height before shrinking or growing. Place raises it to at least the node's own
    // height.
    return {column.Width, used + insets.Down()};
}

void Layout::PlaceStack(Node& stack, const Insets& insets) {
    const float room = stack.Width - insets.Across(), down = stack.Height - insets.Down();
    for (Node* child = stack.First(); child; child = child->Next()) {
        if (!IsInFlow(*child)) continue;
        float width = WidthIn(*child, room);
        // Containers that stretch become as high as the stack, so that layers cover each other.
        float height = Stretches(*child) && child->FixedHeight < 0 ? down : std::min(WantedHeight(*child, width), down);
        if (child->FixedHeight >= 0) height = child->FixedHeight;
        float left = insets.Left + (room - width) * Part(stack.Align.X, Middle);
        if (child->Filled && Stretches(*child)) {
            // The filled part of a bar is at least as wide as it is high, so that its round ends fit.
            const float fill = std::clamp(stack.Fill, 0.0f, 1.0f);
            // A stack 200 wide with insets of 10 in all is filled by 90 at a Fill of 0.5. At 0.02,
            // a part 20 high is 20 wide instead of -6, and at 0 it vanishes.
            width = fill > 0 ? std::max(stack.Width * fill - insets.Across(), height) : 0;
            left = insets.Left;
        } else if (child->Filled) {
            // A child with its own width moves along the bar instead of growing: with a room of
            // 180, a width of 20 and a Fill of 0.25, it stands 40 from the left inset.
            left = insets.Left + (room - width) * std::clamp(stack.Fill, 0.0f, 1.0f);
        }
        Put(*child, left, insets.Top + (down - height) * Part(stack.Align.Y, Middle), width, height);
    }
}

// How far the node's floating children extend above its upper edge.
float Layout::Overhang(Node& node, float width) {
    float most = 0;
    for (Node* child = node.First(); child; child = child->Next()) {
        if (!child->TakesRoom() || child->EdgeAnchor.Y != Start) continue;
        // Such a child is centred on the edge, so half of it extends above, plus any upward shift:
        // a height of 60 and a shift of 10 give 40.
        most = std::max(most, WantedHeight(*child, WidthIn(*child, width)) / 2 + child->Shift.Y);
    }
    return most;
}

void Layout::PlaceFloating(Node& node, const Insets& insets) {
    // Popups placed directly on the canvas stay inside the safe area, and above the canvas's bottom inset. Beside them
    // there is room for a close button that extends over their edge.
    constexpr float Margin = 24, Beside = 30;
    const bool isCanvas = node.ParentOffset == 0;
    const Insets inner =
        isCanvas ? Insets{Safe.Left, Safe.Top + Margin, Safe.Right, Safe.Bottom + insets.Bottom + Margin} : insets;
    for (Node* child = node.First(); child; child = child->Next()) {
        if (!child->TakesRoom() || !child->Floats()) continue;
        // A child on an edge is placed against the node's full size, without its insets, and may
        // extend beyond it.
        const bool isOn = child->EdgeAnchor.X || child->EdgeAnchor.Y;
        const float room = isOn ? node.Width : node.Width - inner.Across();
        // The room above a canvas child is kept free for what sticks out of it, so that this stays
        // within the area too.
        const float over = isCanvas ? Overhang(*child, room) : 0;
        const float down = isOn ? node.Height : node.Height - inner.Down() - over;
        // In a room of 600, a popup gets at most 540, with 30 left on both sides. A child on an
        // edge may be wider than the node.
        const float most = isOn ? WantedWidth(*child) : isCanvas && child->IsPopup ? room - 2 * Beside : room;
        const float width = child->Wide ? room : std::min(WantedWidth(*child), most);
        if (child->Empty) continue;
        const float own = WantedHeight(*child, width), height = child->Tall ? down : isOn ? own : std::min(own, down);
        if (isOn) {
            // Centres the child on a point of the edge: at the right edge of a node 200 wide, a
            // child of 40 reaches from 180 to 220.
            Put(*child, node.Width * Part(child->EdgeAnchor.X, Middle) - width / 2,
                node.Height * Part(child->EdgeAnchor.Y, Middle) - height / 2, width, height);
        } else {
            Put(*child, inner.Left + (room - width) * Part(child->InnerAnchor.X, Middle),
                inner.Top + over + (down - height) * Part(child->InnerAnchor.Y, Middle), width, height);
        }
    }
}

void Layout::Put(Node& child, float left, float top, float width, float height) {
    // A node without a width has not been placed before and has nowhere to glide from.
    if (child.Glides && child.Width > 0 && (child.Left != left || child.Top != top)) {
        // Stores the way from the new place back to the old one, with Y up: a child that moves
        // from 100 to 60 gets -40, so 40 lower. It must be taken before the position is
        // overwritten.
        Glides.push_back({&child, {child.Left - left, top - child.Top}});
    }
    child.Left = left;
    child.Top = top;
    // The position is already set, so a child that merely moves can skip its own layout.
    Place(child, width, height);
}

// If the height is sufficient, passes the same arguments as when measuring, so that the cached fit is reused.
void Layout::FitText(Node& label) {
    if (!label.Text || label.Text->Text.empty()) return;
    // The height is passed as a limit only if the text needs more than the label has.
    text.Fit(label, label.Width, WantedHeight(label, label.Width) > label.Height ? label.Height : -1);
}

// Takes in a changed text without laying out its surroundings. This works only if the label's
// wanted size stays the same; false tells the caller that a layout is needed.
bool Layout::PlaceText(Node& label) {
    const bool hasOwnHeight = label.FixedHeight >= 0;
    if (label.NeedsLayout || label.Empty || (!hasOwnHeight && label.WidthOfWantedHeight != label.Width)) return false;
    // Emptying the caches forces a new measurement, which is then compared with the old values.
    const float width = std::exchange(label.WantedWidth, -1), height = std::exchange(label.WantedHeight, -1);
    if (WantedWidth(label) != width || label.Empty) return false;
    if (!hasOwnHeight && WantedHeight(label, label.Width) != height) return false;
    FitText(label);
    return true;
}

void Layout::Place(Node& node, float width, float height) {
    // The walk stops here, so a change deeper down is reached only if the nodes above it have
    // NeedsLayout set or change their size.
    if (!node.NeedsLayout && node.Width == width && node.Height == height) return;
    node.Width = width;
    node.Height = height;
    node.NeedsLayout = false;
    if (node.Layout == LayoutKind::Leaf) {
        if (IsLabel(node)) FitText(node);
        return;
    }
    const Insets insets = InsetsOf(node);
    Vec2 content{width, height};
    switch (node.Layout) {
        case LayoutKind::Leaf:
            break;
        case LayoutKind::Row:
            content = PlaceRow(node, insets);
            break;
        case LayoutKind::Column:
            content = PlaceColumn(node, insets);
            break;
        case LayoutKind::Stack:
            PlaceStack(node, insets);
            break;
        case LayoutKind::Grid:
            // With insets, the same call that measures the grid also places its children.
            content.Y = GridHeight(node, width - insets.Across(), &insets) + insets.Down();
            break;
    }
    PlaceFloating(node, insets);
    if (node.Scroll) {
        Scrolling& scroll = *node.Scroll;
        // The content is at least as large as the view, so the upper limits of the clamps below
        // cannot be negative.
        scroll.Content = {std::max(content.X, width), std::max(content.Y, height)};
        // A list that is held or rolling may be beyond its end for the moment, and clamping it
        // would make it jump.
        if (!scroll.IsHeld && !scroll.IsRolling) {
            scroll.Offset = {std::clamp(scroll.Offset.X, 0.0f, scroll.Content.X - width),
                             std::clamp(scroll.Offset.Y, 0.0f, scroll.Content.Y - height)};
        }
    }
}

}  // namespace canvas
