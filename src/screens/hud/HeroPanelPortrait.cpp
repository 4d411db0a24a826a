/*
 * Combines three inputs, health, a knocked-out flag and a cooldown, into one portrait. Health sets
 * the flag, and the flag and the cooldown together decide the saturation and tint that ShowColors
 * writes to the image's material. The image key and these states are kept in fields, so Bind can
 * apply what was set before the image was known. Callers may repeat values in every frame:
 * unchanged ones cause no new animation, text or sound.
 */
#include "screens/hud/HeroPanelPortrait.h"

#include <cmath>

#include "base/CompositeFormat.h"
#include "screens/hud/HudLook.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

using engine::Ease;

void HeroPanelPortrait::Bind() {
    _image = Q<AsyncImage>("hero-panel-portrait__hero-image");
    _cooldown = TryQFromInstance<OutlinedLabel>(*this, "hero-panel-portrait__cooldown-label");
    if (_cooldown) _cooldown->InlineStyle().SetOpacity(0);
    SetHeroAsset(_key);
    ShowColors();
}

void HeroPanelPortrait::SetHeroAsset(const std::string& key) {
    _key = key;
    if (_image) _image->SetImageKey(key);
}

void HeroPanelPortrait::SetHealth(float percent) {
    // Written as a comparison so that NaN becomes 0 just like a negative value.
    const float now = percent > 0 ? percent : 0;
    const float before = std::exchange(_health, now);
    // Compares with the flag, not with the earlier health: health starts at 0, so a first value of
    // 0 must still mark the fighter.
    if (_isDead != (now == 0)) SetIsDead(now == 0);
    if (now < before && std::isfinite(before) && IsBound()) ShowDamage();
}

void HeroPanelPortrait::TakeOverHealth(float percent) {
    _animDamage.End(true);
    _health = percent > 0 ? percent : 0;
    SetIsDead(_health == 0);
}

void HeroPanelPortrait::SetIsDead(bool dead) {
    _isDead = dead;
    EnableClass("hero-panel-portrait--is-dead", dead);
    ShowColors();
}

void HeroPanelPortrait::ShowColors() {
    if (!_image) return;
    HudLook::SetFloat(*_image, "_Saturation", _isDead || _coolingDown > 0 ? 0 : 1);
    const auto deadTint = CustomStyle<toolkit::Color>("--dead-tint-color-prop");
    HudLook::SetColor(*_image, "_Tint",
                      _isDead ? deadTint.value_or(toolkit::Color::White) : toolkit::Color::White);
}

void HeroPanelPortrait::SetCooldownTime(float seconds) {
    EnableClass("hero-panel-portrait--cooldown", seconds > 0 && !_isDead);
    EnableClass("hero-panel-portrait--cooldown-nearly-ready", seconds <= 3);
    // Show whole seconds, and tenths in the last second.
    const float shown = seconds < 1 ? std::nearbyint(seconds * 10) / 10 : std::nearbyint(seconds);
    // A knocked-out fighter loses the countdown at once, without fade or sound. The colors need no
    // update, since the portrait is gray either way.
    if (_isDead) {
        if (_coolingDown > 0 && _cooldown) _cooldown->InlineStyle().SetOpacity(0);
        _coolingDown = 0;
        return;
    }
    // Compares what is displayed, not the exact time: 4.4 and 4.2 both show 4, so the second call
    // ends here.
    if (seconds > 0 ? shown == _coolingDown : _coolingDown == 0) return;
    const bool wasCoolingDown = _coolingDown > 0;
    // Stay above 0 until the cooldown has really ended.
    _coolingDown = seconds > 0 ? std::max(shown, 0.01f) : 0;
    ShowColors();
    if (_cooldown) {
        _cooldown->SetText(
            base::CompositeFormat(seconds > 0 && seconds < 1 ? "{0:0.0}" : "{0:0}", shown));
    }
    if (seconds > 0) {
        if (!wasCoolingDown && _cooldown) {
            // A fade left from the previous cooldown would otherwise go on and hide the label
            // again.
            _animCooldown.End();
            _cooldown->InlineStyle().SetOpacity(1);
        }
        return;
    }
    // Reached just once per cooldown, since a further 0 returns early above.
    if (_cooldown) {
        _animCooldown.Begin()->Insert(0, MarbolenTween::Fade(*_cooldown, 0, 0.35f, Ease::OutCirc));
    }
    PlayAudioEvent("event:/Sfx/_Combat Global/Blues/Tag_In_Timer_Reset");
}

void HeroPanelPortrait::ShowDamage() {
    _animDamage.End(true);  // resets the position
    const auto anim = _animDamage.Begin();
    const float peak = CustomStyle<float>("--damage-overlay-amount-prop").value_or(0.5f);
    const auto flash = [this](float opacity) {
        if (_image) HudLook::SetFloat(*_image, "_GradientOverlayOpacity", opacity);
    };
    // The flash rises for 0.25 s, holds its peak until 0.3 s and is gone at 0.5 s.
    anim->Insert(0, MarbolenTween::FloatUpdate(0, peak, 0.25f, Ease::OutCirc, 0, flash));
    anim->Insert(0.3f, MarbolenTween::FloatUpdate(peak, 0, 0.2f, Ease::InQuad, 0, flash));
    anim->Insert(0, TrovUtils::Shake(*this, {}, 0.05f, {4, 4, 0}, 20, 3));
    if (_playerName) anim->Insert(0, TrovUtils::Shake(*_playerName, {}, 0.1f, {2, 2, 0}, 20, 3));
}

}  // namespace ui
