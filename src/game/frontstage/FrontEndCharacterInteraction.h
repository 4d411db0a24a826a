#pragma once

#include <memory>
#include <string_view>

namespace game {

class FrontEndStageLocator;

/// Handles touches of the hero at one locator of a stage. It is active as long as it exists.
class FrontEndCharacterInteraction {
public:
    virtual ~FrontEndCharacterInteraction() = default;

    /// Creates an interaction by its class name. Logs an error and returns null if there is no such
    /// class. `locator` must outlive the interaction.
    static std::unique_ptr<FrontEndCharacterInteraction> TryCreateInstance(
        std::string_view type, FrontEndStageLocator& locator);
};

}  // namespace game
