#!/usr/bin/env python3
"""Writes the curved and vaulted models of the forks and tunnels to data/models/road/junction.

The branch follows the path of the piece "Turn right" in data/templates/zone/pieces.xml: a straight stretch, then a
quarter circle. The hill and the vault share one outline, so the tunnel fits the hill's opening.
"""
import math
import random
from pathlib import Path

FOLDER = Path(__file__).resolve().parent.parent / "data/models/road/junction"
STRAIGHT = 10
RADIUS = 20
STEPS = 21  # tiles along the quarter circle
LANE = 1.6
KERB = 0.4
# The right half of the vault, from the floor to the top. It clears the cameras, which swing out in the turn.
VAULT = [(4.3, 0), (4.5, 1.2), (4.5, 3.6), (3.8, 6), (2.2, 7.8), (0, 8.5)]
UP = (0, 1, 0)
BACK = (0, 0, -1)


def numbers(*values):
    return " ".join(f"{round(value, 3) + 0:g}" for value in values)


def face(color, towards, *points):
    """A triangle or quad that is visible from the direction `towards`."""
    u, v = ([points[i][k] - points[0][k] for k in range(3)] for i in (1, 2))
    normal = (u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0])
    if sum(n * t for n, t in zip(normal, towards)) < 0:
        points = points[::-1]
    kind = "quad" if len(points) == 4 else "triangle"
    return f'  <{kind} color="{color}" points="{numbers(*(n for point in points for n in point))}"/>'


def write(name, comment, colors, lines):
    text = [f"<!-- {comment} Written by tools/make_junctions.py. -->", f"<Model {colors}>", *lines, "</Model>", ""]
    (FOLDER / f"{name}.xml").write_text("\n".join(text))


# --- The branch ---


def on_branch(step, right, y=0):
    """A point beside the path. The quarter circle begins at step 0, and negative steps are 1.25 long."""
    if step <= 0:
        return (right, y, STRAIGHT + step * 1.25)
    angle = step / STEPS * math.pi / 2
    return (RADIUS - (RADIUS - right) * math.cos(angle), y, STRAIGHT + (RADIUS - right) * math.sin(angle))


def widening(step, first, last):
    part = min(max((step - first) / (last - first), 0), 1)
    return LANE / 2 + LANE * part * part * (3 - 2 * part)


def left_edge(step):
    return -widening(step, 8, 18)


def right_edge(step):
    return widening(step, 2, 14)


def strip(color, step, left, right, y):
    return face(color, UP, *(on_branch(s, edge(s), y) for s, edge in
                             ((step, left), (step + 1, left), (step + 1, right), (step, right))))


def kerb(color, step, edge, side):
    def outer(s):
        return edge(s) + side * KERB

    inwards = [a - b for a, b in zip(on_branch(step, 0), on_branch(step, side))]
    corners = ((step, 0), (step + 1, 0), (step + 1, 0.1), (step, 0.1))
    return [strip(color, step, edge, outer, 0.1),
            face(color, inwards, *(on_branch(s, edge(s), y) for s, y in corners))]


def branch():
    lines = []
    for step in range(-8, STEPS):
        shade = "2" if step % 2 else ""
        lines.append(strip("path" + shade, step, lambda s: -LANE / 2, lambda s: LANE / 2, 0))
        if step >= 2:
            lines.append(strip("tile" + shade, step, lambda s: LANE / 2, right_edge, 0))
        if step >= 8:
            lines.append(strip("tile" + shade, step, left_edge, lambda s: -LANE / 2, 0))
        lines += kerb("kerb" + shade, step, right_edge, 1)
        if step >= 3:
            lines += kerb("kerb" + shade, step, left_edge, -1)
    for step in range(2, STEPS, 3):
        x, _, z = on_branch(step, 0)
        lines.append(f'  <include model="models/road/chevron" at="{numbers(x, 0, z)}" '
                     f'rotation="{numbers(0, 90 * step / STEPS, 0)}"/>')
    write("branch", "The paving of a branch to the right, which widens to three lanes.",
          'tile="#E2D0A6" tile2="#D5C195" path="#F2E5C2" path2="#E9DAB2" kerb="#F7EEDC" kerb2="#C8643C"', lines)


# --- The hill and the vault ---


def mirrored(half):
    return half + [(-x, y) for x, y in half[-2::-1]]


def grown(outline, by):
    """The outline, moved outwards by about `by`."""
    return [(x * (1 + by / VAULT[0][0]), y * (1 + by / VAULT[-1][1])) for x, y in outline]


def at_depth(outline, z):
    return [(x, y, z) for x, y in outline]


def band(colors, near, far, towards):
    """Quads between two outlines. `towards` gives the visible side of the quad at a point."""
    return [face(colors[i % len(colors)], towards(near[i]), near[i], near[i + 1], far[i + 1], far[i])
            for i in range(len(near) - 1)]


def to_axis(point):
    return (-point[0], 2 - point[1], 0)


def hill():
    rough = random.Random(4)
    opening = mirrored(VAULT)
    frame = grown(opening, 1)

    def ridge(width, height, depth):
        angles = (math.pi * i / (len(opening) - 1) for i in range(len(opening)))
        return [(width * math.cos(a) * rough.uniform(0.92, 1.1), height * math.sin(a) * rough.uniform(0.92, 1.1) - 0.3,
                 depth + rough.uniform(-0.1, 0.1) * width) for a in angles]

    lines = band(["stone", "stone2"], at_depth(grown(opening, -0.35), -0.8), at_depth(frame, -0.8), lambda _: BACK)
    lines += band(["stone2"], at_depth(grown(opening, -0.35), -0.8), at_depth(grown(opening, -0.35), 0), to_axis)
    lines += band(["stone2"], at_depth(frame, -0.8), at_depth(frame, 0.6), lambda p: (p[0], p[1], 0))
    # A lining, for the time before the tunnel is laid.
    lines += band(["dark"], at_depth(grown(opening, 0.3), 0), at_depth(grown(opening, 0.3), 12), to_axis)
    ridges = [at_depth(frame, 0.5), ridge(9, 12, 1), ridge(14, 15, 6), ridge(19, 17, 18), ridge(15, 12, 38)]
    for level, (near, far) in enumerate(zip(ridges, ridges[1:])):
        for i in range(len(near) - 1):
            outwards = (near[i][0] + near[i + 1][0], near[i][1] + near[i + 1][1], -30 if level < 2 else 0)
            color = "rock" if level == 0 or (level == 1 and i % 3 != 1) else "grass"
            lines.append(face(color, outwards, near[i], near[i + 1], far[i + 1]))
            lines.append(face(color + "2", outwards, near[i], far[i + 1], far[i]))
    for x, y, z in ridges[2][1:-1:2] + ridges[3][2:-1:2]:
        lines.append(f'  <include model="models/scenery/pine" at="{numbers(x, y - 0.3, z)}" scale="1.4 1.4 1.4"/>')
    write("hill", "The hill around a tunnel's mouth. The tunnel begins at the origin.",
          'stone="#F7EEDC" stone2="#DCCBA8" dark="#3B2F57" rock="#A9B8B4" rock2="#C0CCC6" grass="#57A676" '
          'grass2="#4E9C6D"', lines)


def vault():
    rib = grown(VAULT, -0.35)
    lines = band(["rib", "rib2"], at_depth(rib, 0), at_depth(VAULT, 0), lambda _: BACK)
    lines += band(["rib2", "rib"], at_depth(rib, 0.5), at_depth(VAULT, 0.5), lambda _: (0, 0, 1))
    lines += band(["soffit"], at_depth(rib, 0), at_depth(rib, 0.5), to_axis)
    for near, far, shade in ((0, 2.5, ""), (2.5, 5, "2"), (5, 7.5, "")):
        colors = [name + shade for name in ("plinth", "wall", "vault", "top", "top")]
        lines += band(colors, at_depth(VAULT, near), at_depth(VAULT, far), to_axis)
    write("vault", "The right half of one bay of a tunnel, 7.5 units long. x = 0 is the middle of the road.",
          'rib="#D9683C" rib2="#E57F4C" soffit="#9C4530" plinth="#4A3C66" plinth2="#5E4670" wall="#5F4A7C" '
          'wall2="#80587E" vault="#52437A" vault2="#654C80" top="#3F3668" top2="#483C70"', lines)


if __name__ == "__main__":
    FOLDER.mkdir(exist_ok=True)
    branch()
    hill()
    vault()
