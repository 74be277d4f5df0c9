#pragma once

namespace Zephrun {

// Keeps the score of a run.
// PENDING: Scoring. Placeholder: it drops every score and has only two of the criteria.
class Scoring {
public:
    enum class ScoreCriteria { Smash = 11, Mine = 12 };

    static void AddScore(ScoreCriteria /*criteria*/, int /*quantity*/) {}
};

} // namespace Zephrun
