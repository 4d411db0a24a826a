/*
 * Checks SoundOf against a table of screen changes that covers the general sounds, the screens
 * with their own, and the cases without a sound.
 */
#include "ui/foundation/screens/ScreenSounds.h"

#include <gtest/gtest.h>

#include <string>

namespace ui {
namespace {

TEST(ScreenSounds, DependOnBothScreensAndTheDirection) {
    using enum ScreenDirection;
    const struct {
        const char *From, *To;
        std::optional<ScreenDirection> Direction;
        // Holds only the part after the common prefix of the paths. Empty means that no sound is
        // expected.
        std::string Sound;
    } cases[] = {
        {"Home", "Roster", Forward, "UI_ScreenTransition_In"},
        {"Roster", "Home", Backward, "UI_ScreenTransition_Out"},
        {"Home", "GachaScreen", Forward, "UI_Summons_Open"},
        {"Home", "BattlePassScreen", Forward, "UI_BattlePass_Open"},
        {"BattlePassScreen", "Home", Backward, "UI_BattlePass_Close"},
        {"ProcessingModal", "", Backward, ""},
        {"Home", "GameLoadingScreen", Forward, ""},
        {"Home", "", Forward, ""},
        {"Home", "Home", Forward, ""},
        {"Home", "Roster", {}, ""},
    };
    for (const auto& [from, to, direction, sound] : cases) {
        const char* const path =
            SoundOf({.ScreenId = from, .NextScreenId = to, .TransitionDirection = direction});
        // Null becomes an empty string first, since a null pointer must not be compared with a
        // std::string.
        EXPECT_EQ(path ? path : "", sound.empty() ? "" : "event:/Sfx/_UI/Home/" + sound)
            << from << " to " << to;
    }
}

}  // namespace
}  // namespace ui
