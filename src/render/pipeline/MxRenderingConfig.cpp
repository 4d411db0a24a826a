/*
 * Defines the single shared config, which starts with the header's defaults.
 */
#include "render/pipeline/MxRenderingConfig.h"

namespace render {

MxRenderingConfig MxRenderingConfig::Instance;

}  // namespace render
