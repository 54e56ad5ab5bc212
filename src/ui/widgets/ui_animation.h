// Small motions that draw the eye to a widget until they are stopped:
//
//     UiGlint glint{(*this)["Offer"]};
//     glint.Toggle(hasOffer);
#pragma once

#include "engine/canvas/widget.h"
#include "engine/tween/tween.h"

class UiAnimation {
public:
    virtual ~UiAnimation() { running.Kill(); }
    UiAnimation(const UiAnimation&) = delete;
    UiAnimation& operator=(const UiAnimation&) = delete;

    void Play() { Toggle(true); }
    void Stop() { Toggle(false); }
    void Toggle(bool active);
    bool Active() const { return isActive; }
    void SetForceDisabled(bool value) { isForceDisabled = value; }  // from the next Play on it rests instead

protected:
    explicit UiAnimation(Widget moved) : moved(moved) {}

    const Widget moved;
    Tween running;

private:
    virtual Tween Start() = 0;  // from rest, for ever
    virtual void End() = 0;     // back to rest

    bool isActive = false, isForceDisabled = false;
};

// A band of light passes over it.
class UiGlint : public UiAnimation {
public:
    explicit UiGlint(Widget widget) : UiAnimation(widget) {}

private:
    Tween Start() override;
    void End() override { moved.SetShine(0); }
};

// A bubble that hops and wiggles; it is there only meanwhile.
class UiNotification : public UiAnimation {
public:
    explicit UiNotification(Widget bubble) : UiAnimation(bubble) { bubble.Hide(); }

private:
    Tween Start() override;
    void End() override { moved.Hide(); }
};

// It breathes.
class UiPulse : public UiAnimation {
public:
    explicit UiPulse(Widget widget) : UiAnimation(widget) {}

private:
    Tween Start() override;
    void End() override;
};

// It grows and shrinks.
class UiScaleBounce : public UiAnimation {
public:
    explicit UiScaleBounce(Widget widget, float scaleMultiplier = 1.1f, double seconds = 0.6)
        : UiAnimation(widget), scaleMultiplier(scaleMultiplier), seconds(seconds) {}

private:
    Tween Start() override;
    void End() override;

    const float scaleMultiplier;
    const double seconds;
};
