/*
 * Describes the ladder's colour records and the component that holds them for reflection, without
 * any logic of its own.
 */
#include "profile/ladder/ProgressLadderMasterColours.h"

#include "platform/drawing/pictures/Picture.h"
#include "platform/interface/InterfaceMaterial.h"

DESCRIBE_ENUM(Zephrun::ProgressLadderElementState, Complete, Active, NotStarted)

namespace Zephrun {

// Each list element pairs a state with one set of colours. The field names here must match the
// header exactly, including `state` and `colours`, which have no prefix, so a renamed field has to
// change in both places.
DESCRIBE_RECORD(ProgressLadderPanelColours, m_cornerEdgeColour, m_cornerInnerColour, m_backgroundTexture,
                m_backgroundFadeStart, m_backgroundFadeEnd, m_borderColour, m_keyImageShader, m_keyImageTint)
DESCRIBE_RECORD(ProgressLadderPanelColoursListElement, m_name, state, colours)
DESCRIBE_RECORD(ProgressLadderRewardColours, m_edgeColour, m_innerColour, m_dropShadowColour,
                m_prizeBoxMaterial, m_prizeBoxTint)
DESCRIBE_RECORD(ProgressLadderRewardColoursListElement, m_name, state, colours)
DESCRIBE_RECORD(ProgressLadderTextColours, m_TextColour)
DESCRIBE_RECORD(ProgressLadderTextColoursListElement, m_name, state, colours)
DESCRIBE(ProgressLadderMasterColours, Component, m_defaultPanelColours, m_defaultRewardColours,
         m_defaultTextColours)

} // namespace Zephrun
