// Prepares the server's texts for display, and turns the masks in them into links.
#pragma once

#include <span>
#include <string>
#include <string_view>

struct HyperlinkData {
    std::string_view Mask;
    std::string Text, Url;
};

namespace HyperlinkUtils {

constexpr std::string_view PrivacyMask = "{{privacy}}", TermsMask = "{{terms}}", DataRequestMask = "{{datarequest}}";

std::string CleanText(std::string_view rawText);  // removes tabs and trims every line

// The mask of a link without an address stays as it is.
std::string ProcessHyperlinks(std::string content, std::span<const HyperlinkData> hyperlinks);

void OpenURL(const std::string& url);

}  // namespace HyperlinkUtils
