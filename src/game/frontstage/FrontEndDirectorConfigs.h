#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/assets/ReadAsset.h"
#include "engine/core/DataAsset.h"
#include "game/frontstage/FrontEndCameraController.h"

namespace game {

class FrontEndCharacterController;

/// What a hero does at an event of the menus. An event that nobody has thought of has a state and a
/// camera shot of its name.
struct FrontEndCharacterConfig {
    std::string EventId;
    std::string AnimState, CameraShotEventId;  ///< the event's, where the content says nothing
    std::vector<std::string> VfxTimelineEvents, Interactions;
    FIELDS(FrontEndCharacterConfig, EventId, AnimState, CameraShotEventId, VfxTimelineEvents,
           Interactions)
};

/// Which event each hero of a list plays at an event of the menus. Those who aren't named play that
/// itself.
struct FrontEndDirectorConfig {
    std::string EventId;
    std::vector<std::string> CharacterEventIds;
    FIELDS(FrontEndDirectorConfig, EventId, CharacterEventIds)

    const std::string& GetCharacterEventId(size_t index) const {
        return index < CharacterEventIds.size() ? CharacterEventIds[index] : EventId;
    }
};

/// The camera shots for a family of heroes, by events.
class FrontEndCharacterPreset final : public engine::DataAsset {
public:
    struct CameraShotData {
        std::string EventId, ShotId;
        FIELDS(CameraShotData, EventId, ShotId)
    };
    std::vector<CameraShotData> CameraShots;
    OBJECT_FIELDS(FrontEndCharacterPreset, DataAsset, CameraShots)

    /// Empty, after an error in the log, for an event that it doesn't have.
    std::string GetCameraShot(const std::string& eventId) const;
};

/// All that the menus' stage is made of and does. Events ("idle", "inspect", …) are named by the
/// screens. The static operations need the director: elsewhere than at home they do nothing.
class FrontEndDirectorConfigs final : public engine::DataAsset {
public:
    std::vector<FrontEndCharacterConfig> CustomCharacterConfigs;
    std::vector<FrontEndDirectorConfig> CustomDirectorConfigs;
    int MaxCachedCharacters = 0;  ///< below 1: the director's own number
    std::vector<engine::Ref<FrontEndCharacterPreset>> CharacterPresets;
    std::vector<engine::Ref<FrontEndCameraShotPreset>> CameraShotPresets;
    engine::Ref<engine::NodeAsset> CameraRig, HeroBackground;
    OBJECT_FIELDS(FrontEndDirectorConfigs, DataAsset, CustomCharacterConfigs, CustomDirectorConfigs,
                  MaxCachedCharacters, CharacterPresets, CameraShotPresets, CameraRig,
                  HeroBackground)

    static FrontEndCharacterConfig GetCharacterConfig(const std::string& eventId);
    static FrontEndDirectorConfig GetDirectorConfig(const std::string& eventId);

    /// A hero by the address of his template, and the picture that stands in for him on devices
    /// that show no heroes in the menus.
    struct Character {
        std::string Address, Fallback;
    };
    struct Options {
        /// With false where there is no director. Never called when a later request has taken the
        /// place of this one.
        std::function<void(bool)> Completion;
        /// Asked when a hero has been loaded: whether he is still wanted.
        std::function<bool()> ConfirmStageCharacter;
        std::function<void(int)> OnModelLoadRequestId;
        bool SkipToEnd = false;
    };
    /// Puts heroes on the stage, for an event. All go to its first place, and the last one stays.
    /// Without any the one who stands there is shown as the event says.
    static void ApplyDirectorConfig(const std::string& eventId,
                                    const std::vector<Character>& characters,
                                    const Options& options);
    /// Lets a hero on the stage play an event.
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
