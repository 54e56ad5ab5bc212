#include "ui/texts/localization.h"

#include "base/enums.h"
#include "base/log.h"
#include "base/problems.h"
#include "base/text.h"
#include "ecs/contexts.h"
#include "engine/canvas/interface.h"
#include "engine/device/device.h"
#include "engine/frame/folders.h"
#include "engine/store/store.h"

static Logger logger{"Texts"};

const std::string* Localization::Find(std::string_view key) const {
    const std::string* found = own.Find(key);
    return found ? found : base.Find(key);
}

LocalizationService::LocalizationService() { SetLanguage(NameOf(The<Device>().Speaks())); }
LocalizationService::~LocalizationService() { The<Interface>().SetTexts(nullptr); }

void LocalizationService::SetLanguage(std::string_view name) {
    language = name;
    The<Store>().SetText("Fendral.Localization.Language", language);

    const Folders& folders = The<const Folders>();
    const std::vector<std::string> contents{folders.Content, folders.Made / "records"};
    Problems problems;
    TextTable base = ReadTextTable(contents, "base", problems);
    texts = {std::move(base), ReadTextTable(contents, language, problems)};
    for (const std::string& line : problems.Lines()) logger.Error("{}", line);

    The<Interface>().SetTexts(&texts);
    if (Maybe<AppContext>()) Announce();
}

void LocalizationService::Announce() const { The<AppContext>().Replace(LocalizationRecord{&texts}); }

void InitLocalization(Loading&) { The<LocalizationService>().Announce(); }

std::string Localized(std::string_view key,
                      std::initializer_list<std::pair<std::string_view, std::string_view>> values) {
    const LocalizationService* service = Maybe<LocalizationService>();
    const std::string* found = service ? service->Texts().Find(key) : nullptr;
    std::string text(found ? *found : key);
    for (const auto& [name, value] : values) text = ReplaceFirst(text, fmt::format("${{{}}}", name), value);
    return text;
}
