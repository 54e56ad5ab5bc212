/*
 * Makes tweens, sequences and delayed calls and moves them with the clock. They share one record
 * type, which lives in blocks owned by Tweens and is reached through Tween handles that check an
 * id. Tweens::Step plays the records in its ring, and a sequence moves its members itself, each at
 * its own offset. Callbacks and setters may end, move or make tweens at nearly any point, so moves
 * check whether they have become stale, and ended records are freed only when no Busy guard is
 * left. The special motions at the end are built on Move and Drive.
 */
#include "engine/tween/tween.h"

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/core/the.h"
#include "base/geometry/bezier.h"
#include "base/math/random.h"
#include "engine/tween/animation.h"

#include <algorithm>
#include <array>
#include <limits>
#include <numbers>
#include <optional>
#include <utility>

static Logger logger{"Tweens"};

namespace {

// Summed frame times have rounding errors. Without a tolerance, half a second would take 31 frames.
constexpr double Tolerance = 1e-6;
// As a duration, this is never reached, so the end checks in MoveTo and PlaceAt need no case for
// endless tweens.
constexpr double Never = std::numeric_limits<double>::infinity();
constexpr int RecordsInBlock = 64;

// The values are indexes into Functions::Tell, so its size must match.
enum class Event : std::uint8_t { Start, Step, Done, Kill };
enum class Voice : bool { Silent, Loud };  // whether a seek runs callbacks

}  // namespace

// A tween, a sequence or a delayed call. Its value depends only on its position, so it can seek anywhere.
struct TweenRecord : RingLink {
    // Ends the record when the scope it is bound to ends.
    struct Ender final : Bound {
        explicit Ender(TweenRecord* record) : Record(record) {}
        void ScopeEnded() override;
        using Bound::BindTo;
        using Bound::Unbind;
        TweenRecord* Record;
    };
    // Grouped so that they can be freed separately, because the destructors of their captures may call back into
    // tweens.
    struct Functions {
        // Held by pointer so that a callback can be replaced while it runs: the old function moves
        // to Tweens::replaced without changing its address.
        std::unique_ptr<const std::function<void()>> Tell[4];  // by Event
        std::function<float(float)> Curve;
        // Takes the value in place of a property, for tweens made by Drive.
        std::function<void(const tween::Floats&)> Use;
    };

    Tweens* Home = nullptr;
    // New for each use of the record, so handles from an earlier use no longer match.
    std::uint64_t Id = 0;
    // Just a view, so the text must outlast the record.
    std::string_view ScopeName;
    // Life is bound only if it is a different scope from the owner's.
    Ender Owner{this}, Life{this};
    Functions Own;
    std::unique_ptr<Answer<>> Waited;  // for tasks that await the tween

    tween::Target Moved;  // empty for sequences and delayed calls
    // With IsChange, To holds a difference until ReadStart makes it absolute.
    tween::Floats From, To;
    double Seconds = 0;  // of one pass
    double Delay = 0;
    int Loops = 1;
    Time RunsIn = Time::Game;
    bool IsBackAndForth = false, IsChange = false, IsLate = false, IsKept = false, IsSequence = false;

    // Members are sorted by Start, which is relative to the beginning of a pass.
    TweenRecord* Sequence = nullptr;
    RingLink Members;
    // LastStart is where Join places the next member.
    double Start = 0, LastStart = 0;

    std::int64_t MadeInFrame = 0;
    double Position = 0;  // over all passes; below 0 it has not begun
    // For sequences, Pass and PassPosition say where the members stand now, which can lag behind
    // Position while missed passes are played.
    std::int64_t Pass = 0;
    double PassPosition = 0;
    // Counts moves and rewinds, so that a move can notice that a callback started another one.
    std::uint32_t Moves = 0;
    bool HasBegun = false, HasTold = false, IsTellingStep = false, IsStopped = false, IsComplete = false,
         IsOver = false;

    // The head of a ring is a plain link, so loops must stop before passing it here.
    static TweenRecord& At(RingLink* link) { return static_cast<TweenRecord&>(*link); }

    double Duration() const { return Loops == Tween::Endless ? Never : Seconds * Loops; }
    void Play(double time);
    void Rewind();
    void End();

private:
    // Time counts forward from 0 to Seconds, even in a backward pass; the callers mirror it.
    struct Place {
        std::int64_t Pass;
        double Time;
    };

    void MoveTo(double time, Voice voice);
    void MoveMembers(Place place, Voice voice);
    bool MoveMembersInPass(double time, Voice voice);
    void RewindMembers();
    void ReadStart();
    void Show(double progress);
    void Tell(Event event);

    Place PlaceAt(double time) const;
    bool IsBackward(std::int64_t pass) const { return IsBackAndForth && pass % 2 == 1; }
};

// Keeps ended records in memory while anything may still be using them. Guards nest, and the last
// one to go frees the records.
class Tweens::Busy {
public:
    explicit Busy(Tweens& tweens) : tweens(tweens) { ++tweens.busy; }
    ~Busy() {
        if (--tweens.busy == 0) tweens.Free();
    }

private:
    Tweens& tweens;
};

// --- moving

void TweenRecord::Ender::ScopeEnded() {
    // Taken before End, which only queues the record. Freeing it destroys this Ender as well, so
    // nothing may follow that uses it.
    const Tweens::Busy busy(*Record->Home);
    Record->End();
}

void TweenRecord::End() {
    if (IsOver) return;
    // Set before any callback runs, so that handles find nothing and a nested End returns at once.
    IsOver = true;
    Owner.Unbind();
    Life.Unbind();
    // Members end before the sequence tells its own Kill. They stay linked until they are freed,
    // so the loop can go on.
    for (RingLink* link = Members.Next(); link != &Members; link = link->Next()) At(link).End();
    Tell(Event::Kill);
    // Completion drops the answer in the same way, so a task is not told whether the tween
    // finished or was killed.
    Waited.reset();
    Home->over.push_back(this);
}

// For roots only: members go through MoveTo and are not ended on completion, because a later pass
// may need them again. The caller must hold a Busy, since End queues the record for freeing.
void TweenRecord::Play(double time) {
    MoveTo(time, Voice::Loud);
    if (IsComplete && !IsKept) End();
}

void TweenRecord::MoveTo(double time, Voice voice) {
    // Callbacks may end this tween or move it elsewhere, which makes this move stale.
    const std::uint32_t move = ++Moves;
    const auto isStale = [&] { return IsOver || Moves != move; };

    Position = time;
    // Still in the delay. A delay of 0.5 starts at -0.5, and steps count up from there.
    if (time < -Tolerance) return;
    // The start value is read when the motion begins, not when the tween is made. Rewind leaves
    // HasBegun set, so a relative change is not added twice.
    if (!HasBegun) {
        HasBegun = true;
        ReadStart();
    }
    // Separate from HasBegun, because a silent move begins the tween without telling anyone.
    if (voice == Voice::Loud && !HasTold) {
        HasTold = true;
        Tell(Event::Start);
        if (isStale()) return;
    }

    // Snaps to the exact end, so that rounding errors do not remain in Position.
    const bool isAtEnd = time >= Duration() - Tolerance;
    Position = isAtEnd ? Duration() : std::max(time, 0.0);
    const Place place = PlaceAt(Position);
    if (IsSequence) {
        MoveMembers(place, voice);
    } else {
        // A tween without length shows its end value at once.
        const double progress = Seconds > 0 ? place.Time / Seconds : 1;
        Show(IsBackward(place.Pass) ? 1 - progress : progress);
    }
    if (isStale()) return;

    // Keeps a Step callback that moves its own tween from calling itself without end.
    if (voice == Voice::Loud && !IsTellingStep) {
        IsTellingStep = true;
        Tell(Event::Step);
        IsTellingStep = false;
        if (isStale()) return;
    }
    if (isAtEnd) {
        // Set before Done is told, so a callback that restarts the tween clears it again and Play
        // does not end the tween.
        IsComplete = true;
        Waited.reset();
        if (voice == Voice::Loud) Tell(Event::Done);
    }
}

TweenRecord::Place TweenRecord::PlaceAt(double time) const {
    // The end belongs to the last pass, not to one after it. With 3 passes of 2 seconds, 4.5 is
    // 0.5 into pass 2, and 6 is 2 into pass 2.
    if (time >= Duration()) return {Loops - 1, Seconds};
    // The tolerance lets a time just short of a boundary count as the next pass; the max below
    // then keeps its time from being negative.
    const std::int64_t pass = Seconds > 0 ? static_cast<std::int64_t>((time + Tolerance) / Seconds) : 0;
    return {pass, pass == 0 ? time : std::max(time - static_cast<double>(pass) * Seconds, 0.0)};
}

void TweenRecord::ReadStart() {
    // Driven tweens keep the From they were given.
    if (!Moved.Property) return;
    Guarded(logger, ScopeName, [this] { From = Moved.Get(); });
    for (int i = 0; i < Moved.Property->Count; ++i) {
        if (IsChange) {
            To.Values[i] += From.Values[i];
        } else if (Moved.Property->IsAngle) {
            // The remainder is between -180 and 180. From 350 to 10 it is 20, so To becomes 370.
            // Relative changes skip this, so a change of 720 makes two full turns.
            To.Values[i] = From.Values[i] + std::remainder(To.Values[i] - From.Values[i], 360.0f);
        }
    }
}

void TweenRecord::Show(double progress) {
    if (!Moved.Property && !Own.Use) return;
    Guarded(logger, ScopeName, [&] {
        const float way = Own.Curve ? Own.Curve(static_cast<float>(progress)) : static_cast<float>(progress);
        tween::Floats value = To;
        // At exactly 1 the target is used as it is, because the sum below could miss it by a
        // rounding error.
        if (way != 1) {
            for (int i = 0; i < 4; ++i) value.Values[i] = From.Values[i] + (To.Values[i] - From.Values[i]) * way;
        }
        Moved.Property ? Moved.Set(value) : Own.Use(value);
    });
}

void TweenRecord::Tell(Event event) {
    if (const auto& tell = Own.Tell[static_cast<int>(event)]) Guarded(logger, ScopeName, *tell);
}

// --- sequences

void TweenRecord::MoveMembers(Place place, Voice voice) {
    // A silent move has no callbacks to run, so it goes straight to the new pass.
    if (voice == Voice::Silent && Pass != place.Pass) {
        RewindMembers();
        Pass = place.Pass;
    }
    // Loud moves finish each missed pass so that its callbacks run. With passes of 1 second, a
    // first step of 2.5 plays passes 0 and 1 to their ends and then pass 2 to 0.5.
    while (Pass < place.Pass) {
        if (!MoveMembersInPass(IsBackward(Pass) ? 0 : Seconds, voice)) return;
        ++Pass;
        // A forward pass starts from the beginning again, while a backward one continues from the
        // end that was just reached.
        if (!IsBackward(Pass)) RewindMembers();
    }
    double time = IsBackward(Pass) ? Seconds - place.Time : place.Time;
    // The curve bends the time of the whole pass, on top of the members' own curves. One that
    // overshoots can make time run back, which causes a replay.
    if (Own.Curve && Seconds > 0) time = Seconds * Own.Curve(static_cast<float>(time / Seconds));
    MoveMembersInPass(time, voice);
}

// False when a callback ended the sequence or moved it elsewhere.
bool TweenRecord::MoveMembersInPass(double time, Voice voice) {
    const std::uint32_t move = Moves;
    if (time < PassPosition || IsBackward(Pass)) {
        // If several members animate one property, only replaying from the start gives the right value.
        RewindMembers();
        // The replay only restores values, so it must not run the members' callbacks.
        voice = Voice::Silent;
    }
    PassPosition = time;
    for (RingLink* link = Members.Next(); link != &Members; link = link->Next()) {
        TweenRecord& member = At(link);
        // Members are sorted by Start, so the rest have not begun either.
        if (time < member.Start - Tolerance) break;
        // A complete member must not show its end value again, because a later member may already
        // be animating the same property.
        if (member.IsOver || member.IsComplete) continue;
        member.MoveTo(time - member.Start, voice);
        if (IsOver || Moves != move) return false;
    }
    return true;
}

void TweenRecord::RewindMembers() {
    PassPosition = 0;
    // Last to first, so that the earliest member has the final say. If one moves a value from 0 to
    // 1 and the next from 1 to 2, this sets 1 and then 0.
    for (RingLink* link = Members.Previous(); link != &Members; link = link->Previous()) At(link).Rewind();
}

void TweenRecord::Rewind() {
    if (IsOver) return;
    // Makes a move that is running now stale.
    ++Moves;
    // A member that has not been reached in this pass must not write its start value over that of
    // another.
    if (HasBegun && Position >= 0) {
        if (IsSequence) {
            RewindMembers();
        } else {
            Show(0);
        }
    }
    // A member's delay is already part of its Start, so -1 just means not begun. Others wait out
    // their delay again.
    Position = Sequence ? -1 : -Delay;
    Pass = 0;
    HasTold = IsComplete = false;
}

// --- the handle

TweenRecord* Tween::Find() const {
    // Looks for the service first, because it owns the memory of the records. The id then tells
    // whether the record still belongs to this handle.
    return Maybe<Tweens>() && record && record->Id == id && !record->IsOver ? record : nullptr;
}
// Null for members, so most controls do nothing once a tween has joined a sequence.
TweenRecord* Tween::FindRoot() const {
    TweenRecord* found = Find();
    return found && !found->Sequence ? found : nullptr;
}
// For settings that must not change after the start. A tween still in its delay counts as new.
TweenRecord* Tween::FindNew() const {
    TweenRecord* found = FindRoot();
    return found && !found->HasBegun ? found : nullptr;
}

Tween Tween::Curve(std::function<float(float)> ease) const {
    if (TweenRecord* tween = FindNew()) tween->Own.Curve = std::move(ease);
    return *this;
}

Tween Tween::Delay(double seconds) const {
    if (TweenRecord* tween = FindNew()) {
        tween->Delay = std::max(seconds, 0.0);
        tween->Position = -tween->Delay;
    }
    return *this;
}

Tween Tween::Loops(int count, bool backAndForth) const {
    if (TweenRecord* tween = FindNew()) {
        // The largest count is another way to say "for ever".
        const bool isEndless = count < 0 || count == std::numeric_limits<int>::max();
        // A count of 0 plays once, and a negative one plays for ever.
        tween->Loops = isEndless ? Endless : std::max(count, 1);
        tween->IsBackAndForth = backAndForth;
    }
    return *this;
}

Tween Tween::On(Time time) const {
    if (TweenRecord* tween = FindRoot()) tween->RunsIn = time;
    return *this;
}

Tween Tween::Late() const {
    if (TweenRecord* tween = FindRoot()) tween->IsLate = true;
    return *this;
}

Tween Tween::Keep() const {
    // Without this, completion ends the tween, and Restart finds nothing afterwards.
    if (TweenRecord* tween = FindRoot()) tween->IsKept = true;
    return *this;
}

Tween Tween::Tell(int event, std::function<void()> call) const {
    if (TweenRecord* tween = FindRoot()) {
        auto& tell = tween->Own.Tell[event];
        if (tell && tween->Home->busy > 0) tween->Home->replaced.push_back(std::move(tell));  // it may be running
        // An empty function removes the callback.
        tell = call ? std::make_unique<const std::function<void()>>(std::move(call)) : nullptr;
    }
    return *this;
}
Tween Tween::OnStart(std::function<void()> call) const { return Tell(static_cast<int>(Event::Start), std::move(call)); }
Tween Tween::OnStep(std::function<void()> call) const { return Tell(static_cast<int>(Event::Step), std::move(call)); }
Tween Tween::OnDone(std::function<void()> call) const { return Tell(static_cast<int>(Event::Done), std::move(call)); }
Tween Tween::OnKill(std::function<void()> call) const { return Tell(static_cast<int>(Event::Kill), std::move(call)); }

Tween Tween::Append(Tween member) const {
    // Seconds is the end of what has been added so far.
    const TweenRecord* sequence = Find();
    return Insert(sequence ? sequence->Seconds : 0, member);
}

Tween Tween::Join(Tween member) const {
    const TweenRecord* sequence = Find();
    return Insert(sequence ? sequence->LastStart : 0, member);
}

Tween Tween::Insert(double at, Tween member) const {
    TweenRecord* added = member.Find();
    // The handle is empty if, for example, the member's scope has already ended.
    if (!added) return *this;
    TweenRecord* sequence = Find();
    if (!sequence) {  // its scope has ended, so nothing may play
        member.Kill();
        return *this;
    }
    // FindNew also rejects a sequence that is itself a member, so inner sequences must be filled
    // before they join an outer one.
    if (!sequence->IsSequence || !FindNew()) Fail("{}: this tween takes no members", sequence->ScopeName);
    if (added == sequence || !member.FindNew()) Fail("{}: a tween that plays cannot join", added->ScopeName);

    added->Sequence = sequence;
    // The delay moves into Start: inserted at 2 with a delay of 0.5, the member starts at 2.5, and
    // so does the next one joined to it.
    added->Start = sequence->LastStart = at + added->Delay;
    added->Position = -1;
    // An endless member makes the sequence infinite too, and Complete then ignores it.
    sequence->Seconds = std::max(sequence->Seconds, added->Start + added->Duration());
    RingLink* next = &sequence->Members;
    // Searches from the end and passes only later starts, so members that start together keep the
    // order in which they were added.
    while (next->Previous() != &sequence->Members && TweenRecord::At(next->Previous()).Start > added->Start) {
        next = next->Previous();
    }
    // From here on the sequence moves the member, not Tweens::Step.
    added->JoinBefore(*next);
    return *this;
}

Tween Tween::Interval(double seconds) const {
    if (TweenRecord* sequence = FindNew()) {
        // A Join after this starts with the interval, not after it.
        sequence->LastStart = sequence->Seconds;
        sequence->Seconds += seconds;
    }
    return *this;
}

Tween Tween::Call(std::function<void()> call) const {
    const TweenRecord* sequence = Find();
    return CallAt(sequence ? sequence->Seconds : 0, std::move(call));
}

Tween Tween::CallAt(double at, std::function<void()> call) const {
    const TweenRecord* sequence = Find();
    // A tween without length, so it tells Done as soon as it is reached. It is bound to no scope
    // of its own and ends with the sequence.
    return sequence ? Insert(at, sequence->Home->Make(sequence->ScopeName).OnDone(std::move(call))) : *this;
}

void Tween::Complete() const {
    TweenRecord* tween = FindRoot();
    if (!tween || tween->IsComplete || tween->Duration() == Never) return;
    const Tweens::Busy busy(*tween->Home);
    // A loud move, so the remaining callbacks run, including those of members and missed passes.
    tween->Play(tween->Duration());
}

void Tween::Kill() const {
    TweenRecord* tween = FindRoot();
    if (!tween) return;
    const Tweens::Busy busy(*tween->Home);
    // The animated value stays where it is, and Done is not told.
    tween->End();
}

void Tween::Stop() const {
    if (TweenRecord* tween = FindRoot()) tween->IsStopped = true;
}

void Tween::Play() const {
    if (TweenRecord* tween = FindRoot()) tween->IsStopped = false;
}

void Tween::Restart() const {
    TweenRecord* tween = FindRoot();
    if (!tween) return;
    const Tweens::Busy busy(*tween->Home);
    tween->IsStopped = false;
    // Goes back to before the delay and shows the start value if the tween had begun.
    tween->Rewind();
}

bool Tween::IsActive() const { return Find(); }
bool Tween::IsPlaying() const {
    const TweenRecord* tween = Find();
    return tween && !tween->IsStopped && !tween->IsComplete;
}
bool Tween::IsComplete() const {
    const TweenRecord* tween = Find();
    return tween && tween->IsComplete;
}
double Tween::Position() const {
    const TweenRecord* tween = Find();
    // The delay counts as 0.
    return tween ? std::max(tween->Position, 0.0) : 0;
}
double Tween::Duration() const {
    const TweenRecord* tween = Find();
    return tween ? tween->Duration() : 0;
}

Task<> Tween::AsTask() const {
    TweenRecord* tween = Find();
    if (!tween || tween->IsComplete) return {};
    // Several tasks can wait for one tween and share its answer.
    if (!tween->Waited) tween->Waited = std::make_unique<Answer<>>();
    return tween->Waited->Asked();
}

// --- making and stepping

Tweens::Tweens(const Clock& clock) : clock(clock) {
    // Starts both phases at the present, so the first step does not count the time before.
    for (double(&last)[2] : lastStep) {
        last[static_cast<int>(Time::Game)] = clock.Time();
        last[static_cast<int>(Time::Real)] = clock.UnscaledTime();
    }
}

// Defined here because destroying the blocks needs the complete TweenRecord.
Tweens::~Tweens() = default;

void Tweens::Step(Phase phase) {
    const Busy stepping(*this);
    const double now[] = {clock.Time(), clock.UnscaledTime()};
    // Each phase remembers its own last step. This advances even for stopped tweens, so they do
    // not catch up later.
    double(&last)[2] = lastStep[static_cast<int>(phase)];
    const double passed[] = {now[0] - last[0], now[1] - last[1]};
    std::copy(std::begin(now), std::end(now), last);
    if (phase == Phase::Late) StepAnimations(passed);

    for (RingLink* link = playing.Next(); link != &playing; link = link->Next()) {
        TweenRecord& tween = TweenRecord::At(link);
        const double seconds = passed[static_cast<int>(tween.RunsIn)];
        if (tween.IsLate != (phase == Phase::Late) || tween.IsStopped || tween.IsComplete || tween.IsOver) continue;
        // A tween made by a callback joins the end of this same ring, and without the frame check
        // it would move in the frame it was made.
        if (seconds <= 0 || tween.MadeInFrame == clock.Frame()) continue;
        tween.Play(tween.Position + seconds);
    }
}

void Tweens::Run(TweenAnimation& animation) {
    // An animation that is already in a ring keeps its place.
    if (!animation.IsAlone()) return;
    animation.startedIn = clock.Frame();
    animation.JoinBefore(animations);
}

void Tweens::StepAnimations(const double (&passed)[2]) {
    // The cursor and the end marker are nodes of the list, because animations may start and stop others.
    RingLink place, end;
    // Animations started during the loop join behind this marker and wait for the next step.
    end.JoinBefore(animations);
    for (RingLink* link = animations.Next(); link != &end; link = place.Next()) {
        // Placed after the current animation, so the loop finds its way even if that one leaves
        // the list.
        place.JoinBefore(*link->Next());
        TweenAnimation& animation = static_cast<TweenAnimation&>(*link);
        const double seconds = passed[animation.Settings.IgnoresTimeScale];
        if (seconds > 0 && animation.startedIn != clock.Frame()) animation.Step(static_cast<float>(seconds));
    }
}

Tween Tweens::Make(std::string_view scopeName) {
    if (free.empty()) {
        blocks.push_back(std::make_unique<TweenRecord[]>(RecordsInBlock));
        // Pushed in reverse, so the first record of the block is handed out first.
        for (int i = RecordsInBlock; i-- > 0;) free.push_back(&blocks.back()[i]);
    }
    TweenRecord& tween = *free.back();
    free.pop_back();
    tween.Home = this;
    tween.Id = ++made;
    tween.ScopeName = scopeName;
    tween.MadeInFrame = clock.Frame();
    tween.JoinBefore(playing);
    return Tween(&tween, tween.Id);
}

// Returns an empty handle if a scope has ended or the object is destroyed.
Tween Tweens::MakeIn(Scope* owner, Scope* life) {
    // Checked before Make, so no record is used up.
    if (!owner || !life || owner->HasEnded() || life->HasEnded()) return {};
    const Tween tween = Make(owner->Name());
    tween.record->Owner.BindTo(*owner);
    if (life != owner) tween.record->Life.BindTo(*life);
    return tween;
}

void Tweens::Free() {
    while (!over.empty()) {
        TweenRecord* tween = over.back();
        over.pop_back();
        // The functions outlive the rebuilding of the record. Their captures are destroyed at the
        // end of the iteration, when the record is back in the free list and calls into tweens
        // find everything in order.
        const TweenRecord::Functions held = std::move(tween->Own);
        std::destroy_at(tween);
        std::construct_at(tween);
        free.push_back(tween);
    }
    // The list is emptied before the old callbacks are destroyed, since their captures may call
    // back in here.
    if (!replaced.empty()) std::exchange(replaced, {});
}

Tween Tweens::Move(const tween::Target& target, const tween::Floats& to, bool isChange, double seconds) {
    const Tween made = MakeIn(target.Owner, target.Life);
    if (TweenRecord* tween = made.record) {
        tween->Moved = target;
        tween->To = to;
        tween->IsChange = isChange;
        // A negative duration becomes 0, which jumps to the end in the first step.
        tween->Seconds = std::max(seconds, 0.0);
        tween->Own.Curve = ease::OutQuad;
    }
    return made;
}

Tween Tweens::Drive(Scope* scope, Scope* life, const tween::Floats& from, const tween::Floats& to, double seconds,
                    Use use) {
    const Tween made = MakeIn(scope, life);
    if (TweenRecord* tween = made.record) {
        tween->Own.Use = std::move(use);
        // Needed here because there is no property to read the start from.
        tween->From = from;
        tween->To = to;
        tween->Seconds = std::max(seconds, 0.0);
        tween->Own.Curve = ease::OutQuad;
    }
    return made;
}

Tween Tweens::Sequence(Scope& scope) {
    const Tween made = MakeIn(&scope, &scope);
    if (made.record) made.record->IsSequence = true;
    return made;
}

Tween Tweens::After(Scope& scope, double seconds, std::function<void()> call) {
    // If the scope ends first, Kill is told instead and the call does not run.
    return MakeIn(&scope, &scope).Delay(seconds).OnDone(std::move(call));
}

// --- special motions

Tween Tweens::Punch(const tween::Target& target, const tween::Floats& strength, double seconds, int swings,
                    float elasticity) {
    return Move(target, strength, true, seconds).Curve([swings, elasticity](float t) {
        // Half waves that fade out, so the value ends where it began. With 2 swings, 0.25 gives
        // 0.5625 and 0.75 gives -0.0625, which an elasticity of 0.5 halves.
        const float swing = (1 - t) * (1 - t) * std::sin(static_cast<float>(swings) * std::numbers::pi_v<float> * t);
        return swing < 0 ? swing * elasticity : swing;
    });
}

Tween Tweens::Bezier(const tween::Target& target, const tween::Floats (&points)[4], double seconds) {
    const auto show = [target, points = std::to_array(points)](const tween::Floats& way) {
        const auto& [from, handle1, handle2, to] = points;
        tween::Floats value;
        for (int i = 0; i < 4; ++i) {
            value.Values[i] =
                bezier::Point(from.Values[i], handle1.Values[i], handle2.Values[i], to.Values[i], way.Values[0]);
        }
        target.Set(value);
    };
    // Drives a single number from 0 to 1, which show uses as the way along the curve.
    return Drive(target.Owner, target.Life, {}, {{1}}, seconds, show);
}

namespace {

struct Shaking {
    tween::Target Target;
    tween::Floats Strength;
    int Swings;
    // Read at the first call, so the shaking is around the value at that time, not when the tween
    // was made.
    std::optional<tween::Floats> Rest = {};
    // No real swing has this number, so the first call picks a point.
    int Swing = -1;
    tween::Floats From = {}, To = {};

    void operator()(const tween::Floats& way) {
        if (!Rest) Rest = Target.Get();
        const float place = way.Values[0] * static_cast<float>(Swings);
        if (const int swing = static_cast<int>(place); swing != Swing) {
            Swing = swing;
            From = To;
            To = {};
            // From one random point to the next, each nearer, and home with the last swing.
            const float size = 1 - static_cast<float>(swing + 1) / static_cast<float>(Swings);
            RandomService& random = The<RandomServices>().Looks;
            // With 4 swings the sizes are 0.75, 0.5, 0.25 and 0. At 0 nothing is drawn and To
            // stays at rest.
            for (int i = 0; i < Target.Property->Count && size > 0; ++i)
                To.Values[i] = Strength.Values[i] * random.Float(-size, size);
        }
        tween::Floats value = *Rest;
        for (int i = 0; i < 4; ++i)
            value.Values[i] += Lerp(From.Values[i], To.Values[i], place - static_cast<float>(Swing));
        Target.Set(value);
    }
};

}  // namespace

Tween Tweens::Shake(const tween::Target& target, const tween::Floats& strength, double seconds, int swings) {
    // Linear makes the swings equally long; the default curve of Drive would stretch the later
    // ones.
    return Drive(target.Owner, target.Life, {}, {{1}}, seconds, Shaking{target, strength, swings}).Curve(ease::Linear);
}

Tween Tweens::Jump(const tween::Target& target, const tween::Floats& to, float height, int hops, double seconds) {
    const auto show = [target, to, height, hops,
                       from = std::optional<tween::Floats>()](const tween::Floats& way) mutable {
        if (!from) from = target.Get();
        const float t = way.Values[0], hop = t * static_cast<float>(hops), inHop = hop - std::floor(hop);
        tween::Floats value = to;
        if (t != 1) {
            for (int i = 0; i < 4; ++i) value.Values[i] = from->Values[i] + (to.Values[i] - from->Values[i]) * t;
            // A parabola on the second number, 0 at both ends of a hop and height in the middle.
            // With 2 hops, t = 0.25 is halfway through the first: 4 * 0.5 * 0.5 = 1 times height.
            value.Values[1] += height * 4 * inHop * (1 - inHop);
        }
        target.Set(value);
    };
    return Drive(target.Owner, target.Life, {}, {{1}}, seconds, show);
}
