#pragma once

#include <memory>
#include <string_view>

namespace game {

class FrontEndStageLocator;

/// What touches do with the hero at one place of a stage, for as long as it lives.
class FrontEndCharacterInteraction {
public:
    virtual ~FrontEndCharacterInteraction() = default;

    /// By the name of its class; null, after an error in the log, for one that there isn't. The
    /// place must outlive it.
    static std::unique_ptr<FrontEndCharacterInteraction> TryCreateInstance(
        std::string_view type, FrontEndStageLocator& locator);
};

}  // namespace game
