// Runs the premium maps and the end-of-content offer. Their rules are in economy/premium_maps.
#pragma once

#include "ecs/feature.h"

class PremiumMapsFeature : public Feature {
public:
    PremiumMapsFeature();
};

class EndOfContentFeature : public Feature {
public:
    EndOfContentFeature();
};

// For the debug page.
void ActivatePremiumMapFeature();
void ForgetPremiumMapPopups();
