#include "engine/scene/animator.h"

#include <algorithm>

#include "base/log.h"
#include "engine/scene/sprite_view.h"

static Logger logger{"Animator"};

namespace {

// One number may stand for all.
float NumberAt(const std::vector<float>& numbers, std::size_t index) {
    return numbers.empty() ? 0 : numbers[std::min(index, numbers.size() - 1)];
}
Vec2 PairOf(const std::vector<float>& numbers) { return {NumberAt(numbers, 0), NumberAt(numbers, 1)}; }
Color ColorOf(const std::vector<float>& numbers) {
    return {NumberAt(numbers, 0), NumberAt(numbers, 1), NumberAt(numbers, 2), NumberAt(numbers, 3)};
}

}  // namespace

Animator::Animator(AnimatorSettings settings) : settings(std::move(settings)) {}

// On first use, since it may be told to play before it was ever switched on.
void Animator::Prepare() {
    if (!motions.empty() || settings.States.empty()) return;
    for (const AnimatorState& state : settings.States) {
        TweenAnimation& motion = *motions.emplace_back(std::make_unique<TweenAnimation>(state));
        for (const AnimatorTrack& track : state.Tracks) AddTrack(motion, track);
        const auto tell = [this, &state] { Ended.Raise(state.Name); };
        motion.PlayedForward.Connect(Life, tell);
        motion.PlayedBackward.Connect(Life, tell);
    }
    SetSpeed(settings.Speed);
    Play(settings.States.front().Name);
}

void Animator::AddTrack(TweenAnimation& motion, const AnimatorTrack& track) {
    using enum AnimatorTrack::What;
    if (track.Shows == Event) {
        motion.AddCall(track, [this, &track] { Happened.Raise(track.Event); });
        return;
    }
    Object* part = Owner().Find(track.Part);
    SpriteView* sprite = part ? part->Get<SpriteView>() : nullptr;
    const bool needsSprite = track.Shows == Alpha || track.Shows == Tint || track.Shows == White;
    if (!part || (needsSprite && !sprite)) {
        logger.Error("{}: there is {} '{}'", Path(), part ? "no sprite on" : "nothing at", track.Part);
        return;
    }

    const Vec2 from = PairOf(track.From), to = PairOf(track.To);
    switch (track.Shows) {
        case Place:
            motion.Add<ObjectLocalPlace>(track, *part, from, to);
            break;
        case Angle:
            motion.Add<ObjectAngle>(track, *part, from.X, to.X);
            break;
        case Scale:
            motion.Add<ObjectScale>(track, *part, Vec3(from, 1), Vec3(to, 1));
            break;
        case Alpha:
            motion.Add<SpriteAlpha>(track, *sprite, from.X, to.X);
            break;
        case Tint:
            motion.Add<SpriteTint>(track, *sprite, ColorOf(track.From), ColorOf(track.To));
            break;
        case White:
            motion.Add<SpriteWhite>(track, *sprite, from.X, to.X);
            break;
        case Event:
            break;
    }
}

void Animator::Play(std::string_view state, float phase) {
    Prepare();
    const auto found = std::ranges::find(settings.States, state, &AnimatorState::Name);
    if (found == settings.States.end()) return logger.Error("{}: there is no state '{}'", Path(), state);

    if (TweenAnimation* before = Motion()) before->Pause();
    current = static_cast<int>(found - settings.States.begin());
    Motion()->Play();
    if (phase > 0) Motion()->GoTo(phase * Motion()->Duration());
    isHeld = !IsOn();
    if (isHeld) Motion()->Pause();
}

std::string_view Animator::State() const { return current < 0 ? std::string_view() : settings.States[current].Name; }

void Animator::Set(std::string_view fact, bool value) {
    const auto found = std::ranges::find(facts, fact);
    if ((found != facts.end()) == value) return;
    if (value) {
        facts.emplace_back(fact);
    } else {
        facts.erase(found);
    }
    Follow(fact, value);
}

void Animator::Trigger(std::string_view moment) { Follow(moment, true); }

void Animator::Follow(std::string_view when, bool is) {
    for (const AnimatorRule& rule : settings.Rules) {
        if (rule.When == when && rule.Is == is) return Play(rule.Plays);
    }
}

void Animator::SetSpeed(float speed) {
    Prepare();
    for (std::size_t i = 0; i < motions.size(); ++i) motions[i]->Settings.Speed = settings.States[i].Speed * speed;
}

void Animator::ShowStart() {
    Prepare();
    if (Motion()) Motion()->ShowStart();
    isHeld = false;
}

void Animator::OnCreated() { Prepare(); }

void Animator::OnEnabled() {
    if (isHeld) Motion()->Resume();
    isHeld = false;
}

void Animator::OnDisabled() {
    isHeld = Motion() && Motion()->IsPlaying();
    if (isHeld) Motion()->Pause();
}
