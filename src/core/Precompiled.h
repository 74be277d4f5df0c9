#pragma once
#include "platform/Precompiled.h"

#include "core/Platform.h"
#include "platform/objects/Engine.h"
