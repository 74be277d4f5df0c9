// Registers the elements of layout files:
//
//     <canvas>, <group>                containers; a group can fade its content and disable its input
//     <image>, <text>, <paragraph>     a paragraph takes the height of its text
//     <button>, <toggle>               each has its own image
//     <input>                          an image with a text inside, which the player can edit
//     <particleImage>                  particles that are drawn with a picture
//     <column>, <row>                  arrange their children in a line
//     <grid>                           arranges its children in rows
//     <scroll>                         clips and scrolls its first child
//
// Every element has a rectangle and accepts `rect`. Its other attributes are the members of its components.
#include "platform/data/SceneReader.h"
#include "platform/interface/Button.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/ClipArea.h"
#include "platform/interface/GridLayout.h"
#include "platform/interface/Image.h"
#include "platform/interface/InputField.h"
#include "platform/interface/LineLayout.h"
#include "platform/interface/ParticleImage.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/ScrollView.h"
#include "platform/interface/Text.h"
#include "platform/interface/TextFitter.h"
#include "platform/interface/Toggle.h"
#include "platform/particles/ParticleSystem.h"

namespace platform {
namespace {

template <class... Components>
bool Add(std::string_view element) {
    return SceneReader::AddKind({element, {&Rectangle::s_class, &Components::s_class...}});
}

[[maybe_unused]] const bool s_added[] = {
    Add<Canvas>("canvas"),
    Add<CanvasGroup>("group"),
    Add<Image>("image"),
    Add<Text>("text"),
    Add<Text, TextFitter>("paragraph"),
    Add<Image, Button>("button"),
    Add<Image, Toggle>("toggle"),
    Add<Image, InputField>("input"),
    Add<ParticleImage, ParticleSystem>("particleImage"),
    Add<VerticalLayout>("column"),
    Add<HorizontalLayout>("row"),
    Add<GridLayout>("grid"),
    Add<ClipArea, ScrollView>("scroll"),
};

} // namespace
} // namespace platform
