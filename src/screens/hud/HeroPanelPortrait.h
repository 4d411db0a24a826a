#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class AsyncImage;
class OutlinedLabel;

/// A fighter's portrait beside the health meter. It shakes when the fighter is hurt, turns gray
/// when the fighter is knocked out, and counts down until the fighter can be tagged in.
class HeroPanelPortrait final : public VisualElementWithSubscriptions {
public:
    void SetHeroAsset(const std::string& key);
    /// Takes the health in percent. Only a loss is animated. 0 marks the fighter as knocked out,
    /// until there is health again.
    void SetHealth(float percent);
    /// Sets the health of another fighter who now has this portrait, without showing damage.
    void TakeOverHealth(float percent);
    void SetIsDead(bool dead);
    bool IsDead() const { return _isDead; }
    void SetCooldownTime(float seconds);
    /// Marks the fighter as active or as benched.
    void SetActive(bool active) { EnableClass("hero-panel-portrait--is-benched", !active); }
    /// Sets an element that shakes together with the portrait.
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
    float _coolingDown = 0;  // seconds on show; 0 for no cooldown
    Animation _animDamage{*this}, _animCooldown{*this};
};

}  // namespace ui
