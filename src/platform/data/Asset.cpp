#include "platform/data/Asset.h"

namespace platform {

const ClassInfo Asset::s_class("Asset", {}, nullptr, {});

} // namespace platform
