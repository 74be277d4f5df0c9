#!/usr/bin/env python3
"""Writes the pictures of the ring packs: data/pictures/store/{gold,korrin}_{handful,bag,basket}.svg, and
mixed_bag.svg with both kinds of ring."""

from pathlib import Path

FOLDER = Path(__file__).resolve().parent.parent / "data/pictures/store"

# The edge, the two ends of the gradient and the shine, like data/pictures/icons/{gold,korrin}_ring.svg.
RINGS = {
    "gold": ("#B8620B", "#FFE27A", "#F59A1B", "#FFF7D6"),
    "korrin": ("#5B2A86", "#DDB5FF", "#A763F0", "#F6EAFF"),
}


def ring(kind, x, y, radius):
    edge, _, _, shine = RINGS[kind]
    width = radius * 0.52
    parts = [
        f'<circle cx="{x}" cy="{y}" r="{radius}" fill="none" stroke="{edge}" stroke-width="{width + radius * 0.26:.1f}"/>',
        f'<circle cx="{x}" cy="{y}" r="{radius}" fill="none" stroke="url(#{kind})" stroke-width="{width:.1f}"/>',
        f'<path d="M{x - radius * 0.78:.1f},{y - radius * 0.36:.1f} a{radius * 0.86:.1f},{radius * 0.86:.1f} 0 0 1 '
        f'{radius * 0.5:.1f},{-radius * 0.46:.1f}" stroke="{shine}" stroke-width="{radius * 0.2:.1f}" fill="none" '
        'stroke-linecap="round"/>',
    ]
    if kind == "korrin":
        gem = radius * 0.46
        parts.append(f'<polygon points="{x},{y - gem:.1f} {x + gem:.1f},{y} {x},{y + gem:.1f} {x - gem:.1f},{y}" fill="#F3E4FF"/>')
        parts.append(f'<polygon points="{x},{y - gem:.1f} {x + gem:.1f},{y} {x},{y}" fill="#FFFFFF"/>')
    return "\n  ".join(parts)


def handful(kind):
    return [ring(kind, 48, 100, 31), ring(kind, 152, 100, 31), ring(kind, 100, 76, 44)]


def bag(kind, other=None):
    return [
        ring(kind, 76, 44, 22), ring(other or kind, 124, 44, 22), ring(kind, 100, 34, 24),
        '<path d="M62,62 h76 q44,34 40,72 q-4,28 -40,28 h-76 q-36,0 -40,-28 q-4,-38 40,-72 z" fill="#2A9D8F"/>',
        '<path d="M100,62 h38 q44,34 40,72 q-4,28 -40,28 h-22 q26,-50 -16,-100 z" fill="#1F7F79"/>',
        '<path d="M52,46 q12,12 24,4 q12,12 24,2 q12,10 24,-2 q12,8 24,-4 l-10,26 h-76 z" fill="#3CC4A8"/>',
        '<rect x="58" y="64" width="84" height="13" rx="6.5" fill="#EF476F"/>',
        '<path d="M44,112 q4,-16 16,-24" stroke="#7FE0CD" stroke-width="7" fill="none" stroke-linecap="round"/>',
        ring(other or kind, 100, 122, 20),
    ]


def basket(kind):
    weave = [f'<path d="M{x},98 l{(100 - x) * 0.12:.1f},62" stroke="#9A5B2B" stroke-width="5"/>' for x in range(40, 170, 24)]
    return [
        '<path d="M34,96 q0,-82 66,-82 q66,0 66,82" stroke="#9A5B2B" stroke-width="11" fill="none"/>',
        ring(kind, 64, 66, 21), ring(kind, 136, 66, 21), ring(kind, 100, 50, 24),
        ring(kind, 46, 86, 19), ring(kind, 154, 86, 19), ring(kind, 82, 84, 22), ring(kind, 120, 84, 22),
        '<path d="M20,94 h160 l-14,66 q-2,8 -12,8 h-108 q-10,0 -12,-8 z" fill="#D58F4A"/>',
        '<path d="M100,94 h80 l-14,66 q-2,8 -12,8 h-54 z" fill="#BE7737"/>',
        *weave,
        '<path d="M27,128 h146" stroke="#9A5B2B" stroke-width="5"/>',
        '<rect x="12" y="88" width="176" height="18" rx="9" fill="#F0B56C"/>',
        '<rect x="22" y="92" width="84" height="5" rx="2.500" fill="#FFE0AE"/>',
    ]


def write(name, parts):
    drawing = "\n  ".join(parts)
    gradients = "".join(
        f'\n    <linearGradient id="{kind}" x1="0%" y1="0%" x2="0%" y2="100%"><stop offset="0" stop-color="{light}"/>'
        f'<stop offset="1" stop-color="{dark}"/></linearGradient>'
        for kind, (_, light, dark, _) in RINGS.items() if f"#{kind})" in drawing)
    (FOLDER / f"{name}.svg").write_text(
        '<svg xmlns="http://www.w3.org/2000/svg" width="200" height="172" viewBox="0 0 200 172">\n'
        f"  <defs>{gradients}\n  </defs>\n  {drawing}\n</svg>\n")


def main():
    FOLDER.mkdir(exist_ok=True)
    for kind in RINGS:
        for draw in (handful, bag, basket):
            write(f"{kind}_{draw.__name__}", draw(kind))
    write("mixed_bag", bag("gold", "korrin"))


if __name__ == "__main__":
    main()
