/*
 * Describes a fight that can be set up without the menus, either from simulation assets or from
 * server templates. Both variants are built alike: a config has two teams, and a team has an AI
 * profile, a main fighter and a bench fighter. Validity is passed upwards from the main fighters,
 * and `GameplayConfig` asks only the variant chosen by its type.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/FP.h"
#include "base/Fields.h"

namespace game {

// Valid as soon as it has an id. The teams don't check this, so a team without a profile still
// counts as valid.
struct AIProfileConfig {
    std::string ID;
    std::string Name = "None";
    base::FP Difficulty;
    FIELDS(AIProfileConfig, ID, Name, Difficulty)
    bool IsValid() const { return !ID.empty(); }
};

/// A fighter made of simulation assets, each given by its GUID and its path.
struct OfflineCharacterConfig {
    // The GUID alone decides whether there is a fighter; a path without it isn't enough.
    std::string CharacterGuid, CharacterAsset;
    std::string Special1Guid, Special1Asset;
    std::string Special2Guid, Special2Asset;
    FIELDS(OfflineCharacterConfig, CharacterGuid, CharacterAsset, Special1Guid, Special1Asset,
           Special2Guid, Special2Asset)
    bool IsValid() const { return !CharacterGuid.empty(); }
};

struct OfflineTeamConfig {
    AIProfileConfig AIProfile;
    // The bench may stay empty, since only the main fighter is needed for a valid team.
    OfflineCharacterConfig MainCharacter, BenchCharacter;
    FIELDS(OfflineTeamConfig, AIProfile, MainCharacter, BenchCharacter)
    bool IsValid() const { return MainCharacter.IsValid(); }
};

struct OfflineConfig {
    OfflineTeamConfig LeftTeam, RightTeam;
    // Not part of the validity check, so an empty arena passes.
    std::string Arena;
    FIELDS(OfflineConfig, LeftTeam, RightTeam, Arena)
    bool IsValid() const { return LeftTeam.IsValid() && RightTeam.IsValid(); }
};

/// A fighter made of templates from the server's config data.
struct OnlineCharacterConfig {
    // Both an empty id and the text "None" mean that there is no fighter.
    std::string TemplateID;
    std::string Cosmetic;
    std::string SpecialMove1;
    // Levels start at 1, so a config that gives only the template is already valid.
    int32_t SpecialMove1Level = 1;
    std::string SpecialMove2;
    int32_t SpecialMove2Level = 1;
    int32_t Level = 1;
    int32_t SigAbilityLevel = 1;
    std::vector<std::string> BuffTemplateIDs;
    FIELDS(OnlineCharacterConfig, TemplateID, Cosmetic, SpecialMove1, SpecialMove1Level,
           SpecialMove2, SpecialMove2Level, Level, SigAbilityLevel, BuffTemplateIDs)
    bool IsValid() const { return !TemplateID.empty() && TemplateID != "None"; }
};

struct OnlineTeamConfig {
    AIProfileConfig AIProfile;
    OnlineCharacterConfig MainCharacter, BenchCharacter;
    FIELDS(OnlineTeamConfig, AIProfile, MainCharacter, BenchCharacter)
    bool IsValid() const { return MainCharacter.IsValid(); }
};

struct OnlineConfig {
    OnlineTeamConfig LeftTeam, RightTeam;
    std::string Environment;
    FIELDS(OnlineConfig, LeftTeam, RightTeam, Environment)
    bool IsValid() const {
        // Same condition as the teams' own `IsValid`. A rule added there has to be added here too.
        return LeftTeam.MainCharacter.IsValid() && RightTeam.MainCharacter.IsValid();
    }
};

/// A fight for developers, with which the game can start.
struct GameplayConfig {
    enum class ConfigType { Offline, Online };

    bool SkipIntros = false;
    bool HideHud = false;
    int32_t TimeLimit = 0;  ///< seconds
    OfflineConfig Offline;
    OnlineConfig Online;
    // Selects the variant that counts; the other may be incomplete. A default config is invalid,
    // because its offline fighters have no GUID.
    ConfigType Type = ConfigType::Offline;
    FIELDS(GameplayConfig, SkipIntros, HideHud, TimeLimit, Offline, Online, Type)

    bool IsValid() const {
        return Type == ConfigType::Online ? Online.IsValid() : Offline.IsValid();
    }
};
// A new type needs its name here and its own case in `IsValid`, which treats everything but
// `Online` as offline.
ENUM_NAMES(GameplayConfig::ConfigType, Offline, Online)

}  // namespace game
