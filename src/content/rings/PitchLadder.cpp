#include "content/rings/PitchLadder.h"

#include "platform/objects/Engine.h"
#include "platform/objects/Time.h"
#include "platform/sound/AudioSource.h"

namespace Zephrun {
namespace {

// Shared, because each sound plays on another object of the pool.
struct LadderPosition {
    std::size_t NextStep = 0;
    double LastSpawnTime = 0;
};

} // namespace

DESCRIBE(PitchLadder, Component, m_semitones, m_resetTime)

// Creates the shared position, so that the first ring of a run allocates nothing.
void PitchLadder::OnPrepare() { Engine::State<LadderPosition>(); }

void PitchLadder::OnEnable() {
    constexpr float semitonesPerOctave = 12;
    AudioSource* source = Get<AudioSource>();
    if (!source || m_semitones.empty()) return;
    // Real time, because the pause page plays a ring as its volume sample.
    LadderPosition& position = Engine::State<LadderPosition>();
    if (Time::Real() - position.LastSpawnTime > m_resetTime) position.NextStep = 0;
    position.LastSpawnTime = Time::Real();
    source->pitch = std::exp2(m_semitones[position.NextStep++ % m_semitones.size()] / semitonesPerOctave);
}

} // namespace Zephrun
