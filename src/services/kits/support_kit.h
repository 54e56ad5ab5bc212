// The third-party customer-support kit, which has screens of its own.
#pragma once

#include <string>
#include <string_view>
#include <vector>

// What the support staff sees about the player.
struct SupportField {
    std::string Key;
    std::string Type;  // "singleline", "number" or "checkbox"; empty for a plain text
    std::string Value;
};
struct SupportConfig {
    std::vector<SupportField> CustomFields;
    std::string InitialUserMessage;
};

class SupportKit {
public:
    virtual ~SupportKit() = default;

    virtual void Install(std::string_view domainName, std::string_view appId) = 0;
    virtual void ShowConversation(const SupportConfig& config) = 0;
    virtual void ShowFAQs(const SupportConfig& config) = 0;
};
