#include "analytics/pipeline/Analytics.h"
#include "tests/platform/EngineTest.h"
