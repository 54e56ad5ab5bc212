#pragma once

class Registry;

// All that the publisher adds to the game: the gate's screen, the popups, script commands and the debug options.
void RegisterPublisher(Registry& registry);

// Adds the privacy button to the game's settings screen, except for an offline player.
void AddPublisherSettingsSection();
