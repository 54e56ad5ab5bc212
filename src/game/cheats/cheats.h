// Cheats that the debug pages of all features share.
#pragma once

struct DebugPage;

// Collects items as if they were tapped, at least one. In a pairs mode it collects items of one kind.
void CollectItems(int amount);
void CollectAllItems();

DebugPage TrovaraGeneralCheats();
DebugPage BoosterCheats();
DebugPage HuntFrenzyCheats();
DebugPage DeviceTimeCheats();  // adds to the page of map/device_time
