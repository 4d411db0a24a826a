/*
 * Finds animation references from run-time values, either a name or an attack type with an index.
 * Names are checked against a sorted list before a reference is built from them, so unknown text
 * never becomes a reference. Attacks are looked up in the arrays of the header, with a bounds
 * check that throws. Neither function reads the frame or keeps state.
 */
#include "simulation/fight/movement/AnimConstants.h"

#include <algorithm>
#include <span>

#include "base/Exception.h"

namespace simulation::AnimConstants {

// Builds the reference with Named, as the constants do, so a listed name gives a value equal to
// its constant. The match is exact and case-sensitive, and an empty name gives null.
Ref StringToAssetRef(std::string_view name) {
    // Must stay sorted by character, because the binary search can miss entries that are out of
    // order. This isn't numeric order: attack_alt_10 comes before attack_alt_2, since '1' sorts
    // before '2'.
    static constexpr std::string_view names[] = {
        "attack_air_light_1",
        "attack_air_light_2",
        "attack_air_light_3",
        "attack_air_light_4",
        "attack_air_medium_1",
        "attack_air_special_1",
        "attack_air_special_intro_1",
        "attack_alt_1",
        "attack_alt_10",
        "attack_alt_11",
        "attack_alt_12",
        "attack_alt_13",
        "attack_alt_14",
        "attack_alt_15",
        "attack_alt_2",
        "attack_alt_3",
        "attack_alt_4",
        "attack_alt_5",
        "attack_alt_6",
        "attack_alt_7",
        "attack_alt_8",
        "attack_alt_9",
        "attack_launcher",
        "attack_light_1",
        "attack_light_2",
        "attack_light_3",
        "attack_light_4",
        "attack_medium_1",
        "attack_medium_2",
        "attack_special_1",
        "attack_special_2",
        "attack_special_3",
        "attack_special_3_active",
        "attack_special_3_release",
        "attack_special_intro_1",
        "attack_special_intro_2",
        "attack_special_intro_3",
        "attack_throw",
        "attack_throw_fail",
        "attack_throw_miss",
        "block",
        "block_break_react",
        "block_react",
        "charge_up_action",
        "charge_up_idle",
        "charge_up_startup",
        "dash_loop",
        "dash_start",
        "dodge",
        "evasion",
        "hit_react_air",
        "hit_react_dead_dot",
        "hit_react_down",
        "hit_react_fall_land",
        "hit_react_fall_loop",
        "hit_react_getup_back",
        "hit_react_grabbed",
        "hit_react_grapple",
        "hit_react_knockback",
        "hit_react_knockdown",
        "hit_react_knockdown_idle",
        "hit_react_launch_up",
        "hit_react_left",
        "hit_react_prone",
        "hit_react_pull",
        "hit_react_right",
        "hit_react_strangle",
        "hit_react_up",
        "hit_react_wall",
        "idle",
        "jump",
        "jump_fall_loop",
        "jump_land",
        "pre_tag_out",
        "run",
        "status_stun",
        "tag_in_defensive",
        "tag_in_intro_loop",
        "tag_in_release",
        "tag_out",
        "throw_react",
        "wall_break_defender",
    };
    return std::ranges::binary_search(names, name) ? Named(name) : Ref();
}

// Indices start at 0, while the names count from 1. Medium with index 1 gives attack_medium_2, and
// Medium with index 2 throws because that array has two entries.
Ref GetAnimStringFromAttack(AttackType type, int index) {
    // Taking a span lets one bounds check serve arrays of different lengths. Negative indices are
    // rejected too, before they could be used as a subscript.
    const auto at = [index](std::span<const Ref> attacks) {
        if (index < 0 || index >= static_cast<int>(attacks.size())) {
            throw base::ArgumentError("No animation for attack " + std::to_string(index));
        }
        return attacks[index];
    };
    switch (type) {
        case AttackType::Light:
            return at(LightAttacks);
        case AttackType::Medium:
            return at(MediumAttacks);
        case AttackType::AirLight:
            return at(AirLightAttacks);
        case AttackType::AirMedium:
            return at(AirMediumAttacks);
        case AttackType::Alt:
            return at(AltAttacks);
        // Throws and tag-ins have a single clip each, so the index is ignored and a bad one
        // doesn't throw.
        case AttackType::Throw:
            return attack_throw;
        case AttackType::TagIn:
            return tag_in_release;
        // Types without a case give null whatever the index is, so callers must be ready for a
        // null reference as well as for an exception.
        default:
            return {};
    }
}

}  // namespace simulation::AnimConstants
