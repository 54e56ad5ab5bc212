// The paths of the social proxy, in one table.
#pragma once

#include <span>

#include "server/social_world.h"
#include "services/social/core/endpoints.h"

namespace social {

// One request, as its route sees it.
struct SocialCall {
    SocialWorld& World;
    SavedPlayer& Me;
    const std::string& Body;
    std::string Segment;  // what stands in the place of the path's *
};

struct SocialRoute {
    const SocialEndpoint& Endpoint;
    std::string (*Answer)(SocialCall&);  // returns JSON, or throws a Refusal before it changes anything
    bool NeedsUser = true;
};
std::span<const SocialRoute> SocialRoutes();

SavedPlayer& EnsurePlayer(SocialWorld& world, const std::string& userId);  // the first request registers the user

}  // namespace social
