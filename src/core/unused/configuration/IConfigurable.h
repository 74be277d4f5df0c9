#pragma once

namespace Zephrun {

class ConfigurableSettings;

// A system with its own settings.
class IConfigurable {
public:
    virtual ~IConfigurable() = default;
    virtual ConfigurableSettings& Configuration() = 0;
};

} // namespace Zephrun
