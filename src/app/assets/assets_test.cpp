#include "app/assets/assets.h"

#include "app/assets/asset_files.h"
#include "base/files.h"
#include "base/json.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

struct ToyData {
    int Size = 1;
    AssetRef<ToyData> Holds;
};
template <class F>
void Fields(F& f, ToyData& t) {
    f("Size", t.Size), f("Holds", t.Holds);
}

}  // namespace

TEST(Assets, ReadsRecordsByTheirKeysAndTellsWhatIsWrong) {
    const std::filesystem::path folder = testing::TempDir() + "assets_test";
    std::filesystem::create_directories(folder / "toys/old");
    WriteFile(folder / "toys/new.json", R"({"Box": {"Size": 3, "Holds": "Bear"}, "Ball": {"Size": "big"}})");
    WriteFile(folder / "toys/old/bears.json", R"({"Bear": {}, "Ball": {}, "Doll": {"Hair": 1}})");

    AssetFiles files;
    files.Add<ToyData>("toys");
    files.Add<Vec2>("places");
    Problems problems;
    files.Read(folder, problems);
    std::filesystem::remove_all(folder);

    const ToyData* box = Assets<ToyData>().Find("Box");
    ASSERT_TRUE(box);
    EXPECT_EQ(box->Size, 3);
    EXPECT_EQ(Find(box->Holds), Assets<ToyData>().Find("Bear"));
    EXPECT_EQ(Find(Find(box->Holds)->Holds), nullptr);
    const std::string at = folder;
    EXPECT_EQ(problems.Lines(),
              (std::vector<std::string>{at + "/toys/new.json:1: Ball.Size: \"big\" is no int",
                                        at + "/toys/old/bears.json:1: Doll.Hair: ToyData has no such field",
                                        at + "/toys/old/bears.json: 'Ball' is there already",
                                        at + "/places: cannot be read"}));
}
