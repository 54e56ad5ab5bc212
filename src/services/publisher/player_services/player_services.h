// Provides the publisher's services for players: cloud storage with collectibles, live-ops offers, the web store and
// the age range. The game does not use them yet; the debug page "Publisher" does, through SampleGame.
#pragma once

#include "services/publisher/age_range/age_range.h"
#include "services/publisher/offers/live_ops.h"
#include "services/publisher/player_services/sample_game.h"
#include "services/publisher/storage/storage_manager.h"
#include "services/publisher/web_store/payments.h"

class OrrivantPlayerServices {
public:
    OrrivantPlayerServices(Engine& engine, OrrivantCore& core);  // before the core's Init

private:
    Provided<SampleGame> sample;  // first, because the services point to it
    Provided<OrrivantStorageManager> storage;
    Provided<OrrivantLiveOpsManager> liveOps;
    Provided<OrrivantPayments> payments;
    Provided<AgeRangeManager> ageRange;
};
