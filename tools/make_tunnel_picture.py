#!/usr/bin/env python3
"""Writes the backdrop of the switch page into data/pictures/tunnel: the tunnel in perspective, and its lanterns.

The backdrop is the right half only; the page mirrors it.
"""
import pathlib

FOLDER = pathlib.Path(__file__).resolve().parent.parent / "data/pictures/tunnel"
WIDTH, HEIGHT = 800, 1700
CENTER_X, HORIZON = 8, 720  # the halves overlap by a little, so that no seam shows
EYE_HEIGHT = 2.4
FOCAL_LENGTH = 1000
EDGE = "#1B1636"  # the page continues the picture in this colour
HAZE = "#FFC98A"

# The cross-section in world units, from the foot of the wall to the top of the vault.
WALL = [(4.3, 0), (4.5, 1.2), (4.5, 3.6), (3.8, 6), (2.2, 7.8), (0, 8.5), (-2.2, 7.8)]
RIB = [(3.95, 0), (4.13, 1.15), (4.13, 3.45), (3.49, 5.75), (2.02, 7.48), (0, 8.15), (-2.02, 7.48)]
WALL_COLORS = [("#4A3C66", "#5E4670"), ("#5F4A7C", "#80587E"), ("#52437A", "#654C80")] + [("#3F3668", "#483C70")] * 3
# Strips of the floor: from x, to x, and two alternating colours.
FLOOR = [(-0.85, 0.85, "#E6CBAE", "#D9BFA6"), (0.85, 2.55, "#B89D94", "#C4A99C"), (2.55, 2.9, "#EBD7C0", "#C8643C"),
         (2.9, 4.4, "#27668C", "#2F7FA0")]
RIB_DEPTHS = [5.8, 8.6, 12, 16, 20.5, 25.5, 31, 37]
NEAR, EXIT = 2, 40
LANTERNS = {"coral": ("#EF476F", "#FFC2D4"), "gold": ("#FFA92E", "#FFF0B8"), "mint": ("#3CC48D", "#D2FBE6")}


def project(x, y, z):
    return CENTER_X + x * FOCAL_LENGTH / z, HORIZON - (y - EYE_HEIGHT) * FOCAL_LENGTH / z


def mix(color, other, share):
    channels = [(int(color[i:i + 2], 16), int(other[i:i + 2], 16)) for i in (1, 3, 5)]
    return "#" + "".join(f"{round(a + (b - a) * share):02X}" for a, b in channels)


def face(color, *corners):
    """A flat face that fades into the haze with distance. Its stroke closes the gaps to its neighbours."""
    depth = sum(z for _, _, z in corners) / len(corners)
    color = mix(color, HAZE, 0.8 * max(0, (depth - 9) / (EXIT - 9)) ** 1.2)
    points = " ".join("%.0f,%.0f" % project(*corner) for corner in corners)
    return f'<polygon points="{points}" fill="{color}" stroke="{color}"/>'


def glow(x, y, radius, opacity=1, flatten=1):
    return (f'<circle r="100" fill="url(#glow)" opacity="{opacity}" '
            f'transform="translate({x:.0f} {y:.0f}) scale({radius / 100:.2f} {radius * flatten / 100:.2f})"/>')


def lantern(x, y, radius, kind):
    paper, light = LANTERNS[kind]
    return (glow(x, y, radius * 2.5) + f'<g transform="translate({x:.0f} {y:.0f}) scale({radius / 30:.2f})">'
            f'<path d="M0,30 v22" stroke="#FFD54A" stroke-width="5"/><rect x="-13" y="-35" width="26" height="70" rx="4" fill="#5E2B20"/>'
            f'<ellipse rx="30" ry="28" fill="{paper}"/><ellipse rx="20" ry="28" fill="{mix(paper, light, 0.55)}"/>'
            f'<ellipse rx="9" ry="27" fill="{light}"/></g>')


def lantern_at(x, y, z, radius, kind):
    return lantern(*project(x, y, z), radius * FOCAL_LENGTH / z, kind)


def cord(*points):
    path = " ".join("%.0f,%.0f" % project(*point) for point in points)
    return f'<polyline points="{path}" fill="none" stroke="#2B2140" stroke-width="{45 / points[0][2]:.1f}"/>'


def daylight():
    return [f'<rect y="{HORIZON - 170}" width="130" height="250" fill="#FFF6DA"/>',
            f'<path d="M0,{HORIZON + 6} h16 l30,-22 l45,30 l45,-14 v80 h-136z" fill="#CFE8C4"/>']


def floor():
    row = 0
    z = NEAR
    while z < EXIT:
        far = min(z * 1.1 + 0.35, EXIT)
        for left, right, *colors in FLOOR:
            yield face(colors[row % 2], (left, 0, z), (right, 0, z), (right, 0, far), (left, 0, far))
        row, z = row + 1, far


def walls(near, far):
    for third in (2, 1, 0):
        z0, z1 = (near + (far - near) * step / 3 for step in (third, third + 1))
        for a, b, colors in zip(WALL, WALL[1:], WALL_COLORS):
            yield face(colors[third == 1], (*a, z0), (*b, z0), (*b, z1), (*a, z1))


def rib(z):
    for i in range(len(RIB) - 1):
        yield face("#9C4530", (*RIB[i], z), (*RIB[i + 1], z), (*RIB[i + 1], z + 0.5), (*RIB[i], z + 0.5))
        yield face(("#D9683C", "#E57F4C")[i in (1, 3)], (*RIB[i], z), (*RIB[i + 1], z), (*WALL[i + 1], z), (*WALL[i], z))


def lights(z, bay):
    """The lanterns of the rib at this depth: on the wall, on the stream and below the vault."""
    kinds = list(LANTERNS)
    yield glow(*project(3.5, 0, z), 900 / z, 0.8, 0.45)
    yield lantern_at(3.45, 0.24, z - 0.9, 0.19, kinds[bay % 3])
    yield cord((4.2, 3.75, z), (3.55, 3.55, z), (3.55, 3.2, z))
    yield lantern_at(3.55, 2.9, z, 0.3, "gold")
    if z > 18:  # the page hangs swinging lanterns in front
        yield cord((-0.4, 6.5, z), (1.6, 6.62, z), (2.8, 6.9, z))
        yield lantern_at(0.75, 6.2, z, 0.27, kinds[bay % 3])
        yield lantern_at(2.1, 6.38, z, 0.27, kinds[(bay + 2) % 3])


def fade(name, x1, y1, x2, y2):
    return (f'<linearGradient id="{name}" gradientUnits="userSpaceOnUse" x1="{x1}" y1="{y1}" x2="{x2}" y2="{y2}">'
            f'<stop offset="0" stop-color="{EDGE}" stop-opacity="0"/><stop offset="1" stop-color="{EDGE}"/></linearGradient>'
            f'<rect width="{WIDTH}" height="{HEIGHT}" fill="url(#{name})"/>')


def backdrop():
    yield f'<rect width="{WIDTH}" height="{HEIGHT}" fill="{EDGE}"/>'
    yield from daylight()
    yield from floor()
    depths = [NEAR] + RIB_DEPTHS + [EXIT]
    for bay in reversed(range(len(depths) - 1)):
        yield from walls(depths[bay], depths[bay + 1])
        if bay > 0:
            yield from rib(depths[bay])
    for bay, z in reversed(list(enumerate(RIB_DEPTHS))):
        yield from lights(z, bay)
    yield glow(CENTER_X, HORIZON - 30, 330, 0.75)
    yield fade("side", 400, 0, WIDTH - 20, 0)
    yield fade("top", 0, 480, 0, 20)
    yield fade("bottom", 0, 1130, 0, HEIGHT - 90)


def write(name, width, height, shapes):
    head = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">\n'
            '<!-- Written by tools/make_tunnel_picture.py. -->\n'
            '<radialGradient id="glow" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="100">'
            '<stop offset="0.2" stop-color="#FFD98F" stop-opacity="0.7"/><stop offset="0.55" stop-color="#FFB454" stop-opacity="0.22"/>'
            '<stop offset="1" stop-color="#FFA23C" stop-opacity="0"/></radialGradient>\n')
    (FOLDER / f"{name}.svg").write_text(head + "\n".join(shapes) + "\n</svg>\n")


write("half", WIDTH, HEIGHT, backdrop())
for kind in LANTERNS:
    write(f"lantern_{kind}", 150, 150, ['<path d="M75,15 v30" stroke="#2B2140" stroke-width="4"/>', lantern(75, 75, 30, kind)])
