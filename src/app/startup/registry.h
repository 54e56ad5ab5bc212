// What a feature adds to the program, apart from its systems. Each feature has one function for it, in the register.cpp
// of its folder, and src/program/features.cpp lists these functions:
//
//     void RegisterTutorial(Registry& registry) {
//         registry.AddAsset<TutorialData>("tutorials");
//         registry.AddView<TutorialScreen>();
//     }
//
// The program needs views, content and commands at different times, so it calls the function several times, each time
// with other targets. The function must therefore do nothing but register.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "app/assets/asset_files.h"
#include "app/config/config_catalog.h"
#include "base/records/fields.h"
#include "engine/canvas/interface.h"
#include "engine/scene/templates.h"

class ScriptCall;
class ScriptPlayer;
struct DebugPage;

class Registry {
public:
    // Where the registrations go. Those whose target is null are skipped.
    struct Targets {
        AssetFiles* Assets = nullptr;
        ConfigCatalog* Configs = nullptr;
        Interface* Views = nullptr;
        Templates* Things = nullptr;
        ScriptPlayer* Script = nullptr;
        std::vector<DebugPage (*)()>* DebugPages = nullptr;
    };
    explicit Registry(Targets targets) : targets(targets) {}

    // A class of authored records, read from content/<folder>.
    template <class T>
    void AddAsset(std::string folder) {
        if (targets.Assets) targets.Assets->Add<T>(std::move(folder));
    }

    // The same for one of several classes that derive from Base. An AssetRef<Base> can name a record of any of them.
    template <class T, class Base>
    void AddAssetKind(std::string folder) {
        if (targets.Assets) targets.Assets->AddKind<T, Base>(std::move(folder));
    }

    // A class that a Choice<Base> in authored records may name.
    template <class T, class Base>
    void AddChoice() {
        if (targets.Assets) targets.Assets->AddChoice<T, Base>();
    }

    // A configuration, read from content/config/<name>.json. Records added under one name are sections of that file.
    template <class T>
    void AddConfig(std::string name) {
        if (targets.Configs) targets.Configs->Add<T>(std::move(name));
    }

    // The class of a screen, a popup or a part of one. By default its template has the name of the class.
    template <class V>
    void AddView(std::string_view templateName = {}) {
        if (targets.Views) targets.Views->AddClass<V>(templateName);
    }

    // A component of things on the map, by the name that their files use.
    template <class C>
    void AddThing(std::string name) {
        if (targets.Things) targets.Things->AddClass<C>(std::move(name));
    }
    // The same for a component that is constructed from a record of settings.
    template <class C, class Settings>
    void AddThing(std::string name) {
        if (!targets.Things) return;
        targets.Things->AddClass<Settings>(std::move(name),
                                           [](Object& object, const Settings& settings) { object.Add<C>(settings); });
    }

    // For scripts; see engine/script/script_player.h.
    void AddCommand(std::string name, std::function<bool(ScriptCall&)> run);
    void AddPrint(std::string name, std::function<std::string()> print);

    // For the debug panel; see app/debug/debug_page.h.
    void AddDebugPage(DebugPage (*make)());

private:
    Targets targets;
};
