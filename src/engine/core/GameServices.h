#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace game {
struct GameConfig;
}

namespace engine {

class IGameServiceProvider;

/// A service that lives as long as the program. Each class declares its name:
///     static constexpr const char* ServiceName = "AudioService";
class IGameService {
public:
    virtual ~IGameService() = default;
    /// Called once, in the order of registration, after all services have been registered.
    virtual void Initialize(IGameServiceProvider& services) = 0;
    virtual void Shutdown() = 0;
};

/// Gives services, startup steps and screens access to the registered services.
class IGameServiceProvider {
public:
    virtual ~IGameServiceProvider() = default;

    /// Throws `ArgumentError` if no service of that name is registered.
    virtual IGameService& GetService(std::string_view name) const = 0;
    template <class T>
    T& GetService() const {
        return dynamic_cast<T&>(GetService(T::ServiceName));
    }

    /// The configuration that the game was started with.
    virtual const game::GameConfig& GetConfig() const = 0;
};

/// The registry of the program's services. Main thread only.
class GameServices : public IGameServiceProvider {
public:
    /// Throws `ArgumentError` if there is already a service of that name.
    template <class T>
    void AddService(std::shared_ptr<T> service) {
        Add(T::ServiceName, std::move(service));
    }
    /// Registers a service that is owned elsewhere, such as a component.
    template <class T>
    void AddService(T& service) {
        Add(T::ServiceName, std::shared_ptr<IGameService>(std::shared_ptr<void>(), &service));
    }

    void Initialize(std::shared_ptr<const game::GameConfig> config);
    void Shutdown();

    using IGameServiceProvider::GetService;
    IGameService& GetService(std::string_view name) const override;
    const game::GameConfig& GetConfig() const override;

private:
    void Add(std::string name, std::shared_ptr<IGameService> service);

    std::map<std::string, IGameService*, std::less<>> _servicesByTypeName;
    std::vector<std::shared_ptr<IGameService>> _services;
    std::shared_ptr<const game::GameConfig> _config;
};

/// Global access to the services, for code that isn't passed an `IGameServiceProvider`.
namespace ServiceLocator {

void Initialize(IGameServiceProvider* provider);
IGameServiceProvider* Provider();

/// Returns null until the services are up. Throws `ArgumentError` if there is no such service.
template <class T>
T* Resolve() {
    const IGameServiceProvider* provider = Provider();
    return provider ? &provider->GetService<T>() : nullptr;
}

}  // namespace ServiceLocator
}  // namespace engine
