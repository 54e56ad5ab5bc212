// The store as a page of the home screen.
#pragma once

class Registry;

struct InitializeStoreTabSystem {
    void Initialise();
};

void RegisterStoreTab(Registry& registry);
