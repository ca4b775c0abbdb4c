"""Round faces of enemies and guardians and of whom players choose as their icons, and whole pets for their slots.

A new enemy needs his name in `PLACES`; `CLOSE` helps where the head isn't found, or is too large or too small.
"""
import os
from ink import *
from cast import FIGURES, fighter, read
from flat import box, flatten, markup

# Sky, light, ground behind a face.
GROUNDS = dict(road='#7FB79C #CFE6C0 #4F8F78', bamboo_grove='#9CC47A #E0F0B4 #5F9450', snowy_pass='#8FB8DC #E6F4FF #5C88B4', swamp='#8FA873 #D4E0A8 #5E7A58', burning_village='#D88A5C #FFD9A0 #9A4A3A', sky_temple='#E8C070 #FFF3C8 #B8843C',
               spirit_realm='#8C86C8 #DAD4FF #565096', Physical='#A9B8C4 #E8F0F4 #6F8494', Magical='#A78CDC #E6D8FF #6A4CA8', Fire='#E89058 #FFDCA0 #B04A30', Water='#7CB4E4 #D4F0FF #3F7CB8', Wind='#84CCA4 #DCF8E4 #3F9470', Thunder='#F0CC60 #FFF6CC #B88A2C', Earth='#CCA878 #F2DEB8 #8E6A44')
ELEMENTS = 'Physical Magical Fire Water Wind Thunder Earth'.split()
PETS = 'tiger_cub moon_rabbit ember_chick little_carp kite_swallow spark_weasel pebble_turtle temple_lion lantern_owl fire_salamander river_otter white_crane drum_badger mountain_boar steel_mantis ghost_fox young_phoenix rain_toad cloud_serpent storm_hawk jade_bear'.split()
ICONS = 1, 2, 9, 16, 17, 19, 21 # pets that a player can choose as his icon
OUTFITS = 'reed pine mist guard crane tiger lotus peak storm phoenix dragon night'.split() # of the promotions that bring the hero's face as an icon
GUARDIANS = 'gatekeeper lamplighter potter snow_bride piper drummer old_mountain'.split()
PLACES = dict(road='fox_blade jar_brute lantern_spirit bell_warden cake_thief gate_ogre banner_general', bamboo_grove='bamboo_monkey panda_wrestler leaf_archer', snowy_pass='snow_wolf frozen_guard icicle_maiden', swamp='mud_toad drowned_soldier marsh_light lake_dragon drowned_queen',
              burning_village='ember_hound charred_giant torch_juggler ash_tiger', sky_temple='temple_lion bronze_monk cloud_archer siege_turtle hundred_arms', spirit_realm='mask_dancer grave_giant moon_moth silk_spider buried_king')
WHERE = {name: place for place, names in PLACES.items() for name in names.split()}

# Larger or smaller, to the right, down; and what is left out of the picture.
CLOSE = dict(grave_giant=(0.46, -6, 16), pet_3=(0.5, 10, 0), pet_4=(0.52, -6, 0), leaf_archer=(0.86, 0, -6), drowned_soldier=(0.88, 0, 8), icicle_maiden=(0.9, 0, 6), lord_3=(0.94, 0, 10), silk_spider=(0.86, 0, 8, 'ball', 'gloss'), buried_king=(0.9, 0, 8),
             pet_6=(1.3, -10, 10), pet_7=(0.95, 0, 0), pet_13=(1.06, 0, 10), temple_lion=(1.14, 0, 6), snow_bride=(1.2, 0, 10), potter=(1.16, -6, 8), gatekeeper=(1.12, 0, 16), mask_dancer=(1.1, 0, 14), siege_turtle=(1.1, -10, 0), torch_juggler=(0.9, 0, 6),
             banner_general=(0.62, 0, 12), gate_ogre=(1.1, 0, 10), hundred_arms=(1.5, 0, 10, 'rear_1', 'rear_2', 'rear_3', 'rear_4', 'rear_5', 'rear_6', 'rear_7', 'rear_8'))

def ground(name, r=140):
    sky, light, low = GROUNDS[name].split()
    return f'<circle cx="160" cy="160" r="{r}" fill="{sky}"/>\n' + circle(212, 108, 60, light) + path(f'M{160-r},170 C70,150 120,172 168,196 C214,216 260,204 {160+r-4},184 A{r},{r} 0 0 1 {160-r},170 Z', low)
def rim(r=140): return f'<circle cx="160" cy="160" r="{r}" fill="none" stroke="{INK}" stroke-width="9"/>\n'

def slots(folder):
    figure = read(folder + '/figure.json')
    return [slot['slot'] for slot in figure.get('order') or read(f"skeletons/{figure['skeleton']}.json")['order']]

def face(name, folder, where, **look):
    """The head fills four fifths of the circle; the rest of the figure stands behind it, but for what he carries on his back: the rim would cut off most of that."""
    size, right, down, *without = CLOSE.get(name, (1, 0, 0))
    names = slots(folder)
    head = [n for n in names if n == 'head'] or [n for n in names if n in ('face', 'mask', 'helmet')] or ['body']
    left, top, far, foot = box(flatten(fighter(folder, 0, 0, 1, without=[n for n in names if n not in head], **look)))
    scale = size * 172 / max(far - left, foot - top)
    drawn = markup(flatten(fighter(folder, 0, 0, 1, without=['pack', *without], **look)), scale, 160 + right - scale*(left + far)/2, 168 + down - scale*(top + foot)/2, cut=(160, 160, 138), least=5)
    item(name, ground(where) + drawn + rim(), folder='faces', size=320)

def head(folder, wide):
    """A head alone, around (0, 0)."""
    names = slots(folder)
    kept = [n for n in names if n in ('head', 'face', 'jaw', 'crest', 'ear_near', 'ear_far', 'ear', 'antenna_near', 'antenna_far', 'whisker')]
    if 'head' not in names: kept += ['body']
    shapes = flatten(fighter(folder, 0, 0, 1, without=[n for n in names if n not in kept]))
    left, top, right, foot = box(shapes)
    scale = wide / max(right - left, foot - top)
    return markup(shapes, scale, -scale*(left + right)/2, -scale*(top + foot)/2, digits=1, least=4)

def whole(name, folder):
    """A pet as it hovers, 320 large."""
    shapes = flatten(fighter(folder, 0, 0, 1, without=[n for n in slots(folder) if n in ('glow', 'burst', 'flash')]))
    left, top, right, foot = box(shapes)
    scale = 300 / max(right - left, foot - top)
    item(name, markup(shapes, scale, 160 - scale*(left + right)/2, 160 - scale*(top + foot)/2), folder='pets', size=320)

def draw():
    exists = lambda folder: os.path.exists(f'{FIGURES}{folder}/figure.json')
    for i, skin in enumerate(['', *OUTFITS]): face('hero' + ('_' + skin if skin else ''), 'hero', list(GROUNDS)[i % len(GROUNDS)], wear=[skin] if skin else [])
    for name, where in WHERE.items():
        if exists('enemies/' + name): face(name, 'enemies/' + name, where)
    for i, element in enumerate(ELEMENTS):
        if exists(f'enemies/lord_{i+1}'): face(f'lord_{i+1}', f'enemies/lord_{i+1}', element)
        if exists('guardians/' + GUARDIANS[i]): face(GUARDIANS[i], 'guardians/' + GUARDIANS[i], element)
    for i, name in enumerate(PETS):
        if not exists('pets/' + name): continue
        if i + 1 in ICONS: face(f'pet_{i+1}', 'pets/' + name, ELEMENTS[i % 7])
        whole(f'pet_{i+1}', 'pets/' + name)
