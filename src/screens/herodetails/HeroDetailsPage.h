#pragma once

#include <set>

#include "heroes/roster/ICharacter.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/widgets/menus/SideMenuContent.h"

namespace ui {

/// The data of a page about a hero.
class HeroDetailsPageContent : public VisualElementData {
public:
    using Stage = TrovHeroDetailsMessage::HeroDetailsType;

    explicit HeroDetailsPageContent(heroes::ICharacterPtr character,
                                    Stage onStage = Stage::OnOverview)
        : Character(std::move(character)), OnStage(onStage) {}

    const heroes::ICharacterPtr Character;
    const Stage OnStage;  ///< how the page wants the hero shown on the stage
    /// For a hero offered by a summon: template IDs of the special moves that the summon can bring,
    /// and of those that no other summon brings.
    std::set<std::string> SpecialMoveIds, ExclusiveSpecialMoveIds;

    /// Returns the hero's name and rank for the header.
    static std::string GetHeroDetailsTitle(const trov::assets::characters::common::Template& hero);
};

/// Asks the stage behind the screens to show the hero in the way that `type` specifies.
void ShowOnStage(const heroes::ICharacter& hero, TrovHeroDetailsMessage::HeroDetailsType type);

/// A page about a hero. The elements "left" and "right" slide in from their sides, and the stage
/// behind the page shows the hero in the way that the page's data specifies.
class HeroDetailsPage : public SideMenuContentOfType<HeroDetailsPageContent> {
public:
    void PopulateContent(const std::shared_ptr<VisualElementData>& context) override;

protected:
    void Bind() override;
    /// Called when the page is bound, and whenever anything about the hero changes. Override it to
    /// fill the page.
    virtual void ShowHero(const heroes::CharacterValues& now) {}
    /// Removes the notification dot of a new hero.
    void MarkAsSeen() const;
    const heroes::ICharacterPtr& Hero() const { return SideMenuContentData()->Character; }
};

}  // namespace ui
