#!/usr/bin/env python3
"""Writes the models of the raised lanes and slopes to data/models/road/boardwalk.

A boardwalk is a row of planks on a stone wall. Its profile follows the piece's path in
data/templates/zone/pieces.xml, which is a smooth step between two level stretches.
"""
from pathlib import Path

FOLDER = Path(__file__).resolve().parent.parent / "data/models/road/boardwalk"
LENGTH = 30
PLANK = 1
HALF_WIDTH = 0.8
EDGE = 0.14  # the width of the painted edge
DECK = 0.3  # the thickness of the planks
FOOT = -7.2  # below the trench's floor, even from the second level
COLORS = ('plank="#E7B877" plank2="#DBA662" edge="#FFF6E4" deck="#9C6B3A" wall="#C9B48A" wall2="#BCA578" '
          'lip="#EF476F" deep="#24466B"')

# name: (rise, start of the slope, end of the slope, gap)
SHAPES = {
    "level": (0, 0, 30, None),
    "gap": (0, 0, 30, (12, 18)),
    "up": (4, 0, 30, None),
    "down": (-4, 0, 30, None),
    "half_up": (2, 0, 30, None),
    "half_down": (-2, 0, 30, None),
    "steep_up": (4, 6, 24, None),
    "steep_down": (-4, 6, 24, None),
    "steep_half_up": (2, 9, 21, None),
    "steep_half_down": (-2, 9, 21, None),
}


def quad(color, *points):
    numbers = " ".join(f"{round(number, 3) + 0:g}" for point in points for number in point)
    return f'  <quad color="{color}" points="{numbers}"/>'


def sides(color, z0, top0, bottom0, z1, top1, bottom1):
    x = HALF_WIDTH
    return [quad(color, (-x, bottom1, z1), (-x, top1, z1), (-x, top0, z0), (-x, bottom0, z0)),
            quad(color, (x, bottom0, z0), (x, top0, z0), (x, top1, z1), (x, bottom1, z1))]


def front(color, z, top, bottom):
    return quad(color, (-HALF_WIDTH, bottom, z), (-HALF_WIDTH, top, z), (HALF_WIDTH, top, z), (HALF_WIDTH, bottom, z))


def boardwalk(rise, start, end, gap):
    def height(z):
        t = min(max((z - start) / (end - start), 0), 1)
        return rise * t * t * (3 - 2 * t)

    def top(color, left, right, z0, z1):
        return quad(color, (left, height(z0), z0), (left, height(z1), z1), (right, height(z1), z1), (right, height(z0), z0))

    lines = []
    inner = HALF_WIDTH - EDGE
    for z0, z1 in [(0, gap[0]), (gap[1], LENGTH)] if gap else [(0, LENGTH)]:
        lines += [front("deck", z0, height(z0), height(z0) - DECK), front("deep" if z0 else "wall", z0, height(z0) - DECK, FOOT)]
        for z in range(z0, z1, PLANK):
            is_lip = gap and z + PLANK == gap[0]
            lines.append(top("lip" if is_lip else "plank2" if z % 2 else "plank", -inner, inner, z, z + PLANK))
        # A level piece needs fewer faces along its sides than a slope.
        step = 3 if rise == 0 else PLANK
        for z in range(z0, z1, step):
            y0, y1 = height(z), height(z + step)
            lines += [top("edge", -HALF_WIDTH, -inner, z, z + step), top("edge", inner, HALF_WIDTH, z, z + step)]
            lines += sides("deck", z, y0, y0 - DECK, z + step, y1, y1 - DECK)
            lines += sides("wall2" if z // 3 % 2 else "wall", z, y0 - DECK, FOOT, z + step, y1 - DECK, FOOT)
    return lines


FOLDER.mkdir(exist_ok=True)
for name, shape in SHAPES.items():
    lines = ["<!-- Written by tools/make_boardwalks.py. -->", f"<Model {COLORS}>", *boardwalk(*shape), "</Model>", ""]
    (FOLDER / f"{name}.xml").write_text("\n".join(lines))
