/*
 * Builds the services of the social layer as one group and ends their tasks together. The core
 * service gets a callback that opens the chat, and its Life is handed to the services that depend
 * on it. Which chat is opened is read from the remote values at each call.
 */
#include "services/social/social_layer.h"

#include "app/config/remote_values.h"
#include "services/social/chat/orrivant_chat.h"
#include "services/social/chat/team_chat_manager.h"
#include "services/social/core/social.h"
#include "services/social/script/social_script.h"
#include "services/social/teams/team_service.h"
#include "services/social/tournaments/tournament_manager.h"
#include "services/social/tournaments/tournament_repository.h"

using namespace social;

// The team chat's switch wins over the plain one; with both off or missing, nothing connects.
static void ConnectChat() {
    const RemoteValues& remote = The<RemoteValues>();
    if (remote.Get("orrivant_team_chat_enabled", false)) {
        TeamChatManager::GetCurrentTeamChatAsync().Forget();
    } else if (remote.Get("orrivant_chat_enabled", false)) {
        The<OrrivantChat>().ConnectAsync().Forget();
    }
}

struct SocialLayer::Services {
    Services() { Entry.ConnectChat = ConnectChat; }
    ~Services() { Entry.Life.End(); }  // first, while all that the tasks use still exists

    // Stays the first member: those below take its Life in their initializers and are destroyed
    // before it.
    Provided<Social> Entry;
    Provided<TeamEvents> Events;
    Provided<OrrivantChat> Chat{Entry.Life};
    Provided<PersonalNotificationManager> PersonalChannel{Entry.Life};
    Provided<CurrentTeamChat> TeamChat;
    Provided<TournamentRepository> Repository;
    Provided<TournamentManager> Tournaments{Entry.Life};
    Provided<SocialScript> Script{Entry.Life};
};

SocialLayer::SocialLayer() : services(std::make_unique<Services>()) {}
SocialLayer::~SocialLayer() = default;
