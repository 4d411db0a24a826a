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

/// The content of the home screens: sections with columns of tiles, and the buttons beside them.
/// Texts are empty if they are missing.
namespace engagement {

/// A slot in a column, and the tile that belongs there.
class IPanelLoadInfo {
public:
    virtual ~IPanelLoadInfo() = default;
    /// The type that determines the tile's document.
    virtual std::string PanelType() const = 0;
    virtual std::string PanelID() const = 0;
    /// The key by which the game assigns a tile to the slot; empty for a fixed tile.
    virtual std::string Dynamic() const = 0;
    virtual std::string RedDotKey() const = 0;
};

/// The content of a tile. In addition to the tiles of the config data, screens define kinds of
/// their own.
class IPanel : public IPanelLoadInfo, public platform::IWithChanges<IPanel> {
public:
    virtual std::string ID() const = 0;
    virtual std::string Title() const = 0;
    virtual std::string Subtitle() const = 0;
    virtual std::string Info() const = 0;
    virtual std::string Description() const = 0;
    /// Null if there is none.
    virtual std::shared_ptr<const presentation::assets::images::client::ParallaxImage> Image()
        const = 0;
    virtual bool IsLocked() const = 0;
    virtual base::Observable<bool> IsLockedAsObservable() const = 0;
    virtual bool IsBlank() const = 0;
    /// The link opened by a tap.
    virtual std::string CallToAction() const = 0;
};

using PanelPtr = std::shared_ptr<const IPanel>;

/// A tile from the config data. There is one object for each id, which always has the latest data.
/// If the id disappears from the config data, the object keeps its last data.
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

    /// Called by the manager with the tile's current config data.
    void OnAsset(std::shared_ptr<const Panel> asset);

private:
    const std::string _id;
    std::shared_ptr<const Panel> _asset;
    const base::BehaviorSubject<bool> _isLocked;
};

struct Column {
    std::string ID;
    int32_t Priority = 0;
    /// The column's tiles from top to bottom. Tiles assigned by the game are of type `IPanel`.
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
    /// If the button is locked, a press shows a tooltip with these texts.
    bool IsLocked() const;
    const std::string& LockedTitle() const;
    const std::string& LockedDescription() const;
    /// The link opened by a press.
    const std::string& CallToAction() const;
    const std::string& Location() const;
    const std::string& Style() const;
    const std::string& Accent() const;
};

using SideNavPtr = std::shared_ptr<const SideNav>;

/// Groups the buttons by location. The groups are in the order of their first buttons.
std::vector<std::vector<SideNavPtr>> GroupByLocation(const std::vector<SideNavPtr>& sideNavs);

}  // namespace engagement
