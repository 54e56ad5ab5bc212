// The rows that features add to the settings screen. A feature's loader, which runs after "ui_async", names a template:
//
//   The<SettingsSections>().Templates.push_back("Gdpr Opt Out Button");
//
// The screen makes a view from each template whenever it shows, and ends these views when it has hidden.
#pragma once

#include <string>
#include <vector>

struct SettingsSections {
    std::vector<std::string> Templates;  // from top to bottom
};
