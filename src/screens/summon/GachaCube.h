#pragma once

#include "engine/core/Node.h"
#include "toolkit/core/Element.h"
#include "ui/core/messages/SummonMessages.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/inputs/Manipulators.h"

namespace ui {

/// One of the two cubes that the player can drag to the chest. It consists of an element that the
/// finger moves and a cube on the stage that follows the element.
class GachaCube {
public:
    using Vector2 = toolkit::Vector2;

    /// `panel` shows the price; `chest` is the area where the cube must be dropped.
    GachaCube(bool isSingle, toolkit::Element& draggable, toolkit::Element& panel,
              toolkit::Element& chest, SummoningPricingData pricing);

    const bool IsSingle;
    const SummoningPricingData Pricing;
    ScreenSpaceDragger Dragger;

    void ShowPrice();
    void ShowWhetherPaid(bool canPay);
    /// A disabled cube can't be dragged.
    void SetEnabled(bool enabled) { _draggable.SetEnabled(enabled); }

    /// Stores the distance between the resting place and the chest, which `Proximity` needs.
    void RecordRest();
    Vector2 Center() const { return _draggable.WorldBound().Center(); }
    /// Returns 0 at the resting place and 1 over the chest.
    float Proximity() const;
    bool IsOverChest() const { return DistanceToChest() == 0; }
    /// Moves the stage's cube to the element and updates the effects of the stage.
    void Follow();
    void FollowTo(Vector2 point);
    void StopGlowing();

    // Animations. The stage's cube follows.
    void SlideIn();
    void Park();
    void Return(std::function<void()> done = {});
    void SinkIntoChest(std::function<void()> done);
    void StopMoving() { _moving.End(); }

    // Sounds.
    void PlayIdle() const;
    void StopIdle() const;
    void Play(const char* what) const;
    void PlayDrag() const;
    void StopDrag() const;

private:
    float DistanceToChest() const;
    void MoveTo(Vector2 offset, float seconds, engine::Ease ease, std::function<void()> done = {});
    std::string IdleLoop() const;
    engine::Node* StageCube() const;

    toolkit::Element &_draggable, &_panel, &_chest;
    float _farthest = 0;  // distance from the resting place to the chest
    bool _wasOverChest = false;
    Animation _moving;
};

}  // namespace ui
