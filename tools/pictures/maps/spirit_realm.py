"""Spirit realm: roofed gates, pale trees, floating islands under a large moon; petals, light over the lotus."""
import random
from shapes import *

def island(x, y, s):
    return place(x, y, s,
        path('M-130,0 C-120,34 -84,40 -70,78 C-56,100 -44,92 -34,128 C-22,170 -8,176 4,206 C14,166 28,160 38,124 C50,90 66,98 80,64 C96,40 122,30 132,0 Z', 'url(#rock)') +
        path('M20,4 C24,50 6,90 14,120 C18,150 4,170 4,206 C14,166 28,160 38,124 C50,90 66,98 80,64 C96,40 122,30 132,0 Z', '#4A4B82') +
        path('M-136,2 C-130,-16 -80,-22 -30,-20 C40,-26 120,-18 137,2 C110,16 70,8 40,16 C10,8 -20,18 -50,12 C-80,18 -116,14 -136,2 Z', '#6FA7A4') +
        path('M-136,2 C-90,6 -40,2 10,6 C60,0 110,6 137,2 C110,16 70,8 40,16 C10,8 -20,18 -50,12 C-80,18 -116,14 -136,2 Z', '#4F8189') +
        line('M-100,-13 C-70,-18 -40,-18 -14,-17', '#B8EBDD', 4))

def pale_tree(x, y, s, flip):
    return place(x, y, s,
        path('M-14,4 C-6,-40 -20,-90 -4,-140 C-20,-160 -50,-170 -74,-196 C-46,-186 -20,-178 0,-166 C2,-200 -6,-226 4,-262 C12,-230 12,-200 14,-172 '
             'C32,-184 52,-206 62,-230 C62,-200 40,-168 18,-150 C8,-100 18,-40 20,4 Z', '#E3EAF2') +
        path('M4,4 C6,-40 0,-90 8,-140 C20,-160 40,-180 62,-226 C62,-200 40,-168 18,-150 C8,-100 18,-40 20,4 Z', '#A9B7D2') +
        path('M-110,-196 C-112,-220 -78,-232 -62,-216 C-44,-230 -22,-212 -32,-196 C-50,-184 -96,-182 -110,-196 Z M-34,-268 C-36,-296 0,-304 14,-290 '
             'C36,-298 52,-276 38,-262 C18,-250 -22,-252 -34,-268 Z M34,-232 C34,-256 66,-262 78,-246 C98,-246 104,-226 88,-218 C70,-210 42,-216 34,-232 Z', '#E79AB0') +
        path('M-110,-196 C-90,-196 -56,-200 -30,-202 C-34,-190 -50,-186 -70,-185 C-90,-185 -104,-188 -110,-196 Z M-34,-268 C-10,-266 20,-270 42,-272 '
             'C42,-262 20,-252 0,-253 C-18,-254 -30,-260 -34,-268 Z M34,-232 C56,-228 80,-232 98,-232 C92,-218 70,-212 54,-216 C42,-220 36,-224 34,-232 Z', '#B96A92'), flip)

def slab(x, y, w, h, fill, edge, seed):
    """A flat stone of the floor, no two alike."""
    r = random.Random(seed); k = lambda v: v * (1 + r.uniform(-0.12, 0.12))
    d = smooth([(x-w/2, y), (x-k(w*0.36), y-k(h*0.42)), (x-k(w*0.05), y-h/2), (x+k(w*0.34), y-k(h*0.42)), (x+w/2, y),
                (x+k(w*0.33), y+k(h*0.42)), (x, y+h/2), (x-k(w*0.36), y+k(h*0.4)), (x-w/2, y)]) + ' Z'
    return f'<path transform="translate(0 {n(h*0.10)})" d="{d}" fill="{edge}"/>\n' + path(d, fill)

def lotus(x, y, s):
    return place(x, y, s, circle(0, -14, 76, 'url(#lamp)') +
        path('M-66,8 C-40,-4 40,-4 66,8 C40,22 -40,22 -66,8 Z', '#3F7C86') +
        path('M0,8 C-30,10 -50,-4 -54,-20 C-36,-20 -24,-14 -16,-6 C-24,-22 -22,-38 -14,-48 C-8,-42 -4,-36 0,-28 C4,-36 8,-42 14,-48 '
             'C22,-38 24,-22 16,-6 C24,-14 36,-20 54,-20 C50,-4 30,10 0,8 Z', '#F3B3C4') +
        path('M0,8 C-14,0 -16,-18 0,-34 C16,-18 14,0 0,8 Z', '#FFE9EC'))

def lotus_bud(x, y, s, flip):
    return place(x, y, s,
        path('M10,0 C6,-40 22,-70 34,-92 L38,-90 C28,-68 16,-40 18,0 Z', '#2C5F74') +
        path('M36,-88 C18,-92 18,-112 36,-128 C54,-112 54,-92 36,-88 Z', '#E58CAA') + path('M36,-88 C30,-98 30,-114 36,-128 C54,-112 54,-92 36,-88 Z', '#F8C4D2') +
        path('M-96,0 C-70,-22 54,-22 84,-2 C60,18 -64,20 -96,0 Z', '#2F6A78') + path('M-88,-4 C-60,-18 50,-18 76,-4 C50,6 -56,6 -88,-4 Z', '#4C929A') +
        line('M-6,-4 L-60,-9 M-6,-4 L44,-10 M-6,-4 L20,3 M-6,-4 L-40,3', '#86C9C4', 2.5), flip)

def draw():
    r = random.Random(3)
    stars = ''.join(circle(r.uniform(0, 1080), r.uniform(0, 640), r.uniform(1.2, 3.6), '#DDE6FF', round(r.uniform(0.35, 0.9), 2)) for i in range(70))
    picture('maps/spirit_realm/sky', 1080, 960,
        [linear('sky', (0, '#232A55'), (0.45, '#3C4A80'), (0.8, '#6C7FAE'), (1, '#93A6C4')),
         radial('halo', (0, '#DFF6F0', 0.9), (0.45, '#BFEDE6', 0.55), (0.5, '#9FDCDC', 0.3), (1, '#7FC6D8', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + stars + circle(330, 360, 330, 'url(#halo)') + circle(330, 360, 150, '#EAF8F0') +
        path('M330,210 C420,212 480,280 480,360 C480,446 412,510 330,510 C392,480 426,424 424,360 C422,296 390,240 330,210 Z', '#C3E2E2') +
        path('M238,330 C250,312 284,312 292,330 C284,348 250,348 238,330 Z M300,420 C308,408 334,408 342,420 C334,434 308,434 300,420 Z '
             'M268,266 C274,258 292,258 298,266 C292,276 274,276 268,266 Z', '#CFE8E4') +
        cloud(760, 250, 1.6, '#7A8CC0', 0.5) + cloud(180, 600, 1.4, '#A7B6DA', 0.45) + cloud(820, 560, 1.3, '#A7B6DA', 0.4))

    width = 1620
    islands = ''.join(wrapped(width, x, 140*s, lambda at: island(at, y, s)) for x, y, s in [(210, 150, 1.0), (760, 70, 0.62), (1240, 190, 1.25), (1530, 60, 0.45)])
    islands += gate(1240, 172, 0.6, '#B2566A', '#7C3A5C', '#F0B8B0')
    islands += pine(160, 136, 0.42, '#5F9C9C', '#467A88', '#A8E2D6', '#4B4574') + pine(1110, 172, 0.4, '#5F9C9C', '#467A88', '#A8E2D6', '#4B4574', True)
    picture('maps/spirit_realm/islands', width, 470, [linear('rock', (0, '#7577B0'), (1, '#54568E'))], islands)

    width = 2160
    hills = ''
    for i, (x, w, h) in enumerate([(150,420,250), (470,300,170), (830,460,300), (1230,360,200), (1580,440,270), (1930,340,190)]):
        hills += wrapped(width, x, w/2, lambda at: peak(at, w, h, 380, 'url(#hill)', 'url(#hill_shade)', 40+i))
    picture('maps/spirit_realm/hills', width, 380,
        [linear('hill', (0, '#5F72A6'), (1, '#93A9C6')), linear('hill_shade', (0, '#4F5F94'), (1, '#8CA2C2')),
         linear('mist', (0, '#A9BDD2', 0), (0.8, '#A9BDD2', 0.9), (1, '#A9BDD2'))],
        hills + rect(0, 170, width, 210, 'url(#mist)'))

    gates = below(rolling(width, 326, (12, 3), (8, 6, 1)), 420, '#6F86A8')
    gates += gate(520, 346, 1.25, '#A84E64', '#70365A', '#F3B9B4') + gate(1640, 346, 1.0, '#A84E64', '#70365A', '#F3B9B4')
    for x, s, flip in [(160, 1.0, 0), (900, 0.85, 1), (1230, 1.1, 0), (1960, 0.9, 1)]:
        gates += wrapped(width, x, 120*s, lambda at: pale_tree(at, 350, s, flip))
    for x, s in [(340, 1.0), (1060, 1.0), (1420, 0.9), (1800, 1.0)]:
        gates += stone_lamp(x, 356, s, '#8C9BBC', '#66759C', '#5E6E98', '#4D5C86', '#CFFFF0', 'url(#lamp)')
    picture('maps/spirit_realm/gates', width, 420, [radial('lamp', (0, '#BFFFEA', 0.75), (1, '#7FE8D0', 0))], gates)

    width = 1440
    ground = rect(0, 0, width, 1120, 'url(#ground)')
    ground += below(rolling(width, 52, (6, 4)), 700, 'url(#floor)')
    for i in range(34): ground += streak(r.uniform(180, width-180), r.uniform(90, 560), r.uniform(80, 180), r.choice(['#9DAECA', '#8A9BBA']), 0.5, 0.04)
    ground += below(rolling(width, 644, (8, 4), step=120), 1120, 'url(#water)')
    for i in range(26): ground += streak(r.uniform(130, width-130), r.uniform(690, 1090), r.uniform(50, 130), '#9FC7DC', 0.4, 0.05)
    for x, y, s in [(180, 760, 1.1), (620, 840, 1.3), (1040, 750, 1.0), (1320, 880, 1.4), (380, 960, 1.5), (860, 1010, 1.6)]: ground += lotus(x, y, s)
    picture('maps/spirit_realm/ground', width, 1120,
        [linear('floor', (0, '#94A6C4'), (1, '#94A6C4')), linear('ground', (0, '#7389AC'), (1, '#5D7098')),
         linear('water', (0, '#4C6696'), (0.4, '#38507F'), (1, '#2A3A68')), radial('lamp', (0, '#FFD9E6', 0.55), (1, '#F3A0C0', 0))], ground)
    width = 2160

    def slabs(seed):
        """Flat stones, close together."""
        q = random.Random(seed)
        return ''.join(slab(x + q.uniform(-14, 14), y, q.uniform(150, 210), 62, q.choice(['#A7B8D0', '#A0B2CC', '#AEBED4']), '#7385AB', q.randint(0, 999)) for y, row in ((-84, (-110, 100)), (-10, (-200, 10, 216)), (66, (-96, 120))) for x in row if q.random() < 0.9)
    pool = patch(600, 200, 5, '#5F7CAE', '#7896C4', '#B9C8DE', -7) + lotus(-100, 6, 0.8) + lotus(90, 34, 0.6)
    strip('maps/spirit_realm/patches', 700, 300, [slabs(1), slabs(2), slabs(5), pool, patch(640, 220, 9, '#A0B1CC', '#AABAD2')], radial('lamp', (0, '#FFD9E6', 0.55), (1, '#F3A0C0', 0)))
    petals = lambda seed: ''.join(f'<path transform="translate({n(q.uniform(-56, 56))} {n(q.uniform(-34, 34))}) rotate({n(q.uniform(-40, 40))}) scale({q.uniform(0.9, 1.5):.2f})" d="M-7,0 C-4,-5 4,-5 8,0 C4,3 -4,3 -7,0 Z" fill="#F0A8C0"/>\n' for q in [random.Random(seed)] for i in range(8))
    rock, blade = ('#A3B2CC', '#74849F', '#DCE6F4'), ('#5F86A0', '#A0D2D4')
    crystal = circle(0, 0, 54, 'url(#shine)') + ''.join(place(x, 28, k, path('M-12,0 L-15,-30 L0,-56 L15,-30 L12,0 Z', '#8FE4DC') + path('M2,0 L0,-56 L15,-30 L12,0 Z', '#5FB8C4') + line('M-8,-6 L-10,-28', '#E4FFFA', 3)) for x, k in ((-20, 0.7), (20, 0.55), (0, 1.0)))
    bloom = circle(0, -6, 46, 'url(#shine)') + tuft(0, 30, 0.9, *blade) + ''.join(place(x, y, 1, path('M0,8 C-12,6 -14,-6 -8,-12 C-4,-8 -2,-4 0,-2 C2,-4 4,-8 8,-12 C14,-6 12,6 0,8 Z', '#D9FFF6')) for x, y in ((-18, -8), (4, -18), (22, -4)))
    strip('maps/spirit_realm/props', 150, 120, [petals(1), petals(2), petals(3), tuft(0, 26, 1.0, *blade), tuft(-20, 24, 0.8, *blade) + tuft(24, 30, 0.65, *blade), pebbles(1, *rock), pebbles(3, *rock), stone(0, 18, 1.4, *rock), bloom, crystal], radial('shine', (0, '#BFFFEA', 0.55), (1, '#7FE8D0', 0)))

    picture('maps/spirit_realm/front', width, 240, [], ''.join(lotus_bud(160 + i*305 + r.uniform(-50, 50), 226, r.uniform(1.0, 1.5), r.random() < 0.5) for i in range(7)))
    picture('maps/spirit_realm/petal', 20, 14, [], path('M1,8 C5,0 14,0 19,6 C14,13 6,14 1,8 Z', '#F3B3C8') + path('M1,8 C7,6 13,6 19,6 C14,13 6,14 1,8 Z', '#D98BAA'))
    picture('maps/spirit_realm/light', 48, 48, [radial('light', (0, '#F2FFFA'), (0.25, '#A8F5DC', 0.7), (1, '#6FE0C8', 0))], circle(24, 24, 24, 'url(#light)'))

    write_map('spirit_realm', '#E6E9FF', '#1E2450', [
        dict(picture='sky', y=0, speed=0),
        dict(picture='islands', y=330, speed=0.06, sway=8),
        dict(picture='hills', y=500, speed=0.2),
        dict(picture='gates', y=476, speed=0.55),
        dict(picture='light', speed=0.55, count=9, band=[430, 880], size=[0.4, 1.0], move=[0, -14], waver=[26, 6], blink=5, blend='add'),
        dict(picture='ground', y=830, speed=1),
        dict(picture='patches', pieces=5, cell=[700, 360], share=0.85, size=[0.8, 1.1]),
        dict(picture='props', pieces=10, cell=[240, 200], share=0.5, size=[0.7, 1]),
        dict(picture='petal', speed=1, count=22, band=[250, 1380], size=[0.7, 1.5], move=[-44, 46], waver=[40, 3.7], spin=6, flutter=2.3),
        dict(picture='front', y=1400, speed=1.2, front=True),
        dict(picture='light', speed=1.2, front=True, count=8, band=[1350, 1800], size=[0.5, 1.2], move=[0, -22], waver=[24, 5], blink=4, blend='add')])
