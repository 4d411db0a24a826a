/*
 * Runs the client from creation to shutdown. `Create` builds the managers, sorts them into lists
 * by interface, then initializes them. Lookups go through a cache that is filled on demand and
 * emptied when a manager is added. `Shutdown` cancels the closing token, stops the managers,
 * closes the channel and finally blocks lookups. The lock guards the cache, the shutdown flag and
 * the converters; the manager lists are read without it, so they must not change once `Create` has
 * returned.
 */
#include "platform/core/Root.h"

#include "base/ClassName.h"
#include "base/Clock.h"
#include "platform/core/net/CallInvokerCreator.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/errors/common/v1/errors.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace platform {

Root::Root(platform::Config config)
    : _config(std::move(config)),
      _logger(_config.LoggerFactory->CreateLogger("grpc")),
      _channel(CallInvokerCreator::Create(_config, _outgoing, _incoming, _logger, *this)) {
    // Assigned here because `_channel` is declared after `_callInvoker` and so is initialized
    // later.
    _callInvoker = _channel;
}

/// Waits for the last call to end, because calls refer to the root and its managers.
Root::~Root() { _channel->Close().Wait(); }

std::shared_ptr<Root> Root::Create(platform::Config config) {
    const std::shared_ptr<Root> root(new Root(std::move(config)));
    // A manager's constructor can find only the managers created before it, while `Init` can find
    // all of them.
    for (const auto create : root->_config.ManagerTypes) root->Add(create(*root));
    for (const auto& manager : root->_managers) manager->Initialize();

    using zek::services::errors::common::v1::LocalizedErrorDetails;
    // Registered after every `Init`, so a manager's own converter for this type comes first and
    // wins.
    root->RegisterException<LocalizedErrorDetails>(
        [](const Status&, const LocalizedErrorDetails& details) {
            return LocalizedErrorException(details);
        });
    return root;
}

void Root::Add(std::shared_ptr<Manager> manager) {
    const auto addTo = [&manager]<class T>(std::vector<std::shared_ptr<T>>& list) {
        if (auto item = std::dynamic_pointer_cast<T>(manager)) list.push_back(std::move(item));
    };
    addTo(_managers);
    addTo(_incoming);
    addTo(_outgoing);
    addTo(_updateables);

    const std::lock_guard lock(_lock);
    // A lookup made in a manager's constructor may have cached a result that lacks this manager.
    _managersByType.clear();
}

// The key is the address of `Cast<T>`, which differs for each T. References to the map's values
// survive insertions, but not `clear`.
const std::vector<void*>& Root::Lookup(CastTo cast) {
    {
        const std::shared_lock lock(_lock);
        const auto found = _managersByType.find(cast);
        if (found != _managersByType.end()) return found->second;
    }
    std::vector<void*> managers;
    for (const auto& manager : _managers) {
        if (void* const item = cast(*manager)) managers.push_back(item);
    }
    const std::lock_guard lock(_lock);
    // A scan that began before the shutdown ended must not put managers back into the cache, so an
    // empty list is stored.
    if (_isShut) managers.clear();
    // If two threads scanned at once, the first result stays and both return it.
    return _managersByType.try_emplace(cast, std::move(managers)).first->second;
}

void Root::ThrowMissing(const std::type_info& type) {
    const std::string name = base::ClassName(type);
    // Drops the namespaces: "platform::ClockManager" is cut at index 10. Without a colon, npos + 1
    // is 0 and the whole name remains.
    throw base::Exception("manager is null: " + name.substr(name.rfind(':') + 1));
}

void Root::Update() {
    for (const auto& updateable : _updateables) updateable->Update();
}

void Root::StartUpdateTask() {
    base::FireAndForget(KeepUpdating(weak_from_this(), _closing.Token()), {}, {}, true);
}

base::Task<> Root::KeepUpdating(std::weak_ptr<Root> weak, base::CancellationToken token) {
    constexpr base::Ticks interval =
        std::chrono::duration_cast<base::Ticks>(std::chrono::seconds(1)) / 30;
    while (true) {
        co_await base::Delay(interval, token).Ended();
        // The root is held only during an update, not during the delay, so this task doesn't keep
        // it alive.
        const auto root = weak.lock();
        if (!root || token.IsCancelled()) co_return;
        root->Update();
    }
}

bool Root::IsIdle() const { return !_callInvoker || _channel->RequestsInFlight() == 0; }

base::Task<> Root::Shutdown() {
    const auto self = shared_from_this();
    {
        const std::shared_lock lock(_lock);
        if (_isShut) co_return;
    }
    // Comes first, so that operations waiting on `Closing` end and don't hold up the managers'
    // `Shut`.
    _closing.Cancel();

    std::vector<base::AnyTask> shutting;
    for (const auto& manager : _managers) {
        try {
            shutting.push_back(manager->Shut());
        } catch (...) {
            // `Shut` may throw before it returns a task. The error becomes a failed task, so the
            // other managers are still shut down.
            shutting.push_back(base::Task<>::FromError(std::current_exception()));
        }
    }
    const base::Task<> shut = base::WhenAll(std::move(shutting));
    // Waits without rethrowing, so the channel is closed even if a manager failed.
    co_await shut.Ended();

    co_await _channel->Close();
    _callInvoker = nullptr;
    {
        const std::lock_guard lock(_lock);
        _isShut = true;
        _managersByType.clear();
    }
    co_await shut;  // rethrows the first error, now that everything is closed
}

void Root::AddConverter(const google::protobuf::Descriptor& type, Converter converter) {
    const std::lock_guard lock(_lock);  // an earlier manager's call may be failing right now
    _customExceptions.emplace_back(&type, std::move(converter));
}

std::exception_ptr Root::ConvertException(const std::exception_ptr& rpcException) {
    std::vector<std::exception_ptr> errors;
    try {
        std::rethrow_exception(rpcException);
    } catch (const RpcException& error) {
        for (const auto& [key, value] : error.Trailers()) {
            if (key != "grpc-status-details-bin") continue;
            Status status;
            if (!status.ParseFromString(value)) {
                _logger->Logf(LogLevel::Error, "A call's error details are malformed: {0}", error);
                // If nothing else can be read, `errors` stays empty and the caller gets the
                // original exception.
                continue;
            }
            for (const Any& details : status.details()) {
                errors.push_back(ConvertDetail(status, details));
            }
        }
    }
    if (errors.empty()) return rpcException;
    if (errors.size() == 1) return errors.front();
    return std::make_exception_ptr(MultiErrorException(std::move(errors)));
}

std::exception_ptr Root::ConvertDetail(const Status& status, const Any& details) {
    try {
        // `convert` unpacks the details and may throw a `FormatError`; the generic error below
        // then stands in for the typed one.
        if (const Converter convert = FindConverter(details)) return convert(status, details);
    } catch (const base::FormatError& error) {
        _logger->Logf(LogLevel::Error, "A call's error details are malformed: {0}", error);
    }
    return std::make_exception_ptr(GenericErrorException(status, details));
}

Root::Converter Root::FindConverter(const Any& details) {
    const std::shared_lock lock(_lock);
    for (const auto& [type, converter] : _customExceptions) {
        // Returns a copy, so the converter runs after the lock is released.
        if (Is(details, *type)) return converter;
    }
    return nullptr;
}

}  // namespace platform
