#pragma once

#include "drop/assets/weightedpick/client/weightedpick.pb.h"
#include "screens/summon/GachaData.h"
#include "ui/modals/ModalBase.h"

namespace ui {

/// How likely each hero of a summon is: in "base" a row for each rarity with all its heroes, and
/// in "featured" the portraits of those whom the summon is about.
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
