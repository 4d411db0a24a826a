/*
 * Fills the ability parts of the hero details: short list items for the core and oversurge
 * abilities, and the pages with their details. Each SetData writes its data straight into named
 * child elements and keeps no copy, so it must be called again when the data changes. The pages
 * rebuild their rows on each call, while the list items reuse the elements that their document
 * contains. Parts looked up with MustQ have to exist in the documents.
 */
#include "screens/herodetails/Abilities.h"

#include "heroes/roster/CharacterWithState.h"
#include "platform/assets/Presentables.h"
#include "platform/catalogs/TagsManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/heroes/OversurgeLabel.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/items/Tag.h"
#include "ui/widgets/texts/LineHeightLabel.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

namespace {

constexpr const char* PlainText = "rich-plaintext";

// Ownership follows from the type of the hero: only a CharacterWithState counts as owned. For
// other heroes the label gets level 0, whatever level the abilities carry.
void ShowLevel(OversurgeLabel& label, const heroes::ICharacter& hero, int32_t level) {
    const bool isOwned = dynamic_cast<const heroes::CharacterWithState*>(&hero);
    label.SetData(std::to_string(isOwned ? level : 0));
    label.SetIsNotOwned(!isOwned);
}

}  // namespace

void AbilityListItem::SetTitleText(const std::string& title) {
    WriteText(*this, "hero-abilities-list-item__title", title);
}

void CoreAbilityListItem::SetData(const heroes::CharacterAbilityCategory& category) {
    SetTitleText(category.Category);
    const auto signs = MustQ(*this, "core-ability-list-item__status-effects").All<TrovImage>();
    // Runs over the images of the document, not over the icons. With three images and two icons,
    // the third image is cleared, which also removes an icon left from an earlier category. Icons
    // beyond the last image aren't shown.
    for (size_t i = 0; i < signs.size(); ++i) {
        signs[i]->SetImageOrNone(i < category.Icons.size() ? category.Icons[i] : "");
    }
}

void OversurgeAbilityListItem::SetData(const heroes::ICharacter& hero,
                                       const heroes::OversurgeAbilities& abilities) {
    SetTitleText(HeroStrings::OversurgeAbilities);
    WriteText(*this, "hero-abilities-list-item__subtitle", abilities.Name());
    ShowLevel(MustQ<OversurgeLabel>(*this), hero, abilities.Level);
}

// Collects the tags in the order of the ability's tag types. A tag that belongs to two of these
// types appears twice in the result.
std::vector<std::string> CoreAbilitiesPageContent::GetTagIdsForAbility(
    const heroes::CharacterAbility& ability, const BasicAttackInfoAsset& attacks) {
    using namespace trov::assets::trovpresentables::client;
    // The map holds pointers into the attack data, so it copies no tag lists and is valid only as
    // long as that data, here for this call.
    const std::map<AbilityTagType, const BasicAttackInfoAsset::Tags*> tagsOf = {
        {ABILITY_TAG_TYPE_LIGHT_ATTACK, &attacks.LightAttackTags},
        {ABILITY_TAG_TYPE_LIGHT_ATTACK_ENDER, &attacks.LightAttackEnderTags},
        {ABILITY_TAG_TYPE_MEDIUM_ATTACK, &attacks.MediumAttackTags},
        {ABILITY_TAG_TYPE_MEDIUM_ATTACK_ENDER, &attacks.MediumAttackEnderTags},
        {ABILITY_TAG_TYPE_HEAVY_ATTACK, &attacks.HeavyAttackTags},
        {ABILITY_TAG_TYPE_AERIAL_ATTACK, &attacks.AerialAttackTags},
        {ABILITY_TAG_TYPE_AERIAL_ATTACK_ENDER, &attacks.AerialAttackLightEnderTags},
        {ABILITY_TAG_TYPE_TAG_IN, &attacks.TagInAttackTags}};
    std::vector<std::string> ids;
    for (const AbilityTagType type : ability.AbilityTags) {
        const auto found = tagsOf.find(type);
        // Types without an entry in the map add no tags, so an ability may well end up with an
        // empty list.
        if (found != tagsOf.end())
            ids.insert(ids.end(), found->second->begin(), found->second->end());
    }
    return ids;
}

void CoreAbilitiesPageContent::SetData(const heroes::CharacterAbilityCategory& category,
                                       const BasicAttackInfoAsset& attacks) {
    WriteText(*this, "hero-abilities__details-header-label", category.Category);
    Element& list = MustQ(*this, "core-abilities__details-buff-container");
    // Removes the rows of the previous category, since the loop below only adds.
    list.Clear();
    for (const heroes::CharacterAbility& ability : category.Abilities) {
        Element& row = AddInstance(list, "CoreAbilityBuffInfo");
        // Sets two opposite classes, so that a part without content takes neither its own space
        // nor padding. The row itself stays, even if all of its parts are hidden.
        const auto show = [&](Element& part, bool isThere) {
            part.EnableClass("core-ability-buff-info-padding", isThere);
            part.EnableClass("hidden", !isThere);
        };
        using zek::assets::presentables::common::presentables::SubtitlePresentable;
        // The subtitle is optional and gives an empty title if it is absent, which hides the
        // heading. The buff itself must be there, as it is used without a check.
        const auto subtitle =
            zek::assets::presentables::common::TryGetPresentable<SubtitlePresentable>(
                ability.Buff->Presentables());
        const std::string title = subtitle ? SubTitle(*subtitle) : "";
        auto& heading = MustQ<LineHeightLabel>(row, "core-ability-buff-info__title");
        heading.SetText(title);
        show(heading, !title.empty());
        auto& text = MustQ<RichTextElement>(row);
        text.SetRichText(ability.Description(), PlainText);
        show(text, !ability.Description().empty());
        const auto ids = GetTagIdsForAbility(ability, attacks);
        auto& tags = MustQ<TagList>(row);
        tags.InitializeTagIds(ids);
        show(tags, !ids.empty());
        // An ability may have no action. The empty text then hides the line.
        const std::string action = ability.Action ? ability.Action->Name() : "";
        auto& does = MustQ<LineHeightLabel>(row, "core-ability-buff-info__action");
        does.SetText(action);
        show(does, !action.empty());
    }
}

void OversurgeAbilityPageContent::SetData(const heroes::ICharacter& hero,
                                          const heroes::OversurgeAbilities& abilities) {
    WriteText(*this, "oversurge-header__title", HeroStrings::OversurgeAbilities);
    WriteText(*this, "oversurge-header__subtitle", abilities.Name());
    ShowLevel(MustQ<OversurgeLabel>(*this), hero, abilities.Level);
    MustQ<HeroClassElement>(*this).SetHeroClass(hero.Template()->class_());
    MustQFromInstance<InfoButton>(*this, "oversurge-header__info-button")
        .SetTooltipData("oversurge_info", "", abilities.Description(), UIPosition::Right);
    // The first level serves as the general description above the list, so there must be at least
    // one level.
    MustQFromInstance<RichTextElement>(*this, "hero-abilities__details-oversurge-description-text")
        .SetRichText(abilities.Levels.front().Description(), PlainText);
    Element& list = MustQ(*this, "oversurge-ability-page__list-item-container");
    list.Clear();
    // Starts at 1 because the first level is already shown above. Four levels therefore give three
    // rows, and a single level gives an empty list.
    for (size_t i = 1; i < abilities.Levels.size(); ++i) {
        AddInstance<OversurgeLevelListElement>(list).SetData(abilities.Levels[i]);
    }
}

void OversurgeLevelListElement::SetData(const heroes::AbilityLevel& level) {
    WriteText(*this, "oversurge-level__level-label", std::to_string(level.Level));
    std::string all;
    // The line break goes before each description once there is some text, so none is left at the
    // end. The descriptions "A" and "B" become "A", a line break and "B", and a level without
    // buffs gives an empty text.
    for (const auto& buff : level.Buffs) all += (all.empty() ? "" : "\n") + buff->Description();
    MustQ<RichTextElement>(*this).SetRichText(all, PlainText);
    // Passing the flag also removes the class from an element that showed an unlocked level
    // before.
    EnableClass("oversurge-level--unlocked", level.Unlocked);
}

}  // namespace ui
