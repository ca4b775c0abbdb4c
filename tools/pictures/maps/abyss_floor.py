"""Bottom of the abyss: whatever was ever lost has fallen down here; letters still do, and small lights go up."""
import json, os, random
from shapes import *

ROCK, ROCK_SHADE, ROCK_LIGHT = '#6E5C70', '#4E4157', '#9A8596'
BONE, BONE_SHADE, BONE_LIGHT = '#C9BDB8', '#9A8C98', '#EEE6DC'

def crag(x, y, w, h, fill, shade, seed):
    """A spike of rock."""
    r = random.Random(seed); k = lambda: r.uniform(-0.06, 0.06)
    left, right = [(-0.5, 0), (-0.36+k(), 0.3), (-0.3+k(), 0.5), (-0.14+k(), 0.72), (-0.08, 0.9), (0.02, 1)], [(0.1, 0.8), (0.2+k(), 0.62), (0.24+k(), 0.4), (0.42+k(), 0.2), (0.5, 0)]
    at = lambda points: [(x + a*w, y - b*h) for a, b in points]
    return path(polygon(at(left + right)), fill) + path(polygon(at([(0.02, 1), *right, (0.08, 0), (0.14, 0.26), (-0.02, 0.5), (0.06, 0.74)])), shade)

def rib(x, y, s, flip=False):
    """One of many; nobody knows whose."""
    return place(x, y, s, path('M-26,6 C-60,-120 -40,-300 96,-376 C110,-382 116,-372 106,-364 C4,-292 -6,-130 26,6 Z', BONE) + path('M4,6 C-18,-130 0,-292 100,-368 L106,-364 C4,-292 -6,-130 26,6 Z', BONE_SHADE) +
                 line('M-22,-30 C-38,-140 -18,-270 70,-348', BONE_LIGHT, 5, 0.8), flip)

def colossus(x, y, s):
    """The head of a statue, fallen on its cheek; a small tree has made the best of it."""
    return place(x, y, s,
        path('M-190,6 C-206,-70 -186,-150 -130,-196 C-80,-236 10,-246 70,-212 C128,-178 168,-110 170,-50 C171,-26 168,-8 164,6 Z', '#8D7F90') +
        path('M70,-212 C128,-178 168,-110 170,-50 C171,-26 168,-8 164,6 L60,6 C104,-40 112,-130 70,-212 Z', '#6A5E74') +
        path('M-150,-176 C-110,-228 -10,-256 70,-212 C40,-204 10,-196 -16,-178 C-60,-186 -110,-182 -150,-176 Z', '#75687E') + circle(-44, -228, 30, '#75687E') + circle(-50, -234, 17, '#8D7F90') +
        line('M-132,-128 C-112,-142 -84,-142 -66,-130 M-10,-140 C12,-154 42,-152 58,-138', '#54485E', 8) + line('M-126,-108 C-110,-98 -88,-98 -72,-108 M-4,-118 C12,-106 36,-106 52,-118', '#54485E', 6) +
        path('M-46,-132 C-54,-96 -62,-76 -56,-64 C-46,-56 -28,-56 -18,-64 C-18,-76 -26,-100 -28,-132 Z', '#A393A2') + path('M-28,-132 C-26,-100 -18,-76 -18,-64 C-26,-58 -34,-57 -40,-58 C-32,-80 -34,-110 -36,-132 Z', '#75687E') +
        line('M-74,-32 C-54,-24 -20,-24 2,-34', '#54485E', 7) + line('M-164,-90 C-160,-130 -142,-160 -116,-178', '#B9AAB4', 6) + line('M96,-160 L72,-120 L92,-92 L70,-56', '#4E4157', 5) +
        path('M-200,8 C-150,-16 -100,-4 -40,-10 C30,-18 100,-6 180,8 Z', '#7F6F7E')) + bare_tree(x+70*s, y-204*s, 130*s, '#5A4C60', '#463B50', 8, lean=6)

def hand(x, y, s):
    """It still holds its lamp up."""
    return place(x, y, s, circle(6, -236, 150, 'url(#lamp)') +
        path('M-40,6 C-34,-40 -46,-90 -44,-130 C-66,-150 -72,-176 -62,-182 C-50,-184 -40,-166 -32,-158 L44,-158 C56,-150 56,-120 46,-104 C38,-70 40,-30 46,6 Z', '#8D7F90') + path('M14,6 C20,-40 26,-80 24,-112 L44,-158 C56,-150 56,-120 46,-104 C38,-70 40,-30 46,6 Z', '#6A5E74') +
        line('M-30,-156 C-24,-140 -22,-124 -26,-110 M-6,-156 C0,-140 2,-124 -2,-110 M18,-156 C24,-140 26,-124 22,-110', '#54485E', 5) + line('M6,-158 L6,-190', '#4E4157', 7) +
        path('M-22,-194 L34,-194 L42,-254 L-30,-254 Z', '#F2DDB0') + path('M-6,-194 L18,-194 L22,-254 L-10,-254 Z', '#FFF6DC') + line('M-22,-194 L-30,-254 M34,-194 L42,-254 M-6,-194 L-10,-254 M18,-194 L22,-254', '#4E4157', 5) +
        path('M-46,-252 C-20,-260 -6,-272 6,-286 C18,-272 32,-260 58,-252 Z M-30,-196 L42,-196 L36,-184 L-24,-184 Z', '#4E4157'))

def wreck(x, y, s, flip=False):
    """A river boat that came over the edge."""
    return place(x, y, s,
        path('M-170,-10 C-120,-2 40,-6 150,-86 L166,-130 C172,-84 160,-30 120,6 L-130,6 C-152,4 -166,0 -170,-10 Z', '#6F5752') + path('M60,6 C110,-20 150,-60 166,-130 C172,-84 160,-30 120,6 Z', '#543F45') +
        line('M-150,-4 C-60,4 60,-10 156,-100 M-128,2 L-140,-14 M-60,2 L-68,-12 M6,-6 L0,-22 M62,-28 L54,-46', '#8E7468', 5) + path('M-36,-8 L-58,-190 L-46,-192 L-22,-10 Z', '#6F5752') +
        path('M-58,-182 C-20,-176 30,-150 44,-112 C26,-120 20,-104 8,-112 C-4,-92 -20,-106 -44,-84 Z', '#A08B8C') + path('M-50,-130 C-20,-122 4,-116 8,-112 C-4,-92 -20,-106 -44,-84 Z', '#7E6B74') +
        path('M-110,2 L-96,-40 L-70,-30 L-62,2 Z', '#4A3A40'), flip, turn=-5 if not flip else 5)

def chain(x, length, s, hook):
    """From somewhere far above."""
    out = ''.join(f'<ellipse cx="0" cy="{i*34}" rx="{11 if i % 2 else 5}" ry="20" fill="none" stroke="#40364A" stroke-width="7"/>\n' for i in range(int(length/34)))
    return place(x, -10, s, out + place(0, int(length/34)*34 - 10, 1, hook))

def letter(opened=False):
    return (path('M-26,-17 L26,-17 L26,17 L-26,17 Z', '#E9DFD0') + path('M-26,-17 L0,6 L26,-17 L26,-11 L0,12 L-26,-11 Z', '#BDAFAC') + circle(0, 7, 6, '#A8504A'))

def draw():
    r = random.Random(83)
    walls = ''
    for fill, reach, seed in (('#3B3045', 330, 1), ('#2C2436', 210, 2), ('#1F1928', 110, 3)): # both sides of the shaft, nearer ones darker
        q = random.Random(seed)
        for side in (0, 1):
            edge = [(0, -10)] + [(reach * (0.66 + 0.5*(y/960)**2) * q.uniform(0.72, 1.1) * (1 - 0.5*(y < 120)), y) for y in range(-10, 900, 74)] + [(reach*1.5, 970), (0, 970)]
            walls += path(polygon([(1080 - x if side else x, y) for x, y in edge]), fill)
    picture('maps/abyss_floor/sky', 1080, 960,
        [linear('deep', (0, '#4A3D56'), (0.5, '#6B5668'), (0.85, '#9E848C'), (1, '#9E848C')), linear('light', (0, '#FFF8E4', 0.85), (0.5, '#F3DDC8', 0.3), (1, '#E6C8BC', 0)), radial('day', (0, '#FFFFFA'), (0.5, '#FFF8E4', 0.9), (1, '#F6E2C8', 0))],
        rect(0, 0, 1080, 960, 'url(#deep)') + path('M470,0 L600,0 L800,960 L300,960 Z', 'url(#light)', 0.7) + path('M505,0 L570,0 L650,960 L450,960 Z', 'url(#light)') + walls +
        path('M430,-10 L452,30 L470,44 L488,76 L520,60 L548,92 L574,50 L606,38 L640,-10 Z', 'url(#light)') + circle(536, -10, 170, 'url(#day)'))

    width = 1620
    far = ''
    for i, (x, w, h) in enumerate([(90, 190, 300), (330, 150, 190), (620, 210, 260), (900, 160, 200), (1180, 230, 330), (1440, 170, 220)]):
        far += wrapped(width, x, w/2, lambda at: crag(at, 520, w, h, '#846D7C', '#725D70', 10+i))
    for x, links in ((210, 330), (760, 250), (1330, 290)): far += chain(x, links, 0.7, line('M0,0 C0,40 44,44 44,8', '#40364A', 8))
    picture('maps/abyss_floor/far', width, 560, [linear('mist', (0, '#A98E94', 0), (0.85, '#A98E94', 0.9), (1, '#A98E94'))], far + rect(0, 240, width, 320, 'url(#mist)'))

    width = 2160 # a ribcage as long as a street
    bones = ''
    for i in range(5): bones += rib(190 + i*140, 440, 0.98 - abs(i-2)*0.1) + rib(1090 + i*128, 440, 0.78 - abs(i-2)*0.08, True)
    bones += path('M120,440 C300,396 700,392 860,440 Z M1010,440 C1200,404 1560,404 1700,440 Z', BONE_SHADE)
    picture('maps/abyss_floor/bones', width, 460, [linear('mist', (0, '#A98E94', 0), (0.8, '#A98E94', 0.85), (1, '#A98E94'))], re.sub(r'#(C9BDB8|9A8C98|EEE6DC)', lambda m: {'C9BDB8': '#B5A2A6', '9A8C98': '#96828E', 'EEE6DC': '#D0BFBE'}[m[1]], bones) + rect(0, 130, width, 330, 'url(#mist)'))

    near = below(rolling(width, 496, (12, 3), (8, 7, 1)), 580, '#84707F')
    near += colossus(420, 520, 0.95) + wreck(1040, 520, 1.0) + hand(1420, 522, 0.82) + wreck(1830, 520, 0.78, True)
    for i, (x, w, h) in enumerate([(40, 120, 170), (700, 90, 110), (1250, 110, 150), (1610, 90, 120), (2090, 130, 190)]): near += wrapped(width, x, w/2, lambda at: crag(at, 522, w, h, ROCK, ROCK_SHADE, 30+i))
    near += ''.join(stone(x, 524, s, '#8D7A88', '#6C5A6C', '#B9A6B0') for x, s in [(160, 1.2), (640, 1.0), (800, 1.5), (1300, 1.2), (1560, 1.0), (1990, 1.4)])
    near += ''.join(place(x, 522, k, line('M0,0 L10,-92', '#7A6672', 6) + path('M-52,-84 C-44,-130 66,-134 74,-96 C50,-104 40,-96 28,-90 C16,-98 -2,-96 -12,-86 C-26,-92 -40,-92 -52,-84 Z', c)) for x, k, c in ((720, 0.9, '#A8625E'), (1700, 0.8, '#7C8E94')))
    picture('maps/abyss_floor/near', width, 580, [radial('lamp', (0, '#FFE6B4', 0.75), (1, '#F3C08A', 0))], near)

    width = 1440
    ground = rect(0, 0, width, 1120, '#84707F') + below(rolling(width, 46, (8, 4), (5, 9)), 1120, '#9B8793')
    for i in range(30): ground += streak(r.uniform(170, width-170), r.uniform(100, 550), r.uniform(60, 150), r.choice(['#917D8A', '#A6929C']), 0.55, 0.05)
    for i in range(16):
        x, y = r.uniform(60, width-130), r.uniform(110, 530); ground += line(f'M{n(x)},{n(y)} l{n(r.uniform(18, 34))},{n(r.uniform(-14, 14))} l{n(r.uniform(16, 34))},{n(r.uniform(-10, 12))}', '#84707F', 4)
    ground += below(rolling(width, 630, (12, 3, 2), (8, 8)), 1120, '#B9A5AC') + below(rolling(width, 642, (12, 3, 2), (8, 8)), 1120, 'url(#cliff)')
    for i in range(12): # the floor breaks off once more
        x = i*120 + 60; ground += crag(x, 1000, 150, r.uniform(170, 300), '#54455C', '#43374D', 50+i)
    ground += rect(0, 900, width, 220, 'url(#hole)')
    for i in range(18): ground += circle(r.uniform(30, width-30), r.uniform(880, 1100), r.uniform(2, 4.5), '#F7D9B4', round(r.uniform(0.3, 0.8), 2))
    picture('maps/abyss_floor/ground', width, 1120, [linear('cliff', (0, '#75637A'), (0.3, '#5B4B62'), (1, '#3A2F44')), linear('hole', (0, '#2A2234', 0), (0.6, '#2A2234', 0.95), (1, '#211A2A'))], ground)

    # What lies on the field: a spine, plates of rock, dark water, a sign that once hung somewhere.
    spine = ''.join(place(-230 + i*58, 14*math.sin(i*0.7), 1 - abs(i-4)*0.05, path('M-24,-10 C-20,-34 20,-34 24,-10 C30,12 20,24 0,24 C-20,24 -30,12 -24,-10 Z', BONE) + path('M6,-28 C16,-28 22,-22 24,-10 C30,12 20,24 0,24 C10,10 12,-10 6,-28 Z', BONE_SHADE) + line('M-10,-26 C-14,-50 -4,-58 4,-62 M-6,22 C-10,40 0,50 6,52', BONE_SHADE, 9)) for i in range(9))
    plates = lambda seed: patch(600, 190, seed, '#A59199', '#AD9AA1', '#82707E', 9)
    pool = patch(560, 180, 5, '#6F6278', '#7F7188', '#B7A3AB', -7) + streak(-70, 18, 90, '#C9B8C0', 0.6, 0.05) + streak(110, -18, 60, '#C9B8C0', 0.5, 0.05)
    board = path('M-216,-40 L190,-58 L206,36 L-202,58 Z', '#6E5650') + path('M-202,-28 L180,-45 L193,26 L-190,46 Z', '#8A6F62') + line('M-130,-16 L-130,26 M-150,4 L-108,0 M-60,-22 L-30,-24 M-46,-34 L-44,26 M-66,8 L-24,4 M30,-28 L70,-30 L72,14 L34,18 Z M110,-30 L146,-32 M128,-42 L130,16', '#C9AE8C', 7) + line('M60,-50 L34,-6 L52,44', '#5A4648', 5)
    strip('maps/abyss_floor/patches', 660, 250, [spine, plates(3), pool, board, plates(8)])
    rock = ('#8D7A88', '#6C5A6C', '#B9A6B0')
    parasol = path('M-46,2 C-36,-34 22,-46 50,-16 C34,-16 28,-8 18,-6 C8,-10 -4,-6 -12,2 C-24,-4 -36,-4 -46,2 Z', '#B0655E') + path('M4,-34 C26,-36 42,-28 50,-16 C34,-16 28,-8 18,-6 C16,-18 12,-28 4,-34 Z', '#86484C') + line('M2,-4 L14,34 C16,42 26,40 24,32', '#5A4648', 5)
    sandal = path('M-34,10 C-30,-10 26,-22 38,-8 C42,6 -20,26 -34,10 Z', '#A38B70') + line('M-6,10 C0,-6 12,-12 22,-10 M-2,-12 C6,-8 14,-4 22,4', '#7A4650', 5)
    mask = path('M-30,-24 C-10,-36 22,-32 32,-20 C38,8 20,32 2,34 C-18,32 -36,4 -30,-24 Z', '#E3D8CC') + path('M12,-32 C22,-30 28,-26 32,-20 C38,8 20,32 2,34 C16,18 20,-8 12,-32 Z', '#B5A5A6') + line('M-20,-8 C-14,-14 -8,-14 -2,-8 M8,-8 C14,-14 20,-14 24,-10 M-8,16 C0,22 8,22 14,14', '#4E4157', 4) + circle(-14, 6, 5, '#C98680') + line('M-26,-22 L-14,-2 L-22,12', '#9A8C98', 3)
    sword = path('M-56,20 L20,-6 L26,2 L-52,26 Z', '#B9BCC8') + line('M14,-16 L30,12 M24,-2 L52,-12', '#5A4648', 8)
    key = f'<circle cx="-24" cy="4" r="13" fill="none" stroke="#B39A6C" stroke-width="7"/>\n' + line('M-10,2 L36,-6 M26,-4 L28,8 M36,-6 L38,6', '#B39A6C', 7)
    kite = path('M0,-34 L40,0 L4,34 L-36,4 Z', '#7C8E9C') + path('M0,-34 L40,0 L4,34 Z', '#62727F') + line('M0,-34 L4,34 M-36,4 L40,0', '#DCD0C4', 3) + line('M4,34 C20,44 34,30 48,40', '#B0655E', 4)
    tooth = path('M-20,26 C-26,0 -10,-30 22,-40 C10,-14 16,8 20,26 Z', BONE) + path('M4,26 C0,0 8,-24 22,-40 C10,-14 16,8 20,26 Z', BONE_SHADE)
    strip('maps/abyss_floor/props', 150, 110, [place(0, 6, 1, letter(), turn=-12), parasol, sandal, pebbles(1, *rock), mask, sword, pebbles(3, *rock), key, kite, tooth, stone(0, 18, 1.4, *rock), place(-10, 4, 0.9, letter(), turn=16) + place(22, 16, 0.8, letter(), turn=-30)])

    width = 2160
    front = ''.join(crag(x, 520, w, h, 'url(#spike)', '#2A2234', 70+i) for i, (x, w, h) in enumerate([(150, 230, 440), (320, 150, 300), (760, 200, 390), (1130, 160, 320), (1290, 250, 460), (1700, 190, 350), (2010, 210, 420)]))
    picture('maps/abyss_floor/front', width, 520, [linear('spike', (0, '#4A3D56'), (1, '#2A2234'))], front)

    picture('maps/abyss_floor/letter', 60, 44, [], place(30, 22, 1, letter()))
    picture('maps/abyss_floor/soul', 44, 60, [radial('light', (0, '#FFFDF0'), (0.3, '#FFE9C4', 0.75), (1, '#F6C49C', 0))], circle(22, 38, 21, 'url(#light)') + path('M22,4 C24,18 30,28 29,38 C28,46 16,46 15,38 C14,30 21,20 22,4 Z', '#FFF6E0', 0.8))
    layers = [
        dict(picture='sky', y=0, speed=0),
        dict(picture='far', y=300, speed=0.1),
        dict(picture='bones', y=410, speed=0.28),
        dict(picture='near', y=320, speed=0.55),
        dict(picture='soul', speed=0.55, count=9, band=[380, 860], size=[0.4, 0.8], move=[0, -20], waver=[22, 5], blink=5, blend='add'),
        dict(picture='ground', y=830, speed=1),
        dict(picture='patches', pieces=5, cell=[700, 380], share=0.8, size=[0.8, 1.1]),
        dict(picture='props', pieces=12, cell=[240, 200], share=0.5, size=[0.7, 1]),
        dict(picture='letter', speed=0.9, count=7, band=[120, 1380], size=[0.45, 0.8], move=[-10, 62], waver=[60, 4.2], spin=9, flutter=2.6),
        dict(picture='front', y=1400, speed=1.2, front=True),
        dict(picture='soul', speed=1.2, front=True, count=7, band=[700, 1800], size=[0.6, 1.1], move=[0, -26], waver=[26, 5], blink=4.4, blend='add')]
    write_map('abyss_floor', '#F3E6EC', '#2E2236', layers)

    # The seven elements: down here too they have the light of their halls, and what flies there.
    for element in range(1, 8):
        hall = f'tower_hall_{element}'
        with open(f'{CONTENT}maps/{hall}/map.json') as file: drawn = json.load(file)
        flying = next(layer for layer in drawn['layers'] if 'count' in layer)
        if '/' not in flying['picture']: flying['picture'] = f'../{hall}/' + flying['picture']
        lit = [{**layer, 'picture': '../abyss_floor/' + layer['picture']} for layer in layers]
        letters = next(i for i, layer in enumerate(layers) if layer['picture'] == 'letter')
        lit[letters:letters+1] = [dict(picture=f'../{hall}/veil', y=0, speed=0), flying]
        os.makedirs(f'{CONTENT}maps/abyss_floor_{element}', exist_ok=True)
        write_map(f'abyss_floor_{element}', drawn['light'], drawn['shadow'], lit)
