#pragma once

#include "heroes/roster/CharacterAbilities.h"
#include "ui/core/lattix/LattixAssetLoader.h"
#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// An entry in the list of abilities, with its title in "hero-abilities-list-item__title". Derived
/// classes add the rest.
class AbilityListItem : public TrovVisualElement {
public:
    std::function<void()>& OnListItemSelected = _press.OnClick;

    void SetTitleText(const std::string& title);
    void SetIsSelected(bool selected) { EnableClass("selectable-button--selected", selected); }

protected:
    void ApplicationBind() override { _press.SetTarget(this); }

private:
    PressHandler _press{*this};
};

/// The entry for a category of abilities, with its first three icons.
class CoreAbilityListItem : public AbilityListItem {
public:
    void SetData(const heroes::CharacterAbilityCategory& category);
};

/// The entry for the hero's Oversurge, with its name in "hero-abilities-list-item__subtitle" and
/// its level.
class OversurgeAbilityListItem : public AbilityListItem {
public:
    void SetData(const heroes::ICharacter& hero, const heroes::OversurgeAbilities& abilities);
};

/// Describes the abilities of a category, with a row for each.
class CoreAbilitiesPageContent : public TrovVisualElement {
public:
    void SetData(const heroes::CharacterAbilityCategory& category,
                 const BasicAttackInfoAsset& attacks);
    /// Returns the tags of the attacks to which the ability relates.
    static std::vector<std::string> GetTagIdsForAbility(const heroes::CharacterAbility& ability,
                                                        const BasicAttackInfoAsset& attacks);
};

/// Describes the hero's Oversurge, and what each further level adds.
class OversurgeAbilityPageContent : public TrovVisualElement {
public:
    void SetData(const heroes::ICharacter& hero, const heroes::OversurgeAbilities& abilities);
};

/// Describes a level of the Oversurge.
class OversurgeLevelListElement : public TrovVisualElement {
public:
    void SetData(const heroes::AbilityLevel& level);
};

}  // namespace ui
