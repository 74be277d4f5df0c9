/*
 * Fills the texts of the debug status bar. The version and bundle lines are composed once at the
 * start, while the server status and the track section are renewed on each frame, and only while
 * their texts are visible. The section name passes through the HUD object that the static
 * reference points to, and is then copied from there to the text.
 */
#include "debug/menu/status/DebugStatusBar.h"

#include "platform/device/Device.h"
#include "platform/interface/Text.h"
#include "runner/character/Character.h"
#include "runner/character/Team.h"
#include "server/ServerDispatch.h"
#include "server/calls/WQNet.h"
#include "shell/VersionIdentifiers.h"
#include "shell/device/SupportedDevices.h"
#include "shell/device/SupportedFeatures.h"
#include "track/segments/TrackSection.h"
#include "track/segments/TrackSegment.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(DebugStatusBar, Component, m_versionText, m_bundleText, m_serverText, m_gameplaySectionText)

namespace {

bool IsShown(const Ref<Text>& text) { return text && text->IsActiveAndEnabled(); }

// Each step from runner to segment to section may yield null. The name is then empty, which clears
// the text and leaves no stale section on show.
std::string_view CurrentSectionName() {
    const Character* const runner = Team::RunningCharacter();
    const TrackSegment* const segment = runner ? runner->CurrentSegment() : nullptr;
    const TrackSection* const section = segment ? segment->Section() : nullptr;
    return section ? std::string_view(section->Name()) : std::string_view();
}

} // namespace

void DebugStatusBar::OnStart() {
    Component::OnStart();
    // The third part of the version line is the word "Batched" where batching is supported, and
    // otherwise the memory in megabytes.
    const std::string memory = SupportedFeatures::IsBatchingAndCombiningSupported()
                                   ? "Batched"
                                   : ToText(Device::MemoryInMegabytes());
    SetPartText(m_versionText, Format("Version: {0} - {1} {2}", VersionIdentifiers::Version,
                                      EnumName(SupportedDevices::getCurrentDeviceType()), memory));
    SetPartText(m_bundleText, Format("{0} - {1} [{2}]", VersionIdentifiers::BundleIdentifier,
                                     VersionIdentifiers::BundleVersion, ServerURLs::MainServer()));
}

void DebugStatusBar::OnFrame() {
    if (IsShown(m_serverText)) m_serverText->text = ServerDispatch::GetDebugStatusString();
    if (IsShown(m_gameplaySectionText) && s_gameplayHUD) {
        s_gameplayHUD->Section = CurrentSectionName(); // the HUD itself leaves this text empty
        m_gameplaySectionText->text = s_gameplayHUD->Section;
    }
}

} // namespace Zephrun
