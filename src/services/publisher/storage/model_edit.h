// Applies the edits of a collectible to any record that has a field list.
#pragma once

#include <string>

struct KV;
struct Type;

// Returns an error text, or an empty one. After an error the model is unchanged. An edit without a key, or with a path
// through an absent optional, is skipped without an error.
std::string ApplyEdit(const Type& type, void* model, const KV& edit);
