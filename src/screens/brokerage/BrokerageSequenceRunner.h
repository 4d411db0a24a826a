#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "screens/brokerage/BrokerageSequenceBuilder.h"
#include "ui/widgets/banners/BannerData.h"

namespace toolkit {
class ScheduledItem;
}

namespace ui {

class Banner;

/// Plays the steps of a sequence on a banner. Titles and level-ups advance after a time, choices
/// when the server has accepted them, and all other steps when the player continues. Must be
/// created with `std::make_shared`, and must not outlive the banner.
class BrokerageSequenceRunner : public std::enable_shared_from_this<BrokerageSequenceRunner> {
public:
    BrokerageSequenceRunner(Banner& banner, std::shared_ptr<economy::BrokerageSequence> sequence)
        : _banner(banner), _sequence(std::move(sequence)) {}
    ~BrokerageSequenceRunner();

    void Start(economy::BrokerageSequence::OnComplete done);
    /// Handles the back button: does the same as the continue button, if there is one.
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
    /// Returns banner data with a continue button.
    BannerData NewData();
    /// Passes the step's entries to `show` once they are converted for display, or advances if
    /// there are none.
    void Convert(const economy::BrokerageStepPtr& step,
                 std::function<void(const economy::PresentationEntries&)> show);
    /// Wraps `action` so that it does nothing once the runner is destroyed or at another step.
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
