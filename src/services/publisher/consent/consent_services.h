// The services that need the player's consent, with their public ids in the consent kit's catalogue.
#pragma once

#include <optional>
#include <string_view>

#include "services/analytics/tracking_consent.h"

struct ConsentServiceRow {
    std::string_view TemplateId;
    std::optional<ConsentPurpose> Purpose = {};  // absent for an ad network
    std::string_view AdNetwork = {};             // as the phone's plugin knows it
};

constexpr ConsentServiceRow ConsentServiceRows[] = {
    {.TemplateId = "diWdt4yLB", .Purpose = ConsentPurpose::Analytics},
    {.TemplateId = "cE0B0wy4Z", .Purpose = ConsentPurpose::Crash},
    {.TemplateId = "Jy6PlrM3", .Purpose = ConsentPurpose::Attribution},
    {.TemplateId = "fHczTMzX8", .AdNetwork = "A"},
    {.TemplateId = "HWSNU_Ll1", .AdNetwork = "B"},
    {.TemplateId = "9dchbL797", .AdNetwork = "C"},
    {.TemplateId = "IEbRp3saT", .AdNetwork = "D"},
    {.TemplateId = "hpb62D82I", .AdNetwork = "Stage"},
    {.TemplateId = "KWDizwCvI", .AdNetwork = "Ambro"},
};
