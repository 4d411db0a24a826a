#include "ui/Elements.h"

#include "engine/core/Template.h"
#include "toolkit/look/Documents.h"
#include "ui/boot/Elements.h"
#include "ui/brokerage/Elements.h"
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
#include "ui/fightsetup/Elements.h"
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
#include "ui/fte/Elements.h"
#include "ui/heroes/Elements.h"
#include "ui/home/Elements.h"
#include "ui/home/inbox/Elements.h"
#include "ui/hud/Elements.h"
#include "ui/hud/EntityInWorld.h"
#include "ui/hud/Hud.h"
#include "ui/modals/Elements.h"
#include "ui/prototype/Elements.h"
#include "ui/pvp/Elements.h"
#include "ui/system/Elements.h"
#include "ui/widgets/Elements.h"

namespace ui {

void RegisterElements(toolkit::ElementRegistry& registry) {
    registry.Add<AsyncImage, AsyncImageCacheStats, Background, BasicReadinessStatusHandler,
                 BlurElement, ContentParallaxer, Header, HudSection, IconBase, LocalizedLabel,
                 SafeAreaContentFitter, SafeAreaHandler, TextFlyUp, ToastrContainer>();
    registry.Add<ItemFlexView, ItemGridView, ItemHorizontalListView, ItemListView>();
    registry.Add<CostInfo, HeroLoader, InventoryGridIcon, LinearGradientElement, ScreenLoader,
                 TrovBackground, TrovGradient, VisualElementWithLayers>();
    registry.AddBinding<DataSourceChangedBinding>();
    registry.AddBinding<ListDisplayBinding>();
    RegisterBootElements(registry);
    RegisterBrokerageScreens(registry);
    RegisterDrawerElements(registry);
    RegisterFightSetupElements(registry);
    RegisterHeroCardElements(registry);
    RegisterHomeElements(registry);
    RegisterHudElements(registry);
    RegisterInboxElements(registry);
    RegisterModalElements(registry);
    RegisterPrototypeElements(registry);
    RegisterPvPElements(registry);
    RegisterSystemElements(registry);
    RegisterTutorialElements(registry);
    RegisterWidgetElements(registry);
}

void RegisterComponents() {
    engine::ComponentClasses::Add<AddressableLoadIndicator, AudioManager, ConstantPixelPanelScaler,
                                  DontDestroyThisOnLoad, EntityInWorld, Hud, HudBottom, HudLeft,
                                  HudRight, HudTop, NotificationPulseManager, ScreenManager,
                                  ToastrService, UIDocument, UIEventPlayer_WIP, UIManager,
                                  UIMultiClickDelay, UIVFXController>();
    engine::ComponentClasses::Add<BackgroundAnimator, FullScreenBgSprite, LayeredSphereBackground,
                                  PreVizParallaxer, SummonBackgroundAnimator, WorldEdgeAnchor>();
}

}  // namespace ui
