/*
 * Lets a script play the world outside the game: leaving and returning, the replies of others, the
 * kind of device and the network. Most commands set a value on Device and finish at once. Those
 * that return false are called again in a later frame, with Frame counting up.
 */
#include "engine/script/device_commands.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "base/core/enums.h"
#include "base/core/the.h"
#include "base/text/text.h"
#include "engine/device/device.h"
#include "engine/device/notifications.h"
#include "engine/frame/engine.h"
#include "engine/input/input.h"
#include "engine/script/script_player.h"

namespace {

enum class DeviceKind { Phone, Desktop };

template <class E>
E Choose(const ScriptCall& call, std::size_t index, std::string_view meaning) {
    const std::string& word = call.Word(index, meaning);
    // The names gather during the search, so that the message can list them all if none matches.
    std::string names;
    for (const EnumValue& value : ValuesOf<E>()) {
        if (EqualAnyCase(value.Name, word)) return static_cast<E>(value.Number);
        names += fmt::format("{}{}", names.empty() ? "" : ", ", value.Name);
    }
    Fail<ScriptError>("{} must be one of {}, not '{}'", meaning, names, word);
}

// Each journal line matches only once, so a script can wait for events in sequence.
class WaitForJournal {
public:
    // Lines are counted from the start of the journal, including those it has dropped, so the
    // place stays right when old lines go. With 100 dropped and seen at 105, the search begins at
    // index 5; a match at index 7 sets seen to 108. If seen is below the dropped count, it begins
    // at index 0. Without a match seen stays as it is, and the same lines are searched again next
    // time.
    bool operator()(ScriptCall& call) {
        const std::string& text = call.Word(0, "the text");
        const std::vector<std::string>& lines = The<Journal>().Lines();
        const std::size_t before = The<Journal>().DroppedCount();
        const auto found =
            std::find_if(lines.begin() + static_cast<std::ptrdiff_t>(std::max(seen, before) - before), lines.end(),
                         [&](const std::string& line) { return line.find(text) != std::string::npos; });
        if (found == lines.end()) {
            call.WaitsFor = fmt::format("a line with '{}' in the journal", text);
            return false;
        }
        seen = before + static_cast<std::size_t>(found - lines.begin()) + 1;
        return true;
    }

private:
    std::size_t seen = 0;
};

}  // namespace

// The pause command keeps a reference to the engine, which must outlive it.
void AddDeviceCommands(ScriptPlayer& player, Engine& engine) {
    player.AddCommand("pause", [&engine](ScriptCall& call) {
        // The first frame leaves the game, and the command finishes when it is called again after
        // that.
        if (call.Frame > 0) return true;
        // Set before leaving, so that the tap is already known when the game comes back.
        if (call.Count() > 1) The<Notifications>().TapNext(call.Word(1, "the notification"));
        engine.Leave(call.Count() > 0 ? call.Number(0, "the time") : 0);
        return false;
    });
    player.AddCommand("answer", [](ScriptCall& call) {
        const Party party = Choose<Party>(call, 0, "who answers");
        The<Device>().Replies[party] = Choose<Reply>(call, 1, "the answer");
        return true;
    });
    player.AddCommand("device", [](ScriptCall& call) {
        Device& device = The<Device>();
        const DeviceKind kind = Choose<DeviceKind>(call, 0, "the device");
        device.CanVibrate = device.HasStorePage = kind == DeviceKind::Phone;
        if (kind == DeviceKind::Desktop) The<Input>().Hover({});
        return true;
    });
    player.AddCommand("network", [](ScriptCall& call) {
        The<Device>().Network = Choose<NetworkKind>(call, 0, "the network");
        return true;
    });
    player.AddCommand("wait-for-journal", WaitForJournal());
    player.AddPrint("journal", [] { return nlohmann::json(The<Journal>().Lines()).dump(); });
}
