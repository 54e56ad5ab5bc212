// The steps of the start-up. All stand in one list beside main (src/program/loaders.cpp); each feature writes the
// functions of its own:
//
//     void CreateAds(Loading& loading) { loading.Make<AdsOnDesk, AdNetwork>(); }
//
//     Task<> LoadThemes(Loading& loading) {  // one that takes its time
//         co_await ...;
//         loading.Make<ThemesService>();
//     }
#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "base/core/the.h"
#include "base/tasks/task.h"

// What a loader is handed. All that it makes and starts lives until the app ends; when the loader fails, it ends then.
class Loading {
public:
    // The id is a literal, as all are.
    Loading(std::string_view id, Scope& app) : Id(id), Life(id.data(), app) {}
    ~Loading();
    Loading(const Loading&) = delete;
    Loading& operator=(const Loading&) = delete;

    const std::string_view Id;
    Scope Life;

    // A service that is within reach from now on: The<T>(). With a second name it is reached by that, as a stand-in is
    // by its interface: loading.Make<DeskShop, Shop>().
    template <class T, class As = T, class... Args>
    T& Make(Args&&... args) {
        auto made = std::make_unique<MadeAs<T, As>>(std::forward<Args>(args)...);
        T& service = made->Service;
        services.push_back(std::move(made));
        return service;
    }

private:
    struct Made {
        virtual ~Made() = default;
    };
    template <class T, class As>
    struct MadeAs : Made {
        template <class... Args>
        explicit MadeAs(Args&&... args) : Service(std::forward<Args>(args)...) {}
        T Service;
        Provide<As> Here{Service};
    };

    std::vector<std::unique_ptr<Made>> services;
};

struct Loader {
    std::string_view Id;
    std::vector<std::string_view> After = {};   // it waits until these have finished
    std::vector<std::string_view> Before = {};  // these wait for it

    // Without it nobody can play: when it fails, the player is told and may try again. Any other that fails counts as
    // finished, and what it should have made is absent: Maybe<T>() is null.
    bool IsEssential = false;

    std::variant<void (*)(Loading&), Task<> (*)(Loading&)> Load;
};
