// The screen of a live-ops offer, built from the server's template on a canvas of its own.
#pragma once

#include <optional>

#include "base/tasks/task.h"
#include "engine/canvas/view.h"
#include "engine/draw/file_pictures.h"
#include "services/publisher/offers/offer_records.h"
#include "ui/modals/go_back.h"

class OfferAssetManager;

class OfferScreen : public View {
public:
    static constexpr const char* Template = "OrrivantUI DynamicCanvas";

    // The texts of the design are final. The screen blocks touches at once and appears when its pictures are decoded.
    void CreateComponents(const Orrivant::OfferUIData& design, const OfferAssetManager& assets);
    void SetPurchaseButtonsEnabled(bool enabled);

    Signal<const std::string&> OnPurchaseTapped;  // with the name of the button's component
    Signal<> OnCloseTapped;                       // also by the back key

    void Describe(Names& names) override { names("UIContainer", container); }
    void OnLate() override;

private:
    struct Element {
        Orrivant::ComponentData Data;
        Widget Box;
        std::size_t PictureIndex = 0;
    };

    Widget CreateWidget(const Orrivant::ComponentData& component);
    Task<> LoadPictures(Task<PackedPictures> reading);
    void FitToScreen();
    void Paint() const;

    Widget container;
    Vec2 designSize;
    float backgroundWidth = 0;  // 0 without one
    float contentHeight = 0;    // of the part around the centre that holds all buttons and texts
    std::vector<Element> elements;
    std::optional<FilePictures> pictures;
    std::optional<GoBackEntry> backEntry;

    // What the elements' quads were made for.
    Vec2 paintedCanvasSize;
    int paintedFontsVersion = 0;
};
