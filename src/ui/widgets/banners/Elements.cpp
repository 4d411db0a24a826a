/*
 * Registers the banner widgets with the toolkit's element registry in a single call.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/banners/Banner.h"
#include "ui/widgets/banners/BannerBackground.h"
#include "ui/widgets/banners/BannerBodies.h"
#include "ui/widgets/banners/BannerContents.h"
#include "ui/widgets/banners/BannerScreen.h"

namespace ui {

void RegisterBannerElements(toolkit::ElementRegistry& registry) {
    // `BannerBody` and `BannerContent` are missing because they are bases that can't be created by
    // themselves. A new concrete banner element has to be added here.
    registry.Add<Banner, BannerBackground, BannerBase, BannerBattleStats, BannerChestRewards,
                 BannerChooseHero, BannerChooseRewards, BannerFeatureUnlock, BannerIcon,
                 BannerRewards, BannerScreen, BannerTitle, BannerUpgradeStats, HalftoneShape1,
                 RankUpBanner, ScreenBanner, TitleBanner, UpgradeStatsBanner>();
}

}  // namespace ui
