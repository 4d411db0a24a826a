/*
 * Sorts the menu stages' classes into two registries: components, which are attached to nodes, go
 * to `ComponentClasses`, and the assets that hold their settings, such as camera shots and
 * animation states, go to `DataAssetClasses`.
 */
#include "game/frontstage/Components.h"

#include "engine/core/Template.h"
#include "game/frontstage/AddressableVideoPlayer.h"
#include "game/frontstage/FrontEndCharacterController.h"
#include "game/frontstage/FrontEndDirectorConfigs.h"
#include "game/frontstage/FrontEndStage.h"

namespace game {

void RegisterFrontStageComponents() {
    engine::ComponentClasses::Add<AddressableVideoPlayer, FrontEndCameraController,
                                  FrontEndCharacterController, FrontEndStage>();
    engine::DataAssetClasses::Add<FrontEndAnimations, FrontEndCameraShotPreset,
                                  FrontEndCharacterPreset, FrontEndDirectorConfigs>();
}

}  // namespace game
