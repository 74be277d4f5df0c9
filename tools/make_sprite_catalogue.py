#!/usr/bin/env python3
"""Writes the catalogue of companion sprites to data/scenes/s_sprites.xml.

Each kind becomes a durable and a consumable sprite. Their effect texts are computed from their factors, so
the two cannot disagree. The game sells all levels of every durable sprite, so a kind whose ability does not grow says
so before each upgrade, and its sale returns the gold rings. Saves store a sprite's name and the server stores its id:
never change either.
After a change to a kind's colours or shape, also run make_lanterns.py. After a change to the prices of the upgrades
in s_vendor.xml, run this script again.
"""
import math
import xml.etree.ElementTree as ElementTree
from dataclasses import dataclass
from pathlib import Path
from typing import Callable

SCENES = Path(__file__).resolve().parent.parent / "data/scenes"
FILE = SCENES / "s_sprites.xml"
LEVELS = 15
CONSUMABLE_IDS = 100  # a consumable sprite's id is its kind's number plus this
TUTORIAL_DURABLE = "cling"
TUTORIAL_CONSUMABLE = "penny"

# About a quarter of the gold rings that the upgrades to each level cost, and more after an evolution.
DURABLE_PRICES = [150, 200, 290, 430, 630, 1200, 1500, 1900, 2500, 3250, 5000, 6000, 7400, 9300, 11800]
CONSUMABLE_PRICES = [50, 150, 400]

UNCHANGED = "能力不变"


def steps(first, step):
    return [round(first + step * level, 4) for level in range(LEVELS)]


# The dash meter takes whole orbs, and what it cannot take is lost. So the first level saves two orbs, and each further
# level one more. These are the smallest factors that do, in whole percents.
ORBS_FOR_DASH = 20
FEWER_ORBS = [math.ceil(100 * ORBS_FOR_DASH / (ORBS_FOR_DASH - 2 - level)) / 100 for level in range(LEVELS)]


def plain(value):
    return f"{value:g}"


def added(value):
    return f"+{value:g}"


def times(value):
    return f"{value:g}倍"


def seconds(value):
    return f"{value:g}秒"


def points(value):
    return f"{value:g}%"


# A segment of the beam is 30 m long, but the ride is 1.4 times as fast as the run, whose speed the game counts.
def metres(segments):
    return f"{round(segments * 30 / 1.4)}米"


def share(value):
    return f"{value * 100:g}%"


def gain(value):
    return share(round(value - 1, 4))


@dataclass
class Kind:
    number: int
    name: str
    behaviour: str
    text: str  # the end of the identifiers SPRITE_NAME_* and SPRITE_ABILITY_*
    shape: str
    colours: str
    rank: int  # of the consumable sprite
    drop_rate: float = 1  # of the durable sprite
    factors: list = None
    consumable: float = None  # about as strong as a teen
    effect: Callable = None  # writes a factor; None for an ability that does not grow
    refunds: bool = False  # for a kind whose levels once only raised the price of the sale


KINDS = [
    Kind(1, "penny", "RingMultiplierBehaviour", "DOUBLE_RINGS", "round", "#FFC233 #EF476F", 1, 0.25,
         steps(2, 0.2), 2, times),
    Kind(2, "nova", "GlobalMultiplierBehaviour", "INCREASE_GLOBAL_MULTIPLIER_1", "diamond", "#A97BEA #FFD54A", 1, 0.6,
         steps(0.3, 0.05), 0.6, added),
    Kind(3, "echo", "ComboWindowBehaviour", "COMBO_WINDOW_1S", "pumpkin", "#FF7FA8 #7A5CD6", 0, 1,
         steps(1, 0.5), 4, seconds),
    Kind(4, "spark", "DashBarFillBehaviour", "DASH_FILL", "diamond", "#3FD6D0 #FFD54A", 0, 1,
         FEWER_ORBS, FEWER_ORBS[5], gain),
    Kind(5, "gale", "DashDurationBehaviour", "DASH_DURATION", "barrel", "#52B4F5 #FF9A1F", 0, 1,
         steps(1, 0.25), 2.5, seconds),
    # The base chance of each power-up is 5%.
    Kind(6, "tug", "RingMagnetChanceBehaviour", "MAGNET_FREQUENCY", "round", "#F5605A #4F8FE8", 0, 1,
         steps(5, 1.5), 15, points),
    Kind(7, "buckle", "ShieldChanceBehaviour", "SHIELD_FREQUENCY", "box", "#6C93F5 #FFC95A", 0, 1,
         steps(5, 1.5), 15, points),
    Kind(8, "loop", "GrapplexChanceBehaviour", "GRAPPLEX_FREQUENCY", "pear", "#A5D94A #FF8C5A", 1, 1,
         steps(5, 1), 12, points),
    Kind(9, "twin", "TwoTimesMultiplierChanceBehaviour", "MULTIPLIER_FREQUENCY", "pumpkin", "#FF9A3D #2A9D8F", 1, 1,
         steps(5, 1.5), 15, points),
    # Each power-up lasts 10 s without a sprite.
    Kind(10, "cling", "RingMagnetDurationBehaviour", "MAGNET_DURATION", "barrel", "#E0568F #8FE3F0", 0, 1,
         steps(5, 2), 18, seconds),
    # A shield breaks at the first hit, so a much longer one would help hardly anybody.
    Kind(11, "bastion", "ShieldDurationBehaviour", "SHIELD_DURATION", "pumpkin", "#A9BFD9 #2F6FD6", 0, 1,
         steps(4, 1), 11, seconds),
    Kind(12, "encore", "TwoTimesMultiplierDurationBehaviour", "MULTIPLIER_DURATION", "box", "#D873E0 #7FE8C0", 0, 1,
         steps(5, 2), 18, seconds),
    # A ride has 6 segments of 30 m without a sprite. It skips a junction that becomes due meanwhile.
    Kind(13, "swing", "GrapplexDurationBehaviour", "GRAPPLEX_DURATION", "barrel", "#3CC48D #FFD54A", 0, 0.6,
         steps(3, 1), 10, metres, refunds=True),
    Kind(14, "thrift", "BankDroppedRingsBehaviour", "BANK_DROPPED_RINGS", "pear", "#CC8544 #3CC48D", 1, 0.6,
         steps(0.2, 0.05), 0.5, share),
    # The abilities of the rest do not grow and are powerful from the start, so their durable sprites are rare.
    # This behaviour reads only the consumable factor, also for the durable sprite. Its ability text has the number.
    Kind(15, "ember", "BossDamageMultiplier", "BOSS_DOUBLER", "box", "#FF7043 #5A3E8C", 2, 0.25,
         consumable=2),
    Kind(16, "mercy", 'FreeReviveBehaviour m_numRevives="1"', "EXTRA_REVIVE", "pear", "#FFF0DC #EF476F", 2, 0.1),
    Kind(17, "dart", "HeadStartBehaviour", "HEADSTART_DURATION", "diamond", "#F5E663 #2F6FD6", 0, 0.4),
    Kind(18, "clover", "IncreasePowerupChancesMax", "MAX_POWERUP_FREQ", "round", "#6CCB5F #FF8FB8", 2, 0.05),
]


def listed(values, write=plain):
    return ", ".join(map(write, values))


def shared_attributes(kind, unique_id, is_tutorial):
    primary, secondary = kind.colours.split()
    tutorial = ' m_IsFTUESprite="true"' if is_tutorial else ""
    return [
        f'm_uniqueId="{unique_id}" m_sortWeighting="{unique_id}"{tutorial}',
        f'NameStringIdentifier="SPRITE_NAME_{kind.text}" AbilityStringIdentifier="SPRITE_ABILITY_{kind.text}"',
        f'm_effectTemplate="{kind.shape} lantern" m_primaryColour="{primary}" m_secondaryColour="{secondary}"',
    ]


def pictures(field, file):
    return f'm_displayImage{field}="sprites/{file}" m_buttonImage{field}="sprites/{file}"'


def element(start, attributes, end):
    lines = [f"{start} {attributes[0]}"] + ["     " + line for line in attributes[1:]]
    lines[-1] += end
    return lines


def behaviour(kind, values, texts):
    lines = [f"  <{kind.behaviour}/>"]
    if kind.consumable:
        lines = [f"  <{kind.behaviour}>", f"    <m_behaviourValues {values}/>", f"  </{kind.behaviour}>"]
    return lines + ([f"  <SpriteUIData {texts}/>"] if texts else [])


def refunding_prices():
    """The sell prices of a durable sprite that returns the gold rings of its upgrades. Evolutions cost none."""
    store = ElementTree.parse(SCENES / "s_vendor.xml")
    costs = store.findall(".//VendorProduct[@m_id='SpriteUpgrade']/m_cost/item")
    prices = DURABLE_PRICES[:1]
    for level in range(LEVELS - 1):
        usual = DURABLE_PRICES[level + 1] - DURABLE_PRICES[level]
        is_gold = costs[level].get("m_type") == "GoldRings"
        prices.append(prices[-1] + (int(costs[level].get("m_cost")) if is_gold else usual))
    return prices


def durable(kind):
    attributes = shared_attributes(kind, kind.number, kind.name == TUTORIAL_DURABLE)
    attributes[0] += f' DropRate="{kind.drop_rate:g}"'
    attributes += [pictures(phase, f"{kind.name}_{phase.lower()}") for phase in ("Child", "Teen", "Adult")]
    values = kind.consumable and f'm_consumableFactor="{kind.consumable:g}"'
    if kind.factors:
        values = f'm_durableLevelFactors="{listed(kind.factors)}"'
    effects = map(kind.effect, kind.factors) if kind.effect else [UNCHANGED] * LEVELS
    texts = f'm_durableEffectStrings="{", ".join(effects)}"'
    refunds = kind.refunds or not kind.effect
    start = f'<use template="sprites/durable_definition" name="{kind.name}"'
    selling = [f'  <SpriteSellPrices m_durableSellPrices="{listed(refunding_prices())}"/>'] if refunds else []
    return [*element(start, attributes, ">"), *behaviour(kind, values, texts), *selling, "</use>"]


def consumable(kind):
    attributes = shared_attributes(kind, CONSUMABLE_IDS + kind.number, kind.name == TUTORIAL_CONSUMABLE)
    attributes[0] += f' m_SpriteRank="{kind.rank}"'
    attributes += [pictures("", f"{kind.name}_consumable")]
    values = kind.consumable and f'm_consumableFactor="{kind.consumable:g}"'
    texts = kind.effect and f'm_consumableEffectString="{kind.effect(kind.consumable)}"'
    definition = element("  <ConsumableSprite", attributes, "/>")
    return [f'<object name="{kind.name}">', *definition, *behaviour(kind, values, texts), "</object>"]


def main():
    shapes = sorted({kind.shape for kind in KINDS})
    sprites = [line for write in (durable, consumable) for kind in KINDS for line in write(kind)]
    lines = [
        "<!-- The companion sprites. Written by tools/make_sprite_catalogue.py; change that script, not this file. -->",
        "<scene>",
        '  <object name="SpriteInventory" tag="SpriteInventory"><SpriteInventory/></object>',
        "",
        "  <!-- SpriteLoader activates a copy once it has chosen its look. -->",
        '  <object name="Effect templates">',
        *(f'    <use template="sprites/{shape}" name="{shape} lantern" active="false"/>' for shape in shapes),
        "  </object>",
        "",
        '  <object name="SpriteDatabase" tag="SpriteDatabase">',
        "    <SpriteDatabase/>",
        f'    <SpriteSellPrices m_durableSellPrices="{listed(DURABLE_PRICES)}"',
        f'                      m_consumableSellPrices="{listed(CONSUMABLE_PRICES)}"/>',
        *("    " + line for line in sprites),
        "  </object>",
        "</scene>",
    ]
    FILE.write_text("\n".join(lines) + "\n", encoding="utf-8")


if __name__ == "__main__":
    main()
