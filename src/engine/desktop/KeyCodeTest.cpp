/*
 * Checks CodeOf with a key's place and the character that the layout puts there, both where they
 * agree and where they differ.
 */
#include "engine/desktop/KeyCode.h"

#include <gtest/gtest.h>

#include <SDL.h>

namespace engine {
namespace {

TEST(KeyCode, DoesNotDependOnTheAlphabetOfTheKeyboard) {
    // The comma key types a letter in Russian, but its place isn't among the 26 letters, hence 0.
    const std::tuple<SDL_Scancode, SDL_Keycode, int> cases[] = {
        {SDL_SCANCODE_J, SDLK_j, 'j'},          {SDL_SCANCODE_Q, SDLK_a, 'a'},  // French
        {SDL_SCANCODE_J, 0x43E, 'j'},                                           // Russian
        {SDL_SCANCODE_COMMA, 0x431, 0},                                         // Russian
        {SDL_SCANCODE_RETURN, SDLK_RETURN, 13}, {SDL_SCANCODE_F2, SDLK_F2, 283},
    };
    for (const auto& [place, character, code] : cases) {
        SDL_Keysym key{};
        key.scancode = place;
        key.sym = character;
        EXPECT_EQ(CodeOf(key), code) << character;
    }
}

}  // namespace
}  // namespace engine
