/*
 * Lists the fields of the gift code records for reflection; the first list sets the order of the
 * request's members.
 */
#include "publisher/gifts/GiftCodeRecords.h"

namespace Zephrun {

DESCRIBE_RECORD(GiftCodeActivityToJsonClass, cp_open_id, gift_code, app_id, signature, platform_id,
                event_time_client)
DESCRIBE_RECORD(GiftCodeActivityCallbackClass, code, data, message, receipt)
DESCRIBE_RECORD(GiftCodeActivityRewardClass, item_id, num, name)
DESCRIBE_RECORD(GiftCodeActivityCallbackClassList, data)

} // namespace Zephrun
