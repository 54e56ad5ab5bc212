// Serializes records to and from JSON using their field lists:
//
//     Problems problems;
//     AreaData area;
//     if (!ReadJson(text, area, problems, {.File = path})) logger.Warn("{}", problems.Text());
//     store.SetText(key, WriteJson(area));
//
// Reading ignores unknown names. A field that is missing, null or of the wrong type keeps its previous value.
#pragma once

#include "base/records/fields.h"
#include "base/records/problems.h"

struct JsonReading {
    std::string_view File = {};  // for messages
    int FirstLine = 1;           // the line of the file on which the text starts
    bool AnyCase = false;        // "teamId" is understood as "TeamId"
    bool ReportUnknown = false;  // for the content check: an unknown name is a problem
};

// Returns false if there was any problem; the valid fields are still read.
bool ReadJson(std::string_view text, const Type& type, void* value, Problems& problems, JsonReading how = {});
std::string WriteJson(const Type& type, const void* value);

// For files that people write: reports where the text is no JSON, and names that are repeated in one object.
bool CheckJson(std::string_view text, std::string_view file, Problems& problems);

// Reads one JSON object into several records: each member goes to the record that has a field of its name. Messages
// call the whole object `name`.
struct JsonSection {
    const Type* RecordType = nullptr;
    void* Record = nullptr;
};
bool ReadJsonSections(std::string_view text, std::string_view name, std::span<const JsonSection> sections,
                      Problems& problems, JsonReading how = {});

template <class T>
bool ReadJson(std::string_view text, T& value, Problems& problems, JsonReading how = {}) {
    return ReadJson(text, TypeOf<T>(), &value, problems, how);
}
template <class T>
std::string WriteJson(const T& value) {
    return WriteJson(TypeOf<T>(), &value);
}
