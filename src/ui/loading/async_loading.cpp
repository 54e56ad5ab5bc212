/*
 * Covers the app while something is waited for. Adding AsyncLoading makes the system create the
 * pooled view; removing it, by the LoadingOverlay that began it or by Cancel, makes the view mark
 * its own entity Destroyed. The options sit on the same entity as AsyncLoading and are read once,
 * when the view is linked, so they must be set by then.
 */
#include "ui/loading/async_loading.h"

#include "app/config/config.h"
#include "engine/canvas/interface.h"
#include "engine/tween/tween.h"
#include "ui/themes/theme_config.h"
#include "ui/views/create_view.h"
#include "ui/views/ui_view.h"

namespace {

class AsyncLoadingView : public UiView {
public:
    void Describe(Names& names) override {
        names("Background", Background)("Logo", Logo)("Cancel", CancelButton)("IsCancelable", IsCancelable);
        names("Cancel", &AsyncLoadingView::Cancel);
    }

    void OnLinked() override {
        AppContext& app = The<AppContext>();
        const AppEntity request = app.Holder<AsyncLoading>();
        Listeners.On<Removed<AsyncLoading>>(app, [this, request] {
            // An earlier request may have ended in the frame in which this one began. Its event arrives here too.
            if (!request) LinkedEntity().Set<Destroyed>(true);
        });
        // A pooled view may come back half faded or with its button showing, so its look is reset
        // before the options are applied.
        Background.SetAlpha(1);
        Logo.SetAlpha(1);
        CancelButton.Hide();
        PlayAnimation("Wait");
        if (request.Has<AsyncLoadingFadeIn>()) FadeIn();
        IsCancelable = request.Has<Cancelable>();
        if (IsCancelable) OfferCancel();
    }

private:
    void FadeIn() {
        constexpr double LogoSeconds = 0.5;
        const float seconds = Config<ThemeConfig>().AsyncLoadingFadeInDuration;
        Tweens& tweens = The<Tweens>();
        Background.SetAlpha(0);
        Logo.SetAlpha(0);
        tweens.To<WidgetAlpha>({WhileLinked, Background}, 1, seconds);
        // The logo waits for the background: with a setting of 0.3 it fades from 0.3 to 0.8
        // seconds.
        tweens.To<WidgetAlpha>({WhileLinked, Logo}, 1, LogoSeconds).Delay(seconds);
    }

    void OfferCancel() {
        constexpr double Patience = 7;
        // Tied to the link, so each use of the pooled view waits the 7 seconds anew.
        The<Tweens>().After(WhileLinked, Patience, [this] {
            CancelButton.Show();
            CancelButton.SetAlpha(0);
            The<Tweens>().To<WidgetAlpha>({WhileLinked, CancelButton}, 1, 1);
        });
    }

    void Cancel() { The<AppContext>().Set<AsyncLoading>(false); }

    Widget Background, Logo, CancelButton;
    Value<bool> IsCancelable;
};

}  // namespace

LoadingOverlay::LoadingOverlay(LoadingLook look) {
    AppContext& app = The<AppContext>();
    app.Set<AsyncLoading>(true);
    request = app.Holder<AsyncLoading>();
    request.Set<AsyncLoadingFadeIn>(look.FadesIn);
    request.Set<Cancelable>(look.IsCancelable);
}

LoadingOverlay::~LoadingOverlay() {
    // After a cancel the entity is gone and request tests false. Destroying this entity, rather
    // than clearing AsyncLoading, spares an overlay begun since.
    if (request) request.Destroy();
}

void AddLoadingView(Interface& interface) { interface.AddClass<AsyncLoadingView>("AsyncLoading"); }

AsyncLoadingSystem::AsyncLoadingSystem()
    : Reactive(Added<AsyncLoading>(),
               [](AppEntity) { CreateView("AsyncLoading", OnCanvas{CanvasType::AppUnsafe}, Pooled{}); }) {}
