"""Costumes are worn by the hero: their pictures are made of his own sheets, so they show what he wears and holds."""
from cast import fighter, read, sheet
from .parts import *

# Skin and blade of each costume, as the table names them.
SKINS = {1: ('body', 'skin_001'), 2: ('reed', 'spear'), 3: ('pine', 'pine_axe'), 4: ('mist', 'oar'), 5: ('guard', 'great_sabre'), 6: ('crane', 'crane_blade'), 7: ('tiger', 'glaive'), 8: ('lotus', 'lotus_blade'), 9: ('peak', 'peak_blade'), 10: ('storm', 'storm_blade'),
         11: ('phoenix', 'phoenix_blade'), 12: ('dragon', 'dragon_glaive'), 13: ('night', 'star_blade'),
         14: ('antler', 'antler_blade'), 15: ('scroll', 'scroll_brush'), 16: ('wing', 'wing_blade'), 17: ('wheel', 'wheel_sword'), 18: ('tortoise', 'serpent_blade'),
         19: ('asura', 'vajra_blade'), 20: ('aurora', 'aurora_blade'), 21: ('legend', 'legend_blade'),
         101: ('plum', 'plum_blade'), 102: ('foxfire', 'fox_flame'), 103: ('rabbit', 'pestle')}
LINE = ' stroke="#22201E" stroke-width="4" stroke-linejoin="round" stroke-linecap="round" fill="none"'
HIDDEN = ('leg_near_upper', 'leg_near_lower', 'leg_far_upper', 'leg_far_lower', 'foot_near', 'foot_far', 'weapon', 'weapon_glow', 'arm_near_lower', 'arm_far_lower', 'coat', 'hips', 'mantle')

def light_up(name, body, gradients, **how):
    """Like `thing`, with gradients from the hero's sheets."""
    GRADIENTS.extend(gradients)
    thing(name, body, **how)
    del GRADIENTS[len(GRADIENTS) - len(gradients):]

def portrait(name, skin):
    needed = {}
    pose = {'hips': [0, 0, 0], 'chest': 0, 'head': -2, 'hand': [30, -60, 0], 'hand_far': [30, -60], 'foot_near': [-20, 0, 0], 'foot_far': [20, 0, 0]}
    drawn = fighter('hero', 0, 0, 1, wear=[] if skin == 'body' else [skin], pose=pose, wind=-120, without=HIDDEN, gradients=needed)
    light_up(name, f'<g{LINE}>\n{drawn.replace(LINE, "")}</g>\n', needed.values(), most=1.2)

# Where a long shaft is cut, so that the head is large enough to be seen.
SHORT = dict(spear=30, oar=44, glaive=38, dragon_glaive=40, scroll_brush=48, pestle=52)
def shortened(markup, start):
    def cut(element):
        points = re.findall(r'(-?[\d.]+),(-?[\d.]+)', element[0])
        if element[1] == 'circle': points = [(re.search(r'cx="(.*?)"', element[0])[1], 0)]
        if all(float(x) <= start for x, _ in points): return ''
        return re.sub(r'(-?[\d.]+),(-?[\d.]+)', lambda p: f'{max(float(p[1]), start):g},{p[2]}', element[0])
    return re.sub(r' +\n', '\n', re.sub(r'<(path|circle)[^>]*/>', cut, markup))

def held(name, skin):
    parts, needed = sheet('hero/' + read('hero/figure.json')['skins']['weapon/' + skin] + '.svg')
    drawn = parts['weapon'].replace('stroke-width="4"', 'stroke-width="4.5"', 1)
    light_up(name, shortened(drawn, SHORT[skin]) if skin in SHORT else drawn, needed.values(), turn=-45, most=1.3)

def draw():
    for number, (skin, blade) in SKINS.items():
        portrait(f'costume_{20000 + number}', skin)
        held(f'costume_{10000 + number}', blade)
