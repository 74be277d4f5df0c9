#!/usr/bin/env python3
"""Writes the companion sprites' pictures (data/pictures/sprites) and paper bodies (data/models/sprites/paper).

Both come from the same shapes, so a lantern in a run resembles its picture. The kinds, with their colours and
shapes, are listed in make_sprite_catalogue.py."""

import math
import pathlib
from typing import NamedTuple

import make_sprite_catalogue

DATA = pathlib.Path(__file__).resolve().parent.parent / "data"

NIGHT, PAPER, WHITE = "#14213D", "#FFFDF5", "#FFFFFF"
GOLD, AMBER, GOLD_EDGE, CORAL = "#FFD54A", "#FF9A1F", "#B8620B", "#EF476F"
TEAL, BLUE, INK = "#2A9D8F", "#2F6FD6", "#3A1F33"
FLAME, DUSK = "#FFF8D8", "#4A1F5C"  # paper is mixed with these where it is lit and shaded


class Shape(NamedTuple):
    profile: list  # radius and height, from the top to the bottom; the caps sit at the heights 60 and -60
    is_round: bool = True  # otherwise it is folded from flat panels
    has_hoops: bool = False  # horizontal ribs instead of vertical ones


SHAPES = {
    "round": Shape([(30, 60), (60, 40), (73, 0), (60, -40), (30, -60)]),
    "pumpkin": Shape([(30, 60), (68, 48), (86, 0), (68, -48), (30, -60)]),
    "barrel": Shape([(30, 60), (55, 51), (63, 24), (63, -24), (55, -51), (30, -60)], has_hoops=True),
    "pear": Shape([(30, 60), (47, 40), (70, 2), (77, -30), (62, -53), (30, -60)], has_hoops=True),
    "box": Shape([(30, 60), (70, 44), (62, -46), (30, -60)], is_round=False),
    "diamond": Shape([(30, 60), (80, 14), (80, -6), (30, -60)], is_round=False),
    "sky": Shape([(0, 84), (44, 73), (68, 36), (60, -14), (40, -60)]),
}


class Kind(NamedTuple):
    name: str
    primary: str
    secondary: str
    shape: str
    face: str
    emblem: str
    badge: str = ""  # tells the kinds with one emblem apart: a clover raises a chance, a clock a duration


# The face, the emblem and the badge of each kind.
FEATURES = {
    "penny": ("laughing", "rings"),
    "nova": ("smiling", "star"),
    "echo": ("singing", "chain"),
    "spark": ("winking", "lightning"),
    "gale": ("bold", "lightning", "clock"),
    "tug": ("cheeky", "magnet", "clover"),
    "buckle": ("smiling", "shield", "clover"),
    "loop": ("singing", "kite", "clover"),
    "twin": ("winking", "double", "clover"),
    "cling": ("smiling", "magnet", "clock"),
    "bastion": ("bold", "shield", "clock"),
    "encore": ("laughing", "double", "clock"),
    "swing": ("laughing", "kite", "clock"),
    "thrift": ("cheeky", "purse"),
    "ember": ("bold", "mine"),
    "mercy": ("calm", "heart"),
    "dart": ("bold", "arrows"),
    "clover": ("winking", "clover"),
}
KINDS = [Kind(kind.name, *kind.colours.split(), kind.shape, *FEATURES[kind.name]) for kind in make_sprite_catalogue.KINDS]


# --- Drawing ---


def mix(color, other, share):
    channels = [(int(color[i : i + 2], 16), int(other[i : i + 2], 16)) for i in (1, 3, 5)]
    return "#" + "".join(f"{round(a + (b - a) * share):02X}" for a, b in channels)


def shaded(color, share=0.22):
    # Plain purple would turn yellow paper grey, so the shade passes through red.
    return mix(mix(color, "#D02A3C", share * 0.35), DUSK, share * 0.75)


def fill(path, color, opacity=1):
    return f'<path d="{path}" fill="{color}"' + (f' fill-opacity="{opacity}"/>' if opacity < 1 else "/>")


def line(path, color, width, inside="none"):
    return f'<path d="{path}" fill="{inside}" stroke="{color}" stroke-width="{width}"/>'


def oval(x, y, rx, ry, color):
    return f'<ellipse cx="{x}" cy="{y}" rx="{rx}" ry="{ry}" fill="{color}"/>'


def dot(x, y, radius, color):
    return f'<circle cx="{x}" cy="{y}" r="{radius}" fill="{color}"/>'


def hoop(x, y, radius, color, width):
    return f'<circle cx="{x}" cy="{y}" r="{radius}" fill="none" stroke="{color}" stroke-width="{width}"/>'


def bar(x, y, width, height, color):
    """A rounded bar around its centre."""
    corner = min(width, height) * 0.42
    return f'<rect x="{x - width / 2:g}" y="{y - height / 2:g}" width="{width}" height="{height}" rx="{corner:.1f}" fill="{color}"/>'


def place(parts, x=0, y=0, scale=1, turn=0):
    return f'<g transform="translate({x},{y}) rotate({turn}) scale({scale})">{"".join(parts)}</g>'


def on_both_sides(*parts):
    return "".join(parts) + f'<g transform="scale(-1,1)">{"".join(parts)}</g>'


def star(points, outer, inner):
    corners = [(outer if i % 2 == 0 else inner, i * math.pi / points) for i in range(2 * points)]
    return "M" + " ".join(f"{r * math.sin(a):.1f},{-r * math.cos(a):.1f}" for r, a in corners) + "z"


def sparkle(x, y, size):
    return place([fill("M0,-10 Q1.5,-1.5 10,0 Q1.5,1.5 0,10 Q-1.5,1.5 -10,0 Q-1.5,-1.5 0,-10z", GOLD)], x, y, size / 10)


# --- Emblems, within a radius of 22 ---

CLOVER_LEAF = fill("M0,0 C-17,-9 -9,-25 0,-17 C9,-25 17,-9 0,0z", "#2FA84F")
GOLD_RING = [hoop(0, 0, 10.5, GOLD_EDGE, 9), hoop(0, 0, 10.5, GOLD, 5)]
CHAIN_LINK = "M-3,-8 h6 a8,8 0 0 1 0,16 h-6 a8,8 0 0 1 0,-16z"

EMBLEMS = {
    "rings": [place(GOLD_RING, -7, -4), place(GOLD_RING, 7, 4)],
    "star": [line(star(5, 20, 10), GOLD_EDGE, 6), line(star(5, 19, 9.5), GOLD, 2, GOLD)],
    "chain": [place([on_both_sides(place([line(CHAIN_LINK, AMBER, 4.5)], 13.5)), line("M-9,0 H9", CORAL, 6)], scale=0.92, turn=-40)],
    "lightning": [line("M6,-20 L-12,3 H-1 L-6,20 L13,-5 H2z", "#0E8FB0", 4, "#19B9E6")],
    "magnet": [place([line("M-11,14 V-3 a11,11 0 0 1 22,0 V14", "#E8264F", 10), on_both_sides(bar(11, 14, 11, 11, "#7C93B5"))], turn=20)],
    "shield": [fill("M0,-21 q8,5 18,6 v13 q0,16 -18,24 q-18,-8 -18,-24 v-13 q10,-1 18,-6z", "#4FA3F0"),
               fill("M0,-21 q8,5 18,6 v13 q0,16 -18,24z", BLUE), line("M-8,0 l6,6 l10,-13", WHITE, 4.5)],
    "kite": [place([line("M0,12 q-7,5 -2,10", CORAL, 3.5), fill("M0,-23 L16,-7 L0,16 L-16,-7z", TEAL),
                    fill("M0,-23 L16,-7 H-16 L0,16z", AMBER)], turn=22)],
    "double": [line("M-19,-2 l12,14 m0,-14 l-12,14 M1,-7 c0,-11 17,-11 16,0 c0,6 -10,11 -15,19 h16", CORAL, 5.5)],
    "purse": [fill("M-6,-9 L-12,-20 q12,4 24,0 L6,-9 C24,2 23,20 0,20 C-23,20 -24,2 -6,-9z", "#A8602A"),
              bar(0, -9, 17, 5, CORAL), hoop(0, 7, 6, GOLD, 4)],
    "mine": [line(star(8, 21, 12), "#E8264F", 2, "#E8264F"), dot(0, 0, 14, NIGHT), dot(-4, -4, 4.5, "#8FA3CC")],
    "heart": [fill("M0,20 q-21,-13 -21,-26 a11,11 0 0 1 21,-5 a11,11 0 0 1 21,5 q0,13 -21,26z", CORAL),
              line("M0,-4 v13 m-6.5,-6.5 h13", WHITE, 4.5)],
    "arrows": [line("M-14,-13 l12,13 l-12,13", "#19B9E6", 7), line("M3,-13 l12,13 l-12,13", BLUE, 7)],
    "clover": [*(place([CLOVER_LEAF], turn=45 + 90 * i, scale=1.05) for i in range(4)), dot(0, 0, 3, "#B8F0A0")],
    "clock": [dot(0, 0, 22, BLUE), line("M0,-12 V1 L10,7", WHITE, 6)],
}


def medallion(kind, is_held=True):
    """The emblem on a disc."""
    parts = [dot(0, 2.5, 33, shaded(kind.secondary, 0.4)), dot(0, 0, 33, kind.secondary), dot(0, 0, 28, PAPER), *EMBLEMS[kind.emblem]]
    if is_held:
        parts.append(on_both_sides(oval(33, -8, 9, 10, shaded(kind.primary, 0.35)), oval(33, -10, 8.5, 9, mix(kind.primary, FLAME, 0.3))))
    if kind.badge:
        parts.append(place([dot(0, 2, 27, shaded(kind.secondary, 0.4)), dot(0, 0, 26, PAPER), *EMBLEMS[kind.badge]], 27, 21, 0.62))
    return parts


# --- Faces ---


def open_eye(x):
    return oval(x, 0, 9.5, 12.5, INK) + dot(x - 3, -4.5, 4.2, WHITE) + dot(x + 3.5, 5.5, 2, WHITE)


EYES = open_eye(-26) + open_eye(26)
SMILE = line("M-8,13 q8,9 16,0", INK, 4.5)
OPEN_MOUTH = line("M-9,11 h18 q-1,14 -9,14 q-8,0 -9,-14z", INK, 2, INK) + oval(0, 21, 5.5, 3.5, "#FF8FA0")

FACES = {
    "smiling": [EYES, SMILE],
    "laughing": [EYES, OPEN_MOUTH],
    "singing": [EYES, oval(0, 17, 6, 7, INK), oval(0, 20, 3.5, 2.5, "#FF8FA0")],
    "cheeky": [EYES, line("M-12,13 q6,9 12,0 q6,9 12,0", INK, 4)],
    "winking": [open_eye(-26), line("M34,-7 l-15,7 l15,6", INK, 5), OPEN_MOUTH],
    "bold": [EYES, on_both_sides(line("M18,-19 q8,-5 16,-4", INK, 4.5)), line("M-11,12 h22 q-2,12 -11,12 q-9,0 -11,-12z", INK, 3.5, WHITE)],
    "calm": [on_both_sides(line("M16,3 q10,-14 20,0", INK, 5)), SMILE],
}
CHEEKS = on_both_sides(fill("M32,15 a10,6 0 1 0 20,0 a10,6 0 1 0 -20,0", "#FF4F7B", 0.5))


# --- Paper bodies ---


def meridian(shape, share, upwards=False):
    """The path along the profile, without a command for its first point. `share` is -1 at the left edge and 1 at the right."""
    points = [complex(radius * share, -height) for radius, height in shape.profile][:: -1 if upwards else 1]

    def text(*values):
        return " ".join(f"{value.real:.1f},{value.imag:.1f}" for value in values)

    if not shape.is_round:
        return text(*points)
    padded = [points[0], *points, points[-1]]
    spans = zip(padded, padded[1:], padded[2:], padded[3:])
    return text(points[0]) + "".join(" C" + text(b + (c - a) / 6, c - (d - b) / 6, c) for a, b, c, d in spans)


def panel(shape, left, right):
    return f"M{meridian(shape, left)} L{meridian(shape, right, upwards=True)}z"


def paper(kind, shape):
    color = kind.primary
    glow = mix(color, PAPER, 0.8)
    parts = [
        f'<radialGradient id="glow" gradientUnits="userSpaceOnUse" cx="0" cy="4" r="66"><stop offset="0" stop-color="{glow}" '
        f'stop-opacity="0.95"/><stop offset="1" stop-color="{glow}" stop-opacity="0"/></radialGradient>',
        line(panel(shape, -1, 1), shaded(color, 0.3), 4, color),
        fill(panel(shape, 0.72, 1), shaded(color)),
        fill(panel(shape, -0.72, -0.36 if shape.is_round else 0.72), mix(color, FLAME, 0.18)),
    ]
    if shape.has_hoops:
        ribs = "".join(f"M{-radius},{-height} q{radius},12 {2 * radius},0" for radius, height in shape.profile[1:-1])
    elif shape.is_round:
        ribs = "".join("M" + meridian(shape, share) for share in (-0.72, -0.36, 0.36, 0.72))
    else:
        ribs = "".join("M" + meridian(shape, share) for share in (-0.72, 0.72))
        ribs += "".join(f"M{-radius},{-height} h{2 * radius}" for radius, height in shape.profile[1:-1])
    parts.append(line(ribs, shaded(color, 0.13), 2))
    parts.append(fill(panel(shape, -1, 1), "url(#glow)"))
    return parts


def body(kind, shape, face_size=1):
    return [*paper(kind, SHAPES[shape]), place([CHEEKS, *FACES[kind.face]], y=-7, scale=face_size)]


# --- What the lanterns wear ---


def cap(y, color, width=66):
    return bar(0, y + 1.5, width, 15, shaded(color, 0.35)) + bar(0, y - 1, width, 12, color)


def tassel(x, y, cord, color, turn=0):
    tuft = [fill("M-4,3 h8 l6,22 q-10,5 -20,0z", color), fill("M0,3 h4 l6,22 q-5,2.5 -10,2.5z", shaded(color)), dot(0, 0, 5.5, GOLD)]
    return place([line(f"M0,0 v{cord}", GOLD_EDGE, 3), place(tuft, y=cord)], x, y, turn=turn)


def ribbons(color):
    return on_both_sides(fill("M24,-64 C60,-84 70,-44 108,-56 L100,-42 L112,-30 C70,-18 62,-66 24,-54z", shaded(color, 0.12)))


def bow(color):
    loop = fill("M0,0 C10,-24 36,-28 35,-8 C34,8 12,6 0,0z", color) + fill("M4,-2 C12,-13 24,-16 24,-8 C23,-2 12,-1 4,-2z", shaded(color, 0.35))
    return place([on_both_sides(loop), dot(0, -2, 8.5, GOLD_EDGE), dot(0, -3, 7.5, GOLD)], y=-70)


def wings(color):
    """Folded fans of paper."""
    tips = [(96, -96), (124, -72), (130, -42), (122, -14), (104, 8), (84, 20)]
    outline = "M40,0 L66,-62 " + " ".join(f"{x},{y}" for x, y in tips) + "z"
    folds = [fill(f"M40,0 L{a[0]},{a[1]} {b[0]},{b[1]}z", mix(color, PAPER, 0.45 if i % 2 else 0.8)) for i, (a, b) in enumerate(zip(tips, tips[1:]))]
    return on_both_sides(line(outline, shaded(color, 0.1), 6, mix(color, PAPER, 0.45)), *folds)


def crown(color):
    points = "M-26,0 L-33,-27 L-15,-15 L0,-35 L15,-15 L33,-27 L26,0z"
    parts = [line(points, GOLD_EDGE, 4, GOLD), fill("M0,-32 L14,-13 L30,-23 L24.5,-2 H0z", "#FFB52E")]
    parts += [dot(x, y, 5, color) for x, y in [(-33, -28), (0, -36), (33, -28)]]
    return place(parts, y=-66)


# --- The four looks of a kind ---


def child(kind):
    trim = kind.secondary
    parts = [hoop(0, -75, 11, shaded(trim, 0.2), 6), *body(kind, kind.shape, 1.08), cap(-62, trim), cap(62, trim), place(medallion(kind), y=62, scale=1.12)]
    return [place(parts, y=-4, scale=0.96, turn=-5)]


def teen(kind):
    trim = kind.secondary
    parts = [ribbons(trim), tassel(0, 80, 16, trim), *body(kind, kind.shape), cap(-62, trim), cap(62, trim), bow(trim), place(medallion(kind), y=58)]
    return [place(parts, y=-14, scale=1.02, turn=4)]


def adult(kind):
    trim = kind.secondary
    parts = [wings(trim), on_both_sides(tassel(44, 40, 42, trim, -24)), tassel(0, 80, 18, trim)]
    parts += [place([*body(kind, kind.shape, 0.96), cap(-62, trim, 76), cap(62, trim), crown(trim)], scale=1.1), place(medallion(kind), y=62, scale=1.05)]
    return [place(parts, y=-6, scale=0.95), sparkle(-104, 58, 12), sparkle(108, 48, 9), sparkle(-60, -108, 8), sparkle(62, -112, 10)]


def consumable(kind):
    """A sky lantern: it flies once, on its own flame."""
    flame = [fill("M0,44 C-26,22 -22,0 0,0 C22,0 26,22 0,44z", "#FF7A3C"), fill("M0,30 C-15,16 -13,0 0,0 C13,0 15,16 0,30z", GOLD)]
    parts = [place(flame, y=58, scale=1.3), *body(kind, "sky"), cap(60, kind.secondary, 88)]
    embers = [dot(-52, 96, 5, AMBER), dot(-30, 116, 3.5, GOLD), dot(-70, 72, 3, GOLD)]
    return [place(parts, -8, -16, 1.1, 8), *embers, place(medallion(kind, is_held=False), 56, 50, 1.12)]


LOOKS = [child, teen, adult, consumable]


def picture(parts):
    return "\n".join([
        '<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256">',
        "<!-- Written by tools/make_lanterns.py. -->",
        '<g transform="translate(128,128)" stroke-linecap="round" stroke-linejoin="round">', *parts, "</g>", "</svg>", ""])


# --- The models ---

MODEL_SCALE = 1 / 140  # a body is about one unit wide
MODEL_DEPTH = 0.6  # a share of the width; the face floats in front of every shape


def model(shape):
    """A white body, which the game tints. It is unlit, so its tones are painted: bright where the flame shines through.
    Its front always turns to the camera, so it has no back."""
    angles = [-120, -90, -54, -20, 20, 54, 90, 120] if shape.is_round else [-125, -90, -44, 44, 90, 125]

    def corner(angle, radius, height):
        point = (math.sin(math.radians(angle)) * radius, height, -math.cos(math.radians(angle)) * radius * MODEL_DEPTH)
        return " ".join(f"{value * MODEL_SCALE:.3f}" for value in point)

    lines = ["<!-- Written by tools/make_lanterns.py. -->", "<Model>"]
    for upper, lower in zip(shape.profile, shape.profile[1:]):
        for left, right in zip(angles, angles[1:]):
            sideways = min(abs(left + right + 24) / 180, 1)
            downwards = abs(upper[1] + lower[1] - 16) / 130
            tone = mix(WHITE, "#C8A8B4", min(0.7 * sideways**2 + 0.5 * downwards**2, 1))
            points = [corner(left, *lower), corner(left, *upper), corner(right, *upper), corner(right, *lower)]
            lines.append(f'  <quad color="{tone}" points="{"  ".join(points)}"/>')
    return "\n".join([*lines, "</Model>", ""])


def write(path, text):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(text)


for kind in KINDS:
    for look in LOOKS:
        write(DATA / f"pictures/sprites/{kind.name}_{look.__name__}.svg", picture(look(kind)))
for name, shape in SHAPES.items():
    write(DATA / f"models/sprites/paper/{name}.xml", model(shape))
