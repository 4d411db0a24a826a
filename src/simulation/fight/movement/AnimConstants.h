/*
 * Gives code compile-time references to animation names, so that it needn't spell out asset paths
 * or look names up while running. Named turns a name into a reference, the constants apply it to
 * fixed names, and the arrays group those constants by attack so that an index can select one. The
 * two functions at the end serve callers that hold only a name or an attack type at run time.
 * Everything here is constant, so there is no set-up order to observe.
 */
#pragma once

#include "simulation/model/AssetClasses.h"
#include "simulation/model/Enums.h"

/// The animations that code refers to. Each asset's path ends with the animation's name.
namespace simulation::AnimConstants {

using Ref = AssetRef<AnimString>;

// Derives the reference from the folder and the name alone, without checking that an asset exists
// there. A misspelt name therefore still compiles and gives a non-matching reference. Being
// constexpr, it works for the constants below and also for the run-time names that
// StringToAssetRef passes in. Moving the assets to another folder means changing this path, which
// changes every reference made here.
constexpr Ref Named(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/Strings/AnimStrings/", name));
}

// Each constant repeats its own name as the string, and the two must agree for code to get the
// animation it asks for. A constant added here also needs an entry at its sorted place in the list
// of StringToAssetRef, or a lookup by that name returns null. `inline` makes all source files that
// include this header share one object per constant.
inline constexpr Ref attack_air_light_1 = Named("attack_air_light_1");
inline constexpr Ref attack_air_light_2 = Named("attack_air_light_2");
inline constexpr Ref attack_air_light_3 = Named("attack_air_light_3");
inline constexpr Ref attack_air_light_4 = Named("attack_air_light_4");
inline constexpr Ref attack_air_medium_1 = Named("attack_air_medium_1");
inline constexpr Ref attack_air_special_1 = Named("attack_air_special_1");
inline constexpr Ref attack_air_special_intro_1 = Named("attack_air_special_intro_1");
// These run in numeric order for reading, unlike the list in StringToAssetRef, where 10 to 15 come
// before 2. The order of declaration has no effect on lookups.
inline constexpr Ref attack_alt_1 = Named("attack_alt_1");
inline constexpr Ref attack_alt_2 = Named("attack_alt_2");
inline constexpr Ref attack_alt_3 = Named("attack_alt_3");
inline constexpr Ref attack_alt_4 = Named("attack_alt_4");
inline constexpr Ref attack_alt_5 = Named("attack_alt_5");
inline constexpr Ref attack_alt_6 = Named("attack_alt_6");
inline constexpr Ref attack_alt_7 = Named("attack_alt_7");
inline constexpr Ref attack_alt_8 = Named("attack_alt_8");
inline constexpr Ref attack_alt_9 = Named("attack_alt_9");
inline constexpr Ref attack_alt_10 = Named("attack_alt_10");
inline constexpr Ref attack_alt_11 = Named("attack_alt_11");
inline constexpr Ref attack_alt_12 = Named("attack_alt_12");
inline constexpr Ref attack_alt_13 = Named("attack_alt_13");
inline constexpr Ref attack_alt_14 = Named("attack_alt_14");
inline constexpr Ref attack_alt_15 = Named("attack_alt_15");
// Belongs to none of the arrays below, so code has to refer to it directly.
inline constexpr Ref attack_launcher = Named("attack_launcher");
inline constexpr Ref attack_light_1 = Named("attack_light_1");
inline constexpr Ref attack_light_2 = Named("attack_light_2");
inline constexpr Ref attack_light_3 = Named("attack_light_3");
inline constexpr Ref attack_light_4 = Named("attack_light_4");
inline constexpr Ref attack_medium_1 = Named("attack_medium_1");
inline constexpr Ref attack_medium_2 = Named("attack_medium_2");
inline constexpr Ref attack_special_1 = Named("attack_special_1");
inline constexpr Ref attack_special_2 = Named("attack_special_2");
inline constexpr Ref attack_special_3 = Named("attack_special_3");
// The active and release clips of the third special have no place in SpecialAttacks, which holds
// just attack_special_3 for it. An index into that array can't reach them.
inline constexpr Ref attack_special_3_active = Named("attack_special_3_active");
inline constexpr Ref attack_special_3_release = Named("attack_special_3_release");
inline constexpr Ref attack_special_intro_1 = Named("attack_special_intro_1");
inline constexpr Ref attack_special_intro_2 = Named("attack_special_intro_2");
inline constexpr Ref attack_special_intro_3 = Named("attack_special_intro_3");
// GetAnimStringFromAttack returns this one for every throw. The fail and miss clips have to be
// chosen by name.
inline constexpr Ref attack_throw = Named("attack_throw");
inline constexpr Ref attack_throw_fail = Named("attack_throw_fail");
inline constexpr Ref attack_throw_miss = Named("attack_throw_miss");
inline constexpr Ref block = Named("block");
inline constexpr Ref block_break_react = Named("block_break_react");
inline constexpr Ref block_react = Named("block_react");
inline constexpr Ref charge_up_action = Named("charge_up_action");
inline constexpr Ref charge_up_idle = Named("charge_up_idle");
inline constexpr Ref charge_up_startup = Named("charge_up_startup");
inline constexpr Ref dash_loop = Named("dash_loop");
inline constexpr Ref dash_start = Named("dash_start");
inline constexpr Ref dodge = Named("dodge");
inline constexpr Ref evasion = Named("evasion");
inline constexpr Ref hit_react_air = Named("hit_react_air");
inline constexpr Ref hit_react_dead_dot = Named("hit_react_dead_dot");
inline constexpr Ref hit_react_down = Named("hit_react_down");
inline constexpr Ref hit_react_fall_land = Named("hit_react_fall_land");
inline constexpr Ref hit_react_fall_loop = Named("hit_react_fall_loop");
inline constexpr Ref hit_react_getup_back = Named("hit_react_getup_back");
inline constexpr Ref hit_react_grabbed = Named("hit_react_grabbed");
inline constexpr Ref hit_react_grapple = Named("hit_react_grapple");
inline constexpr Ref hit_react_knockback = Named("hit_react_knockback");
inline constexpr Ref hit_react_knockdown = Named("hit_react_knockdown");
inline constexpr Ref hit_react_knockdown_idle = Named("hit_react_knockdown_idle");
inline constexpr Ref hit_react_launch_up = Named("hit_react_launch_up");
inline constexpr Ref hit_react_left = Named("hit_react_left");
inline constexpr Ref hit_react_prone = Named("hit_react_prone");
inline constexpr Ref hit_react_pull = Named("hit_react_pull");
inline constexpr Ref hit_react_right = Named("hit_react_right");
inline constexpr Ref hit_react_strangle = Named("hit_react_strangle");
inline constexpr Ref hit_react_up = Named("hit_react_up");
inline constexpr Ref hit_react_wall = Named("hit_react_wall");
inline constexpr Ref idle = Named("idle");
inline constexpr Ref jump = Named("jump");
inline constexpr Ref jump_fall_loop = Named("jump_fall_loop");
inline constexpr Ref jump_land = Named("jump_land");
inline constexpr Ref pre_tag_out = Named("pre_tag_out");
inline constexpr Ref run = Named("run");
inline constexpr Ref status_stun = Named("status_stun");
inline constexpr Ref tag_in_defensive = Named("tag_in_defensive");
inline constexpr Ref tag_in_intro_loop = Named("tag_in_intro_loop");
// The clip that GetAnimStringFromAttack gives for a tag-in attack, whatever its index. The other
// tag-in clips aren't reachable through that function.
inline constexpr Ref tag_in_release = Named("tag_in_release");
inline constexpr Ref tag_out = Named("tag_out");
inline constexpr Ref throw_react = Named("throw_react");
inline constexpr Ref wall_break_defender = Named("wall_break_defender");

// The position in each array is the attack index, so reordering entries changes which clip an
// attack plays. Index 0 is the clip whose name ends in 1: LightAttacks[2] is attack_light_3. The
// length of an array is also the limit that GetAnimStringFromAttack enforces, so adding a clip at
// the end makes one more index valid.
inline constexpr Ref LightAttacks[] = {attack_light_1, attack_light_2, attack_light_3,
                                       attack_light_4};
inline constexpr Ref MediumAttacks[] = {attack_medium_1, attack_medium_2};
// Holds 15 clips, so valid indices are 0 to 14 and index 9 selects attack_alt_10. The entries must
// follow numeric order, not the character order used for the name lookup.
inline constexpr Ref AltAttacks[] = {attack_alt_1,  attack_alt_2,  attack_alt_3,  attack_alt_4,
                                     attack_alt_5,  attack_alt_6,  attack_alt_7,  attack_alt_8,
                                     attack_alt_9,  attack_alt_10, attack_alt_11, attack_alt_12,
                                     attack_alt_13, attack_alt_14, attack_alt_15};
inline constexpr Ref AirLightAttacks[] = {attack_air_light_1, attack_air_light_2,
                                          attack_air_light_3, attack_air_light_4};
// With one entry, only index 0 is accepted for a medium attack in the air. Index 1 throws,
// although it is valid for MediumAttacks.
inline constexpr Ref AirMediumAttacks[] = {attack_air_medium_1};
// GetAnimStringFromAttack doesn't use the special arrays and returns null for specials, so code
// that needs these clips must index the arrays itself and check the range first.
inline constexpr Ref SpecialAttacks[] = {attack_special_1, attack_special_2, attack_special_3};
// Runs parallel to SpecialAttacks: index 1 is attack_special_intro_2 here and attack_special_2
// there. Keep both in the same order and of the same length, so that one index can serve both.
inline constexpr Ref SpecialAttackIntros[] = {attack_special_intro_1, attack_special_intro_2,
                                              attack_special_intro_3};
// Like the array of intros after it, this has a single entry, so an index that is valid for a
// special on the ground can be out of range here.
inline constexpr Ref AirSpecialAttacks[] = {attack_air_special_1};
inline constexpr Ref AirSpecialAttackIntros[] = {attack_air_special_intro_1};
// Contains hit_react_grapple and not hit_react_grabbed, which is a separate constant outside the
// arrays.
inline constexpr Ref GrabbedReactions[] = {hit_react_grapple};

/// Returns null if the name isn't listed here.
Ref StringToAssetRef(std::string_view name);
/// Returns null for specials and launchers. Throws if the attack type has no attack with this
/// index.
Ref GetAnimStringFromAttack(AttackType type, int index);

}  // namespace simulation::AnimConstants
