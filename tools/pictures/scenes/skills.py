"""Pictures of skills and passives, and of the steles that serve them: a common ground for each element, and the skill's own sign on it.

A skill stands on a disc whose edge tells the element, a passive on a paper charm, a stele's sign is cut into stone.
"""
import os
from ink import *
from cast import FIGURES
from scenes.faces import PETS, head
import signs

# Rim, ground, its shaded part.
GROUNDS = dict(Physical=('steel', '#52667A', '#3C4C5C'), Magical=('lilac', '#6A45B8', '#4C2E8C'), Fire=('fire', '#A8321E', '#7C2014'), Water=('water', '#23609E', '#184676'),
               Wind=('wind', '#22805E', '#175E46'), Thunder=('bolt', '#43388C', '#2E2568'), Earth=('earth', '#5E4A38', '#44342A'))

def edge(element, r):
    """The outline of a disc: eight corners, petals, flames, waves, blades, bolts, a rock."""
    at = lambda a, d: (64 + d*math.cos(math.radians(a)), 64 + d*math.sin(math.radians(a)))
    if element == 'Physical': return polygon([at(22.5 + 45*i, r*1.02) for i in range(8)])
    if element == 'Earth': return polygon([at(a, r*d) for a, d in ((-100, .98), (-62, 1.03), (-20, .99), (18, 1.04), (58, .99), (98, 1.02), (140, 1.04), (178, .98), (-142, 1.03))])
    if element == 'Thunder': return polygon([at(a, r*d) for i in range(10) for a, d in ((36*i - 90, 1.06), (36*i - 80, .9), (36*i - 72, .97))])
    out = ''
    count = dict(Magical=8, Fire=9, Water=10, Wind=6)[element]
    for i in range(count):
        a, step = 360*i/count - 90, 360/count
        (x, y), (p, q), (u, v), (s, t) = [at(a + k*step, r*d) for k, d in dict(Magical=((0, .93), (.15, 1.12), (.85, 1.12), (1, .93)), Water=((0, .95), (.2, 1.09), (.8, 1.09), (1, .95)),
            Fire=((0, 1.07), (.12, .9), (.6, .92), (1, 1.07)), Wind=((0, 1.06), (.02, .88), (.6, 1.0), (1, 1.06)))[element]]
        out += (f'M{n(x)},{n(y)}' if not i else '') + f' C{n(p)},{n(q)} {n(u)},{n(v)} {n(s)},{n(t)}'
    return out + ' Z'

def disc(element):
    rim, ground, shade = GROUNDS[element]
    return solid(edge(element, 55), tone(rim), 4.5) + ball(64, 64, 46, ground, 3) + path('M18,70 A46,46 0 0 0 110,70 C104,92 86,100 64,100 C42,100 24,92 18,70 Z', shade)
def charm(element):
    rim, ground, shade = GROUNDS[element]
    return solid('M22,6 L106,6 L106,110 L95,122 L84,111 L74,122 L64,111 L54,122 L44,111 L33,122 L22,110 Z', tone(rim), 4.5) + path('M29,18 L99,18 L99,102 L29,102 Z', ground, stroke=INK, width=3) + path('M29,74 C48,90 80,90 99,74 L99,102 L29,102 Z', shade) + line('M36,12 L92,12', '#FFFFFF', 3, 0.8) + circle(64, 12, 3, INK)

SKILLS = dict(Physical=(1, 2, 3, 4, 5, 6, 7, 8, 101), Magical=(9, 10, 11, 12, 102), Fire=(13, 14, 23, 24, 103), Water=(15, 16, 25, 26, 104), Wind=(17, 18, 27, 28, 105), Thunder=(19, 20, 29, 30, 106), Earth=(21, 22, 31, 32, 107))
ELEMENT = {id: element for element, ids in SKILLS.items() for id in ids}
ORDER = list(GROUNDS)
def element_of_passive(id): return {29: 'Wind', 30: 'Thunder'}.get(id) or ORDER[(id - 1) % 7]

# ---------- steles

TOPS = dict(skill='M28,108 L28,44 C28,18 46,8 64,8 C82,8 100,18 100,44 L100,108 Z', passive='M28,108 L28,26 L42,10 L86,10 L100,26 L100,108 Z', pet='M28,108 L24,12 C36,8 44,16 48,22 L80,22 C84,16 92,8 104,12 L100,108 Z', all='M26,108 L26,32 L64,6 L102,32 L102,108 Z')

def relief(sign, element):
    """A sign cut into stone, its cuts filled with the element's light."""
    light, base, low = TONES[GROUNDS[element][0]]
    tone(GROUNDS[element][0])
    def one(found):
        if found[0] == INK: return '#2A343C'
        bright = sum(int(found[0][i:i+2], 16) * k for i, k in ((1, .3), (3, .6), (5, .1)))
        return light if bright > 200 else base if bright > 110 else low
    return re.sub(r'url\(#[\w-]+\)', f'url(#{GROUNDS[element][0]}-slope)', re.sub(r'#[0-9A-Fa-f]{6}', one, sign))

def stele(id, kind, element, sign, size=0.66, rank=0):
    """The top tells what it serves: an arch for skills, cut corners for passives, ears for pets, a gable for all. Great ones stand on gold."""
    slab = solid(TOPS[kind], tone('stone')) + path('M92,40 L100,36 L100,108 L84,108 Z', '#5A6A76')
    if rank: slab += line('M36,100 L36,40 L64,20 L92,40 L92,100', '#F2C04E' if rank > 1 else '#DCE6EC', 4)
    foot = solid('M18,102 L110,102 L116,120 L12,120 Z', tone('gold' if rank > 1 else 'stone', 'flat'))
    item(f'stele_{id}', slab + place(64, 62 if kind != 'all' else 66, size, relief(sign, element)) + foot + (spark(104, 22, 14, '#FFF6C8') if rank > 1 else ''), folder='steles')

ELEMENT_SIGNS = dict(Physical='sabre', Magical='charm', Fire='flame', Water='drop', Wind='gust', Thunder='bolt', Earth='peaks')
def big(name): return place(0, 0, 2.1, path(EMBLEMS[name], INK, stroke=INK, width=4.5) + f'<path d="{EMBLEMS[name]}" fill-rule="evenodd" fill="{tone("paper")}"/>\n')

def steles(active, passive):
    for rank, first in enumerate((1, 29, 67)):
        for i, (name, element) in enumerate((('flame', 'Fire'), ('balance', 'Wind'), ('paw', 'Earth'))): stele(first + i, ('skill', 'passive', 'pet')[i], element, big(name), 0.62, rank)
        for i, element in enumerate(ORDER): stele(first + 3 + i, 'all', element, big(ELEMENT_SIGNS[element]), 0.58, rank)
    for first, ids in ((11, (1, 2, 8, 7)), (39, (4, 10, 13, 15, 17, 20, 21, 3, 9, 23, 25, 27, 29, 31)), (77, (5, 6, 11, 12, 14, 24, 16, 26, 18, 28, 19, 30, 22, 32))):
        for i, id in enumerate(ids): stele(first + i, 'skill', ELEMENT[id], active[id])
    for first, ids in ((15, range(1, 8)), (53, (10, 11, 8, 9, 12, 13, 14)), (91, range(15, 22))):
        for i, id in enumerate(ids): stele(first + i, 'passive', element_of_passive(id), passive[id])
    for i, name in enumerate(PETS):
        if os.path.exists(f'{FIGURES}pets/{name}/figure.json'): stele(22 + i if i < 7 else 60 + i - 7 if i < 14 else 98 + i - 14, 'pet', ORDER[i % 7], head('pets/' + name, 92), 0.7)

def draw():
    active, passive = dict(signs.skills()), dict(signs.passives())
    for id, sign in active.items(): item(f'activeSkill_{id}', disc(ELEMENT[id]) + place(64, 64, 0.9, sign), folder='skills')
    for id, sign in passive.items(): item(f'passiveSkill_{id}', charm(element_of_passive(id)) + place(64, 60, 0.84, sign), folder='skills')
    for element in ORDER: item(element, disc(element) + place(64, 64, 0.84, big(ELEMENT_SIGNS[element])), folder='elements')
    steles(active, passive)
