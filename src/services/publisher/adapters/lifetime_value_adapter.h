// The adapter through which ads and purchases report their revenue, in US dollars.
#pragma once

#include "base/core/the.h"
#include "services/publisher/ltv_manager.h"

class TemblaOrrivantManager {
public:
    void LogLtv(float usdPrice) { The<LtvManager>().UpdateRevenue(usdPrice); }
    void LogIapLtv(float usdPrice) { The<LtvManager>().UpdateIAPRevenue(usdPrice); }
};
