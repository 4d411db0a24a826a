/*
 * Plays every move of each hero on that hero's own skeleton, frame by frame, and compares it with
 * the simulation's clip of the same name. The duration must agree with the clip, no bone may sink
 * below the floor, and none may leap too far from one frame to the next.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "base/Files.h"
#include "base/Text.h"
#include "fight/figures/PoseBook.h"
#include "simulation/fight/movement/AnimInfo.h"
#include "simulation/testing/TestSimulation.h"

namespace fight {
namespace {

base::Json Read(const std::string& file) { return base::ParseJson(base::ReadFile(file)); }

// Fails if the moves no longer fit the clips or bodies after one of them has been changed.
TEST(Moves, MatchTheClipsOfEachHeroWithoutJumpsOrFeetBelowTheFloor) {
    simulation::TestContent content;
    const auto* const anims =
        content.Assets.FindByPath<simulation::AnimInfo>("Lattix/DB/Fighters/Anims");
    ASSERT_TRUE(anims);
    for (const std::string hero : {"Aska", "Borin", "Hedda", "Nyala", "Tock", "Torv"}) {
        const std::string file = base::ToLower(hero) + ".json";
        const Skeleton skeleton(Read("content/figures/bodies/" + file));
        // The hero's file is merged over the shared poses, so it needs to contain just what
        // differs.
        base::Json poses = Read("content/figures/moves/Poses.json");
        poses.merge_patch(Read("content/figures/moves/" + file));
        PoseBook moves(skeleton);
        moves.Read(poses);
        std::vector<Bent> bones, last;
        for (const simulation::AnimMapping& mapping : anims->Mapping) {
            const auto* const clip = content.Assets.Find(mapping.AnimSimData);
            SCOPED_TRACE(hero + " " + mapping.AnimState);
            // Must stop the test on failure, because the lines below dereference `clip`.
            ASSERT_TRUE(clip && moves.Has(mapping.AnimState));
            // Clips count 60 frames per second, so a move of 0.5 seconds needs a clip of 30
            // frames.
            EXPECT_NEAR(moves.Duration(mapping.AnimState) * 60, clip->Frames, 0.01f);
            // The first frame of a move must not be compared with the last one of the move before.
            last.clear();
            // Includes the end of the clip: 30 frames give 31 poses.
            for (int frame = 0; frame <= clip->Frames; ++frame) {
                Solve(moves.At(mapping.AnimState, static_cast<float>(frame) / 60), skeleton,
                      Viewer::Right, 0, bones);
                float lowest = 1, farthest = 0;
                for (size_t bone = 0; bone < Bones::Count; ++bone) {
                    lowest = std::min(lowest, bones[bone].Now.At.y);
                    if (!last.empty()) {
                        farthest =
                            std::max(farthest, Distance(bones[bone].Now.At, last[bone].Now.At));
                    }
                }
                EXPECT_GT(lowest, -0.02f) << "in frame " << frame;
                EXPECT_LT(farthest, 1.6f) << "in frame " << frame;
                last = bones;
            }
        }
    }
}

}  // namespace
}  // namespace fight
