#pragma once

#include <string>

#include "runtime/base/Json.h"
#include "runtime/scene/Component.h"

namespace Korvath::Services {

// Tells the install-attribution service of this installation and of what its player does.
class AttributionBehaviour : public Runtime::Component {
public:
    static inline std::string AttributionId;  // of this installation, sent with each check-in
    static inline bool IsReady = false;

    // Waits until the service has started.
    static void SendEvent(const std::string& name, const Runtime::Value::Map& parameters);

    void onEnabled() override;

private:
    static void OnTokenReceived(const std::string& token);
};

// The second one, which reports to the game's own maker.
namespace CrmAttribution {

void initialize();
void trackEvent(const std::string& name, const Runtime::Value::Map& parameters);

}  // namespace CrmAttribution

}  // namespace Korvath::Services
