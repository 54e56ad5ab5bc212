// A loader is one step of the start-up. src/program/loaders.cpp lists them all, and each feature defines its own:
//
//   void CreateStore(Loading& loading) { loading.Make<BillingOnDesk, Billing>(); }
//
//   Task<> LoadThemes(Loading& loading) {  // an asynchronous loader
//       co_await ...;
//       loading.Make<ThemesService>();
//   }
#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "base/core/the.h"
#include "base/tasks/task.h"

// The context passed to a loader. It owns the loader's services and tasks until the app ends or the loader fails.
class Loading {
public:
    // `id` must be a string literal, because it is not copied.
    Loading(std::string_view id, Scope& app) : Id(id), Life(id.data(), app) {}
    ~Loading();
    Loading(const Loading&) = delete;
    Loading& operator=(const Loading&) = delete;

    const std::string_view Id;
    Scope Life;

    // Creates a service and makes it available as The<T>(). A second type registers it under its interface instead:
    // loading.Make<DeskShop, Shop>().
    template <class T, class As = T, class... Args>
    T& Make(Args&&... args) {
        auto made = std::make_unique<ProvidedAs<T, As>>(std::forward<Args>(args)...);
        T& service = made->Service;
        services.push_back(std::move(made));
        return service;
    }

private:
    struct ProvidedService {
        virtual ~ProvidedService() = default;
    };
    template <class T, class As>
    struct ProvidedAs : ProvidedService {
        template <class... Args>
        explicit ProvidedAs(Args&&... args) : Service(std::forward<Args>(args)...) {}
        T Service;
        Provide<As> Provider{Service};
    };

    std::vector<std::unique_ptr<ProvidedService>> services;
};

struct Loader {
    std::string_view Id;
    std::string_view Name = Id;                 // in the report of the start-up (performance_service.h)
    std::vector<std::string_view> After = {};   // loaders that must finish before this one starts
    std::vector<std::string_view> Before = {};  // loaders that wait for this one

    // If an essential loader fails, the player is told and may retry. Any other failed loader counts as finished, and
    // its services are absent: Maybe<T>() is null.
    bool IsEssential = false;

    std::variant<void (*)(Loading&), Task<> (*)(Loading&)> Load;
};
