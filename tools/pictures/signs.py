"""The signs of skills and passives: each is drawn once, around (0, 0), up to 50 from there. Whoever shows one puts a ground below it."""
from ink import *

# ---------- what repeats

def sweep(r, start, end, thick, fill, x=0, y=0, squash=1, width=4, turn=0):
    """The trace of a blade or a gust: an arc in degrees, thickest near its end."""
    edge = lambda side: [(x + d*math.cos(a), y + squash*d*math.sin(a)) for i in range(9) for u in [i/8]
                         for a, d in [(math.radians(start + (end-start)*u), r + side*thick/2*math.sin(math.pi*u**1.5)**0.8)]]
    return place(0, 0, 1, solid(smooth(edge(1) + edge(-1)[::-1]) + ' Z', fill, width), turn=turn)
def cut(x, y, s, turn, fill):
    """A straight cut, as the hero's effects have it."""
    return place(x, y, s, solid('M-50,14 C-24,-14 24,-20 50,-12 C24,-6 -20,2 -50,14 Z', fill, 4/s), turn=turn)
def sabre(x, y, s, turn, blade='steel', cord='#D8442F', flip=False):
    return place(x, y, s, solid('M-46,-5 L-18,-5 L-18,6 L-46,6 Z', cord, 4/s) + line('M-40,-4 L-35,5 M-31,-4 L-26,5', '#FFE0B0', 3) + solid('M-14,-8 C10,-12 34,-12 52,-26 C56,-4 34,13 -14,10 Z', tone(blade, 'flat'), 4/s) + solid('M-21,-14 L-12,-14 L-12,15 L-21,15 Z', tone('gold'), 4/s), flip=flip, turn=turn)
def sword(x, y, s, turn, blade='steel', cord='#4A3E96'):
    return place(x, y, s, solid('M-46,-5 L-18,-5 L-18,5 L-46,5 Z', cord, 4/s) + solid('M-14,-9 L34,-9 L52,0 L34,9 L-14,9 Z', tone(blade, 'flat'), 4/s) + line('M-8,0 L34,0', '#FFFFFF', 3) + solid('M-21,-16 L-12,-16 L-12,16 L-21,16 Z', tone('gold'), 4/s), turn=turn)
FLAME = 'M2,-46 C10,-22 35,-14 33,14 C31,34 15,42 0,42 C-18,42 -34,30 -32,8 C-30,-6 -18,-10 -16,-27 C-8,-21 -6,-13 -6,-7 C2,-17 4,-31 2,-46 Z'
def flame(x, y, s, colours='fire', core='#FFF6C8', turn=0, flip=False):
    return place(x, y, s, solid(FLAME, tone(colours), 4/s) + (path('M2,-2 C8,10 18,12 16,25 C14,35 7,38 0,38 C-10,38 -17,33 -16,23 C-14,13 -4,11 2,-2 Z', core) if core else ''), flip=flip, turn=turn)
BOLT = 'M6,-48 L-28,6 L-5,6 L-15,48 L30,-10 L7,-10 L24,-48 Z'
def bolt(x, y, s, turn=0, colours='bolt', flip=False):
    return place(x, y, s, solid(BOLT, tone(colours), 4/s), flip=flip, turn=turn)
def drop(x, y, s, turn=0, colours='water'):
    return place(x, y, s, solid('M0,-22 C9,-7 16,0 16,9 C16,18 9,23 0,23 C-9,23 -16,18 -16,9 C-16,0 -9,-7 0,-22 Z', tone(colours), 4/s) + line('M-9,8 C-9,3 -7,0 -5,-3', '#FFFFFF', 3.5), turn=turn)
def rock(x, y, s, turn=0, colours='sand'):
    light, base, low = TONES[colours]
    return place(x, y, s, solid('M-24,10 L-18,-14 L4,-24 L22,-12 L25,10 L8,24 L-14,22 Z', base, 4/s) + path('M-18,-14 L4,-24 L22,-12 L2,-4 Z', light) + path('M2,-4 L22,-12 L25,10 L8,24 Z', low), turn=turn)
def puff(x, y, s, colours='cloud', flip=False):
    return place(x, y, s, solid('M-38,18 C-52,16 -50,-6 -34,-6 C-32,-24 -8,-28 0,-14 C10,-26 32,-18 30,-4 C46,-6 50,16 36,18 Z', tone(colours, 'flat'), 4/s) + line('M-24,6 C-22,-4 -10,-6 -4,2', TONES[colours][2], 3.5), flip=flip)
def star(x, y, s, colours='gold', turn=0):
    return place(x, y, s, path(EMBLEMS['star'], INK, stroke=INK, width=8/s) + path(EMBLEMS['star'], tone(colours)), turn=turn)
def spike(x, y, s, turn, colours='ice'):
    return place(x, y, s, solid('M0,-50 L14,-18 L12,16 L-12,16 L-14,-18 Z', tone(colours), 4/s) + path('M0,-50 L14,-18 L12,16 L2,16 L3,-16 Z', TONES[colours][2], 0.6), turn=turn)
HAND = 'M-16,46 L-34,12 C-40,0 -28,-6 -22,4 L-16,14 L-20,-28 C-20,-38 -8,-38 -7,-28 L-4,2 L-3,-38 C-2,-48 10,-48 10,-38 L9,2 L16,-32 C18,-41 29,-38 28,-29 L22,6 L32,-12 C37,-20 47,-15 43,-6 L26,36 L22,46 Z'
def heart(colours, sign, low):
    """All that strengthen an element: a heart that beats with it."""
    return solid('M0,44 C-32,20 -48,4 -47,-16 C-46,-42 -12,-46 0,-22 C12,-46 46,-42 47,-16 C48,4 32,20 0,44 Z', tone(colours, 'round')) + shine('M-37,-12 C-37,-22 -31,-28 -24,-30', 5) + emblem(sign, 1, -1, 1.18, '#FFFDF4', low)
LEAF = 'M-30,26 C-34,-10 -6,-32 34,-32 C34,6 8,32 -20,26 L-32,36 Z'
def leaf(x, y, s, turn=0, colours='leaf'):
    return place(x, y, s, solid(LEAF, tone(colours), 4/s) + line('M-24,24 C-8,8 8,-8 22,-20', TONES[colours][2], 3.5), turn=turn)
def ghost(x, y, s, colours='lilac', flip=False):
    return place(x, y, s, solid('M6,-42 C30,-40 38,-16 32,4 C28,24 8,30 -4,28 C-16,30 -24,46 -46,42 C-34,34 -36,22 -30,8 C-34,8 -40,2 -40,-6 C-32,-4 -28,-6 -26,-12 C-22,-30 -12,-43 6,-42 Z', tone(colours), 4/s) +
                 path('M-4,-22 C4,-26 8,-12 2,-8 C-4,-6 -8,-16 -4,-22 Z M18,-24 C25,-24 26,-10 20,-8 C14,-8 13,-20 18,-24 Z M4,0 C10,-4 18,-4 22,0 C20,8 8,10 4,0 Z', INK), flip=flip)
def swallow(x, y, s, turn=0, back='dusk', flip=False):
    return place(x, y, s, solid('M-50,18 L-22,4 C-30,-14 -26,-34 -6,-50 C-2,-30 4,-16 14,-10 C26,-16 36,-14 42,-4 L50,2 L40,6 C30,18 14,20 2,18 C0,30 -8,42 -26,46 C-24,34 -24,24 -20,16 L-50,32 L-36,20 Z', tone(back), 4/s) +
                 path('M40,6 C30,18 14,20 2,18 C10,12 24,8 33,2 Z', '#FFF8E6') + path('M30,-2 L42,-1 L38,6 Z', '#E2572F') + circle(31, -6, 2.5, '#FFFFFF'), flip=flip, turn=turn)
def lamp(colours, light, face=''):
    return solid('M-9,-46 L9,-46 L9,-36 L-9,-36 Z M-9,36 L9,36 L6,48 L-6,48 Z', '#7A3F10', 4) + solid('M-18,-36 L18,-36 C36,-28 38,26 18,36 L-18,36 C-38,26 -36,-28 -18,-36 Z', tone(colours)) + path('M-14,-24 L14,-24 C22,-14 22,18 14,24 L-14,24 C-22,18 -22,-14 -14,-24 Z', light) + solid('M-20,-38 L20,-38 L20,-30 L-20,-30 Z M-20,30 L20,30 L20,38 L-20,38 Z', '#F2C04E', 3) + face
def wings(colours):
    out = solid('M10,-14 C30,-42 54,-34 50,-12 C48,4 30,10 12,6 Z M12,6 C30,8 42,18 36,32 C30,42 14,30 10,14 Z', tone(colours), 4) + circle(38, -18, 5, TONES[colours][2])
    return place(0, 0, 1, out) + place(0, 0, 1, out, flip=True)
def barrel(body='red', skin='paper'):
    return solid('M-40,-12 C-46,4 -42,24 -34,34 C-18,46 18,46 34,34 C42,24 46,4 40,-12 Z', tone(body)) + ''.join(circle(x, y, 3.5, '#FFE9A6') for x, y in ((-34, 8), (-18, 14), (0, 16), (18, 14), (34, 8))) + solid('M0,-32 C24,-32 42,-24 42,-13 C42,-2 24,5 0,5 C-24,5 -42,-2 -42,-13 C-42,-24 -24,-32 0,-32 Z', tone(skin)) + line('M-24,-20 C-16,-24 -6,-26 4,-26', '#FFFFFF', 3.5)
def burst(r, points, colours, x=0, y=0, deep=0.56, turn=0):
    return solid(polygon([(x + d*math.cos(a), y + d*math.sin(a)) for i in range(2*points) for a, d in [(math.pi*i/points + math.radians(turn), r if i % 2 == 0 else r*deep)]]), tone(colours, 'round'), 4)
def peak(x, y, w, h, colours='stone', snow='#FFFFFF'):
    light, base, low = TONES[colours]
    p = lambda a, b: f'{n(x+a*w)},{n(y-b*h)}'
    return solid(f'M{p(-.5,0)} L{p(-.26,.52)} L{p(-.16,.6)} L{p(0,1)} L{p(.14,.72)} L{p(.22,.66)} L{p(.5,0)} Z', base, 4) + path(f'M{p(0,1)} L{p(.14,.72)} L{p(.22,.66)} L{p(.5,0)} L{p(.08,0)} L{p(.14,.4)} L{p(.02,.6)} Z', low) + (path(f'M{p(-.13,.68)} L{p(0,1)} L{p(.14,.72)} L{p(.06,.66)} L{p(0,.74)} L{p(-.06,.64)} Z', snow) if snow else '')
def swirled(r, turns, thick, colours, start=0, x=0, y=0, flip=1):
    return solid(swirl(r, turns, thick, x, y, start, flip), tone(colours), 4)

# ---------- skills

def skills():
    yield 1, cut(-4, -24, 0.86, -14, tone('ivory')) + cut(2, 2, 1.0, -14, tone('ivory')) + cut(6, 28, 0.86, -14, tone('ivory')) + spark(38, -32, 11, '#FFD659')
    yield 2, sweep(41, -200, 100, 17, tone('ivory')) + sabre(2, 2, 0.72, -38)
    yield 3, solid('M-50,46 L-50,10 C-44,-8 -24,-20 -8,-10 C0,-5 4,2 7,8 L6,-14 L34,-14 C44,2 50,24 38,38 C26,50 0,44 -14,42 C-28,40 -40,44 -50,46 Z', tone('skin')) + line('M-34,6 C-26,-4 -14,-4 -6,6 M10,30 C18,32 28,28 31,18', '#8A5432', 4) + \
        solid('M3,-8 L38,-8 L42,8 L7,10 Z', tone('steel'), 4) + line('M14,-7 L17,9 M26,-7 L30,8', '#56697E', 3) + solid('M0,-18 C-6,-24 -6,-40 2,-44 C8,-52 32,-52 37,-44 C44,-38 42,-20 36,-14 C28,-8 8,-8 0,-18 Z', tone('skin')) + line('M9,-45 L9,-33 M19,-47 L19,-34 M29,-45 L29,-33 M2,-28 C10,-34 18,-30 16,-24 C14,-19 6,-19 2,-21', INK, 3.5) + spark(-30, -28, 15, '#FFD659')
    yield 4, sweep(37, 20, 160, 12, tone('red'), 0, -2) + sabre(-1, 0, 0.98, -48) + sabre(1, 0, 0.98, 48, flip=True)
    pillar = lambda x, y, h: solid(f'M{x-10},{y} L{x-9},{y-h} L{x+9},{y-h} L{x+10},{y} Z', tone('ivory')) + solid(f'M{x-14},{y-h} L{x+14},{y-h} L{x+12},{y-h-9} L{x-12},{y-h-9} Z M{x-14},{y+7} L{x+14},{y+7} L{x+12},{y-2} L{x-12},{y-2} Z', tone('stone', 'flat'), 4)
    yield 5, line('M-18,40 L-34,50 M18,40 L34,50 M-26,34 L-48,38 M26,34 L48,38', INK, 10) + line('M-18,40 L-34,50 M18,40 L34,50 M-26,34 L-48,38 M26,34 L48,38', '#FFE9C8', 4.5) + solid('M-19,34 L-17,-30 L17,-30 L19,34 Z', tone('ivory')) + line('M-11,-26 L-12,30 M11,-26 L12,30', '#A39A88', 3.5) + solid('M-27,-30 L27,-30 L23,-46 L-23,-46 Z M-27,44 L27,44 L23,30 L-23,30 Z', tone('stone'), 4.5) + solid('M-33,-14 L33,-22 L35,0 L-31,8 Z', tone('red'), 4) + emblem('charm', 1, -7, 0.5, '#FFE9A6')
    yield 6, place(0, 0, 1, solid('M-6,44 L-50,44 L-28,-8 L-20,-12 L-12,-30 Z', tone('stone')) + solid('M8,44 L50,44 L30,-4 L22,-10 L16,-24 Z', tone('stone'))) + sword(0, -2, 1.0, 90, cord='#D8442F')
    yield 7, place(0, 0, 1, solid('M-9,-36 C-10,-54 10,-54 9,-36 Z M-38,-30 C-54,-36 -48,-16 -34,-16 Z M38,-30 C54,-36 48,-16 34,-16 Z M-34,22 C-50,20 -46,40 -26,36 Z M34,22 C50,20 46,40 26,36 Z M-5,42 L5,42 L0,52 Z', tone('leaf'), 4)) + solid('M0,-38 C26,-38 40,-20 40,4 C40,28 24,43 0,43 C-24,43 -40,28 -40,4 C-40,-20 -26,-38 0,-38 Z', tone('wood', 'round')) + line('M-13,-37 L-13,-20 L-23,-8 L-39,-8 M13,-37 L13,-20 L23,-8 L39,-8 M-13,-20 L13,-20 M-23,-8 L-13,4 L13,4 L23,-8 M-13,4 L-23,17 L-37,17 M13,4 L23,17 L37,17 M-23,17 L-13,30 L13,30 L23,17 M-13,30 L-15,41 M13,30 L15,41', '#52331C', 4) + shine('M-31,-14 C-29,-21 -25,-27 -20,-31', 4)
    yield 8, solid('M-42,-44 C-24,-40 -14,-30 -8,-22 L8,-22 C14,-30 24,-40 42,-44 C46,-22 46,0 36,14 C26,30 10,40 0,44 C-10,40 -26,30 -36,14 C-46,0 -46,-22 -42,-44 Z', tone('fire', 'flat')) + path('M-38,8 C-22,6 -8,16 0,26 C8,16 22,6 38,8 C28,28 10,40 0,44 C-10,40 -28,28 -38,8 Z M-36,-34 C-28,-30 -22,-24 -18,-18 L-32,-10 Z M36,-34 C28,-30 22,-24 18,-18 L32,-10 Z', '#FFF8E6') + line('M-26,-2 C-20,-8 -14,-6 -10,2 M26,-2 C20,-8 14,-6 10,2', INK, 5) + path('M-6,28 L6,28 L0,36 Z', INK) + line('M0,-14 L0,-4 M-6,-12 L-4,-6 M6,-12 L4,-6', '#C8402F', 4)
    yield 101, ''.join(place(0, 4, 1, solid('M-5,-32 L5,-32 L0,-52 Z', tone('gold'), 4), turn=a) for a in (-72, -36, 0, 36, 72)) + solid('M-28,8 A28,28 0 0 1 28,8 Z', tone('red', 'round'), 5) + solid('M-54,20 C-34,8 8,14 52,-2 C50,10 44,18 30,24 C10,32 -20,24 -44,40 L-40,30 L-52,32 Z', tone('ivory', 'flat'), 5) + line('M-36,24 C-12,18 12,22 34,12', '#FFFFFF', 3.5)

    yield 9, ''.join(ball(round(38*math.cos(a)), round(-3+38*math.sin(a)), 8, tone('gold' if i == 2 else 'wood', 'round'), 4) for i in range(10) for a in [2*math.pi*i/10 + 0.314]) + solid('M-6,42 L6,42 L9,54 L-9,54 Z', '#D8442F', 3) + flame(0, -2, 0.56, 'lilac', '#FFFFFF')
    yield 10, sword(-29, -4, 0.84, 72, 'lilac') + sword(29, -4, 0.84, 108, 'lilac') + sword(0, 2, 1.04, 90, 'lilac')
    yield 11, f'<circle cx="0" cy="2" r="40" fill="none" stroke="{INK}" stroke-width="17"/>\n<circle cx="0" cy="2" r="40" fill="none" stroke="#DCCBFF" stroke-width="9"/>\n' + ''.join(circle(40*math.cos(a), 2+40*math.sin(a), 3, '#6434A8') for a in (math.pi*i/4 for i in range(8))) + place(-2, 2, 0.86, solid(HAND, '#2A1B4E', 5) + line('M-14,-26 L-11,4 M3,-36 L3,0 M22,-28 L16,6', '#8F6BE0', 4))
    yield 12, ''.join(place(0, 0, 1, place(0, -29, 0.72, solid('M-8,-4 L-10,-20 L0,-36 L10,-20 L8,-4 Z', tone('lilac'), 5.5) + solid('M-15,-5 L15,-5 L15,5 L-15,5 Z', tone('gold'), 5), turn=12), turn=60*i) for i in range(6)) + flame(0, -1, 0.42, 'lilac', '#FFFFFF')
    yield 102, place(0, 0, 1, circle(14, -12, 34, '#FFE9A6')) + ghost(2, 2, 1.06)

    yield 13, burst(40, 9, 'bolt', 10, -10, 0.6) + place(-8, 14, 1, solid('M-30,-11 L22,-11 L22,11 L-30,11 Z', tone('red', 'flat'), 4) + line('M-22,-10 L-22,10 M14,-10 L14,10', '#FFD659', 5), turn=-42) + place(18, 22, 0.9, solid('M-26,-11 L22,-11 L22,11 L-26,11 Z', tone('red', 'flat'), 4) + line('M-18,-10 L-18,10 M14,-10 L14,10', '#FFD659', 5), turn=-64) + spark(12, -20, 17, '#FFFFFF')
    yield 14, flame(0, 0, 1.1, 'fire', '') + path('M-22,6 L-4,13 C-6,22 -18,22 -22,6 Z M24,6 L6,13 C8,22 20,22 24,6 Z', '#FFFDF4') + circle(-11, 15, 3.5, INK) + circle(13, 15, 3.5, INK) + path('M-14,30 L-8,27 L-4,33 L1,28 L6,33 L10,27 L16,30 C10,40 -8,40 -14,30 Z', INK)
    yield 24, flame(-30, 8, 0.72, 'ember', '#FFD659', flip=True) + flame(30, 8, 0.72, 'ember', '#FFD659') + flame(0, -6, 0.98) + solid('M-50,34 C-34,24 -20,36 -4,30 C14,24 30,36 50,32 C44,48 -44,48 -50,34 Z', tone('fire', 'flat'), 4)
    yield 23, heart('ember', 'flame', '#8E2418')
    yield 103, place(-8, 10, 1, solid('M-18,-24 C0,-44 26,-50 58,-54 C48,-44 46,-36 50,-30 C42,-30 38,-24 42,-14 C36,-14 34,-4 22,14 Z', tone('fire'), 4.5) + ball(-6, 2, 28, tone('bolt', 'round'), 5) + path('M-24,4 C-18,-4 -10,-4 -6,4 M4,4 C8,-4 14,-2 16,4', 'none') + circle(-14, -6, 6, '#FFFFFF')) + spark(34, 34, 10, '#FFE27A')

    yield 15, sweep(44, 10, 200, 8, tone('water'), 0, 0, 0.62, 3.5, -20) + ball(0, -20, 19, tone('ice', 'round'), 5) + ball(-24, 16, 16, tone('ice', 'round'), 5) + ball(24, 16, 16, tone('ice', 'round'), 5) + spark(0, -20, 10) + spark(-24, 16, 8) + spark(24, 16, 8)
    yield 16, spike(-28, 20, 0.78, -30) + spike(28, 20, 0.78, 30) + spike(-13, 20, 0.98, -13) + spike(14, 22, 1.1, 12) + solid('M-50,34 C-40,20 40,20 50,34 C38,46 -38,46 -50,34 Z', tone('water', 'flat'), 4)
    yield 26, solid('M-50,38 C-46,-8 -22,-44 18,-44 C40,-44 50,-28 46,-14 C42,-24 32,-26 24,-20 C14,-12 18,8 36,16 C42,20 48,30 50,38 Z', tone('water')) + line('M-34,32 C-32,4 -18,-20 4,-28 M-14,34 C-14,14 -6,2 4,-6 M8,34 C8,26 10,20 14,16', '#D9F6FF', 5) + solid('M46,-14 C50,-6 44,0 38,-3 C34,4 26,2 25,-5 C18,-6 18,-14 24,-20 C32,-26 42,-24 46,-14 Z', '#FFFFFF', 3.5)
    yield 25, heart('water', 'drop', '#1C4F8C')
    arm = 'M-4,0 L-4,-18 L-15,-26 L-10,-32 L-4,-28 L-4,-34 L-12,-42 L-6,-46 L0,-50 L6,-46 L12,-42 L4,-34 L4,-28 L10,-32 L15,-26 L4,-18 L4,0 Z'
    yield 104, ''.join(place(0, 0, 1, path(arm, INK, stroke=INK, width=9), turn=60*i) for i in range(6)) + ''.join(place(0, 0, 1, path(arm, tone('ice')), turn=60*i) for i in range(6)) + ball(0, 0, 9, '#5FB6EC', 4) + spark(0, 0, 8)

    yield 17, ''.join(solid(f'M{x-w},{y} C{x-w},{y-h} {x+w},{y-h} {x+w},{y} C{x+w},{y+h} {x-w},{y+h} {x-w},{y} Z', tone('wind'), 4) + line(f'M{n(x-w*0.6)},{y+1} C{n(x-w*0.2)},{y+4} {n(x+w*0.3)},{y+4} {n(x+w*0.7)},{y}', '#1D6A50', 3.5) for x, y, w, h in ((4, 38, 9, 7), (-4, 25, 16, 9), (4, 9, 25, 11), (-2, -10, 34, 13), (0, -32, 44, 15))) + leaf(36, 24, 0.34, 20)
    yield 18, place(0, 0, 2.35, path(EMBLEMS['gust'], INK, stroke=INK, width=3.6) + path(EMBLEMS['gust'], tone('wind')))
    yield 28, ''.join(place(0, 0, 1, solid('M4,-4 C-10,-22 2,-46 34,-48 C20,-38 14,-24 20,-12 Z', tone('wind'), 4), turn=72*i) for i in range(5)) + ball(0, 0, 8, '#FFFFFF', 4)
    wing = solid('M12,8 C18,-14 34,-30 54,-32 C54,-24 51,-20 47,-17 C51,-13 49,-6 42,-5 C44,1 38,6 32,5 C30,12 20,14 12,8 Z', '#FFFFFF', 4) + line('M26,-4 C32,-12 38,-18 46,-22', '#9AE6C0', 3.5)
    yield 27, place(0, 0, 1, wing) + place(0, 0, 1, wing, flip=True) + place(0, 6, 0.82, heart('wind', 'gust', '#1D6A50'))
    yield 105, sweep(43, -40, 150, 15, tone('wind')) + sweep(43, 140, 330, 15, tone('wind')) + sweep(27, 60, 200, 9, tone('wind'), 0, 0, 1, 3) + sweep(27, 240, 380, 9, tone('wind'), 0, 0, 1, 3) + solid('M-26,0 C-14,-17 14,-17 26,0 C14,17 -14,17 -26,0 Z', '#FFFFFF', 4) + circle(0, 0, 11, '#2E9A72') + circle(0, 0, 5.5, INK) + circle(-4, -4, 2.5, '#FFFFFF')

    yield 19, solid('M-22,-46 L12,-46 L13,-12 C28,-4 46,-4 46,16 L-24,16 C-24,-6 -20,-22 -22,-46 Z', tone('ivory')) + solid('M-26,-48 L15,-48 L15,-36 L-25,-36 Z M-24,10 L46,10 L46,20 L-24,20 Z', tone('gold', 'flat'), 3.5) + place(-4, -11, 0.46, path(BOLT, INK, stroke=INK, width=9) + path(BOLT, '#FFE25A')) + stick('M-46,40 L-26,30 L-14,42 L6,29 L18,42 L46,30', '#FFE25A', 7, 4)
    yield 20, bolt(4, 6, 0.98) + puff(0, -28, 0.96)
    yield 30, bolt(-29, 0, 0.66, 20) + bolt(29, 0, 0.66, -20, flip=True) + bolt(0, 10, 0.84) + ball(0, -36, 13, tone('red', 'round'), 4) + spark(0, -36, 10, '#FFE9A6')
    yield 29, heart('bolt', 'bolt', '#B97A24').replace('#FFFDF4', '#4A3E96')
    yield 106, bolt(2, 0, 1.14, 16) + solid('M-25,-14 C-26,-24 -14,-26 -11,-20 C-8,-27 3,-27 5,-20 C9,-26 19,-24 19,-16 C26,-18 31,-10 29,-2 L27,12 C24,24 10,28 -4,26 C-18,24 -26,12 -25,-14 Z', tone('ivory')) + line('M-11,-18 L-11,-2 M5,-18 L5,-2 M19,-14 L18,-1 M-24,2 C-14,-2 -4,2 -6,12', INK, 3.5) + solid('M-18,21 L20,21 L22,36 L-18,36 Z', tone('gold'), 4)

    trail = lambda x, y, long: line(f'M{x+10},{y-10} L{x+10+long},{y-10-long} M{x-8},{y-18} L{x-8+long},{y-18-long}', '#FFE9C8', 4.5)
    yield 21, trail(-22, 4, 16) + trail(24, -2, 14) + trail(6, 30, 14) + rock(-24, 2, 0.84) + rock(24, -6, 0.7, 40) + rock(6, 30, 0.8, 80)
    yield 22, line('M-34,30 L-50,38 M-26,40 L-34,52 M34,28 L50,34 M26,38 L36,50', INK, 10) + line('M-34,30 L-50,38 M-26,40 L-34,52 M34,28 L50,34 M26,38 L36,50', '#FFB45E', 4.5) + place(-2, -4, 0.98, solid(HAND, tone('sand')) + line('M-8,18 C0,14 14,14 20,20 M-6,30 C2,24 8,26 12,34', '#7A5432', 4))
    yield 32, solid('M-50,-4 L-8,-28 L50,-10 L50,14 L6,44 L-50,22 Z', tone('bark')) + path('M-50,-4 L-8,-28 L50,-10 L6,16 Z', '#EBC592') + path('M6,16 L50,-10 L50,14 L6,44 Z', '#52331C') + line('M-26,-17 L-14,-4 L-20,2 L0,6 L2,24 L8,28 L4,42 M0,6 L16,-8 L12,-14 L20,-19', INK, 9) + line('M-26,-17 L-14,-4 L-20,2 L0,6 L2,24 L8,28 L4,42 M0,6 L16,-8 L12,-14 L20,-19', '#FF8A3C', 4) + rock(-28, -36, 0.34) + rock(34, -34, 0.4, 30)
    yield 31, heart('sand', 'peaks', '#7A5432')
    yield 107, peak(-26, 34, 50, 54, 'sand') + peak(28, 34, 48, 46, 'sand') + peak(0, 40, 60, 90, 'sand') + solid('M-52,40 C-50,26 -34,26 -28,32 C-20,22 -4,24 2,34 C10,24 28,24 32,34 C42,28 52,32 50,42 C40,48 -42,48 -52,40 Z', '#FFF8E6', 4)

# ---------- passives

def passives():
    yield 1, solid('M-16,-22 C-36,-20 -46,-30 -48,-46 C-30,-42 -14,-40 -10,-32 L10,-32 C14,-40 30,-42 48,-46 C46,-30 36,-20 16,-22 Z', tone('ivory')) + solid('M-18,-28 L18,-28 C28,-20 26,0 20,14 C24,30 14,44 0,44 C-14,44 -24,30 -20,14 C-26,0 -28,-20 -18,-28 Z', tone('bark')) + solid('M-16,18 C-8,12 8,12 16,18 C20,32 12,42 0,42 C-12,42 -20,32 -16,18 Z', '#EBC5A8', 3) + circle(-7, 25, 3, INK) + circle(7, 25, 3, INK) + path('M-18,-6 L-7,-2 L-16,4 Z M18,-6 L7,-2 L16,4 Z', '#FFFFFF') + f'<circle cx="0" cy="36" r="7" fill="none" stroke="#F2C04E" stroke-width="4"/>\n'
    yield 2, wings('lilac') + place(0, 2, 0.74, lamp('red', '#FFE9A6'))
    yield 3, solid('M-10,-34 C8,-34 18,-22 16,-10 C20,-6 20,0 14,2 C18,8 14,14 8,14 C8,24 -2,32 -14,32 C-34,32 -46,16 -46,-2 C-46,-22 -30,-34 -10,-34 Z', tone('ember', 'round')) + line('M-14,-14 C-8,-20 0,-20 6,-14', INK, 5) + path('M-10,-8 C-6,-12 2,-12 4,-6 C0,-4 -6,-4 -10,-8 Z', INK) + place(34, 2, 0.62, flame(0, 0, 1, 'fire'), turn=96) + circle(-26, 10, 7, '#FFB45E')
    yield 4, line('M-2,0 C-6,-38 -30,-38 -34,-2 M2,0 C6,-38 30,-38 34,-2 M0,4 L0,-34', INK, 15) + line('M-2,0 C-6,-38 -30,-38 -34,-2 M2,0 C6,-38 30,-38 34,-2 M0,4 L0,-34', '#8FD0F0', 7) + drop(0, -38, 0.5, 0, 'ice') + solid('M-48,4 L48,4 C46,26 32,38 0,40 C-32,38 -46,26 -48,4 Z', tone('stone')) + solid('M-40,2 C-30,-6 30,-6 40,2 C30,12 -30,12 -40,2 Z', tone('water', 'flat'), 3)
    yield 5, swallow(0, 0, 1.02, -12)
    yield 6, bolt(-38, 2, 0.52, 18) + bolt(38, 2, 0.52, -18, flip=True) + ball(0, 0, 36, tone('red', 'round'), 5) + ball(0, 0, 25, '#FFF3D0', 3) + emblem('balance', 0, 0, 1.05, '#4A3E96', turn=30) + ''.join(circle(31*math.cos(a), 31*math.sin(a), 3, '#FFE9A6') for a in (math.pi*i/4 for i in range(8)))
    yield 7, solid('M-14,-20 L14,-20 C12,-2 18,6 28,12 C38,18 40,30 48,38 C36,38 28,32 22,24 C22,34 16,42 18,50 C8,46 4,38 4,28 C0,36 -6,42 -14,48 C-16,38 -14,32 -12,24 C-20,32 -32,36 -46,36 C-38,28 -36,20 -28,12 C-18,4 -12,-2 -14,-20 Z', tone('wood')) + solid('M0,-26 C9,-26 15,-24 15,-20 C15,-16 9,-14 0,-14 C-9,-14 -15,-16 -15,-20 C-15,-24 -9,-26 0,-26 Z', '#F2D3A0', 3.5) + leaf(14, -36, 0.42, 0) + place(-14, -36, 0.42, solid(LEAF, tone('leaf'), 9), flip=True) + line('M0,-20 L0,-32', '#3C7A22', 4)
    yield 8, line('M-50,-18 L-20,-18 M-50,18 L-24,18 M-46,34 L-30,34', '#FFFFFF', 5) + stick('M-46,0 L0,0', '#B5814E', 8) + solid('M-8,-4 C-18,-18 -8,-30 6,-26 C14,-22 12,-8 10,0 C14,10 14,24 4,27 C-10,29 -18,16 -8,4 Z', tone('red'), 4) + solid('M4,-10 L24,-18 L52,0 L24,18 L4,10 Z', tone('steel', 'flat'), 4.5) + line('M10,0 L40,0', '#FFFFFF', 3.5)
    smoke = 'M0,4 C-22,-8 24,-18 4,-30 C-10,-38 4,-48 18,-44'
    yield 9, line(smoke, INK, 17) + line(smoke, '#DCCBFF', 9) + solid('M-36,8 L36,8 C38,26 26,36 16,38 L22,48 L-22,48 L-16,38 C-26,36 -38,26 -36,8 Z', tone('gold')) + solid('M-40,2 L40,2 L38,12 L-38,12 Z', tone('wood', 'flat'), 4) + emblem('flower', 0, 26, 0.52, '#9A661C')
    step = lambda x, y, t: place(x, y, 1, solid('M0,-20 C14,-20 14,-4 9,4 C6,10 9,22 0,24 C-9,22 -6,10 -9,4 C-14,-4 -14,-20 0,-20 Z', tone('paper'), 4) + line('M-8,0 C-6,-8 0,-12 0,-12 C0,-12 6,-8 8,0', '#C8402F', 4), turn=t)
    yield 10, flame(-20, -8, 0.72, 'fire', '#FFF6C8', flip=True) + flame(22, -20, 0.72, 'fire', '#FFF6C8') + step(-20, 24, -8) + step(22, 12, 8)
    yield 11, solid('M-44,34 C-36,22 36,22 44,34 C36,48 -36,48 -44,34 Z', tone('water', 'flat'), 4) + solid('M-24,33 C-18,28 18,28 24,33 C18,39 -18,39 -24,33 Z', '#184676', 3) + drop(0, -18, 1.2) + drop(-32, 2, 0.8, -36) + drop(32, 2, 0.8, 36)
    yield 12, ''.join(place(0, y, 1, solid('M-48,18 C-40,20 -34,16 -28,8 C-20,-4 -10,-12 0,-20 C10,-12 20,-4 28,8 C34,16 40,20 48,18 C46,6 38,-2 28,-10 C18,-18 8,-26 0,-36 C-8,-26 -18,-18 -28,-10 C-38,-2 -46,6 -48,18 Z', tone(c), 4)) for y, c in ((34, 'wind'), (10, 'wind'), (-14, 'ivory')))
    yield 13, place(30, 8, 0.5, path(BOLT, '#F0A21E', 0.9)) + place(8, 4, 0.72, solid(BOLT, '#F8C440', 5)) + bolt(-20, 0, 1.0)
    yield 14, solid('M-32,-38 C-14,-48 14,-48 32,-38 C42,-16 38,18 20,36 C10,46 -10,46 -20,36 C-38,18 -42,-16 -32,-38 Z', tone('stone')) + line('M-24,-12 L-8,-8 M24,-12 L8,-8 M0,-4 L-4,12 L5,12 M-12,26 L12,26', INK, 5) + line('M14,-42 L8,-30 L16,-24 M30,14 L22,10 L18,18', '#3E4C58', 4) + path('M-32,-38 C-22,-44 -8,-46 4,-45 C0,-36 -10,-38 -12,-30 C-18,-34 -24,-26 -35,-26 Z', '#7CC05A')
    yield 15, sweep(50, -150, -20, 8, '#FFFFFF', -4, 20, 1, 3) + sweep(38, -150, -20, 8, '#FFFFFF', -4, 22, 1, 3) + sabre(0, 14, 0.98, -22)
    yield 16, burst(48, 10, 'bolt', 0, 0, 0.62) + burst(32, 10, 'red', 0, 0, 0.62, 18) + place(0, 0, 1, solid('M-12,-24 L12,-24 L12,24 L-12,24 Z', '#FFF3D0', 4) + line('M0,-16 L0,14 M-6,-8 L6,-8 M-6,4 L6,4', '#6434A8', 4), turn=14)
    yield 17, stick('M12,-22 C18,-36 30,-36 36,-30', '#E3B27C', 5) + ball(-4, 10, 33, tone('night', 'round'), 5) + solid('M2,-30 L20,-20 L14,-8 L-4,-18 Z', tone('gold'), 4) + burst(16, 6, 'bolt', 38, -30, 0.45) + shine('M-26,6 C-25,-2 -21,-8 -15,-11', 6) + emblem('flame', -4, 16, 0.8, '#F58A2E')
    yield 18, sabre(2, -6, 1.0, -50, 'ice', '#2C74C0') + solid('M-46,34 C-40,20 -34,22 -34,8 C-24,14 -22,20 -18,24 C-14,14 -6,10 -4,-2 C4,8 4,18 8,24 C16,18 20,14 30,12 C26,22 36,24 44,34 C26,48 -28,48 -46,34 Z', tone('water')) + drop(36, 2, 0.42, 30) + drop(-36, -8, 0.42, -24)
    yield 19, sweep(58, 200, 290, 7, '#FFFFFF', 4, 50, 1, 3) + leaf(0, 2, 1.14) + emblem('heart', 6, -4, 0.72, '#FFFFFF', '#3C7A22') + line('M-50,40 C-38,34 -28,46 -14,40 C-4,36 8,44 20,38', '#FFFFFF', 5)
    yield 20, bolt(-34, 26, 0.46, 14) + bolt(34, 26, 0.46, -14, flip=True) + solid('M-12,-40 L12,-40 L48,-28 L50,10 L24,8 L20,-4 L22,46 L-22,46 L-20,-4 L-24,8 L-50,10 L-48,-28 Z', tone('violet')) + path('M-50,10 L-24,8 L-25,-1 L-49,1 Z M50,10 L24,8 L25,-1 L49,1 Z M-22,46 L22,46 L22,38 L-22,38 Z', '#FFD659') + line('M-11,-39 L2,-12 L2,46 M11,-39 L2,-12', '#FFF3D0', 6) + solid('M-20,6 L20,6 L20,16 L-20,16 Z', '#FFD659', 3)
    yield 21, sweep(46, 190, 300, 8, '#FFFFFF', 0, 8, 1, 3) + rock(-22, 22, 0.92, 10, 'stone') + rock(22, 24, 0.84, 50) + rock(2, -12, 0.88, -24)
    tail = lambda x, y, s: place(x, y, s, solid('M-6,-8 L34,-40 L8,4 Z', '#FFF6C8', 3.5)) + star(x, y, s)
    yield 22, tail(18, -18, 0.84) + tail(-24, -4, 0.84) + tail(10, 28, 1.0)
    yield 23, lamp('night', '#143A48') + place(0, 2, 0.5, solid(FLAME, tone('teal'), 5) + circle(-9, 12, 5, INK) + circle(11, 12, 5, INK))
    yield 24, ''.join(place(0, 0, 1, flame(0, -26, 0.56, 'fire', '#FFF6C8', turn=64), turn=120*i) for i in range(3)) + ball(0, 0, 9, tone('bolt', 'round'), 4)
    yield 25, swallow(-10, -16, 0.72, -10, 'ice') + swallow(14, 22, 0.72, -10, 'ice')
    yield 26, sweep(44, -30, 165, 15, tone('wind')) + sweep(44, 150, 345, 15, tone('wind')) + solid('M-34,0 C-18,-18 20,-18 36,-2 C26,28 -18,30 -34,0 Z', '#174A3A', 4) + path('M-30,-1 L-21,13 L-12,-7 L-2,11 L6,-10 L15,9 L23,-7 L31,1 C18,-16 -16,-16 -30,-1 Z M-16,17 L-7,10 L2,22 L11,10 L20,15 C9,25 -7,25 -16,17 Z', '#FFFFFF')
    yield 27, f'<circle cx="0" cy="0" r="36" fill="none" stroke="{INK}" stroke-width="13"/>\n<circle cx="0" cy="0" r="36" fill="none" stroke="#F2C04E" stroke-width="5"/>\n' + ''.join(ball(round(36*math.cos(a)), round(36*math.sin(a)), 12, tone('red', 'round'), 4) + ball(round(36*math.cos(a)), round(36*math.sin(a)), 6, '#FFF3D0', 2) for a in (math.pi*(i/3 + 0.5) for i in range(6))) + bolt(0, 0, 0.58)
    yield 28, line('M-40,36 L-50,48 M40,36 L50,48 M0,40 L0,50', INK, 8) + solid('M-46,24 L46,24 L42,40 L20,34 L6,42 L-10,34 L-24,41 L-42,38 Z', tone('bark', 'flat'), 4) + peak(0, 24, 80, 70, 'stone')
    feather = lambda t, c: place(0, 40, 1, solid('M0,0 C-18,-22 -18,-60 0,-88 C18,-60 18,-22 0,0 Z', tone(c), 4) + line('M0,-4 L0,-70', TONES[c][2], 3.5), turn=t)
    yield 29, feather(-34, 'jade') + feather(34, 'jade') + feather(0, 'wind') + ball(0, 38, 7, tone('gold', 'round'))
    yield 30, puff(18, -20, 0.66, 'dusk', True) + bolt(-4, 22, 0.56, 8) + puff(-4, 2, 0.94) + line('M-44,44 L44,44', '#FFFFFF', 4)
