#pragma once

#include "ui/pages/MenuPage.h"

namespace Zephrun {

// A menu page that sells companion sprites. Its layout does all the work.
class SpriteStorePage : public MenuPage {
    REFLECTED
};

} // namespace Zephrun
