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

    economy::ExchangeResultPtr Transaction;  ///< none shows nothing
    std::string Title, SubTitle;             ///< with a title, both come first
    /// Once the player has seen it all, or there was nothing to see.
    Completed OnSequenceComplete;
    BrokerageSequenceBuilder::Filter EntryFilter;  ///< none shows them all
};

/// Shows what an exchange has brought, step by step.
class BrokerageScreen : public Screen<BrokerageData> {
public:
    /// Whether there was anything to show. It doesn't wait for the player.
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
