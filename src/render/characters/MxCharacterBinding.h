#pragma once

#include <optional>
#include <string>

#include "engine/core/FieldTypes.h"
#include "render/pipeline/MxValkFormat.h"

namespace render {

/// Base of objects to which a character can supply its own values by name. The name must not change
/// after the first call of `Fingerprint`.
struct MxCharacterBinding {
    std::string bindingName;

    /// Returns 0 for an empty name. Case-insensitive.
    std::uint64_t Fingerprint() const {
        if (!_fingerprint) _fingerprint = MxValkBinding::GetStringFingerprint64(bindingName);
        return *_fingerprint;
    }

private:
    mutable std::optional<std::uint64_t> _fingerprint;
};

}  // namespace render
