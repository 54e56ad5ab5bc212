/*
 * Turns an offer's design into widgets and paints them. CreateComponents makes the widgets in a
 * hidden container and collects the addresses of their pictures, and LoadPictures shows the
 * container once those are ready. From then on OnLate repaints when the canvas size or the fonts
 * change. Elements refer to pictures by index, so the list of addresses must keep its order from
 * collecting to painting.
 */
#include "services/publisher/offers/offer_screen.h"

#include <algorithm>
#include <numbers>

#include "base/core/log.h"
#include "engine/canvas/canvas.h"
#include "engine/draw/pages.h"
#include "engine/text/text.h"
#include "services/publisher/offers/offer_assets.h"

using Orrivant::ComponentData;

namespace {

const Logger logger{"Publisher"};

// The size comes from the server, and this bounds the steps of AdjustFontSizeToFit.
constexpr int LargestFontSize = 1000;

// The game has one font family, so a font's name only chooses the weight.
int WeightOf(std::string_view postScriptName) {
    if (postScriptName.ends_with("-ExtraBold")) return 800;
    return postScriptName.ends_with("-Bold") ? 700 : TextStyle().Weight;
}

// Where the text lies in its box: 0 is left or bottom, 1 is right or top.
Vec2 TextAlignmentMapper(const ComponentData& text) {
    const std::string &across = text.TextAlignHorizontal, &down = text.TextAlignVertical;
    // Other values, including an empty one, centre the text on that axis.
    return {across == "LEFT" ? 0 : across == "RIGHT" ? 1 : 0.5f, down == "BOTTOM" ? 0 : down == "TOP" ? 1 : 0.5f};
}

// Goes down one size at a time. If the text is 5.5 times as wide as its size and the room is 200,
// size 40 needs 220 and the loop stops at 36 with 198. At size 1 it ends even if the text does not
// fit.
void AdjustFontSizeToFit(std::string_view text, TextStyle& style, Vec2 room) {
    for (; style.Size > 1; --style.Size) {
        const Vec2 size = The<Fonts>().Measure(text, style);
        if (size.X <= room.X && size.Y <= room.Y) return;
    }
}

std::vector<Quad> QuadsOfText(const ComponentData& text, const Rect& box) {
    const Vec2 anchor = TextAlignmentMapper(text);
    TextStyle style{.Weight = WeightOf(text.FontPostScriptName),
                    .Size = static_cast<float>(std::clamp(text.FontSize, 1, LargestFontSize)),
                    .Ink = text.Fill.Value,
                    .Edge = text.Stroke.Value,
                    .Align = anchor.X == 0   ? TextAlign::Left
                             : anchor.X == 1 ? TextAlign::Right
                                             : TextAlign::Centre};
    AdjustFontSizeToFit(text.Characters, style, box.Size());
    // Set after the fitting, because the limit depends on the final size: at size 35 the edge is
    // at most 5 wide. A negative weight gives no edge.
    style.EdgeWidth = std::clamp(text.StrokeWeight, 0.0f, style.Size / 7);

    LaidText laid = The<Fonts>().Lay(text.Characters, style);
    // The anchor shares out the free space. In a box 200 wide, a text of 120 starts 0, 40 or 80
    // from the left for anchors 0, 0.5 and 1.
    Place(laid.Quads, Affine::Placed(box.Min + (box.Size() - laid.Size) * anchor));
    return std::move(laid.Quads);
}

// A text's box has the real size of the text, around the same centre.
Vec2 SizeOf(const ComponentData& component) {
    const bool isText = component.Type == "text";
    return HighCorner(isText ? Vec2{component.RealW, component.RealH} : Vec2{component.Width, component.Height},
                      {0, 0});
}

// From the centre of the container, with y upwards.
Vec2 CentreOf(const ComponentData& component, Vec2 designSize) {
    // In a container of 1000 by 2000, a component at 100, 200 with size 300 by 100 has its centre
    // at -250, 750.
    return {component.X + component.Width / 2 - designSize.X / 2,
            designSize.Y / 2 - (component.Y + component.Height / 2)};
}

bool IsBackground(const ComponentData& component) {
    return component.Type == "image" && component.Name.find("background") != std::string::npos;
}

}  // namespace

void OfferScreen::CreateComponents(const Orrivant::OfferUIData& design, const OfferAssetManager& assets) {
    designSize = {design.Container.Width, design.Container.Height};
    container.SetSize(designSize);
    container.Hide();

    std::vector<std::string> urls;
    for (const ComponentData& component : design.Components) {
        const Widget box = CreateWidget(component);
        if (!box) continue;
        box.SetSize(SizeOf(component));
        box.SetShift(CentreOf(component, designSize));

        // The addresses A, B, A get the indices 0, 1, 0. For a new address the index equals the
        // list's length, which is where the next line puts it. A text's index is not used, since
        // Paint does not look up a picture for it.
        const auto index = static_cast<std::size_t>(std::ranges::find(urls, component.Url) - urls.begin());
        if (index == urls.size() && component.Type != "text") urls.push_back(component.Url);
        elements.push_back({.Data = component, .Box = box, .PictureIndex = index});

        if (IsBackground(component)) backgroundWidth = std::max(component.Width, designSize.X);
        // The height of a strip around the design's middle that just holds the component: a centre
        // at 750 and a height of 100 give 1600. Images do not count, as they may be cut off.
        const float height = 2 * std::abs(CentreOf(component, designSize).Y) + component.Height;
        if (component.Type != "image") contentHeight = std::max(contentHeight, height);
    }
    // Needs the background width and content height from the whole loop.
    FitToScreen();
    backEntry.emplace(*this, [this] { OnCloseTapped.Raise(); });
    LoadPictures(assets.ReadPictures(Life, std::move(urls))).Forget();
}

// Empty for a component that is not drawn.
Widget OfferScreen::CreateWidget(const ComponentData& component) {
    if (component.Type == "image") return OwnCanvas().Make("DynamicImage", container).Root();
    if (component.Type == "text") {
        const Widget text = OwnCanvas().Make("DynamicText", container).Root();
        // The design turns clockwise in radians and the widget the other way in degrees, so 0.5236
        // becomes about -30.
        if (std::abs(component.Rotation) > 0.001f) text.SetTurn(-component.Rotation * 180 / std::numbers::pi_v<float>);
        return text;
    }
    if (component.Type != "button") return {};

    const Widget button = OwnCanvas().Make("DynamicButton", container).Root();
    // The action and name are copied, because the handler outlives this call and the component
    // belongs to the caller.
    button.Clicked().Connect(Life, [this, action = component.Action, name = component.Name](const Act&) {
        if (action == "purchase") OnPurchaseTapped.Raise(name);
        if (action == "close") OnCloseTapped.Raise();
    });
    return button;
}

Task<> OfferScreen::LoadPictures(Task<PackedPictures> reading) {
    const PackedPictures packed = co_await reading;
    // An invisible screen would block the game.
    if (!Guarded(logger, "the offer's pictures", [&] { pictures.emplace(The<Pages>(), packed); })) {
        co_return OnCloseTapped.Raise();
    }
    container.Show();
}

void OfferScreen::SetPurchaseButtonsEnabled(bool enabled) {
    for (const Element& element : elements) {
        // Close buttons are left alone, so the screen can still be left while purchases are
        // disabled.
        if (element.Data.Type != "button" || element.Data.Action != "purchase") continue;
        element.Box.SetEnabled(enabled);
        element.Box.SetGrey(enabled ? 0 : 1);
    }
}

// The design fills the screen's height. One with a background fills the width, unless that would push buttons or texts
// off the screen.
void OfferScreen::FitToScreen() {
    // The product is the size in pixels, which does not depend on the scaler that is set below.
    const Vec2 screen = OwnCanvas().Size() * OwnCanvas().ScaleFactor();
    // Filling the width scales by screen.X / backgroundWidth, and the content must then fit the
    // height; both sides are multiplied out. With a background of 1200 and content of 1600, a
    // screen of 1080 by 2400 fills the width (2880000 against 1728000), but one of 2000 by 1000
    // does not (1200000 against 3200000).
    const bool fillsWidth = backgroundWidth > 0 && screen.Y * backgroundWidth >= screen.X * contentHeight;
    OwnCanvas().SetScaler(
        {.Reference = {fillsWidth ? backgroundWidth : designSize.X, designSize.Y}, .Match = fillsWidth ? 0.0f : 1.0f});
}

void OfferScreen::OnLate() {
    if (!pictures || (paintedCanvasSize == OwnCanvas().Size() && paintedFontsVersion == The<Fonts>().Version())) return;
    FitToScreen();
    // Read after FitToScreen, which can change the canvas size. An earlier value would cause a
    // needless second paint.
    paintedCanvasSize = OwnCanvas().Size();
    // Taken before painting, so if laying out the texts raises the version, the next frame paints
    // again.
    paintedFontsVersion = The<Fonts>().Version();
    Paint();
}

void OfferScreen::Paint() const {
    const Vec2 screen = OwnCanvas().Size();
    for (const auto& [component, widget, pictureIndex] : elements) {
        Vec2 size = SizeOf(component);
        // A narrower one lies behind a part of the design, such as its title.
        const bool coversScreen = IsBackground(component) && size.X >= designSize.X;
        // Both sides grow by the same factor, so the picture keeps its shape: 1200 wide on a
        // canvas of 1500 grows by 1.25. It is not made smaller.
        if (coversScreen) size = size * std::max(screen.X / size.X, 1.0f);
        // Half the canvas moves the centre from middle-based to corner-based coordinates.
        const Rect box = Rect::Around(screen * 0.5f + CentreOf(component, designSize), size);
        std::vector<Quad> quads;
        if (component.Type == "text") {
            quads = QuadsOfText(component, box);
        } else {
            // The pictures must be loaded by now, which OnLate checks before it calls this.
            AddPicture(quads, (*pictures)[pictureIndex], box);
        }
        widget.SetQuads(quads);
    }
}
