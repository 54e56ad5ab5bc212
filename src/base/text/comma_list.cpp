/*
 * Writes a CommaList and reads it back through Split, gathering the numbers in a vector of its own
 * that replaces the old one after the last entry has passed.
 */
#include "base/text/comma_list.h"

#include "base/text/text.h"

std::string ToText(const CommaList& list) {
    std::string text;
    for (const int value : list.Values) text += (text.empty() ? "" : ",") + ToText(value);
    return text;
}

bool FromText(std::string_view text, CommaList& list) {
    std::vector<int> values;
    // An empty text still yields one empty entry, which is no number, so it fails.
    for (const std::string_view entry : Split(text)) {
        int value = 0;
        if (!FromText(Trimmed(entry), value) || value < 0 || value > CommaList::Largest) return false;
        values.push_back(value);
    }
    list.Values = std::move(values);
    return true;
}
