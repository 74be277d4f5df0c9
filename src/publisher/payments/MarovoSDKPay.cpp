#include "publisher/payments/MarovoSDKPay.h"

#include "core/log/PQOutput.h"
#include "core/save/PQPropertyStore.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/bridge/ZNUtil.h"
#include "publisher/session/MarovoSDKInit.h"

namespace Zephrun {

DESCRIBE(MarovoSDKPay, MarovoMoveBehaviourSingleton<MarovoSDKPay>)

void MarovoSDKPay::Init() {
    m_result = {};
    MarovoOrderid.clear();
}

void MarovoSDKPay::InitData() {
    if (!std::exchange(InitOnces, false)) return;
    FileFillName = ZNUtil::FullFilePath("ZNFillOrder" + Files::EscapeName(MarovoSDKInit::Instance().Open_id));
    const auto listener = [](void (MarovoSDKPay::*handler)(const std::string&)) {
        return [handler](const std::string& message) { (Instance().*handler)(message); };
    };
    ZNSDK::Instance().setPayListener(listener(&MarovoSDKPay::OnPaySuccess),
                                     listener(&MarovoSDKPay::OnPayFail), listener(&MarovoSDKPay::OnPayCancel),
                                     listener(&MarovoSDKPay::OnPayPaying));
    try {
        if (const std::optional<std::string> content = ZNUtil::LoadFileData(FileFillName))
            MarovoFillOrder = ZNSerializeDictionary::DicFromJson(*content);
    } catch (const platform::FileError& error) {
        PQOutput::LogError(error.what());
    }
}

// --- Starting a payment ---

bool MarovoSDKPay::OnPay(const std::string& iapId, int32_t realCurrencyAmount, const std::string& iapName) {
    const std::string orderId = NextOrderId();
    const auto localId = MarovoPayLocal.find(iapId);
    MarovoPayData order;
    order.Order_id = orderId;
    order.Iap_id = localId == MarovoPayLocal.end() ? iapId : localId->second;
    order.Real_Amount = ToText(realCurrencyAmount);
    MarovoOrderid.emplace(orderId, order.AsJson().Write());
    OnSaveMarovoOrderid();
    // The next start must know the order if the game is killed while the player pays.
    if (!PQPropertyStore::Save()) {
        RemoveOrder(orderId);
        return false;
    }

    ZNSDK::Instance().launchPay(iapId, orderId, orderId, realCurrencyAmount, "CNY", /*serverId*/ 1,
                                /*roleId*/ "1",
                                /*cpOpenId*/ "1", /*roleName*/ "1", /*roleCreateTime*/ 1, /*roleLevel*/ 1,
                                /*vipLevel*/ 0, /*paymentType*/ "1", iapName);
    return true;
}

// The id holds the time in seconds. If that second's id was used, the next free one is taken.
std::string MarovoSDKPay::NextOrderId() {
    m_lastOrderTime = std::max(ZNUtil::NowTimestampSecond(), m_lastOrderTime + 1);
    while (true) {
        std::string id = Format("{0}-{1}-{2}-{3}", 10001, 1, m_lastOrderTime, 1);
        if (!MarovoOrderid.contains(id) && !PlayerState::Instance()->Payments.contains(id)) return id;
        ++m_lastOrderTime;
    }
}

// --- The pending orders ---

void MarovoSDKPay::InitMarovoOrder(SaveOrderAction save) {
    MarovoOrderid.clear();
    OnSaveMarovoOrder = std::move(save);
}

void MarovoSDKPay::LoadOrderLocal(const std::string& content) {
    if (OnSaveMarovoOrder && !content.empty()) MarovoOrderid = ZNSerializeDictionary::DicFromJson(content);
}

void MarovoSDKPay::OnSaveMarovoOrderid() const {
    if (OnSaveMarovoOrder) OnSaveMarovoOrder(ZNSerializeDictionary::DicToJson(MarovoOrderid));
}

void MarovoSDKPay::RemoveOrder(const std::string& orderId) {
    MarovoOrderid.erase(orderId);
    OnSaveMarovoOrderid();
}

bool MarovoSDKPay::IsPending(const MarovoPayData& result) const {
    const auto order = MarovoOrderid.find(result.Order_id);
    return order != MarovoOrderid.end() && MarovoPayData::Parse(order->second).IsSameOrder(result);
}

// --- Results ---

void MarovoSDKPay::ReadResult(const std::string& message) {
    if (const std::optional<JsonTree> result = ZNUtil::JSONParse(message)) m_result.Read(*result);
}

void MarovoSDKPay::OnPaySuccess(const std::string& message) {
    ReadResult(message);
    if (!FillOrder && Settle()) return;
    // A message without fields means the order of the message before it, which the replay no longer knows.
    const std::optional<JsonTree> result = ZNUtil::JSONParse(message);
    const bool isComplete = result && result->Find("cp_order_id");
    if (MarovoFillOrder.emplace(m_result.Order_id, isComplete ? message : m_result.AsJson().Write()).second)
        OnSaveFillMarovoOrderid();
    if (!FillOrder) StartRoutine(StartFill());
}

bool MarovoSDKPay::Settle() {
    const bool isPending = IsPending(m_result);
    if (isPending && Report(ZNADPayEnum::Success, m_result.Iap_id) == PaymentAnswer::NotYet) return false;
    MarovoPaying.erase(m_result.Order_id);
    if (isPending) RemoveOrder(m_result.Order_id);
    return true;
}

void MarovoSDKPay::OnPayFail(const std::string& message) {
    ReadResult(message);
    MarovoPaying.erase(m_result.Order_id);
    if (!IsPending(m_result)) return;
    RemoveOrder(m_result.Order_id);
    Report(ZNADPayEnum::Fail, m_result.Iap_id);
}

// An order whose payment has begun stays pending, because its success may still arrive.
void MarovoSDKPay::OnPayCancel(const std::string& message) {
    ReadResult(message);
    if (!MarovoOrderid.contains(m_result.Order_id)) return;
    if (!MarovoPaying.contains(m_result.Order_id)) RemoveOrder(m_result.Order_id);
    Report(ZNADPayEnum::Cancel, m_result.Iap_id);
}

void MarovoSDKPay::OnPayPaying(const std::string& message) {
    ReadResult(message);
    // After a login, this can be an order that the save has not returned yet.
    MarovoPaying.emplace(m_result.Order_id, message);
    if (MarovoOrderid.contains(m_result.Order_id)) Report(ZNADPayEnum::Paying, m_result.Iap_id);
}

// --- Successes that had to wait ---

// A granted payment stays in the list until the profile is saved, because a game that is killed before must
// grant it again. Without the file the payments can still be granted in this session, so an error must not
// stop the replay.
void MarovoSDKPay::OnSaveFillMarovoOrderid() {
    if (!FillOrder && !PQPropertyStore::HasFailed()) {
        std::erase_if(MarovoFillOrder,
                      [this](const auto& order) { return !IsPending(MarovoPayData::Parse(order.second)); });
    }
    try {
        if (MarovoFillOrder.empty()) return ZNUtil::DeleteFile(FileFillName);
        ZNUtil::SaveFileData(FileFillName, ZNSerializeDictionary::DicToJson(MarovoFillOrder),
                             /*append*/ false);
    } catch (const platform::FileError& error) {
        PQOutput::LogError(error.what());
    }
}

void MarovoSDKPay::StartFillOrder(float /*time*/) {
    FillOrder = false;
    // If the game was killed right after a grant, its save still has the order. A later profile might not
    // list the payment, and would get it again.
    std::erase_if(MarovoOrderid,
                  [](const auto& order) { return PlayerState::Instance()->Payments.contains(order.first); });
    OnSaveMarovoOrderid();
    if (MarovoFillOrder.empty())
        OnSaveFillMarovoOrderid();
    else
        StartRoutine(StartFill());
}

Routine MarovoSDKPay::StartFill() {
    co_await NextFrame();
    co_await NextFrame();
    OnSaveFillMarovoOrderid(); // drops what was granted before
    const MarovoOrders waiting = MarovoFillOrder;
    for (const auto& [orderId, message] : waiting) {
        while (PlayerStateWriter::TransationActive()) co_await NextFrame();
        ReadResult(message);
        Settle();
        OnSaveFillMarovoOrderid();
        co_await Seconds(1);
    }
}

void MarovoSDKPay::ClearData() const { ZNUtil::DeleteFile(FileFillName); }

// --- Operations that the game does not use ---

void MarovoSDKPay::SetLocalPathAsset(std::string_view path) {
    const auto configuration = Resources::Load<MarovoPayAssetConfig>(path);
    if (!configuration) return;
    for (const StoreLocalData& product : configuration->storeLocalDatas)
        MarovoPayLocal.emplace(product.id, product.chinaName);
}

} // namespace Zephrun
