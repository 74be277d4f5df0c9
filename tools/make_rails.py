#!/usr/bin/env python3
"""Writes the models of the ground rails and the high rails to data/models/road/rails.

A rail's profile follows the piece's path in data/zones/Common_tracks_data.xml, which is a smooth step.
"""
from pathlib import Path

FOLDER = Path(__file__).resolve().parent.parent / "data/models/road/rails"
LENGTH = 30
STEP = 3  # the length of one face of a level rail
SLEEPER_SPACING = 2  # on a high rail
TOP, HALF_TOP = 0.03, 0.09
BOTTOM, HALF_BOTTOM = -0.16, 0.19
WATER = -2.2  # the height of the water, seen from level 0
# The rails are steel, so that the golden rings stand out against them.
COLORS = ('rail="#4468B8" shine="#F4FAFF" shine2="#CFE4FA" wood="#9C6B3A" wood2="#6E4526" '
          'water="#2F6C97" foam="#6FB3CF"')

# name: (rise, the height of its start above level 0)
GROUND_RAILS = {"ground": (0, 0), "raised": (0, 2), "half_up": (2, 0), "half_down": (-2, 2)}
# name: rise
HIGH_RAILS = {"high": 0, "high_up": 4, "high_down": -4}


def numbers(points):
    return " ".join(f"{round(number, 3) + 0:g}" for point in points for number in point)


def quad(color, *points):
    return f'  <quad color="{color}" points="{numbers(points)}"/>'


def height(rise, z):
    t = z / LENGTH
    return rise * t * t * (3 - 2 * t)


def bar(rise):
    lines = []
    step = 1 if rise else STEP
    for z0 in range(0, LENGTH, step):
        z1 = z0 + step
        y0, y1 = height(rise, z0), height(rise, z1)
        profile = [(-HALF_BOTTOM, BOTTOM), (-HALF_TOP, TOP), (HALF_TOP, TOP), (HALF_BOTTOM, BOTTOM), (-HALF_BOTTOM, BOTTOM)]
        colors = ["rail", "shine2" if z0 // STEP % 2 else "shine", "rail", "rail"]
        for color, (xa, ya), (xb, yb) in zip(colors, profile, profile[1:]):
            lines.append(quad(color, (xa, y0 + ya, z0), (xa, y1 + ya, z1), (xb, y1 + yb, z1), (xb, y0 + yb, z0)))
    return lines


def sleeper(y, z, half_width):
    x, top, foot, far = half_width, y + BOTTOM, y + BOTTOM - 0.14, z + 0.4
    return [quad("wood", (-x, top, z), (-x, top, far), (x, top, far), (x, top, z)),
            quad("wood2", (-x, foot, z), (-x, top, z), (x, top, z), (x, foot, z))]


def ground_rail(rise, start):
    lines = bar(rise)
    water = WATER - start
    for z in range(0, LENGTH, 2 * STEP):
        middle, end = z + STEP, z + 2 * STEP
        y = height(rise, middle)
        lines += sleeper(y, middle - 0.2, 0.45)
        legs = ", ".join(numbers([point]) for point in [(-0.5, water - 0.1, middle), (0, y + BOTTOM, middle), (0.5, water - 0.1, middle)])
        lines.append(f'  <rod color="wood2" points="{legs}" thickness="0.12"/>')
        lines.append(quad("water", (-0.8, water, z), (-0.8, water, end), (0.8, water, end), (0.8, water, z)))
        foam = water + 0.01
        lines.append(quad("foam", (-0.5, foam, z + 3.9), (-0.3, foam, z + 4.3), (0.6, foam, z + 4.3), (0.4, foam, z + 3.9)))
    return lines


def high_rail(rise):
    lines = bar(rise)
    for z in range(1, LENGTH, SLEEPER_SPACING):
        lines += sleeper(height(rise, z), z - 0.2, 0.5)
    return lines


def write(name, lines):
    text = ["<!-- Written by tools/make_rails.py. -->", f"<Model {COLORS}>", *lines, "</Model>", ""]
    (FOLDER / f"{name}.xml").write_text("\n".join(text))


FOLDER.mkdir(exist_ok=True)
for name, shape in GROUND_RAILS.items():
    write(name, ground_rail(*shape))
for name, rise in HIGH_RAILS.items():
    write(name, high_rail(rise))
