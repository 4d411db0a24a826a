/*
 * Edits the opener's team in place, so the drawer has no result to hand back when it closes.
 * `OnInit` gives the shared grid data its heroes and callbacks, and `OnSideDrawerContentLoaded`
 * connects that data to the grid element. When the cards are ready, each is marked with its hero's
 * slot. A tap changes the team, then marks the tapped card again and notifies the opener.
 */
#include "screens/fightsetup/SideDrawerHeroRosterSelectionOverlay.h"

#include "heroes/roster/CharacterUtils.h"
#include "screens/heroes/HeroCardGrid.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/utils/RosterUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

SideDrawerHeroRosterSelectionData::SideDrawerHeroRosterSelectionData(
    FighterListPtr team, std::optional<Characters> characters,
    std::function<void()> onFightersChanged, const std::string& document)
    : SideDrawerHeroRosterSelectionData() {
    OnFightersChanged = std::move(onFightersChanged);
    FighterListData = std::move(team);
    OfferedCharacters = std::move(characters);
    SetContentAddressable(document);
}

void SideDrawerHeroRosterSelectionOverlay::OnInit() {
    SetSide(Data()->Side);
    _grid->MaxPips = Data()->MaxPips;
    // Only an unset value falls back to the store. A source that was given but has no heroes is
    // used as it is.
    const auto characters = Data()->OfferedCharacters.value_or(
        GameUIManager::Instance().Store.Select(RootSelectors::CharactersConnector.SelectEntities));
    _grid->SetCharacters(characters.Select(RosterUtils::SortForRoster));
    // Capturing `this` is safe: the grid and its data don't outlive the drawer.
    _grid->OnHeroCardsReady = [this] { OnHeroCardsReady(); };
    _grid->OnCharacterSelected = [this](int index, const heroes::ICharacterPtr& character) {
        OnCharacterClicked(index, character);
    };
}

void SideDrawerHeroRosterSelectionOverlay::OnSideDrawerContentLoaded() {
    MustQFromInstance<HeroCardGrid>(*this, "hero-roster-selection-content__roster-grid")
        .SetDataSource(_grid);
    MustQFromInstance<StandardButton>(*this, "hero-roster-selection-content__done")
        .SetUp(
            StandardButtonStyle::Primary, Text{"ID_COMMON_BUTTONS_BASE_DONE"}, [this] { Close(); },
            StandardButtonSize::Medium);
}

void SideDrawerHeroRosterSelectionOverlay::OnHeroCardsReady() {
    for (const HeroCardDataPtr& card : _grid->Heroes()) {
        card->SetItemVisualElementNamePrefix("hero-roster-selection-content__");
        card->UpdateComputedProperties();
        Mark(*card);
    }
}

void SideDrawerHeroRosterSelectionOverlay::Mark(HeroCardData& card) {
    // Slots count from 0 but the index on the card from 1, so the hero in slot 1 gets index 2.
    const int slot = Data()->FighterListData->Find(card.Character()->ID());
    card.SetItemSelectedIndex(slot + 1);
    card.SetIsItemSelected(slot >= 0);
}

void SideDrawerHeroRosterSelectionOverlay::OnCharacterClicked(
    int index, const heroes::ICharacterPtr& character) {
    if (!character) return;
    FighterListData& team = *Data()->FighterListData;
    // Removal comes before the checks below, so a hero that may no longer be added can still be
    // taken off. The other heroes keep their slots: "aska borin" without aska is "- borin".
    const int taken = team.Find(character->ID());
    if (taken >= 0) {
        team.Fighters()[taken]->SetCharacter(nullptr);
    } else {
        if (RosterUtils::IsKillswitched(character)) return;
        if (heroes::CharacterUtils::IsDuplicateLegendOnTeam(*character, team.Team())) {
            ModalUtils::Inform(HeroStrings::ErrorDuplicateLegendTitle,
                               HeroStrings::ErrorDuplicateLegendDesc);
            return;
        }
        // An empty slot is found by its empty ID. On a full team nothing is placed, but the code
        // below still runs, so `OnFightersChanged` must cope with an unchanged team.
        const int free = team.Find("");
        if (free >= 0) team.Fighters()[free]->SetCharacter(character);
    }
    // One card is enough, because a tap never moves another hero to a different slot.
    Mark(*_grid->Heroes()[index]);
    if (Data()->OnFightersChanged) Data()->OnFightersChanged();
}

}  // namespace ui
