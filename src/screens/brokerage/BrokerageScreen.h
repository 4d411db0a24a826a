#pragma once

#include "screens/brokerage/BrokerageSequenceBuilder.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/screens/ScreenStateInfo.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

class BrokerageSequenceRunner;

struct BrokerageData : ScreenData {
    using Completed = std::function<void(const economy::ExchangeResultPtr& transaction)>;

    explicit BrokerageData(economy::ExchangeResultPtr transaction = {});

    economy::ExchangeResultPtr Transaction;  ///< nothing is shown if null
    std::string Title, SubTitle;             ///< shown first, if there is a title
    /// Called once the player has seen everything, or if there was nothing to show.
    Completed OnSequenceComplete;
    BrokerageSequenceBuilder::Filter EntryFilter;  ///< if unset, all entries are shown
};

/// Shows the results of an exchange step by step.
class BrokerageScreen : public Screen<BrokerageData> {
public:
    /// Opens the screen if there is anything to show, and returns whether there was. Doesn't wait
    /// for the player to finish.
    static base::Task<bool> ShowIfPresentableAsync(std::shared_ptr<BrokerageData> data);
    static void ShowIfPresentable(std::shared_ptr<BrokerageData> data);

    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;
    void Dispose() override;

private:
    void Complete();

    std::shared_ptr<BrokerageSequenceRunner> _runner;
    Animation _animShowHide{*this};
};

}  // namespace ui
