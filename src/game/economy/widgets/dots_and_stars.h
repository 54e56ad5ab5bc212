// Small rows of which some are lit: the dot of the page that is open, the stars that were won.
#pragma once

#include "ui/views/ui_view.h"

struct LightRow {
    bool IsOn = false;
};

class PageDots : public UiView {
public:
    void Describe(Names& names) override { names("Dots", Dots); }

    void Setup(int pages);  // the first one is open
    void Select(int page);  // the nearest there is
    void Next() { Select(page + 1); }
    void Previous() { Select(page - 1); }
    int Page() const { return page; }

private:
    List<LightRow> Dots;
    int page = 0;
};

// Three are there to be won. An event shows them over its maps.
class StarsView : public UiView {
public:
    void Describe(Names& names) override { names("Stars", Stars)("IsUsed", IsUsed); }
    void SetStarsAmount(int amount);

private:
    void OnLinked() override;

    List<LightRow> Stars;
    Value<bool> IsUsed;
};
