/*
 * Builds the dialog about a mission's team out of one or two tabs. Bind prepares the data of each
 * tab up front and hands the list to the TabView. The heroes' tab makes its cards with the HUD's
 * CardsOf, in a larger style, and the tab with picked cards passes its data source on to an
 * NofMList.
 */
#include "screens/missions/map/MissionMapTeamDetails.h"

#include "screens/fightsetup/FighterSelectConsumablesScreen.h"
#include "screens/missions/map/MissionHud.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

static TabDataPtr MakeTab(const Text& label, const std::string& content,
                          std::shared_ptr<VisualElementData> data) {
    // The button gets a label and a style but no action of its own.
    const auto button = std::make_shared<StandardButtonData>();
    button->SetLabelText(label);
    button->SetStyle(StandardButtonStyle::Secondary);
    return std::make_shared<TabData>(TabData{content, button, content, std::move(data)});
}

void MissionMapTeamDetails::Bind() {
    DialogWithCloseTemplate::Bind();
    const TeamDetailsData& data = *Data();
    TabViewData::TabList tabs = {
        MakeTab({"ID_SCREENS_MISSIONS_BASE_TEAM_TAB"}, "MissionMapTeamDetailsMainTab",
                std::make_shared<TeamDetailsMainTabData>(data.Mission, data.Characters))};
    const auto picked =
        data.Mission ? missions::NofMManager::GetMergedChoices(*data.Mission).second : nullptr;
    // A missing mission, no merged choices and an empty list all end the same way: the dialog has
    // only the heroes' tab.
    if (picked && !picked->BrokerageEntries().empty()) {
        const auto cards = std::make_shared<NofMListData>();
        // The limit of zero is what makes the list read-only here.
        cards->MaxSelections = 0;
        cards->SetBrokerageList(picked);
        tabs.push_back(MakeTab({"ID_SCREENS_MISSIONS_BASE_CARDS_TAB"},
                               "MissionMapTeamDetailsCardsTab", cards));
    }
    const auto view = std::make_shared<TabViewData>();
    view->SetTabs(std::move(tabs));
    MustQFromInstance<TabView>(*this, "mission-map-team-details__tab-view__container")
        .SetDataSource(view);
}

TeamDetailsMainTabData::TeamDetailsMainTabData(missions::MissionPtr mission,
                                               const modes::CharactersWithHealth& characters)
    : Mission(std::move(mission)) {
    // The characters are only needed to make the cards, so unlike the mission they aren't kept.
    SetTeamFighters(CardsOf(characters, "hero-card--large"));
}

void MissionMapTeamDetailsMainTab::Bind() {
    const auto heal = [this] {
        // Looked up when the button is pressed, so a data source set after Bind is used. Without a
        // mission the button does nothing.
        const missions::MissionPtr& mission = DataSourceOfType()->Mission;
        if (!mission) return;
        ScreenManager::Instance()->ShowOverlay<FighterSelectConsumablesScreen>(
            std::make_shared<FighterSelectConsumablesScreenData>(mission));
    };
    MustQFromInstance<StandardButton>(*this, "mission-map-team-details__main-tab__heal-button")
        .SetUp(StandardButtonStyle::Primary, Text{"ID_SCREENS_FIGHTERSELECT_BASE_HEAL"}, heal,
               StandardButtonSize::Medium);
}

bool MissionMapTeamDetailsCardsTab::OnDataSourceChanged(NofMListData* data) {
    // Runs for null data too, so the inner list follows the tab instead of keeping earlier cards.
    MustQFromInstance<NofMList>(*this, "mission-map-team-details__cards-tab__choice-list")
        .SetDataSource(OwnDataSource());
    return data != nullptr;
}

}  // namespace ui
