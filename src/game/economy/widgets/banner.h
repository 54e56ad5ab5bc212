// News that slides in from above and goes by itself. A newer one begins anew.
#pragma once

#include "ui/views/ui_view.h"

class SlidingBanner : public UiView {
public:
    void Describe(Names& names) override { names("Picture", Picture)("Text", Text); }
    void ShowBanner(std::string picture, std::string text) {
        Picture = std::move(picture), Text = std::move(text);
        PlayAnimation("Show");
    }

private:
    Value<std::string> Picture, Text;
};
