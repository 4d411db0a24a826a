/*
 * Holds the string keys by which a screen names the background it wants, as compile-time constants
 * on a type derived from `BackgroundType`. Each constant's text equals its identifier, so a search
 * for either form finds both. They are plain C strings, so `==` between two of them compares
 * addresses; compare the text through `std::string` or `std::string_view` instead.
 */
#pragma once

#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// The names of the backgrounds that screens can request.
struct TrovBackgroundType : BackgroundType {
    // Each further name in such a list needs its own asterisk. Without it, the name would declare
    // a single char, which can't be initialised from a string.
    static constexpr const char *NONE = "NONE", *HOME = "HOME", *OBJECTIVES = "OBJECTIVES",
                                *RIFTS = "RIFTS", *MISSIONS = "MISSIONS", *PROFILE = "PROFILE",
                                *VORTANE = "VORTANE", *ABSTRACT = "ABSTRACT", *DARK = "DARK";
    // The locations of the story.
    static constexpr const char *HARBOUR = "HARBOUR", *ROOFTOP = "ROOFTOP",
                                *COURTYARD = "COURTYARD", *FOUNDRY = "FOUNDRY";
    static constexpr const char *GACHA_FEATURED = "GACHA_FEATURED", *GACHA_RETURN = "GACHA_RETURN",
                                *GACHA_REGULAR = "GACHA_REGULAR", *GACHA_VORTANE = "GACHA_VORTANE",
                                *GACHA_WISHLIST = "GACHA_WISHLIST",
                                *TRIALS_SELECT = "TRIALS_SELECT",
                                *TRIALS_DIFFICULTY_1 = "TRIALS_DIFFICULTY_1";
    // These reveal the scene behind the interface.
    static constexpr const char *EMPTY = "EMPTY", *EMPTY_HOME = "EMPTY_HOME",
                                *EMPTY_DETAIL = "EMPTY_DETAIL", *EMPTY_INSPECT = "EMPTY_INSPECT",
                                *EMPTY_GACHA = "EMPTY_GACHA";
    static constexpr const char *GACHA_REVEAL_COMMON = "GACHA_REVEAL_COMMON",
                                *GACHA_REVEAL_RARE = "GACHA_REVEAL_RARE",
                                *GACHA_REVEAL_LEGENDARY = "GACHA_REVEAL_LEGENDARY";
};

}  // namespace ui
