/*
 * Adapts the basic hero card: the large one shows the full pose and plays a heal celebration, the
 * mini one takes its size from a style class, and the mask paints a rough quadrilateral. The
 * particles of the celebration come from the shared `UIVFXController` as render textures; the card
 * displays these as backgrounds and tells the controller when to play and stop.
 */
#include "ui/widgets/heroes/HeroCardVariants.h"

#include "engine/math/Math.h"
#include "toolkit/core/DrawContext.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/utils/UIVFXController.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/HalftoneParticles.h"

namespace ui {

using engine::Ease;

std::string HeroCardLarge::PictureOf(const heroes::CharacterValues& hero) const {
    return hero.Cosmetic->card_pose();
}

void HeroCardLarge::Bind() {
    HeroCard::Bind();
    const auto* const effects = UIVFXController::Instance();
    // The controller can be absent, and the particle parts then get no picture.
    if (!effects) return;
    for (const auto& [part, picture] :
         {std::pair("heal-arrow-particles", effects->GetHeroCardArrowsRenderTexture()),
          std::pair("level_up_particles", effects->GetHeroCardParticlesRenderTexture())}) {
        if (Element* const element = Q(part); element && picture) {
            SetBackgroundImage(*element, picture);
        }
    }
    ShowParticles(false);
}

// Works through the opacity, so hidden parts keep their place in the layout.
void HeroCardLarge::ShowParticles(bool show) {
    for (const char* const part : {"heal-arrow-particles", "level_up_particles"}) {
        if (Element* const element = Q(part)) element->InlineStyle().SetOpacity(show);
    }
}

void HeroCardLarge::StopParticles() {
    ShowParticles(false);
    if (auto* const effects = UIVFXController::Instance()) {
        effects->StopHeroCardLevelUpBgFX();
        effects->StopHeroCardLevelUpBarFX();
    }
}

void HeroCardLarge::DoHealAnimation() {
    ShowParticles(true);
    if (auto* const effects = UIVFXController::Instance()) effects->PlayHeroCardLevelUpBgFX();
    // In seconds: the card shrinks to 0.9 until 0.5 and shakes from 0.5 to 1.25. At 0.55 the
    // health fills up and the card starts to spring back, reaching full size at 0.9. The particles
    // run on until 2.55.
    const auto sequence = _healAnim.Begin();
    sequence->Insert(0, MarbolenTween::Scale(*this, 0.9f, 0.5f, Ease::OutQuad));
    sequence->Insert(0.5f, MarbolenTween::Shake(*this, {}, 0.75f, {5, 5, 0}));
    sequence->InsertCallback(0.55f, [this] {
        ShowHealth(1, true);
        if (auto* const particles = Q<HalftoneParticles>()) particles->Explode(Rarity::T2);
        // Looked up again because this runs later, when the controller may be gone.
        if (auto* const effects = UIVFXController::Instance()) effects->PlayHeroCardLevelUpBarFX();
    });
    sequence->Insert(0.55f, MarbolenTween::Scale(*this, 1, 0.35f, Ease::OutBack));
    sequence->InsertCallback(2.55f, [this] { StopParticles(); });
}

void HeroCardMini::SetCardType(CardTypeEnum type) {
    // A new card type needs its class in this map.
    static const std::map<CardTypeEnum, std::string> classes = {
        {CardTypeEnum::SMALL, "card-small"},
        {CardTypeEnum::XSMALL, "card-xsmall"},
        {CardTypeEnum::LARGE, "card-large"}};
    SwapInClassList(*this, type, classes);
}

void HeroCardMini::DeclareAttributes(toolkit::Attributes& attributes) const {
    HeroCard::DeclareAttributes(attributes);
    attributes.Add("card-type", &HeroCardMini::SetCardType);
    attributes.Add("show-halftones", &HeroCardMini::SetShowHalftones);
}

void HeroCardMask::Draw(toolkit::DrawContext& context) {
    using engine::Random::Range;
    const toolkit::Rect bound = ContentRect();
    toolkit::Painter& painter = context.Painter;
    painter.FillColor = {1, 0, 1, 1};
    painter.BeginPath();
    // The top corners drop by 0 to 10 and the bottom ones move inwards by 3 to 6. At a width of
    // 100, the bottom edge starts at x = 3 to 6 and ends at x = 94 to 97.
    painter.MoveTo({0, Range(0.f, 10.f)});
    painter.LineTo({bound.width, Range(0.f, 10.f)});
    painter.LineTo({bound.width - Range(3.f, 6.f), bound.height});
    painter.LineTo({Range(3.f, 6.f), bound.height});
    painter.ClosePath();
    painter.Fill();
}

}  // namespace ui
