/*
 * Fills the badge of a featured hero and fades its parts in one after another. `SetVisualData` is
 * the entry point: it writes the name, rarity and class, lets `ShowSpecialMove` decide between a
 * move, a token and nothing, and starts the animation last. The move shown is a preview computed
 * from the player's own roster, so the same hero can look different for two players.
 */
#include "screens/summon/GachaHeroDetailBadge.h"

#include <algorithm>

#include "heroes/roster/CharactersManager.h"
#include "screens/herodetails/SpecialMovePreview.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/items/RarityTag.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"

namespace ui {

namespace {

using engine::Ease;
using Tween = PressTween;

// `Up` starts from the scales at which `Down` ends, 0.85 and 0.75, so change them together or the
// badge jumps on release. `OutBack` goes slightly past full size before it settles.
constexpr Tween Down[] = {{"content", Tween::Scale, 1, 0.85f, 0.25f},
                          {"inspect-icon", Tween::Scale, 1, 0.75f, 0.75f}},
                Leave[] = {{"content", Tween::Scale, {}, 1, 0.15f},
                           {"inspect-icon", Tween::Scale, {}, 1, 0.3f}},
                Up[] = {{"content", Tween::Scale, 0.85f, 1, 0.25f, Ease::OutBack},
                        {"inspect-icon", Tween::Scale, 0.75f, 1, 0.2f, Ease::OutBack}};
constexpr PressLook Look{.Down = Down, .Leave = Leave, .Up = Up};

/// Returns the special move as it will be on its character at the new level. Null if the player
/// doesn't own that character.
SpecialMovePtr SpecialMoveOf(const GachaHeroData& hero) {
    const auto* const manager = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    if (!manager || hero.SpecialMoveId.empty()) return nullptr;
    const auto heroes = manager->Characters();
    // `owner` points into `heroes`, so that local must live until the preview has been made.
    const auto owner =
        std::ranges::find(heroes, hero.SpecialMoveCharacterId, &heroes::ICharacter::ID);
    if (owner == heroes.end()) return nullptr;
    const auto preview =
        manager->PreviewNewSpecialMoveLevel(**owner, hero.SpecialMoveId, hero.SpecialMoveLevel);
    return preview ? preview->GetSpecialMove(hero.SpecialMoveId) : nullptr;
}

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
    ShowSpecialMove(hero);
    AnimData();
}

void GachaHeroDetailBadge::ShowSpecialMove(const GachaHeroData& hero) {
    const SpecialMovePtr move = SpecialMoveOf(hero);
    // A token counts only if no move ID is set, so move and token never appear together. If the ID
    // is set but the player lacks the character, both are null and the holder is hidden.
    const auto token = hero.SpecialMoveId.empty() ? hero.SpecialMoveTokenPresentation : nullptr;
    toolkit::Element& holder = MustQ(*this, "special-move-button-holder");
    SetVisible(&holder, move || token);
    holder.EnableClass("hero-badge__move--token", token != nullptr);
    auto& button = MustQ<SpecialMovePreviewButton>(*this);
    const bool isExclusive =
        move && std::ranges::count(hero.ExclusiveSpecialMoveIds, hero.SpecialMoveId);
    // For a token, `move` is null here, and the icon comes from the token in the next step.
    button.SetData(move);
    if (token) button.SetAbilityIconFromClass(token->Icon);
    button.SetExclusiveBackground(isExclusive);
    // The callback keeps its own `move` and `isExclusive`, because `hero` is only a reference and
    // may be gone when the player presses. It is replaced for each hero, and with a token a press
    // does nothing.
    button.SelectedCallback = [move, isExclusive] {
        if (!move) return;
        ScreenManager::Instance()->ShowOverlay<SideDrawerCustom>(
            SideDrawerSpecialMovePreviewBuilder::Build(move, isExclusive));
    };
}

void GachaHeroDetailBadge::AnimData() {
    using namespace MarbolenTween;
    const struct {
        float At;
        const char* Part;
        float FadeSeconds, ScaleFrom;  // 1: the part slides in from the left instead
    } parts[] = {{0, "content", 0.5f, 0.65f},
                 {0, "ability-icon", 0.25f, 0.5f},
                 {0.15f, "summon-title", 0.25f, 1},
                 {0.3f, "rarity", 0.25f, 1},
                 {0.3f, "special-move-button-holder", 0.25f, 0.5f}};
    // The last parts start at 0.3 and move for 0.5 seconds, so the sequence is 0.8 seconds long;
    // at a time scale of 1.5 it plays in about 0.53.
    const Sequence sequence = _animData.Begin();
    sequence->TimeScale = 1.5f;
    for (const auto& [at, name, fadeSeconds, scaleFrom] : parts) {
        Element& part = MustQ(*this, name);
        sequence->Insert(at, FadeFromTo(part, 0, 1, fadeSeconds));
        // A `scaleFrom` of 1 would give no visible growth, so it serves as the mark for parts that
        // slide 10 units from the left.
        sequence->Insert(at, scaleFrom < 1 ? ScaleFromTo(part, 0.5f, scaleFrom, 1, Ease::OutBack)
                                           : LeftFromTo(part, -10, 0, 0.5f));
        // Hides the part at once. Otherwise those that start later, such as "rarity" at 0.3, would
        // be visible until their own fade begins.
        part.InlineStyle().SetOpacity(0);
    }
}

}  // namespace ui
