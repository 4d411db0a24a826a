#pragma once

#include "drop/assets/weightedpick/client/weightedpick.pb.h"
#include "screens/summon/GachaData.h"
#include "ui/modals/ModalBase.h"

namespace ui {

/// Shows the odds of a summon: "base" has a row for each rarity with all its heroes, and "featured"
/// the portraits of the featured heroes.
class GachaOddsModal : public ModalBase {
protected:
    void OnInit() override;
    void Bind() override;

private:
    using Odds = drop::assets::weightedpick::client::Odds;

    std::shared_ptr<const GachaOddsModalScreenData> Shown() const;
    void AddBaseSection(const Odds& odds);
    void AddFeaturedSection(const Odds& odds);
};

}  // namespace ui
