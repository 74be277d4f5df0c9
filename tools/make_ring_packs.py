#!/usr/bin/env python3
"""Writes the pictures of the ring packs: data/pictures/store/{gold,korrin}_{handful,bag,basket,chest,cart}.svg, and
mixed_bag.svg and mixed_chest.svg with both kinds of ring, and the store's awning.svg."""

from pathlib import Path

FOLDER = Path(__file__).resolve().parent.parent / "data/pictures/store"

# The edge, the two ends of the gradient and the shine, like data/pictures/icons/{gold,korrin}_ring.svg, and the shade in a pile.
RINGS = {
    "gold": ("#B8620B", "#FFE27A", "#F59A1B", "#FFF7D6", "#A3560C"),
    "korrin": ("#5B2A86", "#DDB5FF", "#A763F0", "#F6EAFF", "#43206A"),
}


def ring(kind, x, y, radius):
    edge, _, _, shine, _ = RINGS[kind]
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


def piled(kind, x, y, radius):
    """A ring in front of others, which would look like the seams of a ball if they showed through it."""
    return f'<circle cx="{x}" cy="{y}" r="{radius}" fill="{RINGS[kind][4]}"/>\n  ' + ring(kind, x, y, radius)


def handful(kind):
    return [ring(kind, 46, 118, 28), ring(kind, 154, 118, 28), ring(kind, 100, 66, 40)]


def bag(kind, other=None):
    return [
        piled(kind, 76, 44, 22), piled(other or kind, 124, 44, 22), piled(kind, 100, 34, 24),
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
        piled(kind, 64, 66, 21), piled(kind, 136, 66, 21), piled(kind, 100, 50, 24),
        piled(kind, 46, 86, 19), piled(kind, 154, 86, 19), piled(kind, 82, 84, 22), piled(kind, 120, 84, 22),
        '<path d="M20,94 h160 l-14,66 q-2,8 -12,8 h-108 q-10,0 -12,-8 z" fill="#D58F4A"/>',
        '<path d="M100,94 h80 l-14,66 q-2,8 -12,8 h-54 z" fill="#BE7737"/>',
        *weave,
        '<path d="M27,128 h146" stroke="#9A5B2B" stroke-width="5"/>',
        '<rect x="12" y="88" width="176" height="18" rx="9" fill="#F0B56C"/>',
        '<rect x="22" y="92" width="84" height="5" rx="2.500" fill="#FFE0AE"/>',
    ]


def chest(kind, other=None):
    other = other or kind
    return [
        '<path d="M26,74 q-2,-62 34,-66 h80 q36,4 34,66 z" fill="#8F2F4E"/>',
        '<path d="M36,74 q0,-50 28,-54 h72 q28,4 28,54 z" fill="#5A1B33"/>',
        '<path d="M26,74 q-2,-62 34,-66 h10 q-30,6 -32,66 z M174,74 q2,-62 -34,-66 h-10 q30,6 32,66 z" fill="#FFC94A"/>',
        piled(other, 66, 52, 20), piled(kind, 134, 50, 20), piled(kind, 100, 38, 23),
        piled(kind, 44, 74, 18), piled(other, 156, 74, 18), piled(kind, 80, 74, 22), piled(other, 122, 74, 21),
        '<path d="M20,86 h160 v66 q0,14 -14,14 h-132 q-14,0 -14,-14 z" fill="#E2496F"/>',
        '<path d="M100,86 h80 v66 q0,14 -14,14 h-66 z" fill="#C4355B"/>',
        '<path d="M20,118 h160" stroke="#9C2448" stroke-width="5"/>',
        '<path d="M36,86 h20 v80 h-20 z M144,86 h20 v80 h-20 z" fill="#FFC94A"/>',
        '<path d="M50,86 h6 v80 h-6 z M158,86 h6 v80 h-6 z" fill="#E79A1E"/>',
        '<rect x="12" y="80" width="176" height="18" rx="9" fill="#FFD765"/>',
        '<rect x="22" y="84" width="84" height="5" rx="2.5" fill="#FFF3C4"/>',
        '<rect x="82" y="94" width="36" height="42" rx="11" fill="#FFD765"/><rect x="86" y="98" width="28" height="34" rx="8" fill="#E79A1E"/>',
        '<circle cx="100" cy="111" r="6" fill="#6B2A10"/><path d="M97,112 h6 l3,13 h-12 z" fill="#6B2A10"/>',
    ]


def wheel(x, y):
    spokes = "".join(f'<path d="M{x},{y - 22} v44" stroke="#F0B56C" stroke-width="5" transform="rotate({angle} {x} {y})"/>'
                     for angle in (0, 45, 90, 135))
    return (f'<circle cx="{x}" cy="{y}" r="24" fill="#7A4420"/><circle cx="{x}" cy="{y}" r="17" fill="#3F2411"/>{spokes}'
            f'<circle cx="{x}" cy="{y}" r="24" fill="none" stroke="#D58F4A" stroke-width="6"/><circle cx="{x}" cy="{y}" r="7" fill="#FFD765"/>')


def cart(kind):
    return [
        '<path d="M170,104 l24,-26" stroke="#9A5B2B" stroke-width="10" stroke-linecap="round"/>',
        piled(kind, 62, 48, 19), piled(kind, 138, 48, 19), piled(kind, 84, 26, 17), piled(kind, 118, 25, 17),
        piled(kind, 100, 48, 23), piled(kind, 34, 74, 18), piled(kind, 166, 74, 18), piled(kind, 68, 76, 22),
        piled(kind, 134, 76, 22), piled(kind, 101, 80, 21),
        '<path d="M10,92 h180 l-16,44 q-3,8 -12,8 h-124 q-9,0 -12,-8 z" fill="#2A9D8F"/>',
        '<path d="M100,92 h90 l-16,44 q-3,8 -12,8 h-62 z" fill="#1F7F79"/>',
        '<path d="M20,118 h160" stroke="#14635E" stroke-width="5"/>',
        '<rect x="4" y="84" width="192" height="17" rx="8.5" fill="#3CC4A8"/>',
        '<rect x="14" y="88" width="90" height="5" rx="2.5" fill="#A8F0E0"/>',
        wheel(56, 146), wheel(144, 146),
    ]


def awning(stripes=14, width=50):
    parts = []
    for i in range(stripes):
        x, middle = i * width, (i + 0.5 - stripes / 2) * width * 0.94 + stripes * width / 2
        top = middle - width * 0.47
        light, dark = ("#F4627F", "#CF3A5C") if i % 2 == 0 else ("#FFFDF5", "#E9D9B8")
        parts.append(f'<path d="M{x},66 v12 a{width / 2},22 0 0 0 {width},0 v-12 z" fill="#14213D" fill-opacity="0.2"/>')
        parts.append(f'<path d="M{top:.1f},6 h{width * 0.94:.1f} L{x + width},60 h-{width} z" fill="{light}"/>')
        parts.append(f'<path d="M{x},60 v10 a{width / 2},22 0 0 0 {width},0 v-10 z" fill="{dark}"/>')
    parts.append(f'<rect x="18" y="0" width="{stripes * width - 36}" height="12" rx="6" fill="#9C1C3C"/>')
    return parts


def write(name, parts, width=200, height=172):
    drawing = "\n  ".join(parts)
    gradients = "".join(
        f'\n    <linearGradient id="{kind}" x1="0%" y1="0%" x2="0%" y2="100%"><stop offset="0" stop-color="{light}"/>'
        f'<stop offset="1" stop-color="{dark}"/></linearGradient>'
        for kind, (_, light, dark, _, _) in RINGS.items() if f"#{kind})" in drawing)
    (FOLDER / f"{name}.svg").write_text(
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}">\n'
        f"  <defs>{gradients}\n  </defs>\n  {drawing}\n</svg>\n")


def main():
    FOLDER.mkdir(exist_ok=True)
    for kind in RINGS:
        for draw in (handful, bag, basket, chest, cart):
            write(f"{kind}_{draw.__name__}", draw(kind))
    write("mixed_bag", bag("gold", "korrin"))
    write("mixed_chest", chest("gold", "korrin"))
    write("awning", awning(), 700, 100)


if __name__ == "__main__":
    main()
