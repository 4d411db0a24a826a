#pragma once

#include "modes/fighting/CharacterWithHealth.h"
#include "trov/assets/trials/client/trials.pb.h"
#include "trov/services/trials/game/v1/trials.pb.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/brokerage/BrokerageLists.h"

namespace ui {

/// The reward for clearing a tier.
class TrialRewardNodeData : public VisualElementData {
public:
    const std::shared_ptr<BrokerageListData> Rewards = std::make_shared<BrokerageListData>();

    bool HasAny() const { return HasRewards() || HasClearPoints(); }

    UI_PROP(bool, HasRewards)
    UI_PROP(bool, HasSeveral)
    UI_PROP(bool, IsClaimed)  ///< the rewards; they can only be claimed once
    UI_PROP(int64_t, ClearPoints)
    UI_PROP(std::string, PointsIconAddressable)

    UI_PROP(bool, HasClearPoints)
    UI_PROP(std::string, ClearPointsText)

protected:
    void OnSet() override;
};
using TrialRewardNodePtr = std::shared_ptr<TrialRewardNodeData>;

/// The last node of a trial's ladder, which shows the reward for the tier.
class TrialRewardNode final : public VisualElementWithSubscriptionsOf<TrialRewardNodeData> {
protected:
    void Bind() override;
};

enum class TrialLadderNodeState : int32_t { Locked, Current, Complete };

/// A fight of a tier.
struct TrialLadderNodeData {
    using OpponentInfo = trov::assets::trials::client::OpponentInfo;

    int32_t Index = 0;
    TrialLadderNodeState State = TrialLadderNodeState::Locked;
    bool IsBoss = false;
    /// The opponents chosen by the server, the main one first; empty until they are known.
    modes::CharactersWithHealth Opponents;
    /// The configured description of the opponents, shown until then; may be null.
    const OpponentInfo *Build = nullptr, *BuildBench = nullptr;

    bool IsDuo() const { return Opponents.size() > 1 || (Opponents.empty() && BuildBench); }
};

/// Shows a tier of a trial as a row: its fights, of which the last is the boss fight, and the
/// reward for clearing the tier. The next fight is centered and can be tapped.
class TrialLadder final : public VisualElementWithSubscriptions {
public:
    using TierInfo = trov::assets::trials::client::TierInfo;
    using TrialState = trov::services::trials::game::v1::TrialState;

    /// Called with the index of the tapped fight on the ladder.
    std::function<void(int32_t index)> OnNodeClicked;

    /// Does nothing if the fights are already shown. `tier` may be null.
    void SetFights(const TierInfo* tier, const TrialState& state, const TrialRewardNodePtr& reward);
    void SetNodesInteractive(bool interactive);

protected:
    void Bind() override;
    void OnDetach() override;

private:
    std::vector<TrialLadderNodeData> Nodes() const;
    void Rebuild();
    void AddNode(const TrialLadderNodeData& node);
    void AddReward(bool isCleared);
    Element& AddSlot(const std::string& name, const std::string& className);
    Element& AddConnector(const std::string& to, bool isTravelled);
    /// Lets the nodes appear one after the other, faster and faster.
    void Reveal();
    void CentreOnCurrent();

    Element* _nodes = nullptr;
    Element* _current = nullptr;  ///< the next fight
    TierInfo _tier;
    TrialState _fights;  ///< only `fights` is set
    TrialRewardNodePtr _reward;
    base::Subscription _rewardChanges;
    bool _isInteractive = true;
    toolkit::ItemPtr _centre;
    Animation _reveal{*this};
};

}  // namespace ui
