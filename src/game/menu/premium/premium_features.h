// Runs the premium maps and the end-of-content offer. Their rules are in economy/premium_maps.
#pragma once

#include "ecs/feature.h"

// Sets up the premium maps' ways in, before any map is loaded.
class ProgressionFeature : public Feature {
public:
    ProgressionFeature();
};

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
