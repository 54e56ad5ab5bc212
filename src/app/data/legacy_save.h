// Progress from the time when an outside service kept it. Copies of those saves lie in the store.
#pragma once

class Store;

// Takes over the newest one, once per installation. Its values are all texts; UserData understands those.
void ImportLegacySave(Store& store);
