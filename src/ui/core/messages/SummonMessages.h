/*
 * Carries the requests behind a summon: buying it, downloading the heroes received, and
 * controlling the stages and timelines that present it. `TrovSummonMessage` also implements the
 * error interfaces, through which shared error handling can reach its callbacks without knowing
 * the concrete message. The result given to its `OnComplete` has the type that
 * `TrovSummonDownloadCharacters` takes, so a sender can pass it straight on. Stages and timelines
 * are named by strings, which must match between the messages that refer to the same one.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "economy/brokerage/BrokeragePresentation.h"
#include "economy/brokerage/ExchangeResult.h"
#include "trov/assets/summoning/client/summoning.fwd.h"
#include "ui/core/messages/ErrorContexts.h"
#include "ui/foundation/screens/IUIMessage.h"

namespace downloads {
// A declaration is enough here, since the handle is only named inside a `shared_ptr`. Code that
// reads the handle needs its full definition.
class DownloadHandle;
}

namespace ui {

/// One of the prices of a summon, as shown to the player.
struct SummoningPricingData {
    std::string Id;
    economy::PresentationEntryPtr Pricing;
    // Stays 0 until the code that fills in the pricing sets it.
    int32_t NumPicks = 0;
    economy::BrokerageEntryPtr BrokerageEntry;
};

/// Summons heroes.
struct TrovSummonMessage : IUIMessage,
                           INsfReplayable,
                           IRPCErrorMessage,
                           INsfErrorMessage,
                           ISummonNotAvailableErrorMessage {
    using SummonPtr = std::shared_ptr<const trov::assets::summoning::client::Summon>;

    /// `onError` may be called twice for the same failure: immediately, and when the player has
    /// been told. If the player lacks the funds, they are asked whether to buy what is missing. If
    /// they do, the message is sent again; if not, `onNSFCancel` is called.
    TrovSummonMessage(SummonPtr summon, SummoningPricingData pricing,
                      std::function<void(const economy::ExchangeResultPtr&)> onComplete,
                      std::function<void()> onError, std::function<void()> onNSFCancel,
                      std::function<void()> onSummonNotAvailableError)
        : Summon(std::move(summon)),
          Pricing(std::move(pricing)),
          OnComplete(std::move(onComplete)),
          OnError(std::move(onError)),
          _onNSFCancel(std::move(onNSFCancel)),
          _onSummonNotAvailableError(std::move(onSummonNotAvailableError)) {}

    // Returns the public `OnError` field itself, so assigning that field later also changes what
    // error handling calls. The reference is valid only as long as the message exists.
    const std::function<void()>& OnRPCError() const override { return OnError; }
    const std::function<void()>& OnNSFCancel() const override { return _onNSFCancel; }
    const std::function<void()>& OnSummonNotAvailableError() const override {
        return _onSummonNotAvailableError;
    }

    SummonPtr Summon;
    SummoningPricingData Pricing;
    std::function<void(const economy::ExchangeResultPtr&)> OnComplete;
    // Has to tolerate a second call for the same failure. If it lowered a counter of pending
    // summons from 1, for example, the second call would leave it at -1.
    std::function<void()> OnError;

private:
    // Unlike `OnError`, these two are fixed by the constructor and can be reached from outside
    // only through the getters. Neither has a default argument, so a sender without a reaction
    // passes `{}`.
    std::function<void()> _onNSFCancel;
    std::function<void()> _onSummonNotAvailableError;
};

/// Downloads the assets of the heroes that the player has received in a transaction.
struct TrovSummonDownloadCharacters : IUIMessage {
    using Started = std::function<void(const std::shared_ptr<const downloads::DownloadHandle>&)>;

    // The completion callback comes first because only `onStarted` is optional. The fields are
    // declared the other way round, and the initializers follow the fields, as members are
    // initialized in the order of their declaration.
    TrovSummonDownloadCharacters(economy::ExchangeResultPtr transaction,
                                 std::function<void(bool succeeded)> onComplete,
                                 Started onStarted = {})
        : Transaction(std::move(transaction)),
          OnStarted(std::move(onStarted)),
          OnComplete(std::move(onComplete)) {}
    economy::ExchangeResultPtr Transaction;
    Started OnStarted;
    // Also receives failures, as false, so don't take the call itself as proof that the assets are
    // there.
    std::function<void(bool succeeded)> OnComplete;
};

/// Loads a stage and switches to it.
struct TrovSummonLoadStage : IUIMessage {
    explicit TrovSummonLoadStage(std::string stageAddressable, std::function<void()> callback = {})
        : StageAddressable(std::move(stageAddressable)), Callback(std::move(callback)) {}
    std::string StageAddressable;
    std::function<void()> Callback;
};

// Has no callback, so the sender isn't told through this message when the stage is ready.
// `TrovSummonLoadStage` offers one.
struct TrovSummonPreloadStage : IUIMessage {
    explicit TrovSummonPreloadStage(std::string stageAddressable)
        : StageAddressable(std::move(stageAddressable)) {}
    std::string StageAddressable;
};

// Takes a list, so several stages can be released with one message. A single stage still has to be
// wrapped in a vector.
struct TrovSummonUnloadStages : IUIMessage {
    explicit TrovSummonUnloadStages(std::vector<std::string> stageAddressables)
        : StageAddressables(std::move(stageAddressables)) {}
    std::vector<std::string> StageAddressables;
};

struct TrovSummonSwitchStage : IUIMessage {
    // Without arguments, this asks for the stage named "default". To add a callback for that
    // stage, the name has to be written out.
    explicit TrovSummonSwitchStage(std::string stageAddressable = "default",
                                   std::function<void()> onComplete = {})
        : StageAddressable(std::move(stageAddressable)), OnComplete(std::move(onComplete)) {}
    std::string StageAddressable;
    std::function<void()> OnComplete;
};

struct TrovSummonPlayTimeline : IUIMessage {
    TrovSummonPlayTimeline(std::string timelineName, std::function<void()> onComplete)
        : TimelineName(std::move(timelineName)), OnComplete(std::move(onComplete)) {}
    std::string TimelineName;
    std::function<void()> OnComplete;
};

// Refers to the timeline by the same name that was given to `TrovSummonPlayTimeline`, and carries
// no callback of its own.
struct TrovSummonStopTimeline : IUIMessage {
    explicit TrovSummonStopTimeline(std::string timelineName)
        : TimelineName(std::move(timelineName)) {}
    std::string TimelineName;
};

/// Opens a summon screen, for debugging.
struct TrovSummonOpenScreenDebugMessage : IUIMessage {
    enum class ActionType : int32_t { ForceSilhouetteReveal };
    explicit TrovSummonOpenScreenDebugMessage(ActionType type) : Type(type) {}
    ActionType Type;
};

}  // namespace ui
