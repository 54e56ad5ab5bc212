// What testers do to the game, for the debug pages of all features.
#pragma once

struct DebugPage;

// As if they had been tapped; at least one. Where pairs are played, those of one kind.
void CollectItems(int amount);
void CollectAllItems();

DebugPage GeneralCheats();
DebugPage BoosterCheats();
