/*
 * Translates button flags into the matching `Button` fields, both to answer queries and to update
 * all fields from one mask per tick.
 */
#include "simulation/core/Input.h"

namespace simulation {

const Button* Input::Find(InputButtons button) const {
    switch (button) {
        case InputButtons::LightAttack:
            return &LightAttack;
        case InputButtons::MediumAttack:
            return &MediumAttack;
        case InputButtons::ChargeUpAction:
            return &ChargeUpAction;
        case InputButtons::Launcher:
            return &Launcher;
        case InputButtons::Dodge:
            return &Dodge;
        case InputButtons::Block:
            return &Block;
        case InputButtons::Throw:
            return &Throw;
        default:
            // `None` and combinations such as `Block | Throw` end here, which makes the queries
            // return false.
            return nullptr;
    }
}

bool Input::IsDown(InputButtons button) const {
    const Button* found = Find(button);
    return found && found->IsDown();
}

bool Input::WasPressed(InputButtons button) const {
    const Button* found = Find(button);
    return found && found->WasPressed();
}

void Input::Update(int32_t tick, InputButtons down) {
    // Visits 1, 2, 4 and so on up to 64. `Throw` must stay the highest flag, and each bit needs a
    // case in `Find`, whose result is dereferenced unchecked.
    for (int32_t bit = 1; bit <= static_cast<int32_t>(InputButtons::Throw); bit <<= 1) {
        const auto button = static_cast<InputButtons>(bit);
        const_cast<Button*>(Find(button))->Update(tick, FlagsExtensions::IsFlagSet(down, button));
    }
}

}  // namespace simulation
