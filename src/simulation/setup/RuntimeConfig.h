#pragma once

#include "simulation/core/Rules.h"
#include "simulation/model/Enums.h"
#include "simulation/variables/InitialVariables.h"
#include "simulation/variables/Tags.h"

/// The data with which a simulation is started: the settings of the fight or scene, and the data
/// that each player brings.
namespace simulation {

struct InitialFPVariable {
    AssetRef<VariableDef> Variable;
    FP Value;
    FIELDS(InitialFPVariable, Variable, Value)
};

struct RuntimeConfig : RuntimeConfigBase {
    bool SkipIntros = false;
    FP TimeLimitSeconds;
    std::string RunnerId;
    std::vector<InitialFPVariable> WorldVariables;
    TrovGameMode GameMode{};
    bool IsTraining = false;
    OBJECT_FIELDS(RuntimeConfig, RuntimeConfigBase, SkipIntros, TimeLimitSeconds, RunnerId,
                  WorldVariables, GameMode, IsTraining)

    /// Describes the settings that distinguish this run from others, for logs.
    std::string Dump() const;
};

/// A script that the backend attaches, with the initial values of its variables.
struct ServerScript {
    AssetRef<TrovGraph> Script;
    std::vector<InitialVariableAssignment> Variables;
    FIELDS(ServerScript, Script, Variables)
};

struct SpecialSetupData {
    AssetRef<SpecialAttack> SpecialAttackId;
    std::vector<ServerScript> Scripts;
    FIELDS(SpecialSetupData, SpecialAttackId, Scripts)
};

struct HealthModifiers {
    FP StartingHealthPercent;
    FP MaxHPMultiplier;
    FIELDS(HealthModifiers, StartingHealthPercent, MaxHPMultiplier)
};

struct AISettings {
    bool HasAI = false;
    FP Difficulty;
    FIELDS(AISettings, HasAI, Difficulty)
};

struct CharacterSetupData {
    AssetRef<EntityPrototype> CharacterPrototype;
    std::string Identifier;
    std::string Template;
    SpecialSetupData Special1;
    SpecialSetupData Special2;
    simulation::HealthModifiers HealthModifiers;
    simulation::AISettings AISettings;
    std::vector<InitialFPVariable> InitialVariables;
    std::vector<ServerScript> Scripts;
    SerializedTagArray ServerCharacterTags;
    FIELDS(CharacterSetupData, CharacterPrototype, Identifier, Template, Special1, Special2,
           HealthModifiers, AISettings, InitialVariables, Scripts, ServerCharacterTags)
};

struct RuntimePlayer : RuntimePlayerBase {
    std::string NickName;
    CharacterSetupData MainCharacter;
    CharacterSetupData BenchCharacter;
    std::vector<InitialFPVariable> TeamVariables;
    OBJECT_FIELDS(RuntimePlayer, RuntimePlayerBase, NickName, MainCharacter, BenchCharacter,
                  TeamVariables)
};

}  // namespace simulation
