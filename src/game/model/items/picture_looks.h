// The looks that a mode can give to the pictures in the items list, by the name in its UiItemsMaterial.
#pragma once

#include <string_view>

struct PictureLook {
    std::string_view Name;
    float Grey = 0;                   // how much of the colour is removed, 0 to 1
    float White = 0;                  // how far the picture is covered with white, 0 to 1
    std::string_view Tint = "white";  // a colour of the theme, multiplied in last
};

inline constexpr PictureLook PictureLooks[] = {
    {.Name = "Silhouette", .White = 1, .Tint = "inkSoft"},
    {.Name = "Grey", .Grey = 1},
};

// Returns null for an empty or unknown name.
constexpr const PictureLook* FindPictureLook(std::string_view name) {
    for (const PictureLook& look : PictureLooks) {
        if (look.Name == name) return &look;
    }
    return nullptr;
}
