#!/usr/bin/env python3
"""Writes the icons of the league ranks (data/pictures/events/leagues): a badge for each league, with one star for each
division. The higher the league, the richer the badge."""

import math
import pathlib

FOLDER = pathlib.Path(__file__).resolve().parent.parent / "data/pictures/events/leagues"

# Light, dark and edge of the rim, and light and dark of the gem.
LEAGUES = {
    "steel": ("#8D97A8", "#4B5567", "#252C39", "#B3BCCB", "#616C80"),
    "bronze": ("#F0B98A", "#B9713E", "#6E3A1A", "#FFD9B4", "#D98A52"),
    "silver": ("#FFFFFF", "#A9B6D2", "#56648A", "#EAF4FF", "#8FB4E0"),
    "gold": ("#FFF08C", "#FFA51F", "#A24E05", "#FFF7C8", "#FFC62E"),
    "platinum": ("#DDFBFF", "#4FC3CF", "#12626E", "#FFFFFF", "#8EF0F5"),
    "ruby": ("#FFD54A", "#F08A12", "#7A1030", "#FF8FA8", "#D41F4E"),
    "emerald": ("#FFF08C", "#FFB02E", "#0B5A3C", "#8EF5C4", "#12A06A"),
}

SHIELD = "M48,6 L84,16 V46 Q84,74 48,90 Q12,74 12,46 V16 z"
INNER = "M48,15 L76,23 V46 Q76,67 48,80 Q20,67 20,46 V23 z"
INNER_RIGHT = "M48,15 L76,23 V46 Q76,67 48,80 z"


def star(x, y, radius):
    points = []
    for i in range(10):
        length = radius if i % 2 == 0 else radius * 0.46
        angle = math.pi * i / 5
        points.append(f"{x + length * math.sin(angle):.1f},{y - length * math.cos(angle):.1f}")
    return " ".join(points)


def wings(color, shade):
    left = "M16,30 Q-2,26 -8,12 Q-12,36 2,46 Q-6,46 -10,42 Q-6,60 16,60 z"
    right = "M80,30 Q98,26 104,12 Q108,36 94,46 Q102,46 106,42 Q102,60 80,60 z"
    return f'\n  <path d="{left}" fill="{color}"/><path d="{right}" fill="{shade}"/>'


def crown(light, dark, edge):
    return (f'\n  <path d="M30,12 L27,-7 L39,2 L48,-11 L57,2 L69,-7 L66,12 z" fill="{light}" stroke="{edge}"'
            f' stroke-width="3" stroke-linejoin="round"/><path d="M48,-11 L57,2 L69,-7 L66,12 H48 z" fill="{dark}"/>')


def icon(level, name, division):
    light, dark, edge, gem, gem_dark = LEAGUES[name]
    extras = ""
    if level >= 3:
        extras += wings(light, dark)
    if level >= 5:
        extras += crown(light, dark, edge)
    stars = "".join(f'<polygon points="{star(48 + (i - (division - 1) / 2) * 19, 64, 9)}"/>' for i in range(division))
    return f"""<svg xmlns="http://www.w3.org/2000/svg" width="120" height="120" viewBox="-12 -16 120 120">
  <defs>
    <linearGradient id="rim" x1="0%" y1="0%" x2="0%" y2="100%"><stop offset="0" stop-color="{light}"/><stop offset="1" stop-color="{dark}"/></linearGradient>
    <linearGradient id="gem" x1="0%" y1="0%" x2="0%" y2="100%"><stop offset="0" stop-color="{gem}"/><stop offset="1" stop-color="{gem_dark}"/></linearGradient>
  </defs>{extras}
  <path d="{SHIELD}" fill="url(#rim)" stroke="{edge}" stroke-width="4" stroke-linejoin="round"/>
  <path d="{INNER}" fill="{edge}"/><path d="{INNER_RIGHT}" fill="#0B1530" fill-opacity=".25"/>
  <polygon points="48,20 66,32 48,53 30,32" fill="url(#gem)"/><polygon points="48,20 66,32 48,53" fill="{edge}" fill-opacity=".3"/><polygon points="48,20 56,32 48,53 40,32" fill="#FFFFFF" fill-opacity=".45"/>
  <g fill="#FFF3B0" stroke="{edge}" stroke-width="1.500">{stars}</g>
</svg>
"""


def main():
    FOLDER.mkdir(parents=True, exist_ok=True)
    for level, name in enumerate(LEAGUES):
        for division in (1, 2, 3):
            (FOLDER / f"{name}_{division}.svg").write_text(icon(level, name, division), encoding="utf-8")


if __name__ == "__main__":
    main()
