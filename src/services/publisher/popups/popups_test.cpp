/*
 * Checks the helpers behind the popups with literal inputs and without opening a popup: version
 * comparison, link masks, the two colour parsers and the remote switches.
 */
#include <gtest/gtest.h>

#include "app/config/remote_values.h"
#include "engine/text/tags.h"
#include "services/publisher/gate/version_check_utils.h"
#include "services/publisher/popups/html_color.h"
#include "services/publisher/popups/hyperlink_utils.h"
#include "services/publisher/popups/popup_config.h"

TEST(PublisherPopups, VersionsCompareByNumberAndForgiveWhatIsNone) {
    // Parts compare as numbers: "1.10" is above "1.9.5" because 10 exceeds 9, and "1.1,000" is
    // above "1.999" because the comma is dropped and 1000 exceeds 999. A part that is missing or
    // no number counts as 0, so "1.x" equals "1.0", but a wholly empty version equals even
    // "0.60.0".
    const struct {
        const char *a, *b;
        int order;
    } cases[] = {
        {"1.9", "1.10", -1}, {"1.10", "1.9.5", 1}, {"2.0", "2.0.0", 0},  {"1.3_internal", "1.3", 0},
        {"0.60.0", "", 0},   {"1.x", "1.0", 0},    {"1. +2 ", "1.2", 0}, {"1.1,000", "1.999", 1},
    };
    for (const auto& c : cases) EXPECT_EQ(VersionCheckUtils::CompareVersions(c.a, c.b), c.order) << c.a << " " << c.b;
}

TEST(PublisherPopups, MasksBecomeLinksThatAnAddressCannotBreak) {
    using namespace HyperlinkUtils;
    // Unescaped, the quote and the angle brackets would end the link's tag early. The second link
    // has no address, so its mask must survive in the text.
    const HyperlinkData links[] = {{TermsMask, "Terms", "https://a.example/\"><b>"}, {PrivacyMask, "Privacy", ""}};
    TaggedText text;
    text.Read(CleanText(ProcessHyperlinks(" \t{{terms}}, {{terms}} \n  and\t {{privacy}} ", links)), true);
    EXPECT_EQ(text.Letters, U"Terms, Terms\nand {{privacy}}");
    EXPECT_EQ(text.Links, std::vector<std::string>(2, "https://a.example/%22%3E%3Cb%3E"));
}

TEST(PublisherPopups, ColoursHaveSixOrEightDigits) {
    EXPECT_EQ(ToText(ParseHexColor(" #FF000080").value()), "#FF000080");
    EXPECT_EQ(ToText(ParseHexColor("ff0000").value()), "#FF0000FF");
    for (const char* text : {"", "#FFF", "#GG0000"}) EXPECT_FALSE(ParseHexColor(text)) << text;
}

TEST(PublisherPopups, HtmlColoursMayBeShortOrNamed) {
    // Short forms double each digit, so "#F808" reads as FF, 88, 00, 88. Unlike ParseHexColor,
    // this parser requires the "#" before digits.
    const std::pair<const char*, const char*> cases[] = {
        {"#F80", "#FF8800FF"}, {"#F808", "#FF880088"}, {"#102030", "#102030FF"}, {"Red", "#FF0000FF"}};
    for (const auto& [text, color] : cases) EXPECT_EQ(ToText(ParseHtmlColor(text).value()), color);
    for (const char* text : {"", "#", "#12", "#12345", "102030", "#GGG"}) EXPECT_FALSE(ParseHtmlColor(text)) << text;
}

TEST(PublisherPopups, ARemoteSwitchThatIsLeftOutSelectsTheNativeDialog) {
    // The first three texts give no usable record, which turns the switches on. In the last two a
    // record exists, so a key that is absent or null is off.
    const struct {
        const char* json;
        bool forceUpdate, tos;
    } cases[] = {
        {"", true, true},
        {"null", true, true},
        {"{broken", true, true},
        {R"({"force_update": true})", true, false},
        {R"({"force_update": null, "tos": true})", false, true},
    };
    for (const auto& c : cases) {
        RemoteValues remote;
        remote.Set("popup_ui_config", c.json);
        const PopupUIConfig config(remote);
        EXPECT_EQ(config.UseNewPopupSystem(PopupType::ForceUpdate), c.forceUpdate) << c.json;
        EXPECT_EQ(config.UseNewPopupSystem(PopupType::Tos), c.tos) << c.json;
        // Social has no switch, so it stays false even where the others default to true.
        EXPECT_FALSE(config.UseNewPopupSystem(PopupType::Social)) << c.json;
    }
}
