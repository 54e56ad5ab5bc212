/*
 * Applies one edit per case to a fresh model and compares both the returned error and the whole
 * model, as JSON, with what is expected. So an edit that also touches a second member, or leaves a
 * trace before it fails, is noticed.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "base/records/json.h"
#include "services/publisher/storage/model_edit.h"
#include "services/publisher/storage/player_save_data.h"
#include "services/publisher/storage/storage_records.h"

namespace {

struct Model : PlayerSaveData {
    std::int64_t Score = 7;
    std::optional<Coin> Bonus;
};
template <class F>
void Fields(F& f, Model& r) {
    // The cast selects the overload of the base. Without it this function would call itself
    // without end.
    Fields(f, static_cast<PlayerSaveData&>(r));
    f("high_score", r.Score);
    f("Bonus", r.Bonus);
}

}  // namespace

TEST(ModelEdit, ChangesExactlyTheNamedMemberOrNothing) {
    struct Case {
        const char *key, *value, *operation, *change, *error;
    };
    // Without an operation a number is added: 1000 + 50 = 1050. With "set", 2.5 becomes the even
    // 2. 1 + 2147483647 is one more than an int holds. In the last case Mana may be read before
    // Health fails, and must be 50 again afterwards.
    const Case cases[] = {
        {"Coins/Amount", "50", "", R"({"Coins": {"Amount": 1050}})", ""},
        {"Coins/Amount", "50", "SET", R"({"Coins": {"Amount": 50}})", ""},
        {"Stats/Mana", R"("-8")", "add", R"({"Stats": {"Mana": 42}})", ""},
        {"Level", "2.5", "set", R"({"Level": 2})", ""},
        {"Name", R"("Ada")", "", R"({"Name": "Ada"})", ""},
        {"Name", "12", "set", R"({"Name": "12"})", ""},
        {"Status", "2", "", R"({"Status": 2})", ""},
        {"high_score", "5", "", R"({"high_score": 5})", ""},
        {"Bonus/Amount", "5", "", "{}", ""},
        {"", "5", "", "{}", ""},
        {"high_score", "5", "add", "{}", "Cannot perform 'add' operation on non-numeric type for key: high_score"},
        {"Level", "2", "multiply", "{}", "Unknown operation: multiply for key: Level"},
        {"Coins/Gems", "1", "", "{}", "Member 'Gems' not found."},
        {"Level", "2147483647", "add", "{}", "The value 2147483647 does not fit key: Level"},
        {"Stats", R"({"Mana":1,"Health":[]})", "", "{}", R"(The value {"Mana":1,"Health":[]} does not fit key: Stats)"},
    };
    for (const Case& c : cases) {
        Model model;
        nlohmann::json expected = nlohmann::json::parse(WriteJson(model));
        // The merge is recursive, so a change names one nested member and its neighbours keep
        // their defaults.
        expected.update(nlohmann::json::parse(c.change), true);
        EXPECT_EQ(ApplyEdit(TypeOf<Model>(), &model, {.Key = c.key, .Value = {c.value}, .Operation = c.operation}),
                  c.error);
        EXPECT_EQ(nlohmann::json::parse(WriteJson(model)), expected) << c.key << " " << c.value;
    }
}
