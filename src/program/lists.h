// The few lists that name all layers. What they are made of stands with each feature.
#pragma once

#include <vector>

#include "app/debug/debug_page.h"
#include "app/loading/loader.h"

class AppSystems;
class AssetFiles;
class ConfigCatalog;
class Interface;
class Registry;
class ScriptPlayer;
class Templates;
struct ContentLists;

// Calls the Register function of every feature of the game.
void RegisterFeatures(Registry& registry);

// The lists of assets, configurations, views, things, commands and debug pages name what the layers below the game
// bring, and take the rest from RegisterFeatures.
std::vector<Loader> AllLoaders();             // of the start-up
void AddAllAssets(AssetFiles& assets);        // classes of authored records that are named by keys
void AddAllConfigs(ConfigCatalog& configs);   // configurations
void AddAllSystems(AppSystems& systems);      // what runs each frame
void AddAllViews(Interface& interface);       // the classes of screens, popups and their parts
void AddAllThings(Templates& templates);      // the classes of components that things of the world are made of
void AddAllCommands(ScriptPlayer& player);    // for the scripted player
std::vector<DebugPageMaker> AllDebugPages();  // for testers
ContentLists ListsForEditor();
