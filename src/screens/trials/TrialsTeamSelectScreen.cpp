/*
 * Lets the player pick heroes for a trial fight and shows the points that a win would bring. Each
 * finished change of the team requests a preview, whose answer fills the texts and the heroes'
 * pips; an empty team resets the texts without a request. The trial, the roster and the name of
 * the snapshot to return to come from the screen's data, which the opener fills before showing the
 * screen. Fight passes them on with the chosen heroes.
 */
#include "screens/trials/TrialsTeamSelectScreen.h"

#include <algorithm>

#include "trov/services/trials/game/v1/trials.pb.h"
#include "ui/core/messages/TrialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/TrialsFormat.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/widgets/buttons/ButtonData.h"

namespace ui {

TrialsTeamSelectScreenData::TrialsTeamSelectScreenData(std::string trialId,
                                                       missions::MissionPtr mission)
    : FighterSelectFromTeamScreenData(std::move(mission), nullptr, ""),
      TrialId(std::move(trialId)) {
    HeaderTitle = TrialsStrings::Title;
    BgType = TrovBackgroundType::TRIALS_DIFFICULTY_1;
    for (const auto& power : {HomePower, AwayPower}) {
        power->SetLabel(Text{"ID_SCREENS_PLAYERPROFILE_BASE_TOP_FOUR"});
    }
}

void TrialsTeamSelectScreen::Bind() {
    for (const auto& [name, text] :
         {std::pair("trials-team-select__points-title", TrialsStrings::WorthOnAWin),
          {"trials-team-select__win-label", TrialsStrings::TierValue},
          {"trials-team-select__energy-label", TrialsStrings::TeamEnergy},
          {"trials-team-select__clear-label", TrialsStrings::TierClearBonus},
          {"trials-team-select__total-label", TrialsStrings::PointsOnWin}}) {
        MustQ<LocalizedLabel>(*this, name).SetLocalizationKey(text);
    }
    for (const char* const icon :
         {"trials-team-select__win-points-icon", "trials-team-select__clear-points-icon",
          "trials-team-select__total-points-icon"}) {
        // The icon is read once, here, so the data must already contain it when the screen is
        // bound.
        MustQ<AsyncImage>(*this, icon).SetImageKey(Trial().PointsIconAddressable());
    }
    RegisterPropertyChangeCallback("ClearsTier", [this] {
        SetVisible(Q("trials-team-select__clear-row"), Trial().ClearsTier());
    });
    // Runs before the heal button is styled, so the style set below is the one that remains.
    FighterSelectFromTeamScreen::Bind();
    HealButton().SetStyle(StandardButtonStyle::Secondary);
}

void TrialsTeamSelectScreen::OnTeamChanged() {
    // Depends on the player's whole team data, not on the selection: one hurt hero anywhere is
    // enough to enable healing.
    HealButton().SetIsEnabled(!ToHeal()->Fighters().empty());
    // Only one preview is requested, once the player has finished choosing.
    if (!IsChoosing()) RefreshPointsPreview();
}

// Collects heroes below full health from the unfiltered team. Roster leaves out those who can't
// fight, yet they can still be healed.
FighterListPtr TrialsTeamSelectScreen::ToHeal() const {
    FighterListData::Characters hurt;
    for (const auto& hero : Trial().Team) {
        if (!modes::CharacterWithHealth::IsAtFullHealth(hero->NormalizedHealth())) {
            hurt.push_back(hero);
        }
    }
    return std::make_shared<FighterListData>(hurt, "hero-card--medium");
}

modes::CharactersWithHealth TrialsTeamSelectScreen::Roster() const {
    modes::CharactersWithHealth fit;
    std::ranges::copy_if(Trial().Team, std::back_inserter(fit), CanFight);
    return fit;
}

void TrialsTeamSelectScreen::RefreshPointsPreview() {
    TrialsPreviewPointsMessage message;
    message.TrialId = Trial().TrialId;
    for (const auto& hero : Trial().HomeFighters->Team()) message.HeroIds.push_back(hero->ID());
    if (message.HeroIds.empty()) {
        // Gives up the request that may still be running. Its answer would otherwise put points
        // for the old team on a screen with no heroes selected.
        _preview.Drop();
        return ApplyPointsPreview({});
    }
    // Answers can arrive out of order when the team changes quickly. Tying the callback to
    // _preview lets just the latest one through.
    message.OnPreview = WhileLatest(
        *this, _preview, [this](const Preview& preview) { ApplyPointsPreview(preview); });
    GameUIManager::SendUIMessage(std::move(message));
}

void TrialsTeamSelectScreen::ApplyPointsPreview(const Preview& preview) {
    TrialsTeamSelectScreenData& data = Trial();
    data.SetWinPointsText(TrialsFormat::Points(preview.win_points()));
    // An empty preview has a multiplier of 0, which means that none was given. It is replaced by
    // 1, the neutral value, so that no penalty is shown.
    data.SetEnergyMultText(
        TrialsFormat::EnergyMultiplier(preview.energy_mult() > 0 ? preview.energy_mult() : 1));
    data.SetPointsText(TrialsFormat::Points(preview.points()));
    data.SetClearPointsText(TrialsFormat::Points(preview.clear_points()));
    data.SetClearsTier(preview.clears_tier());
    int hero = 0;
    for (const HeroCardDataPtr& card : data.HomeFighters->Fighters()) {
        // Pips are matched by position among the occupied cards. With an empty card, then A and B,
        // and pips of 2 and 3, A gets 2 and B gets 3. The index doesn't move on for empty cards,
        // and cards beyond the end of the list keep what they have, as all do with an empty
        // preview.
        if (!card->Character() || hero == preview.hero_pips_size()) continue;
        card->SetPips(preview.hero_pips(hero++));
    }
}

base::Task<> TrialsTeamSelectScreen::Fight() {
    TrialsStartFightMessage message;
    message.TrialId = Trial().TrialId;
    message.TeamHeroes = Trial().Fighters();
    message.ScreenOnReturn = Trial().ScreenOnReturn;
    return LeadingAway(*this, GameUIManager::Ask(std::move(message)));
}

}  // namespace ui
