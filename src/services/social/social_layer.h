// Owns the services of the social layer, which are reached by The<...>(): social::Social, TeamEvents, OrrivantChat,
// PersonalNotificationManager, TournamentManager and TournamentRepository. They do nothing until they are called.
#pragma once

#include <memory>

class SocialLayer {
public:
    SocialLayer();
    ~SocialLayer();  // cancels all requests and cuts the chat's connection

private:
    struct Services;
    std::unique_ptr<Services> services;
};
