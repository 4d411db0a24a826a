/*
 * Shows one mail in full and keeps the display current. SetMail may come before Bind: it then only
 * stores the mail, and Bind calls it again once the elements are ready. From there two
 * subscriptions on the mail drive the display: one redraws texts, image and link with each change,
 * the other redraws the rewards when their list changes. Dispose ends both.
 */
#include "screens/home/inbox/InboxContent.h"

#include "economy/brokerage/SimpleBrokerage.h"
#include "engagement/links/LinkRoutingManager.h"
#include "screens/home/inbox/InboxListItem.h"
#include "toolkit/controls/Button.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/base/WebRequestImageController.h"
#include "ui/widgets/items/RewardCard.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "zek/assets/calltoaction/common/calltoaction.pb.h"

namespace ui {

using engagement::BulletinPtr;

namespace {

void FitHeight(toolkit::Element& image) {
    using namespace ImageAspectRatioFitter;
    ResizeToFitTexture(image, AspectMode::WidthControlsHeight);
}

}  // namespace

// Without an initialized routing manager no URL counts as external, so the link is then left to
// the buttons of InboxScreen instead of this element.
bool InboxContent::IsUrlExternal(const std::string& url) {
    using engagement::LinkRoutingManager;
    return LinkRoutingManager::IsInitialized() && LinkRoutingManager::Instance().IsExternal(url);
}

void InboxContent::Bind() {
    _countdown.emplace(
        MustQ<toolkit::Label>(*this, "countdown"),
        CountdownLabelController::Options{.Prefix = InboxStrings::TimerPrefix,
                                          .CompletedText = InboxStrings::TimerExpired});
    AddSubscription(MustQ<toolkit::Button>(*this, "link").OnClicked(WithClickSound([this] {
        GameUIManager::SendUIMessage(TrovLinkMessage(_mail->CTA().url()));
    })));
    auto& image = MustQ<TrovImage>(*this, "image");
    // The height follows from the width and the texture, so it is set again when either arrives:
    // here after a layout, in Show after the image has loaded.
    AddSubscription(image.On<toolkit::GeometryEvent>([&image](auto&) { FitHeight(image); }));
    SetMail(_mail);
}

// An empty _countdown marks the element as unbound. A later SetMail then only stores its mail and
// subscribes to nothing.
void InboxContent::Dispose() {
    _changes.End();
    _rewards.End();
    _countdown.reset();
    VisualElementWithSubscriptions::Dispose();
}

void InboxContent::SetMail(const BulletinPtr& mail) {
    _mail = mail;
    _changes.End();
    _rewards.End();
    if (!_countdown) return;  // not attached to a panel
    MustQ<FetchedContent>(*this, "content")
        .SetState(mail ? ContentState::Ready : ContentState::Empty);
    _countdown->Stop();
    if (!mail) return;

    // Only a newly set mail starts at the top. Show leaves the scroll position alone, so a change
    // to the mail doesn't disturb the reader.
    MustQ<toolkit::ScrollView>(*this, "content-scroll-view").SetScrollOffset({});
    SetVisible(Q("countdown"), mail->ExpiresAt().has_value());
    if (const auto end = mail->ExpiresAt()) _countdown->Start(*end);
    _changes = mail->Changed().Subscribe([this](const BulletinPtr& changed) { Show(*changed); });
    // Kept apart from _changes so that a mail that is marked as read, say, doesn't rebuild its
    // reward cards.
    _rewards = mail->Changed()
                   .Select(std::mem_fn(&engagement::BulletinWithState::RewardList))
                   .DistinctUntilChanged()
                   .Subscribe([this] { ShowRewardsOf(*_mail); });
}

void InboxContent::Show(const engagement::BulletinWithState& mail) {
    const auto texts = TextsOf(mail);
    ShowText(*this, "title", texts.Title);
    ShowText(*this, "tag-text", texts.Subtitle);
    ShowText(*this, "body", texts.Body);
    MustQ<TrovImage>(*this, "tag-icon").SetImageIfThere(texts.Icon);
    auto& image = MustQ<TrovImage>(*this, "image");
    image.SetImageIfThere(texts.ImageUrl, [&image](auto&) { FitHeight(image); });
    EnableClass("inbox-content--claimed", mail.Claimed());

    const auto& link = mail.CTA();
    auto& button = MustQ<toolkit::Button>(*this, "link");
    SetVisible(&button, IsUrlExternal(link.url()));
    const std::string text = link.text().empty() ? InboxStrings::LinkFallback : link.text();
    button.SetText("<u>" + text + "</u>");
}

void InboxContent::ShowRewardsOf(const engagement::BulletinWithState& mail) {
    SetVisible(Q("reward-container"), mail.HasRewards());
    // The `ui::` is needed: inside the class, the plain name finds this method and not the free
    // function.
    ui::ShowRewardsOf(mail.HasRewards() ? economy::MergeBrokerageLists({mail.Rewards()}) : nullptr,
                      Q("inbox-screen__reward-list"), ItemCardSize::Large, false);
}

}  // namespace ui
