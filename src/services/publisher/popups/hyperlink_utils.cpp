/*
 * Prepares texts from the server for a popup and opens the links in them. ProcessHyperlinks puts a
 * tagged link in place of each mask, CleanText tidies the lines, and OpenURL passes a tapped
 * address to the device.
 */
#include "services/publisher/popups/hyperlink_utils.h"

#include "base/core/log.h"
#include "base/text/text.h"
#include "engine/device/device.h"

static Logger logger{"Publisher"};

// An address must not be able to end the tag that holds it.
static std::string EscapedForTag(std::string url) {
    // The order of the steps does not matter, as no replacement contains a character that another
    // step looks for.
    return ReplaceAll(ReplaceAll(ReplaceAll(std::move(url), "\"", "%22"), "<", "%3C"), ">", "%3E");
}

std::string HyperlinkUtils::CleanText(std::string_view rawText) {
    std::string withoutTabs(rawText);
    std::erase(withoutTabs, '\t');
    std::string clean;
    for (const std::string_view line : Split(withoutTabs, '\n')) clean.append(Trimmed(line)).push_back('\n');
    // Each line got a newline, so the one after the last line goes: "  a " and "b" on two lines
    // become "a\nb".
    clean.pop_back();
    return clean;
}

std::string HyperlinkUtils::ProcessHyperlinks(std::string content, std::span<const HyperlinkData> hyperlinks) {
    if (content.empty()) {
        logger.Warn("[HyperlinkUtils] Content is null or empty");
        return content;
    }
    // The links are applied one after the other, so a later mask is also replaced inside the text
    // that an earlier link brought in.
    for (const auto& [mask, text, url] : hyperlinks) {
        if (mask.empty()) {
            logger.Warn("[HyperlinkUtils] Hyperlink mask is null or empty, skipping");
        } else if (url.empty()) {
            logger.Warn("[HyperlinkUtils] URL is empty for mask '{}', skipping", mask);
        } else {
            const std::string link =
                fmt::format("<link=\"{}\"><color=#4A9EFF><u>{}</u></color></link>", EscapedForTag(url), text);
            content = ReplaceAll(std::move(content), mask, link);
            logger.Debug("[HyperlinkUtils] Replaced '{}' with link to: {}", mask, url);
        }
    }
    return content;
}

void HyperlinkUtils::OpenURL(const std::string& url) {
    if (url.empty()) return logger.Warn("[HyperlinkUtils] Attempted to open empty URL");
    logger.Debug("[HyperlinkUtils] Opening URL: {}", url);
    The<Device>().OpenLink(url);
}
