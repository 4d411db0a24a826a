/*
 * Registers the basic widget classes with the registry that the caller passes in. The classes are
 * given as template arguments, so the compiler has to know each of them here: a new widget needs
 * its header included above as well as its entry in the list.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/base/ComicShape.h"
#include "ui/widgets/base/HalftoneParticles.h"
#include "ui/widgets/base/IconImage.h"
#include "ui/widgets/base/Indicators.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/ParallaxComponent.h"
#include "ui/widgets/base/TrovCircle.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/base/TrovRadialnputMeter.h"
#include "ui/widgets/base/TrovShape.h"

namespace ui {

void RegisterBaseElements(toolkit::ElementRegistry& registry) {
    RegisterComicShape();
    registry.Add<CalloutText, ComicShape, HalftoneParticles, IconExtraSmallWithTooltip, IconImage,
                 Level, NotificationBadge, ParallaxComponent, ProgressIndicator, Subheader,
                 TrovImage, TrovCircle, TrovRadialnputMeter, TrovShape>();
}

}  // namespace ui
