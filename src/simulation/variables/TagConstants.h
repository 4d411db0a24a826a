/*
 * Gives code a compile-time reference to each tag it needs, so that no lookup by name is necessary
 * while a simulation runs. Named derives the reference from a fixed folder and the tag's name, and
 * the constants below are the results. They carry identity only: the parent and the other
 * properties of a tag are in its asset and have to be read through the frame.
 */
#pragma once

#include "simulation/core/Assets.h"
#include "simulation/model/AssetClasses.h"

/// The tags that code and scripts use. Each constant refers to the asset of the same name.
namespace simulation::TagConstants {

using Ref = AssetRef<Tag>;

// Works on the text of the path alone, without an asset database. A misspelled name therefore
// still compiles and gives a reference, but one that belongs to a different path. The string
// decides which asset is meant, not the identifier of the constant, so the two must be changed
// together, and together with the content.
constexpr Ref Named(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/Strings/Tags/", name));
}

// Attack kinds.
inline constexpr Ref Tag_AttackType_Light = Named("Tag_AttackType_Light");
// Refers to "Lattix/DB/Strings/Tags/Tag_AttackType_Medium"; the other constants follow the same
// pattern.
inline constexpr Ref Tag_AttackType_Medium = Named("Tag_AttackType_Medium");
inline constexpr Ref Tag_AttackType_Heavy = Named("Tag_AttackType_Heavy");
inline constexpr Ref Tag_AttackType_Air = Named("Tag_AttackType_Air");
// The number is part of the name. Code that handles special attacks in general has to check the
// three tags separately or rely on a parent that the content defines.
inline constexpr Ref Tag_AttackType_Special_1 = Named("Tag_AttackType_Special_1");
inline constexpr Ref Tag_AttackType_Special_2 = Named("Tag_AttackType_Special_2");
inline constexpr Ref Tag_AttackType_Special_3 = Named("Tag_AttackType_Special_3");
inline constexpr Ref Tag_AttackType_TagIn = Named("Tag_AttackType_TagIn");

// Hit outcomes.
inline constexpr Ref Tag_Hit_IsHit = Named("Tag_Hit_IsHit");
inline constexpr Ref Tag_Hit_IsMiss = Named("Tag_Hit_IsMiss");
inline constexpr Ref Tag_Hit_IsBlock = Named("Tag_Hit_IsBlock");
inline constexpr Ref Tag_Hit_IsCrit = Named("Tag_Hit_IsCrit");
inline constexpr Ref Tag_Hit_IsCounter = Named("Tag_Hit_IsCounter");
inline constexpr Ref Tag_Hit_IsPunish = Named("Tag_Hit_IsPunish");
inline constexpr Ref Tag_Hit_IsTrade = Named("Tag_Hit_IsTrade");
inline constexpr Ref Tag_Hit_IsTeched = Named("Tag_Hit_IsTeched");
inline constexpr Ref Tag_Hit_IsKnockdown = Named("Tag_Hit_IsKnockdown");
inline constexpr Ref Tag_Hit_IsGrab = Named("Tag_Hit_IsGrab");
inline constexpr Ref Tag_Hit_ContinueGrab = Named("Tag_Hit_ContinueGrab");
inline constexpr Ref Tag_Hit_IsAerialLauncher = Named("Tag_Hit_IsAerialLauncher");
// The names from here to the end of the group lack the prefix Tag_Hit_. That makes no difference,
// since prefixes are just text in the path.
inline constexpr Ref Tag_DoubleHit = Named("Tag_DoubleHit");
inline constexpr Ref Tag_Allow_Crit = Named("Tag_Allow_Crit");
inline constexpr Ref Tag_Unstoppable_vsbasic = Named("Tag_Unstoppable_vsbasic");

// Damage types.
inline constexpr Ref Tag_DamageType_Assist = Named("Tag_DamageType_Assist");
// The prefix doesn't make a tag a damage type; that is the field IsDamageType of the asset.
// Likewise, DamageTypeVariable counts a tag for a broader type only if the Parent fields in the
// content lead there.
inline constexpr Ref Tag_DamageType_Beam = Named("Tag_DamageType_Beam");
inline constexpr Ref Tag_DamageType_Bleed = Named("Tag_DamageType_Bleed");
inline constexpr Ref Tag_DamageType_Blunt = Named("Tag_DamageType_Blunt");
inline constexpr Ref Tag_DamageType_Breath = Named("Tag_DamageType_Breath");
inline constexpr Ref Tag_DamageType_Cold = Named("Tag_DamageType_Cold");
inline constexpr Ref Tag_DamageType_Elemental = Named("Tag_DamageType_Elemental");
inline constexpr Ref Tag_DamageType_Explosive = Named("Tag_DamageType_Explosive");
inline constexpr Ref Tag_DamageType_Fire = Named("Tag_DamageType_Fire");
inline constexpr Ref Tag_DamageType_HeavyProjectile = Named("Tag_DamageType_HeavyProjectile");
inline constexpr Ref Tag_DamageType_Lasso = Named("Tag_DamageType_Lasso");
inline constexpr Ref Tag_DamageType_LightProjectile = Named("Tag_DamageType_LightProjectile");
inline constexpr Ref Tag_DamageType_Magic = Named("Tag_DamageType_Magic");
inline constexpr Ref Tag_DamageType_Melee = Named("Tag_DamageType_Melee");
inline constexpr Ref Tag_DamageType_Physical = Named("Tag_DamageType_Physical");
inline constexpr Ref Tag_DamageType_Piercing = Named("Tag_DamageType_Piercing");
inline constexpr Ref Tag_DamageType_Poison = Named("Tag_DamageType_Poison");
inline constexpr Ref Tag_DamageType_Projectile = Named("Tag_DamageType_Projectile");
inline constexpr Ref Tag_DamageType_Ranged = Named("Tag_DamageType_Ranged");
inline constexpr Ref Tag_DamageType_Shock = Named("Tag_DamageType_Shock");
inline constexpr Ref Tag_DamageType_Slashing = Named("Tag_DamageType_Slashing");
inline constexpr Ref Tag_DamageType_Sonic = Named("Tag_DamageType_Sonic");
inline constexpr Ref Tag_DamageType_StatusEffect = Named("Tag_DamageType_StatusEffect");
inline constexpr Ref Tag_DamageType_Thermal = Named("Tag_DamageType_Thermal");
inline constexpr Ref Tag_DamageType_Vulnerable = Named("Tag_DamageType_Vulnerable");
inline constexpr Ref Tag_DamageType_Weapon = Named("Tag_DamageType_Weapon");

// Buffs and debuffs.
inline constexpr Ref Tag_Buff = Named("Tag_Buff");
// A longer name doesn't imply a parent. TagUtils::Contains doesn't find Tag_Buff in an array that
// holds only Tag_Buff_Armor; ContainsDescendant does if the asset's parents lead to it.
inline constexpr Ref Tag_Buff_Adaptation = Named("Tag_Buff_Adaptation");
inline constexpr Ref Tag_Buff_Armor = Named("Tag_Buff_Armor");
inline constexpr Ref Tag_Buff_Armor_Bone = Named("Tag_Buff_Armor_Bone");
inline constexpr Ref Tag_Debuff = Named("Tag_Debuff");

// Status-effect families.
inline constexpr Ref Tag_StatusEff_Assassin_Bleed = Named("Tag_StatusEff_Assassin_Bleed");
inline constexpr Ref Tag_StatusEff_Assassin_DamageSurge =
    Named("Tag_StatusEff_Assassin_DamageSurge");
inline constexpr Ref Tag_StatusEff_Assassin_DefenseSurge =
    Named("Tag_StatusEff_Assassin_DefenseSurge");
inline constexpr Ref Tag_StatusEff_Assassin_Haste = Named("Tag_StatusEff_Assassin_Haste");
inline constexpr Ref Tag_StatusEff_Covenant = Named("Tag_StatusEff_Covenant");
inline constexpr Ref Tag_StatusEff_Test = Named("Tag_StatusEff_Test");

// Hero classes.
inline constexpr Ref Tag_Class_Agility = Named("Tag_Class_Agility");
inline constexpr Ref Tag_Class_Might = Named("Tag_Class_Might");
// The doubled "i" is part of the path from which the reference is derived, so another spelling in
// the string would refer to another asset.
inline constexpr Ref Tag_Class_Resiliience = Named("Tag_Class_Resiliience");
inline constexpr Ref Tag_Class_Tactics = Named("Tag_Class_Tactics");

// Arena environment.
inline constexpr Ref Tag_Environment_Daytime = Named("Tag_Environment_Daytime");
// Independent of Tag_Environment_Daytime: nothing here prevents an array from containing both.
inline constexpr Ref Tag_Environment_Nighttime = Named("Tag_Environment_Nighttime");
inline constexpr Ref Tag_Environment_Indoors = Named("Tag_Environment_Indoors");
inline constexpr Ref Tag_Environment_Outdoors = Named("Tag_Environment_Outdoors");

// Hero traits.
inline constexpr Ref Airborne = Named("Airborne");
// Traits have no prefix but are in the same folder, as in "Lattix/DB/Strings/Tags/AntiHero".
// Because words such as Human or Tech are so common, qualify them with TagConstants rather than
// importing the whole namespace.
inline constexpr Ref AntiHero = Named("AntiHero");
inline constexpr Ref Billionaire = Named("Billionaire");
inline constexpr Ref Demigod = Named("Demigod");
inline constexpr Ref Demon = Named("Demon");
inline constexpr Ref Hero = Named("Hero");
inline constexpr Ref Human = Named("Human");
inline constexpr Ref Magical = Named("Magical");
inline constexpr Ref Mechanical = Named("Mechanical");
inline constexpr Ref Nimble = Named("Nimble");
inline constexpr Ref Organic = Named("Organic");
inline constexpr Ref Perceptive = Named("Perceptive");
inline constexpr Ref Robot = Named("Robot");
inline constexpr Ref SpaceFaring = Named("SpaceFaring");
inline constexpr Ref Stealthy = Named("Stealthy");
inline constexpr Ref SuperStrength = Named("SuperStrength");
inline constexpr Ref Tech = Named("Tech");
inline constexpr Ref Villain = Named("Villain");

}  // namespace simulation::TagConstants
