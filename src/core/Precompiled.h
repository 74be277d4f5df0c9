#pragma once
#include "platform/Precompiled.h"

#include "core/Platform.h"
#include "platform/objects/Engine.h"
// Precompiled because evaluating its 1,390 hashes takes a quarter of a second.
#include "shell/text/LanguageStringIdentifier.h"
