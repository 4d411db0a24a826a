/*
 * Holds the one settings record, created with its defaults on first use.
 */
#include "engine/graphics/QualitySettings.h"

namespace engine {

QualitySettings& QualitySettings::Current() {
    static QualitySettings settings;
    return settings;
}

}  // namespace engine
