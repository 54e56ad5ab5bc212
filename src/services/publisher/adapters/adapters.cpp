/*
 * Connects the adapters to the signals that start and feed them. Analytics, social and attribution
 * start when the core is initialized, support when storage is requested. The handlers use the
 * adapters and are bound to `life`, which is declared last in the class and is therefore destroyed
 * before them.
 */
#include "services/publisher/adapters/adapters.h"

#include "services/publisher/adapters/third_party_ids.h"
#include "services/publisher/orrivant_core.h"
#include "services/publisher/orrivant_log.h"

OrrivantAdapters::OrrivantAdapters(OrrivantCore& core) {
    using namespace OrrivantThirdPartyIds;
    core.OnInitialized.Connect(life, [this, &core] {
        for (const std::string_view kind : {"ANALYTICS", "ATTRIBUTION", "SOCIAL", "SUPPORT"}) {
            OrrivantLog::Log(fmt::format("{}-ORRIVANT", kind), fmt::format("{} is Initialized", kind));
        }
        analytics.InitializeAnalytics();
        // Analytics has started by now even without a connection; social and attribution are left
        // out.
        if (!core.IsOnline()) return;
        social.ActivateSocial(SocialAppId, core.Settings().SocialClientToken);
        attribution.InitAttribution(AttributionAppKey,
                                    The<RemoteValues>().Get("conversion_value_service_enabled", false),
                                    [](const std::string& url) { The<OrrivantAndroid>().Receive("OnDeepLink", url); });
    });
    core.OnStorageRequested.Connect(life, [this, &core] {
        if (core.GetOpenResponse().InternalConfig.SupportEnabled) support.Init(SupportDomain, SupportAppId);
    });
    The<TemblaEventUtils>().TokenReached.Connect(
        life, [this](const std::string& token) { attribution.TrackAttributionEvent(token); });
}
