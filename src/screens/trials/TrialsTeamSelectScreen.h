#pragma once

#include "screens/fightsetup/FighterSelectFromTeamScreen.h"
#include "trov/services/trials/game/v1/trials.fwd.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

class TrialsTeamSelectScreenData : public FighterSelectFromTeamScreenData {
public:
    explicit TrialsTeamSelectScreenData(std::string trialId = {},
                                        missions::MissionPtr mission = nullptr);

    const std::string TrialId;

    // What a win with the selected heroes is worth.
    UI_PROP(std::string, WinPointsText, "0")
    UI_PROP(std::string, EnergyMultText, "+0%")
    UI_PROP(std::string, PointsText, "0")
    UI_PROP(std::string, ClearPointsText, "0")
    UI_PROP(bool, ClearsTier, false)
    UI_PROP(std::string, PointsIconAddressable)
};

/// Shown before a fight in a trial. The player selects any two heroes and sees what they would win.
class TrialsTeamSelectScreen final : public FighterSelectFromTeamScreen {
public:
    ScreenDataPtr MakeData() const override {
        return std::make_shared<TrialsTeamSelectScreenData>();
    }

protected:
    void Bind() override;
    void OnTeamChanged() override;
    FighterListPtr ToHeal() const override;
    modes::CharactersWithHealth Roster() const override;
    base::Task<> Fight() override;

private:
    using Preview = trov::services::trials::game::v1::PreviewPointsResponse;

    TrialsTeamSelectScreenData& Trial() const {
        return static_cast<TrialsTeamSelectScreenData&>(*Data());
    }
    void RefreshPointsPreview();
    void ApplyPointsPreview(const Preview& preview);

    LatestRequest _preview;
};

}  // namespace ui
