#pragma once
#include "core/Precompiled.h"

#include <gtest/gtest.h>
