#pragma once

#include "engine/core/Node.h"
#include "toolkit/core/Element.h"
#include "ui/core/messages/SummonMessages.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/inputs/Manipulators.h"

namespace ui {

/// One of the two cubes that the player can draw to the chest: an element that a finger moves, and
/// the stage's cube, which is wherever that element is.
class GachaCube {
public:
    using Vector2 = toolkit::Vector2;

    /// `panel` tells what it costs, `chest` is where it has to be let go.
    GachaCube(bool isSingle, toolkit::Element& draggable, toolkit::Element& panel,
              toolkit::Element& chest, SummoningPricingData pricing);

    const bool IsSingle;
    const SummoningPricingData Pricing;
    ScreenSpaceDragger Dragger;

    void ShowPrice();
    void ShowWhetherPaid(bool canPay);
    /// One that can't be touched stays where it is.
    void SetEnabled(bool enabled) { _draggable.SetEnabled(enabled); }

    // Where it is.
    /// Remembers where it rests. Everything else is measured from there.
    void RecordRest();
    Vector2 Center() const { return _draggable.WorldBound().Center(); }
    /// From 0 where it rests to 1 over the chest.
    float Proximity() const;
    bool IsOverChest() const { return DistanceToChest() == 0; }
    /// Lets the stage's cube follow, and the stage answer.
    void Follow();
    void FollowTo(Vector2 point);
    void StopGlowing();

    // How it moves by itself. The stage's cube follows.
    void SlideIn();
    void Park();
    void Return(std::function<void()> done = {});
    void SinkIntoChest(std::function<void()> done);
    void StopMoving() { _moving.End(); }

    // How it sounds.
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
    float _farthest = 0;  // from the chest, where it rests
    bool _wasOverChest = false;
    Animation _moving;
};

}  // namespace ui
