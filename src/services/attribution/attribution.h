// Finds out which advertisement brought a player, by what we tell it of the game.
#pragma once

#include <string>

// The outside party.
class Attribution {
public:
    virtual ~Attribution() = default;
    // Goes with all that it is told from now on; empty: no more.
    virtual void SetGlobalParameter(std::string name, std::string value) = 0;
};

class Loading;
void CreateAttribution(Loading& loading);  // it always knows which game is played
