// The desktop's stand-in for the consent kit. It shows a dialog in the game's look, keeps the answers in the player's
// store and writes to the journal.
#pragma once

#include <memory>

class ConsentKit;
class Registry;

std::unique_ptr<ConsentKit> MakeConsentKitOnDesk();

void RegisterConsentPopup(Registry& registry);
