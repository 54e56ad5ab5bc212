// Imports progress from the old saves that a third-party service used to keep. The store holds copies of them.
#pragma once

class Store;

// Imports the newest old save, once per installation. Its values are all strings, which UserData converts.
void ImportLegacySave(Store& store);
