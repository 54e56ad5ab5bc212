// The base class of the publisher's popups: the parts that a remote style may colour, the illustration and the back
// key.
#pragma once

#include <optional>
#include <string>

#include "base/tasks/task.h"
#include "engine/canvas/view.h"
#include "services/publisher/popups/popup_config.h"
#include "ui/modals/go_back.h"

class BasePopup : public View {
public:
    BasePopup() { UsesRealTime = true; }

    void Describe(Names& names) override;
    void OnCreated() override;

protected:
    // Also shows the picture "publisher-<type>gameimage", if there is one. Returns the style, which may be empty.
    PopupStyleData ApplyStyle(PopupType type);
    static void ApplyColor(Value<std::string>& part, std::string_view hex);       // ignores a text that is no colour
    static void ApplyHtmlColor(Value<std::string>& part, std::string_view text);  // also takes "#F80" and "red"

    Task<> ConstrainHeight();  // runs when the popup opens; call it again if the content grows

    // By default the key closes a popup that has a close button. It never reaches the game below.
    virtual void OnBackKey();

    // Colours: a name of the theme, or "#RRGGBBAA".
    Value<std::string> Background, TitleBackground, ButtonArea, Primary;
    Value<std::string> TitleInk{"white"}, TitleEdge{"coralDeep"}, Divider{"cream"};

private:
    Value<std::string> GameImage{""};
    std::optional<GoBackEntry> backEntry;
};
