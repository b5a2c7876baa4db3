#pragma once

#include <any>
#include <memory>
#include <typeinfo>
#include <vector>

namespace Quorvane::Connection {

// Makes connections by their type, once somebody has installed an implementation; until then there are none.
class ConnectionFactory {
public:
    virtual ~ConnectionFactory() = default;

    template <class CONNECTION>
    static std::shared_ptr<CONNECTION> createConnection(const std::vector<std::any>& settings) {
        return impl ? std::static_pointer_cast<CONNECTION>(impl->makeConnection(typeid(CONNECTION), settings))
                    : nullptr;
    }

    static inline ConnectionFactory* impl = nullptr;

protected:
    virtual std::shared_ptr<void> makeConnection(const std::type_info& type, const std::vector<std::any>& settings) = 0;
};

}  // namespace Quorvane::Connection
