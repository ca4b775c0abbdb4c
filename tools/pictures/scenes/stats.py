"""Signs of the stats: no ground, few shapes, readable at 40 pixels beside a number. What grows by percent carries an arrow."""
from ink import *
from scenes.skills import ELEMENT_SIGNS, ORDER, big, disc
from signs import burst, sabre, sword

def up(x=32, y=28, s=0.86, colours='gold'):
    return place(x, y, s, solid('M0,-28 L26,2 L11,2 L11,26 L-11,26 L-11,2 L-26,2 Z', tone(colours, 'flat'), 5/s))
def plus(y=0, s=1): return place(0, y, s, path('M-7,-22 L7,-22 L7,-7 L22,-7 L22,7 L7,7 L7,22 L-7,22 L-7,7 L-22,7 L-22,-7 L-7,-7 Z', '#FFFFFF'))
def heart(colours='red'): return solid('M0,46 C-34,22 -52,4 -51,-18 C-50,-46 -13,-50 0,-25 C13,-50 50,-46 51,-18 C52,4 34,22 0,46 Z', tone(colours, 'round')) + shine('M-38,-14 C-38,-24 -32,-31 -24,-33', 6)
def dew(): return place(0, 0, 2.1, solid('M0,-23 C9,-7 18,0 18,9 C18,19 10,24 0,24 C-10,24 -18,19 -18,9 C-18,0 -9,-7 0,-23 Z', tone('jade', 'round'), 2.4))
def shield(colours='water'):
    return solid('M0,-52 C14,-44 30,-40 46,-40 C50,6 34,36 0,52 C-34,36 -50,6 -46,-40 C-30,-40 -14,-44 0,-52 Z', tone('gold')) + path('M0,-39 C11,-33 23,-30 35,-29 C37,4 25,26 0,39 C-25,26 -37,4 -35,-29 C-23,-30 -11,-33 0,-39 Z', tone(colours), stroke=INK, width=3.5)
def target(): return ball(0, 0, 47, '#F3E6C4', 5) + circle(0, 0, 38, '#D8442F') + circle(0, 0, 25, '#FFF8E6') + circle(0, 0, 13, '#D8442F')
def skull(): return solid('M0,-30 C22,-30 30,-14 28,2 C27,10 20,12 17,15 L16,28 L-16,28 L-17,15 C-20,12 -27,10 -28,2 C-30,-14 -22,-30 0,-30 Z', '#FFFDF4', 4) + path('M-17,-6 C-10,-12 -3,-6 -5,3 C-10,8 -18,5 -17,-6 Z M17,-6 C10,-12 3,-6 5,3 C10,8 18,5 17,-6 Z M0,6 L4,14 L-4,14 Z', INK) + line('M-6,20 L-6,27 M6,20 L6,27', INK, 4)
def coin(): return ball(0, 0, 46, tone('gold', 'round'), 5) + f'<circle cx="0" cy="0" r="34" fill="none" stroke="#9A661C" stroke-width="5"/>\n' + solid('M-12,-12 L12,-12 L12,12 L-12,12 Z', '#6B4312', 2) + shine('M-38,-12 C-35,-24 -28,-32 -18,-36', 6)
def learning(): return ball(0, 0, 46, tone('water', 'round'), 5) + emblem('star', 0, -1, 1.5, '#FFFDF4', '#1C4F8C')
def demon(): return solid('M-46,-48 C-48,-26 -38,-18 -28,-18 L28,-18 C38,-18 48,-26 46,-48 C62,-18 52,4 36,8 C34,32 18,46 0,48 C-18,46 -34,32 -36,8 C-52,4 -62,-18 -46,-48 Z', tone('violet')) + path('M-24,-2 L-6,8 L-18,17 Z M24,-2 L6,8 L18,17 Z', '#FFE25A', stroke=INK, width=3) + path('M-17,28 L17,28 L11,38 L6,30 L0,38 L-6,30 L-11,38 Z', '#FFFFFF', stroke=INK, width=3)
def lesser(body): return place(-7, -4, 0.94, body)

def stats():
    yield 'atk', sabre(2, 4, 1.12, -31) + sabre(-2, 4, 1.12, 31, flip=True)
    yield 'atkRate', place(-8, 2, 1.12, sword(0, 0, 1, -62, cord='#D8442F')) + up()
    yield 'atkSpd', line('M-50,-20 L-20,-20 M-52,4 L-28,4 M-46,28 L-22,28', INK, 15) + line('M-50,-20 L-20,-20 M-52,4 L-28,4 M-46,28 L-22,28', '#9AE6C0', 7) + sabre(10, 2, 1, -38)
    yield 'dmgRateAll', burst(52, 9, 'bolt', deep=0.62) + sabre(0, 4, 1.06, -44)
    yield 'dmgRateBoss', demon() + up()
    yield 'hp', heart() + plus(-4)
    yield 'hpRate', lesser(heart() + plus(-4)) + up()
    yield 'healOnHit', dew() + plus(14, 0.9)
    yield 'healRate', lesser(dew() + plus(14, 0.9)) + up()
    yield 'defense', shield() + emblem('balance', 0, 0, 0.94, '#FFFFFF', '#1C4F8C')
    yield 'criRate', target() + place(0, 0, 1, line('M2,-2 L40,-40', INK, 13) + line('M2,-2 L38,-38', '#B97A24', 5) + solid('M30,-30 L34,-50 L44,-44 L52,-34 L32,-28 Z', tone('gold'), 4) + solid('M-7,7 L2,-12 L12,-2 Z', '#DCE8F2', 3.5))
    yield 'criDmgRate', burst(54, 10, 'red', deep=0.68) + skull()
    yield 'gainBonusRate_gold', lesser(coin()) + up(colours='leaf')
    yield 'gainBonusRate_exp', lesser(learning()) + up()
    for element in ORDER: yield f'dmgRate{element}', place(-6, -4, 0.88, place(-64, -64, 1, disc(element)) + place(0, 0, 0.86, big(ELEMENT_SIGNS[element]))) + up()

def gem(rank, colours):
    """A stone with more corners for each rarity."""
    corners = (4, 5, 6, 7, 8, 8, 9, 12)[rank]
    at = lambda r, turn=0: [(r*math.cos(a), r*math.sin(a)) for i in range(corners) for a in [2*math.pi*(i + turn)/corners - math.pi/2]]
    facets = ' '.join(f'M{n(x)},{n(y)} L{n(p)},{n(q)}' for (x, y), (p, q) in zip(at(44), at(24)))
    rays = burst(56, corners, 'gold', deep=0.8, turn=90 - 180/corners) if rank > 5 else ''
    return rays + place(0, 0, 0.86 if rays else 1, solid(polygon(at(46)), tone(colours)) + path(polygon(at(24)), TONES[colours][0], 0.85) + line(facets, TONES[colours][2], 3) + spark(-14, -18, 11))

RANKS = 'steel leaf water violet pink red gold teal'.split()

def draw():
    whole('None', ball(64, 64, 54, tone('steel', 'round'), 4.5) + ball(64, 64, 42, '#5A6E82', 3) + f'<circle cx="64" cy="64" r="20" fill="none" stroke="#F4FAFF" stroke-width="9"/>\n', folder='elements')
    for name, sign in stats(): whole(name, place(64, 64, 1.04, sign), folder='stats')
    for rank, colours in enumerate(RANKS): whole(f'rarity_{rank}', place(64, 64, 1.04, gem(rank, colours)), folder='stats')
