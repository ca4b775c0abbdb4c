"""The opening comic, a figure whose clips cut_01 to cut_03 are its pages. Everything that moves for itself is a part of its own.

A page is 1080 x 1920 without lettering. The panels lie between (36, 36) and (1044, 1600), where the game cuts them off; the
words go on the paper below.
"""
import json, random, re
from shapes import *
from cast import FIGURES, fighter
from pack import pack

INK, PAPER = '#22201E', '#F1E7D0'
LEFT, TOP, RIGHT, FOOT = 36, 36, 1044, 1600
LENGTH = 24 # seconds; then the page rests
FOLDER = 'figures/comic/'

class Page:
    """Takes the parts from back to front. They are drawn around (x, y), which is where they turn and grow."""
    figure = {'sheets': [], 'bones': [], 'order': [], 'clips': {}}

    def __init__(self, number, *gradients):
        self.number, self.gradients, self.parts, self.slots, self.bones, self.events = number, list(gradients), {}, {}, {}, []
        self.needed = {}
        self.bone('page')

    def bone(self, name, x=0, y=0, on=None, **tracks):
        entry = {'name': f'{self.number}_{name}', 'x': x, 'y': y}
        if on: entry['parent'] = f'{self.number}_{on}'
        self.figure['bones'].append(entry)
        self.move(name, **tracks)
    def move(self, name, **tracks):
        self.bones.setdefault(f'{self.number}_{name}', {}).update(tracks)

    def panel(self, name, top, bottom, body, on='page'):
        """A background. It is cut at the panel's sides, so its shapes may reach out."""
        sheet = f'{name}{self.number}'
        picture(FOLDER + sheet, RIGHT - LEFT, bottom - top, self.all_gradients(), f'<g transform="translate({-LEFT} {-top})">\n{body}</g>')
        with open(f'{CONTENT}{FOLDER}{sheet}.json', 'w') as file:
            file.write(json.dumps({sheet: {'cell': [0, 0, RIGHT - LEFT, bottom - top], 'pivot': [-LEFT, -top]}}) + '\n')
        self.figure['sheets'].append(sheet)
        self.slot(sheet, sheet, on)
    def add(self, name, body, x=0, y=0, on='page', alpha=None, same=None, **tracks):
        """Without tracks it only goes along with the bone it is on. `same` names an earlier part that is shown once more."""
        part = f'{same or name}{self.number}'
        self.parts.setdefault(part, body)
        if x or y or tracks: self.bone(name, x, y, on, **tracks)
        self.slot(f'{name}{self.number}', part, name if x or y or tracks else on, alpha)
    def slot(self, name, part, bone, alpha=None):
        self.figure['order'].append({'slot': name, 'bone': f'{self.number}_{bone}', 'part': ''}) # nothing on the other pages
        self.slots[name] = {'part': [[0, part]], **({'alpha': alpha} if alpha else {})}
    def all_gradients(self): return self.gradients + list(self.needed.values())

    def finish(self):
        sheet = f'parts{self.number}'
        body = ''.join(f'<g id="{name}">\n{part}</g>\n' for name, part in self.parts.items())
        picture(FOLDER + sheet, 100, 100, self.all_gradients(), body)
        pack(f'{CONTENT}{FOLDER}{sheet}.svg')
        self.figure['sheets'].append(sheet)
        self.figure['clips'][f'cut_0{self.number}'] = {'length': LENGTH, 'events': self.events, 'slots': self.slots, 'bones': {k: v for k, v in self.bones.items() if v}}

    def cast(self, folder, name, x, y, size, on='page', alpha=None, moves={}, **options):
        self.add(name, fighter(folder, 0, 0, size, gradients=self.needed, **options), x, y, on, alpha, **moves)

# ---------- movements

def zoom(x, y, *keys):
    """The page grows around a place of its own; keys are time, size and ease."""
    return {'scale': [[t, s, s, *ease] for t, s, *ease in keys], 'move': [[t, round(x*(1 - s), 1), round(y*(1 - s), 1), *ease] for t, s, *ease in keys]}
def turns(start, seconds, *states):
    """States that take turns until the page rests."""
    out, t, i = [], start, 0
    while t <= LENGTH - seconds or i % len(states):
        out.append([round(t, 2), *states[i % len(states)]])
        t, i = t + seconds, i + 1
    return out + [[round(t, 2), *states[0]]]
turned = [[0, 1010, 0, 'out'], [0.24, 0, 0]] # the page comes in from the right
def breath(start, seconds, deep=0.03): return {'scale': turns(start, seconds/2, [1, 1], [1 - deep/3, 1 + deep])}
def again(start, every, keys):
    """The same keys over and over."""
    out = []
    while start + keys[-1][0] <= LENGTH:
        out += [[round(start + t, 2), *rest] for t, *rest in keys]
        start += every
    return out

# ---------- the pages

def gutter(left, right):
    """The slanting strip of paper between two panels. What comes after it may reach over it."""
    return (path(f'M{LEFT-10},{left-13} L{RIGHT+10},{right-13} L{RIGHT+10},{right+13} L{LEFT-10},{left+13} Z', PAPER) +
            line(f'M{LEFT-10},{left-13} L{RIGHT+10},{right-13} M{LEFT-10},{left+13} L{RIGHT+10},{right+13}', INK, 8))

def first():
    """For a thousand years the bell has sung the spirits to sleep."""
    r, night = random.Random(71), '#B3BEE0'
    page = Page(1, linear('sky', (0, '#1C2450'), (0.3, '#2F4478'), (0.62, '#6F8DB4'), (0.8, '#A9BDD2')), radial('halo', (0, '#FFF0C4', 0.5), (0.5, '#FFF0C4', 0.2), (1, '#FFF0C4', 0)),
        radial('moon', (0, '#FFFBEA'), (0.8, '#FCEFC8'), (1, '#F6E0A6')), linear('far', (0, '#4C6896'), (1, '#A3B8D0')), linear('far_shade', (0, '#3F5986'), (1, '#98AECA')),
        linear('rock', (0, '#3D5A84'), (1, '#7F9CBD')), linear('rock_shade', (0, '#2B4570'), (1, '#6E8CB0')), linear('mist', (0, '#B4C6DC', 0), (0.8, '#B4C6DC', 0.6), (1, '#B4C6DC', 0.5)))
    page.move('page', **zoom(545, 560, [0, 1.22, 'hold'], [0.3, 1.22, 'both'], [5.5, 1]))

    out = rect(0, 0, 1080, 1620, 'url(#sky)') + ''.join(circle(r.uniform(40, 1040), r.uniform(40, 620), r.uniform(1.4, 3.6), '#FFF6DC', round(r.uniform(0.3, 0.9), 2)) for i in range(80))
    out += circle(540, 500, 620, 'url(#halo)') + circle(540, 430, 300, 'url(#moon)')
    for i, (x, w, h) in enumerate([(90, 360, 560), (1010, 340, 620), (250, 300, 360), (850, 320, 400)]): out += peak(x, w, h, 1150, 'url(#far)', 'url(#far_shade)', 170+i)
    out += path('M150,1200 C260,1130 300,960 330,860 C350,800 380,770 420,752 L670,752 C712,770 730,810 752,870 C790,980 830,1130 950,1200 Z', 'url(#rock)')
    out += path('M560,752 L670,752 C712,770 730,810 752,870 C790,980 830,1130 950,1200 L620,1200 C600,1060 640,960 590,880 C570,840 590,800 560,752 Z', 'url(#rock_shade)')
    out += path('M392,764 C420,744 470,738 545,738 C620,738 676,744 702,766 C716,790 690,800 668,786 C640,812 600,786 560,800 C520,812 480,784 448,800 C420,806 384,792 392,764 Z', '#5C93A2')
    wood, wood_shade, tile, tile_shade = '#8E4A48', '#6A3440', '#4C6B86', '#37506E'
    house = path('M-190,0 L-190,-236 L-166,-236 L-166,0 Z M166,0 L166,-236 L190,-236 L190,0 Z M-196,-250 L196,-250 L196,-224 L-196,-224 Z', wood)
    house += path('M-176,0 L-176,-236 L-166,-236 L-166,0 Z M178,0 L178,-236 L190,-236 L190,0 Z M-196,-234 L196,-234 L196,-224 L-196,-224 Z', wood_shade)
    steps = path('M-240,0 L240,0 L258,26 L-258,26 Z', '#A9B4C4') + path('M-262,26 L262,26 L284,54 L-284,54 Z', '#8E9BB0') + path('M-240,0 L240,0 L243,6 L-243,6 Z', '#D5DDE6')
    out += place(545, 742, 0.92, steps + house)
    for x, y, s, flip in [(362, 872, 0.62, 0), (738, 896, 0.7, 1), (312, 1010, 0.6, 1)]: out += pine(x, y, s, '#3E6F86', '#2E5670', '#86B3BE', '#3B3F5E', flip)
    bed = lambda x, y, w, tone, low: path(f'M{x-w},{y+300} C{x-w},{y+40} {n(x-w*0.5)},{y} {x},{y} C{n(x+w*0.5)},{y} {x+w},{y+40} {x+w},{y+300} Z', tone) + line(f'M{n(x-w*0.62)},{y+26} C{n(x-w*0.3)},{y+4} {n(x+w*0.2)},{y} {n(x+w*0.4)},{y+10}', low, 5)
    out += rect(0, 900, 1080, 300, 'url(#mist)') + bed(170, 1150, 330, '#4F7390', '#8DB4C4') + bed(880, 1130, 360, '#4B6C8B', '#8DB4C4')
    page.panel('night', TOP, FOOT, out)

    for name, x, y, size, tone, opacity, way in [('cloud_a', 190, 300, 1.7, '#4A6390', 0.6, 60), ('cloud_b', 900, 250, 1.4, '#4A6390', 0.6, -70), ('cloud_c', 890, 600, 1.8, '#7C92B8', 0.5, -50)]:
        page.add(name, cloud(0, 0, size, tone, opacity), x, y, move=[[0, -way, 0, 'linear'], [LENGTH, way, 0]])
    # It swings, and at each turn a ring of song leaves it.
    page.add('bell', bell(0, 0, 0.9), 545, 536, angle=turns(0.2, 1.3, [-9], [9]))
    top = path('M-330,-228 C-240,-250 -180,-300 -146,-364 L146,-364 C180,-300 240,-250 330,-228 C230,-212 -230,-212 -330,-228 Z', tile)
    top += path('M30,-364 L146,-364 C180,-300 240,-250 330,-228 C260,-215 160,-212 84,-212 C96,-270 70,-330 30,-364 Z', tile_shade)
    top += line('M-290,-234 C-220,-256 -168,-300 -136,-352 M-190,-224 C-150,-262 -120,-308 -100,-356 M-84,-218 C-66,-262 -54,-310 -50,-358', '#83A4BA', 5)
    top += path('M-170,-378 C-80,-366 80,-366 170,-378 L154,-348 C80,-342 -80,-342 -154,-348 Z', '#6D8CA5') + circle(0, -380, 16, '#E6BE74')
    page.add('roof', place(545, 742, 0.92, top))
    ring = '<ellipse cx="0" cy="0" rx="330" ry="205" fill="none" stroke="#FFE3A0" stroke-width="9"/>\n'
    for k in range(3):
        page.add(f'song_{k}', ring, 545, 640, same='song_0', scale=again(0.2 + k*1.3, 3.9, [[0, 0.3, 0.3, 'out'], [3.7, 1.7, 1.7, 'hold']]),
            alpha=[[0, 0, 'hold'], *again(0.2 + k*1.3, 3.9, [[0, 0, 'out'], [0.4, 0.75, 'linear'], [3.7, 0, 'hold']])])

    def dream(name, x, y, size, start):
        bubble = circle(0, 0, 26, '#E6F2FF', 0.55) + circle(-8, -8, 8, '#FFFFFF', 0.9)
        page.add(name, bubble, x, y, same='dream_a', alpha=[[0, 0, 'hold'], *again(start, 3.2, [[0, 0.9, 'hold'], [2.5, 0.9, 'out'], [2.62, 0, 'hold']])],
            move=again(start, 3.2, [[0, -14, 34, 'out'], [2.5, 8, -30, 'hold']]), scale=again(start, 3.2, [[0, 0, 0, 'out'], [2.4, size, size, 'in'], [2.6, size*1.5, size*1.5, 'hold']]))
    asleep = {'face': 'face_blink'}
    page.cast('enemies/snow_wolf', 'wolf', 190, 1180, 1.0, clip='death_01', time=0.9, light=night, moves=breath(0, 3.2, 0.05))
    page.cast('enemies/bamboo_monkey', 'monkey', 930, 1168, 1.1, clip='death_01', time=0.5, flip=True, light=night, moves=breath(0.7, 2.8))
    page.cast('enemies/lantern_spirit', 'lantern', 700, 1230, 1.0, clip='death_01', time=0.6, light=night, swap={'head': 'head_dark'}, without=('glow',), moves={'move': turns(0, 1.7, [0, 4], [0, -7])})
    dream('dream_a', 352, 1118, 0.65, 0.4), dream('dream_b', 822, 1062, 0.55, 1.5)
    page.add('hill', bed(560, 1300, 420, '#416484', '#7FA8BC'))
    page.cast('enemies/jar_brute', 'jar', 470, 1400, 1.15, pose={'hips': [0, 40, 0], 'head': 14, 'hand': [60, -40, 60], 'hand_far': [70, -60], 'foot_near': [40, 0, -10], 'foot_far': [60, 0, -10]}, light=night, swap=asleep, moves=breath(0.4, 3.6, 0.04))
    dream('dream_c', 606, 1150, 0.75, 2.2)
    page.add('meadow', path('M0,1420 C160,1350 330,1390 520,1400 C740,1412 900,1350 1080,1396 L1080,1620 L0,1620 Z', '#35557A') + line('M30,1412 C160,1356 330,1392 520,1402 C740,1414 900,1354 1060,1390', '#6E97B4', 5))
    page.cast('enemies/fox_blade', 'fox', 180, 1530, 1.45, pose={'hips': [0, 58, -6], 'chest': 26, 'head': 26, 'hand': [34, -30, 10], 'hand_far': [40, -40], 'foot_near': [40, 0, 0], 'foot_far': [52, 0, 0]}, wind=0, light=night, swap=asleep, moves=breath(0.2, 2.6, 0.04))
    page.cast('enemies/mud_toad', 'toad', 840, 1550, 1.25, light=night, swap=asleep, flip=True, moves=breath(0, 3, 0.06))
    dream('dream_d', 318, 1372, 0.65, 0.9), dream('dream_e', 690, 1400, 0.85, 0.1)
    page.add('grass', ''.join(tuft(x, y, s, '#2A4768', '#5F8AA6') for x, y, s in [(80, 1560, 1.5), (360, 1570, 1.7), (560, 1560, 1.4), (660, 1580, 1.8), (1000, 1566, 1.6)]))
    page.events = [[0.25, 'sound', 'Sfx_Comic_Song'], [5.4, 'sound', 'Sfx_Comic_Song']]
    page.finish()

def star(inner, outer, points, fill, seed):
    """Where something hits."""
    r = random.Random(seed)
    spike = [(d*math.cos(a), d*math.sin(a)) for i in range(points) for a, d in
             ((2*math.pi*i/points, outer*r.uniform(0.75, 1.15)), (2*math.pi*(i+0.5)/points, inner))]
    return path(polygon(spike), fill, stroke=INK, width=7)

def burst(x, y, inner, outer, count, fill, opacity, seed):
    """Rays that fly away from a point."""
    r = random.Random(seed); out = ''
    for i in range(count):
        a = 2*math.pi*(i + r.uniform(-0.2, 0.2))/count; wide = r.uniform(0.25, 0.5)*math.pi/count; start = inner*r.uniform(0.9, 1.25)
        out += polygon([(x + start*math.cos(a), y + start*math.sin(a)), (x + outer*math.cos(a-wide), y + outer*math.sin(a-wide)), (x + outer*math.cos(a+wide), y + outer*math.sin(a+wide))]) + ' '
    return path(out, fill, opacity)

def second():
    """Last night it rang at the wrong hour, and they all woke up."""
    hit, wake = 0.62, 1.35
    page = Page(2, linear('alarm', (0, '#8E2F38'), (0.6, '#D8603E'), (1, '#F2A052')), linear('storm', (0, '#4A2A52'), (0.55, '#A8504E'), (1, '#E08850')))
    shake = [*turned, [hit, 0, 0, 'linear']] + [[round(hit + 0.04*(i+1), 2), round(34*(-0.82)**i), round(20*(0.82**i)*(-1)**(i//2)), 'linear'] for i in range(14)] + [[hit + 0.62, 0, 0]]
    page.move('page', move=shake)

    out = rect(0, 0, 1080, 1620, 'url(#alarm)') + burst(540, 330, 270, 1500, 26, '#FFC46A', 0.55, 1)
    page.panel('alarm', TOP, FOOT, out)
    page.add('rays', burst(0, 0, 330, 900, 18, '#FFF0BE', 0.5, 2), 540, 330, alpha=[[0, 0, 'hold'], [hit, 1]], scale=[[hit, 0.7, 0.7, 'out'], [hit + 0.3, 1.3, 1.3]], angle=[[hit, -12, 'out'], [LENGTH, 14]])
    ring = '<ellipse cx="0" cy="0" rx="330" ry="270" fill="none" stroke="#FFF3C8" stroke-width="10"/>\n'
    for k in range(2):
        page.add(f'ring_{k}', ring, 540, 330, same='ring_0', alpha=[[0, 0, 'hold'], *again(hit + k*0.3, 0.6, [[0, 0.9, 'linear'], [0.55, 0, 'hold']])], scale=again(hit + k*0.3, 0.6, [[0, 0.6, 0.6, 'out'], [0.55, 1.7, 1.7, 'hold']]))
    swing = [[0, 0, 'hold'], [hit, 0, 'out'], [hit + 0.1, -26, 'both']] + [[round(hit + 0.1 + 0.32*(i+1), 2), round(-17 + 15*(-0.9)**(i+1), 1), 'both'] for i in range(16)] + [[hit + 5.6, -17]]
    page.add('bell', bell(0, 0, 2.05, 0, INK), 500, 140, angle=swing)
    page.add('beam_wood', path('M36,20 L1044,20 L1044,92 L36,92 Z', '#5A2430') + path('M36,74 L1044,74 L1044,92 L36,92 Z', '#3E1824') + line('M520,92 L494,150 M560,92 L512,146', INK, 16) + line('M520,92 L494,150 M560,92 L512,146', '#D8A550', 8))
    beam = path('M-420,-34 L40,-34 C54,-34 54,34 40,34 L-420,34 Z', '#8A5A3C', stroke=INK, width=7) + path('M-420,6 L46,6 C46,24 44,34 40,34 L-420,34 Z', '#64402E') + path('M8,-35 L42,-35 C54,-30 54,30 42,35 L8,35 Z', '#56657A', stroke=INK, width=7) + line('M-220,-34 L-250,-350 M-100,-34 L-64,-360', INK, 9)
    page.add('ram', beam, 318, 480, angle=[[0, -10]], move=[[0, -120, 14, 'out'], [0.34, -230, 34, 'in'], [hit, 0, 0, 'out'], [hit + 0.5, -80, 10, 'both'], [hit + 1.1, -40, 4]])
    blink = lambda size: dict(scale=[[hit, 0.2, 0.2, 'out'], [hit + 0.08, size*1.3, size*1.3, 'in'], [hit + 0.2, size, size, 'both'], [hit + 0.7, size*0.94, size*0.94]], angle=[[hit, -30, 'out'], [hit + 0.2, 0]])
    page.add('star', star(62, 150, 11, '#FFFDF0', 3) + star(30, 74, 11, '#FFD257', 5), 396, 466, alpha=[[0, 0, 'hold'], [hit, 1]], **blink(1))
    page.add('quake', line('M820,190 L868,160 M850,270 L912,262 M846,352 L904,374 M300,140 L256,104 M250,220 L190,200', INK, 12), alpha=[[0, 0, 'hold'], *again(hit, 0.24, [[0, 1, 'hold'], [0.14, 0.25, 'hold']])[:24], [hit + 3.2, 1]])

    # The lower half of the page comes up with all whom it has woken.
    left, right = 800, 690
    page.bone('street', on='page', move=[[0, 0, 1000, 'hold'], [wake, 0, 1000, 'out'], [wake + 0.22, 0, -18, 'both'], [wake + 0.32, 0, 0]])
    ground = burst(540, 1180, 300, 1300, 30, '#FFB25E', 0.28, 4) + below([(x, 1330 + 16*math.sin(x/90)) for x in range(0, 1081, 90)], 1660, '#5E3446') + below([(x, 1440 + 12*math.sin(x/70)) for x in range(0, 1081, 90)], 1660, '#4A2A3C')
    page.panel('storm', right - 20, 1640, path(f'M0,{left} L1080,{right} L1080,1660 L0,1660 Z', 'url(#storm)') + ground + gutter(left, right), 'street')
    # They come towards us, the small ones in front; the largest reaches over the edge.
    crowd = [('lantern_spirit', 420, 1130, 1.6, 'attack_01', 0.4, 0), ('moon_moth', 880, 1110, 1.6, 'attack_01', 0.3, 1), ('temple_lion', 210, 1330, 1.65, 'attack_01', 0.5, 0),
             ('jar_brute', 730, 1420, 2.05, 'attack_01', 0.32, 1), ('torch_juggler', 950, 1500, 1.7, 'run', 0.2, 1), ('snow_wolf', 190, 1560, 1.6, 'run', 0.1, 0),
             ('fox_blade', 500, 1640, 2.3, 'attack_01', 0.16, 0), ('mud_toad', 840, 1650, 1.6, 'attack_01', 0.36, 1), ('bamboo_monkey', 90, 1680, 1.8, 'attack_01', 0.2, 0)]
    for i, (name, x, y, size, clip, time, flip) in enumerate(crowd):
        start, beat = wake + 0.2 + 0.11*i, 0.34 + 0.05*((i*5) % 4)
        hop = turns(round(start + 0.5, 2), beat, [0, 0], [0, -10 - 5*(i % 3)])
        page.cast('enemies/' + name, name, x, y, size, 'street', clip=clip, time=time, flip=flip, light='#FFDCC8',
            moves=dict(move=[[0, 0, 900, 'hold'], [start, 0, 900, 'out'], [round(start + 0.2, 2), 0, -34, 'both'], [round(start + 0.34, 2), 0, 0], *hop]))
    page.events = [[0, 'sound', 'Sfx_Comic_Page'], [0.3, 'sound', 'Sfx_Player_Dash'], [hit, 'sound', 'Sfx_Comic_Alarm'], [wake, 'sound', 'Sfx_Battle_HitHeavy'], *[[round(wake + 0.25 + 0.22*i, 2), 'sound', 'Sfx_Comic_Hop'] for i in range(4)]]
    page.finish()

def third():
    """Somebody has to put them back to bed. The hero happens to be passing."""
    page = Page(3, linear('dawn', (0, '#8A5A6E'), (0.6, '#F0A878'), (1, '#F6CF98')), radial('sun', (0, '#FFF3D0'), (0.4, '#FFE7B0', 0.9), (0.46, '#FFD79A', 0.4), (1, '#FFD79A', 0)),
        linear('far', (0, '#A56E74'), (1, '#E2A888')), linear('far_shade', (0, '#96626C'), (1, '#D89E84')), linear('morning', (0, '#9CC4C6'), (0.4, '#CFE0D2'), (0.75, '#F3E9D2')),
        linear('karst', (0, '#93B5B4'), (1, '#DCE3D0')), linear('karst_shade', (0, '#7FA3A6'), (1, '#D6DECB')), linear('haze', (0, '#F3E9D2', 0), (1, '#F3E9D2', 0.9)))
    out = rect(0, 0, 1080, 640, 'url(#dawn)') + circle(300, 330, 240, 'url(#sun)')
    for i, (x, w, h) in enumerate([(120, 330, 250), (880, 420, 330), (620, 300, 180)]): out += peak(x, w, h, 500, 'url(#far)', 'url(#far_shade)', 180+i)
    roof = 'M-128,-58 C-96,-68 -74,-86 -60,-116 L60,-116 C74,-86 96,-68 128,-58 C90,-52 -90,-52 -128,-58 Z M-84,0 L-84,-60 L84,-60 L84,0 Z'
    out += below([(x, 470 + 8*math.sin(x/60)) for x in range(0, 1081, 60)], 660, '#7D6A72')
    for x, y, s in [(170, 480, 1.0), (430, 476, 0.8), (660, 480, 1.1), (930, 478, 0.9)]: out += place(x, y, s, path(roof, '#5E4A5C') + path('M-50,-10 L-50,-40 L-26,-40 L-26,-10 Z M20,-10 L20,-40 L46,-40 L46,-10 Z', '#FFCF82'))
    page.panel('village', TOP, 660, out)
    # Far away they turn the village upside down.
    for i, (name, x, y, size, clip, time, flip) in enumerate([('jar_brute', 300, 520, 0.85, 'attack_01', 0.3, 0), ('fox_blade', 170, 360, 0.62, 'run', 0.1, 1), ('lantern_spirit', 545, 360, 0.7, 'attack_01', 0.4, 1),
            ('temple_lion', 800, 530, 0.8, 'run', 0.2, 1), ('bamboo_monkey', 660, 352, 0.62, 'attack_01', 0.2, 1), ('moon_moth', 950, 330, 0.6, 'idle_01', 0.3, 1), ('mud_toad', 500, 540, 0.6, 'run', 0.3, 0)]):
        page.cast('enemies/' + name, name + '_far', x, y, size, clip=clip, time=time, flip=flip, flat='#3B2E44',
            moves=dict(move=turns(0.05*i, 0.2 + 0.04*(i*3 % 4), [-12, 0], [0, -26 - 9*(i % 3)], [12, 0], [2, -34])))

    left, right, start = 560, 640, 0.7 # seconds until he comes
    out = path(f'M0,{left} L1080,{right} L1080,1620 L0,1620 Z', 'url(#morning)')
    for i, (x, w, h) in enumerate([(160, 420, 330), (930, 460, 400), (560, 360, 220)]): out += peak(x, w, h, 1330, 'url(#karst)', 'url(#karst_shade)', 190+i)
    out += rect(0, 1120, 1080, 200, 'url(#haze)')
    out += below([(x, 1280 + 12*math.sin(x/80)) for x in range(0, 1081, 90)], 1620, '#8FA676')
    out += path('M-20,1640 C120,1470 380,1400 560,1360 C700,1330 800,1310 860,1290 L930,1292 C880,1330 840,1360 820,1400 C800,1450 900,1540 980,1640 Z', '#DCC79C') + path('M820,1400 C800,1450 900,1540 980,1640 L860,1640 C800,1540 760,1460 820,1400 Z', '#C4AA80', 0.7)
    out += gutter(left, right)
    out += pine(985, 1300, 1.6, '#5B8069', '#456555', '#8FB08C', '#6B5545', True) + pine(90, 1310, 0.9, '#6F9483', '#587C70', '#9DBDA5', '#7A6A58')
    page.panel('morning', left - 20, FOOT, out)
    for name, x, y, size, way in [('cloud_a', 240, 760, 1.5, 70), ('cloud_b', 860, 830, 1.1, 50)]:
        page.add(name, cloud(0, 0, size, '#FBF5E6', 0.75), x, y, move=[[0, -way/2, 0, 'linear'], [LENGTH, way, 0]])
    for i, (name, x, size) in enumerate([('lantern_spirit', 770, 0.5), ('jar_brute', 708, 0.55), ('fox_blade', 650, 0.55)]): # they come along the same road
        page.cast('enemies/' + name, name, x, 1366, size, clip='run', time=0.12, flip=True, moves=dict(move=turns(0.07*i, 0.16, [0, 0], [0, -9])))
    # The signpost knows an inn: an arrow and a steaming bowl.
    sign = (path('M-9,0 L-7,-210 L7,-210 L9,0 Z', '#8A6848', stroke=INK, width=5) + path('M-86,-190 L70,-196 L104,-160 L72,-122 L-84,-120 Z', '#C79C66', stroke=INK, width=5) + path('M-82,-134 L76,-136 L72,-124 L-82,-122 Z', '#A07A4C') +
        path('M-50,-158 L18,-158 C16,-138 4,-132 -16,-132 C-36,-132 -48,-138 -50,-158 Z', '#F6EEDC', stroke=INK, width=4) + line('M-32,-166 C-38,-174 -26,-178 -32,-186 M-14,-166 C-20,-174 -8,-178 -14,-186 M4,-166 C-2,-174 10,-178 4,-186', INK, 4) + line('M40,-174 L66,-160 L42,-146', INK, 6))
    page.add('sign', place(0, 0, 1.15, sign), 912, 1520, angle=[[0.24, 0, 'out'], [0.3, 16, 'both'], [0.5, -9, 'both'], [0.72, 4, 'both'], [0.9, 0]])
    # He walks into the picture and stops.
    steps = 6; walk = 0.2; there = start + steps*walk
    hero = [[0, -900, 0, 'hold'], [start, -900, 0, 'linear']]
    for i in range(steps): hero += [[round(start + walk*(i + 0.5), 2), round(-900 + 900*(i + 0.5)/steps), -22, 'linear'], [round(start + walk*(i + 1), 2), round(-900 + 900*(i + 1)/steps), 0, 'linear']]
    page.bone('hero', 390, 1548, move=hero)
    page.add('shadow', path('M-210,-2 C-130,-24 130,-24 210,-2 C130,20 -130,20 -210,-2 Z', '#4A3A22', 0.28), on='hero')
    pose = {'hips': [0, 3, 0], 'chest': 3, 'head': -8, 'hand': [-36, -76, 150], 'hand_far': [44, -150], 'foot_near': [-26, 0, 0], 'foot_far': [24, 0, 0]}
    strides = [('ren_near3', {'hips': [0, 5, 0], 'chest': 6, 'foot_near': [40, 0, -14], 'foot_far': [-38, -6, 38]}), ('ren_far3', {'hips': [0, 5, 0], 'chest': 6, 'foot_near': [-38, -6, 38], 'foot_far': [40, 0, -14]})]
    for name, stride in strides: page.parts[name] = fighter('hero', 0, 0, 3.35, pose={**pose, **stride}, wind=-700, gradients=page.needed)
    page.cast('hero', 'ren', 0, 0, 3.35, 'hero', pose=pose, wind=-700,
        moves=dict(angle=[[start, 5, 'hold'], [there, 5, 'out'], [there + 0.12, -3, 'both'], [there + 0.3, 0]], **breath(round(there + 0.4, 2), 2.6, 0.012)))
    page.slots['ren3']['part'] = [[0, 'ren_near3'], *[[round(start + walk*(i + 0.5), 2), strides[(i+1) % 2][0]] for i in range(steps)], [round(there, 2), 'ren3']]
    page.add('grass', ''.join(tuft(x, y, s, '#58764A', '#94AC74') for x, y, s in [(60, 1500, 2.0), (690, 1560, 1.8), (1000, 1560, 2.4), (140, 1590, 2.6), (930, 1600, 2.2)]))
    page.move('page', move=turned)
    page.events = [[0, 'sound', 'Sfx_Comic_Page'], *[[round(start + walk*(i + 1), 2), 'sound', 'Sfx_Comic_Step'] for i in range(steps)]]
    page.finish()

def draw():
    for draw_page in first, second, third: draw_page()
    figure = Page.figure
    rows = lambda things: ',\n    '.join(json.dumps(thing) for thing in things)
    clips = ',\n    '.join(f'"{name}": {json.dumps(clip)}' for name, clip in figure['clips'].items())
    with open(f'{CONTENT}{FOLDER}figure.json', 'w') as file:
        file.write(f'{{\n  "sheets": {json.dumps(figure["sheets"])},\n  "bones": [\n    {rows(figure["bones"])}\n  ],\n  "order": [\n    {rows(figure["order"])}\n  ],\n  "clips": {{\n    {clips}\n  }}\n}}\n')
    print(len(figure['bones']), 'bones,', len(figure['order']), 'slots')
