#pragma once

#include "engine/core/Ease.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

enum class ParticleQuantityType : int32_t { Few = 8, Medium = 16, Many = 25, VeryMany = 50 };
ENUM_NAMES(ParticleQuantityType, Few, Medium, Many, VeryMany)

/// Animated halftone dots that drift around an element to draw attention to it, or burst out of it
/// once in the color of a rarity. They are styled by the class "trov-particles".
class HalftoneParticles : public VisualElementWithSubscriptions {
public:
    using Ease = engine::Ease;

    ParticleQuantityType ParticleQuantity = ParticleQuantityType::Medium;
    float SpawnRadiusPercentage = 0;  ///< where dots start: 0 is the center, 1 their target
    /// How far targets deviate from the radius, as a fraction of it.
    float MaxRadiusVariability = 0;
    Ease SpawnEasing = Ease::OutCirc;
    bool RandomEasing = false;
    float MinSize = 2, MaxSize = 8;
    float MinDuration = 0.25f, MaxDuration = 2;
    bool UseTint = false;  ///< tints the dots' image instead of coloring their background
    toolkit::Color MainColor = toolkit::Color::White, SecondaryColor{0.5f, 0.5f, 0.5f, 1};
    bool FadeIn = true, FadeOut = true;
    Ease FadeInEasing = Ease::OutCirc, FadeOutEasing = Ease::OutCirc;
    bool Rotate = false;
    bool ScaleIn = false;
    float ScaleInFrom = 0.5f;
    float MinOutScale = 0, MaxOutScale = 0;
    Ease ScaleInEasing = Ease::OutCirc, ScaleOutEasing = Ease::OutCirc;

    HalftoneParticles();
    ~HalftoneParticles() override { ClearParticles(); }

    /// Starts as soon as the element has a size.
    void Show();
    void Hide();
    /// Plays a single burst, which replaces a running animation. After that, drifting dots can only
    /// be shown again once `Hide` has been called.
    void Explode(Rarity rarity = Rarity::Unspecified);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Dispose() override;

private:
    struct Flight {
        toolkit::Vector2 Spawn, Target;
        float Size = 0, Delay = 0, Duration = 1;
        float ScaleInDuration = 0.25f, ScaleOutDuration = 0.25f;
        float FadeInDuration = 0.25f, FadeOutDuration = 0.25f;
    };
    struct Dot {
        toolkit::ElementPtr Element;
        MarbolenTween::Sequence Anim;
    };

    float HalfSize() const;
    Flight RandomFlight() const;
    toolkit::ElementPtr CreateParticle(const toolkit::Color& color, bool tint);
    MarbolenTween::Sequence Emit(toolkit::Element& dot, const Flight& flight);
    void EmitForever(size_t index, bool preWarm);
    void Start();
    void ClearParticles();

    bool _isAnimating = false, _isShowRequested = false;
    std::vector<Dot> _particles;
    const toolkit::ElementPtr _container = std::make_shared<Element>();
};

}  // namespace ui
