#pragma once

namespace Zephrun {

// The link from PQOutput to the device's native log.
class PQOutputPlugin {
public:
    virtual ~PQOutputPlugin() = default;
    virtual void InternalSetDevelopmentBuild(bool isDevelopmentBuild) = 0;
    virtual void InternalTestNativeLogError() = 0;
};

// The device that the game is written for has no native log to set up.
class PQOutputPluginAndroid : public PQOutputPlugin {
public:
    void InternalSetDevelopmentBuild(bool /*isDevelopmentBuild*/) override {}
    void InternalTestNativeLogError() override {}
};

// For a platform where native logging is expected but missing: each call logs an error.
class PQOutputPluginUnsupported : public PQOutputPlugin {
public:
    void InternalSetDevelopmentBuild(bool isDevelopmentBuild) override;
    void InternalTestNativeLogError() override;
};

} // namespace Zephrun
