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

// The texts of a mail, with all variables replaced.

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

/// The content of a mail; `monostate` if its config data can't be read.
using BulletinPresentable =
    std::variant<std::monostate, SimpleBulletinPresentable, CompoundBulletinPresentable>;

/// A mail in the player's inbox. The server sends the id of its subtemplate, and the config data
/// contains the subtemplate and the texts. Changes in place. Main thread.
class BulletinWithState : public platform::IWithChanges<BulletinWithState>,
                          public std::enable_shared_from_this<BulletinWithState> {
public:
    using Bulletin = messaging::services::bulletin::common::v1::Bulletin;
    using State = messaging::services::bulletin::common::v1::State;
    using BulletinTemplate = messaging::assets::bulletin::client::BulletinTemplate;
    using BulletinSubtemplate = messaging::assets::bulletin::client::BulletinSubtemplate;
    using CallToAction = zek::assets::calltoaction::common::CallToAction;

    /// The data used to display the mail.
    struct Config {
        std::shared_ptr<const BulletinTemplate> Template;
        std::shared_ptr<const BulletinSubtemplate> Subtemplate;
        /// Replaces the variable "PLAYERNAME". If it isn't set, the variable is kept.
        std::optional<std::string> PlayerName;

        bool operator==(const Config&) const = default;
    };

    explicit BulletinWithState(const Bulletin& bulletin);
    ~BulletinWithState() override;

    const std::string& ID() const;
    const std::string& SubtemplateID() const;
    /// The id of what the mail is about; may be empty.
    const std::string& ReferenceID() const;
    /// The kind of its template: "bulletin:simple" or "bulletin:compound".
    const std::string& Type() const;
    /// The link that the mail leads to; empty if there is none.
    const CallToAction& CTA() const;
    // Null if there are none.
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
    /// Emits when the mail's flags, texts or rewards have changed.
    base::Observable<std::shared_ptr<const BulletinWithState>> Changed() const override;

    /// Returns null for mails of another kind, and if the config data can't be read.
    template <class T>
    const T* TryGetPresentable() const {
        return std::get_if<T>(&Presentable());
    }

    // Used by the manager.

    /// True if the config data contains what is needed to display the mail.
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
    mutable std::optional<BulletinPresentable> _presentable;  ///< created on first use
};

using BulletinPtr = std::shared_ptr<const BulletinWithState>;

}  // namespace engagement
