#pragma once

#include "screens/hud/HudStateManager.h"
#include "ui/core/utils/Pool.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
class Label;
}

namespace ui {

/// A number that flies up. Its kind has a class, which gives it its colour: "damage-critical",
/// "damage-basic", "damage-mitigated" or "healing". "container" moves, and holds the labels
/// "valueField", "valueOutlineField" and "valueShadowField".
class DamageNumber final : public VisualElementWithSubscriptions {
public:
    using Done = std::function<void(DamageNumber& number)>;

    /// Ends what it showed before, whose `done` isn't called then.
    void SetDamageNumberData(const FlyUpData& data, Done done);

protected:
    void Bind() override;

private:
    void InsertHeal(engine::Sequence& flight);
    void InsertHit(engine::Sequence& flight, const FlyUpData& data);
    void FadeTextColor(float share);

    Element* _container = nullptr;
    toolkit::Label *_value = nullptr, *_outline = nullptr, *_shadow = nullptr;
    std::optional<toolkit::Color> _color;  // of the kind, while the text fades to white
    Animation _animShow{*this};
};

/// Where the numbers of some fighters fly.
class DamageLayer final : public VisualElementWithSubscriptions {
public:
    void SetupForEntities(const std::vector<uint32_t>& ids) { _entityIds = ids; }
    void AddFlyUp(const FlyUpData& data);

protected:
    void Awake() override;

private:
    std::vector<uint32_t> _entityIds;
    std::unique_ptr<Pool> _numbers;
    float _height = 0;  // of the last one, 0 to 0.5
};

}  // namespace ui
