#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/assets/ReadAsset.h"
#include "engine/core/DataAsset.h"
#include "game/frontstage/FrontEndCameraController.h"

namespace game {

class FrontEndCharacterController;

/// Defines what a hero does at an event of the menus. For events without a config, the animation
/// state and the camera shot have the same name as the event.
struct FrontEndCharacterConfig {
    std::string EventId;
    std::string AnimState, CameraShotEventId;  ///< default to the event's name
    std::vector<std::string> VfxTimelineEvents, Interactions;
    FIELDS(FrontEndCharacterConfig, EventId, AnimState, CameraShotEventId, VfxTimelineEvents,
           Interactions)
};

/// Defines which event each hero of a list plays at an event of the menus. Heroes without an entry
/// play the event itself.
struct FrontEndDirectorConfig {
    std::string EventId;
    std::vector<std::string> CharacterEventIds;
    FIELDS(FrontEndDirectorConfig, EventId, CharacterEventIds)

    const std::string& GetCharacterEventId(size_t index) const {
        return index < CharacterEventIds.size() ? CharacterEventIds[index] : EventId;
    }
};

/// The camera shots of a group of heroes, by event.
class FrontEndCharacterPreset final : public engine::DataAsset {
public:
    struct CameraShotData {
        std::string EventId, ShotId;
        FIELDS(CameraShotData, EventId, ShotId)
    };
    std::vector<CameraShotData> CameraShots;
    OBJECT_FIELDS(FrontEndCharacterPreset, DataAsset, CameraShots)

    /// Logs an error and returns an empty string if the event has no shot.
    std::string GetCameraShot(const std::string& eventId) const;
};

/// All settings of the stage behind the menus. Its events, such as "idle" or "inspect", are defined
/// by the screens. The static functions require the `FrontEndDirector`, so outside the home state
/// they do nothing.
class FrontEndDirectorConfigs final : public engine::DataAsset {
public:
    std::vector<FrontEndCharacterConfig> CustomCharacterConfigs;
    std::vector<FrontEndDirectorConfig> CustomDirectorConfigs;
    int MaxCachedCharacters = 0;  ///< if below 1, the director's default is used
    std::vector<engine::Ref<FrontEndCharacterPreset>> CharacterPresets;
    std::vector<engine::Ref<FrontEndCameraShotPreset>> CameraShotPresets;
    engine::Ref<engine::NodeAsset> CameraRig, HeroBackground;
    OBJECT_FIELDS(FrontEndDirectorConfigs, DataAsset, CustomCharacterConfigs, CustomDirectorConfigs,
                  MaxCachedCharacters, CharacterPresets, CameraShotPresets, CameraRig,
                  HeroBackground)

    static FrontEndCharacterConfig GetCharacterConfig(const std::string& eventId);
    static FrontEndDirectorConfig GetDirectorConfig(const std::string& eventId);

    /// The address of a hero's template, and the picture shown instead on devices without 3D heroes
    /// in the menus.
    struct Character {
        std::string Address, Fallback;
    };
    struct Options {
        /// Called with true when the event has been applied, or with false if there is no director.
        /// Not called if a later request replaces this one.
        std::function<void(bool)> Completion;
        /// Called before and after loading a hero. If it returns false, the hero isn't shown.
        std::function<bool()> ConfirmStageCharacter;
        std::function<void(int)> OnModelLoadRequestId;
        bool SkipToEnd = false;
    };
    /// Shows heroes on the stage as defined for the event. They are all placed at the first
    /// locator, so only the last one remains. If the list is empty, only the camera shot changes.
    static void ApplyDirectorConfig(const std::string& eventId,
                                    const std::vector<Character>& characters,
                                    const Options& options);
    /// Plays an event with a hero who is on the stage.
    static void ApplyCharacterConfig(const std::string& eventId, FrontEndCharacterController& hero,
                                     bool restart, bool skipToEnd);

private:
    using StagedCallback = std::function<void(FrontEndCharacterController*)>;
    static void Apply(const FrontEndCharacterConfig& config, const Character& character,
                      const Options& options, StagedCallback onCharacterStaged);
    static void Apply(const FrontEndCharacterConfig& config, FrontEndCharacterController& hero,
                      bool restart, bool skipToEnd);
};

}  // namespace game
