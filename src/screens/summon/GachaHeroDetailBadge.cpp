#include "screens/summon/GachaHeroDetailBadge.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/items/RarityTag.h"

namespace ui {

namespace {

using engine::Ease;
using Tween = PressTween;

constexpr Tween Down[] = {{"content", Tween::Scale, 1, 0.85f, 0.25f},
                          {"inspect-icon", Tween::Scale, 1, 0.75f, 0.75f}},
                Leave[] = {{"content", Tween::Scale, {}, 1, 0.15f},
                           {"inspect-icon", Tween::Scale, {}, 1, 0.3f}},
                Up[] = {{"content", Tween::Scale, 0.85f, 1, 0.25f, Ease::OutBack},
                        {"inspect-icon", Tween::Scale, 0.75f, 1, 0.2f, Ease::OutBack}};
constexpr PressLook Look{.Down = Down, .Leave = Leave, .Up = Up};

}  // namespace

GachaHeroDetailBadge::GachaHeroDetailBadge() : ButtonOfParts("interaction-button", Look) {}

void GachaHeroDetailBadge::SetVisualData(const GachaHeroData& hero) {
    WriteText(*this, "summon-title", hero.HeroName());
    MustQFromInstance<RarityTag>(*this, "rarity").SetRarity(hero.HeroRarity);
    MustQ<TrovImage>(*this, "ability-icon")
        .SetImageOrNone(HeroClassUtility::GetHeroClassBadgeAddress(hero.HeroRole()));
    auto& inspect = MustQFromInstance<ButtonIconRound>(*this, "inspect-icon");
    inspect.SetButtonSize(ButtonIconRoundSize::LARGE);
    inspect.SetButtonStyle(ButtonIconRoundStyle::INSPECT);
    AnimData();
}

void GachaHeroDetailBadge::AnimData() {
    using namespace MarbolenTween;
    const struct {
        float At;
        const char* Part;
        float FadeSeconds, ScaleFrom;  // 1: it comes from the left instead
    } parts[] = {{0, "content", 0.5f, 0.65f},
                 {0, "ability-icon", 0.25f, 0.5f},
                 {0.15f, "summon-title", 0.25f, 1},
                 {0.3f, "rarity", 0.25f, 1}};
    const Sequence sequence = _animData.Begin();
    sequence->TimeScale = 1.5f;
    for (const auto& [at, name, fadeSeconds, scaleFrom] : parts) {
        Element& part = MustQ(*this, name);
        sequence->Insert(at, FadeFromTo(part, 0, 1, fadeSeconds));
        sequence->Insert(at, scaleFrom < 1 ? ScaleFromTo(part, 0.5f, scaleFrom, 1, Ease::OutBack)
                                           : LeftFromTo(part, -10, 0, 0.5f));
        part.InlineStyle().SetOpacity(0);
    }
}

}  // namespace ui
