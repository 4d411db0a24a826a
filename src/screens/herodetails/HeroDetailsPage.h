#pragma once

#include <set>

#include "heroes/roster/ICharacter.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/widgets/menus/SideMenuContent.h"

namespace ui {

/// What a page of a hero's screen is about.
class HeroDetailsPageContent : public VisualElementData {
public:
    using Stage = TrovHeroDetailsMessage::HeroDetailsType;

    explicit HeroDetailsPageContent(heroes::ICharacterPtr character,
                                    Stage onStage = Stage::OnOverview)
        : Character(std::move(character)), OnStage(onStage) {}

    const heroes::ICharacterPtr Character;
    const Stage OnStage;  ///< how the page wants him on the stage
    /// The template ids of the special moves that a summon can bring which offers him, and of those
    /// that no other one brings.
    std::set<std::string> SpecialMoveIds, ExclusiveSpecialMoveIds;

    /// The hero's name and rank, for the header.
    static std::string GetHeroDetailsTitle(const trov::assets::characters::common::Template& hero);
};

/// Asks the stage behind the screens for the hero, as that type says.
void ShowOnStage(const heroes::ICharacter& hero, TrovHeroDetailsMessage::HeroDetailsType type);

/// A page of a hero's screen. Its parts "left" and "right" come in from their sides, and the stage
/// behind it shows the hero as the page wants him.
class HeroDetailsPage : public SideMenuContentOfType<HeroDetailsPageContent> {
public:
    void PopulateContent(const std::shared_ptr<VisualElementData>& context) override;

protected:
    void Bind() override;
    /// Writes the hero into the parts: as the page is bound, and whenever anything about him
    /// changes.
    virtual void ShowHero(const heroes::CharacterValues& now) {}
    /// The hero isn't new any more.
    void MarkAsSeen() const;
    const heroes::ICharacterPtr& Hero() const { return SideMenuContentData()->Character; }
};

}  // namespace ui
