#pragma once
#include "platform/Precompiled.h"
