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

/// The result of a fight, as the player sees it.
class PostMatchScreenData : public ScreenData {
public:
    PostMatchScreenData();

    UI_PROP(bool, DidWin)
    // Pictures of the player's heroes: the one who began the fight, and the one who began it on the
    // bench.
    UI_PROP(std::string, LeftCharacterPose)
    UI_PROP(std::string, RightCharacterPose)
    /// True while the result is being sent to the server.
    UI_PROP(bool, IsFinalizing)

    /// May be null.
    const economy::ExchangeResultPtr& Transaction() const { return _transaction; }
    void SetTransaction(economy::ExchangeResultPtr transaction);
    void SetPosesFromTeam(const heroes::CharactersManager& heroes,
                          const trov::assets::fighting::common::encounters::FightResolveTeam& team);

    /// The rewards in `Transaction`. They are loaded asynchronously after it is set.
    const std::shared_ptr<BrokerageListData> Rewards = std::make_shared<BrokerageListData>();
    bool OpponentLeftMatch = false;

private:
    economy::ExchangeResultPtr _transaction;
};

/// The result and the rewards at the end of every fight. The continue button first shows what else
/// the fight has brought, and then leaves it. There is no other way out.
class PostMatchScreen : public Screen<PostMatchScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;

protected:
    void OnInit() override;
    void Bind() override;
    void Dispose() override;

private:
    void OnContinue();

    bool _isLeaving = false;  // set once the player has seen everything
};

/// Shows the statistics of the last fight.
class PostMatchDetails : public ModalBase {
public:
    ScreenDataPtr MakeData() const override;

protected:
    void OnInit() override;
};

}  // namespace ui
