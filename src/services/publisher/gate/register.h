#pragma once

class Registry;

// The gate's screen, the publisher's popups, and their options in the debug panel.
void RegisterPublisherUi(Registry& registry);

// Adds the privacy button to the game's settings screen, except for an offline player.
void AddPublisherSettingsSection();
