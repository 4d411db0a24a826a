#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class AsyncImage;
class OutlinedLabel;

/// A fighter's head beside his health. It flinches when he is hurt, turns grey when he is knocked
/// out, and counts down until he can be tagged in.
class HeroPanelPortrait final : public VisualElementWithSubscriptions {
public:
    void SetHeroAsset(const std::string& key);
    /// In percent. It reacts to nothing but losses, and to the first bit after none.
    void SetHealth(float percent);
    /// Another fighter's, who isn't hurt by it.
    void TakeOverHealth(float percent);
    void SetIsDead(bool dead);
    bool IsDead() const { return _isDead; }
    void SetCooldownTime(float seconds);
    /// Whether he is in play.
    void SetActive(bool active) { EnableClass("hero-panel-portrait--is-benched", !active); }
    /// Shaken together with him.
    void SetPlayerNameTarget(Element* target) { _playerName = target; }

protected:
    void Bind() override;
    void Awake() override { ShowColors(); }

private:
    void ShowDamage();
    void ShowColors();

    AsyncImage* _image = nullptr;
    OutlinedLabel* _cooldown = nullptr;
    Element* _playerName = nullptr;
    std::string _key;
    float _health = 0;
    bool _isDead = false;
    float _coolingDown = 0;  // as it is on show
    Animation _animDamage{*this}, _animCooldown{*this};
};

}  // namespace ui
