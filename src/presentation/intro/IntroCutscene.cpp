/*
 * Reacts to the StartRunning event by copying the template object, waking the copy and playing its
 * Cutscene. Where no cutscene can be copied it raises CutsceneFinished itself, so that listeners
 * waiting for that event are still released.
 */
#include "presentation/intro/IntroCutscene.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/intro/Cutscene.h"

namespace Zephrun {

DESCRIBE(IntroCutscene, MonoSingleton<IntroCutscene>, m_cutsceneTemplate, m_shortVersion, Event_StartRunning)

void IntroCutscene::OnCreate() {
    MonoSingleton::OnCreate();
    if (Instance() == this) PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
}

void IntroCutscene::Event_StartRunning() {
    // The boss has its own fly-in, and raises "CutsceneFinished" when that begins.
    if (BossLoader::IsBossLoaded()) return;
    if (!m_cutsceneTemplate) {
        PQOutput::LogError("IntroCutscene has no m_cutsceneTemplate; the run starts without an intro.");
        return PQEventDispatch::GenerateEvent(EventNames::CutsceneFinished);
    }
    Object& cutscene = m_cutsceneTemplate->Owner().Copy();
    cutscene.PrepareSubtree();
    cutscene.SetActive(true);
    // The exchange passes the old value and leaves true behind: false for the first run, true for
    // the next. A boss run returns earlier and so does not use up the long version.
    cutscene.Get<Cutscene>()->Play(std::exchange(m_shortVersion, true));
}

} // namespace Zephrun
