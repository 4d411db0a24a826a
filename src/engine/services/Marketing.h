#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {

/// What tells advertisers where players have come from, how far they get and what they buy. Main
/// thread; the device id arrives on any.
class Marketing {
public:
    virtual ~Marketing() = default;

    /// The device's own, or what `SetCurrent` has put in its place until it is given null. A
    /// desktop has none: nothing is told to anybody.
    static Marketing& Current();
    static void SetCurrent(std::shared_ptr<Marketing> marketing);

    /// `onDeviceId` gets the id by which advertisers know the device, and each later one.
    virtual void Initialize(std::function<void(std::string)> onDeviceId) = 0;
    virtual void SetUser(const std::string& playerId) = 0;
    virtual void SetAge(int age) = 0;
    /// Whether the player lets advertisers follow the device.
    virtual void SetTracking(bool allowed) = 0;
    /// The player is a child: no more is collected.
    virtual void RestrictToChild() = 0;
    /// The player has paid for a product of the phone's store.
    virtual void ReportPurchase(const std::string& productId, const std::string& transactionId,
                                double price, const std::string& currency) = 0;
    /// The player is through with a tutorial.
    virtual void ReportTutorial(const std::string& id) = 0;
};

}  // namespace engine
