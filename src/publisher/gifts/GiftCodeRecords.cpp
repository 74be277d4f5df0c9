#include "publisher/gifts/GiftCodeRecords.h"

namespace Zephrun {

DESCRIBE_RECORD(GiftCodeActivityRewardClass, item_id, num, name)
DESCRIBE_RECORD(GiftCodeActivityCallbackClassList, data)

} // namespace Zephrun
