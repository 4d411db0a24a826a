/*
 * Looks up what a hero and the camera do at an event of the menus and carries it out on the stage.
 * A list of heroes waits until the director has its configs; then each one is requested from the
 * director and, once staged, given his config and a camera shot. The settings are read through the
 * director, so nothing happens without it. On weak devices a picture takes the hero's place.
 */
#include "game/frontstage/FrontEndDirectorConfigs.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/frontstage/FrontEndCharacterController.h"
#include "game/frontstage/FrontEndDirector.h"
#include "game/frontstage/FrontEndStageManager.h"
#include "platform/core/Root.h"
#include "platform/services/DevicePerformanceManager.h"
#include "trov/assets/fe_characters/common/fe_characters_performance.pb.h"

namespace game {
namespace {

// A null result covers three cases that callers don't tell apart: no home state, configs still
// loading, and a failed load.
const FrontEndDirectorConfigs* Current() {
    const auto* const director = FrontEndDirector::Instance();
    return director ? director->Configs() : nullptr;
}

// Returns the first config for the event, or an empty one.
template <class Config>
Config Find(const std::vector<Config> FrontEndDirectorConfigs::*list, const std::string& eventId) {
    if (const auto* const configs = Current()) {
        const auto found = std::ranges::find(configs->*list, eventId, &Config::EventId);
        if (found != (configs->*list).end()) return *found;
    }
    // The empty config must keep the name: `GetCharacterEventId` falls back to it, so an event
    // without an entry still plays under its own name.
    Config config;
    config.EventId = eventId;
    return config;
}

// Returns true if the device is too weak to show 3D heroes in the menus.
bool ShowsNoHeroes() {
    const auto* const devices = FindManager<platform::DevicePerformanceManager>();
    const auto profile = devices ? devices->PerformanceProfile() : nullptr;
    using trov::assets::fe_characters::common::FECharactersPerformance;
    // A missing manager, profile or data set counts as a strong device: heroes are shown unless
    // the data rules them out.
    const auto data =
        profile ? profile->TryGetPerformanceData<FECharactersPerformance>() : std::nullopt;
    return data && data->no3_d_models_in_f_e();
}

}  // namespace

std::string FrontEndCharacterPreset::GetCameraShot(const std::string& eventId) const {
    const auto found = std::ranges::find(CameraShots, eventId, &CameraShotData::EventId);
    if (found != CameraShots.end()) return found->ShotId;
    engine::Log::Error("GetCameraShot: Event ID '" + eventId + "' not found in the table!");
    return {};
}

FrontEndCharacterConfig FrontEndDirectorConfigs::GetCharacterConfig(const std::string& eventId) {
    auto config = Find(&FrontEndDirectorConfigs::CustomCharacterConfigs, eventId);
    // An entry that sets only `Interactions` for "inspect" still gets "inspect" as its animation
    // state and shot event.
    if (config.AnimState.empty()) config.AnimState = eventId;
    if (config.CameraShotEventId.empty()) config.CameraShotEventId = eventId;
    return config;
}

FrontEndDirectorConfig FrontEndDirectorConfigs::GetDirectorConfig(const std::string& eventId) {
    return Find(&FrontEndDirectorConfigs::CustomDirectorConfigs, eventId);
}

void FrontEndDirectorConfigs::ApplyDirectorConfig(const std::string& eventId,
                                                  const std::vector<Character>& characters,
                                                  const Options& options) {
    const auto complete = [completion = options.Completion](bool applied) {
        if (completion) completion(applied);
    };
    auto* const director = FrontEndDirector::Instance();
    // The wish holds copies of the arguments and runs this function again from the top once the
    // configs are loaded. A later wish overwrites it, and then its `Completion` isn't called.
    if (director &&
        director->KeepUntilReady([=] { ApplyDirectorConfig(eventId, characters, options); })) {
        return;
    }
    if (!Current()) return complete(false);
    const auto finish = [=, skipToEnd = options.SkipToEnd] {
        if (skipToEnd) FrontEndDirector::SnapCameraToShot();
        complete(true);
    };
    if (characters.empty()) {
        engine::Log::Error("FrontEndDirectorConfig: 'characters' is null or empty (" + eventId +
                           ")");
        FrontEndDirector::SetCameraShotFromFirstCharacter(eventId);
        return finish();
    }
    const FrontEndDirectorConfig config = GetDirectorConfig(eventId);
    // Shared by the callbacks of all heroes and set to the full count before the loop, because
    // `Apply` may answer before it returns. With two heroes it goes from 2 to 1 to 0, and the last
    // answer finishes. A null hero counts too, but a canceled request doesn't answer, so `finish`
    // then doesn't run.
    const auto missing = std::make_shared<size_t>(characters.size());
    for (size_t i = 0; i < characters.size(); ++i) {
        const auto onStaged = [=](FrontEndCharacterController* hero) {
            if (hero) FrontEndDirector::SetCameraShotFromFirstCharacter(eventId);
            if (--*missing == 0) finish();
        };
        // If the event's entry is ["wave"], hero 0 gets the config of "wave" and hero 1 that of
        // the event itself.
        Apply(GetCharacterConfig(config.GetCharacterEventId(i)), characters[i], options, onStaged);
    }
}

void FrontEndDirectorConfigs::ApplyCharacterConfig(const std::string& eventId,
                                                   FrontEndCharacterController& hero, bool restart,
                                                   bool skipToEnd) {
    if (!Current()) return;
    Apply(GetCharacterConfig(eventId), hero, restart, skipToEnd);
    // Must come after `Apply`, since without an argument the shot depends on the event that the
    // hero is playing. Snapping comes last, as it needs the new shot.
    FrontEndDirector::SetCameraShotFromFirstCharacter();
    if (skipToEnd) FrontEndDirector::SnapCameraToShot();
}

void FrontEndDirectorConfigs::Apply(const FrontEndCharacterConfig& config,
                                    const Character& character, const Options& options,
                                    FrontEndDirector::CharacterCallback onCharacterStaged) {
    // Keep the hero if it is already the requested one.
    const auto* const present = FrontEndDirector::TryGetFirstCharacter();
    const bool showsNobody = ShowsNoHeroes();
    if (showsNobody || !present || present->Name() != character.Address) {
        FrontEndDirector::UnstageCharacterAtLocator(0);
    }
    FrontEndDirector::SetFallbackCharacter(showsNobody ? character.Fallback : std::string());
    // Answers at once with null, so the caller's countdown still reaches 0 although nothing is
    // loaded.
    if (showsNobody) return onCharacterStaged(nullptr);
    // Needed even if the hero already stands there, because the callback is what applies the new
    // config to him.
    FrontEndDirector::LoadAndStageCharacter(
        {.Address = character.Address,
         .LocatorIndex = 0,
         .OnCharacterInitialized =
             [=, skipToEnd = options.SkipToEnd](FrontEndCharacterController* hero) {
                 if (hero) Apply(config, *hero, false, skipToEnd);
                 onCharacterStaged(hero);
             },
         .ConfirmLoadStagedCharacter = options.ConfirmStageCharacter,
         .OnModelLoadRequestId = options.OnModelLoadRequestId});
}

void FrontEndDirectorConfigs::Apply(const FrontEndCharacterConfig& config,
                                    FrontEndCharacterController& hero, bool restart,
                                    bool skipToEnd) {
    auto* const stages = FrontEndStageManager::Instance();
    if (auto* const locator = stages ? stages->TryGetLocatorForCharacter(hero) : nullptr) {
        locator->SetInteractions(config.Interactions);
    }
    hero.ApplyConfig(config, restart, skipToEnd);
}

}  // namespace game
