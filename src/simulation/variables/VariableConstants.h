/*
 * Gives compile-time names to the variable assets that code reads and writes. A small helper for
 * each asset folder turns a name into a typed reference by deriving an identifier from the folder
 * and the name, and the constants below the helper are built with it. No asset is loaded here: a
 * constant is only an identifier, and the default value and the way it may be changed are looked
 * up later through its definition. A name without a matching asset still compiles and shows up
 * only when the definition is searched for.
 */
#pragma once

#include "simulation/core/Assets.h"
#include "simulation/model/AssetClasses.h"

/// The named variables that code and scripts use. Each constant refers to the asset of the same
/// name.
namespace simulation::VariableConstants {

using Ref = AssetRef<VariableDef>;

// Builds a reference to an asset in the AIVariables folder. The identifier depends on the whole
// path, so OfOpponent("Threat") and Variable("Threat") are different variables although the name
// is the same. Being constexpr, it lets the constants be worked out at compile time, so they can
// be used during the initialisation of other globals in whatever order that runs.
constexpr Ref OfOpponent(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/Strings/AIVariables/", name));
}

// `inline` makes all source files that include this header share one object per constant instead
// of each defining its own.
inline constexpr Ref Difficulty = OfOpponent("Difficulty");
inline constexpr Ref Threat = OfOpponent("Threat");
// The spelling follows the asset, including case and underscores, because the same text is passed
// to the helper. Renaming the C++ constant leaves the reference as it is, but changing the string
// makes it refer to another asset.
inline constexpr Ref p_threat_gainmod = OfOpponent("p_threat_gainmod");
inline constexpr Ref p_threat_lossmod = OfOpponent("p_threat_lossmod");

// Applies the same scheme to the Arguments folder. The result has the same type as an ordinary
// variable reference, so the compiler can't tell an argument from a variable; the ARG_ prefix is
// the only mark where it is used.
constexpr Ref Argument(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/Strings/Arguments/", name));
}

inline constexpr Ref ARG_OnAssist_AssistType = Argument("ARG_OnAssist_AssistType");
inline constexpr Ref ARG_OnAssist_CustomAnim = Argument("ARG_OnAssist_CustomAnim");
// The first and second entries each have an index and a type of their own. These are separate
// variables, so code that needs a matching pair has to read both.
inline constexpr Ref ARG_OnAssist_First_AttackIndex = Argument("ARG_OnAssist_First_AttackIndex");
inline constexpr Ref ARG_OnAssist_First_AttackType = Argument("ARG_OnAssist_First_AttackType");
inline constexpr Ref ARG_OnAssist_Second_AttackIndex = Argument("ARG_OnAssist_Second_AttackIndex");
inline constexpr Ref ARG_OnAssist_Second_AttackType = Argument("ARG_OnAssist_Second_AttackType");
inline constexpr Ref ARG_OnAssist_ShouldAutoTagIn = Argument("ARG_OnAssist_ShouldAutoTagIn");
inline constexpr Ref ARG_OnAssist_ShouldSlowDownGame = Argument("ARG_OnAssist_ShouldSlowDownGame");
inline constexpr Ref ARG_StatusEffect_StackCount = Argument("ARG_StatusEffect_StackCount");

// Reaches the FTE folder, which lies below the one that Variable uses. Passing "TutorialID" to
// Variable instead would leave FTE out of the path, which gives another identifier that doesn't
// match the constant below.
constexpr Ref OfTutorial(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/Strings/Variables/FTE/", name));
}

inline constexpr Ref Arena_IntroComplete = OfTutorial("Arena_IntroComplete");
inline constexpr Ref Arena_LostShown = OfTutorial("Arena_LostShown");
inline constexpr Ref Arena_TutStarted = OfTutorial("Arena_TutStarted");
inline constexpr Ref Arena_WonShown = OfTutorial("Arena_WonShown");
// The number in the name runs from 1 to 6. Code that counts from zero has to add one, so index 0
// belongs to Mission_Fighter1_RemainingHp and index 5 to Mission_Fighter6_RemainingHp.
inline constexpr Ref Mission_Fighter1_RemainingHp = OfTutorial("Mission_Fighter1_RemainingHp");
inline constexpr Ref Mission_Fighter2_RemainingHp = OfTutorial("Mission_Fighter2_RemainingHp");
inline constexpr Ref Mission_Fighter3_RemainingHp = OfTutorial("Mission_Fighter3_RemainingHp");
inline constexpr Ref Mission_Fighter4_RemainingHp = OfTutorial("Mission_Fighter4_RemainingHp");
inline constexpr Ref Mission_Fighter5_RemainingHp = OfTutorial("Mission_Fighter5_RemainingHp");
inline constexpr Ref Mission_Fighter6_RemainingHp = OfTutorial("Mission_Fighter6_RemainingHp");
inline constexpr Ref Mission_Map_Category = OfTutorial("Mission_Map_Category");
inline constexpr Ref TutorialID = OfTutorial("TutorialID");
inline constexpr Ref character_rank_up_ready = OfTutorial("character_rank_up_ready");
// The helper adds only the folder. The ScreenManager_ prefix is part of the asset name and has to
// be in the string.
constexpr Ref OfScreens(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/Strings/Variables/ScreenManagement/", name));
}

inline constexpr Ref ScreenManager_TopOfOverlayStack = OfScreens("ScreenManager_TopOfOverlayStack");
inline constexpr Ref ScreenManager_TopOfScreenStack = OfScreens("ScreenManager_TopOfScreenStack");

// Serves the general Variables folder and with it the rest of this namespace. The groups below
// only help the reader: the type of a variable, whether it takes modifiers and whether it is
// clamped come from its VariableDef, not from its group or prefix.
constexpr Ref Variable(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/Strings/Variables/", name));
}

// Animation references.
inline constexpr Ref Anim_Attack_Launcher = Variable("Anim_Attack_Launcher");
// Numbered from 1. The light attacks go up to 4 while the medium and special ones stop at 2, so an
// index that is valid for one kind can be out of range for another.
inline constexpr Ref Anim_Attack_Light_1 = Variable("Anim_Attack_Light_1");
inline constexpr Ref Anim_Attack_Light_2 = Variable("Anim_Attack_Light_2");
inline constexpr Ref Anim_Attack_Light_3 = Variable("Anim_Attack_Light_3");
inline constexpr Ref Anim_Attack_Light_4 = Variable("Anim_Attack_Light_4");
inline constexpr Ref Anim_Attack_Medium_1 = Variable("Anim_Attack_Medium_1");
inline constexpr Ref Anim_Attack_Medium_2 = Variable("Anim_Attack_Medium_2");
inline constexpr Ref Anim_Attack_Special_1 = Variable("Anim_Attack_Special_1");
inline constexpr Ref Anim_Attack_Special_2 = Variable("Anim_Attack_Special_2");
// Anim_Attack_Special_1, its Intro and its Unified counterpart are three independent variables
// that share a number. Replacing one through SetVariable or AddStack leaves the other two as they
// were.
inline constexpr Ref Anim_Attack_Special_Intro_1 = Variable("Anim_Attack_Special_Intro_1");
inline constexpr Ref Anim_Attack_Special_Intro_2 = Variable("Anim_Attack_Special_Intro_2");
inline constexpr Ref Anim_Attack_Special_Unified_1 = Variable("Anim_Attack_Special_Unified_1");
inline constexpr Ref Anim_Attack_Special_Unified_2 = Variable("Anim_Attack_Special_Unified_2");
inline constexpr Ref Anim_Attack_Throw = Variable("Anim_Attack_Throw");
inline constexpr Ref Anim_Attack_Throw_Fail = Variable("Anim_Attack_Throw_Fail");
inline constexpr Ref Anim_Attack_Throw_Miss = Variable("Anim_Attack_Throw_Miss");
inline constexpr Ref Anim_Idle = Variable("Anim_Idle");
inline constexpr Ref Anim_Run = Variable("Anim_Run");
inline constexpr Ref Anim_Tag_In = Variable("Anim_Tag_In");
inline constexpr Ref Anim_Tag_In_Defensive = Variable("Anim_Tag_In_Defensive");
inline constexpr Ref Anim_Tag_Out = Variable("Anim_Tag_Out");

// State maintained by code.
inline constexpr Ref CODE_ColliderRadius = Variable("CODE_ColliderRadius");
inline constexpr Ref CODE_FighterDistanceToBackWall = Variable("CODE_FighterDistanceToBackWall");
inline constexpr Ref CODE_FighterDistanceToFrontWall = Variable("CODE_FighterDistanceToFrontWall");
inline constexpr Ref CODE_IsAirborne = Variable("CODE_IsAirborne");
// Stored apart from CODE_IsDead. SetVariable writes just the variable it is given and doesn't
// derive one from the other, so a writer that changes only one of them leaves the two out of step.
inline constexpr Ref CODE_IsAlive = Variable("CODE_IsAlive");
inline constexpr Ref CODE_IsBasicAttacking = Variable("CODE_IsBasicAttacking");
inline constexpr Ref CODE_IsCombinationSpecialQueued = Variable("CODE_IsCombinationSpecialQueued");
inline constexpr Ref CODE_IsDashAttacking = Variable("CODE_IsDashAttacking");
inline constexpr Ref CODE_IsDashing = Variable("CODE_IsDashing");
inline constexpr Ref CODE_IsDead = Variable("CODE_IsDead");
inline constexpr Ref CODE_IsPVP = Variable("CODE_IsPVP");
inline constexpr Ref CODE_IsSpecialAttacking = Variable("CODE_IsSpecialAttacking");
// This is a stored value and isn't computed from CODE_IsSpecialAttacking when it is read, so it is
// only as current as its last write.
inline constexpr Ref CODE_IsSpecialIntroOrAttacking = Variable("CODE_IsSpecialIntroOrAttacking");
inline constexpr Ref CODE_IsStunned = Variable("CODE_IsStunned");
inline constexpr Ref CODE_IsTrainingMode = Variable("CODE_IsTrainingMode");
inline constexpr Ref CODE_Projectile_IsPiercing = Variable("CODE_Projectile_IsPiercing");

// Statistics.
inline constexpr Ref Stat_AbilityDamage = Variable("Stat_AbilityDamage");
// ModifyVariable works on a variable only if its definition has the ModifyBase behaviour, and
// throws otherwise. The Stat_ prefix has no influence on that.
inline constexpr Ref Stat_DodgeWindowMod = Variable("Stat_DodgeWindowMod");
inline constexpr Ref Stat_DoubleHitRate = Variable("Stat_DoubleHitRate");
inline constexpr Ref Stat_GlancingDefense = Variable("Stat_GlancingDefense");
inline constexpr Ref Stat_GlancingRate = Variable("Stat_GlancingRate");
inline constexpr Ref Stat_MaxCharges = Variable("Stat_MaxCharges");
inline constexpr Ref Stat_MaxFuel = Variable("Stat_MaxFuel");
inline constexpr Ref Stat_ParryWindowMod = Variable("Stat_ParryWindowMod");
inline constexpr Ref Stat_TechThrowWindowMod = Variable("Stat_TechThrowWindowMod");
// The service doesn't combine the _All, _Defensive and _Offensive rates. Code that wants a total
// has to read them and combine them itself.
inline constexpr Ref Stat_TriggerRate_All = Variable("Stat_TriggerRate_All");
inline constexpr Ref Stat_TriggerRate_Defensive = Variable("Stat_TriggerRate_Defensive");
inline constexpr Ref Stat_TriggerRate_Offensive = Variable("Stat_TriggerRate_Offensive");
inline constexpr Ref Stat_WhiteHealth_DecayPause = Variable("Stat_WhiteHealth_DecayPause");
inline constexpr Ref Stat_WhiteHealth_DecayRate = Variable("Stat_WhiteHealth_DecayRate");
inline constexpr Ref Stat_WhiteHealth_MaxPct = Variable("Stat_WhiteHealth_MaxPct");
inline constexpr Ref crit_damage = Variable("crit_damage");
inline constexpr Ref crit_defense = Variable("crit_defense");
inline constexpr Ref crit_rate = Variable("crit_rate");
inline constexpr Ref prowess = Variable("prowess");

// Resources.
inline constexpr Ref Resource_Charges = Variable("Resource_Charges");
// The name alone doesn't tie this to Stat_MaxFuel. A limit applies only if the definition has the
// Resource behaviour and a MaxVariable, and that maximum is then read from the same entity.
inline constexpr Ref Resource_Fuel = Variable("Resource_Fuel");
inline constexpr Ref Resource_WhiteHealth = Variable("Resource_WhiteHealth");

// Health, energy and gauge.
inline constexpr Ref hp = Variable("hp");
// A resource that has this as its MaxVariable is clamped against the maximum at the moment it is
// set. To raise both from 100 to 150, set the maximum first; in the other order the 150 is cut to
// 100.
inline constexpr Ref max_hp = Variable("max_hp");
inline constexpr Ref health_regen_modifier = Variable("health_regen_modifier");
// Short lower-case constants such as `energy`, `hp` and `stagger` are hidden by a local variable
// or parameter of the same name, so qualify them with the namespace where both are in scope.
inline constexpr Ref energy = Variable("energy");
inline constexpr Ref max_energy = Variable("max_energy");
inline constexpr Ref energy_gain_modifier = Variable("energy_gain_modifier");
inline constexpr Ref energy_gain_on_block = Variable("energy_gain_on_block");
// There are three of these but only two numbered special attack animations above, so the two sets
// can't share one index without a check.
inline constexpr Ref special1_energy = Variable("special1_energy");
inline constexpr Ref special2_energy = Variable("special2_energy");
inline constexpr Ref special3_energy = Variable("special3_energy");
inline constexpr Ref gauge = Variable("gauge");
inline constexpr Ref max_gauge = Variable("max_gauge");
inline constexpr Ref GaugeGainModifier = Variable("GaugeGainModifier");

// Combat tuning.
inline constexpr Ref attack_damage_multiplier = Variable("attack_damage_multiplier");
inline constexpr Ref attack_window = Variable("attack_window");
inline constexpr Ref block_defense = Variable("block_defense");
inline constexpr Ref block_defense_parry = Variable("block_defense_parry");
inline constexpr Ref buff_duration = Variable("buff_duration");
inline constexpr Ref status_recovery = Variable("status_recovery");
inline constexpr Ref charge_up_max_time = Variable("charge_up_max_time");
inline constexpr Ref dash_speed = Variable("dash_speed");
inline constexpr Ref slide_distance = Variable("slide_distance");
inline constexpr Ref parry_proficiency = Variable("parry_proficiency");
inline constexpr Ref parry_cooldown = Variable("parry_cooldown");
inline constexpr Ref tech_throw_window = Variable("tech_throw_window");

// Status flags.
inline constexpr Ref disable_attacks = Variable("disable_attacks");
// GetTruthyness accepts numbers as flags and takes anything but zero as true. If a flag is defined
// as a number with modifiers and a base of 0, several sources can hold it together: two that add 1
// each give 2, and when one takes its 1 back the flag is still true.
inline constexpr Ref disable_char_collision = Variable("disable_char_collision");
inline constexpr Ref disable_char_leash = Variable("disable_char_leash");
inline constexpr Ref disable_env_collision = Variable("disable_env_collision");
inline constexpr Ref disable_gravity = Variable("disable_gravity");
inline constexpr Ref disable_run = Variable("disable_run");
inline constexpr Ref disable_specials = Variable("disable_specials");
inline constexpr Ref disable_tag_in = Variable("disable_tag_in");
inline constexpr Ref disable_tag_in_specials = Variable("disable_tag_in_specials");
// A variable without a usable default reads as None, which counts as false. For this name that
// means not enabled, while for the disable_ names around it the same result means not disabled.
inline constexpr Ref enable_assist_collision = Variable("enable_assist_collision");
inline constexpr Ref gp_status_stun = Variable("gp_status_stun");
inline constexpr Ref hit_stun = Variable("hit_stun");
inline constexpr Ref indestructible = Variable("indestructible");
inline constexpr Ref invulnerable = Variable("invulnerable");
inline constexpr Ref invulnerable_immune = Variable("invulnerable_immune");
// Phrased the other way round from `invulnerable`, and stored separately. Writing one leaves the
// other unchanged, so a condition can't be moved from one to the other by negating it.
inline constexpr Ref isVulnerable = Variable("isVulnerable");
inline constexpr Ref knockback_immune = Variable("knockback_immune");
inline constexpr Ref opponent_specials_lock = Variable("opponent_specials_lock");
inline constexpr Ref stagger = Variable("stagger");
inline constexpr Ref status_disable_input = Variable("status_disable_input");
inline constexpr Ref unblockable_status = Variable("unblockable_status");
inline constexpr Ref unstoppable = Variable("unstoppable");
inline constexpr Ref buffer_death = Variable("buffer_death");

// Tag team, assist and combination specials.
inline constexpr Ref AssistAttackIndex_1 = Variable("AssistAttackIndex_1");
inline constexpr Ref AssistAttackIndex_2 = Variable("AssistAttackIndex_2");
inline constexpr Ref AssistAttackType_1 = Variable("AssistAttackType_1");
inline constexpr Ref AssistAttackType_2 = Variable("AssistAttackType_2");
inline constexpr Ref assist_link_active = Variable("assist_link_active");
inline constexpr Ref assist_window = Variable("assist_window");
inline constexpr Ref Disable_Assist = Variable("Disable_Assist");
inline constexpr Ref Striker_Active = Variable("Striker_Active");
inline constexpr Ref IsCombinationSpecial = Variable("IsCombinationSpecial");
inline constexpr Ref combo_sequence = Variable("combo_sequence");
inline constexpr Ref combo_special_window = Variable("combo_special_window");
inline constexpr Ref synergy_surge = Variable("synergy_surge");
inline constexpr Ref special_tag_in_enabled = Variable("special_tag_in_enabled");
inline constexpr Ref skip_tagout_intro = Variable("skip_tagout_intro");
inline constexpr Ref tag_team_cd = Variable("tag_team_cd");
inline constexpr Ref tag_team_cd_enhanced = Variable("tag_team_cd_enhanced");
inline constexpr Ref tag_team_cd_matchstart = Variable("tag_team_cd_matchstart");
// The service has no notion of time: a value stays as it is until something sets, modifies or
// stacks it. Counting down is up to the code that writes it.
inline constexpr Ref remaining_tag_team_cd = Variable("remaining_tag_team_cd");
inline constexpr Ref last_tag_max_cd = Variable("last_tag_max_cd");
inline constexpr Ref GaugeActionEnabled = Variable("GaugeActionEnabled");
inline constexpr Ref RecentlyDidSpecialAttack = Variable("RecentlyDidSpecialAttack");

// Other.
inline constexpr Ref Attacker = Variable("Attacker");
inline constexpr Ref CurrentStateBuffered = Variable("CurrentStateBuffered");
inline constexpr Ref PreviousStateBuffered = Variable("PreviousStateBuffered");
inline constexpr Ref Debug_ExtraFreeze = Variable("Debug_ExtraFreeze");
inline constexpr Ref EntityDistance = Variable("EntityDistance");
// Kept on the world entity, where TimeSystem sets it to 1 at the start and reads it in each
// update. The reading is clamped to the range from 0 to 1, so 0.5 halves the time step while 2 has
// the same effect as 1.
inline constexpr Ref GameSpeedScale = Variable("GameSpeedScale");
inline constexpr Ref TeamID = Variable("TeamID");
inline constexpr Ref dash_armor = Variable("dash_armor");
inline constexpr Ref dash_cancellable = Variable("dash_cancellable");
inline constexpr Ref move_effect = Variable("move_effect");
inline constexpr Ref override_idle = Variable("override_idle");
inline constexpr Ref tags = Variable("tags");

}  // namespace simulation::VariableConstants

namespace simulation::DamageTypeVariableConstants {

using Ref = AssetRef<DamageTypeVariable>;

// This needs a namespace of its own because `Ref` names a reference to another asset class here,
// and one namespace can't give the same alias two types. The folder differs as well, so
// Stat("Stat_Damage") and Variable("Stat_Damage") are different assets.
constexpr Ref Stat(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/Strings/DamageTypeVariables/", name));
}

inline constexpr Ref Stat_Damage = Stat("Stat_Damage");
inline constexpr Ref Stat_Defense = Stat("Stat_Defense");
inline constexpr Ref Stat_Penetration = Stat("Stat_Penetration");

}  // namespace simulation::DamageTypeVariableConstants
