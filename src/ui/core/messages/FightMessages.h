#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Fields.h"
#include "ui/foundation/screens/IUIMessage.h"

namespace platform {
struct Config;
}

namespace ui {

struct TrovBasicMessage : IUIMessage {
    enum class BasicType : int32_t {
        TagInCharacter,
        SkipIntro,
        RestartGame,  ///< leave the fight
        PauseGame,
        ResumeGame,
        ForfeitConfirmed,
        QuitGame,  ///< ask whether to forfeit
        Disconnect,
        ToggleRightTeamAI,  ///< for developers
        GoToMissionSelect,  ///< outside of fights
        KillMainFighter,    ///< for developers
    };
    explicit TrovBasicMessage(BasicType type) : Type(type) {}
    BasicType Type;
};

struct TrovIndexMessage : IUIMessage {
    enum class IndexType : int32_t { UseSpecial };
    TrovIndexMessage(IndexType type, int32_t index) : Type(type), Index(index) {}
    IndexType Type;
    int32_t Index;
};

/// A fight of the tutorial.
struct TrovStartStandaloneFightMessage : IUIMessage {
    TrovStartStandaloneFightMessage(std::string tutorialStageId,
                                    std::string standaloneFightEncounterId, uint32_t attempt)
        : TutorialStageID(std::move(tutorialStageId)),
          StandaloneFightEncounterID(std::move(standaloneFightEncounterId)),
          Attempt(attempt) {}
    std::string TutorialStageID;
    std::string StandaloneFightEncounterID;
    uint32_t Attempt;
};

/// A fight that a developer has put together.
struct TrovStartDebugFightMessage : IUIMessage {
    struct DebugFightCharacter {
        std::string TemplateID, Cosmetic;
        std::string SuperMove1;
        int32_t SuperMove1Level = 1;
        std::string SuperMove2;
        int32_t SuperMove2Level = 1;
        int32_t Level = 0, SigAbilityLevel = 0;
        std::vector<std::string> BuffTemplateIDs;
    };
    struct DebugFightTeam {
        std::string AIProfileID;
        std::shared_ptr<const DebugFightCharacter> Main, Bench;
    };
    struct DebugFightConfig {
        std::string EnvironmentID;
        DebugFightTeam LeftTeam, RightTeam;
        bool SkipIntros = false, HideHUD = false, IsTraining = false;
    };

    TrovStartDebugFightMessage(std::shared_ptr<const platform::Config> zekConfig,
                               std::string authenticator, DebugFightConfig fightConfig,
                               std::string replayFilePath = {})
        : ZekConfig(std::move(zekConfig)),
          Authenticator(std::move(authenticator)),
          FightConfig(std::move(fightConfig)),
          ReplayFilePath(std::move(replayFilePath)) {}
    std::shared_ptr<const platform::Config> ZekConfig;
    std::string Authenticator;
    DebugFightConfig FightConfig;
    std::string ReplayFilePath;
};

/// What tutorials may wait for, by these names.
enum class FteEventType : int32_t {
    CosmeticsTabSelected,
    MissionMapReady,
    ParallaxMapReady,
    BannerUpdated,
    ObjectiveListReady,
    GachaSummonStarting,
    VolumeExpanded,
    SpecialMoveSelected,
    SpecialMoveToggleSelected,
    LevelUpActive,
    SideDrawerReady,
    PageContentReady,
    HeroDetailsSpecialsReady,
    CharacterLevelUpStarted,
    CharacterLevelUpComplete,
    EquipSpecialMoveStarted,
    EquipSpecialMoveComplete,
    StartFightEncounterComplete,
    CompleteMissionComplete,
    OfferPurchaseComplete,
    MissionResolved
};
ENUM_NAMES(FteEventType, CosmeticsTabSelected, MissionMapReady, ParallaxMapReady, BannerUpdated,
           ObjectiveListReady, GachaSummonStarting, VolumeExpanded, SpecialMoveSelected,
           SpecialMoveToggleSelected, LevelUpActive, SideDrawerReady, PageContentReady,
           HeroDetailsSpecialsReady, CharacterLevelUpStarted, CharacterLevelUpComplete,
           EquipSpecialMoveStarted, EquipSpecialMoveComplete, StartFightEncounterComplete,
           CompleteMissionComplete, OfferPurchaseComplete, MissionResolved)

/// It has happened on a screen.
struct TrovFteEventMessage : IUIMessage {
    explicit TrovFteEventMessage(FteEventType type, std::string context = {})
        : Type(type), Context(std::move(context)) {}
    FteEventType Type;
    std::string Context;
};

}  // namespace ui
