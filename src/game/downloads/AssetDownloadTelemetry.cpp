/*
 * Turns failed downloads into events and sends them once the manager that takes them is available.
 * `SendLoadFailed` derives category and message from a chain of nested errors, while `SendFailed`
 * takes both from the caller. Both go through `ToEvent` for the common fields and `Enqueue` for
 * the session's limit. The queue and the counter are shared by all callers and have no lock.
 * `Enqueue` tries to send at once, and what can't be sent yet waits for a later `FlushPending`.
 */
#include "game/downloads/AssetDownloadTelemetry.h"

#include <algorithm>

#include "base/ClassName.h"
#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "engine/assets/AssetErrors.h"
#include "engine/assets/BundleNameUtils.h"
#include "engine/assets/DownloadStorage.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/downloads/DownloadInfoManager.h"
#include "norvu_ui/telemetry/corvane/client/asset_download_failed.pb.h"
#include "platform/core/Root.h"

namespace game::AssetDownloadTelemetry {
namespace {

using Event = norvu_ui::telemetry::corvane::client::AssetDownloadFailedEventData;

// Limits how many nested errors are examined. A fifth one adds neither its message nor its type.
constexpr int MaxChainDepth = 4;

std::vector<Event> pending;
// Counts events when they're queued, not when they're sent, so it also limits the size of
// `pending`.
int eventsThisSession = 0;

// Indexed by the value of `AssetDownloadFailureSource`, so the order must match the enum. A new
// source needs a name at the same position.
constexpr const char* SourceNames[] = {"LoadAsset", "LoadScene", "DownloadJob", "CatalogUpdate"};

std::string CategoryFromMessage(const std::string& message) {
    // The first match wins, so specific causes come before general ones: "Unable to load asset
    // bundle: CRC mismatch" gives "Integrity", not "Network". The parts must be in lower case,
    // because the message is lowered before the search.
    constexpr std::pair<const char*, const char*> categories[] = {
        {"timed out", "Timeout"},
        {"timeout", "Timeout"},
        {"no space", "DiskFull"},
        {"disk full", "DiskFull"},
        {"enospc", "DiskFull"},
        {"crc", "Integrity"},
        {"checksum", "Integrity"},
        {"hash", "Integrity"},
        {"unable to load asset bundle", "Network"},
        {"connectionerror", "Network"},
        {"cannot resolve", "Network"},
        {"curl error", "Network"},
        {"remoteproviderexception", "Network"},
    };
    const std::string text = base::ToLowerAscii(message);
    for (const auto& [part, category] : categories) {
        if (text.find(part) != text.npos) return category;
    }
    return "Unknown";
}

std::string CategoryOf(const engine::WebRequestResult& result) {
    // The kind of the result outranks its text: a connection error that mentions a timeout is
    // still "Network". Only the remaining kinds are judged by their message.
    switch (result.Kind) {
        case engine::WebRequestResults::ConnectionError:
            return "Network";
        case engine::WebRequestResults::ProtocolError:
            return "Http";
        case engine::WebRequestResults::DataProcessingError:
            return "DataProcessing";
        default:
            return CategoryFromMessage(result.Error);
    }
}

/// The messages of a chain of nested errors, reduced to their first lines.
struct Chain {
    std::vector<std::string> Lines;
    std::optional<engine::WebRequestResult> Request;
    bool IsInvalidKey = false;
};

// Rethrows the error to learn its type, adds what it finds to the event and the chain, and returns
// the nested error, or null at the end of the chain. The caller goes from the outermost error
// inwards, so a field that is set at each level ends up with the innermost value.
std::exception_ptr Examine(const std::exception_ptr& error, Event& event, Chain& chain) {
    const auto nameBundle = [&](const engine::ProviderException& e) {
        if (!e.Location) return;
        event.set_bundle_name(engine::BundleNameUtils::RequestFileName(e.Location->InternalId));
    };
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        const std::string name = base::ClassName(typeid(e));
        // Keeps the part after the last colon, without the namespaces. If there is no colon,
        // `rfind` returns `npos`, and adding 1 wraps to 0, which keeps the whole name.
        event.set_exception_type(name.substr(name.rfind(':') + 1));
        // The remote type is tested first, as it's also a `ProviderException` and would match the
        // second test. Its bundle name replaces an earlier one, while a plain provider error only
        // fills an empty name.
        if (const auto* const remote = dynamic_cast<const engine::RemoteProviderException*>(&e)) {
            nameBundle(*remote);
            chain.Request = remote->Result;
        } else if (const auto* const provider = dynamic_cast<const engine::ProviderException*>(&e);
                   provider && event.bundle_name().empty()) {
            nameBundle(*provider);
        }
        // No lines yet means that this is the outermost error. An invalid key further inside
        // doesn't set the flag.
        if (chain.Lines.empty()) {
            chain.IsInvalidKey = dynamic_cast<const engine::InvalidKeyException*>(&e) != nullptr;
        }
        const std::string message = e.what();
        // Without a line break `find` returns `npos`, and `substr` keeps the whole message.
        chain.Lines.emplace_back(base::Trim(message.substr(0, message.find('\n'))));
        const auto* const own = dynamic_cast<const base::Exception*>(&e);
        return own ? own->Inner() : nullptr;
    } catch (...) {
        // Something that isn't a `std::exception` has no message or nested error to read, so the
        // chain ends here.
        chain.Lines.emplace_back("unknown");
        return nullptr;
    }
}

void DescribeException(std::exception_ptr error, Event& event) {
    // Leaves the category alone, which is why `SendLoadFailed` sets "Unknown" beforehand.
    if (!error) return event.set_error_message("no exception (invalid handle)");
    Chain chain;
    for (int depth = 0; error && depth < MaxChainDepth; ++depth) {
        error = Examine(error, event, chain);
    }
    // A web request's result is more precise than the messages around it, so it replaces them.
    // Otherwise the lines are joined from the outside in, such as "load failed <- request timed
    // out", and an inner line can decide the category, here "Timeout".
    if (const auto& request = chain.Request) {
        event.set_url(request->Url);
        event.set_http_status(request->ResponseCode);
        event.set_error_message(base::TextOf(request->Kind) + ": " + request->Error);
        event.set_error_category(CategoryOf(*request));
    } else {
        event.set_error_message(base::Join(chain.Lines, " <- "));
        event.set_error_category(chain.IsInvalidKey ? "InvalidKey"
                                                    : CategoryFromMessage(event.error_message()));
    }
}

Event ToEvent(const Failure& failure) {
    Event event;
    event.set_source_name(SourceNames[static_cast<int>(failure.Source)]);
    event.set_asset_key(failure.AssetKey);
    event.set_elapsed_ms(failure.ElapsedMilliseconds);
    event.set_fatal(failure.Fatal);
    event.set_attempt(failure.Attempt);
    event.set_game_state(CurrentGameStateName());
    event.set_internet_reachability(InternetReachability());
    event.set_content_catalog_id(ContentCatalogId());
    event.set_free_disk_bytes(engine::DownloadStorage::FreeBytes());
    AddMetadata(event, failure.Metadata);
    return event;
}

void Enqueue(Event event) {
    // With a limit of 100, the 100th event is still queued and logs the warning, and the 101st is
    // dropped silently. The warning thus appears once.
    if (eventsThisSession == MaxEventsPerSession) return;
    if (++eventsThisSession == MaxEventsPerSession) {
        engine::Log::Warning(
            base::CompositeFormat("[AssetDownloadTelemetry] Reached {0} events "
                                  "this session; dropping further failures.",
                                  MaxEventsPerSession));
    }
    pending.push_back(std::move(event));
    FlushPending();
}

}  // namespace

void SendLoadFailed(const Failure& failure, const std::exception_ptr& error) {
    Event event = ToEvent(failure);
    event.set_error_category("Unknown");
    DescribeException(error, event);
    Enqueue(std::move(event));
}

void SendFailed(const Failure& failure, const std::string& errorCategory,
                const std::string& errorMessage) {
    Event event = ToEvent(failure);
    event.set_error_category(errorCategory);
    event.set_error_message(errorMessage);
    Enqueue(std::move(event));
}

void FlushPending() {
    if (pending.empty()) return;
    auto* const manager = FindManager<DownloadInfoManager>();
    // Keeps the events in the queue until the manager exists.
    if (!manager) return;
    // Empties the queue before the loop, so an event that is queued during the sending lands in a
    // fresh vector and doesn't disturb the iteration.
    for (Event& event : std::exchange(pending, {})) {
        engine::Log::Information(base::CompositeFormat(
            "[AssetDownloadTelemetry] Sent {0} failure for '{1}' ({2} {3}): {4}",
            event.source_name(), event.asset_key(), event.error_category(), event.http_status(),
            event.error_message()));
        // Moves the event away, so the log entry has to come first.
        manager->SendAssetDownloadFailed(std::move(event));
    }
}

}  // namespace game::AssetDownloadTelemetry
