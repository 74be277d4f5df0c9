#!/usr/bin/env python3
"""Writes the four still pictures of every character into data/pictures/characters.

They are flattened from the animated runner, data/templates/menu/runner.xml, so both always look the same.
"""
import pathlib
import re
import xml.etree.ElementTree as Xml

DATA = pathlib.Path(__file__).resolve().parent.parent / "data"
CHARACTERS = ["Velko", "Fenlo", "Brakka", "Pella", "Wyndie", "Umbrik", "Crocan"]
RUNNER = Xml.parse(DATA / "templates/menu/runner.xml").getroot()
PALETTE = {name: value for colors in Xml.parse(DATA / "styles.xml").iter("colors") for name, value in colors.items()}
ANCHORS = {"center": (0.5, 0.5), "bottom": (0.5, 0), "left": (0, 0.5)}
# One moment of the idle animation, in degrees.
POSE = {"scarf1": 2, "scarf2": 7, "scarf3": -6, "scarf4": -9, "head": 3, "pinwheel": 12}


def names(attribute):
    return [name.strip() for name in RUNNER.find("RunnerPicture").get(attribute).split(",")]


def multiply(color, tint):
    tint = PALETTE.get(tint, tint)
    return "#" + "".join(f"{int(color[i:i + 2], 16) * int(tint[i:i + 2], 16) // 255:02X}" for i in (1, 3, 5))


def place(rect, parent_size):
    """Returns the left and bottom edge within the parent, the size and the pivot; see Placement.h."""
    anchor, *numbers = rect.split()
    numbers = [float(number) for number in numbers]
    if anchor == "fill":
        left, top, right, bottom = numbers or [0] * 4
        return (left, bottom), (parent_size[0] - left - right, parent_size[1] - top - bottom), (0.5, 0.5)
    size = numbers[2:4]
    corner = [ANCHORS[anchor][axis] * (parent_size[axis] - size[axis]) + numbers[axis] for axis in (0, 1)]
    return corner, size, numbers[4:6] or (0.5, 0.5)


def piece(sprite, size, tint):
    """The shapes of a picture, stretched over a rectangle whose bottom left corner is the origin."""
    source = (DATA / "pictures" / f"{sprite}.svg").read_text()
    x, y, width, height = map(float, re.search(r'viewBox="([^"]*)"', source)[1].split())
    shapes = re.sub(r"\s*\n\s*", "", source[source.index(">") + 1:source.rindex("</svg>")])
    if tint:
        shapes = re.sub(r"#[0-9A-F]{6}", lambda color: multiply(color[0], tint), shapes)
    scale = f"scale({size[0] / width:.4g} {size[1] / height:.4g})"
    return f'<g transform="{scale} translate({0 - x:g} {-y - height:g})">{shapes}</g>'


class Look:
    """The runner as one character."""

    def __init__(self, character):
        index = CHARACTERS.index(character)
        self.tints = {name: names("m_suits")[index] for name in names("m_suitPieces")}
        self.tints |= {name: names("m_scarves")[index] for name in names("m_scarfPieces")}
        owners = dict(zip(names("m_characterContent")[1:], CHARACTERS))
        owners |= dict(zip(names("m_extraContentObjects"), names("m_extraContentTypes")))
        self.hidden = {name for name, owner in owners.items() if owner != character}
        folder = DATA / "Characters" / f"Character{character}"
        information = Xml.parse(folder / f"s_character_{character.lower()}_info.xml").getroot()[0]
        self.light = PALETTE[information.get("m_gradientStart")]
        self.dark = PALETTE[information.get("m_gradientEnd")]

    def content(self, element, size):
        """An element's picture and children, with its bottom left corner at the origin."""
        parts = []
        if element.get("sprite"):
            parts.append(piece(element.get("sprite"), size, self.tints.get(element.get("name"), element.get("color"))))
        for child in element:
            if not child.get("rect") or child.get("name") in self.hidden:
                continue
            corner, child_size, pivot = place(child.get("rect"), size)
            transform = f"translate({corner[0]:g} {0 - corner[1]:g})"
            angle = float(child.get("rotation", "0 0 0").split()[2]) + POSE.get(child.get("name"), 0)
            if angle:
                transform += f" rotate({-angle:g} {pivot[0] * child_size[0]:g} {0 - pivot[1] * child_size[1]:g})"
            parts.append(f'<g transform="{transform}">{self.content(child, child_size)}</g>')
        return "\n".join(parts)

    def draw(self, name, x, y, scale):
        """The named element, with the middle of its bottom edge at x, y."""
        element = RUNNER.find(f".//*[@name='{name}']")
        size = place(element.get("rect"), (0, 0))[1]
        transform = f"translate({x:g} {y:g}) scale({scale:g}) translate({-size[0] / 2:g} 0)"
        return f'<g transform="{transform}">\n{self.content(element, size)}\n</g>'

    def gradient(self, top, bottom):
        return (f'<linearGradient id="backdrop" gradientUnits="userSpaceOnUse" x1="0" y1="{top}" x2="0" y2="{bottom}">'
                f'<stop offset="0" stop-color="{self.light}"/><stop offset="1" stop-color="#FFFDF5"/></linearGradient>')


def rays(x, y, radius, fill):
    ray = f'M0,0 L{-radius * 0.13:g},{-radius * 0.99:g} h{radius * 0.26:g} z'
    return "\n".join(f'<path transform="translate({x} {y}) rotate({angle})" d="{ray}" {fill}/>' for angle in range(0, 360, 30))


def figure(look):
    """The whole runner, on a transparent square."""
    return 600, 600, look.draw("figure", 300, 550, 1)


def portrait(look):
    """The runner on a card, for the choice in a tunnel."""
    return 200, 200, "\n".join([
        look.gradient(0, 300), '<rect width="200" height="200" rx="26" fill="url(#backdrop)"/>',
        rays(100, 104, 96, 'fill="#FFFFFF" fill-opacity=".25"'), look.draw("figure", 101, 188, 0.365)])


def icon(look):
    """The head on a disc, for small buttons and lists."""
    return 128, 128, "\n".join([
        look.gradient(0, 220), f'<circle cx="64" cy="64" r="63" fill="{look.dark}"/>',
        '<circle cx="64" cy="64" r="57" fill="url(#backdrop)"/>', look.draw("head", 64, 116, 0.32)])


def background(look):
    """Rays and a circle of pinwheels that fade towards the edge. It suits any backdrop, and may rotate."""
    fade = ('<radialGradient id="{0}" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="256">'
            '<stop offset=".1" stop-color="{1}" stop-opacity="{2}"/><stop offset="1" stop-color="{1}" stop-opacity="0"/>'
            '</radialGradient>')
    pinwheels = [f'<g opacity=".55" transform="rotate({angle})">{look.draw("pinwheel", 0, -140, 0.36)}</g>'
                 for angle in range(15, 360, 60)]
    return 512, 512, "\n".join([
        fade.format("tint", look.light, 1), fade.format("light", "#FFFFFF", 0.7), '<g transform="translate(256 256)">',
        '<circle r="256" fill="url(#tint)"/>', rays(0, 0, 256, 'fill="url(#light)"'), *pinwheels, "</g>"])


def main():
    folder = DATA / "pictures/characters"
    folder.mkdir(exist_ok=True)
    for character in CHARACTERS:
        for picture in (figure, portrait, icon, background):
            width, height, shapes = picture(Look(character))
            (folder / f"{character.lower()}_{picture.__name__}.svg").write_text(
                f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}">\n'
                f"<!-- Written by tools/make_runner_pictures.py. -->\n{shapes}\n</svg>\n")


if __name__ == "__main__":
    main()
