#include "publisher/adverts/AdvertOffer.h"

#include "server/ServerDispatch.h"

namespace Zephrun {

namespace {

constexpr double longestWait = 5; // seconds

} // namespace

AdvertOffer::State AdvertOffer::Update(bool isReady) {
    if (isReady) {
        m_waitStart.reset();
        return State::Ready;
    }
    if (ServerDispatch::GetConnectionState() == ServerDispatch::ConnectionState::NoInternet)
        return State::Offline;
    if (!m_waitStart) m_waitStart = Time::Real();
    return Time::Real() - *m_waitStart < longestWait ? State::Waiting : State::Unavailable;
}

} // namespace Zephrun
