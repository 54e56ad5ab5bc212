/*
 * Stands in for a phone: it gathers facts about the machine and carries out platform calls, most
 * of which leave a line in the journal. The real clipboard, link opener and user's locale are used
 * only when isInteractive is set; otherwise such calls stop at the journal.
 */
#include "engine/device/device.h"

#include "base/core/enums.h"
#include "base/core/log.h"
#include "base/files/files.h"
#include "base/text/text.h"
#include "engine/network/encoding.h"

#include <SDL_clipboard.h>
#include <SDL_cpuinfo.h>
#include <SDL_misc.h>
#include <sys/utsname.h>

#include <algorithm>
#include <cstdlib>

namespace {

const Logger logger{"Device"};

std::string SchemeOf(std::string_view address) { return LowerCase(address.substr(0, address.find(':') + 1)); }

bool IsAllowed(std::string_view address) {
    // Blanks and control characters are refused anywhere; unsigned char keeps bytes above 127 from
    // counting as negative.
    const bool isPlain = std::ranges::none_of(address, [](unsigned char c) { return c <= ' ' || c == 127; });
    const auto allowed = {"https:", "http:", "mailto:", "market:"};
    return isPlain && std::ranges::find(allowed, SchemeOf(address)) != allowed.end();
}

// Checks the environment variables in the same order as the C library.
std::string PlayersLocale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (value && *value) {
            // Drops encoding and modifier: "de_DE.UTF-8@euro" becomes "de_DE".
            const std::string locale = std::string(value).substr(0, std::string_view(value).find_first_of(".@"));
            return locale == "C" || locale == "POSIX" ? "en_US" : locale;
        }
    }
    return "en_US";
}

}  // namespace

Device::Device(Journal& journal, bool isInteractive) : journal(journal), isInteractive(isInteractive) {
    if (isInteractive) {
        CanVibrate = HasStorePage = false;
        Locale = PlayersLocale();
        Replies[Party::Store] = Reply::Ask;
        // Hashed, so that the machine's real id is never sent anywhere.
        if (const auto machine = ReadFile("/etc/machine-id")) Id = Hex(HmacSha256(*machine, App.Identifier));
    }
    MemoryMegabytes = SDL_GetSystemRAM();
    utsname system;
    if (uname(&system) == 0) {
        System = fmt::format("{} {}", system.sysname, system.release);
        Processor = system.machine;
    }
}

std::string Device::Country() const {
    const std::size_t mark = Locale.find('_');
    return mark == std::string::npos ? "" : Locale.substr(mark + 1);
}

void Device::Vibrate(int milliseconds) { journal.Write("vibrate {} ms", milliseconds); }

void Device::CopyText(const std::string& text) {
    journal.Write("copy '{}'", text);
    if (isInteractive) SDL_SetClipboardText(text.c_str());
}

bool Device::OpenLink(const std::string& address) {
    if (!IsAllowed(address)) {
        logger.Warn("'{}' is no web, mail or store address and stays closed", WithoutToken(address));
        return false;
    }
    journal.Write("open {}", WithoutToken(address));
    // A desktop has no app store, and opening such a link would show an error.
    if (!isInteractive || SchemeOf(address) == "market:") return true;
    return SDL_OpenURL(address.c_str()) == 0;  // starts no shell
}

Task<bool> Device::Ask(Scope&, Party party, std::string what) {
    // Read before the wait, so a later change of the reply does not count, while Network is read
    // after it. A party without an entry gets Yes, the enum's zero value.
    const Reply reply = Replies[party];
    co_await Seconds(reply == Reply::Later ? 10 : 0.5, Time::Real);
    const bool isReached = party == Party::Player || Network != NetworkKind::None;
    // Yes, Later and Ask all grant the request; Fail ends in false just as No does.
    const bool isGiven = isReached && reply != Reply::No && reply != Reply::Fail;
    journal.Write("asked {} for {}: {}", NameOf(party), what, isGiven ? "yes" : isReached ? "no" : "offline");
    co_return isGiven;
}

void Device::Quit() {
    journal.Write("quit");
    // Only a flag, read through HasQuit; the current frame goes on.
    hasQuit = true;
}
