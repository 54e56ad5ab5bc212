// What templates know of a view class.
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Lifecycle;
class View;
struct Act;

namespace canvas {

using Operation = std::function<void(View&, const Act&)>;

// The members of a view class, found by calling Describe on a sample instance.
struct ViewClass {
    struct Member {
        std::string Name;
        std::ptrdiff_t Offset = 0;  // from the View
    };
    struct NamedOperation {
        std::string Name;
        Operation Function;
    };
    std::string Name;
    std::unique_ptr<View> (*Make)() = nullptr;
    void (*Register)(Lifecycle&, View&) = nullptr;
    std::vector<Member> Values, Lists, Widgets;
    std::vector<NamedOperation> Operations;

    const NamedOperation* FindOperation(std::string_view name) const;
};

}  // namespace canvas
