/*
 * Checks that records from two content folders are read and linked and that their faults are
 * reported, using a toy record that can refer to its own kind.
 */
#include "app/assets/assets.h"

#include "app/assets/asset_files.h"
#include "base/files/files.h"
#include "base/files/temporary_folder.h"
#include "base/records/json.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

struct ToyData {
    int Size = 1;
    AssetRef<ToyData> Holds;
    std::vector<AssetRef<ToyData>> Friends;
};
template <class F>
void Fields(F& f, ToyData& t) {
    f("Size", t.Size);
    f("Holds", t.Holds);
    f("Friends", t.Friends);
}

}  // namespace

TEST(Assets, AreReadPointedAtEachOtherAndTheirFaultsTold) {
    const TemporaryFolder folder;
    const std::string made = folder.Path / "made", authored = folder.Path / "authored";
    std::filesystem::create_directories(made + "/toys");
    std::filesystem::create_directories(authored + "/toys/old");
    WriteFile(made + "/toys/new.json", R"({"Box": {"Size": 3, "Holds": "Bear"}, "Ball": {"Size": "big"}})");
    // This path sorts before the one under made, so its Ball is kept and the other one is the
    // duplicate, although made is passed first.
    WriteFile(authored + "/toys/old/bears.json", R"({"Bear": {}, "Ball": {},
        "Doll": {"Hair": 1},
        "Bag": {"Holds": "Bell", "Friends": ["Bear", "Bill", "Box"]}})");

    AssetFiles files;
    files.Add<ToyData>("toys");
    // Neither content folder has a folder of this name, which must not count as a problem.
    files.Add<Vec2>("places");
    Problems problems;
    files.Read({made, authored}, problems);
    // Not an asset, so Read does not link it. Its link needs Bag to be loaded already.
    ToyData shelf{.Holds = {"Bag"}};
    files.Link(TypeOf<ToyData>(), &shelf, "shelf.json", problems);

    const ToyData* box = Assets<ToyData>().Find("Box");
    ASSERT_TRUE(box);
    EXPECT_EQ(box->Size, 3);
    EXPECT_EQ(box->Holds.Get(), Assets<ToyData>().Find("Bear"));
    EXPECT_FALSE(box->Holds->Holds);
    EXPECT_FALSE(shelf.Holds->Holds) << "a missing asset leaves the reference empty";
    // Bill is dropped from the list, and its neighbours keep their order.
    EXPECT_EQ(shelf.Holds->Friends, (std::vector<AssetRef<ToyData>>{{"Bear"}, {"Box"}}));
    const std::string old = authored + "/toys/old/bears.json";
    // Faults of reading come before those of linking. Friends[1] is the place in the authored
    // list, before Bill is dropped.
    EXPECT_EQ(problems.Lines(),
              (std::vector<std::string>{old + ":2: Doll.Hair: ToyData has no such field",
                                        made + "/toys/new.json:1: Ball.Size: \"big\" is no int",
                                        made + "/toys/new.json:1: 'Ball' is also in " + old,
                                        old + ":3: Bag.Holds: there is no ToyData 'Bell', did you mean 'Ball'?",
                                        old + ":3: Bag.Friends[1]: there is no ToyData 'Bill', did you mean 'Ball'?"}));
}
