// The publisher's way to the customer-support kit. Its screens open only after a successful Init.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "services/kits/support_kit.h"

class OrrivantSupport {
public:
    void Init(std::string_view domainName, std::string_view appId);

    void ShowConversation();
    void ShowFAQs();
    void ShowConversationWithInitialMessage(std::string message, const std::vector<SupportField>& fields);

private:
    bool isActive = false;
};
