#!/usr/bin/env python3
"""Writes the achievements' medals (data/pictures/achievements).

Achievements of one kind share an emblem, and the metal of the rim shows how hard they are."""

import math
import pathlib

FOLDER = pathlib.Path(__file__).resolve().parent.parent / "data/pictures/achievements"

WHITE, CREAM, NIGHT = "#FFFFFF", "#FFF3D6", "#1B2540"

# Light, dark and edge.
METALS = {
    "bronze": ("#E9AE7C", "#B9713E", "#7C431F"),
    "silver": ("#F2F6FF", "#A9B6D2", "#5F6C8C"),
    "gold": ("#FFE680", "#FFB02E", "#B8620B"),
}

# The field's light and dark color, and the emblem in a box from -50 to 50.
EMBLEMS = {
    "courier": ("#5B93E8", "#2F5FC6", f"""
  <circle cx="-31" cy="4" r="8" fill="#F39A1F"/><circle cx="31" cy="4" r="8" fill="#F39A1F"/>
  <ellipse cx="0" cy="2" rx="31" ry="28" fill="{CREAM}"/><path d="M0,-26 a31,28 0 0 1 0,56 z" fill="#E2D2AC"/>
  <rect x="-22" y="-10" width="44" height="24" rx="11" fill="{NIGHT}"/>
  <ellipse cx="-9" cy="2" rx="4.500" ry="7" fill="#8FF0FF"/><ellipse cx="9" cy="2" rx="4.500" ry="7" fill="#8FF0FF"/>
  <path d="M0,-26 L-15,-36 L0,-44 z M0,-26 L15,-44 L17,-30 z" fill="#EF476F"/><circle cy="-30" r="4" fill="{WHITE}"/>"""),
    "ace": ("#F77E9B", "#EF476F", f"""
  <path d="M0,-40 L34,-6 H16 V8 H-16 V-6 H-34 z" fill="{CREAM}"/><path d="M0,-40 L34,-6 H16 V8 H0 z" fill="#E2D2AC"/>
  <rect x="-16" y="14" width="32" height="9" fill="{CREAM}"/><rect x="0" y="14" width="16" height="9" fill="#E2D2AC"/>
  <rect x="-16" y="29" width="32" height="9" fill="{CREAM}"/><rect x="0" y="29" width="16" height="9" fill="#E2D2AC"/>"""),
    "place": ("#7FD6C8", "#2A9D8F", f"""
  <rect x="-11" y="-40" width="22" height="9" rx="3" fill="{NIGHT}"/>
  <ellipse cx="0" cy="-2" rx="33" ry="30" fill="{CREAM}"/><path d="M0,-32 a33,30 0 0 1 0,60 z" fill="#E2D2AC"/>
  <rect x="-11" y="26" width="22" height="9" rx="3" fill="{NIGHT}"/>
  <path d="M-6,-20 H6 V-8 H18 V4 H6 V16 H-6 V4 H-18 V-8 H-6 z" fill="#2A9D8F"/>"""),
    "lantern": ("#9A78D8", "#5B3FA0", f"""
  <rect x="-11" y="-40" width="22" height="9" rx="3" fill="{NIGHT}"/>
  <ellipse cx="0" cy="-2" rx="33" ry="30" fill="#FFD54A"/><path d="M0,-32 a33,30 0 0 1 0,60 z" fill="#FFB02E"/>
  <rect x="-11" y="26" width="22" height="9" rx="3" fill="{NIGHT}"/>
  <path d="M-2,-24 C14,-10 18,-2 15,8 C12,20 -12,20 -15,8 C-17,0 -12,-5 -8,-10 C-7,-4 -3,-4 -2,-8 C0,-13 -3,-18 -2,-24 z" fill="{WHITE}"/>"""),
    "cup": ("#7CC9EC", "#2A7FC1", f"""
  <path d="M-24,-26 h-13 q0,24 20,26 M24,-26 h13 q0,24 -20,26" stroke="#FFB02E" stroke-width="7" fill="none"/>
  <path d="M-26,-36 H26 q0,42 -18,47 H-8 q-18,-5 -18,-47 z" fill="#FFE680"/><path d="M0,-36 H26 q0,42 -18,47 H0 z" fill="#FFB02E"/>
  <rect x="-6" y="10" width="12" height="13" fill="#D98A12"/><rect x="-20" y="22" width="40" height="13" rx="4" fill="{CREAM}"/>"""),
    "podium": ("#6BD9AC", "#2C9E6E", f"""
  <rect x="-38" y="6" width="25" height="28" fill="#E2D2AC"/><rect x="13" y="14" width="25" height="20" fill="#E2D2AC"/>
  <rect x="-13" y="-8" width="26" height="42" fill="{CREAM}"/>
  <path d="M0,-44 L19,-24 H8 V-13 H-8 V-24 H-19 z" fill="#FFD54A"/>"""),
    "crown": ("#F77E9B", "#B8325A", f"""
  <path d="M-36,-22 L-18,-4 L0,-34 L18,-4 L36,-22 L28,24 H-28 z" fill="#FFE680"/>
  <path d="M0,-34 L18,-4 L36,-22 L28,24 H0 z" fill="#FFB02E"/>
  <circle cx="-36" cy="-24" r="6" fill="{CREAM}"/><circle cx="0" cy="-36" r="6" fill="{CREAM}"/><circle cx="36" cy="-24" r="6" fill="{CREAM}"/>
  <rect x="-28" y="26" width="56" height="9" rx="3" fill="{CREAM}"/>"""),
    "star": ("#5B93E8", "#2540A0", f"""
  <polygon points="{{star}}" fill="#FFE680"/><polygon points="{{half_star}}" fill="#FFB02E"/>"""),
    "letter": ("#FFC46B", "#F0902A", f"""
  <rect x="-36" y="-26" width="72" height="50" rx="6" fill="{CREAM}"/>
  <path d="M-36,20 L-8,-4 M36,20 L8,-4" stroke="#D6C192" stroke-width="4" fill="none"/>
  <path d="M-34,-24 L0,6 L34,-24" stroke="#C9B07A" stroke-width="5" fill="none"/>
  <circle cx="0" cy="8" r="13" fill="#EF476F"/><path d="M-6,8 l5,5 8,-10" stroke="{WHITE}" stroke-width="4" fill="none"/>"""),
    "swap": ("#7FD6C8", "#1F7F8F", f"""
  <path d="M-30,-4 a30,30 0 0 1 50,-18" stroke="{CREAM}" stroke-width="11" fill="none"/><path d="M10,-34 L36,-32 L26,-7 z" fill="{CREAM}"/>
  <path d="M30,4 a30,30 0 0 1 -50,18" stroke="#FFD54A" stroke-width="11" fill="none"/><path d="M-10,34 L-36,32 L-26,7 z" fill="#FFD54A"/>"""),
}

MEDALS = {
    "first_courier": ("courier", "bronze"), "three_couriers": ("courier", "silver"), "all_couriers": ("courier", "gold"),
    "first_ace": ("ace", "silver"), "three_aces": ("ace", "gold"),
    "second_lantern": ("place", "bronze"), "third_lantern": ("place", "silver"),
    "first_evolution": ("lantern", "bronze"), "brightest_lantern": ("lantern", "gold"),
    "first_event": ("cup", "bronze"), "every_event": ("cup", "gold"),
    "first_promotion": ("podium", "silver"), "top_league": ("crown", "gold"),
    "level_bronze": ("star", "bronze"), "level_silver": ("star", "silver"), "level_gold": ("star", "gold"),
    "missions_bronze": ("letter", "bronze"), "missions_silver": ("letter", "silver"), "missions_gold": ("letter", "gold"),
    "swaps_silver": ("swap", "silver"), "swaps_gold": ("swap", "gold"),
}


def polygon(points):
    return " ".join(f"{x:.1f},{y:.1f}" for x, y in points)


def ring(count, outer, inner):
    """The corners of a star with `count` rays, from its top."""
    return [(math.sin(i * math.pi / count) * (inner if i % 2 else outer),
             -math.cos(i * math.pi / count) * (inner if i % 2 else outer)) for i in range(2 * count)]


def medal(emblem, metal):
    light, dark, edge = METALS[metal]
    field_light, field_dark, shapes = EMBLEMS[emblem]
    star = ring(5, 42, 19)
    shapes = shapes.replace("{star}", polygon(star)).replace("{half_star}", polygon(star[:6]))
    return f"""<svg xmlns="http://www.w3.org/2000/svg" width="180" height="180" viewBox="-90 -90 180 180">
  <linearGradient id="metal" gradientUnits="userSpaceOnUse" x1="0" y1="-82" x2="0" y2="82">
    <stop offset="0%" stop-color="{light}"/><stop offset="100%" stop-color="{dark}"/>
  </linearGradient>
  <linearGradient id="field" gradientUnits="userSpaceOnUse" x1="0" y1="-58" x2="0" y2="58">
    <stop offset="0%" stop-color="{field_light}"/><stop offset="100%" stop-color="{field_dark}"/>
  </linearGradient>
  <polygon points="{polygon(ring(14, 84, 74))}" fill="url(#metal)" stroke="{edge}" stroke-width="5" stroke-linejoin="round"/>
  <circle r="61" fill="{edge}"/><circle r="57" fill="url(#field)"/>
  <path d="M-46,-24 a52,52 0 0 1 92,0 a70,52 0 0 0 -92,0 z" fill="{WHITE}" fill-opacity="0.25"/>{shapes}
</svg>
"""


FOLDER.mkdir(parents=True, exist_ok=True)
for name, (emblem, metal) in MEDALS.items():
    (FOLDER / f"{name}.svg").write_text(medal(emblem, metal))
