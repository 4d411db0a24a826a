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

/// Something that is there from the program's start to its end. Each class names itself with
///     static constexpr const char* ServiceName = "AudioService";
class IGameService {
public:
    virtual ~IGameService() = default;
    /// Once, in the order of registration, after all services are registered.
    virtual void Initialize(IGameServiceProvider& services) = 0;
    virtual void Shutdown() = 0;
};

/// How services, steps and screens find services.
class IGameServiceProvider {
public:
    virtual ~IGameServiceProvider() = default;

    /// Throws `ArgumentError` for a name that isn't registered.
    virtual IGameService& GetService(std::string_view name) const = 0;
    template <class T>
    T& GetService() const {
        return dynamic_cast<T&>(GetService(T::ServiceName));
    }

    /// What the game was started with.
    virtual const game::GameConfig& GetConfig() const = 0;
};

/// The services of the program. Main thread only.
class GameServices : public IGameServiceProvider {
public:
    /// Throws `ArgumentError` when there is one of that name.
    template <class T>
    void AddService(std::shared_ptr<T> service) {
        Add(T::ServiceName, std::move(service));
    }
    /// Registers a service that lives elsewhere, such as a component.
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

/// The services for those to whom nobody hands a provider.
namespace ServiceLocator {

void Initialize(IGameServiceProvider* provider);
IGameServiceProvider* Provider();

/// Null before the services are up. Throws `ArgumentError` when there is no such service.
template <class T>
T* Resolve() {
    const IGameServiceProvider* provider = Provider();
    return provider ? &provider->GetService<T>() : nullptr;
}

}  // namespace ServiceLocator
}  // namespace engine
