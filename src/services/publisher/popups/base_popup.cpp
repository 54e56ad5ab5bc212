/*
 * Gives the publisher's popups their common behaviour. On creation a popup registers for the back
 * key and starts a check of its height. A derived popup calls ApplyStyle when it knows its type,
 * which puts the remote colours over the defaults.
 */
#include "services/publisher/popups/base_popup.h"

#include "base/text/text.h"
#include "engine/canvas/canvas.h"
#include "engine/draw/picture.h"
#include "services/publisher/orrivant_log.h"
#include "services/publisher/popups/html_color.h"
#include "services/publisher/popups/popup_manager.h"

static constexpr float MaxScreenHeightRatio = 0.9f;

// Primary and Divider are not named here; MessagePopup adds them in its own Describe.
void BasePopup::Describe(Names& names) {
    names("Background", Background)("TitleBackground", TitleBackground)("TitleInk", TitleInk)("TitleEdge", TitleEdge);
    names("ButtonArea", ButtonArea)("GameImage", GameImage);
}

void BasePopup::OnCreated() {
    backEntry.emplace(*this, [this] { OnBackKey(); });
    ConstrainHeight().Forget();
}

void BasePopup::OnBackKey() {
    if (FindFor("Close")) Close();
}

void BasePopup::ApplyColor(Value<std::string>& part, std::string_view hex) {
    // A text that cannot be parsed leaves the part as it was, so the default colour stays.
    if (const std::optional<Color> color = ParseHexColor(hex)) part = ToText(*color);
}

void BasePopup::ApplyHtmlColor(Value<std::string>& part, std::string_view text) {
    if (const std::optional<Color> color = ParseHtmlColor(text)) part = ToText(*color);
}

PopupStyleData BasePopup::ApplyStyle(PopupType type) {
    const std::string image = fmt::format("publisher-{}gameimage", LowerCase(NameOf(type)));
    // The picture is set before the style is looked up, so it also shows for a type without a
    // style.
    GameImage = The<Pictures>().Has(image) ? image : "";

    const PopupStyleData* style = The<OrrivantPopupManager>().Styles().GetStyle(type);
    if (!style) return {};
    ApplyColor(Background, style->Background);
    ApplyColor(TitleBackground, style->TitleBackground);
    ApplyColor(ButtonArea, style->ButtonContainer);
    ApplyColor(Primary, style->ButtonPrimary);
    ApplyColor(TitleInk, style->Title);
    ApplyColor(TitleEdge, style->TitleOutline);
    ApplyColor(Divider, style->Divider);
    return *style;
}

// What no longer fits scrolls.
Task<> BasePopup::ConstrainHeight() {
    // Waits until the frame is over, so that content set after the popup's creation in the same
    // frame counts.
    co_await EndOfFrame();
    const Vec2 size = Root().Bounds().Size();
    const float canvasHeight = OwnCanvas().Size().Y, maxHeight = canvasHeight * MaxScreenHeightRatio;
    OrrivantLog::Log(OrrivantPopupManager::LogTag, fmt::format("Popup height: {}, Max allowed: {}, Canvas height: {}",
                                                               size.Y, maxHeight, canvasHeight));
    // On a canvas 1000 high the limit is 900: a popup of 1200 shrinks to 900 and keeps its width,
    // and one of 800 stays as it is.
    if (size.Y <= maxHeight) co_return;
    OrrivantLog::Log(OrrivantPopupManager::LogTag, "Popup exceeds max height - constraining");
    Root().SetSize({size.X, maxHeight});
}
