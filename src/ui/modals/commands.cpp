/*
 * Lets scripts open and close modals by template name. Both commands act in their first frame and
 * return true in the next, and an unknown or unopened name fails the script.
 */
#include "ui/modals/commands.h"

#include "engine/canvas/interface.h"
#include "engine/script/script_player.h"
#include "ui/modals/modal_stage_view.h"
#include "ui/views/create_view.h"

namespace {

bool Open(ScriptCall& call) {
    const std::string& name = call.Word(0, "the template");
    if (!The<Interface>().HasTemplate(name)) Fail<ScriptError>("there is no template '{}'", name);
    if (call.Frame == 0) OpenModal(name);
    return call.Frame == 1;
}

// The newest one of that name.
bool Close(ScriptCall& call) {
    const std::string& name = call.Word(0, "the template");
    // This must come before the search: the modal closed in frame 0 is no longer in the group, so
    // a second search would fail.
    if (call.Frame > 0) return true;
    std::vector<GameEntity> open = Game().Group(All<Asset, Modal>().None<Destroyed>()).Entities();
    std::erase_if(open, [&](GameEntity entity) { return entity.Get<Asset>().Value != name; });
    if (open.empty()) Fail<ScriptError>("'{}' is not open", name);
    open.back().Set<Destroyed>(true);
    return false;
}

}  // namespace

void AddModalCommands(ScriptPlayer& player) {
    player.AddCommand("open", Open);
    player.AddCommand("close", Close);
}
