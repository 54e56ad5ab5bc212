/*
 * Joins the route tables of the four groups into one list, built on the first call and kept, and
 * finds the saved player of a user id or registers a new one.
 */
#include "server/social/routes.h"

#include <algorithm>

#include "engine/network/encoding.h"

namespace social {

const std::vector<SocialRoute>& SocialRoutes() {
    static const std::vector<SocialRoute> all = [] {
        std::vector<SocialRoute> joined;
        for (const auto some : {TeamRoutes(), EventRoutes(), BoardRoutes(), TournamentRoutes()}) {
            for (const SocialRoute& route : some) joined.push_back(route);
        }
        return joined;
    }();
    return all;
}

SavedPlayer& EnsurePlayer(SocialWorld& world, const std::string& userId) {
    std::vector<SavedPlayer>& players = world.State.Players;
    const auto known = std::ranges::find(players, userId, &SavedPlayer::UserId);
    if (known != players.end()) return *known;
    // Adding a player can move the others in memory, so references to them taken earlier no longer
    // hold.
    return players.emplace_back(SavedPlayer{
        {.PlayerName = fmt::format("Player {}", players.size() + 1), .Country = "US", .SocialId = NewGuid()}, userId});
}

}  // namespace social
