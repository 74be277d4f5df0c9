#include "platform/drawing/pictures/Atlas.h"

#include <gtest/gtest.h>

namespace {

using namespace platform;

TEST(Atlas, FillsItsReservedLayersBeforeItGrows) {
    Atlas& atlas = Atlas::Get();
    const Pixels largest{glm::ivec2(Atlas::LargestItem)}; // with the gaps, a layer has room for only one
    const float first = atlas.Add(largest).Layer;
    atlas.ReserveLayers(1);
    const int layers = atlas.CurrentTexture()->Layers();
    atlas.ReserveLayers(1);
    EXPECT_EQ(atlas.Add(largest).Layer, first + 1);
    EXPECT_EQ(atlas.CurrentTexture()->Layers(), layers);
}

} // namespace
