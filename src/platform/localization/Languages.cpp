/*
 * Asks the server which languages a namespace offers, either on a new channel for a URL or on the
 * connection of an existing `Root`. Both ways go through `Ask`, which sends the request. The `Try`
 * variants wrap that task in `OrDefault`, which turns an error or an empty list into the default
 * languages.
 */
#include "platform/localization/Languages.h"

#include "base/Clock.h"
#include "platform/core/Root.h"
#include "platform/core/net/CallInvokerCreator.h"
#include "platform/core/net/OutgoingCall.h"
#include "zek/assets/localization/common/localization.pb.h"
#include "zek/services/localization/common/v1/localization.client.h"
#include "zek/services/localization/common/v1/localization.pb.h"

namespace platform::Localization {

using namespace zek::services::localization::common::v1;

namespace {

// The parameters are taken by value because the coroutine is suspended during the call and may
// outlast the caller's variables.
base::Task<Languages> Ask(std::shared_ptr<CallInvoker> invoker, std::string nameSpace,
                          CallOptions options) {
    GetLanguagesRequest request;
    request.set_namespace_(std::move(nameSpace));
    const auto response = co_await LocalizationServiceClient{invoker}.GetLanguages(
        std::move(request), std::move(options));
    co_return Languages(response.languages().begin(), response.languages().end());
}

base::Task<Languages> OrDefault(base::Task<Languages> task) {
    try {
        // Errors of the wrapped coroutine surface at this `co_await`, so it has to be inside the
        // `try`.
        const Languages languages = co_await task;
        if (!languages.empty()) co_return languages;
    } catch (const std::exception&) {
        // Fall back to the default languages, because the caller needs a list in any case.
    }
    co_return DefaultLanguages();
}

}  // namespace

// The list is built once, on first use, and lives until the program ends, so the returned
// reference stays valid.
const Languages& DefaultLanguages() {
    static const Languages languages = [] {
        Languages english(1);
        english[0].set_code("en-US");
        english[0].set_name("English");
        return english;
    }();
    return languages;
}

base::Task<Languages> GetLanguages(std::string url, std::string nameSpace) {
    Config config;
    config.URL = std::move(url);
    co_return co_await Ask(CallInvokerCreator::CreateChannel(config), std::move(nameSpace), {});
}

base::Task<Languages> TryGetLanguages(std::string url, std::string nameSpace) {
    return OrDefault(GetLanguages(std::move(url), std::move(nameSpace)));
}

// This is not a coroutine: the time for the answer starts to run at the call, not when the task is
// awaited. `root` must not be null.
base::Task<Languages> TryGetLanguages(std::shared_ptr<Root> root) {
    CallOptions options = OutgoingCall::WithoutAuth();
    options.Deadline =
        base::Clock::Uptime() + root->Config().AnswerTimeout;  // for all attempts together
    return OrDefault(Ask(root->CallInvoker(), root->Config().Namespace, std::move(options)));
}

}  // namespace platform::Localization
