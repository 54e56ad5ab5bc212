// The editor's popups. At most one is open at a time, and each is destroyed when it closes.
#pragma once

#include <string>
#include <vector>

#include "base/core/the.h"
#include "editor/editor_config.h"
#include "engine/canvas/canvas.h"

class Dropdown;

class EditorPopups {
public:
    explicit EditorPopups(Canvas& canvas) : canvas(canvas) {}

    template <class Popup = View>
    Popup& Open(std::string_view name) {
        CloseActivePopup();
        Popup& popup = canvas.Make<Popup>(name);
        active = popup.Root();
        return popup;
    }
    void CloseActivePopup();
    bool WasClosedThisFrame() const;

private:
    Canvas& canvas;
    Widget active;
    std::int64_t closedFrame = -1;
};

class LevelEditorPopup : public View {
public:
    void Close() override { The<EditorPopups>().CloseActivePopup(); }
};

// Adds an item or a mask at the place in the world beside which it hangs.
class PopupMapActions : public LevelEditorPopup {
public:
    void Describe(Names& names) override;
    void SetPosition(Vec2 world) { position = world; }
    void OnLate() override;

private:
    void AddItem();
    void AddMask();

    Vec2 position;
};

class LevelEditorConfirmPanel : public LevelEditorPopup {
public:
    Signal<> OnConfirm;
    void Describe(Names& names) override { names("Confirm", &LevelEditorConfirmPanel::Confirm); }

private:
    void Confirm();
};

// Asks what to do with unsaved edits when the editor is closed.
class LevelEditorClosePanel : public LevelEditorPopup {
public:
    void Describe(Names& names) override;

private:
    void SaveAndQuit();
};

struct LevelEditorMapSelectionMapElement {
    const MapData* Map = nullptr;
    std::string Name;
    int Count = 0;
    bool IsBorrowed = false, HasSeparator = false;  // the separator is above it
};

struct LevelEditorMapSelectionCategoryElement {
    MapSelectionCategory Category;
    std::string Info;  // in the current language
};

class LevelEditorMapSelectionPopup : public LevelEditorPopup {
public:
    void Describe(Names& names) override;
    void OnCreated() override { ShowCategories(); }

private:
    void ShowCategories();
    void ChooseCategory(const Act& act);
    void ChooseMap(const Act& act);

    Value<bool> HasCategory;
    List<LevelEditorMapSelectionCategoryElement> CategoriesGrid;
    List<LevelEditorMapSelectionMapElement> MapsList;
};

// An item's icon with a count, in the strip and in the lists of items.
struct LevelEditorCollectableItemUI {
    const ItemData* Item = nullptr;
    std::string Id, Icon, Tint;
    int Count = 0;
    bool IsSelected = false;

    static LevelEditorCollectableItemUI For(const ItemData& item, int count, bool isSelected);
};

class LevelEditorExclusiveItemSelectionPanel : public LevelEditorPopup {
public:
    void Describe(Names& names) override;
    void OnCreated() override;

private:
    void Pick(const Act& act);

    List<LevelEditorCollectableItemUI> Container;
};

// The dropdown with this name in the view's template.
Dropdown& DropdownIn(const View& view, std::string_view name);
// Options whose ids are their texts.
void SetOptions(Dropdown& dropdown, const std::vector<std::string>& texts, int chosen);

template <class F>
void Fields(F& f, LevelEditorCollectableItemUI& e) {
    f("Id", e.Id);
    f("Icon", e.Icon);
    f("Tint", e.Tint);
    f("Count", e.Count);
    f("IsSelected", e.IsSelected);
}
