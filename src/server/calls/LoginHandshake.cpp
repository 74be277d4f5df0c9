/*
 * Computes and checks login answers; an answer contains its own random number, so the check needs
 * nothing but the challenge.
 */
#include "server/calls/LoginHandshake.h"

#include <limits>

namespace Zephrun {

int64_t LoginHandshake::ComputeAnswer(int64_t challenge, int32_t random) {
    constexpr int64_t prime = 1'000'000'007;
    const int64_t positive = challenge & std::numeric_limits<int64_t>::max();
    const int64_t product = positive % 1'000'000'000 * (random + 1) % prime;
    const int64_t body = product * (MaxRandom + 1) + random;
    int64_t digitSum = 0;
    for (int64_t rest = body; rest > 0; rest /= 10) digitSum += rest % 10;
    return body * 10 + digitSum % 10;
}

bool LoginHandshake::IsValid(int64_t challenge, int64_t answer) {
    if (answer < 0) return false;
    // Undoes the packing: challenge 5 with random 2 gives product 15, body 150002 and answer
    // 1500028, from which this reads 2 again.
    const auto random = static_cast<int32_t>(answer / 10 % (MaxRandom + 1));
    return answer == ComputeAnswer(challenge, random);
}

} // namespace Zephrun
