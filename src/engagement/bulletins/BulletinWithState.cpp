/*
 * Combines the fixed data of a mail from the server with a record that changes: its config data
 * and its flags. The setters go through Change, which replaces the record and publishes it to the
 * observers. The texts are built by PresentBulletin on first use and kept until SetConfig brings
 * different data. Getters that depend on the template or subtemplate return empty or null results
 * until SetConfig has supplied them, unless the mail has its own data.
 */
#include "engagement/bulletins/BulletinWithState.h"

#include "engagement/bulletins/BulletinTexts.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/services/bulletin/common/v1/bulletin.pb.h"

namespace engagement {

BulletinWithState::BulletinWithState(const Bulletin& bulletin)
    : _bulletin(std::make_shared<const Bulletin>(bulletin)) {
    // From here on the flags live in the record. The state inside `_bulletin` stays as it was at
    // construction, so don't read it for current flags.
    SetState(bulletin.state());
}

BulletinWithState::~BulletinWithState() = default;

const std::string& BulletinWithState::ID() const { return _bulletin->bulletin_i_d(); }

const std::string& BulletinWithState::SubtemplateID() const {
    return _bulletin->definition().subtemplate_i_d();
}

const std::string& BulletinWithState::ReferenceID() const {
    return _bulletin->definition().reference_i_d();
}

const std::string& BulletinWithState::Type() const {
    const auto& shown = _now->Config.Template;
    return (shown ? *shown : BulletinTemplate::default_instance()).data().type();
}

// The template's link takes precedence over the subtemplate's. The reference points into the
// config data, so don't keep it beyond the next SetConfig.
const BulletinWithState::CallToAction& BulletinWithState::CTA() const {
    const auto& [shown, subtemplate, name] = _now->Config;
    if (shown && shown->has_call_to_action()) return shown->call_to_action();
    return subtemplate ? subtemplate->call_to_action() : CallToAction::default_instance();
}

// The mail's own rewards replace those of the subtemplate, even if their list is empty. The
// returned pointer shares ownership of the message that contains the list, so the list outlives a
// change of config.
std::shared_ptr<const economy::BrokerageListAsset::Message> BulletinWithState::RewardList() const {
    if (_bulletin->definition().has_rewards()) {
        return {_bulletin, &_bulletin->definition().rewards()};
    }
    const auto& subtemplate = _now->Config.Subtemplate;
    if (!subtemplate || !subtemplate->has_rewards()) return nullptr;
    return {subtemplate, &subtemplate->rewards()};
}

economy::BrokerageListPtr BulletinWithState::Rewards() const {
    const auto list = RewardList();
    return list ? std::make_shared<const economy::BrokerageListAsset>(list) : nullptr;
}

bool BulletinWithState::HasRewards() const {
    const auto list = RewardList();
    return list && list->entries_size() > 0;
}

std::optional<base::UtcTime> BulletinWithState::ExpiresAt() const {
    const auto& definition = _bulletin->definition();
    if (!definition.has_expires_at()) return std::nullopt;
    return base::ToUtcTime(definition.expires_at());
}

// The end itself counts as expired; a mail without an end never expires.
bool BulletinWithState::IsExpired(base::UtcTime now) const {
    const auto end = ExpiresAt();
    return end && *end <= now;
}

// A shared_ptr must already own the mail, or shared_from_this throws. The observable holds a
// strong reference and so keeps the mail alive.
base::Observable<BulletinPtr> BulletinWithState::Changed() const {
    return _now.AsObservable().Select([self = shared_from_this()](const auto&) { return self; });
}

const BulletinPresentable& BulletinWithState::Presentable() const {
    // An unreadable result is kept too, so it isn't tried again until the config changes.
    if (!_presentable) {
        const auto& definition = _bulletin->definition();
        _presentable = PresentBulletin(
            _now->Config, definition.has_overrides() ? &definition.overrides() : nullptr);
    }
    return *_presentable;
}

bool BulletinWithState::IsReady() const { return IsBulletinType(Type()); }

void BulletinWithState::SetConfig(Config config) {
    if (config == _now->Config) return;
    // Must precede Change, whose observers may ask for the texts and would get the old ones.
    _presentable.reset();
    Change([&](Record& record) { record.Config = std::move(config); });
}

void BulletinWithState::SetState(const State& state) {
    Change([&](Record& record) {
        record.Read = state.read();
        record.ClickedOn = state.clicked_on();
        record.Claimed = state.claimed();
    });
}

void BulletinWithState::SetRead() {
    Change([](Record& record) { record.Read = true; });
}

void BulletinWithState::SetClickedOn() {
    // A click implies that the mail was read; both flags change in one step, so observers get a
    // single update.
    Change([](Record& record) { record.Read = record.ClickedOn = true; });
}

void BulletinWithState::Change(const std::function<void(Record&)>& change) {
    Record next = *_now;
    change(next);
    _now.Set(std::move(next));
    _now.Publish();
}

}  // namespace engagement
