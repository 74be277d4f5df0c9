#!/usr/bin/env python3
"""Writes data/pictures/rings/sheet.svg, the animation frames of rings and orbs; see content/rings/Render.h."""

import math
import pathlib

CELL = 128
COLUMNS = 8
FRAMES = 16

# The outline, the shaded side, the body and the highlight of each ring type but the orb.
RING_COLORS = [
    ("#9C4F08", "#F59312", "#FFCB2E", "#FFF6C8"),
    ("#17694A", "#2BA673", "#4FDB9F", "#DDFFEF"),
    ("#8E2460", "#DD56A1", "#FF8FCB", "#FFE6F4"),
]


def points(pairs):
    return " ".join(f"{x:.1f},{y:.1f}" for x, y in pairs)


def stroke(pairs, color, width):
    return f'<polyline points="{points(pairs)}" stroke="{color}" stroke-width="{width}"/>'


def circle(x, y, radius, fill):
    return f'<circle cx="{x:.1f}" cy="{y:.1f}" r="{radius:.1f}" fill="{fill}"/>'


def sparkle(x, y, size):
    radii = [size, size * 0.24] * 4
    corners = [(x + r * math.cos(i * math.pi / 4), y + r * math.sin(i * math.pi / 4)) for i, r in enumerate(radii)]
    return f'<polygon points="{points(corners)}" fill="#FFFFFF"/>'


def ring(phase, colors):
    """Half a turn around the vertical axis. All rings show the same frame, so none is fully edge-on: a whole
    row would turn into a line."""
    outline, shade, body, light = colors
    radius = 41
    turn = math.pi * phase - 0.1 * math.sin(2 * math.pi * phase)
    half_width = (0.4 + 0.6 * abs(math.cos(turn))) * radius

    def arc(first, last, shift=0.0):
        angles = map(math.radians, range(first, last + 1, 10))
        return [(half_width * math.cos(a) - shift, -radius * math.sin(a) - shift) for a in angles]

    def oval(color, width, shift=0.0):
        return stroke(arc(0, 360, shift), color, width)

    shapes = [oval(outline, 26), oval(shade, 20), oval(body, 13, 2.2), stroke(arc(100, 170, 3.5), light, 5.5)]
    shapes.append(stroke(arc(300, 330, 2.5), light, 3.5))
    gleam = math.sin(math.pi * ((phase + 0.2) % 1) / 0.45) if (phase + 0.2) % 1 < 0.45 else 0
    if gleam > 0.1:
        shapes.append(sparkle(-half_width * 0.72 - 3, -radius * 0.72 - 3, 25 * gleam))
    return shapes


def orb(phase):
    """A ball with the dash meter's bolt, a pulsing halo and two sparks that circle it."""
    turn = 2 * math.pi * phase
    pulse = math.sin(turn)
    bolt = [(7, -25), (-15, 4), (-2, 4), (-7, 25), (15, -5), (2, -5)]
    size = 1 + 0.08 * pulse
    sparks = [(50 * math.cos(a), 50 * math.sin(a)) for a in (turn / 2, turn / 2 + math.pi)]
    return [
        circle(0, 0, 57 + 4 * pulse, "url(#halo)"),
        circle(0, 0, 38, "#0B5F73"),
        circle(0, 0, 34, "#12AFC4"),
        circle(-3, -3.5, 29, "#3FE6EC"),
        stroke([(-23, -11), (-19, -18), (-12, -23)], "#DFFFFF", 5),
        f'<polygon points="{points((x * size, y * size) for x, y in bolt)}" fill="#FFFFFF"/>',
        *(sparkle(x, y, 10) for x, y in sparks),
    ]


def main():
    side = CELL * COLUMNS
    lines = [
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{side}" height="{side}" viewBox="0 0 {side} {side}">',
        "<!-- Written by tools/make_ring_sheet.py. -->",
        '<defs><radialGradient id="halo" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="58">'
        '<stop offset="0.55" stop-color="#5FF0EF" stop-opacity="0.85"/>'
        '<stop offset="1" stop-color="#5FF0EF" stop-opacity="0"/></radialGradient></defs>',
        '<g fill="none" stroke-linecap="round" stroke-linejoin="round">',
    ]
    for cell in range(COLUMNS * COLUMNS):
        kind, frame = divmod(cell, FRAMES)
        row, column = divmod(cell, COLUMNS)
        shapes = ring(frame / FRAMES, RING_COLORS[kind]) if kind < len(RING_COLORS) else orb(frame / FRAMES)
        x, y = column * CELL + CELL // 2, side - row * CELL - CELL // 2
        lines.append(f'<g transform="translate({x} {y})">{"".join(shapes)}</g>')
    lines += ["</g>", "</svg>", ""]

    path = pathlib.Path(__file__).resolve().parent.parent / "data/pictures/rings/sheet.svg"
    path.parent.mkdir(exist_ok=True)
    path.write_text("\n".join(lines))


if __name__ == "__main__":
    main()
