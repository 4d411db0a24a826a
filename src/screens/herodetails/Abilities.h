#pragma once

#include "heroes/roster/CharacterAbilities.h"
#include "ui/core/lattix/LattixAssetLoader.h"
#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// An ability to choose: "hero-abilities-list-item__title", and what derives from it has.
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

/// Abilities of one name, with the first three of their signs.
class CoreAbilityListItem : public AbilityListItem {
public:
    void SetData(const heroes::CharacterAbilityCategory& category);
};

/// The hero's Oversurge, with its name in "hero-abilities-list-item__subtitle" and its level.
class OversurgeAbilityListItem : public AbilityListItem {
public:
    void SetData(const heroes::ICharacter& hero, const heroes::OversurgeAbilities& abilities);
};

/// What the abilities of one name do, a row for each.
class CoreAbilitiesPageContent : public TrovVisualElement {
public:
    void SetData(const heroes::CharacterAbilityCategory& category,
                 const BasicAttackInfoAsset& attacks);
    /// The tags of the attacks that the ability has to do with.
    static std::vector<std::string> GetTagIdsForAbility(const heroes::CharacterAbility& ability,
                                                        const BasicAttackInfoAsset& attacks);
};

/// What the hero's Oversurge does, and what each further level of it adds.
class OversurgeAbilityPageContent : public TrovVisualElement {
public:
    void SetData(const heroes::ICharacter& hero, const heroes::OversurgeAbilities& abilities);
};

/// One of those levels.
class OversurgeLevelListElement : public TrovVisualElement {
public:
    void SetData(const heroes::AbilityLevel& level);
};

}  // namespace ui
