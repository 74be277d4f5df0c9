#!/usr/bin/env python3
"""Writes the portraits of the made-up rivals who are no couriers of the game (data/pictures/leaderboards/rivals). All
wear the couriers' helmet, and each has something of its own on top of it."""

import pathlib
from typing import NamedTuple

FOLDER = pathlib.Path(__file__).resolve().parent.parent / "data/pictures/leaderboards/rivals"

PAPER, SHADE, VISOR, LIGHT, CORAL = "#FBF6E8", "#D6C8A9", "#171D3A", "#8EF0FF", "#EF476F"


class Rival(NamedTuple):
    edge: str
    sky: str
    scarf: str
    eyes: str
    top: str  # in front of the helmet, whose upper edge is at the height 32
    helmet: str = PAPER
    shade: str = SHADE


EYES = {
    "open": f'<g fill="{LIGHT}"><ellipse cx="51" cy="67" rx="6" ry="9"/><ellipse cx="77" cy="67" rx="6" ry="9"/></g>',
    "round": f'<g fill="{LIGHT}"><circle cx="50" cy="67" r="8"/><circle cx="78" cy="67" r="8"/></g>'
             '<g fill="#FFFFFF"><circle cx="48" cy="64" r="3"/><circle cx="76" cy="64" r="3"/></g>',
    "happy": f'<path d="M43,70 q7,-11 14,0 M71,70 q7,-11 14,0" stroke="{LIGHT}" stroke-width="5.5" fill="none" stroke-linecap="round"/>',
    "winking": f'<ellipse cx="51" cy="67" rx="6" ry="9" fill="{LIGHT}"/>'
               f'<path d="M70,68 h15" stroke="{LIGHT}" stroke-width="5.5" stroke-linecap="round"/>',
    "bold": f'<path d="M42,60 l16,5 v5 a8,8 0 0 1 -16,0 z M86,60 l-16,5 v5 a8,8 0 0 0 16,0 z" fill="{LIGHT}"/>',
    "sleepy": f'<path d="M43,65 h16 a8,8 0 0 1 -16,0 z M69,65 h16 a8,8 0 0 1 -16,0 z" fill="{LIGHT}"/>',
}


def leaf(angle, color, length=26):
    return (f'<path transform="translate(64 33) rotate({angle})" d="M0,0 Q-11,{-length * 0.55} 0,{-length} '
            f'Q11,{-length * 0.55} 0,0 z" fill="{color}"/>')


GRAIN = "".join(f'<ellipse transform="translate({x} {y}) rotate({turn})" rx="4.5" ry="8" fill="{color}"/>'
                for x, y, turn, color in ((64, 9, 0, "#FFD54A"), (56, 19, -28, "#FFD54A"), (72, 19, 28, "#F2A93B"),
                                          (56, 30, -28, "#FFD54A"), (72, 30, 28, "#F2A93B")))

RIVALS = {
    "grain": Rival("#C77F1E", "#FFE3A3", "#2A9D8F", "happy", GRAIN),
    "bean": Rival("#3F8F3A", "#CDEFB0", "#FF9A1F", "round", leaf(-42, "#5DBB46") + leaf(42, "#3F8F3A")),
    "rice": Rival("#2F6FD6", "#BFE3FF", "#EF476F", "open",
                  '<path d="M64,34 V16" stroke="#56648A" stroke-width="5"/><circle cx="64" cy="14" r="8" fill="#EF476F"/>'
                  '<circle cx="62" cy="12" r="3" fill="#FFFFFF"/>'),
    "seedling": Rival("#1F7F74", "#B9EFE0", "#2F6FD6", "winking",
                      leaf(-58, "#2A9D8F", 22) + leaf(0, "#5FD0B8", 28) + leaf(58, "#1F7F74", 22)),
    "cloud": Rival("#DD66A1", "#FFD9EA", "#8A5FD0", "happy",
                   '<g fill="#FFFFFF"><circle cx="48" cy="27" r="11"/><circle cx="64" cy="20" r="14"/><circle cx="80" cy="27" r="11"/>'
                   '<rect x="40" y="26" width="48" height="13" rx="6.5"/></g>'
                   '<path d="M42,35 q22,7 44,0" stroke="#D7E3F4" stroke-width="4" fill="none" stroke-linecap="round"/>'),
    "pebble": Rival("#56648A", "#D5DEEE", "#C8502F", "sleepy",
                    '<path d="M44,36 L50,20 L66,14 L82,22 L84,36 z" fill="#8492B0"/><path d="M66,14 L82,22 L84,36 H70 z" fill="#66738F"/>',
                    "#C9D1E0", "#98A4BB"),
    "breeze": Rival("#2A7FC1", "#C4F1FF", "#FFD54A", "bold",
                    '<path d="M40,34 q4,-22 24,-22 q15,0 15,11 q0,8 -9,8 q-7,0 -7,-6" stroke="#2A7FC1" stroke-width="7" fill="none" '
                    'stroke-linecap="round"/>'),
    "pudding": Rival("#8A4B1F", "#FFE9BE", "#EF476F", "open",
                     '<path d="M33,50 Q32,30 64,30 Q96,30 95,50 q-6,8 -11,0 q-6,9 -12,0 q-8,10 -16,0 q-6,8 -12,0 q-6,8 -11,0 z" fill="#A85A1E"/>'
                     '<circle cx="64" cy="24" r="9" fill="#EF476F"/><path d="M64,17 q2,-9 10,-10" stroke="#3F8F3A" stroke-width="4" fill="none" stroke-linecap="round"/>',
                     "#FFDD87", "#EDB64F"),
    "boat": Rival("#B8323F", "#FF9F8C", "#14213D", "winking",
                  '<path d="M64,6 L84,30 H44 z" fill="#FFFFFF"/><path d="M64,6 L84,30 H64 z" fill="#D7E3F4"/>'
                  '<path d="M32,26 H96 L84,42 H44 z" fill="#FFFDF5"/><path d="M64,26 H96 L84,42 H64 z" fill="#D7E3F4"/>'),
    "lark": Rival("#6A3FB5", "#E5D5FF", "#FFB02E", "bold",
                  '<path d="M58,38 Q34,24 36,4 Q58,10 68,36 z" fill="#8A5FD0"/><path d="M62,38 Q50,18 60,0 Q76,14 72,38 z" fill="#FFD54A"/>'
                  '<path d="M68,38 Q72,20 90,10 Q94,28 78,40 z" fill="#EF476F"/>'),
}


def portrait(rival):
    return f"""<svg xmlns="http://www.w3.org/2000/svg" width="128" height="128" viewBox="0 0 128 128">
  <!-- Written by tools/make_rival_pictures.py. -->
  <linearGradient id="sky" x1="0%" y1="0%" x2="0%" y2="100%"><stop offset="0" stop-color="{rival.sky}"/><stop offset="1" stop-color="#FFFDF5"/></linearGradient>
  <circle cx="64" cy="64" r="63" fill="{rival.edge}"/><circle cx="64" cy="64" r="57" fill="url(#sky)"/>
  <rect x="27" y="32" width="74" height="68" rx="32" fill="{rival.helmet}"/>
  <path d="M68,32 a33,33 0 0 1 33,33 v3 a32,32 0 0 1 -32,32 h-8 q22,-34 7,-68 z" fill="{rival.shade}"/>
  {rival.top}
  <rect x="33" y="95" width="62" height="14" rx="7" fill="{rival.scarf}"/>
  <rect x="34" y="50" width="60" height="35" rx="17" fill="{VISOR}"/>
  <path d="M41,62 q4,-7 14,-7" stroke="#FFFFFF" stroke-opacity=".5" stroke-width="3" fill="none" stroke-linecap="round"/>
  {EYES[rival.eyes]}
</svg>
"""


def main():
    FOLDER.mkdir(parents=True, exist_ok=True)
    for name, rival in RIVALS.items():
        (FOLDER / f"{name}.svg").write_text(portrait(rival), encoding="utf-8")


if __name__ == "__main__":
    main()
