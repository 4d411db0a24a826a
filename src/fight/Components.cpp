/*
 * Tells the engine which classes of this module content may name. Components and data assets go
 * into separate registries as template arguments, and the kinds of timeline clips are handed over
 * as one table. This has to run before content that uses these classes is read, for example before
 * `engine::ReadTemplate` builds an arena's moving parts from their descriptions.
 */
#include "fight/Components.h"

#include "engine/core/Template.h"
#include "fight/arenas/Arena.h"
#include "fight/arenas/LightningEmitter2D.h"
#include "fight/arenas/SceneBehaviours.h"
#include "fight/arenas/Stage.h"
#include "fight/audio/AudioController.h"
#include "fight/audio/AudioDataFlowMappings.h"
#include "fight/camera/CameraController.h"
#include "fight/camera/GameplayCameraExtension.h"
#include "fight/clips/TimelineClips.h"
#include "fight/effects/EffectWeight.h"
#include "fight/effects/InkEffect.h"
#include "fight/effects/ParticleSystemController.h"
#include "fight/effects/PropsController.h"
#include "fight/effects/SceneController.h"
#include "fight/effects/SplineConstraint.h"
#include "fight/effects/VFXBeamController.h"
#include "fight/figures/CharacterModelController.h"
#include "fight/figures/Figure.h"
#include "fight/figures/MaterialController.h"
#include "fight/input/GameInput.h"
#include "fight/session/FightingViewUpdater.h"
#include "fight/timelines/SwipeController.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/TriggerPropOnCollision.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualMap.h"
#include "fight/visuals/VisualTeam.h"
#include "fight/visuals/VisualTeamManager.h"
#include "fight/visuals/VisualWorld.h"

namespace fight {

void RegisterComponents() {
    // A class is named here as a template argument, so it has to be declared by one of the headers
    // above. A new component that content uses needs an entry in one of these lists and, if its
    // header is new, an include.
    engine::ComponentClasses::Add<Blink, LightningEmitter2D, PulseAndRotate, RandomDrift,
                                  SeamlessScroller, SimpleRotate, Stage, TriggerPropOnCollision>();
    engine::ComponentClasses::Add<Arena, AttachmentTransforms, CameraController,
                                  CharacterModelController, Figure, FightingViewUpdater,
                                  GameBehaviour, GameInput, MapData, SceneController,
                                  VisualEntityManager, VisualFighter, VisualMap, VisualTeam,
                                  VisualTeamManager, VisualWorld>();
    engine::ComponentClasses::Add<EffectWeight, InkEffect, MaterialController,
                                  ParticleSystemController, PropsController,
                                  PropsOverrideController, SplineConstraint, VFXChainBeamController,
                                  VFXSplineBeamController, VFXTwoPointBeamController>();
    engine::ComponentClasses::Add<TimelineController, TimelineControllerOverrideComponent,
                                  SwipeController, TimelineDirector, TimelinePlayer,
                                  VisualEntityBase>();
    engine::ComponentClasses::Add<AudioController, AudioDataFlowMappings>();
    engine::ComponentClasses::Add<CameraLensOverride, GameplayCameraExtension,
                                  GameplayCameraShakeExtension>();
    // Data assets have a registry of their own, which the component lists above don't fill.
    engine::DataAssetClasses::Add<FigureAsset, GameplayCameraSettings>();
    engine::DataAssetClasses::Add<EffectBook, StickyAttachmentSettings, VfxTimelineEvents>();
    // The clips aren't listed here like the classes above. Their kinds come from one function, so
    // a new kind belongs in `TimelineClipKinds`.
    TimelineClip::SetKinds(TimelineClipKinds());
}

}  // namespace fight
