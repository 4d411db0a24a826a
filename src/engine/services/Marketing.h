#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {

/// Tells advertisers where players came from, how far they get and what they buy. Main thread only,
/// but the device id may arrive on any thread.
class Marketing {
public:
    virtual ~Marketing() = default;

    /// Returns the device's own implementation, or the one that was passed to `SetCurrent`. Passing
    /// null restores the device's own. On a desktop, nothing is reported to anyone.
    static Marketing& Current();
    static void SetCurrent(std::shared_ptr<Marketing> marketing);

    /// `onDeviceId` gets the id by which advertisers know the device, and again each later one.
    virtual void Initialize(std::function<void(std::string)> onDeviceId) = 0;
    virtual void SetUser(const std::string& playerId) = 0;
    virtual void SetAge(int age) = 0;
    /// Sets whether the player allows advertisers to track the device.
    virtual void SetTracking(bool allowed) = 0;
    /// Stops collecting data, because the player is a child.
    virtual void RestrictToChild() = 0;
    /// Reports that the player has paid for a product in the phone's store.
    virtual void ReportPurchase(const std::string& productId, const std::string& transactionId,
                                double price, const std::string& currency) = 0;
    /// Reports that the player has completed a tutorial.
    virtual void ReportTutorial(const std::string& id) = 0;
};

}  // namespace engine
