/*
 * Keeps the tree links of widgets and hands out the runs of nodes they live in. Take copies a
 * prototype into a run; Add then links nodes by their distance within the store's one block, and
 * Detach undoes that. Neither marks anything for layout, which is left to RequestLayout.
 */
#include "engine/canvas/tree/node.h"

#include <cstring>

#include "base/core/error.h"

namespace canvas {

ColorRef ColorRef::Of(Color color) {
    const auto part = [](float value) {
        return static_cast<std::uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
    };
    // Alpha is at least 1 because a low byte of 0 means a theme colour: transparent black becomes
    // 0x00000001, not the unset value 0.
    return {part(color.R) << 24 | part(color.G) << 16 | part(color.B) << 8 | std::max(part(color.A), 1u)};
}

// `before` must be another child of this node. The child is detached first, so that `previous` is
// right even when it moves within the same parent.
void Node::Add(Node& child, Node* before) {
    child.Detach();
    const auto distance = [](const Node* from, const Node* to) {
        return to ? static_cast<std::int32_t>(to - from) : 0;
    };
    Node* const previous = before ? before->Previous() : Last();
    child.ParentOffset = distance(&child, this);
    child.PreviousOffset = distance(&child, previous);
    child.NextOffset = distance(&child, before);
    if (previous) {
        previous->NextOffset = distance(previous, &child);
    } else {
        FirstOffset = distance(this, &child);
    }
    if (before) {
        before->PreviousOffset = distance(before, &child);
    } else {
        LastOffset = distance(this, &child);
    }
}

void Node::Detach() {
    Node* const parent = Parent();
    if (!parent) return;
    Node *const next = Next(), *const previous = Previous();
    if (previous) {
        previous->NextOffset = next ? static_cast<std::int32_t>(next - previous) : 0;
    } else {
        parent->FirstOffset = next ? static_cast<std::int32_t>(next - parent) : 0;
    }
    if (next) {
        next->PreviousOffset = previous ? static_cast<std::int32_t>(previous - next) : 0;
    } else {
        parent->LastOffset = previous ? static_cast<std::int32_t>(previous - parent) : 0;
    }
    ParentOffset = NextOffset = PreviousOffset = 0;
}

void Node::RequestLayout() {
    // The ancestors of a marked node are marked too, unless it is hidden or empty and so was skipped by the layout.
    // Therefore the walk always takes the first step up, and never stops at an empty node.
    Node* node = this;
    do {
        node->NeedsLayout = true;
        // Cached sizes may depend on what changed, so -1 has them measured again.
        node->WantedWidth = node->WantedHeight = -1;
        node = node->Parent();
    } while (node && (!node->NeedsLayout || node->Empty));
}

// The operating system commits the block's pages only when they are first used.
NodeStore::NodeStore(std::size_t most) : nodes(static_cast<Node*>(::operator new(most * sizeof(Node)))), most(most) {}

Node* NodeStore::Take(const std::vector<Node>& prototype) {
    const std::size_t count = prototype.size();
    Node* first;
    // Only a run of exactly this length is reused.
    if (count < free.size() && !free[count].empty()) {
        first = free[count].back();
        free[count].pop_back();
    } else {
        if (used + count > most) Fail<OutOfRange>("more than {} widgets are open at once", most);
        first = &nodes[used];
        used += count;
    }
    std::memcpy(static_cast<void*>(first), prototype.data(), count * sizeof(Node));
    ++serial;
    // Set after the copy, which overwrites it. The whole run shares one number.
    for (std::size_t i = 0; i < count; ++i) first[i].Serial = serial;
    return first;
}

// `count` must be the length the run was taken with, as it picks the list. Links from outside the
// run are not cleared.
void NodeStore::GiveBack(Node* first, std::size_t count) {
    for (std::size_t i = 0; i < count; ++i) first[i].Serial = 0;
    // A run of 3 needs four lists, 0 to 3.
    if (free.size() <= count) free.resize(count + 1);
    free[count].push_back(first);
}

}  // namespace canvas
