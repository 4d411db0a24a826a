/*
 * Shows the results of an exchange, or reports completion at once if there are none.
 * `ShowIfPresentableAsync` first asks the builder whether there is anything to show and only then
 * opens the overlay. `Bind` builds the steps and hands them to a runner; the runner's end, a
 * missing sequence and an error all lead to `Complete`.
 */
#include "screens/brokerage/BrokerageScreen.h"

#include "engine/device/Log.h"
#include "screens/brokerage/BrokerageSequenceRunner.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/banners/Banner.h"

namespace ui {

namespace {

/// Calls `OnSequenceComplete` only once, even if the same data is shown again.
void TellCompletion(BrokerageData& data) {
    // The callback is emptied before it is called, so it isn't called twice if it shows the same
    // data again itself.
    const auto completed = std::exchange(data.OnSequenceComplete, {});
    if (completed) completed(data.Transaction);
}

}  // namespace

BrokerageData::BrokerageData(economy::ExchangeResultPtr transaction)
    : Transaction(std::move(transaction)) {
    ClickBlockerToDismiss = false;
    IgnoreDuplicates = false;  // each exchange has its own results
}

// Takes the pointer by value, so the coroutine keeps the data alive while it is suspended.
base::Task<bool> BrokerageScreen::ShowIfPresentableAsync(std::shared_ptr<BrokerageData> data) {
    bool isPresentable = false;
    try {
        isPresentable = co_await BrokerageSequenceBuilder::HasPresentableContent(
            data->Transaction, {.EntryFilter = data->EntryFilter});
    } catch (...) {
        // After an error `isPresentable` is still false, so the owner is told of the completion
        // below instead of waiting forever.
        engine::Log::Exception(std::current_exception(), "Showing the result of an exchange");
    }
    auto* const screens = ScreenManager::Instance();
    if (isPresentable && screens) {
        screens->ShowOverlay<BrokerageScreen>(data);
        co_return true;
    }
    TellCompletion(*data);
    co_return false;
}

void BrokerageScreen::ShowIfPresentable(std::shared_ptr<BrokerageData> data) {
    base::FireAndForget(ShowIfPresentableAsync(std::move(data)));
}

void BrokerageScreen::Bind() {
    Data()->OnBackOverride = WhileAlive(*this, [this] {
        // Until the steps are ready there is no runner, and the back button does nothing.
        if (_runner) _runner->GoBack();
    });
    std::vector<economy::BrokerageStepPtr> presteps;
    // The check in `ShowIfPresentableAsync` doesn't know of this step, so a title alone doesn't
    // open the screen.
    if (!Data()->Title.empty()) {
        presteps.push_back(std::make_shared<const BrokerageSequenceSteps::TitleStep>(
            Data()->Title, Data()->SubTitle));
    }
    // The filter must be the same as in that check, or the screen could open with no steps to
    // show.
    const auto sequence = base::ToObservable(BrokerageSequenceBuilder::CreateSequence(
        Data()->Transaction, {.EntryFilter = Data()->EntryFilter}, std::move(presteps)));
    AddSubscription(OnTransitionCompleteWith(sequence).Subscribe(
        [this](const std::shared_ptr<economy::BrokerageSequence>& steps) {
            if (!steps) return Complete();
            _runner = std::make_shared<BrokerageSequenceRunner>(MustQ<Banner>(*this), steps);
            _runner->Start([this](const auto&) { Complete(); });
        },
        [this](const std::exception_ptr& error) {
            engine::Log::Exception(error, "Showing the result of an exchange");
            Complete();
        }));
}

void BrokerageScreen::Complete() {
    // Keeps the data beyond `Close`. The callback comes last, so it can open another screen
    // without this one being closed after it.
    const auto data = Data();
    Close();
    TellCompletion(*data);
}

std::shared_ptr<engine::Sequence> BrokerageScreen::ShowSequence(Callback done, Direction) {
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.15f));
    sequence->OnComplete = std::move(done);
    return sequence;
}

std::shared_ptr<engine::Sequence> BrokerageScreen::HideSequence(Callback done, Direction) {
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0, MustQ<Banner>(*this).Hide());
    sequence->OnComplete = std::move(done);
    return sequence;
}

void BrokerageScreen::Dispose() {
    // The runner was given the banner of this screen, so it is released before the base class
    // cleans up.
    _runner = nullptr;
    Screen::Dispose();
}

}  // namespace ui
