/*
 * Tells the toolkit and the engine which classes of the interface they can create from data.
 * Elements and bindings go into the registry that the caller passes in, while components go into
 * the engine's own list. Each class is given as a template argument, so it needs a declaration
 * from one of the headers above. The drawers, modals and widgets have registration functions of
 * their own, which are called from here.
 */
#include "ui/Elements.h"

#include "engine/core/Template.h"
#include "toolkit/controls/Documents.h"
#include "ui/core/utils/AddressableLoadIndicator.h"
#include "ui/core/utils/CostInfo.h"
#include "ui/core/utils/InventoryGridIcon.h"
#include "ui/core/utils/LinearGradientElement.h"
#include "ui/core/utils/ListDisplayBinding.h"
#include "ui/core/utils/Loaders.h"
#include "ui/core/utils/NotificationPulseManager.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/UIVFXController.h"
#include "ui/core/utils/VisualElementWithLayers.h"
#include "ui/drawers/Elements.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/cache/CacheDiagnostics.h"
#include "ui/foundation/elements/HudSection.h"
#include "ui/foundation/elements/IconBase.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/Readiness.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/foundation/screens/BlurElement.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioManager.h"
#include "ui/foundation/services/UIEventPlayer_WIP.h"
#include "ui/foundation/services/UIManager.h"
#include "ui/foundation/toasts/ToastrService.h"
#include "ui/foundation/tween/ContentParallaxer.h"
#include "ui/foundation/tween/TextFlyUp.h"
#include "ui/frontstage/BackgroundAnimator.h"
#include "ui/frontstage/PreVizParallaxer.h"
#include "ui/frontstage/SummonBackgroundAnimator.h"
#include "ui/modals/Elements.h"
#include "ui/widgets/Elements.h"

namespace ui {

void RegisterElements(toolkit::ElementRegistry& registry) {
    // A new element class has to be added to one of these lists or to the function of its own
    // group. Writing the class alone doesn't make it known to the registry.
    registry.Add<AsyncImage, AsyncImageCacheStats, Background, BasicReadinessStatusHandler,
                 BlurElement, ContentParallaxer, Header, HudSection, IconBase, LocalizedLabel,
                 SafeAreaContentFitter, SafeAreaHandler, TextFlyUp, ToastrContainer>();
    registry.Add<ItemFlexView, ItemGridView, ItemHorizontalListView, ItemListView>();
    registry.Add<CostInfo, HeroLoader, InventoryGridIcon, LinearGradientElement, ScreenLoader,
                 TrovBackground, TrovGradient, VisualElementWithLayers>();
    // Bindings are registered separately from elements, through a call of their own.
    registry.AddBinding<DataSourceChangedBinding>();
    registry.AddBinding<ListDisplayBinding>();
    // These fill the same registry, so one call of this function covers the three groups too. The
    // boot and brokerage elements aren't among them: `RegisterBootElements` and
    // `RegisterBrokerageScreens` have to be called separately.
    RegisterDrawerElements(registry);
    RegisterModalElements(registry);
    RegisterWidgetElements(registry);
}

// Takes no registry, because `ComponentClasses::Add` is called on the class itself rather than on
// an object that the caller provides.
void RegisterComponents() {
    engine::ComponentClasses::Add<AddressableLoadIndicator, AudioManager, ConstantPixelPanelScaler,
                                  DontDestroyThisOnLoad, NotificationPulseManager, ScreenManager,
                                  ToastrService, UIDocument, UIEventPlayer_WIP, UIManager,
                                  UIMultiClickDelay, UIVFXController>();
    engine::ComponentClasses::Add<BackgroundAnimator, FullScreenBgSprite, LayeredSphereBackground,
                                  PreVizParallaxer, SummonBackgroundAnimator, WorldEdgeAnchor>();
}

}  // namespace ui
