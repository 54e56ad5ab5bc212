// A banner that slides in from the top and hides itself. Showing another message restarts it.
#pragma once

#include "ui/views/ui_view.h"

class UISlidingBannerView : public UiView {
public:
    void Describe(Names& names) override { names("Picture", Picture)("Text", Text); }
    void ShowBanner(std::string picture, std::string text) {
        Picture = std::move(picture);
        Text = std::move(text);
        PlayAnimation("Show");
    }
    void SetInitialState() { PlayAnimation("Reset"); }  // takes it away at once

private:
    Value<std::string> Picture, Text;
};
