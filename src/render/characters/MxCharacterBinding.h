#pragma once

#include <optional>
#include <string>

#include "engine/core/FieldTypes.h"
#include "render/pipeline/MxValkFormat.h"

namespace render {

/// Has a name by which a character gives it values of its own. The name doesn't change once it has
/// been asked for.
struct MxCharacterBinding {
    std::string bindingName;

    /// 0 for an empty name. Capitals don't count.
    std::uint64_t Fingerprint() const {
        if (!_fingerprint) _fingerprint = MxValkBinding::GetStringFingerprint64(bindingName);
        return *_fingerprint;
    }

private:
    mutable std::optional<std::uint64_t> _fingerprint;
};

}  // namespace render
