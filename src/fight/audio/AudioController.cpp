#include "fight/audio/AudioController.h"

#include "engine/audio/AudioManager.h"
#include "engine/core/Node.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualTeam.h"

namespace fight {

using engine::AudioEngine::SetParameterByName;

AudioController::ComboGlobalHitType AudioController::TypeOf(const ComboProgressionData& combo) {
    using enum ComboGlobalHitType;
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

void AudioController::OnAddedToTeamSide(const VisualTeam& team) {
    const bool isRight = team.Side() == PlayerSide::Right;
    SetParameterByName("StereoFlip", isRight ? 1 : 0, false, &SceneNode());
    ClearSubscriptions();
    _subscriptions.Add(team.HitCountObservable().Subscribe([](std::optional<int> hits) {
        constexpr int Steps = 12;
        if (hits) SetParameterByName("GlobalComboHitsNumber", static_cast<float>(*hits % Steps));
    }));
    _subscriptions.Add(
        team.ComboProgressionObservable().Subscribe([](const ComboProgressionData& combo) {
            SetParameterByName("ComboGlobalHitType", static_cast<float>(TypeOf(combo)));
        }));
    _subscriptions.Add(team.AffirmationTextObservable().Subscribe(
        [this, &team](const UIGameplayAffirmationData& affirmation) {
            const VisualFighter* const main = team.GetMainEntity();
            if (affirmation.AudioEventPath.empty() || !main || &main->SceneNode() != &SceneNode()) {
                return;
            }
            engine::AudioEngine::PlayAudioEvent(affirmation.AudioEventPath, &SceneNode());
        }));
}

void AudioController::NotifyHitMarker(simulation::AttackType type, engine::Node* source) {
    _comboAmount = type == _lastAttackType ? _comboAmount + 1 : 0;
    _lastAttackType = type;
    const auto combo = static_cast<float>(_comboAmount);
    SetParameterByName("Combo", combo, false, &SceneNode());
    if (source && source != &SceneNode()) SetParameterByName("Combo", combo, false, source);
}

}  // namespace fight
