/*
 * Adapts GuiPage for dialogs: it fades in and out, uses the dialog camera, and leaves closing to
 * DialogSystem.
 */
#include "ui/pages/DialogPage.h"

#include "shell/TagNames.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/transitions/FadeTransition.h"

namespace Zephrun {

DESCRIBE(DialogPage, GuiPage, m_shadeDuration)

void DialogPage::Close() { DialogSystem::Instance()->CloseCurrentPage(); }

GuiPageTransition* DialogPage::GetTransition() const { return FadeTransition::Instance(); }

std::string_view DialogPage::CameraTagForCanvas() const { return TagNames::DialogCamera; }

} // namespace Zephrun
