#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Fields.h"
#include "heroes/roster/ICharacter.h"
#include "ui/foundation/screens/IUIMessage.h"

namespace platform {
struct Config;
}
namespace simulation {
class Session;
}

namespace ui {

struct TrovBasicMessage : IUIMessage {
    enum class BasicType : int32_t {
        TagInCharacter,
        SkipIntro,
        RestartGame,  ///< leaves the fight
        PauseGame,
        ResumeGame,
        ForfeitConfirmed,
        QuitGame,  ///< asks whether to forfeit
        Disconnect,
        ToggleRightTeamAI,  ///< for debugging
        GoToMissionSelect,  ///< only outside of fights
        KillMainFighter,    ///< for debugging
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

/// Moves to an encounter on a mission's map and starts its fight. The first hero begins. After the
/// fight, the screen snapshot with the id `ScreenOnReturn` is restored; without one, the player
/// returns to the home screen.
struct TrovStartFightEncounter : IUIMessage {
    TrovStartFightEncounter(std::string missionId, std::string encounterId,
                            std::vector<heroes::ICharacterPtr> characters,
                            std::string screenOnReturn = {})
        : MissionID(std::move(missionId)),
          EncounterID(std::move(encounterId)),
          Characters(std::move(characters)),
          ScreenOnReturn(std::move(screenOnReturn)) {}
    std::string MissionID;
    std::string EncounterID;
    std::vector<heroes::ICharacterPtr> Characters;
    std::string ScreenOnReturn;
};

/// Starts a fight of the tutorial.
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

/// Starts a fight configured by a developer.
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

/// Sent when a fight has been decided. Teams are identified by their entities.
struct TrovFightOverMessage : IUIMessage {
    TrovFightOverMessage(std::shared_ptr<simulation::Session> game, uint32_t leftTeam,
                         uint32_t winningTeam)
        : Game(std::move(game)), LeftTeam(leftTeam), WinningTeam(winningTeam) {}
    std::shared_ptr<simulation::Session> Game;
    uint32_t LeftTeam;
    uint32_t WinningTeam;
};

/// Uploads the data that the server needs about the finished fight.
struct TrovFinalizeFightMessage : IUIMessage {};

/// Sent when the player forfeits the fight. `Callback` leaves the fight.
struct TrovFightForfeitedMessage : IUIMessage {
    TrovFightForfeitedMessage(std::shared_ptr<simulation::Session> game, uint32_t leftTeam,
                              std::function<void()> callback = {})
        : Game(std::move(game)), LeftTeam(leftTeam), Callback(std::move(callback)) {}
    std::shared_ptr<simulation::Session> Game;
    uint32_t LeftTeam;
    std::function<void()> Callback;
};

/// The events that tutorials can wait for, by these names.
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

/// Notifies tutorials of an event on a screen.
struct TrovFteEventMessage : IUIMessage {
    explicit TrovFteEventMessage(FteEventType type, std::string context = {})
        : Type(type), Context(std::move(context)) {}
    FteEventType Type;
    std::string Context;
};

}  // namespace ui
