// A live-ops offer as the server sends it: whether to show it, its screen, and the ways to pay for it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "services/publisher/offers/color_converter.h"

namespace Orrivant {

struct ContainerData {
    float Width = 0, Height = 0;
};
template <class F>
void Fields(F& f, ContainerData& r) {
    f("width", r.Width);
    f("height", r.Height);
}

struct ComponentData {
    std::string Type;  // "image", "button" or "text"; an "animation" is not drawn
    std::string Url;
    float X = 0, Y = 0, Width = 0, Height = 0;  // from the container's upper left corner
    std::string Characters;
    std::string Action;  // of a button: "purchase" or "close"
    int FontSize = 0;
    std::string AnimationUrl, FontPostScriptName;
    OfferColor Stroke;
    float StrokeWeight = 0;
    OfferColor Fill;
    float Rotation = 0;  // radians, clockwise
    std::string Name;    // the key of its template field
    std::string TextAlignHorizontal, TextAlignVertical;
    float RealW = 0, RealH = 0;  // the box that the text must fit
};
template <class F>
void Fields(F& f, ComponentData& r) {
    f("type", r.Type);
    f("url", r.Url);
    f("x", r.X);
    f("y", r.Y);
    f("width", r.Width);
    f("height", r.Height);
    f("characters", r.Characters);
    f("action", r.Action);
    f("font_size", r.FontSize);
    f("animation_url", r.AnimationUrl);
    f("font_post_script_name", r.FontPostScriptName);
    f("stroke", r.Stroke);
    f("stroke_weight", r.StrokeWeight);
    f("fill", r.Fill);
    f("rotation", r.Rotation);
    f("name", r.Name);
    f("text_align_horizontal", r.TextAlignHorizontal);
    f("text_align_vertical", r.TextAlignVertical);
    f("real_w", r.RealW);
    f("real_h", r.RealH);
}

struct OfferUIData {
    ContainerData Container;
    std::vector<ComponentData> Components;  // from back to front
};
template <class F>
void Fields(F& f, OfferUIData& r) {
    f("container", r.Container);
    f("components", r.Components);
}

struct Pair {
    std::string Key, Value;
};
template <class F>
void Fields(F& f, Pair& r) {
    f("key", r.Key);
    f("value", r.Value);
}

struct Offer {
    bool Show = false;
    int PopUpType = 0;
    std::string OfferName, Segment, Status;
    std::int64_t Timestamp = 0;
    std::optional<OfferUIData> Template;
    std::optional<std::vector<Pair>> TemplateFields;  // by component: its text, or the name of its purchase option
};
template <class F>
void Fields(F& f, Offer& r) {
    f("show", r.Show);
    f("pop_up_type", r.PopUpType);
    f("offer_name", r.OfferName);
    f("segment", r.Segment);
    f("status", r.Status);
    f("timestamp", r.Timestamp);
    f("template", r.Template);
    f("template_fields", r.TemplateFields);
}
using OfferData = Offer;  // as it is handed to the game

struct OfferProduct {
    std::string Name;
    int Amount = 0;
};
template <class F>
void Fields(F& f, OfferProduct& r) {
    f("name", r.Name);
    f("amount", r.Amount);
}

enum class PurchaseType { SoftCurrency, HardCurrency, Rewarded, Iap, Unknown };

struct PurchaseOption {
    std::string Name;
    std::vector<OfferProduct> OfferProducts;
    std::string Type, Value;

    PurchaseType TypeEnum() const;
    // The value, for the types that each applies to.
    std::optional<int> CurrencyCost() const;
    std::optional<int> RewardedAdCount() const;
    std::string StoreProductId() const;
};
template <class F>
void Fields(F& f, PurchaseOption& r) {
    f("name", r.Name);
    f("offer_products", r.OfferProducts);
    f("type", r.Type);
    f("value", r.Value);
}

struct OfferUiUrls {
    std::vector<std::string> ImageUrls, AnimUrls;
    std::vector<PurchaseOption> PurchaseOptions;
};
template <class F>
void Fields(F& f, OfferUiUrls& r) {
    f("image_urls", r.ImageUrls);
    f("anim_urls", r.AnimUrls);
    f("purchase_options", r.PurchaseOptions);
}

}  // namespace Orrivant
