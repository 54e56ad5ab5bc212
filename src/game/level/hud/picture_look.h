#pragma once

#include <string_view>

class Widget;

// Draws a picture with the PictureLook of that name. An empty or unknown name draws it as it is.
void SetPictureLook(const Widget& picture, std::string_view name);
