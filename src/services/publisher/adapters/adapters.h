// Provides the publisher's adapters to the outside kits, and starts each at its step of the core's start.
#pragma once

#include "base/core/the.h"
#include "base/tasks/scope.h"
#include "services/publisher/adapters/attribution_adapter.h"
#include "services/publisher/adapters/lifetime_value_adapter.h"
#include "services/publisher/adapters/social_adapter.h"
#include "services/publisher/adapters/support_adapter.h"
#include "services/publisher/analytics_adapter.h"

class OrrivantCore;

class OrrivantAdapters {
public:
    explicit OrrivantAdapters(OrrivantCore& core);  // before the core's Init

private:
    Provided<OrrivantAnalyticsManager> analytics;
    Provided<OrrivantAttributionManager> attribution;
    Provided<OrrivantSocialManager> social;
    Provided<OrrivantSupport> support;
    Provided<TemblaOrrivantManager> lifetimeValue;
    Scope life{"publisher's adapters"};
};
