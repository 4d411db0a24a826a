#pragma once

#include <cstdint>

#include "simulation/core/Types.h"

namespace simulation {

inline constexpr int PLAYER_COUNT = 2;

/// Identifies buttons in queries and on the wire.
enum class InputButtons : int32_t {
    None = 0,
    LightAttack = 1,
    MediumAttack = 2,
    ChargeUpAction = 4,
    Launcher = 8,
    Dodge = 16,
    Block = 32,
    Throw = 64,
};
ENUM_NAMES(InputButtons, None, LightAttack, MediumAttack, ChargeUpAction, Launcher, Dodge, Block,
           Throw)

constexpr InputButtons operator|(InputButtons a, InputButtons b) {
    return static_cast<InputButtons>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr InputButtons operator&(InputButtons a, InputButtons b) {
    return static_cast<InputButtons>(static_cast<int32_t>(a) & static_cast<int32_t>(b));
}

namespace FlagsExtensions {
/// Returns whether all bits of `flag` are set.
constexpr bool IsFlagSet(InputButtons self, InputButtons flag) { return (self & flag) == flag; }
constexpr InputButtons SetFlag(InputButtons self, InputButtons flag) { return self | flag; }
constexpr InputButtons ClearFlag(InputButtons self, InputButtons flag) {
    return static_cast<InputButtons>(static_cast<int32_t>(self) & ~static_cast<int32_t>(flag));
}
}  // namespace FlagsExtensions

/// The state of one button, stored as the ticks in which it last changed.
struct Button {
    int32_t Released = 0;
    int32_t Pressed = 0;
    int32_t Now = 0;
    FIELDS(Button, Released, Pressed, Now)

    constexpr bool IsDown() const { return Pressed > Released; }
    constexpr bool WasPressed() const { return IsDown() && Pressed == Now; }
    constexpr bool WasReleased() const { return !IsDown() && Released == Now && Now != 0; }

    constexpr void Update(int32_t tick, bool isDown) {
        if (isDown != IsDown()) (isDown ? Pressed : Released) = tick;
        Now = tick;
    }
};

/// A player's buttons in the current tick.
struct Input {
    Button Block, ChargeUpAction, Dodge, Launcher, LightAttack, MediumAttack, Throw;
    FIELDS(Input, Block, ChargeUpAction, Dodge, Launcher, LightAttack, MediumAttack, Throw)

    /// Returns false unless `button` is exactly one button.
    bool IsDown(InputButtons button) const;
    bool WasPressed(InputButtons button) const;

    void Update(int32_t tick, InputButtons down);

private:
    const Button* Find(InputButtons button) const;
};

}  // namespace simulation
