/*
 * Looks up theme values by name at the moment they are read. A FromTheme keeps only the name, so
 * each conversion asks the current theme again and follows a change of palette.
 */
#include "ui/themes/theme_config.h"

#include "base/core/the.h"
#include "engine/canvas/interface.h"
#include "engine/canvas/tree/theme.h"

namespace {

// Number 0 means an unknown name; `value` is written even then.
bool Find(const Theme& theme, const std::string& name, Color& value) {
    const std::uint32_t number = theme.ColorNumber(name);
    value = theme.ColorOf(number);
    return number != 0;
}

bool Find(const Theme& theme, const std::string& name, float& value) {
    const TransitionStyle* transition = theme.Values().Transitions.Find(name);
    if (transition) value = transition->Seconds;
    return transition;
}

}  // namespace

template <class T>
FromTheme<T>::operator T() const {
    T value{};
    Find(The<Interface>().CurrentTheme(), name, value);
    return value;
}

template <class T>
bool FromTheme<T>::Take(std::string_view text) {
    T value{};
    const std::string wanted(text);
    const Interface* interface = Maybe<Interface>();  // null when only printing configurations
    // An empty name is accepted and converts to whatever the lookup of "" gives. On failure `name`
    // keeps its old value.
    if (interface && !wanted.empty() && !Find(interface->CurrentTheme(), wanted, value)) return false;
    name = wanted;
    return true;
}

template class FromTheme<Color>;
template class FromTheme<float>;
