"""Bamboo grove: stems in three depths, slanting sunbeams, falling leaves."""
import random
from shapes import *

def leaves(x, y, s, fill, light, flip=False, turn=0):
    """A twig with hanging leaves."""
    blade = 'M0,0 C14,6 30,30 30,62 C14,48 0,26 0,0 Z'
    out = line('M-70,-22 C-40,-16 -10,-8 30,6', fill, 4)
    for lx, ly, angle, k, colour in [(-62,-20,38,0.9,fill), (-40,-16,14,1.15,light), (-20,-11,-8,1.25,fill), (0,-4,-26,1.2,fill), (16,2,-48,1.1,light), (28,6,-78,1.0,fill)]:
        out += f'<path transform="translate({lx} {ly}) rotate({angle}) scale({k})" d="{blade}" fill="{colour}"/>\n'
    return place(x, y, s, out, flip, turn)

def stem(x, top, foot, w, fill, shade, light, joint, r, lean=0):
    """A bamboo stem in one colour with its shaded side, and a ring at each joint."""
    at = lambda y: x + lean * (foot - y) / (foot - top)
    out = path(f'M{n(at(top)-w*0.42)},{top} L{n(at(top)+w*0.42)},{top} L{n(x+w/2)},{foot} L{n(x-w/2)},{foot} Z', fill)
    out += path(f'M{n(at(top)+w*0.12)},{top} L{n(at(top)+w*0.42)},{top} L{n(x+w/2)},{foot} L{n(x+w*0.14)},{foot} Z', shade)
    rings, y = '', foot - r.uniform(0.3, 1) * joint
    while y > top:
        rings += f'M{n(at(y)-w*0.54)},{n(y)} L{n(at(y)+w*0.54)},{n(y)} '
        y -= joint * r.uniform(0.85, 1.15)
    out += line(rings, shade, max(2, round(w*0.14))) + line(rings.replace('L', 'L'), light, max(1, round(w*0.05)))
    return out + line(f'M{n(at(top)-w*0.24)},{top} L{n(x-w*0.28)},{foot}', light, max(1, round(w*0.07)), 0.7)

def grove(r, width, foot, spots, w, joint, fill, shade, light, leaf, leaf_light, size):
    """Stems at the spots, each with a few twigs, under a roof of leaves."""
    out = ''
    for x in spots:
        thick, lean, start = w * r.uniform(0.8, 1.15), r.uniform(-0.05, 0.05) * foot, r.randint(0, 999)
        out += wrapped(width, x, 160*size + abs(lean), lambda at: stem(at, 0, foot, thick, fill, shade, light, joint, random.Random(start), lean))
        for k in range(r.choice([1, 2, 2])):
            y, flip, s = r.uniform(0.12, 0.62) * foot, r.random() < 0.5, size * r.uniform(0.7, 1.0)
            side = x + lean * (foot - y) / foot + (-1 if flip else 1) * 70 * s
            out += wrapped(width, side, 110*s, lambda at: leaves(at, y, s, leaf, leaf_light, flip))
    return out

def canopy(r, width, count, size, fill, light):
    """Leaves that hang into the picture from above."""
    out = ''
    for i in range(count):
        x, y, s, flip, turn = (i + r.uniform(0, 1)) * width / count, r.uniform(-10, 70) * size, size * r.uniform(0.9, 1.5), r.random() < 0.5, r.uniform(-12, 16)
        out += wrapped(width, x, 110*s, lambda at: leaves(at, y, s, fill, light, flip, turn))
    return out

def shoot(x, y, s):
    """A young bamboo that has just come out of the ground."""
    return place(x, y, s,
        path('M-16,4 C-18,-24 -10,-52 0,-76 C10,-52 18,-24 16,4 Z', '#A08F5C') +
        path('M2,4 C8,-20 6,-52 0,-76 C10,-52 18,-24 16,4 Z', '#7D7048') +
        path('M-16,4 C-17,-10 -15,-20 -13,-28 C-4,-20 2,-10 4,4 Z M13,-30 C6,-26 0,-18 -3,-8 C6,-12 12,-14 16,-14 Z', '#C5B67C') +
        path('M0,-76 C-6,-84 -8,-90 -7,-98 C0,-92 3,-84 0,-76 Z', '#86A357'))

def sasa(x, y, s, fill, shade, light, flip=False):
    """Low bamboo: broad leaves in a fan, each with its vein."""
    leaf = 'M0,0 C-16,-18 -18,-52 2,-92 C18,-54 16,-20 0,0 Z'
    half = 'M0,0 C4,-30 4,-60 2,-92 C18,-54 16,-20 0,0 Z'
    out = ''
    for angle, k in [(-74, 0.8), (70, 0.85), (-46, 1.0), (44, 0.95), (-18, 1.1), (16, 1.0)]:
        out += f'<g transform="rotate({angle}) scale({k})">{path(leaf, fill)}{path(half, shade)}{line("M0,-14 C3,-40 4,-60 2,-82", light, 2.5)}</g>\n'
    return place(x, y, s, out, flip)

def draw():
    r = random.Random(11)
    picture('maps/bamboo_grove/sky', 1080, 960,
        [linear('sky', (0, '#B9CFA0'), (0.55, '#D7E1B6'), (1, '#E6E8C4')),
         radial('sun', (0, '#FFFCE4'), (0.3, '#FDF8D4', 0.75), (1, '#F6F2C8', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + circle(760, 330, 420, 'url(#sun)'), soft=True)

    width = 1080
    far = grove(r, width, 860, [30, 88, 170, 225, 300, 392, 436, 520, 610, 650, 742, 800, 905, 960, 1030], 15, 92, '#C3D3A4', '#B6C896', '#D6E0B8', '#B4C795', '#C3D3A4', 0.6)
    far += canopy(r, width, 12, 0.8, '#ADC28D', '#BCCE9C')
    picture('maps/bamboo_grove/far', width, 860, [linear('mist', (0, '#E6E8C4', 0), (0.85, '#E6E8C4'), (1, '#E6E8C4'))],
        far + rect(0, 500, width, 360, 'url(#mist)'))

    width = 1620
    middle = grove(r, width, 860, [70, 150, 330, 560, 640, 700, 960, 1180, 1260, 1500], 28, 118, '#97B47A', '#7FA069', '#BCD09A', '#82A366', '#9AB97C', 0.95)
    middle += canopy(r, width, 13, 1.0, '#7B9E62', '#94B577')
    picture('maps/bamboo_grove/middle', width, 860, [linear('mist', (0, '#DDE3B8', 0), (0.9, '#DDE3B8', 0.95), (1, '#DDE3B8', 0.95))],
        middle + rect(0, 610, width, 250, 'url(#mist)'))

    # Light that falls through the roof of leaves.
    beam = lambda x, w, opacity: path(f'M{x},0 L{x+w},0 L{x+w*1.5-330},860 L{x-w*0.5-330},860 Z', 'url(#beam)', opacity)
    beams = ''.join(wrapped(1080, x, 400, lambda at: beam(at, w, opacity)) for x, w, opacity in [(250, 60, 0.8), (430, 140, 1), (700, 50, 0.7), (830, 100, 0.9)])
    picture('maps/bamboo_grove/beams', 1080, 860, [linear('beam', (0, '#FFF6B8', 0.3), (0.55, '#FFF6B8', 0.18), (1, '#FFF6B8', 0))], beams, soft=True)

    near = below(rolling(width, 816, (12, 3), (8, 7, 1)), 906, '#93A268')
    near += grove(r, width, 834, [60, 190, 236, 700, 980, 1050, 1480], 46, 150, '#6C9558', '#517A49', '#A9C886', '#557F49', '#7BA561', 1.3)
    near += canopy(r, width, 10, 1.3, '#4F7A45', '#6C9A56')
    for x in (440, 860): near += stone_lamp(x, 830, 1.05, '#A3A58C', '#7E836C', '#77886A', '#5D7055', '#FBE7A0', 'url(#lamp)')
    for x, s in [(560, 0.7), (598, 0.5), (780, 0.8), (1560, 0.65), (1590, 0.9)]: near += shoot(x, 830, s)
    rails = ''.join(f'M{1140+i*36},836 L{1154+i*36},770 M{1154+i*36},836 L{1140+i*36},770 ' for i in range(8)) # a low fence of tied sticks
    near += line(rails, '#8C9A5C', 8) + line('M1132,780 L1416,776 M1132,812 L1416,810', '#A9B06E', 9)
    for i in range(26): near += tuft(r.uniform(40, width-40), r.uniform(828, 846), r.uniform(0.5, 0.95), '#7F9A58', '#A9BC78')
    picture('maps/bamboo_grove/near', width, 906, [radial('lamp', (0, '#FFF3B4', 0.6), (1, '#FFF3B4', 0))], near)

    width = 1440
    ground = rect(0, 0, width, 1120, 'url(#moss)')
    ground += below(rolling(width, 46, (8, 4), (5, 9)), 1120, 'url(#path)') + below(rolling(width, 642, (12, 3, 2), (8, 8)), 1120, 'url(#grass)')
    for i in range(30): ground += streak(r.uniform(160, width-160), r.uniform(90, 560), r.uniform(60, 150), r.choice(['#ACA97C', '#BFBB8E']), 0.5, 0.045)
    for i in range(32): ground += tuft(r.uniform(50, width-50), r.uniform(44, 62), r.uniform(0.5, 0.8), '#8C9F5E', '#AFBE7C')
    for y in sorted(r.uniform(690, 1090) for i in range(26)):
        ground += sasa(r.uniform(110, width-110), y, 0.5 + y/1700, '#5F8A4E', '#4C7442', '#8DB06A', r.random() < 0.5)
    for i in range(16):
        y = r.uniform(660, 1090); ground += tuft(r.uniform(50, width-50), y, 0.8 + y/1300, '#587E49', '#8AA964')
    picture('maps/bamboo_grove/ground', width, 1120,
        [linear('moss', (0, '#9AA66C'), (1, '#7F9159')), linear('path', (0, '#B5B184'), (1, '#B5B184')), linear('grass', (0, '#7F9658'), (1, '#48683F'))], ground)
    width = 2160

    fallen = lambda seed, w, h, count: ''.join(f'<path transform="translate({n(x)} {n(y)}) rotate({n(turn)}) scale({k:.2f})" d="M-13,0 C-5,-5 6,-4 14,1 C5,4 -6,4 -13,0 Z" fill="{colour}"/>\n'
        for q in [random.Random(seed)] for x, y, turn, k, colour in [(q.uniform(-w, w), q.uniform(-h, h), q.uniform(-40, 40), q.uniform(0.9, 1.4), q.choice(['#8E9A5C', '#9DA566', '#C9B972', '#A39A5E'])) for i in range(count)])
    grass = ('#A3A070', '#9BAA68', '#A9B877', '#6F9050', '#A6BE74')
    strip('maps/bamboo_grove/patches', 700, 300, [lawn(680, 270, 1, *grass), lawn(540, 220, 5, *grass), patch(680, 220, 7, '#CFCD9C', '#DBDAAA'), patch(560, 180, 12, '#CFCD9C', '#DBDAAA') + fallen(2, 200, 60, 12), patch(620, 210, 14, '#A5A274') + fallen(3, 230, 70, 18)])
    rock, blade = ('#A5A686', '#83876C', '#CBCCAA'), ('#7C9A55', '#A9C078')
    mushrooms = ''.join(place(x, y, k, path('M-5,0 L-4,-18 L4,-18 L5,0 Z', '#EFE6C8') + path('M-19,-14 C-18,-34 18,-34 19,-14 C8,-10 -8,-10 -19,-14 Z', '#C8775A') + circle(-7, -22, 3, '#F6E3CC') + circle(6, -25, 2.5, '#F6E3CC')) for x, y, k in ((-16, 20, 1.0), (10, 26, 1.3), (30, 22, 0.7)))
    cane = path('M-60,14 L56,-8 L60,4 L-56,26 Z', '#8FAE62') + path('M-58,20 L58,-2 L60,4 L-56,26 Z', '#6E8E4C') + line('M-24,6 L-21,20 M16,-1 L19,13', '#C8DA98', 3)
    strip('maps/bamboo_grove/props', 150, 110, [tuft(0, 26, 1.1, *blade), tuft(-20, 22, 0.9, *blade) + tuft(24, 28, 0.7, *blade), sasa(0, 34, 0.6, '#6B9455', '#557C47', '#9CBC78'), sasa(0, 30, 0.45, '#6B9455', '#557C47', '#9CBC78'), pebbles(1, *rock), pebbles(3, *rock),
        stone(0, 18, 1.5, *rock), fallen(5, 56, 34, 7), fallen(6, 56, 34, 6), shoot(0, 34, 0.7), mushrooms, cane])

    front = ''.join(sasa(150 + i*308 + r.uniform(-60, 60), 222, r.uniform(1.3, 1.8), '#4B7643', '#3A5F38', '#7CA35D', i % 2) for i in range(7))
    front += shoot(1010, 214, 1.6) + shoot(1085, 218, 1.1)
    picture('maps/bamboo_grove/front', width, 230, [], front)

    picture('maps/bamboo_grove/leaf', 44, 18, [], path('M2,10 C12,0 30,2 42,9 C30,15 12,17 2,10 Z', '#7FA053') + path('M2,10 C14,9 30,9 42,9 C30,15 12,17 2,10 Z', '#5F8344'))
    write_map('bamboo_grove', '#F6FFE6', '#2F4028', [
        dict(picture='sky', y=0, speed=0),
        dict(picture='far', y=0, speed=0.08),
        dict(picture='middle', y=0, speed=0.25),
        dict(picture='beams', y=0, speed=0.12, pulse=[0.35, 7], blend='add'),
        dict(picture='near', y=0, speed=0.55),
        dict(picture='ground', y=830, speed=1),
        dict(picture='patches', pieces=5, cell=[680, 360], share=0.85, size=[0.75, 1.2]),
        dict(picture='props', pieces=12, cell=[230, 190], share=0.55, size=[0.7, 1]),
        dict(picture='leaf', speed=1, count=16, band=[150, 1300], size=[0.5, 1.0], move=[-50, 70], waver=[50, 3.1], spin=5, flutter=1.7),
        dict(picture='front', y=1390, speed=1.2, front=True),
        dict(picture='leaf', speed=1.2, front=True, count=5, band=[200, 1560], size=[1.2, 1.7], move=[-60, 80], waver=[50, 2.6], spin=4, flutter=1.3)])
