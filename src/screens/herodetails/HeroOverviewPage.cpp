/*
 * Fills the page that introduces a hero and animates the icon of the hero's class. ShowHero writes
 * the texts, tags and ownership from the hero's template. PreAnimationSetup hides the icon, and
 * Show then adds the icon's own tweens to the sequence of the base class, so the setup has to come
 * before Show.
 */
#include "screens/herodetails/HeroOverviewPage.h"

#include "heroes/roster/CharacterWithState.h"
#include "heroes/schemas/Characters.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/items/RarityTag.h"
#include "ui/widgets/items/Tag.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

using engine::Ease;

namespace {

constexpr const char* Sign = "hero-class-icon";
constexpr Text Owned{"ID_SCREENS_INVENTORY_ITEMS_OWNED", {}, StringUtils::ToUpper};
constexpr Text NotOwned{"ID_SCREENS_INVENTORY_BASE_NOT_OWNED"};

}  // namespace

void HeroOverviewPage::ShowHero(const heroes::CharacterValues& now) {
    const auto& hero = *now.Template;
    const auto& presentable = hero.presentable();
    // Ownership is read from the object's type: a hero with state of its own belongs to the
    // player, any other is only an offer. Only an owned hero is marked as seen.
    const bool isOwned = dynamic_cast<const heroes::CharacterWithState*>(Hero().get());
    if (isOwned) MarkAsSeen();
    EnableClass("hero-preview__is-owned", isOwned);
    WriteText(*this, "hero-preview__owned-tag-label", isOwned ? Owned : NotOwned);

    const std::string name = trov::assets::characters::common::Name(hero);
    MustQ<LineHeightLabel>(*this, "hero-name").SetText(StringUtils::ToUpper(name));
    MustQ<LineHeightLabel>(*this, "hero-description").SetText(presentable.short_bio().translated());
    for (auto* const heroClass : All<HeroClassElement>()) heroClass->SetHeroClass(hero.class_());
    // A hero without a rarity in the config still gets a tag, as Unspecified.
    MustQ<RarityTag>(*this).SetRarity(RarityOf(hero.presentables()).value_or(Rarity::Unspecified));
    MustQ<TagList>(*this).InitializeTagIds(AllTags(hero));

    const std::string style = HeroClassUtility::GetHeroClassStyle(hero.class_());
    WriteText(*this, "playstyle-tags", presentable.playstyle_roles().translated());
    MustQ(*this, "playstyle-tags").AddClass(style);
    auto& info = MustQFromInstance<InfoButton>(*this, "hero-overview__info-button");
    info.AddClass(style);
    info.SetTooltipData("playstyle", "", presentable.playstyle_description().translated(),
                        UIPosition::Right);
}

void HeroOverviewPage::PreAnimationSetup() {
    // Otherwise the icon would be visible for the 0.35 seconds before its fade begins.
    MustQ(*this, Sign).InlineStyle().SetOpacity(0);
    HeroDetailsPage::PreAnimationSetup();
}

MarbolenTween::Sequence HeroOverviewPage::Show(bool skipAnimation) {
    // Passes false even if the animation is to be skipped, because the icon's tweens must be added
    // first. Complete then takes the page and the icon to their final state together.
    const auto sequence = HeroDetailsPage::Show(false);
    // The icon of the hero's class flashes up, and then stays as a watermark.
    Element& sign = MustQ(*this, Sign);
    sequence->Insert(0.35f, MarbolenTween::Fade(sign, 0.5f, 0.3f, Ease::InQuad));
    sequence->Insert(0.35f, MarbolenTween::ScaleFromTo(sign, 0.4f, 0.3f, 1, Ease::OutBack));
    // Starts just as the first fade ends, at 0.35 + 0.3 = 0.65, and takes the opacity from 0.5
    // down to the lasting 0.1.
    sequence->Insert(0.65f, MarbolenTween::Fade(sign, 0.1f, 0.25f, Ease::OutQuad));
    if (skipAnimation) sequence->Complete();
    return sequence;
}

}  // namespace ui
