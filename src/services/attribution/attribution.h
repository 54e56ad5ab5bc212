// Attribution finds out which advertisement brought a player to the game.
#pragma once

#include <string>

// The interface of the third-party attribution service.
class Attribution {
public:
    virtual ~Attribution() = default;
    // Sets a parameter that is sent with all later events. An empty value removes it.
    virtual void SetGlobalParameter(std::string name, std::string value) = 0;
};

class Loading;
void CreateAttribution(Loading& loading);  // also keeps the service informed of the active game
