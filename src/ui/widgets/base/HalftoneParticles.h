#pragma once

#include "engine/core/Ease.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

enum class ParticleQuantityType : int32_t { Few = 8, Medium = 16, Many = 25, VeryMany = 50 };
ENUM_NAMES(ParticleQuantityType, Few, Medium, Many, VeryMany)

/// The comic's dots, in motion: they drift around what is worth a look, or fly out of it once, in
/// the colour of a rarity. Their look is the class "trov-particles".
class HalftoneParticles : public VisualElementWithSubscriptions {
public:
    using Ease = engine::Ease;

    ParticleQuantityType ParticleQuantity = ParticleQuantityType::Medium;
    float SpawnRadiusPercentage = 0;  ///< where a dot starts, as a share of its way from the centre
    float MaxRadiusVariability = 0;   ///< how far targets stray from the radius, as a share of it
    Ease SpawnEasing = Ease::OutCirc;
    bool RandomEasing = false;
    float MinSize = 2, MaxSize = 8;
    float MinDuration = 0.25f, MaxDuration = 2;
    bool UseTint = false;  ///< colours the dots' picture instead of their ground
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

    /// Once the element has a size.
    void Show();
    void Hide();
    /// In the place of whatever runs; after `Hide` the dots may be shown again.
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
