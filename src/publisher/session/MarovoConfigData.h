#pragma once

#include "platform/json/JsonTree.h"

#include <cstdint>
#include <string>

namespace Zephrun {

// The sales channels.
enum class MC : int32_t {
    M_normal = 0,
    M_meizu = 1,
    M_baidu = 2,
    M_xiaomi = 3,
    M_wandoujia = 4,
    M_tencent = 5,
    M_360 = 6,
    M_anzhi = 7,
    M_huawei = 8,
    M_gionee = 9,
    M_lenovo = 10,
    M_letv = 11,
    M_m4399 = 12,
    M_oppo = 13,
    M_uc = 14,
    M_vivo = 15,
    M_yunos = 16,
    M_samsung = 17,
    M_cps = 18,
    M_coolpad = 19,
    M_migu = 20,
    M_hangzhou = 21,
    M_znwappay = 22,
    M_unipay = 23,
    M_egame = 24,
    M_mm = 25,
    M_cdn = 26
};

// The configuration of the publisher's SDK. `app_key` signs requests and must never be logged.
struct MarovoConfigData {
    void Read(const platform::JsonTree& keys);

    std::string app_id;
    std::string app_key;
    std::string platform_id;
    std::string store_name;
    std::string channel_id;
    std::string distributor_id;
    MC MChannel = MC::M_normal;
};

} // namespace Zephrun
