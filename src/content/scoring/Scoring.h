#pragma once

namespace Zephrun {

// Will count the run's score.
class Scoring {
public:
    enum class ScoreCriteria { Smash = 11, Mine = 12 };

    static void AddScore(ScoreCriteria /*criteria*/, int /*quantity*/) {}
};

} // namespace Zephrun
