#include "ui/system_popups/save_warning.h"

#include "app/loading/loader.h"
#include "app/systems/game_state_service.h"
#include "engine/store/store.h"
#include "ui/views/create_view.h"

// Opens the popup once for each time in which saving fails, and not again at once on a disk that is full off and on.
static Task<> WarnWhenNothingIsSaved(Scope&) {
    constexpr double Interval = 2, Rest = 600;
    constexpr int Patience = 3;  // a disk may be busy for a moment
    while (true) {
        for (int failures = 0; failures < Patience;) {
            co_await Seconds(Interval, Time::Real);
            // The screens of the start would cover the popup.
            const bool isFailing = The<Store>().IsRefused() && The<GameStateService>().IsGameReady();
            failures = isFailing ? failures + 1 : 0;
        }
        CreateModalPopup("NotSavedPopup");
        co_await Seconds(Rest, Time::Real);
        while (The<Store>().IsRefused()) co_await Seconds(Interval, Time::Real);
    }
}

void InitSaveWarning(Loading& loading) { WarnWhenNothingIsSaved(loading.Life).Forget(); }
