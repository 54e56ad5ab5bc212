/*
 * Checks how many particles an effect emits, when it ends and where its quads lie, with fixed
 * ranges so that the random draws cannot change the result.
 */
#include "engine/scene/particles.h"

#include <gtest/gtest.h>

#include "base/core/the.h"
#include "base/math/random.h"
#include "engine/draw/pages.h"
#include "engine/draw/picture.h"

namespace {

class ParticlesTest : public testing::Test {
protected:
    Provided<RandomServices> random{1};
    Pages pages;
    Provided<Pictures> pictures{pages, "/tmp"};
};

TEST_F(ParticlesTest, FlyAndEnd) {
    const ParticleEffect effect{.Burst = 3, .Rate = 10, .Seconds = 0.5f, .Speed = {2, 2}, .Direction = {90, 90}};
    Particles sparks(effect);
    const Affine at = Affine::Placed({5, 0}, 90);  // turned: up is to the left
    sparks.Play();
    sparks.Step(0, at);
    EXPECT_EQ(sparks.Count(), 3);
    // At 10 a second, five steps of 0.1 s add 5 to the burst of 3, and the last one ends the
    // emission.
    for (int i = 0; i < 5; ++i) sparks.Step(0.1f, at);
    EXPECT_EQ(sparks.Count(), 8);
    EXPECT_FALSE(sparks.IsPlaying());

    std::vector<Quad> quads;
    const Rect aside{{10, 10}, {12, 12}};
    sparks.AddTo(quads, at, &aside);
    EXPECT_TRUE(quads.empty());
    sparks.AddTo(quads, at);
    const Rect first = BoundsOf({quads.data(), 1});
    // The first spark starts at x = 5 and flies left at 2 units a second for 0.5 s, which leads to
    // 4.
    EXPECT_NEAR(first.Centre().X, 4, 1e-4);
    EXPECT_NEAR(first.Centre().Y, 0, 1e-4);

    sparks.Step(1, at);
    EXPECT_TRUE(sparks.IsOver());
}

TEST_F(ParticlesTest, FollowTheirObjectWhenToldSo) {
    for (const bool follows : {false, true}) {
        const ParticleEffect effect{.Burst = 1, .Most = 1, .Follows = follows};
        Particles smoke(effect);
        smoke.Play();
        // Six are now waiting, but Most lets one through.
        smoke.Emit(5);
        smoke.Step(0, Affine::Placed({1, 1}));
        ASSERT_EQ(smoke.Count(), 1);
        std::vector<Quad> quads;
        smoke.AddTo(quads, Affine::Placed({7, 1}));
        EXPECT_NEAR(BoundsOf(quads).Centre().X, follows ? 7 : 1, 1e-4);
    }
}

}  // namespace
