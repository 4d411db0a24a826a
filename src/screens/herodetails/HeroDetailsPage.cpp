/*
 * Connects a page to its hero: binding finds the parts that slide in and passes the hero's values
 * to `ShowHero`, which the pages override. Populating the page tells the stage which hero to show
 * and how. Without data or a character, both leave out the hero.
 */
#include "screens/herodetails/HeroDetailsPage.h"

#include "engagement/reddots/RedDotManager.h"
#include "engagement/reddots/TrovRedDots.h"
#include "heroes/schemas/Characters.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"

namespace ui {

std::string HeroDetailsPageContent::GetHeroDetailsTitle(
    const trov::assets::characters::common::Template& hero) {
    std::string title = Name(hero);
    if (title.empty()) title = HeroStrings::LegendsText;
    // A rarity without a look adds no rank to the title. Otherwise the number selects the text, so
    // rarity 3 uses "ID_COMMON_HEROES_BASE_RANK_T3".
    if (!LookOf(Rarity{hero.rarity()})) return title;
    const std::string rank = "ID_COMMON_HEROES_BASE_RANK_T" + std::to_string(hero.rarity());
    return title + " - " + std::string(Text{rank});
}

void HeroDetailsPage::Bind() {
    for (const auto& [part, side] : {std::pair("left", &ContentLeft), {"right", &ContentRight}}) {
        // Binding again must not add an element twice. A side that the layout lacks stays empty.
        side->clear();
        if (Element* const content = Q(part)) side->push_back(content);
    }
    const auto* const data = SideMenuContentData();
    if (!data || !data->Character) return;
    // This can call `ShowHero` before `Bind` returns, so a derived page must first set up what its
    // `ShowHero` needs.
    Subs.Add(data->Character->NowAsObservable().Subscribe(
        [this](const heroes::ICharacter::ValuesPtr& now) { ShowHero(*now); }));
}

void HeroDetailsPage::PopulateContent(const std::shared_ptr<VisualElementData>&) {
    PreAnimationSetup();
    const auto* const data = SideMenuContentData();
    if (data && data->Character) ShowOnStage(*data->Character, data->OnStage);
}

void HeroDetailsPage::MarkAsSeen() const {
    auto* const dots = GameUIManager::ManagerOfType<engagement::RedDotManager>();
    if (dots) dots->Acknowledge(engagement::RedDotKeys::RosterCharactersNew, Hero()->ID());
}

void ShowOnStage(const heroes::ICharacter& hero, TrovHeroDetailsMessage::HeroDetailsType type) {
    TrovHeroDetailsMessage message(type);
    message.HeroId = hero.ID();
    message.TemplateID = hero.TemplateID();
    GameUIManager::SendUIMessage(std::move(message));
}

}  // namespace ui
