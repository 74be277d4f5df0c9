#include "publisher/session/MarovoConfigData.h"

#include <algorithm>
#include <array>

namespace Zephrun {
namespace {

// The platform id of each sales channel, indexed by MC value.
constexpr std::array<std::string_view, 27> platformIds{
    "normal", "15", "12",    "13", "20", "3",  "14",   "19", "9",        "11",     "18",    "17", "4", "6",
    "16",     "8",  "yunos", "23", "21", "22", "migu", "24", "znwappay", "unipay", "egame", "mm", "7"};

} // namespace

void MarovoConfigData::Read(const platform::JsonTree& keys) {
    app_id = keys.Text("app_id");
    app_key = keys.Text("app_key");
    platform_id = keys.Text("platform_id");
    store_name = keys.Text("store_name");
    channel_id = keys.Text("channel_id");
    distributor_id = keys.Text("distributor_id");
    if (!keys.Find("platform_id")) return;
    const auto code = std::ranges::find(platformIds, platform_id);
    MChannel = code == platformIds.end() ? MC::M_normal : static_cast<MC>(code - platformIds.begin());
}

} // namespace Zephrun
