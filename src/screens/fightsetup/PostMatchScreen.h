#pragma once

#include "economy/brokerage/ExchangeResult.h"
#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "ui/modals/ModalBase.h"
#include "ui/widgets/brokerage/BrokerageLists.h"
#include "ui/widgets/stats/StatGrid.h"

namespace heroes {
class CharactersManager;
}

namespace ui {

/// How a fight has ended for the player.
class PostMatchScreenData : public ScreenData {
public:
    PostMatchScreenData();

    UI_PROP(bool, DidWin)
    // Pictures of the player's heroes: who began the fight, and who began it on the bench.
    UI_PROP(std::string, LeftCharacterPose)
    UI_PROP(std::string, RightCharacterPose)
    /// The server is still being told of the fight.
    UI_PROP(bool, IsFinalizing)

    /// May be null.
    const economy::ExchangeResultPtr& Transaction() const { return _transaction; }
    void SetTransaction(economy::ExchangeResultPtr transaction);
    void SetPosesFromTeam(const heroes::CharactersManager& heroes,
                          const trov::assets::fighting::common::encounters::FightResolveTeam& team);

    /// What `Transaction` gives, a little after that is set.
    const std::shared_ptr<BrokerageListData> Rewards = std::make_shared<BrokerageListData>();
    bool OpponentLeftMatch = false;

private:
    economy::ExchangeResultPtr _transaction;
};

/// The end of every fight: the result with its rewards. Continue shows what else the fight has
/// brought, and leads out of it; nothing else does.
class PostMatchScreen : public Screen<PostMatchScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;

protected:
    void OnInit() override;
    void Bind() override;
    void Dispose() override;

private:
    void OnContinue();

    bool _isLeaving = false;  // the player has seen it all
};

/// The numbers of the last fight.
class PostMatchDetails : public ModalBase {
public:
    ScreenDataPtr MakeData() const override;

protected:
    void OnInit() override;
};

}  // namespace ui
