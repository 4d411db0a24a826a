#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <variant>

#include "base/UtcTime.h"
#include "economy/brokerage/BrokerageEntry.h"
#include "messaging/assets/bulletin/client/bulletin.fwd.h"
#include "messaging/services/bulletin/common/v1/bulletin.fwd.h"
#include "platform/statestore/Staged.h"
#include "platform/statestore/WithChanges.h"
#include "zek/assets/calltoaction/common/calltoaction.fwd.h"

namespace engagement {

// What a mail says, with all variables replaced.

struct SimpleBulletinPresentable {
    std::string Title;
    std::string Body;
};

struct CompoundBulletinPresentable {
    std::string Type;  ///< the name of its category
    std::string Icon;
    std::string Title;
    std::string Subtitle;
    std::string Body;
    std::string ImageUrl;
};

/// How the mail looks; nothing where the config data can't be read.
using BulletinPresentable =
    std::variant<std::monostate, SimpleBulletinPresentable, CompoundBulletinPresentable>;

/// A mail in the player's inbox. The server says which subtemplate it is made of; the config data
/// have that, and the texts. Changes in place. Main thread.
class BulletinWithState : public platform::IWithChanges<BulletinWithState>,
                          public std::enable_shared_from_this<BulletinWithState> {
public:
    using Bulletin = messaging::services::bulletin::common::v1::Bulletin;
    using State = messaging::services::bulletin::common::v1::State;
    using BulletinTemplate = messaging::assets::bulletin::client::BulletinTemplate;
    using BulletinSubtemplate = messaging::assets::bulletin::client::BulletinSubtemplate;
    using CallToAction = zek::assets::calltoaction::common::CallToAction;

    /// What of the config data, and of the player, it is shown with.
    struct Config {
        std::shared_ptr<const BulletinTemplate> Template;
        std::shared_ptr<const BulletinSubtemplate> Subtemplate;
        /// What stands for the variable "PLAYERNAME"; none leaves it as it is.
        std::optional<std::string> PlayerName;

        bool operator==(const Config&) const = default;
    };

    explicit BulletinWithState(const Bulletin& bulletin);
    ~BulletinWithState() override;

    const std::string& ID() const;
    const std::string& SubtemplateID() const;
    /// What it is about; may be empty.
    const std::string& ReferenceID() const;
    /// The kind of its template: "bulletin:simple" or "bulletin:compound".
    const std::string& Type() const;
    /// Where it leads; empty for nowhere.
    const CallToAction& CTA() const;
    // Null for none.
    economy::BrokerageListPtr Rewards() const;
    std::shared_ptr<const economy::BrokerageListAsset::Message> RewardList() const;
    bool HasRewards() const;
    bool HasUnclaimedRewards() const { return HasRewards() && !Claimed(); }
    std::optional<base::UtcTime> ExpiresAt() const;
    bool IsExpired(base::UtcTime now) const;

    bool Read() const { return _now->Read; }
    bool ClickedOn() const { return _now->ClickedOn; }
    bool Claimed() const { return _now->Claimed; }
    base::Observable<bool> ReadAsObservable() const { return Observe(&Record::Read); }
    base::Observable<bool> ClickedOnAsObservable() const { return Observe(&Record::ClickedOn); }
    base::Observable<bool> ClaimedAsObservable() const { return Observe(&Record::Claimed); }
    /// Comes when the mail's flags, texts or rewards have changed.
    base::Observable<std::shared_ptr<const BulletinWithState>> Changed() const override;

    /// Null for a mail of another kind, and for one whose config data can't be read.
    template <class T>
    const T* TryGetPresentable() const {
        return std::get_if<T>(&Presentable());
    }

    // For the manager.

    /// The config data have what it is shown with.
    bool IsReady() const;
    void SetConfig(Config config);
    void SetState(const State& state);
    void SetRead();
    void SetClickedOn();

private:
    struct Record {
        BulletinWithState::Config Config;
        bool Read = false;
        bool ClickedOn = false;
        bool Claimed = false;

        bool operator==(const Record&) const = default;
    };

    base::Observable<bool> Observe(bool Record::*flag) const {
        return _now.Observe(flag).DistinctUntilChanged();
    }
    const BulletinPresentable& Presentable() const;
    void Change(const std::function<void(Record&)>& change);

    const std::shared_ptr<const Bulletin> _bulletin;
    platform::Staged<Record> _now;
    mutable std::optional<BulletinPresentable> _presentable;  ///< made when it is asked for
};

using BulletinPtr = std::shared_ptr<const BulletinWithState>;

}  // namespace engagement
