// The paths of the social proxy. Each group of them is a file with a table at its end.
#pragma once

#include <span>
#include <vector>

#include "server/social/world.h"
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
const std::vector<SocialRoute>& SocialRoutes();

std::span<const SocialRoute> TeamRoutes();
std::span<const SocialRoute> EventRoutes();
std::span<const SocialRoute> BoardRoutes();
std::span<const SocialRoute> TournamentRoutes();

SavedPlayer& EnsurePlayer(SocialWorld& world, const std::string& userId);  // the first request registers the user

}  // namespace social
