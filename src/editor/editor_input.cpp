/*
 * Turns the mouse and the keys into edits. Drags reach a marker through its
 * LevelEditorElementInputHandler, while clicks, double clicks and shortcuts are worked out once a
 * frame by LevelEditorInputSystem from a MouseState. The event structs remember a press or release
 * between frames, so they have to be polled regularly to stay in step with the buttons.
 */
#include "editor/editor_input.h"

#include "base/core/clock.h"
#include "editor/level_editor.h"
#include "editor/popups.h"
#include "engine/scene/camera.h"
#include "engine/scene/collider.h"
#include "ui/modals/go_back.h"

namespace {

// A click selects a marker, or else drops the selection, or else opens the map actions if it is on a zone.
void OpenContextMenuPopup(Vec2 screen) {
    LevelEditor& editor = Editor();
    EditorPopups& popups = The<EditorPopups>();
    popups.CloseActivePopup();
    const Vec2 world = MapCamera().ToWorld(screen);
    if (BaseLevelEditorLDElement* marker = MarkerAt(world)) return marker->Select();
    // A click that has just closed a popup does no more than that, unless it hit a marker. Without
    // this check it would drop the selection or open the next popup at once.
    if (popups.WasClosedThisFrame()) return;
    if (editor.SelectedLDElement()) return editor.UnselectCurrentSelection();
    const auto isInside = [world](const auto& area) { return area->Bounds().Contains(world); };
    if (std::ranges::none_of(editor.LoadedAreas(), isInside)) return;
    editor.Display.MoveCamera(world, 0.5);
    popups.Open<PopupMapActions>("PopupMapActions").SetPosition(world);
}

// Drops the selection of an item that the designer has panned away from.
void UnselectCurrentItem(LevelEditor& editor) {
    const LevelEditorItemSpawner* selected = editor.SelectedItem();
    // While the camera is moving by itself the selection may be out of view only for a moment.
    if (!selected || editor.Display.IsCameraMoving()) return;
    const Rect seen = MapCamera().Seen();
    // The distance counts from a point a little above the centre. For a view of 20 by 10 units
    // around the origin that is (0, 1.5), and an item more than 12 units away from it is dropped.
    const Vec2 middle = seen.Centre() + Vec2{0, 0.15f * seen.Height()};
    if (Distance(middle, selected->WorldPosition()) > 0.6f * seen.Width()) editor.UnselectCurrentSelection();
}

// The arrow keys place the selection more exactly than a drag, which begins only after a few pixels.
void NudgeSelection(const Input& input, LevelEditor& editor, float distance) {
    constexpr std::pair<std::string_view, Vec2> Arrows[] = {
        {"Left", {-1, 0}}, {"Right", {1, 0}}, {"Down", {0, -1}}, {"Up", {0, 1}}};
    BaseLevelEditorLDElement* marker = editor.SelectedLDElement();
    for (const auto& [key, direction] : Arrows) {
        if (!marker || !input.WentDown(key)) continue;
        const Vec2 place = marker->WorldPosition(), next = marker->Area.Bounds().Clamp(place + distance * direction);
        // Skipped before RecordUndo, so that pressing on against the edge does not fill the
        // history with steps that change nothing.
        if (Distance(place, next) < 0.001f) continue;  // at the edge of its zone
        marker->RecordUndo();
        marker->SetPosition(next);
    }
}

void TakeShortcuts(const Input& input, LevelEditor& editor) {
    // A drag or a slider has taken its undo point already, so the history must stay as it is until the release.
    if (input.PointerIsDown()) return;
    // Quick fingers press and release a key between two frames.
    const auto isHeld = [&](std::string_view key) { return input.IsDown(key) || input.WentDown(key); };
    NudgeSelection(input, editor, isHeld("Shift") ? 0.2f : 0.02f);
    if (input.WentDown("Delete")) editor.RemoveSelected();
    if (!isHeld("Control") && !isHeld("Command")) return;
    if (input.WentDown("Z")) isHeld("Shift") ? editor.History.Redo() : editor.History.Undo();
    if (input.WentDown("S")) editor.Save();
    // Asks for the selection again, since the keys handled above may have removed it.
    if (input.WentDown("D") && editor.SelectedLDElement()) editor.SelectedLDElement()->Duplicate();
}

}  // namespace

bool LevelEditorElementInputHandler::OnPointerDown(const PointerEvent& event) {
    cameraLock.emplace();
    // Keeps the marker from jumping to the pointer. If it lies at (3, 2) and is pressed at (3.2,
    // 2.1), the grip is (-0.2, -0.1), and a drag to (5, 5) puts it at (4.8, 4.9).
    grip = marker.WorldPosition() - event.World;
    return true;
}

bool LevelEditorElementInputHandler::OnPointerUp(const PointerEvent&) {
    cameraLock.reset();
    return true;
}

// Records the undo point once, before the first OnDrag, so that a whole drag is undone in one
// step.
bool LevelEditorElementInputHandler::OnBeginDrag(const PointerEvent&) {
    if (!marker.IsInteractable()) return false;
    The<EditorPopups>().CloseActivePopup();
    marker.RecordUndo();
    return true;
}

void LevelEditorElementInputHandler::OnDrag(const PointerEvent& event) { marker.SetPosition(event.World + grip); }

// Brings the selected marker back if it was dropped under a panel.
void LevelEditorElementInputHandler::OnEndDrag(const PointerEvent& event) {
    LevelEditor& editor = Editor();
    if (editor.SelectedLDElement() != &marker || !The<Pointers>().IsOverInterface(event.Screen)) return;
    editor.Display.MoveCamera(marker.WorldPosition(), 0.5);
}

// A press over the interface is not remembered unless allowed, so its release makes no click. The
// press is taken before the release is looked at, which lets both fall into the same frame, and
// each release forgets it.
bool ClickEvent::Poll(const MouseState& mouse) {
    if (mouse.Left.WentDown && (AllowUiClicks || !mouse.IsOverUi)) Press = mouse;
    if (!mouse.Left.WentUp) return false;
    const std::optional<MouseState> press = std::exchange(Press, std::nullopt);
    return press && mouse.Time - press->Time < MaxClickDuration &&
           Distance(mouse.Position, press->Position) < MaxMoveDistance;
}

bool DoubleClickEvent::Poll(const MouseState& mouse) {
    if (!(RightClick ? mouse.Right : mouse.Left).WentUp || (mouse.IsOverUi && !AllowUiClicks)) return false;
    const bool isSecond = mouse.Time - LastRelease < DoubleClickWindow;
    // A completed pair resets the time, so a third release begins a new pair. With a window of 0.3
    // seconds, releases at 10.0, 10.2 and 10.4 make one double click, not two.
    LastRelease = isSecond ? -1 : mouse.Time;
    return isSecond;
}

// The counterpart of ClickEvent: true when the pointer has moved further than the minimum between
// press and release, however long that took.
bool MouseReleasedEvent::Poll(const MouseState& mouse) {
    if (mouse.Left.WentDown && (AllowOverUi || !mouse.IsOverUi)) Press = mouse.Position;
    if (!mouse.Left.WentUp) return false;
    const std::optional<Vec2> press = std::exchange(Press, std::nullopt);
    return press && Distance(mouse.Position, *press) > MinMoveDistance;
}

BaseLevelEditorLDElement* MarkerAt(Vec2 world) {
    for (const Collider* collider : The<Stage>().CollidersAt(world)) {
        // The collider may sit on a child of the marker's object, so the search goes up through
        // the parents. Markers that cannot be used are passed over, and one beneath them can still
        // be hit.
        BaseLevelEditorLDElement* marker = collider->Owner().Up<BaseLevelEditorLDElement>();
        if (marker && marker->IsInteractable()) return marker;
    }
    return nullptr;
}

MouseState LevelEditorInputSystem::ReadMouse(const Input& input) {
    const bool rightWentDown = input.WentDown("MouseRight"), isRightDown = input.IsDown("MouseRight");
    // The release is derived from the last frame's state. A press that began and ended between two
    // frames counts too, as WentDown is set while the button is already up.
    const bool rightWentUp = (std::exchange(wasRightDown, isRightDown) || rightWentDown) && !isRightDown;
    // The interface is searched only in frames where a button changes; in the others IsOverUi is
    // simply false.
    const bool isAsked = input.PointerWentDown() || input.PointerWentUp() || rightWentDown || rightWentUp;
    return {.Left = {input.PointerWentDown(), input.PointerWentUp()},
            .Right = {rightWentDown, rightWentUp},
            .Position = input.Pointer(),
            .IsOverUi = isAsked && The<Pointers>().IsOverInterface(input.Pointer()),
            .Time = The<Clock>().Time()};
}

void LevelEditorInputSystem::Execute(const Input& input) {
    LevelEditor& editor = Editor();
    EditorPopups& popups = The<EditorPopups>();
    const MouseState mouse = ReadMouse(input);
    // A press on the map takes the camera over from a running move.
    if (mouse.Left.WentDown && !mouse.IsOverUi) editor.Display.StopCamera();
    if (dragEnd.Poll(mouse)) popups.CloseActivePopup();
    if (click.Poll(mouse) || rightClick.Poll(mouse)) OpenContextMenuPopup(mouse.Position);
    const bool isListOpen = !The<AppContext>().Get<GoBackActions>().Value.empty();  // the key closes it instead
    // Comes after the clicks, so that whatever the same release opened or selected above is closed
    // and dropped again.
    if (doubleRightClick.Poll(mouse) || (input.WentDown("Escape") && !isListOpen)) {
        popups.CloseActivePopup();
        editor.UnselectCurrentSelection();
    }
    TakeShortcuts(input, editor);
    UnselectCurrentItem(editor);
    editor.PulseCircles();
    // Comes last, so that the pointer follows an item that was nudged or newly selected in this
    // frame.
    if (LevelEditorItemSpawner* item = editor.SelectedItem()) item->PlaceSelectionPointer();
}
