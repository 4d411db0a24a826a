#pragma once

#include "screens/hud/HudStateManager.h"
#include "ui/core/utils/Pool.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
class Label;
}

namespace ui {

/// A number that flies up. A class for its type sets the color: "damage-critical", "damage-basic",
/// "damage-mitigated" or "healing". The element "container" moves, and contains the labels
/// "valueField", "valueOutlineField" and "valueShadowField".
class DamageNumber final : public VisualElementWithSubscriptions {
public:
    using Done = std::function<void(DamageNumber& number)>;

    /// Ends the previous animation without calling its `done`.
    void SetDamageNumberData(const FlyUpData& data, Done done);

protected:
    void Bind() override;

private:
    void InsertHeal(engine::Sequence& flight);
    void InsertHit(engine::Sequence& flight, const FlyUpData& data);
    void FadeTextColor(float share);

    Element* _container = nullptr;
    toolkit::Label *_value = nullptr, *_outline = nullptr, *_shadow = nullptr;
    std::optional<toolkit::Color> _color;  // the type's color; set while the text fades to white
    Animation _animShow{*this};
};

/// The layer in which the numbers of certain fighters fly up.
class DamageLayer final : public VisualElementWithSubscriptions {
public:
    void SetupForEntities(const std::vector<uint32_t>& ids) { _entityIds = ids; }
    void AddFlyUp(const FlyUpData& data);

protected:
    void Awake() override;

private:
    std::vector<uint32_t> _entityIds;
    std::unique_ptr<Pool> _numbers;
    float _height = 0;  // relative height of the last number, 0 to 0.5
};

}  // namespace ui
