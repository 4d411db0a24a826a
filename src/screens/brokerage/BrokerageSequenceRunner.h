#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "screens/brokerage/BrokerageSequenceBuilder.h"
#include "ui/widgets/banners/BannerData.h"

namespace toolkit {
class ScheduledItem;
}

namespace ui {

class Banner;

/// Plays the steps of a sequence on a banner. Titles and levels go on by themselves, a choice once
/// the server has it, all else when the player says so. Made with `std::make_shared`; it doesn't
/// outlive the banner.
class BrokerageSequenceRunner : public std::enable_shared_from_this<BrokerageSequenceRunner> {
public:
    BrokerageSequenceRunner(Banner& banner, std::shared_ptr<economy::BrokerageSequence> sequence)
        : _banner(banner), _sequence(std::move(sequence)) {}
    ~BrokerageSequenceRunner();

    void Start(economy::BrokerageSequence::OnComplete done);
    /// What the back button means: as the continue button, where there is one.
    void GoBack();

private:
    using ChoiceStepPtr = std::shared_ptr<const BrokerageSequenceSteps::ChoiceStep>;

    void StartStep(const economy::BrokerageStepPtr& step);
    void OnNextStep();
    void AdvanceAfter(int milliseconds);
    void ShowOverflow(const economy::PresentationEntries& entries);
    void ShowChoice(const ChoiceStepPtr& step, const economy::PresentationEntries& choices,
                    bool canLeave);
    base::Task<> Claim(const ChoiceStepPtr& step, const economy::PresentationEntries& choices);
    /// With the button that leads on.
    BannerData NewData();
    /// Calls back with what the player sees of the step, or goes on where that is nothing.
    void Convert(const economy::BrokerageStepPtr& step,
                 std::function<void(const economy::PresentationEntries&)> show);
    /// The action does nothing once the runner is gone, or at another step.
    template <class F>
    auto InThisStep(F action) {
        using Result = std::invoke_result_t<F&>;
        return [weak = weak_from_this(), step = _step, action = std::move(action)]() -> Result {
            const auto self = weak.lock();
            return self && self->_step == step ? action() : Result();
        };
    }

    Banner& _banner;
    const std::shared_ptr<economy::BrokerageSequence> _sequence;
    std::shared_ptr<toolkit::ScheduledItem> _advance;
    std::vector<int> _selected;
    bool _canContinue = false;
    int _step = 0;
};

}  // namespace ui
