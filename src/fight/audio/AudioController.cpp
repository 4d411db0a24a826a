/*
 * Translates events of the fight into audio parameters and sounds. Hit counts and combo ratings
 * come from the team's observables and are set without a node, whereas the stereo side and the run
 * of equal attacks are set on the fighter's node. The bank loaded in OnCreate is unloaded in
 * OnDestroy, after the subscriptions have ended.
 */
#include "fight/audio/AudioController.h"

#include "engine/audio/AudioManager.h"
#include "engine/core/Node.h"

namespace fight {

using engine::AudioEngine::SetParameterByName;

AudioController::ComboGlobalHitType AudioController::TypeOf(const ComboProgressionData& combo) {
    using enum ComboGlobalHitType;
    // Both the total and the kinds must match: three light and two medium attacks are Great, but a
    // total of three is Regular whatever it consists of.
    switch (combo.MovesTotal()) {
        case 5:
            return combo.MediumAttacks == 2 ? Great : combo.MediumAttacks == 1 ? Good : Regular;
        case 4:
            return combo.LightAttacks == 4 ? Decent : Regular;
        case 2:
            return combo.MediumAttacks == 2 ? Weak : Regular;
        default:
            return Regular;
    }
}

void AudioController::OnCreate() {
    auto* const audio = engine::AudioManager::Instance();
    if (audio && !CharacterAudioBank.empty()) audio->LoadAudioBank(CharacterAudioBank);
}

void AudioController::OnDestroy() {
    ClearSubscriptions();
    auto* const audio = engine::AudioManager::Instance();
    if (audio && !CharacterAudioBank.empty()) audio->UnloadAudioBank(CharacterAudioBank);
}

void AudioController::OnAddedToTeamSide(const IVisualTeamUI& team, PlayerSide side,
                                        std::function<bool()> isOnField) {
    SetParameterByName("StereoFlip", side == PlayerSide::Right ? 1 : 0, false, &SceneNode());
    // Joining a team again must not leave the old handlers active, or sounds would play twice.
    ClearSubscriptions();
    _subscriptions.Add(team.HitCountObservable().Subscribe([](std::optional<int> hits) {
        constexpr int Steps = 12;
        // The count wraps, so 11 is followed by 0 and 13 gives 1. Without a count, the parameter
        // keeps its last value.
        if (hits) SetParameterByName("GlobalComboHitsNumber", static_cast<float>(*hits % Steps));
    }));
    _subscriptions.Add(
        team.ComboProgressionObservable().Subscribe([](const ComboProgressionData& combo) {
            SetParameterByName("ComboGlobalHitType", static_cast<float>(TypeOf(combo)));
        }));
    _subscriptions.Add(team.AffirmationTextObservable().Subscribe(
        [this, isOnField = std::move(isOnField)](const UIGameplayAffirmationData& affirmation) {
            // The field is checked when the text arrives, not when subscribing, since the fighter
            // may have been swapped by then.
            if (affirmation.AudioEventPath.empty() || !isOnField()) return;
            engine::AudioEngine::PlayAudioEvent(affirmation.AudioEventPath, &SceneNode());
        }));
}

void AudioController::NotifyHitMarker(simulation::AttackType type, engine::Node* source) {
    // Counts repetitions, not hits: light, light, medium gives 0, 1, 0.
    _comboAmount = type == _lastAttackType ? _comboAmount + 1 : 0;
    _lastAttackType = type;
    const auto combo = static_cast<float>(_comboAmount);
    SetParameterByName("Combo", combo, false, &SceneNode());
    if (source && source != &SceneNode()) SetParameterByName("Combo", combo, false, source);
}

}  // namespace fight
