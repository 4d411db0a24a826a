#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/Operators.h"
#include "landing/assets/home/client/home.fwd.h"
#include "platform/data/Asset.h"
#include "platform/statestore/WithChanges.h"
#include "presentation/assets/images/client/parallax.fwd.h"

/// What the home screens show: sections of columns, in which tiles stand below each other, and the
/// buttons beside them. Texts are empty where there are none.
namespace engagement {

/// A place in a column, and what is to stand there.
class IPanelLoadInfo {
public:
    virtual ~IPanelLoadInfo() = default;
    /// The type by which the screens choose the tile's document.
    virtual std::string PanelType() const = 0;
    virtual std::string PanelID() const = 0;
    /// The key by which the game chooses what stands there; empty for a fixed place.
    virtual std::string Dynamic() const = 0;
    virtual std::string RedDotKey() const = 0;
};

/// What a tile shows. Screens have kinds of their own beside those of the config data.
class IPanel : public IPanelLoadInfo, public platform::IWithChanges<IPanel> {
public:
    virtual std::string ID() const = 0;
    virtual std::string Title() const = 0;
    virtual std::string Subtitle() const = 0;
    virtual std::string Info() const = 0;
    virtual std::string Description() const = 0;
    /// Null for none.
    virtual std::shared_ptr<const presentation::assets::images::client::ParallaxImage> Image()
        const = 0;
    virtual bool IsLocked() const = 0;
    virtual base::Observable<bool> IsLockedAsObservable() const = 0;
    virtual bool IsBlank() const = 0;
    /// The link that a tap follows.
    virtual std::string CallToAction() const = 0;
};

using PanelPtr = std::shared_ptr<const IPanel>;

/// A tile of the config data. There is one for each id, which follows the newest data; it stays,
/// with the last that was there, when its id is gone from them.
class PanelWithState : public IPanel, public std::enable_shared_from_this<PanelWithState> {
public:
    using Panel = landing::assets::home::client::Panel;

    explicit PanelWithState(std::string id);

    std::string ID() const override { return _id; }
    std::string PanelID() const override { return _id; }
    std::string PanelType() const override;
    std::string Dynamic() const override;
    std::string RedDotKey() const override;
    std::string Title() const override;
    std::string Subtitle() const override;
    std::string Info() const override;
    std::string Description() const override;
    std::shared_ptr<const presentation::assets::images::client::ParallaxImage> Image()
        const override;
    bool IsLocked() const override { return _isLocked.Value(); }
    base::Observable<bool> IsLockedAsObservable() const override { return _isLocked; }
    bool IsBlank() const override;
    std::string CallToAction() const override;
    base::Observable<PanelPtr> Changed() const override;

    /// Called by the manager when the config data have the tile.
    void OnAsset(std::shared_ptr<const Panel> asset);

private:
    const std::string _id;
    std::shared_ptr<const Panel> _asset;
    const base::BehaviorSubject<bool> _isLocked;
};

struct Column {
    std::string ID;
    int32_t Priority = 0;
    /// The column's tiles from top to bottom. One that the game has chosen is an `IPanel`.
    std::vector<std::shared_ptr<const IPanelLoadInfo>> Panels;
};

struct Section {
    std::string ID;
    int32_t Priority = 0;
    std::string Title;
    bool InBar = false;
    std::vector<Column> Columns;
};

struct Layout {
    std::vector<Section> Sections;
};

using LayoutPtr = std::shared_ptr<const Layout>;

/// A button beside the tiles.
class SideNav : public platform::WrappedAsset<landing::assets::home::client::SideNav> {
public:
    static constexpr char LocationLeft[] = "left";
    static constexpr char LocationRight[] = "right";
    static constexpr char LocationBottom[] = "bottom";

    using WrappedAsset::WrappedAsset;

    const std::string& ID() const;
    int32_t Priority() const;
    const std::string& Label() const;
    const std::string& Icon() const;
    /// Whether the entry is locked: a press shows a tooltip with these texts.
    bool IsLocked() const;
    const std::string& LockedTitle() const;
    const std::string& LockedDescription() const;
    /// The link that a press follows.
    const std::string& CallToAction() const;
    const std::string& Location() const;
    const std::string& Style() const;
    const std::string& Accent() const;
};

using SideNavPtr = std::shared_ptr<const SideNav>;

/// A group for each place that has any, in the order of their first ones.
std::vector<std::vector<SideNavPtr>> GroupByLocation(const std::vector<SideNavPtr>& sideNavs);

}  // namespace engagement
